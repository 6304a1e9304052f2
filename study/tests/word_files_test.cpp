#include <sys/stat.h>

#include <fstream>

#include "study/tests/word_files_fixture.h"

using namespace quillbox;
using namespace quillbox::outline;
using namespace quillbox::study;
using ::testing::AllOf;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::Not;

TEST_F(WordFilesTest, TheExclusionListOfAllStudiesHoldsWordsOfOtherLanguages) {
  const std::string list = "C\xC4\x84T\r\nOWL\r\n", own = folder.InFolder("Own.EXC");  // no such A in this page
  ForceDirectories(JoinPath(ProgramFolder(), "Dict"));
  SaveFile(DefaultExclusionList(), list);
  SaveFile(own, list);
  Open("");
  EXPECT_EQ(Frequency("CAT"), 1);
  EXPECT_EQ(Frequency("OWL"), 0);
  EXPECT_THAT(told, ElementsAre());
  EXPECT_EQ(study->AddToExclusionList({"CAT"}), 1);
  EXPECT_EQ(Frequency("CAT"), 0);
  EXPECT_EQ(ReadFile(DefaultExclusionList()), "CAT\r\n" + list);

  Open("Exclusion List=Own.EXC\r\n");  // was made for these texts, which may lack the letter as well
  EXPECT_EQ(Frequency("CAT"), 0);
  EXPECT_THAT(told, ElementsAre(HasSubstr("1 line")));
}

