#include <gtest/gtest.h>

#include "app/tests/main_window_fixture.h"
#include "controls/entry/outline.h"
#include "dictionaries/drag_list.h"
#include "dictionaries/suggestions.h"
#include "platform/ui/menus.h"
#include "spell/ui/proof_spell.h"
#include "workbench/result_grid.h"

using namespace quillbox;
using namespace quillbox::study;
using namespace quillbox::testing;

namespace {

const std::vector<PeopleFolder::Case> kPetOwners = {{"F", 30, "19991231", "My dog and my cat chase the bees"},
                                                    {"M", 4, "20210102", "A cat, a cat!"}};

// The main window on a study whose options name the dictionary Pets.CAT.
class DictionaryPageTest : public MainWindowTest {
 protected:
  DictionaryPageTest() {
    ForceDirectories(folder.InFolder("installed/Lists"));
    SaveFile(folder.InFolder("installed/Lists/Default.exc"), "A\r\nAND\r\nMY\r\n");
  }

  void Start(const std::string& dictionary, const std::string& options = "") {
    SaveFile(pets, dictionary);
    SaveFile(folder.InFolder("Study.OPT"), "[Quillbox]\r\nCategory List=Pets.CAT\r\n" + options);
    Restart();
  }
  void Restart() { Open(folder.Line()); }
  double Count(const std::string& word) {
    form->Recount();
    ProcessEvents();  // it tells what the count has brought
    const TS_StringList& words = study->LastCount()->CountedWords();
    return words.GetValue(words.IndexOf(word), 1);
  }
  void RunCommand(TForm1::PageNumber page, const std::string& caption) {
    TMenuItem& items = Grid(page).PopupMenu->Items();
    for (int i = 0; i < items.Count(); ++i)
      if (items.Items(i)->Caption == caption) items.Items(i)->Click();
    ProcessEvents();
  }
  TOutlineCPlus& Tree() { return Find<TOutlineCPlus>(*form, "ListBox"); }

  const PeopleFolder folder{kPetOwners};
  const std::string pets = folder.InFolder("Pets.CAT");
};

}  // namespace

TEST_F(DictionaryPageTest, ChangesNothingWhileAPassRuns) {
  const std::string dictionary = "PETS\n\tDOG (1)\n\tCAT (1)\n";
  Start(dictionary, "Select items=1\r\n");
  Tree().SetSelectedItem(2);
  const int revision = study->Revision();
  form->RunPass([&](TProgress&) {
    for (const int key : {vkDelete, vkF2, vkInsert, vkSpace}) PressKey(Tree(), key);
    Tree().OnChecked(&Tree(), 2);
    Find<TCheckBox>(*form, "Categorization:").SetChecked(false);
    Press(*form, "New...");
  });
  EXPECT_EQ(study->Revision(), revision);
  EXPECT_EQ(ReadFile(pets), dictionary);
  EXPECT_TRUE(Find<TCheckBox>(*form, "Categorization:").GetChecked());
}

TEST_F(DictionaryPageTest, KeepsTheLevelAndTakesFilesOfOtherPrograms) {
  Start("PETS\n\tDOGS\n\t\tBIG\n\t\t\tDOG (1)\n\tCATS\n\t\tCAT (1)\n", "Category level=3\r\n");
  EXPECT_EQ(study->GetOptions().IncludeLevel, 3);
  EXPECT_EQ(Count("BIG"), 1);
  form->Close();
  Restart();
  EXPECT_EQ(study->GetOptions().IncludeLevel, 3);
  EXPECT_TRUE(study->Words().TakesPart(study->Dictionary()));
  EXPECT_TRUE(messages.empty());
}

