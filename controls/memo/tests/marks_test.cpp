#include <random>

#include "controls/memo/tests/memo_window.h"

namespace quillbox::memo {
namespace {

void AddKey(TKeywordMemo& memo, const std::string& key, unsigned options = 0, int context = 1) {
  memo.Keywords().AddKeyWord(key, options, kBold, context, 0, kNoColor, kNoColor);
}

void AddPair(TKeywordMemo& memo, const char* start, const char* stop, int context = 1, unsigned options = 0,
             bool ends_with_paragraph = false) {
  memo.StartStopKeys().AddStartStopKey(start, stop, options, kItalic, context, 0, kNoColor, kNoColor,
                                       ends_with_paragraph);
}

TEST(Keywords, AreFoundInTheOrderOfTheList) {
  struct Case {
    std::vector<std::pair<const char*, unsigned>> keys;
    const char *text, *marked;
  };
  const Case cases[] = {
      {{{"ab", 0}, {"abc", 0}}, "abc", "<0ab>c"},
      {{{"abc", 0}, {"ab", 0}}, "ABc", "<0ABc>"},
      {{{"ab", kWholeWord}}, "cab abc (ab) ab,", "cab abc (ab) <0ab>,"},
      {{{"ab", 0}, {"c", kWholeWord}}, "abc c", "<0ab>c <1c>"},
      {{{"Ab", kMatchCase}, {"", 0}}, "ab Ab", "ab <1Ab>"},
  };
  for (const Case& each : cases) {
    TKeywordMemo memo(nullptr);
    for (const auto& [key, options] : each.keys) AddKey(memo, key, options);
    if (each.keys.back().first[0] == '\0') memo.Keywords().Exchange(0, 1);
    memo.SetText(each.text);
    EXPECT_EQ(Marked(memo), each.marked);
  }
}

// One key after the other, each hit covered up.
std::vector<KeywordSearch::Hit> PlainSearch(const std::vector<KeywordSearch::Key>& keys, std::string text) {
  const SeparatorSet separators;
  std::vector<KeywordSearch::Hit> hits;
  for (int i = 0; i < std::ssize(keys); ++i) {
    const bool exact = keys[i].info.options & kMatchCase;
    const std::string key = exact ? std::string(keys[i].text) : ToUpper(keys[i].text, pmuAscii);
    const auto find = [&](size_t from) { return (exact ? text : ToUpper(text, pmuAscii)).find(key, from); };
    for (size_t at = find(0); at != text.npos; at = find(at + key.size())) {
      const bool whole = separators.StandsBefore(text, at) && separators.StandsAt(text, at + key.size());
      if (!whole && keys[i].info.options & kWholeWord) continue;
      hits.push_back({static_cast<int>(at), static_cast<int>(at + key.size()), i});
      text.replace(at, key.size(), key.size(), '\x05');
    }
  }
  std::sort(hits.begin(), hits.end(), [](const auto& a, const auto& b) { return a.from < b.from; });
  return hits;
}

TEST(Keywords, OneWalkFindsWhatASearchForEachFinds) {
  std::mt19937 random(1);
  const auto letters = [&](std::string_view from, unsigned most) {
    std::string text(1 + random() % most, ' ');
    for (char& c : text) c = from[random() % from.size()];
    return text;
  };
  for (int round = 0; round < 20000; ++round) {
    std::vector<std::string> words(1 + random() % 4);
    std::vector<KeywordSearch::Key> keys;
    for (std::string& word : words) {
      word = letters(round % 3 ? "aabA " : "abA", 3);
      keys.push_back({word, {static_cast<unsigned>(random() % 4 | (round % 2 ? kWholeWord : 0u)), 0, 1}});
    }
    std::string text = letters("aabA  #", 16);
    std::vector<bool> covered;
    for (const char c : text) covered.push_back(c == '#');
    const std::vector<KeywordSearch::Hit> wanted = PlainSearch(keys, text);
    std::replace(text.begin(), text.end(), '#', round % 4 < 2 ? 'a' : ' ');
    ASSERT_EQ(KeywordSearch(keys, pmuAscii).Find(text, {}, covered), wanted) << round << " '" << text << "'";
  }
}

TEST(Spans, RunOverParagraphsAndFollowEdits) {
  TKeywordMemo memo(nullptr);
  AddPair(memo, "{", "}");
  AddPair(memo, "[", "]", 0);
  AddPair(memo, "'", "'");
  AddPair(memo, "rem", "", 1, kWholeWord, true);
  AddKey(memo, "k");
  AddKey(memo, "a", 0, 0);
  memo.SetText("a {k [\r\nc} [k.] 'q' prem rem x\r\nk");
  const std::string marked = "a <0{k [|c}> <1[><0k><1.]> <2'q'> prem <3rem x>|<0k>";
  EXPECT_EQ(Marked(memo), marked);
  ASSERT_TRUE(memo.FindText("}", true, false, false, true));
  memo.SetSelText("");
  EXPECT_EQ(Marked(memo), "a <0{k [|c [k.] 'q' prem rem x|k>");
  memo.SetSelText("}");
  EXPECT_EQ(Marked(memo), marked);
}

TEST(Spans, GoOverIntoThoseWithTheSameStart) {
  TKeywordMemo memo(nullptr);
  AddPair(memo, "(", ":");
  AddPair(memo, "(", ")");
  memo.SetText("a(b:c)d");
  EXPECT_EQ(Marked(memo), "a<0(b:><1c)>d");
}

// Stars around a text by the two matching hooks, and the first character of each paragraph.
class Stars : public TMemoHighlighter {
 public:
  void HighlightRange(TMemoNavigator& start, TMemoNavigator& end, int) override {
    if (start.CharAt() != '#') return;
    end.SetOffset(start.GetOffset() + 1);
    static_cast<TKeywordMemo*>(start.Memo())
        ->SetDynFormat(start, end, true, true, RuleInfo{0, kBold, 1}.Inside({}, 8));
  }
  bool MatchStart(TMemoNavigator& current, TMemoNavigator& limit, int) override {
    if (!FindStar(current, limit)) return false;
    current.InsertEntry(RuleInfo{0, kBold, 1}.Inside({}, 9));
    current.SetOffset(current.GetOffset() + 1);
    return true;
  }
  bool MatchStop(TMemoNavigator& current, TMemoNavigator& limit, int) override {
    if (!FindStar(current, limit)) return false;
    current.SetOffset(current.GetOffset() + 1);
    current.InsertEntry({});
    return true;
  }

