// A hand that clicks twice, leans on keys and types on, beside a plain model of the files.
#include <random>

#include "app/tests/case_editor_fixture.h"
#include "controls/entry/outline.h"
#include "platform/base/numbers.h"
#include "platform/ui/quick_hand.h"

using namespace quillbox;
using namespace quillbox::study;
using namespace quillbox::testing;

namespace {

using CarelessHand = CaseEditorTest;

TEST_F(CarelessHand, DeletesOneWordATime) {
  constexpr int kWords = 40, kActions = 30;
  std::string dictionary = "ALL\r\n";
  for (int i = 0; i < kWords; ++i) dictionary += "\tWORD" + IntToStr(i) + " (1)\r\n";
  Start("TEXT,M,10,0;", {{"no word"}});
  CountWith(dictionary);
  auto& tree = Find<TOutlineCPlus>(*form, "ListBox");
  auto& remove = Find<TButton>(*form, "Delete");
  tree.SetSelectedItem(2);
  tree.SetFocus();
  std::mt19937 dice(1);
  for (int i = 0; i < kActions; ++i) {
    const std::string line = "\t" + tree.Tree().GetItem(tree.GetSelectedItem())->GetText() + "\r\n";
    const size_t at = dictionary.find(line);
    ASSERT_NE(at, dictionary.npos) << line;
    dictionary.erase(at, line.size());
    switch (dice() % 3) {
      case 0: ClickFast(remove, 2); break;
      case 1: HoldKey(vkDelete, 5); break;
      default: ClickFast(remove, 1), TypeOn("  ");
    }
    if (dice() % 2) HoldKey(vkDown, static_cast<int>(dice() % 3));
    ASSERT_EQ(ReadFile(folder->InFolder("Own.CAT")), dictionary) << "after action " << i;
  }
}

TEST_F(CarelessHand, AnswersForOneWordATime) {
  constexpr int kTexts = 12;
  const std::string kSlips[] = {"teh", "freind", "wrold", "recieve", "becuase"};
  std::mt19937 dice(2);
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
  WhenModal([&](TForm& editor) {
    CheckSpelling(editor, [&](TForm& dialog) {
      if (busy) return;
      if (at == words.size()) return dialog.Close();
      if (Text(editor).GetSelText().empty()) return;  // seen, but not asking yet
      busy = true;
      if (at == 0) dialog.Show(), Wait(450);  // one that has just come to the front takes no click
      std::string& word = words[at++];
      EXPECT_EQ(Text(editor).GetSelText(), word);
      const size_t action = dice() % 4;
      if (action < 2) word = Find<TEdit>(dialog, "ReplaceWithEdit").GetText();
      if (action == 0) HoldKey(vkReturn, 6);
      if (action > 0) ClickFast(Find<TButton>(dialog, action == 1 ? "ChangeButton" : "IgnoreButton"), 2);
      if (action == 3 && at < words.size()) TypeOn("a lot");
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

// The question about saving comes between two words of hers.
TEST_F(CarelessHand, WritesNothingIntoTheNextAnswer) {
  Start("TEXT,M,10,0;", {{"First"}, {"Second"}});
  SetMessageHandler({});
  WhenModal([&](TForm& editor) {
    Type(editor, "My ");
    Application().Post(nullptr, [] {
      TypeOn("not now, I am still typing \n");
      Wait(600);
      HoldKey(vkEscape, 0);  // Cancel
    });
    HoldKey(vkPageDown, 0, {.ctrl = true});
    TypeOn("own ");
    Press(editor, "Save");
    ClickFast(Find<TButton>(editor, "NextBtn"), 1);
    editor.Close();
  });
  form->EditCase({1, 0});
  EXPECT_EQ(study->CaseText(1, 0), "My own First");
  EXPECT_EQ(study->CaseText(2, 0), "Second");
}

}  // namespace