TEST_F(DictionaryPageTest, NeverSavesHalfADictionary) {
  const std::string broken = "PETS\r\n\tDOG (1)\r\nMORE\r\n\t\t\tTOO DEEP (1)\r\n";
  Start(broken);
  ASSERT_EQ(messages.size(), 1u);
  EXPECT_NE(messages[0].find("Pets.CAT"), std::string::npos);
  EXPECT_THAT(Find<TEdit>(*form, "ChangeL").GetHint(), HasSubstr("could not be read"));
  EXPECT_FALSE(study->Words().TakesPart(study->Dictionary()));
  EXPECT_EQ(Count("DOG"), 1);
  form->Close();
  EXPECT_EQ(ReadFile(pets), broken);
  EXPECT_FALSE(FileExists(ChangeFileExt(pets, ".~AT")));

  SaveFile(ChangeFileExt(pets, ".~AT"), "PETS\r\n");
  Restart();
  EXPECT_THAT(Find<TEdit>(*form, "ChangeL").GetHint(), HasSubstr("older version lies there as \"Pets.~AT\""));
}

TEST_F(DictionaryPageTest, WhatThereIsToSayComesInOneWindowOverWhatItIsAbout) {
  std::string cases;
  SetMessageHandler([&](const std::string& text, TMsgDlgType, unsigned) {
    messages.push_back(text);
    cases = Find<TLabel>(*form, "Panel5").GetCaption();
    return mrOk;
  });
  SaveFile(ChangeFileExt(pets, ".EXC"), "\xD0\x96\r\n");
  Start("PETS\r\n\tDOG (1)\r\n\tR&D (1)\r\n\tCAF\xC3\x89_\xD0\x96 (1)\r\nBEES\r\n\tBEES (1)\r\n",
        "Exclusion List=Pets.EXC\r\nRecord filter=SEX=\"F\"\r\n");
  EXPECT_THAT(messages,
              ::testing::ElementsAre(::testing::AllOf(HasSubstr("holds letters"), HasSubstr("Pets.EXC"))));
  EXPECT_THAT(cases, ::testing::EndsWith("Number of cases: 1"));
  messages.clear();
  ClickTab(TForm1::kFrequencies);
  EXPECT_THAT(messages, ::testing::ElementsAre());
  EXPECT_THAT(Info(), HasSubstr("1 entry has no effect: see \"Statistics...\""));
  EXPECT_THAT(Statistics(), HasSubstr("R&D"));
}

TEST_F(DictionaryPageTest, WordsGoInAndOut) {
  Start("PETS\r\n\tDOG (1)\r\n");
  form->Recount();
  EXPECT_FALSE(study->RecountNeeded());
  WhenModal([](TForm& dialog) {
    Find<TOutlinePlus>(dialog, "ToStr").SetSelectedItem(2);
    Click(Find<TButton>(dialog, "OK"));
  });
  form->AddToDictionary({"CAT", "GUINEA PIG", "DOG"});
  EXPECT_EQ(ReadFile(pets), "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n\tGUINEA_PIG (1)\r\n");
  EXPECT_TRUE(study->RecountNeeded());
  EXPECT_EQ(Count("PETS"), 4);

  EXPECT_TRUE(form->RemoveFromDictionary({"CAT"}));
  EXPECT_EQ(Count("PETS"), 1);
  EXPECT_FALSE(form->RemoveFromDictionary({"BEES"}));
  answer = mrNo;  // a category goes with its words: asked first
  EXPECT_FALSE(form->RemoveFromDictionary({"PETS"}));
  EXPECT_FALSE(form->AddToExclusionList({"BEES", "PETS"}));
  EXPECT_FALSE(form->AddToExclusionList({"MY_DOG"})) << "DOG would count less";
  EXPECT_FALSE(form->AddToExclusionList(std::vector<std::string>(21, "BEES"))) << "all rows were selected";
  answer = mrYes;
  EXPECT_TRUE(form->RemoveFromDictionary({"PETS"}));
  EXPECT_EQ(ReadFile(pets), "");
}

