#include "platform/ui/dialogs.h"
#include "platform/ui/menus.h"
#include "platform/ui/quick_hand.h"
#include "platform/ui/testing.h"
#include "spell/tests/checker_fixture.h"
#include "spell/ui/dialog_control.h"
#include "spell/ui/dialog_placement.h"

namespace quillbox::spelling {
namespace {

using testing::Find;

void Press(TForm& form, const std::string& button) {
  ASSERT_TRUE(Find<TButton>(form, button).GetEnabled()) << button;
  testing::Click(Find<TButton>(form, button));
}

void Enter(TForm& form, const std::string& edit, const std::string& text) {
  Find<TEdit>(form, edit).SetFocus();
  testing::TypeText(Find<TEdit>(form, edit), text);
  testing::PressKey(Find<TEdit>(form, edit), vkReturn);
}

class SpellWindows : public SpellFolder {
 protected:
  SpellWindows() {
    Prepare(*spell_);
    memo_->SetBounds(0, 0, 300, 100);
    form_.Show();
    SetMessageHandler([this](const std::string& text, TMsgDlgType, unsigned) {
      messages_.push_back(text);
      return mrYes;
    });
  }
  ~SpellWindows() override { SetMessageHandler({}); }
  // The steps are done one after the other, as soon as the check waits for the user.
  void WhenWaiting(std::function<void(TForm&)> steps) {
    Application().Post(&form_, [this, steps] { steps(*spell_->SpellDialog()); });
  }

