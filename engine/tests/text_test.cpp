#include "engine/text_functions.h"
#include "engine/tokenizer.h"

#include <gtest/gtest.h>

#include "platform/base/ansi.h"

namespace quillbox {
namespace {

using Words = std::vector<std::string>;

Words Cut(const std::string& text, const EngineOptions& options, Tokenizer* tokenizer = nullptr) {
  const WordRules rules(options);
  Tokenizer own(rules);
  Tokenizer& t = tokenizer ? *tokenizer : own;
  t.StartCase();
  t.SetText(text);
  Words words;
  for (int calls = 0; !t.AtEnd(); ++calls) {
    EXPECT_LT(calls, 100) << "no progress in " << text;
    if (calls == 100) break;
    words.emplace_back(t.NextWord());
  }
  while (!words.empty() && words.back().empty()) words.pop_back();
  return words;
}

TEST(Tokenizer, CutsWords) {
  EngineOptions plain, numeric, dotted, within, no_brackets, no_braces, within_braces;
  numeric.ProcessNumeric = true;
  dotted.ValidChar2 = "_'-.";
  within.InBracket = true;
  no_brackets.IgnoreBracket = true;
  no_braces.InBraces = true;
  within_braces.InBracket = within_braces.InBraces = true;
  struct Case {
    const EngineOptions* options;
    const char* text;
    Words words;
  };
  const Case cases[] = {
      {&plain, "Hello, world. Bye", {"Hello", "world", "Bye"}},
      {&plain, "U.S. x-ray 'tis dogs' \xC9t\xE9", {"U", "S", "x-ray", "tis", "dogs", "\xC9t\xE9"}},
      {&plain, "park- yes--no rock'n'roll a_ 'b'-c", {"park", "yes", "no", "rock'n'roll", "a_", "b", "c"}},
      {&dotted, "U.S. x-ray", {"U.S.", "x-ray"}},
      {&plain, "3.14 apples b2b", {"apples", "b", "b"}},
      {&numeric, "3.14 apples b2b", {"3", "14", "apples", "b2b"}},
      {&plain, "a [b] {c} d", {"a", "b", "c", "d"}},
      {&no_braces, "a {b c} d", {"a", "", "d"}},
      {&no_braces, "a {b c", {"a"}},
      {&no_brackets, "a [b c] d [e", {"a", "", "d"}},
      {&within, "x [y z] w", {"y", "z"}},
      {&within, "x [y] v [z", {"y", "", "z"}},
      {&within, "[a {b} c]", {"a", "", "c"}},  // braces within brackets must not hang
      {&within_braces, "[a {b} c] d", {"a", "", "c"}},
      {&no_braces, "{a}'tis", {"", "tis"}},
  };
  for (const Case& c : cases) EXPECT_EQ(Cut(c.text, *c.options), c.words) << c.text;
}

TEST(Tokenizer, CountsParagraphsSentencesAndSections) {
  struct Case {
    const char* text;
    int paragraphs, sentences, sections;
  };
  const Case cases[] = {
      {"Hello, world. Bye", 1, 2, 1},
      {"One.\r\nTwo", 2, 2, 1},
      {"3.14 apples", 1, 1, 1},
      {"Why? Oh! So.", 1, 4, 1},
      {"a/b / c", 1, 1, 3},
      {"x.y.z", 1, 1, 1},
      {"a\nb\rc\r\n\r\nd", 5, 1, 1},
      {"A.\r\nB!\nC?\tD.\xA0"
       "E",
       3, 5, 1},
      {"a \x95 b", 1, 1, 1},
  };
  const WordRules rules{EngineOptions()};
  for (const Case& c : cases) {
    Tokenizer t(rules);
    Cut(c.text, {}, &t);
    EXPECT_EQ(t.ParagraphNo, c.paragraphs) << c.text;
    EXPECT_EQ(t.SentenceNo, c.sentences) << c.text;
    EXPECT_EQ(t.SectionNo, c.sections) << c.text;
  }
}

TEST(WordRules, ReadEntriesAsWordsAreRead) {
  const std::pair<const char*, const char*> cases[] = {
      {"won\x92t", "WON'T"},       {"dogs'_life", "DOGS_LIFE"}, {"'tis", "TIS"},      {"pre-*", "PRE-*"},
      {"well--kept", "WELL_KEPT"}, {"hood\xADie-", "HOODIE"},   {"o'?ara", "O'?ARA"}, {"-", ""},
      {"covid-19", "COVID-19"},
  };
  for (const auto& [written, entry] : cases) EXPECT_EQ(WordRules(EngineOptions()).Entry(written), entry);
  EXPECT_EQ(WordRules(EngineOptions()).EntryFor(" the 'dog\x92s\x92 life--long "), "THE_DOG'S_LIFE_LONG");
}

TEST(WordRules, KnowTheLettersOfEachPage) {
  struct Case {
    CodePage page;
    const char *text, *words;
  };
  const Case cases[] = {
      {CodePage::Windows1254, "\xDDyi iyi", "IYI_IYI"},                 // a capital i with a dot
      {CodePage::Windows1253, "\xEF\xE4\xEF\xF2", "\xCF\xC4\xCF\xD3"},  // a final sigma
      {CodePage::Windows1252, "don\xB4t", "DON'T"},
      {CodePage::Windows1251, "\xE0\xB4\xE0", "\xC0\xA5\xC0"},  // no accent, but a letter
  };
  for (const Case& c : cases) {
    SetProcessCodePage(c.page);
    EXPECT_EQ(WordRules(EngineOptions()).EntryFor(c.text), c.words) << static_cast<int>(c.page);
  }
  SetProcessCodePage(CodePage::Windows1252);
}

TEST(TextFunctions, CutSentences) {
  const SentenceEnds sentences{".?!", " "}, sections{"/", ""}, exact{".?!", " ", false};
  struct Case {
    const char* text;
    const SentenceEnds* ends;
    const char *before_first, *after_last;
  };
  const Case cases[] = {
      {"J. Smith came. Then", &sentences, "J. Smith came.", "Then"},
      {"Mr. Smith came", &sentences, "Mr.", "Smith came"},
      {"etc. and more.", &sentences, "etc. and more.", ""},
      {"etc. and more", &exact, "etc.", "and more"},
      {"Really?Yes", &sentences, "Really?Yes", "Really?Yes"},
      {" one / two / three ", &sections, "one", "three"},
      {"Yes.\xA0No", &sentences, "Yes.", "\xA0No"},
      {"", &sentences, "", ""},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(TextBeforeFirstSentenceEnd(c.text, *c.ends), c.before_first) << c.text;
    EXPECT_EQ(TextAfterLastSentenceEnd(c.text, *c.ends), c.after_last) << c.text;
  }
}

TEST(TextFunctions, ReplaceAndFields) {
  EXPECT_EQ(ReplaceText("aaaa", "aa", "a"), "a");
  EXPECT_EQ(ReplaceText("aabb ab", "ab", ""), " ");
  EXPECT_EQ(ReplaceText("1 < 2 < 3", "<", "<<"), "1 << 2 << 3");
  EXPECT_EQ(GetTabField("a\tb\tc", 2), "b");
  EXPECT_EQ(GetTabField("a\tb\tc", 3), "c");
  EXPECT_EQ(GetTabField("a\tb\tc", 4), "");
  EXPECT_EQ(CountTabFields("a\tb\tc"), 3);
}

TEST(TextFunctions, FindAKeywordByItsContext) {
  const char* const text = "The car, blue. A car! red-brown it was";
  EXPECT_EQ(LocateContextInText("car", "red-brown, it", text), 18);
  EXPECT_EQ(LocateContextInText("car", "", text), 5);
  EXPECT_EQ(LocateContextInText("car", "green", text), -1);
  EXPECT_EQ(LocateContextInText("bus", "", text), -1);
}

}  // namespace
}  // namespace quillbox