TEST_F(DictionaryPageTest, UncheckedEntriesAreNotCounted) {
  Start("PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n", "Select items=1\r\n");
  EXPECT_EQ(Count("PETS"), 4);
  Tree().SetSelectedItem(3);
  PressKey(Tree(), vkSpace);
  EXPECT_TRUE(study->RecountNeeded());
  EXPECT_EQ(Count("PETS"), 1);
  form->Close();
  Restart();
  EXPECT_EQ(Count("PETS"), 1);
  EXPECT_EQ(ReadFile(pets), "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
}

TEST_F(DictionaryPageTest, OverlapsAreAllowedOnce) {
  Start("PETS\r\n\tCAT (1)\r\nNOISE\r\n\tCAT (1)\r\n");
  EXPECT_EQ(Count("NOISE"), 3);
  EXPECT_EQ(messages.size(), 1u);
  EXPECT_FALSE(study->RecountNeeded());
  EXPECT_TRUE(study->GetOptions().Overlap);
  EXPECT_EQ(Count("PETS"), 3);
  EXPECT_EQ(messages.size(), 1u);
}

TEST_F(DictionaryPageTest, TheInstalledExclusionListStaysAsItIs) {
  Start("");
  const std::string installed = folder.InFolder("installed/Lists/Default.exc"), before = ReadFile(installed);
  EXPECT_EQ(Count("CAT"), 3);
  form->AddToExclusionList({"CAT", "MY"});
  EXPECT_EQ(Count("CAT"), 0);
  EXPECT_EQ(ReadFile(installed), before);
  EXPECT_EQ(ReadFile(JoinPath(ProgramFolder(), "Dict/Default.exc")), "A\r\nAND\r\nCAT\r\nMY\r\n");

  // A missing one: its name turns red, and nothing is excluded.
  DeleteFile(JoinPath(ProgramFolder(), "Dict/Default.exc"));
  EXPECT_EQ(Count("CAT"), 3);
  EXPECT_FALSE(study->Words().TakesPart(study->ExclusionList()));
  EXPECT_EQ(Find<TEdit>(*form, "ExclusionL").Font().GetColor(), clRed);

  // Back again, it can be switched on.
  SaveFile(JoinPath(ProgramFolder(), "Dict/Default.exc"), "CAT\n");
  Click(Find<TCheckBox>(*form, "Exclusion:"));
  EXPECT_EQ(Count("CAT"), 0);
  EXPECT_EQ(Find<TEdit>(*form, "ExclusionL").Font().GetColor(), clWindowText);
}

TEST_F(DictionaryPageTest, TwoStudiesKeepTheirOwnExclusionLists) {
  Start("");
  const std::string other = JoinPath(ProgramFolder(), "Dict/Default.exc");
  ForceDirectories(ExtractFileDir(other));
  SaveFile(other, "ZEBRA\r\n");  // by another window, after this one began with the installed list
  form->AddToExclusionList({"CAT"});
  EXPECT_EQ(Count("CAT"), 0);
  EXPECT_EQ(ReadFile(other), "ZEBRA\r\n");
}

TEST_F(DictionaryPageTest, AListIsSavedBesideTheDataWhereverItComesFrom) {
  Start("");
  std::string proposed;
  TFileDialog::Answer = [&](TFileDialog& dialog) {
    proposed = dialog.InitialDir;
    return std::string();
  };
  WordCommands commands(*form);
  commands.SaveFileAs(study->ExclusionList());
  EXPECT_EQ(proposed, ExtractFileDir(pets));

  const std::string theirs = TempFileName("colleague", "");
  ForceDirectories(theirs);
  SaveFile(JoinPath(theirs, "Ours.EXC"), "CAT\r\n");
  study->Words().Open(study->ExclusionList(), JoinPath(theirs, "Ours.EXC"));
  commands.SaveFileAs(study->ExclusionList());
  EXPECT_EQ(proposed, ExtractFileDir(pets));
  commands.OpenFile(study->ExclusionList());
  EXPECT_EQ(proposed, theirs);

  Start("", "Exclusion List=/home/zoe/Own.EXC\r\n");
  WordCommands(*form).OpenFile(study->ExclusionList());
  EXPECT_EQ(proposed, ExtractFileDir(pets)) << "there is no such folder here";
}

TEST_F(DictionaryPageTest, WhatAResultGivesIsFoundWithStemmingToo) {
  ForceDirectories(folder.InFolder("installed/Proof"));
  SaveFile(folder.InFolder("installed/Proof/Test.lem"), "[Exceptions]\r\ncat=FELINE\r\n[1]\r\ns=\r\n");
  Start("PETS\r\n\tDOG (1)\r\n");
  study->ChangeOptions([](Options& options) {
    options.StemmingActive = true;
    options.StemmingList = "Test";
    options.MinFreqPhrase = 1;
  });
  ClickTab(TForm1::kPhrases);
  Press(*form, "  Go");
  workbench::ChooseRow(Grid(TForm1::kPhrases), RowOf(Grid(TForm1::kPhrases), "CAT CHASE THE BEES"));
  WhenModal([](TForm& dialog) {
    Find<TOutlinePlus>(dialog, "ToStr").SetSelectedItem(2);
    Click(Find<TButton>(dialog, "OK"));
  });
  RunCommand(TForm1::kPhrases, "To categorization dictionary...");
  EXPECT_EQ(ReadFile(pets), "PETS\r\n\tDOG (1)\r\n\tCAT_CHASE_THE_BEES (1)\r\n");
  EXPECT_EQ(Count("PETS"), 2);
}

TEST_F(DictionaryPageTest, AnExclusionListIsNamedWhenItChanges) {
  Start("");
  ClickTab(TForm1::kFrequencies);
  workbench::ChooseRow(Grid(TForm1::kFrequencies), RowOf(Grid(TForm1::kFrequencies), "CAT"));
  RunCommand(TForm1::kFrequencies, "To exclusion list");
  EXPECT_THAT(Info(), HasSubstr("CAT is new in the exclusion list Default.exc, which all studies"));
}

TEST_F(DictionaryPageTest, TheLastCopyIsNotLostOnAClick) {
  Start("PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
  DeleteFile(pets);
  EXPECT_EQ(Count("DOG"), 1);
  EXPECT_EQ(messages.size(), 1u);
  Click(Find<TCheckBox>(*form, "Categorization:"));
  EXPECT_FALSE(Find<TCheckBox>(*form, "Categorization:").GetChecked());
  EXPECT_EQ(Tree().GetItemCount(), 3);
  answer = mrNo;
  form->Close();
  ASSERT_TRUE(form->GetVisible());
  EXPECT_THAT(messages.back(), HasSubstr("Close and lose them?"));
  TFileDialog::Answer = [this](TFileDialog&) { return folder.InFolder("Saved.CAT"); };
  Press(*form, "Save as...");
  EXPECT_EQ(Count("PETS"), 4);
}

TEST_F(DictionaryPageTest, AsksBeforeChangesAreLost) {
  Start("PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
  // A folder stands where the backup belongs: nobody can write there.
  ForceDirectories(ChangeFileExt(pets, ".~AT"));
  EXPECT_TRUE(form->RemoveFromDictionary({"CAT"}));
  EXPECT_EQ(messages.size(), 1u);
  answer = mrNo;
  TFileDialog::Answer = [this](TFileDialog&) { return pets; };
  Press(*form, "Open...");
  EXPECT_TRUE(study->Dictionary().Edited());
  form->Close();
  EXPECT_TRUE(form->GetVisible());
}

TEST_F(DictionaryPageTest, DraggedEntriesStandWhereTheyMakeSense) {
  Start("PETS\r\n\tDOG (1)\r\nWILD\r\n\tBEES (1)\r\n");
  TOutlineCPlus& tree = Tree();
  const auto drag = [&](int from, int onto) {
    const int height = tree.GetItemHeight();
    Drag(tree, {60, height * from - height / 2}, {60, height * onto - height / 2});
  };
  drag(4, 2);  // onto a word: beside it
  EXPECT_EQ(ReadFile(pets), "PETS\r\n\tBEES (1)\r\n\tDOG (1)\r\nWILD\r\n");
  EXPECT_TRUE(messages.empty());
}

TEST_F(DictionaryPageTest, EntriesAreMovedWithoutAMouse) {
  Start("PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\nWILD\r\n\tCAT (1)\r\n");
  TShiftState alt;
  alt.alt = true;
  Tree().SetSelectedItem(2);
  PressKey(Tree(), vkDown, alt);
  EXPECT_EQ(ReadFile(pets), "PETS\r\n\tCAT (1)\r\n\tDOG (1)\r\nWILD\r\n\tCAT (1)\r\n");
  for (const int key : {vkLeft, vkDown, vkRight}) PressKey(Tree(), key, alt);
  EXPECT_EQ(ReadFile(pets), "PETS\r\n\tCAT (1)\r\nWILD\r\n\tCAT (1)\r\n\tDOG (1)\r\n");
  EXPECT_EQ(Tree().SelectedNode()->GetText(), "DOG (1)");
}

TEST_F(DictionaryPageTest, NewWordsAreSeen) {
  Start("PETS\r\n\tDOGS\r\n\t\tDOG (1)\r\n");
  WhenModal([](TForm& dialog) {
    Find<TOutlinePlus>(dialog, "ToStr").SetSelectedItem(3);
    Click(Find<TButton>(dialog, "OK"));
  });
  form->AddToDictionary({"PUPPY"});
  EXPECT_EQ(Tree().Tree().RowCount(), 4);
}

TEST_F(DictionaryPageTest, EditsThatWouldLoseSomethingAreRefused) {
  const std::string dictionary = "PETS\r\n\tDOG (1)\r\nWILD\r\n\tPets\r\n";
  Start(dictionary);
  Tree().SetSelectedItem(3);
  WhenModal([](TForm& dialog) {
    Find<TEdit>(dialog, "EntryName").SetText("pets");
    Click(Find<TButton>(dialog, "OK"));
    Click(Find<TButton>(dialog, "Cancel"));
  });
  Press(*form, "Edit");
  TShiftState alt;
  alt.alt = true;
  Tree().SetSelectedItem(4);
  PressKey(Tree(), vkLeft, alt);
  ASSERT_EQ(messages.size(), 2u);
  for (const std::string& message : messages) EXPECT_THAT(message, HasSubstr("in this place already"));
  EXPECT_EQ(ReadFile(pets), dictionary);
  EXPECT_FALSE(study->Dictionary().Edited());

  Click(Find<TRadioButton>(*form, "Exclusion list"));
  WhenModal([](TForm& dialog) {
    dialog.GetActiveControl()->SetText(" ");
    Click(Find<TButton>(dialog, "OK"));
  });
  Press(*form, "Edit");
  EXPECT_THAT(messages.back(), HasSubstr("Type a word"));
  EXPECT_EQ(study->ExclusionList().Lines().size(), 3u);
}

TEST_F(DictionaryPageTest, AnEditMeetsTheFileAsItIsNow) {
  Start("PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
  Tree().SetSelectedItem(3);
  SaveFile(pets, "BIRDS\r\n\tOWL (1)\r\nPETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
  Press(*form, "Delete");
  EXPECT_EQ(ReadFile(pets), "BIRDS\r\n\tOWL (1)\r\nPETS\r\n\tDOG (1)\r\n");
  SaveFile(pets, "BIRDS\r\n\tOWL (1)\r\n");
  Press(*form, "Delete");  // of DOG, which has gone
  EXPECT_EQ(ReadFile(pets), "BIRDS\r\n\tOWL (1)\r\n");
}

TEST_F(DictionaryPageTest, AbortingTheOverlapQuestionCountsNothing) {
  Start("PETS\r\n\tCAT (1)\r\nNOISE\r\n\tCAT (1)\r\n");
  answer = mrAbort;
  WhenModal([](TForm& list) { Click(Find<TButton>(list, "Close")); });
  ClickTab(TForm1::kCrosstab);
  EXPECT_FALSE(study->LastCount()->Exists());
  EXPECT_EQ(messages.size(), 1u);
  answer = mrYes;
  Press(*form, "Recount");
  EXPECT_EQ(Grid(TForm1::kCrosstab).GetRowCount(), 3);
  EXPECT_EQ(messages.size(), 2u);
}

TEST_F(DictionaryPageTest, ItsControlsAnswerToTheirLetters) {
  Start("PETS\r\n\tDOG (1)\r\n");
  TShiftState alt;
  alt.alt = true;
  PressKey(Tree(), 'C', alt);
  EXPECT_FALSE(study->Words().TakesPart(study->Dictionary()));
  bool edited = false;
  WhenModal([&](TForm& dialog) {
    edited = true;
    Click(Find<TButton>(dialog, "Cancel"));
  });
  PressKey(Tree(), 'D', alt);
  EXPECT_TRUE(edited);
  PressKey(Tree(), 'F', alt);
  EXPECT_EQ(form->Notebook().GetPageIndex(), TForm1::kFrequencies);
}

TEST_F(DictionaryPageTest, TheWordsMarkedInATextAreThoseThatWereCounted) {
  Start("PETS\n\tDOG* (1)\n\tBIG_CAT (1)\nWILD\n\tBEES (1)\n");
  study->ChangeOptions([](Options& options) { options.InBraces = true; });
  form->Recount();
  const std::string text = "Dogs, a big\r\ncat, {bees} a cat; bees";
  std::vector<std::string> marked;
  for (const DictionaryHits::Hit& hit : study->LastCount()->MakeDictionaryHits()->Find(text))
    marked.push_back(hit.category + " " + text.substr(hit.position, hit.length));
  EXPECT_THAT(marked, ::testing::ElementsAre("PETS Dogs", "PETS big\r\ncat", "WILD bees"));
}

TEST_F(DictionaryPageTest, SuggestionsAreWordsThatNoEntryCoversYet) {
  Start("PETS\n\tCAT (2)\n\tCHA (1)\n\tBEE (1)\n\tBEE? (1)\n");
  form->Recount();
  spelling::TProofSpell3 spell(nullptr);
  const auto suggest = [&](const char* word, SuggestionKind kind) {
    return FindSuggestions(word, kind, *study->LastCount(), spell);
  };
  using Words = std::vector<SuggestedWord>;
  EXPECT_EQ(suggest("CHA", SuggestionKind::SameBeginning), (Words{{"CHASE", 1}}));
  EXPECT_EQ(suggest("DOT", SuggestionKind::SimilarSpelling), (Words{{"DOG", 1}}));
  EXPECT_EQ(suggest("BEE", SuggestionKind::SameBeginning), Words{});
}

TEST_F(DictionaryPageTest, TheDragEditorOffersNoCategoryAndSkipsNoWord) {
  Start("OUR PETS\n\tCAT (1)\n");
  Press(*form, "DragBtn");
  TForm& editor = *Screen().Forms().back();
  auto& words = Find<DragList>(editor, "Words");
  ASSERT_EQ(words.Items().GetTextStr(), "BEES\r\nCHASE\r\nDOG\r\nTHE\r\n");

  Find<TOutlineCPlus>(editor, "AllCat").SetSelectedItem(1);
  words.SetFocus();
  TShiftState extend;
  extend.shift = true;
  PressKey(vkHome);
  PressKey(vkDown, extend);
  PressKey(vkReturn);
  EXPECT_THAT(words.ChosenTexts(), ::testing::ElementsAre("DOG"));
}

TEST_F(DictionaryPageTest, TheDragEditorMovesWordsIntoCategories) {
  Start("PETS\n\tCAT (1)\nWILD\n\tOWL (1)\n");
  Press(*form, "DragBtn");
  TForm& editor = *Screen().Forms().back();
  auto& words = Find<DragList>(editor, "Words");
  auto& categories = Find<TOutlineCPlus>(editor, "AllCat");
  EXPECT_EQ(words.Items().GetTextStr(), "BEES\r\nCHASE\r\nDOG\r\nTHE\r\n");

  const int row = categories.GetItemHeight();
  Drag(words, {20, 5}, words.ScreenToClient(categories.ClientToScreen({40, row * 3 / 2})));
  Find<TEdit>(editor, "Filter").SetText("do");
  categories.SetSelectedItem(1);
  words.SetFocus();
  PressKey(vkHome);
  PressKey(vkReturn);
  EXPECT_EQ(words.Items().GetCount(), 0);
  EXPECT_THAT(study->Dictionary().Lines(),
              ::testing::ElementsAre("PETS", "\tCAT (1)", "\tDOG (1)", "WILD", "\tOWL (1)", "\tBEES (1)"));
  EXPECT_EQ(Count("WILD"), 1);
}
