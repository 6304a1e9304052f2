#include "wordproc/engine/finding/finder.h"

#include <map>

#include "wordproc/engine/editing/tests/edited.h"

namespace quillbox::wp {
namespace {

struct Searched : Edited {
  explicit Searched(std::string_view sketch) : Edited(sketch) {
    finder.Text = this;
    finder.Wildcard = u'*';
  }
  // Each hit as "position:text".
  std::string Hits(std::u16string_view pattern, bool backward = false) {
    std::string hits;
    finder.Search(backward ? Text.Body().Length() : 0);
    while (backward ? finder.FindPrevious(pattern) : finder.FindNext(pattern))
      hits += (hits.empty() ? "" : " ") + std::to_string(finder.GetFoundPosition()) + ":" +
              Utf16ToAnsi(finder.GetFoundText());
    return hits;
  }
  TWPTextFinder finder;
};

TEST(Finder, FindsPatternsInBothDirections) {
  struct Case {
    const char* text;
    std::u16string_view pattern;
    bool whole_word;
    const char* forward;
    const char* backward;
  };
  const Case cases[] = {
      {"ab|cd", u"c", false, "3:c", "3:c"},
      {"Cat cat|cat", u"cAt", false, "0:Cat 4:cat 8:cat", "8:cat 4:cat 0:Cat"},
      {"cats scat cat. cat", u"cat", true, "10:cat 15:cat", "15:cat 10:cat"},
      {"aaa", u"aa", false, "0:aa", "1:aa"},
      {"a x|b a yb", u"a*b", false, "6:a yb", "6:a yb"},
      {"walking walks", u"wa*k*ng", false, "0:walking", "0:walking"},
      {"awake walked", u"wa*", true, "6:walked", "6:walked"},
      {"it's 'so'|!|x1", u"*", false, "0:it's 6:so 12:x1", "12:x1 6:so 0:it's"},
      {"abc", u"", false, "", ""},
      {"", u"a", false, "", ""},
  };
  for (const Case& one : cases) {
    Searched searched(one.text);
    searched.finder.WholeWord = one.whole_word;
    EXPECT_EQ(searched.Hits(one.pattern), one.forward);
    EXPECT_EQ(searched.Hits(one.pattern, true), one.backward);
    EXPECT_EQ(searched.finder.GetFoundLength(), 0);
  }
}

TEST(Finder, FindsWholeWordsBesideTypographicSigns) {
  Searched searched("");
  searched.Type(u"\u201CAnna\u201D, Anna\u2019s \u2013Anna\u2026 Ann\u00E9 \u00BFAnna? Annabel");
  searched.finder.WholeWord = true;
  EXPECT_EQ(searched.Hits(u"anna"), "1:Anna 8:Anna 16:Anna 28:Anna");
  EXPECT_EQ(searched.Hits(u"ann"), "");
}

TEST(Finder, HeedsCaseAlphabetsAndTheLongestPattern) {
  Searched searched("");
  searched.Type(u"Ärger ŁÓDŹ ЖУК ΛΟΓΟΣ " + std::u16string(255, u'x'));
  for (const std::u16string_view word : {u"ärger", u"łódź", u"жук", u"λογος"}) {
    searched.finder.CaseSensitive = false;
    EXPECT_NE(searched.Hits(word), "");
    searched.finder.CaseSensitive = true;
    EXPECT_EQ(searched.Hits(word), "");
  }
  searched.finder.Reset();
  EXPECT_TRUE(searched.finder.FindNext(std::u16string(300, u'x')));
  EXPECT_EQ(searched.finder.GetFoundLength(), 255);
}

TEST(Finder, FiltersAndSkipsByAttribute) {
  Searched searched("one one o[n]e hid");
  searched.Style(4, 7, afsBold);
  searched.Style(14, 17, afsHidden);
  searched.finder.AttrFilter = {AttrTest::Bold};
  EXPECT_EQ(searched.Hits(u"one"), "4:one");
  searched.finder.AttrFilter = {};
  searched.finder.SkipMask = {afsIsObject, afsBold};
  EXPECT_EQ(searched.Hits(u"one"), "0:one 8:o\2n\3e");
  searched.finder.ClearSearch();
  searched.finder.Wildcard = u'*';
  searched.finder.WordMode = searched.finder.HiddenEndsWord = true;
  EXPECT_EQ(searched.Hits(u"*"), "0:one 4:one 8:o 10:n 12:e");
}

// The words of a text whose stretches are coded are its words all the same.
TEST(Finder, CrossesTheMarksOfBookmarks) {
  Searched searched("[hap]py un[happy] hap[py cat]s");
  searched.finder.SkipMarks = true;
  EXPECT_EQ(searched.Hits(u"happy"), "1:hap\3py 11:happy 18:hap\2py");
  EXPECT_EQ(searched.Hits(u"happy", true), "18:hap\2py 11:happy 1:hap\3py");
  searched.finder.WholeWord = true;
  EXPECT_EQ(searched.Hits(u"happy"), "1:hap\3py 18:hap\2py");
  for (const auto& [text, replaced] : std::map<std::string, std::string>{{"[hap]py", "[glad]"},
                                                                         {"hap[py]", "[glad]"},
                                                                         {"hap[py cat]s", "glad[ cat]s"},
                                                                         {"a [so hap]py", "a [so glad]"},
                                                                         {"h[app]y", "[glad]"},
                                                                         {"[ha][ppy]", "[glad]"},
                                                                         {"h[ap[p]]y", "[[glad]]"}}) {
    Searched coded(text);
    coded.finder.SkipMarks = true;
    EXPECT_EQ(coded.finder.ReplaceAll(u"happy", u"glad"), 1);
    EXPECT_EQ(coded.Shown(), replaced);
    coded.Text.History.Undo();
    EXPECT_EQ(coded.Shown(), text);
  }
}

TEST(Finder, GoesOnAfterTheTextHasChangedUnderIt) {
  Searched searched("a|bx|cx");
  ASSERT_TRUE(searched.finder.FindNext(u"x"));
  searched.Select(0, 7).Type(u"\x7f");
  EXPECT_EQ(searched.finder.GetFoundText(), u"");
  EXPECT_FALSE(searched.finder.FindNext(u"x"));
  searched.finder.Search(50);
  EXPECT_TRUE(searched.finder.AtEnd());
}

TEST(Finder, ReplacesAllInOneStepInTheLookOfEachHit) {
  Searched searched("x ax|x,x;");
  searched.Style(3, 4, afsBold);
  EXPECT_EQ(searched.finder.ReplaceAll(u"x", u"xx"), 4);
  EXPECT_EQ(searched.Shown(), "xx axx|xx,xx;");
  EXPECT_TRUE(searched.Par(0).AttrAt(5).Style.Has(afsBold));
  EXPECT_EQ(searched.finder.FoundPos + searched.finder.FoundLen, 12);
  searched.Text.History.Undo();
  EXPECT_EQ(searched.Shown(), "x ax|x,x;");

  Searched coded("[a|b]c bc");
  EXPECT_EQ(coded.finder.ReplaceAll(u"b*c", u"-"), 2);
  EXPECT_EQ(coded.Shown(), "[a|]- -");
}

TEST(Finder, LeavesReadOnlyAndProtectedTextAlone) {
  Searched searched("x x x");
  searched.ReadOnly = true;
  EXPECT_EQ(searched.finder.ReplaceAll(u"x", u"y"), 0);
  ASSERT_TRUE(searched.finder.FindNext(u"x"));
  EXPECT_FALSE(searched.finder.ReplaceFound(u"y"));
  searched.ReadOnly = false;
  EXPECT_TRUE(searched.finder.ReplaceFound(u"xx"));
  searched.Style(3, 4, afsProtected);
  searched.Text.ProtectedProp = {ppProtected};
  EXPECT_EQ(searched.finder.ReplaceAll(u"x", u""), 1);
  EXPECT_EQ(searched.Shown(), "xx x ");
}

TEST(Finder, StopsOnRequestAndKeepsWhatItReplaced) {
  Searched searched(std::string(100, 'x'));
  searched.finder.StopRequested = [] { return true; };
  EXPECT_EQ(searched.finder.ReplaceAll(u"x", u"y"), 30);
  EXPECT_EQ(searched.Shown(), std::string(30, 'y') + std::string(70, 'x'));
}

}  // namespace
}  // namespace quillbox::wp
