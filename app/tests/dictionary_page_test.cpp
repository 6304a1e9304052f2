#include <gtest/gtest.h>

#include "app/dictionary_page.h"
#include "app/main_form.h"
#include "app/tests/study.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/testing.h"

using namespace quillbox;
using namespace quillbox::testing;

namespace {

const std::vector<Study::Case> kCases = {{"F", 30, "19991231", "My dog and my cat chase the bees"},
                                         {"M", 4, "20210102", "A cat, a cat!"}};

// The main window on a study whose options name the dictionary Pets.CAT.
class DictionaryPageTest : public ::testing::Test {
 protected:
  DictionaryPageTest() {
    SetMessageHandler([this](const std::string& text, TMsgDlgType, unsigned) {
      messages.push_back(text);
      return answer;
    });
    ForceDirectories(study.InFolder("installed/Dict"));
    SaveFile(study.InFolder("installed/Dict/Default.exc"), "A\r\nAND\r\nMY\r\n");
  }
  ~DictionaryPageTest() override {
    SetMessageHandler({});
    TFileDialog::Answer = {};
  }

  void Start(const std::string& dictionary, const std::string& options = "") {
    SaveFile(pets, dictionary);
    SaveFile(study.InFolder("Study.OPT"), "[Quillbox]\r\nCategory List=Pets.CAT\r\n" + options);
    Restart();
  }
  void Restart() {
    form.reset();
    data.reset();
    data = std::make_unique<DataFile>(study.Line());
    form = std::make_unique<TForm1>(*data);
    form->Show();
    ProcessEvents();
  }
  double Count(const std::string& word) {
    form->CountWords();
    const TS_StringList& words = form->TextEngine.CountedWords;
    return words.GetValue(words.IndexOf(word), 1);
  }
  TOutlineCPlus& Tree() { return Find<TOutlineCPlus>(*form, "ListBox"); }

  const Study study{kCases};
  const std::string pets = study.InFolder("Pets.CAT");
  std::vector<std::string> messages;
  int answer = mrYes;
  std::unique_ptr<DataFile> data;
  std::unique_ptr<TForm1> form;
};

}  // namespace

TEST_F(DictionaryPageTest, KeepsTheLevelAndTakesFilesOfOtherPrograms) {
  Start("PETS\n\tDOGS\n\t\tBIG\n\t\t\tDOG (1)\n\tCATS\n\t\tCAT (1)\n", "Category level=3\r\n");
  EXPECT_EQ(form->CurrentOptions().IncludeLevel, 3);
  EXPECT_EQ(Count("BIG"), 1);
  form->Close();
  Restart();
  EXPECT_EQ(form->CurrentOptions().IncludeLevel, 3);
  EXPECT_TRUE(form->CurrentOptions().SubstitutionActive);
  EXPECT_EQ(ReadFile(pets), "PETS\r\n\tDOGS\r\n\t\tBIG\r\n\t\t\tDOG (1)\r\n\tCATS\r\n\t\tCAT (1)\r\n");
  EXPECT_EQ(ReadFile(ChangeFileExt(pets, ".~AT")), ReadFile(pets));
  EXPECT_TRUE(messages.empty());
}

TEST_F(DictionaryPageTest, NeverSavesHalfADictionary) {
  const std::string broken = "PETS\r\n\tDOG (1)\r\nMORE\r\n\t\t\tTOO DEEP (1)\r\n";
  Start(broken);
  ASSERT_EQ(messages.size(), 1u);
  EXPECT_NE(messages[0].find("Pets.CAT"), std::string::npos);
  EXPECT_FALSE(form->CurrentOptions().SubstitutionActive);
  EXPECT_EQ(Count("DOG"), 1);
  form->Close();
  EXPECT_EQ(ReadFile(pets), broken);
  EXPECT_FALSE(FileExists(ChangeFileExt(pets, ".~AT")));
}

TEST_F(DictionaryPageTest, WordsGoInAndOut) {
  Start("PETS\r\n\tDOG (1)\r\n");
  form->CountWords();
  EXPECT_FALSE(form->RecountNeeded());
  WhenModal([](TForm& dialog) {
    Find<TOutlinePlus>(dialog, "ToStr").SetSelectedItem(2);
    Click(Find<TButton>(dialog, "OK"));
  });
  form->AddToDictionary({"CAT", "GUINEA PIG", "DOG"});
  EXPECT_EQ(ReadFile(pets), "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n\tGUINEA_PIG (1)\r\n");
  EXPECT_TRUE(form->RecountNeeded());
  EXPECT_EQ(Count("PETS"), 4);

  EXPECT_TRUE(form->Dictionaries().RemoveWords({"CAT"}));
  EXPECT_EQ(Count("PETS"), 1);
  EXPECT_FALSE(form->Dictionaries().RemoveWords({"BEES"}));
  answer = mrNo;  // a category goes with its words: asked first
  EXPECT_FALSE(form->Dictionaries().RemoveWords({"PETS"}));
  answer = mrYes;
  EXPECT_TRUE(form->Dictionaries().RemoveWords({"PETS"}));
  EXPECT_EQ(ReadFile(pets), "");
}

TEST_F(DictionaryPageTest, UncheckedEntriesAreNotCounted) {
  Start("PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n", "Select items=1\r\n");
  EXPECT_EQ(Count("PETS"), 4);
  Tree().GetItem(3)->SetChecked(false);
  form->SetRecountNeeded();
  EXPECT_EQ(Count("PETS"), 1);
  EXPECT_EQ(ReadFile(pets), "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
}

TEST_F(DictionaryPageTest, OverlapsAreAllowedOnce) {
  Start("PETS\r\n\tCAT (1)\r\nNOISE\r\n\tCAT (1)\r\n");
  EXPECT_EQ(Count("NOISE"), 3);
  EXPECT_EQ(messages.size(), 1u);
  EXPECT_FALSE(form->RecountNeeded());
  EXPECT_TRUE(form->CurrentOptions().Overlap);
  EXPECT_EQ(Count("PETS"), 3);
  EXPECT_EQ(messages.size(), 1u);
}

TEST_F(DictionaryPageTest, TheInstalledExclusionListStaysAsItIs) {
  Start("");
  const std::string installed = study.InFolder("installed/Dict/Default.exc"), before = ReadFile(installed);
  EXPECT_EQ(Count("CAT"), 3);
  form->AddToExclusionList({"CAT", "MY"});
  EXPECT_EQ(Count("CAT"), 0);
  EXPECT_EQ(ReadFile(installed), before);
  EXPECT_EQ(ReadFile(JoinPath(ProgramFolder(), "Dict/Default.exc")), "A\r\nAND\r\nCAT\r\nMY\r\n");

  // A missing one: its name turns red, and nothing is excluded.
  DeleteFile(JoinPath(ProgramFolder(), "Dict/Default.exc"));
  EXPECT_EQ(Count("CAT"), 3);
  EXPECT_FALSE(form->CurrentOptions().ExclusionActive);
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

TEST_F(DictionaryPageTest, AsksBeforeChangesAreLost) {
  Start("PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
  // A folder stands where the file was: nobody can write there.
  DeleteFile(pets);
  ForceDirectories(pets);
  EXPECT_TRUE(form->Dictionaries().RemoveWords({"CAT"}));
  EXPECT_EQ(messages.size(), 1u);
  answer = mrNo;
  EXPECT_FALSE(form->Dictionaries().MayClose());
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