 private:
  static bool FindStar(TMemoNavigator& current, TMemoNavigator& limit) {
    while (current.GetOffset() < limit.GetOffset() && current.CharAt() != '*')
      current.SetOffset(current.GetOffset() + 1);
    return current.GetOffset() < limit.GetOffset();
  }
};

TEST(Highlighter, AddsSpansOfItsOwnUntilItDies) {
  TKeywordMemo memo(nullptr);
  AddPair(memo, "{", "}");
  auto stars = std::make_unique<Stars>();
  memo.SetHighlighter(stars.get());
  memo.SetText("#a *b{\r\nc* {*}");
  EXPECT_EQ(Marked(memo), "<8#>a <9*b{|c*> <0{*}>");
  stars.reset();
  memo.ReApplyKeywords();
  EXPECT_EQ(Marked(memo), "#a *b<0{|c* {*}>");
}

// The heart of it: whatever was done, marks and lines are those of a fresh start, and all can be undone.
TEST_F(MemoWindow, RandomEditsEqualAFreshParse) {
  TKeywordMemo* fresh = Make<TKeywordMemo>(&form_);
  Prepare(*fresh);
  for (TKeywordMemo* memo : {memo_, fresh}) {
    AddPair(*memo, "{", "}");
    AddPair(*memo, "[", "]", 0);
    memo->AltFont().SetHeight(-18);
    memo->Keywords().AddKeyWord("ab ab", kWholeWord, kAltFont, 1, 0, kNoColor, kNoColor);
    memo->Keywords().AddKeyWord("b", 0, kAltFont, 1, 0, kNoColor, kNoColor);
    memo->SetUpdateMode(umOnNeed);
  }
  memo_->SetUndoMaxSpace(1 << 24);
  const char* pieces[] = {"ab", " ",    " ", "ab ab ", "cccccccccccccccccccccccc", "\r\n", "\r", "{", "}", "[", "]",
                          "\t", "\x04", "",  ""};
  std::mt19937 random(2);
  for (int step = 0; step < 2500; ++step) {
    if (random() % 4) memo_->SetSelStart(random() % (memo_->TextLength() + 1));
    if (random() % 3 == 0) memo_->SetSelLength(static_cast<int>(random() % 41) - 20);
    switch (random() % 16) {
      case 0: memo_->Undo(); break;
      case 1: memo_->ToggleStyle(kAltFontCode); break;
      case 2: memo_->DropSelection(random() % 2 ? 0 : memo_->TextLength(), random() % 2); break;
      default: memo_->SetSelText(pieces[random() % std::size(pieces)]);
    }
    memo_->CheckConsistency();
    if (step % 3) continue;  // so that edits also meet paragraphs that are still stale
    fresh->SetText(memo_->GetText());
    ASSERT_EQ(Marked(*memo_), Marked(*fresh)) << step;
    for (int i = 0; i < fresh->GetParagraphCount(); ++i)
      ASSERT_EQ(memo_->Store().Paragraph(i).lines, fresh->Store().Paragraph(i).lines) << step;
    ASSERT_EQ(memo_->Layout().LongestLine(), fresh->Layout().LongestLine()) << step;
  }
  while (memo_->CanRedo()) memo_->Redo();
  const std::string last = memo_->GetText();
  while (memo_->CanUndo()) memo_->Undo();
  EXPECT_EQ(memo_->GetText(), "");
  while (memo_->CanRedo()) memo_->Redo();
  EXPECT_EQ(memo_->GetText(), last);
}

}  // namespace
}  // namespace quillbox::memo