  TForm form_;
  TMemo* memo_ = Make<TMemo>(&form_);
  TProofSpell3* spell_ = new TProofSpell3(&form_);
  Words messages_;
};

TEST_F(SpellWindows, OnlyWhatCanBeKeptReplacesAWord) {
  memo_->SetText("teh");
  WhenWaiting([&](TForm& dialog) {
    TEdit& edit = Find<TEdit>(dialog, "ReplaceWithEdit");
    edit.SetFocus();
    testing::PressKey(edit, vkDelete);
    edit.SendWideText(u"a");
    edit.SendWideText(u"\u0103");  // an a with a breve
    EXPECT_EQ(edit.GetText(), "a");
    Press(dialog, "ChangeButton");
    if (spell_->IsChecking()) spell_->Cancel();
  });
  spell_->CheckWinControl(*memo_, CheckMode::WholeText);
  EXPECT_EQ(memo_->GetText(), "a");
  EXPECT_NE(messages_.front().find("Write it in another way"), std::string::npos);
}

TEST_F(SpellWindows, TheDialogLeadsThroughAText) {
  memo_->SetText("teh cat\r\nqqqqq the the\r\nquux");
  spell_->EndMessageWordCount = true;
  WhenWaiting([&](TForm& dialog) {
    EXPECT_EQ(memo_->GetSelText(), "teh");
    EXPECT_EQ(Find<TEdit>(dialog, "ReplaceWithEdit").GetText(), "the");
    Press(dialog, "ChangeButton");
    EXPECT_EQ(Find<TListBox>(dialog, "SuggestionsListbox").Items()[0], "(no suggestions)");
    EXPECT_FALSE(Find<TButton>(dialog, "ChangeButton").GetEnabled());
    Press(dialog, "UndoButton");
    EXPECT_EQ(memo_->GetSelText(), "teh");
    Press(dialog, "IgnoreButton");
    Enter(dialog, "ReplaceWithEdit", "on");
    EXPECT_TRUE(testing::FindControl(dialog, "Repeated Word:"));
    EXPECT_FALSE(Find<TButton>(dialog, "AddButton").GetEnabled());
    Press(dialog, "ChangeButton");
    Press(dialog, "AddButton");
  });
  spell_->CheckWinControl(*memo_, CheckMode::WholeText);
  EXPECT_EQ(memo_->GetText(), "teh cat\r\non the\r\nquux");
  ASSERT_EQ(messages_.size(), 1U);
  EXPECT_TRUE(messages_[0].starts_with("The spelling check is complete.\r\n\r\nWords checked: "));
  EXPECT_EQ(spell_->SpellDialog(), nullptr);
  EXPECT_TRUE(spell_->OpenCustomDictionary("me.adu")->IsIgnored("quux"));
}

// While she works in the text the buttons are grey. The click that brings her back must not answer for a
// word that comes up only then.
TEST_F(SpellWindows, TheClickThatActivatesTheDialogOnlyDoesThat) {
  memo_->SetText("teh cat teh");
  WhenWaiting([&](TForm& dialog) {
    form_.Show();
    testing::ProcessEvents();
    EXPECT_FALSE(Find<TButton>(dialog, "ChangeButton").GetEnabled());
    memo_->SetSelText("the");  // by hand
    testing::QuickHand hand(100);
    hand.Click(Find<TButton>(dialog, "ChangeButton"), 0);  // the pointer is there before
    hand.Play();
    dialog.Show();
    testing::ProcessEvents();
    EXPECT_EQ(memo_->GetSelStart(), 8);
    hand.Click(Find<TButton>(dialog, "ChangeButton"));
    hand.Play();
    EXPECT_EQ(memo_->GetText(), "the cat teh");
    hand.Rest(500);
    hand.Click(Find<TButton>(dialog, "ChangeButton"));
    hand.Play();
  });
  spell_->CheckWinControl(*memo_, CheckMode::WholeText);
  EXPECT_EQ(memo_->GetText(), "the cat the");
}

TEST_F(SpellWindows, AHalfTypedWordIsThereWhenSheComesBack) {
  memo_->SetText("teh on teh");
  WhenWaiting([&](TForm& dialog) {
    testing::QuickHand hand(100);
    const auto look_elsewhere = [&] {
      hand.Play();
      form_.Show();
      testing::ProcessEvents();
      dialog.Show();
      testing::ProcessEvents();
    };
    hand.Type("c");
    look_elsewhere();
    hand.Type("at\n");
    look_elsewhere();
    hand.Type("the\n");
    hand.Play();
    if (spell_->IsChecking()) spell_->Cancel();
  });
  spell_->CheckWinControl(*memo_, CheckMode::WholeText);
  EXPECT_EQ(memo_->GetText(), "cat on the");
}

TEST_F(SpellWindows, AHalfTypedWordIsNotMeantForTheNextText) {
  spell_->BeginMultiPartCheck();
  for (spell_->TextNumber = 0; spell_->TextNumber < 2; ++spell_->TextNumber) {
    memo_->SetText("teh cat");
    WhenWaiting([&](TForm& dialog) {
      testing::QuickHand hand(100);
      if (spell_->TextNumber == 0) {
        hand.Type("c");
        hand.Play();
        form_.Show();
        testing::ProcessEvents();
        memo_->SetSelText("a");  // by hand
        dialog.Show();
        testing::ProcessEvents();
      } else {
        hand.Type("\n");
        hand.Play();
      }
      if (spell_->IsChecking()) spell_->Cancel();
    });
    spell_->CheckWinControl(*memo_, CheckMode::WholeText);
  }
  spell_->EndMultiPartCheck();
  EXPECT_EQ(memo_->GetText(), "the cat");
}

TEST_F(SpellWindows, AfterTheOptionsTheWordIsLookedAtAgain) {
  SaveFile(Path("Other.adm"), CompileDictionary({"quux"}, {"Other words", 1036}));
  memo_->SetText("teh quux teh");
  spell_->OnShowConfigDialog = [this](TObject*, TComponent*) {
    spell_->Configuration().GetMainDictionaries().Add("Other.adm");
  };
  WhenWaiting([&](TForm& dialog) {
    Press(dialog, "ChangeButton");
    EXPECT_EQ(memo_->GetSelText(), "quux");
    Press(dialog, "OptionsButton");
    EXPECT_EQ(memo_->GetSelText(), "teh");
    EXPECT_TRUE(Find<TEdit>(dialog, "ReplaceWithEdit").Focused());
    Press(dialog, "UndoButton");
    EXPECT_EQ(memo_->GetText(), "teh quux teh");
    spell_->Cancel();
  });
  spell_->CheckWinControl(*memo_, CheckMode::WholeText);
}

// By the second press the list holds the suggestions for another word.
TEST_F(SpellWindows, ADoubleClickOnASuggestionChangesOneWord) {
  memo_->SetText("thee teh");
  WhenWaiting([&](TForm& dialog) {
    auto& list = Find<TListBox>(dialog, "SuggestionsListbox");
    const TRect second = list.ItemRect(1);
    testing::DoubleClick(list, 20, second.top + 3);
    EXPECT_EQ(list.Items()[list.GetItemIndex()], Find<TEdit>(dialog, "ReplaceWithEdit").GetText());
    EXPECT_EQ(memo_->GetSelText(), "teh");
    EXPECT_TRUE(Find<TEdit>(dialog, "ReplaceWithEdit").Focused());
    spell_->Cancel();
  });
  spell_->CheckWinControl(*memo_, CheckMode::WholeText);
}

TEST_F(SpellWindows, ClosingEitherWindowEndsTheCheck) {
  memo_->SetText("zz");
  WhenWaiting([](TForm& dialog) { dialog.Close(); });
  spell_->CheckWinControl(*memo_, CheckMode::SelectionThenRest);
  EXPECT_TRUE(spell_->Cancelled());
  WhenWaiting([this](TForm&) { form_.Close(); });
  spell_->CheckWinControl(*memo_, CheckMode::WholeText);
  EXPECT_FALSE(spell_->IsChecking());
  EXPECT_TRUE(messages_.empty());
}

TEST_F(SpellWindows, AModalDialogServesEachPartOfACheck) {
  memo_->SetText("aa\r\nteh bb");
  memo_->Select(4, 3);
  spell_->DialogShowModal = true;
  spell_->OnPromptWord = [this](TObject*, const std::string& word, bool) {
    messages_.push_back(word);
    WhenWaiting([](TForm& dialog) { Press(dialog, "IgnoreButton"); });
  };
  spell_->CheckWinControl(*memo_, CheckMode::SelectionThenRest);
  EXPECT_EQ(messages_, (Words{"teh", spell_->GetString(lsCheckRest), "bb", "aa", spell_->GetString(lsComplete)}));
}

TEST_F(SpellWindows, TheOptionsChangeTheConfigurationAtOnce) {
  ForceDirectories(Path("more"));
  SaveFile(Path("more/Other.adm"), CompileDictionary({"quux"}, {"Other words", 1036}));
  TFileDialog::Answer = [this](TFileDialog&) { return Path("more"); };
  testing::WhenModal([&](TForm& dialog) {
    auto& capitals = Find<TCheckBox>(dialog, "Ignore words in UPPERCASE");
    testing::Click(capitals, 8, capitals.GetHeight() / 2);
    EXPECT_TRUE(spell_->WordAccepted("NATO"));
    auto& list = Find<TCheckListBox>(dialog, "MainDictionaries");
    const auto click_second_row = [&] { testing::Click(list, 100, list.ItemRect(1).top + 3); };
    click_second_row();
    EXPECT_EQ(list.Items().GetTextStr(), "Few words\r\nOther words\r\nLocate Dictionaries...\r\n");
    click_second_row();
    EXPECT_TRUE(spell_->WordAccepted("quux"));
    Press(dialog, "ResetButton");
    EXPECT_FALSE(spell_->WordAccepted("NATO") || spell_->WordAccepted("quux"));
    Press(dialog, "OK");
  });
  spell_->ShowConfigDialog();
  TFileDialog::Answer = nullptr;
}

TEST_F(SpellWindows, ADictionaryIsMadeEditedRenamedAndDeleted) {
  testing::WhenModal([&](TForm& dialog) {
    testing::WhenModal([](TForm& question) { Enter(question, "NameEdit", "names"); });
    Press(dialog, "NewButton");
    testing::WhenModal([](TForm& editor) {
      for (const char* name : {"Anna", "Bob"}) Enter(editor, "IgnoreEdit", name);
      Press(editor, "DeleteIgnoreButton");
      Find<TEdit>(editor, "ReplaceEdit").SetText("Anna");
      Find<TEdit>(editor, "WithEdit").SetText("Hanna");
      EXPECT_FALSE(Find<TButton>(editor, "AddAutoCorrectButton").GetEnabled());
      Press(editor, "OK");
    });
    Press(dialog, "EditButton");
    EXPECT_TRUE(spell_->WordKnown("Anna") && !spell_->WordKnown("Bob"));

    testing::PressKey(Find<TCheckListBox>(dialog, "CustomDictionaries"), vkF2);
    Enter(dialog, "RenameEdit", "people");
    EXPECT_TRUE(FileExists(Path("people.adu")) && spell_->WordKnown("Anna"));
    Press(dialog, "DeleteButton");
    EXPECT_FALSE(FileExists(Path("people.adu")) || spell_->WordKnown("Anna"));
    Press(dialog, "OK");
  });
  spell_->ShowCustomDictionariesDialog();
}

TEST_F(SpellWindows, ThePopupMenuReplacesAndRemembers) {
  spell_->OnPopupDoMenu = [](TObject*, TObject* menu, TPoint, int&, std::string&) {
    TMenuItem& items = static_cast<TPopupMenu*>(menu)->Items();
    EXPECT_EQ(items.Items(0)->Caption, "the");
    items.Items(items.Count() - 2)->Items(1)->Click();  // "Auto Correct", its second word
  };
  std::string word = "teh", replacement;
  EXPECT_EQ(spell_->ShowPopupMenu(memo_, TSpellPopupOptions::UpTo(spReplace), {}, word), spAutoCorrect);
  EXPECT_EQ(word, "tech");
  EXPECT_TRUE(spell_->FindAutoCorrect("teh", replacement));
}

TEST_F(SpellWindows, AnItemThatTheOwnerAddsToThePopupMenuCounts) {
  int clicks = 0;
  spell_->OnPopupAddMenuItem = [&](TObject*, TObject* menu, TObject* parent, const std::string& caption, bool, bool,
                                   int, TObject*& made) {
    TMenuItem* item =
        (parent ? *static_cast<TMenuItem*>(parent) : static_cast<TPopupMenu*>(menu)->Items()).Add("Say " + caption);
    item->OnClick = [&](TObject*) { ++clicks; };
    made = item;
  };
  spell_->OnPopupDoMenu = [](TObject*, TObject* menu, TPoint, int&, std::string&) {
    static_cast<TPopupMenu*>(menu)->Items().Items(0)->Click();
  };
  std::string word = "teh";
  EXPECT_EQ(spell_->ShowPopupMenu(memo_, TSpellPopupOptions::UpTo(spReplace), {}, word), spReplace);
  EXPECT_EQ(word, "the");
  EXPECT_EQ(clicks, 1);
}

TEST_F(SpellWindows, TheOwnerChoosesFontsAndPlaceOfTheDialog) {
  memo_->SetText("teh");
  spell_->UILanguageUseFonts = true;
  spell_->UILanguageFontControls.SetHeight(-17);
  spell_->UILanguageFontText.SetHeight(-23);
  spell_->DialogInitialPos = ipUserDefined;
  spell_->OnPositionDialog = [this](TObject*) { spell_->PlaceDialogAvoidingControl(); };
  WhenWaiting([&](TForm& dialog) {
    EXPECT_EQ(Find<TButton>(dialog, "ChangeButton").Font().GetHeight(), -17);
    EXPECT_EQ(Find<TEdit>(dialog, "ReplaceWithEdit").Font().GetHeight(), -23);
    EXPECT_EQ(dialog.NormalBounds().top, spell_->Parser()->GetControlRect().bottom);
    spell_->Cancel();
  });
  spell_->CheckWinControl(*memo_, CheckMode::WholeText);
  spell_->PlaceDialogNearWord(true, true);  // nothing to place
}

TEST(SpellDialogPlace, StaysOnTheScreenOfItsWord) {
  const TRect second_screen{1920, 0, 3840, 1080}, dialog{0, 0, 400, 200};
  EXPECT_EQ(NearRect(dialog, {2000, 100, 2040, 115}, true, true, second_screen), (TPoint{2000, 115}));
  EXPECT_EQ(NearRect(dialog, {3800, 1000, 3830, 1015}, true, true, second_screen), (TPoint{3440, 800}));
  EXPECT_EQ(BesideControl({400, 200}, {2000, 100, 3000, 1000}, second_screen), (TPoint{3000, 100}));
}

}  // namespace
}  // namespace quillbox::spelling
