// Words and categories that the user has unticked.
#include "study/tests/word_files_fixture.h"

using namespace quillbox;
using namespace quillbox::outline;
using namespace quillbox::study;

TEST_F(WordFilesTest, AnUntickedCategoryDoesNotCountByItsName) {
  SaveFile(pets, "ANIMALS\r\n\tPETS\r\n\t\tDOG\r\n\t\t\tPUG (1)\r\n\t\tCAT (1)\r\n");
  const std::string options =
      "Category List=Pets.CAT\r\nCategorization=1\r\nCategory level=2\r\nSelect items=1\r\n";
  Open(options);
  EXPECT_EQ(Frequency("PETS"), 2);
  Open(options + "Unselected items=ANIMALS\\PETS\\DOG\tANIMALS\\PETS\\DOG\\PUG\r\n");
  EXPECT_EQ(Frequency("PETS"), 1);
  EXPECT_EQ(Frequency("DOG"), 1);
}

TEST_F(WordFilesTest, ChangesFromElsewhereAreReadAndMarksStay) {
  SaveFile(pets, "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
  SaveFile(folder.InFolder("Own.EXC"), "AND\r\n");
  Open("Category List=Pets.CAT\r\nExclusion List=Own.EXC\r\nSelect items=1\r\nUnselected items=PETS\\CAT\r\n");
  EXPECT_EQ(Frequency("PETS"), 1);
  SaveFile(pets, "PETS\r\n\tOWL (1)\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
  EXPECT_EQ(Frequency("PETS"), 2);

  SaveFile(folder.InFolder("Own.EXC"), "AND\r\nTHE\r\n");
  study->AddToExclusionList({"IN"});
  EXPECT_EQ(ReadFile(folder.InFolder("Own.EXC")), "AND\r\nIN\r\nTHE\r\n");
  EXPECT_EQ(ReadFile(folder.InFolder("Own.~XC")), "AND\r\nTHE\r\n");
  EXPECT_TRUE(told.empty());
}

TEST_F(WordFilesTest, WhatIsNewInAnUntickedCategoryDoesNotCount) {
  const std::string words = "PETS\r\n\tDOG (1)\r\nBIRDS\r\n\tOWL (1)\r\n\tEMU (1)\r\n";
  SaveFile(pets, words);
  Open("Category List=Pets.CAT\r\nCategorization=1\r\nSelect items=1\r\n");
  TOutlineTree& tree = study->Dictionary().Tree();
  tree.GetItem(1)->SetChecked(false);
  tree.GetItem(3)->SetChecked(false);
  tree.GetItem(5)->SetChecked(true);  // of this category, words are chosen one by one
  study->SaveOptions();
  const std::string more = words + "\tIN (1)\r\n";
  for (const bool next_session : {false, true}) {
    if (next_session) study.reset();
    SaveFile(pets, "PETS\r\n\tCATS\r\n\t\tCAT (1)\r\n" + more.substr(6));
    if (next_session) OpenAgain();
    EXPECT_EQ(Frequency("PETS"), 0) << next_session;
    EXPECT_EQ(Frequency("CAT"), 1) << next_session;
    EXPECT_EQ(Frequency("BIRDS"), 1) << next_session;
  }
}

// As when answers in another language come to a study.
TEST_F(WordFilesTest, MarksStayWhenNewerDataBringAnotherCodePage) {
  const std::string name = "Ch\xE8res.CAT";
  SaveFile(folder.InFolder(name), "CHÈRES\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
  Open("Category List=" + name + "\r\nCategorization=1\r\nSelect items=1\r\n");
  study->Dictionary().Tree().GetItem(3)->SetChecked(false);
  study->SaveOptions();
  for (const CodePage page : {CodePage::Windows1250, CodePage::Windows1251}) {
    study.reset();
    SetProcessCodePage(page);
    OpenAgain();
    EXPECT_EQ(Frequency("CHERES"), 1) << static_cast<int>(page);
    study->SaveOptions();
  }
  study.reset();
  SetProcessCodePage(CodePage::Windows1252);
}

TEST_F(WordFilesTest, MarksWaitForTheirDictionary) {
  const std::string both = "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n", other = folder.InFolder("Other.CAT");
  SaveFile(other, both);
  for (const char* damage : {"", "PETS\r\n\t\t\tDOG (1)\r\n"}) {
    DeleteFile(pets);
    if (*damage) SaveFile(pets, damage);
    Open("Category List=Pets.CAT\r\nSelect items=1\r\nUnselected items=PETS\\CAT\r\n");
    SaveFile(pets, both);
    study->Words().Switch(study->Dictionary(), true);
    EXPECT_EQ(Frequency("PETS"), 1) << damage;
    study->Words().Open(study->Dictionary(), pets);
    EXPECT_EQ(Frequency("PETS"), 1);
    study->Words().Open(study->Dictionary(), other);  // which they are not for
    EXPECT_EQ(Frequency("PETS"), 2);
  }
}

TEST_F(WordFilesTest, MarksStayWhileSheLooksAtAnotherDictionary) {
  SaveFile(pets, "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
  SaveFile(folder.InFolder("Other.CAT"), "BIRDS\r\n\tOWL (1)\r\n");
  Open("Category List=Pets.CAT\r\nCategorization=1\r\nSelect items=1\r\n");
  study->Dictionary().Tree().GetItem(3)->SetChecked(false);
  for (const std::string& name : {folder.InFolder("Other.CAT"), pets})
    study->Words().Open(study->Dictionary(), name);
  EXPECT_EQ(Frequency("PETS"), 1);
}