TEST_F(WordFilesTest, OpeningWritesNothing) {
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

TEST_F(WordFilesTest, CharactersThatTheCodePageLacksAreToldOnce) {
  const auto write = [&](const std::string& entries) {
    SaveFile(pets, "PETS\r\n\tDOG (1)\r\n" + entries);
    study->RefreshWordFiles();
  };
  SaveFile(pets, "PETS\r\n\t\xD0\x9A\xD0\x9E\xD0\xA2 (1)\r\n");
  Open("Category List=Pets.CAT\r\n");
  ASSERT_EQ(told.size(), 1u);
  write("\t\xD0\x9A\xD0\x9E\xD0\xA2 (1)\r\n");
  write("\tCAT (1)\r\n\t\xD0\x9A\xD0\x9E\xD0\xA2 (1)\r\n");
  EXPECT_EQ(told.size(), 1u);
  write("\tCAT (1)\r\n\t\xD0\x9A\xD0\x9E\xD0\xA2 (1)\r\n\t\xD0\x9F\xD0\x95\xD0\xA1 (1)\r\n");
  EXPECT_EQ(told.size(), 2u);
  study->SaveOptions();
  OpenAgain();
  EXPECT_EQ(told.size(), 2u);
}

TEST_F(WordFilesTest, OnlyOrdinaryFilesOfBoundedSizeAreRead) {
  const std::string pipe = folder.InFolder("pipe"), film = folder.InFolder("film");
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
  SaveFile(film, "A\n");
  std::filesystem::resize_file(film, 40 << 20);
  for (const std::string& name : {std::string("/dev/zero"), pipe, film}) {
    Open("Category List=" + name + "\r\nExclusion List=" + name + "\r\n");
    EXPECT_FALSE(study->Words().TakesPart(study->Dictionary()) || study->Words().TakesPart(study->ExclusionList()))
        << name;
    EXPECT_EQ(Frequency("DOG"), 1);
  }
  EXPECT_THAT(told.back(), HasSubstr("too large"));
}

TEST_F(WordFilesTest, WhatWasAwayTakesPartAgainInTheNextSession) {
  const std::string list = folder.InFolder("Own.EXC");
  for (const bool at_start : {true, false}) {
    const auto bring = [&] {
      SaveFile(pets, "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
      SaveFile(list, "OWL\r\n");
    };
    if (!at_start) bring();
    Open("Category List=Pets.CAT\r\nExclusion List=Own.EXC\r\n");
    for (const std::string& name : {pets, list}) DeleteFile(name);
    EXPECT_EQ(Frequency("DOG"), 1);
    EXPECT_EQ(Frequency("OWL"), 1);
    study->SaveOptions();
    bring();
    OpenAgain();
    EXPECT_EQ(Frequency("PETS"), 2) << at_start;
    EXPECT_EQ(Frequency("OWL"), 0) << at_start;
    for (const std::string& name : {pets, list}) DeleteFile(name);
  }
}

TEST_F(WordFilesTest, AListThatDidNotComeAlongIsNamedBesideEachResult) {
  const std::string lists = "Category List=Pets.CAT\r\nExclusion List=/home/zoe/Own.EXC\r\n";
  for (int start = 0; start < 2; ++start) {
    Open(lists);
    EXPECT_EQ(Frequency("DOG"), 1);
    EXPECT_THAT(study->LastCount()->GetOrigin().For(Reader::StatusLine), HasSubstr("Without Pets.CAT, Own.EXC"));
    TProgress progress;  // phrases are found without any dictionary
    EXPECT_EQ(study->FindPhrases(progress).origin.For(Reader::StatusLine),
              ".  Without Own.EXC (missing or refused)");
    study->SaveOptions();
  }
  Open(lists + "Categorization=0\r\nExclusion=0\r\n");
  EXPECT_EQ(Frequency("DOG"), 1);
  EXPECT_EQ(study->LastCount()->GetOrigin().For(Reader::StatusLine), "");
  EXPECT_THAT(told, ElementsAre());
}

TEST_F(WordFilesTest, ADictionaryIsNoExclusionList) {
  const std::string tree = "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n";
  SaveFile(pets, tree);
  Open("Exclusion List=Pets.CAT\r\n");
  EXPECT_THAT(told, ElementsAre(HasSubstr("categorization dictionary")));
  EXPECT_EQ(study->AddToExclusionList({"OWL"}), 0);
  EXPECT_EQ(ReadFile(pets), tree);

  SaveFile(folder.InFolder("Own.EXC"), "OWL\r\n");
  Open("Exclusion List=Own.EXC\r\n");
  study->Words().Open(study->ExclusionList(), pets);  // a slip: her list stays
  EXPECT_EQ(Frequency("OWL"), 0);
}

TEST_F(WordFilesTest, ALostCharacterIsNoPattern) {
  SaveFile(pets, "PETS\n\tD\xCE\xB1G (1)\n\tO?L (1)\n");
  SaveFile(folder.InFolder("Own.EXC"), "C\xCE\xB1T\n");
  Open("Category List=Pets.CAT\r\nExclusion List=Own.EXC\r\n");
  EXPECT_EQ(Frequency("PETS"), 1);
  EXPECT_EQ(Frequency("CAT"), 1);
  EXPECT_EQ(study->AddToExclusionList({"CUT"}), 1);
  EXPECT_EQ(ReadFile(folder.InFolder("Own.EXC")), "CUT\nC\xCE\xB1T\n");
}

TEST_F(WordFilesTest, WhenBothSidesHaveChangedTheUserChoosesAndNothingIsLost) {
  const std::string first = "PETS\r\n\tDOG (1)\r\n", theirs = "PETS\r\n\tOWL (2)\r\n";
  const std::string mine = "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n\tOWL (1)\r\n";
  SaveFile(folder.InFolder("Pets kept.CAT"), "somebody's\r\n");
  for (const bool answer : {true, false}) {
    keep_mine = answer;
    told.clear();
    SaveFile(pets, first);
    Open("Category List=Pets.CAT\r\n");
    EXPECT_TRUE(AddWord("CAT (1)"));
    EXPECT_EQ(AddWord("OWL (1)", [&] { SaveFile(pets, theirs); }), keep_mine);
    const std::string kept = folder.InFolder(keep_mine ? "Pets kept 2.CAT" : "Pets kept 3.CAT");
    EXPECT_THAT(told, ElementsAre(HasSubstr(ExtractFileName(kept))));
    EXPECT_EQ(ReadFile(pets), keep_mine ? mine : theirs);
    AddWord("BEE (1)");  // nor does the next edit write over it
    EXPECT_EQ(ReadFile(kept), keep_mine ? theirs : mine);
  }
  EXPECT_EQ(ReadFile(folder.InFolder("Pets kept.CAT")), "somebody's\r\n");
}

TEST_F(WordFilesTest, WhatIsReplacedIsKept) {
  const std::string big = "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n", other = folder.InFolder("Other.CAT");
  SaveFile(pets, big);
  SaveFile(other, "OTHER\r\n");
  Open("Category List=Pets.CAT\r\n");
  study->Words().SaveAs(study->Dictionary(), other);
  EXPECT_EQ(ReadFile(other), big);
  EXPECT_EQ(ReadFile(folder.InFolder("Other kept.CAT")), "OTHER\r\n");
  EXPECT_THAT(told, ElementsAre(HasSubstr("Other kept.CAT")));

  study->Words().New(study->Dictionary(), other);  // onto the open one
  EXPECT_THAT(told.back(), HasSubstr("Other kept 2.CAT"));
  TOutlineTree& tree = study->Dictionary().Tree();
  study->Words().Edit(study->Dictionary(), [&] { tree.AddChild(tree.Root(), "NEW"); });
  EXPECT_EQ(ReadFile(other), "NEW\r\n");
  EXPECT_EQ(ReadFile(folder.InFolder("Other kept 2.CAT")), big);

  // Under its own name, a colleague's work is in the way.
  SaveFile(other, "THEIRS\r\n");
  keep_mine = true;
  study->Words().SaveAs(study->Dictionary(), other);
  EXPECT_EQ(ReadFile(other), "NEW\r\n");
  EXPECT_EQ(ReadFile(folder.InFolder("Other kept 3.CAT")), "THEIRS\r\n");

  // Two names that differ only in their case are two files.
  const std::string twin = folder.InFolder("OTHER.CAT");
  std::ofstream(twin) << "TWIN\r\n";
  study->Words().SaveAs(study->Dictionary(), twin);
  EXPECT_EQ(ReadFile(twin), "NEW\r\n");

  EXPECT_THROW(study->Words().SaveAs(study->Dictionary(), folder.InFolder("Old.SUB")), Exception);
  EXPECT_FALSE(FileExists(folder.InFolder("Old.SUB")));
}

TEST_F(WordFilesTest, ABackupThatIsOpenedBecomesAFileOfItsOwn) {
  const std::string old = "PETS\r\n\tDOG (1)\r\n", backup = folder.InFolder("Pets.~AT");
  SaveFile(backup, old);
  for (const char* name : {"Pets.CAT", "Pets 2.CAT"}) {
    Open("Category List=Pets.~AT\r\n");
    EXPECT_EQ(study->Dictionary().Name(), folder.InFolder(name));
    EXPECT_EQ(ReadFile(folder.InFolder(name)), old);
    EXPECT_TRUE(AddWord("CAT (1)"));
    EXPECT_EQ(ReadFile(folder.InFolder(name)), old + "\tCAT (1)\r\n");
    EXPECT_EQ(ReadFile(backup), old);
  }
  SaveFile(folder.InFolder("Own.~XC"), "THE\r\n");
  Open("Exclusion List=Own.~XC\r\n");
  study->AddToExclusionList({"OWL"});
  EXPECT_EQ(study->ExclusionList().Name(), folder.InFolder("Own.EXC"));
}

TEST_F(WordFilesTest, WhoSharesTheStudySharesWhatLiesBesideIt) {
  SaveFile(pets, "PETS\r\n\tDOG (1)\r\n");
  Open("Category List=Pets.CAT\r\n");
  DeleteFile(folder.InFolder("Study.OPT"));
  for (const std::string& name : {pets, folder.DataFileName()}) ASSERT_EQ(chmod(name.c_str(), 0660), 0);
  const mode_t mask = umask(022);
  EXPECT_TRUE(AddWord("CAT (1)"));
  study->SaveOptions();
  umask(mask);
  for (const char* name : {"Pets.~AT", "Study.OPT"}) {
    struct stat saved;
    ASSERT_EQ(stat(folder.InFolder(name).c_str(), &saved), 0) << name;
    EXPECT_EQ(saved.st_mode & 0777, 0660u) << name;
  }
}

TEST_F(WordFilesTest, ATreeOutlivesItsFile) {
  const std::string words = "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n";
  WordFile* file = nullptr;
  for (const char* damage : {"", "PETS\r\n\t\t\tDOG (1)\r\n"}) {
    told.clear();
    SaveFile(pets, words);
    Open("Category List=Pets.CAT\r\n");
    file = &study->Dictionary();
    EXPECT_FALSE(file->IsOnlyCopy());
    DeleteFile(pets);
    if (*damage) SaveFile(pets, damage);
    EXPECT_EQ(Frequency("DOG"), 1);  // without the dictionary
    EXPECT_EQ(Frequency("DOG"), 1);
    EXPECT_THAT(told, ElementsAre(HasSubstr("Save as...")));
    EXPECT_EQ(file->Lines().size(), 3u);
    EXPECT_TRUE(file->IsOnlyCopy());
    if (*damage) {  // an edit that is given up is asked about once, though the other version can't be read
      told.clear();
      EXPECT_FALSE(AddWord("OWL (1)"));
      EXPECT_EQ(Frequency("DOG"), 1);
      EXPECT_THAT(told, ElementsAre(HasSubstr("Pets kept.CAT")));
    }

    SaveFile(pets, words);  // it was only on its way
    EXPECT_EQ(Frequency("PETS"), 2);
    DeleteFile(pets);
    EXPECT_EQ(Frequency("DOG"), 1);
    study->Words().SaveAs(*file, folder.InFolder("Saved.CAT"));
    EXPECT_EQ(Frequency("PETS"), 2);
    EXPECT_EQ(ReadFile(file->Name()), words);
    EXPECT_FALSE(file->IsOnlyCopy());
  }
}

TEST_F(WordFilesTest, TheEndOfASessionLosesNoEdits) {
  const std::string options = "Category List=Pets.CAT\r\nCategorization=1\r\n",
                    kept = folder.InFolder("Pets kept.CAT");
  const std::string theirs = "PETS\r\n\tOWL (1)\r\n", mine = "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n";
  for (const bool gone : {false, true}) {
    SaveFile(pets, "PETS\r\n\tDOG (1)\r\n");
    Open(options);
    TOutlineTree& tree = study->Dictionary().Tree();
    tree.AddChild(*tree.GetItem(1), "CAT (1)");
    if (gone)
      DeleteFile(pets);
    else
      SaveFile(pets, theirs);
    study->Words().KeepUnsaved();
    study->SaveOptions();
    EXPECT_EQ(ReadFile(kept), mine);
    OpenAgain();
    EXPECT_EQ(study->Dictionary().Name(), kept);
    EXPECT_EQ(FileExists(pets) ? ReadFile(pets) : "", gone ? "" : theirs);
    DeleteFile(kept);
  }
  // Without edits, the study waits for its file.
  SaveFile(pets, theirs);
  Open(options);
  DeleteFile(pets);
  study->Words().KeepUnsaved();
  study->SaveOptions();
  EXPECT_EQ(ReadFile(kept), theirs);
  SaveFile(pets, mine);
  OpenAgain();
  EXPECT_EQ(study->Dictionary().Name(), pets);
  EXPECT_EQ(Frequency("PETS"), 2);
  EXPECT_TRUE(told.empty());
}

TEST_F(WordFilesTest, AtTheEndOfASessionOneFileIsKeptAlsoWhenTheOtherCannotBe) {
  const std::string longest = folder.InFolder(std::string(248, 'x') + ".CAT");  // none fits behind it
  SaveFile(longest, "PETS\r\n\tDOG (1)\r\n");
  SaveFile(folder.InFolder("Own.EXC"), "THE\r\n");
  Open("Category List=" + ExtractFileName(longest) + "\r\nExclusion List=Own.EXC\r\n");
  for (WordFile* file : {&study->Dictionary(), &study->ExclusionList()}) {
    file->Tree().AddChild(file->Tree().Root(), "OWL");
    SaveFile(file->Name(), "THEIRS\r\n");
  }
  EXPECT_THROW(study->Words().KeepUnsaved(), Exception);
  EXPECT_EQ(ReadFile(folder.InFolder("Own kept.EXC")), "THE\r\nOWL\r\n");
}

TEST_F(WordFilesTest, AWrongIndentIsNamed) {
  std::string deep;
  for (size_t level = 0; level <= 100; ++level) deep += std::string(level, '\t') + "PETS\n";
  const std::pair<const char*, const char*> cases[] = {
      {"PETS\n\n  DOG (1)\n", "\"DOG (1)\" does not follow from the line above, \"PETS\""},
      {deep.c_str(), "\"PETS\" stands more than 100 levels deep"},
      {"\xEF\xBB\xBFPETS\r\n\tDOG (1)\r\n\t\t\tCAF\xC3\x89 (1)\r\n",
       "\"CAF\xC9 (1)\" does not follow from the line above, \"DOG (1)\""},
      {"\tPETS\n\tDOG (1)\nBIRDS\n", "\"BIRDS\" does not follow"},
  };
  for (const auto& [text, line] : cases) {
    SaveFile(pets, text);
    told.clear();
    Open("Category List=Pets.CAT\r\n");
    EXPECT_THAT(told, ElementsAre(HasSubstr(line)));
  }
}

TEST_F(WordFilesTest, NewExceptionsOfStemmingAskForACount) {
  ForceDirectories(folder.InFolder("installed/Proof"));
  SaveFile(folder.InFolder("installed/Proof/English.lem"), "[]\r\n");
  const std::string exceptions = JoinPath(ProgramFolder(), "Proof/English.lex");
  ForceDirectories(ExtractFileDir(exceptions));
  SaveFile(exceptions, "cat=PET\r\n");
  Open("Stemming=1\r\nStemming rules=English\r\n");
  EXPECT_EQ(Frequency("PET"), 1);
  study->RefreshWordFiles();
  EXPECT_FALSE(study->RecountNeeded());
  SaveFile(exceptions, "cat=PET\r\ndog=PET\r\n");
  EXPECT_TRUE(study->Words().ChangedOutside());
  study->RefreshWordFiles();
  EXPECT_TRUE(study->RecountNeeded());
  EXPECT_EQ(Frequency("PET"), 2);
}

// Others may have changed them, or they have stayed behind when the study was passed on.
TEST_F(WordFilesTest, ListsThatHaveChangedSinceTheLastSessionAreNamedInThisOne) {
  ForceDirectories(folder.InFolder("installed/Proof"));
  SaveFile(folder.InFolder("installed/Proof/English.lem"), "[]\r\n");
  const std::string exceptions = JoinPath(ProgramFolder(), "Proof/English.lex"), list = DefaultExclusionList();
  for (const std::string& file : {exceptions, list}) ForceDirectories(ExtractFileDir(file));
  SaveFile(exceptions, "cat=PET\r\n");
  SaveFile(list, "AND\r\nTHE\r\n");
  SaveFile(pets, "PETS\r\n\tIN_THE (1)\r\n");
  Open("Stemming=1\r\nStemming rules=English\r\nCategory List=Pets.CAT\r\n");
  const auto nothing = [] {};
  const auto exclude = [&] { study->AddToExclusionList({"OWL"}); };
  const auto other_case = [&] { study->ChangeOptions([](Options& o) { o.CaseSensitive = !o.CaseSensitive; }); };
  const auto session_without_count = [&] {
    OpenAgain();
    study->SaveOptions();
    study.reset();
  };
  struct Case {
    std::function<void()> at_the_end, between, at_the_start;
    bool said;
  };
  const Case cases[] = {
      {nothing, nothing, nothing, false},
      {nothing, [&] { SaveFile(list, "AND\r\nSMITH\r\nTHE\r\n"); }, nothing, false},  // no text holds it
      {nothing, [&] { SaveFile(list, "AND\r\nDOG\r\nSMITH\r\n"); }, nothing, true},
      {nothing, [&] { SaveFile(list, "AND\r\nDOG\r\nIN\r\nSMITH\r\n"); }, nothing, true},  // takes a phrase away
      {nothing, [&] { SaveFile(exceptions, "cat=PET\r\nowl=PET\r\n"); }, nothing, true},
      {nothing, [&] { DeleteFile(exceptions); }, nothing, true},
      {nothing, [&] { session_without_count(), SaveFile(list, "AND\r\nDOG\r\nSMITH\r\n"); }, nothing, true},
      {exclude, nothing, nothing, false},  // her own doing
      {nothing, nothing, [&] { study->ChangeOptions([](Options& o) { o.ExclusionActive = false; }); }, false},
      {[&] { study->ChangeOptions([](Options& o) { o.ExclusionActive = true; }); }, nothing, exclude, false},
      {[&] { study->SetCaseText(1, 0, "Dog, smith and owl in the cafe"); }, nothing, nothing, false},
      {other_case, nothing, nothing, false},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(&c - cases);
    Frequency("DOG");
    c.at_the_end();
    study->SaveOptions();
    study.reset();
    c.between();
    OpenAgain();
    c.at_the_start();
    for (int count = 0; count < 2; ++count) {
      Frequency("DOG");
      EXPECT_EQ(study->LastCount()->GetOrigin().word_lists.changed, c.said) << count;
    }
  }
  EXPECT_THAT(told, ElementsAre());
}

TEST_F(WordFilesTest, NoFileOfAStudyHoldsWhatIsExcluded) {
  ForceDirectories(JoinPath(ProgramFolder(), "Dict"));
  SaveFile(DefaultExclusionList(), "AND\r\nSMITH\r\nOWL\r\nZO\xC3\x8B \xD0\x96\r\n");
  Open(
      "Exclusion List counted=AND\tSMITH\r\nExclusion List losses=SMITH\r\nTold about entries=1SMITH\r\n"
      "Stemming exceptions counted=English.lex smith=SMITHY\r\nFrom elsewhere=stays\r\n");
  EXPECT_EQ(Frequency("OWL"), 0);
  study->AddToExclusionList({"CAT"});
  Frequency("DOG");
  study->SaveOptions();
  for (const std::string& name : FindFiles(folder.folder, "*"))
    for (const char* word : {"SMITH", "OWL", "CAT", "ZO"})
      EXPECT_THAT(ReadFile(folder.InFolder(name)), Not(HasSubstr(word))) << name;
  EXPECT_THAT(ReadFile(folder.InFolder("Study.OPT")), HasSubstr("From elsewhere=stays"));
}
