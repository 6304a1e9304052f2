// A quick hand that clicks twice, leans on keys and types on, beside a plain model of the files.
#include <random>

#include "app/tests/case_editor_fixture.h"
#include "controls/entry/outline.h"
#include "platform/base/numbers.h"
#include "platform/ui/quick_hand.h"

using namespace quillbox;
using namespace quillbox::study;
using namespace quillbox::testing;

namespace {

// At several paces: milliseconds from one press to the next.
class AQuickHand : public CaseEditorTest, public ::testing::WithParamInterface<int> {
 protected:
  static bool IsDoubleClick() { return GetParam() < 400; }
  void Play(const std::function<void(QuickHand&)>& plan) {
    QuickHand hand(GetParam());
    hand.Rest(1000);
    plan(hand);
    hand.Play();
  }
  std::mt19937 dice{static_cast<unsigned>(GetParam())};
};
INSTANTIATE_TEST_SUITE_P(Paces, AQuickHand, ::testing::Values(50, 150, 250, 350, 500, 1000));

TEST_P(AQuickHand, DeletesOneWordATime) {
  constexpr int kWords = 40, kActions = 15;
  std::string dictionary = "ALL\r\n";
  for (int i = 0; i < kWords; ++i) dictionary += "\tWORD" + IntToStr(i) + " (1)\r\n";
  Start("TEXT,M,10,0;", {{"no word"}});
  CountWith(dictionary);
  auto& tree = Find<TOutlineCPlus>(*form, "ListBox");
  auto& remove = Find<TButton>(*form, "Delete");
  tree.SetSelectedItem(2);
  tree.SetFocus();
  const auto forget = [&] {
    const std::string line = "\t" + tree.Tree().GetItem(tree.GetSelectedItem())->GetText() + "\r\n";
    const size_t at = dictionary.find(line);
    ASSERT_NE(at, dictionary.npos) << line;
    dictionary.erase(at, line.size());
  };
  for (int i = 0; i < kActions; ++i) {
    forget();
    Play([&](QuickHand& hand) {
      switch (dice() % 3) {
        case 0: hand.Click(remove, IsDoubleClick() ? 2 : 1); break;
        case 1: hand.Hold(vkDelete, 5); break;
        default: hand.Click(remove), hand.Type("  ");
      }
      if (dice() % 2) hand.Hold(vkDown, static_cast<int>(dice() % 3));
    });
    ASSERT_EQ(ReadFile(folder->InFolder("Own.CAT")), dictionary) << "after action " << i;
  }
}

TEST_P(AQuickHand, AnswersForTheWordsThatItHasSeen) {
  constexpr int kTexts = 12;
  const std::string kSlips[] = {"teh", "freind", "wrold", "recieve", "becuase"};
  std::vector<std::string> words;
  TableFolder::Rows rows;
  for (int i = 0; i < kTexts; ++i) {
    rows.push_back({"One"});
    for (size_t left = 1 + dice() % 3; left > 0; --left) {
      words.push_back(kSlips[words.size() % std::size(kSlips)]);
      rows.back()[0] += ' ' + words.back();
    }
  }
  Start("TEXT,M,10,0;", rows);
  UseTheBuiltResources();
  size_t at = 0;
  bool busy = false;
  QuickHand hand(GetParam());
  hand.Rest(1000);
  WhenModal([&](TForm& editor) {
    CheckSpelling(editor, [&](TForm& dialog) {
      if (busy) return;
      if (at == words.size()) return dialog.Close();
      if (Text(editor).GetSelText().empty()) return;  // seen, but not asking yet
      busy = true;
      std::string& word = words[at];
      EXPECT_EQ(Text(editor).GetSelText(), word);
      const size_t action = dice() % 6;  // it passes several words in a row
      constexpr int kGlance = 100;
      hand.Rest(kGlance);
      if (action < 2) word = Find<TEdit>(dialog, "ReplaceWithEdit").GetText();
      if (action == 0) hand.Hold(vkReturn, 6);
      if (action == 0 && GetParam() < kGlance) hand.Press(vkReturn);  // the key bounces
      if (action == 1) hand.Click(Find<TButton>(dialog, "ChangeButton"), IsDoubleClick() ? 2 : 1);
      if (action > 1) hand.Click(Find<TButton>(dialog, "IgnoreButton"));
      hand.Play();
      if (++at < words.size() && action == 5) TypeOn("a lot");
      busy = false;
    });
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_EQ(at, words.size());
  at = 0;
  for (int i = 0; i < kTexts; ++i) {
    std::string text = "One";
    for (auto blanks = std::count(rows[i][0].begin(), rows[i][0].end(), ' '); blanks > 0; --blanks)
      text += ' ' + words[at++];
    EXPECT_EQ(study->CaseText(i + 1, 0), text);
  }
}

TEST_P(AQuickHand, WritesWordsAheadOfTheCheck) {
  Start("TEXT,M,10,0;", {{"my hosue"}, {"a makret, a cneter"}, {"a lbrary"}});
  UseTheBuiltResources();
  int looked = 0;
  WhenModal([&](TForm& editor) {
    CheckSpelling(editor, [&](TForm& dialog) {
      if (++looked == 1) Play([](QuickHand& hand) { hand.Type("garden\nmarket\ncenter\nlibrary\n"); });
      if (looked == 1000) dialog.Close();  // something was lost
    });
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_EQ(study->CaseText(1, 0), "my garden");
  EXPECT_EQ(study->CaseText(2, 0), "a market, a center");
  EXPECT_EQ(study->CaseText(3, 0), "a library");
}

// The question about saving comes between two words of hers.
TEST_P(AQuickHand, WritesEachWordWhereTheCursorStands) {
  constexpr int kTexts = 18;
  TableFolder::Rows rows;
  for (int i = 0; i < kTexts; ++i) rows.push_back({"Answer " + IntToStr(i)});
  TableFolder::Rows stored = rows;
  for (int i = 2; i < kTexts; i += 3) stored[i][0] = "{\\rtf1\\ansi " + rows[i][0] + "}";
  Start("TEXT,M,10,0;", stored);
  SetMessageHandler({});
  const TShiftState ctrl{.ctrl = true};
  WhenModal([&](TForm& editor) {
    Type(editor, "");
    Play([&](QuickHand& hand) {
      for (auto& row : rows) {
        const std::string word = "oh so " + IntToStr(static_cast<int>(dice() % 100)) + " ";
        const size_t way = dice() % 3;
        hand.Type(word);
        row[0].insert(0, word);
        if (&row == &rows.back()) return hand.Press('S', ctrl);
        hand.Press(vkPageDown, ctrl);
        if (way == 1) {  // without looking
          hand.Type("not now yes I am still typing ");
          hand.Rest(2000);
        } else if (way == 2) {
          hand.Press(vkEscape);
          hand.Type("and ");
          row[0].insert(word.size(), "and ");
          hand.Press(vkPageDown, ctrl);
        }
        hand.Press(vkReturn);
      }
    });
    Press(editor, "Close");
  });
  form->EditCase({1, 0});
  for (int i = 0; i < kTexts; ++i) EXPECT_EQ(study->CaseText(i + 1, 0), rows[i][0]);
}

}  // namespace
