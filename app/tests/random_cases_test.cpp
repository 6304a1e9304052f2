// Someone who edits, moves, saves and discards whatever comes to her mind, beside a plain model of her table.
#include <random>

#include "app/tests/case_editor_fixture.h"
#include "platform/base/numbers.h"

using namespace quillbox;
using namespace quillbox::study;
using namespace quillbox::testing;

namespace {

// Characters as they lie in the file. What the page of the program lacks is shown by another one.
using Letters = std::vector<std::string>;
const std::string kLineEnd = "\n";

struct Charset {
  int language;
  std::string cpg;
  Letters letters;
  std::string typed_as_stored;  // what "x\xFC" becomes
};

int OffsetOf(const Letters& text, size_t index) {
  return static_cast<int>(index + std::count(text.begin(), text.begin() + index, kLineEnd));
}

// One text on the screen.
struct ModelText {
  Letters letters;
  std::string line_end;
  std::vector<Letters> undo, redo;

  ModelText(std::string_view stored, const Charset& charset)
      : line_end(stored.find('\n') != stored.npos && stored.find('\r') == stored.npos ? "\n" : "\r\n") {
    const auto take = [&](const std::string& letter) {
      if (letter.empty() || !stored.starts_with(letter)) return false;
      letters.push_back(letter == line_end ? kLineEnd : letter);
      stored.remove_prefix(letter.size());
      return true;
    };
    while (!stored.empty())
      take(line_end) || take(charset.typed_as_stored.substr(1)) || std::ranges::any_of(charset.letters, take) ||
          take(std::string(stored.substr(0, 1)));
  }

  std::string Stored() const {
    std::string all;
    for (const std::string& letter : letters) all += letter == kLineEnd ? line_end : letter;
    return all;
  }
  void Replace(size_t from, size_t to, const Letters& by) {
    if (from == to && by.empty()) return;
    undo.push_back(letters);
    redo.clear();
    letters.insert(letters.erase(letters.begin() + from, letters.begin() + to), by.begin(), by.end());
  }
  void GoBack(std::vector<Letters>& from, std::vector<Letters>& to) {
    if (from.empty()) return;
    to.push_back(std::exchange(letters, from.back()));
    from.pop_back();
  }
};

class RandomCases : public CaseEditorTest {
 protected:
  static constexpr int kRecords = 5, kVariables = 2;

  size_t Below(size_t limit) { return random_() % limit; }

  std::string AnyText(const Charset& charset) {
    const std::string line_end = Below(2) ? "\r\n" : "\n";
    std::string text;
    for (size_t i = Below(4) ? Below(25) : 0; i > 0; --i)
      text += Below(8) ? charset.letters[Below(charset.letters.size())] : line_end;
    return text;
  }

  void Begin(int seed, const Charset& charset) {
    random_.seed(seed);
    done_ = "session " + IntToStr(seed) + ":";
    table_.clear();
    copied_.clear();
    for (int i = 0; i < kRecords; ++i) table_.push_back({AnyText(charset), AnyText(charset)});
    form.reset();
    study.reset();
    folder = std::make_unique<TableFolder>("ONE,M,10,0;TWO,M,10,0;", table_);
    std::string bytes = ReadFile(folder->DataFileName());
    bytes[29] = static_cast<char>(charset.language);
    SaveFile(folder->DataFileName(), bytes);
    if (!charset.cpg.empty()) SaveFile(folder->InFolder("Study.CPG"), charset.cpg);
    Open(folder->Line());
  }

  // Goes to another text, whatever becomes of this one.
  void Leave(TForm& editor, ModelText& text, const Charset& charset) {
    const int record = static_cast<int>(Below(2)) ? record_ + 1 : record_ - 1;
    const bool turns = Below(2), goes = turns || (record >= 0 && record < kRecords);
    const int answers[] = {mrYes, mrNo, mrCancel};
    answer = answers[Below(std::size(answers))];
    done_ += " answer " + IntToStr(answer);
    const size_t asked = messages.size();
    if (turns) {
      auto& variable = Find<TComboBox>(editor, "Variable");
      variable.SetItemIndex(1 - variable_);
      variable.OnChange(&variable);
    } else {
      PressKey(Text(editor), record > record_ ? vkPageDown : vkPageUp, {.ctrl = true});
    }
    if (!goes) {
      EXPECT_EQ(messages.size(), asked) << "a question on the way to nowhere:" << done_;
      return;
    }
    std::string& stored = table_[record_][variable_];
    if (text.Stored() != stored && answer == mrYes) stored = text.Stored();
    if (text.Stored() != stored && answer == mrCancel) return;
    (turns ? variable_ : record_) = turns ? 1 - variable_ : record;
    text = ModelText(table_[record_][variable_], charset);
  }

