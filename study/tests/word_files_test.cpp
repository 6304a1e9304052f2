#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/stat.h>

#include "study/study.h"
#include "study/testing/study_folder.h"

using namespace quillbox;
using namespace quillbox::outline;
using namespace quillbox::study;
using ::testing::ElementsAre;
using ::testing::HasSubstr;

namespace {

class WordFiles : public ::testing::Test {
 protected:
  void Open(const std::string& options) {
    study.reset();
    folder.WriteOptions(options);
    const auto note = [this](const std::string& text) {
      told.push_back(text);
      return keep_mine;
    };
    study = std::make_unique<Study>(folder.Line(), Questions{{}, note, note});
  }
  double Frequency(const std::string& word) {
    TProgress progress;
    study->Recount(progress);
    const TS_StringList& words = study->LastCount()->CountedWords();
    return words.GetValue(words.IndexOf(word), 1);
  }
  void AddWord(const std::string& entry) {
    TOutlineTree& tree = study->Dictionary().Tree();
    tree.AddChild(*tree.GetItem(1), entry);
    study->WordsEdited(study->Dictionary());
  }

  const TableFolder folder{"TEXT,M,10,0;", {{"Dog, cat and owl in the caf\xE9"}}};
  const std::string pets = folder.InFolder("Pets.CAT"), backup = folder.InFolder("Pets.~AT");
  std::unique_ptr<Study> study;
  std::vector<std::string> told;
  bool keep_mine = false;
};

}  // namespace

TEST_F(WordFiles, OpeningWritesNothing) {
  const std::string profile = "# mine\n\n  the\ncaf\xC3\xA9\n", older = "PETS\tDOG\t1\r\n";
  SaveFile(folder.InFolder("profile"), profile);
  SaveFile(folder.InFolder("Pets.SUB"), older);
  SaveFile(pets, "OTHER\r\n");
  Open("Exclusion List=profile\r\nCategory List=Pets.SUB\r\n");
  const std::vector<std::string> files = FindFiles(folder.folder, "*");
  EXPECT_EQ(Frequency("CAF\xC9") + Frequency("THE"), 0);
  EXPECT_EQ(Frequency("PETS"), 1);
  study->SaveOptions();
  EXPECT_EQ(ReadFile(folder.InFolder("profile")), profile);
  EXPECT_EQ(FindFiles(folder.folder, "*"), files);
  EXPECT_TRUE(FindFiles(folder.folder, "*.~*").empty());

  AddWord("CAT (1)");  // the older form is not written, and the tree of that name is somebody's
  EXPECT_EQ(ReadFile(folder.InFolder("Pets.SUB")), older);
  EXPECT_EQ(ReadFile(pets), "OTHER\r\n");
  EXPECT_EQ(ReadFile(study->Dictionary().Name()), "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
  EXPECT_TRUE(told.empty());
}

TEST_F(WordFiles, OnlyOrdinaryFilesOfBoundedSizeAreRead) {
  const std::string pipe = folder.InFolder("pipe"), film = folder.InFolder("film");
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
  SaveFile(film, "A\n");
  std::filesystem::resize_file(film, 40 << 20);
  for (const std::string& name : {std::string("/dev/zero"), pipe, film}) {
    Open("Category List=" + name + "\r\nExclusion List=" + name + "\r\n");
    EXPECT_FALSE(study->GetOptions().SubstitutionActive || study->GetOptions().ExclusionActive) << name;
    EXPECT_EQ(Frequency("DOG"), 1);
  }
  EXPECT_THAT(told.back(), HasSubstr("too large"));
}

TEST_F(WordFiles, ChangesFromElsewhereAreReadAndMarksStay) {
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

TEST_F(WordFiles, WhenBothSidesHaveChangedTheUserChoosesAndNothingIsLost) {
  const std::string mine = "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n\tOWL (1)\r\n", theirs = "PETS\r\n\tOWL (2)\r\n";
  for (const bool answer : {true, false}) {
    keep_mine = answer;
    told.clear();
    SaveFile(pets, "PETS\r\n\tDOG (1)\r\n");
    Open("Category List=Pets.CAT\r\n");
    AddWord("CAT (1)");
    EXPECT_EQ(ReadFile(backup), "PETS\r\n\tDOG (1)\r\n");
    SaveFile(pets, theirs);
    AddWord("OWL (1)");
    EXPECT_THAT(told, ElementsAre(HasSubstr("has been changed by another program")));
    EXPECT_EQ(ReadFile(pets), keep_mine ? mine : theirs);
    EXPECT_EQ(ReadFile(backup), keep_mine ? theirs : mine);
    EXPECT_EQ(Frequency("PETS"), keep_mine ? 3 : 2);
  }
}