  void Act(TForm& editor, ModelText& text, const Charset& charset) {
    CaseMemo& memo = Text(editor);
    size_t from = Below(text.letters.size() + 1);
    const size_t to = std::min(text.letters.size(), from + Below(2) * Below(8)), kind = Below(12);
    memo.Editor().Select(OffsetOf(text.letters, from), OffsetOf(text.letters, to));
    done_ += Format(" [%d: %d to %d]", {static_cast<int>(kind), static_cast<int>(from), static_cast<int>(to)});
    switch (kind) {
      case 0:
      case 1: TypeText(memo, "x\xFC"); return text.Replace(from, to, {"x", charset.typed_as_stored.substr(1)});
      case 2: PressKey(memo, vkReturn); return text.Replace(from, to, {kLineEnd});
      case 3:
        PressKey(memo, vkBack);
        if (from == to && from > 0) --from;
        return text.Replace(from, to, {});
      case 4:
      case 5:
        PressKey(memo, kind == 4 ? 'X' : 'C', {.ctrl = true});
        if (from != to) copied_.assign(text.letters.begin() + from, text.letters.begin() + to);
        return kind == 4 ? text.Replace(from, to, {}) : void();
      case 6:
      case 7:
        if (copied_.empty()) return;
        PressKey(memo, 'V', {.ctrl = true});
        return text.Replace(from, to, copied_);
      case 8: memo.Undo(); return text.GoBack(text.undo, text.redo);
      case 9: memo.Redo(); return text.GoBack(text.redo, text.undo);
      case 10: PressKey(memo, 'S', {.ctrl = true}); return void(table_[record_][variable_] = text.Stored());
      default: return Leave(editor, text, charset);
    }
  }

  std::mt19937 random_;
  std::string done_;
  TableFolder::Rows table_;
  Letters copied_;
  int record_ = 0, variable_ = 0;
};

TEST_F(RandomCases, TheTableHoldsWhatWasSavedAndNothingElse) {
  constexpr int kSessions = 12, kActions = 60;
  const Charset charsets[] = {
      {0x03, "", {"a", "b", "\xE9", "\x80", "\x92"}, "x\xFC"},
      {0x00, "UTF-8", {"u\u0308", "a", "é", "王", "小", "Ł", "L", "😀"}, "xü"},
      {0x01, "", {"a", "b", "\x82", "\xB0", "\xE0", "\xE2"}, "x\x81"},
  };
  for (int seed = 0; seed < kSessions; ++seed) {
    const Charset& charset = charsets[seed % std::size(charsets)];
    Begin(seed, charset);
    WhenModal([&](TForm& editor) {
      Find<TCheckBox>(editor, "Edit text").SetChecked(true);
      Text(editor).SetFocus();
      record_ = variable_ = 0;
      ModelText text(table_[0][0], charset);
      for (int i = 0; i < kActions && !HasFailure(); ++i) {
        Act(editor, text, charset);
        EXPECT_EQ(Text(editor).TextLength(), OffsetOf(text.letters, text.letters.size())) << done_;
      }
      answer = mrNo;
      editor.Close();
    });
    form->EditCase({1, 0});
    form.reset();
    study.reset();
    study = std::make_unique<Study>(folder->Line());
    for (int i = 0; i < kRecords; ++i)
      for (int j = 0; j < kVariables; ++j) ASSERT_EQ(study->BytesOfCaseText(i + 1, j), table_[i][j]) << done_;
  }
}

// The words of a formatted text, and those under each code: on the screen, and in the table.
TEST_F(RandomCases, AFormattedTextIsStoredAsItIsSeen) {
  constexpr int kSessions = 6, kActions = 60;
  const CodedSegments kCodes[] = {{}, {CodesMode::OnlyCodes, {"A"}}, {CodesMode::OnlyCodes, {"B"}}};
  const std::string typed = "xy\\{}\xE9\x96~-_ \xA0\x80";
  for (int seed = 0; seed < kSessions; ++seed) {
    random_.seed(seed);
    Start("TEXT,M,10,0;", {{R"({\rtf1\ansi One {\*\bkmkstart A}two{\*\bkmkend A} th{\*\bkmkstart B}r{\b ee fo}u)"
                            R"({\*\bkmkstart A}r\par fi{\*\bkmkend B}ve {\fs32 si}x{\*\bkmkend A} seven})"}});
    WhenModal([&](TForm& editor) {
      wp::TWPRichText& text = Formatted(editor);
      text.SetFocus();
      for (int i = 0; i < kActions && !HasFailure(); ++i) {
        const int length = text.Document().Body().Length(), from = static_cast<int>(Below(length + 1));
        text.HideSelection();
        text.SetCursorPosition(from);
        if (Below(2)) text.SetSelection(from, std::min(length - from, static_cast<int>(Below(8))));
        const int keys[] = {vkReturn, vkBack, vkDelete}, commands[] = {'X', 'V', 'V', 'C', 'B', 'Z', 'Y'};
        switch (Below(4)) {
          case 0: PressKey(text, keys[Below(std::size(keys))]); break;
          case 1: PressKey(text, commands[Below(std::size(commands))], {.ctrl = true}); break;
          default: TypeText(text, typed.substr(Below(typed.size()), 1));
        }
        if (Below(5)) continue;
        PressKey(text, 'S', {.ctrl = true});
        const std::string stored = study->StoredCaseText(1, 0);
        for (const CodedSegments& codes : kCodes) {
          MemoReader reader;
          EXPECT_EQ(ShownPart(reader.Read(stored, codes)), ShownPart(WordsOf(text.Document(), codes)))
              << seed << ' ' << i;
        }
      }
      answer = mrNo;
      editor.Close();
    });
    answer = mrYes;
    form->EditCase({1, 0});
  }
}

}  // namespace
