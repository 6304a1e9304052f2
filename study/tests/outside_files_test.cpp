#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <stdio.h>

#include <atomic>
#include <fstream>
#include <thread>

#include "platform/base/errors.h"
#include "platform/base/ini_files.h"
#include "study/study.h"
#include "study/testing/study_folder.h"

using namespace quillbox;
using namespace quillbox::study;
using ::testing::AllOf;
using ::testing::Contains;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

namespace {

namespace fs = std::filesystem;

// A study from somebody else, and beside its folder a file of the user's.
class StrangersStudy : public ::testing::Test {
 protected:
  StrangersStudy() {
    ForceDirectories(elsewhere);
    SaveFile(hers, kSecret);
    SaveFile(folder.InFolder("Pets.CAT"), "PETS\r\n\tDOG (1)\r\n");
  }
  void Link(const std::string& name, const std::string& target) {
    fs::create_symlink(target, folder.InFolder(name));
  }
  void Open(const CommandLine& line) {
    study.reset();
    const auto ask = [this](const std::string& question) {
      asked.push_back(question);
      return answer;
    };
    study = std::make_unique<Study>(line, Questions{{}, ask, {}});
  }
  void Open(const std::string& options) {
    folder.WriteOptions(options);
    Open(folder.Line());
  }
  void UseProgramFolder(const std::string& name) {  // without any answers
    SetFolders({folder.InFolder(name), folder.InFolder("installed"), folder.InFolder("settings")});
  }
  void Recount() {
    TProgress progress;
    study->Recount(progress);
    study->SaveOptions();
  }
  void AddPet() {
    study->Words().Edit(study->Dictionary(), [this] {
      study->Dictionary().Tree().AddChild(*study->Dictionary().Tree().GetItem(1), "CAT (1)");
    });
  }
  std::string Hers() {  // the study's judge knows nothing of it
    std::ifstream file(hers);
    return {std::istreambuf_iterator<char>(file), {}};
  }
  std::string Copies() {  // of the secret, in the study's folder
    std::string names;
    for (const std::string& name : FindFiles(folder.folder, "*"))
      if (!IsLink(folder.InFolder(name)) && ReadFile(folder.InFolder(name)).find("SECRET") != std::string::npos)
        names += name + " ";
    return names;
  }

  static constexpr const char* kSecret = "A=SECRET\r\n";
  const TableFolder folder{"TEXT,M,10,0;", {{"Dog, cat and owl"}}};
  const std::string elsewhere = TempFileName("elsewhere", ""), hers = JoinPath(elsewhere, "hers.txt");
  std::unique_ptr<Study> study;
  std::vector<std::string> asked;
  bool answer = false;
};

}  // namespace

TEST_F(StrangersStudy, OptionsAndBackupsTakeThePlaceOfLinks) {
  for (const std::string& target : {hers, JoinPath(elsewhere, "new.txt")}) {
    for (const char* name : {"Study.OPT", "Pets.~AT"}) {
      DeleteFile(folder.InFolder(name));
      Link(name, target);
    }
    Open(folder.Line());
    study->Words().Open(study->Dictionary(), folder.InFolder("Pets.CAT"));
    const std::string before = ReadFile(folder.InFolder("Pets.CAT"));
    AddPet();
    study->SaveOptions();
    EXPECT_EQ(ReadFile(folder.InFolder("Pets.~AT")), before);
    EXPECT_THAT(ReadFile(folder.InFolder("Study.OPT")), HasSubstr("Category List=Pets.CAT"));
  }
  EXPECT_EQ(Hers(), kSecret);
  EXPECT_THAT(FindFiles(elsewhere, "*"), ElementsAre("hers.txt"));
  EXPECT_EQ(Copies(), "");
}

TEST_F(StrangersStudy, AListElsewhereIsReadAndWrittenOnlyWhenSheAgreesOrChoosesIt) {
  Link("Own.EXC", hers);
  Link("words", elsewhere);
  const std::string real = fs::canonical(hers);
  for (const std::string& name : {std::string("Own.EXC"), std::string("words/hers.txt"), hers}) {
    SaveFile(hers, kSecret);
    UseProgramFolder("refused" + std::to_string(name.size()));
    const std::string options = "Exclusion List=" + name + "\r\n";
    answer = false;
    for (int start = 0; start < 2; ++start) {
      Open(options);
      for (const char* word : {"THE", "OF"}) study->AddToExclusionList({word});
      Recount();
    }
    EXPECT_THAT(asked, ElementsAre(HasSubstr(real))) << name;
    EXPECT_TRUE(study->Words().IsRefused(study->ExclusionList()));
    EXPECT_EQ(Hers(), kSecret) << name;
    EXPECT_EQ(Copies(), "");
    const std::string chosen = name == hers ? hers : folder.InFolder(name);
    if (chosen != hers) {
      study->Words().Open(study->ExclusionList(), chosen);
      study->Words().Switch(study->ExclusionList(), true);
      EXPECT_FALSE(study->ExclusionList().IsOpen());
      EXPECT_THAT(asked, ElementsAre(HasSubstr(real), HasSubstr(real), HasSubstr(real)));
    }
    answer = true;
    study->Words().Open(study->ExclusionList(), chosen);
    EXPECT_FALSE(study->Words().IsRefused(study->ExclusionList()));
    study->AddToExclusionList({"THE"});
    EXPECT_THAT(Hers(), HasSubstr("THE"));
    asked.clear();

    UseProgramFolder("agreed" + std::to_string(name.size()));
    answer = true;
    for (const char* word : {"OF", "AND"}) {
      Open(options);
      study->AddToExclusionList({word});
      EXPECT_THAT(Hers(), HasSubstr(word));
    }
    EXPECT_EQ(asked.size(), 1u) << name;
    asked.clear();
    DeleteFile(JoinPath(elsewhere, "hers.~XC"));
  }
}

TEST_F(StrangersStudy, AListThatIsSavedUnderTheNameOfALinkTakesItsPlace) {
  for (const char* name : {"New.CAT", "Copy.CAT"}) Link(name, hers);
  Open(folder.Line());
  study->Words().New(study->Dictionary(), folder.InFolder("New.CAT"));
  study->Words().Open(study->Dictionary(), folder.InFolder("Pets.CAT"));
  study->Words().SaveAs(study->Dictionary(), folder.InFolder("Copy.CAT"));
  AddPet();
  EXPECT_THAT(ReadFile(folder.InFolder("Copy.CAT")), HasSubstr("CAT (1)"));
  EXPECT_EQ(Hers(), kSecret);
  EXPECT_EQ(Copies(), "");
  EXPECT_THAT(asked, IsEmpty());
}

TEST_F(StrangersStudy, ATableThatIsSavedUnderTheNameOfALinkTakesItsPlace) {
  const TableFolder result("TEXT,M,10,0;", {{"Dog"}});
  const std::string name = folder.InFolder("Result.DBF");
  Link("Result.DBF", hers);
  Open(folder.Line());
  TProgress progress;
  EXPECT_TRUE(ReplaceTableFiles(name, result.DataFileName(), progress));
  EXPECT_EQ(ReadFile(name), ReadFile(result.DataFileName()));
  EXPECT_EQ(Hers(), kSecret);
  EXPECT_THAT(asked, IsEmpty());
}

TEST_F(StrangersStudy, AListThatSheOpenedElsewhereIsChangedThereOnlyWhenSheSaysSo) {
  const std::string theirs = JoinPath(elsewhere, "Pets.CAT"), words = "PETS\r\n\tDOG (1)\r\n";
  SaveFile(theirs, words);
  for (const bool there : {false, true}) {
    answer = there;
    asked.clear();
    Open(folder.Line());
    study->Words().Open(study->Dictionary(), theirs);
    EXPECT_THAT(asked, IsEmpty());
    for (int i = 0; i < 2; ++i) AddPet();
    EXPECT_THAT(asked, ElementsAre(HasSubstr(fs::canonical(theirs))));
    EXPECT_EQ(study->Dictionary().Name(), there ? theirs : folder.InFolder("Pets 2.CAT"));
    EXPECT_EQ(ReadFile(study->Dictionary().Name()), words + "\tCAT (1)\r\n\tCAT (1)\r\n");
    EXPECT_TRUE(there || ReadFile(theirs) == words);
  }
  asked.clear();
  study->SaveOptions();
  Open("Category List=" + theirs + "\r\n");
  AddPet();  // as agreed
  study->Words().SaveAs(study->Dictionary(), JoinPath(elsewhere, "Mine.CAT"));
  AddPet();  // her own file
  study->Words().New(study->ExclusionList(), JoinPath(elsewhere, "Mine.EXC"));
  study->AddToExclusionList({"THE"});
  EXPECT_THAT(asked, IsEmpty());
  EXPECT_THAT(FindFiles(elsewhere, "Mine*"), ElementsAre("Mine.CAT", "Mine.EXC"));
}

TEST_F(StrangersStudy, EditsThatAreKeptAtTheEndOfASessionChangeNoListElsewhereUnasked) {
  const std::string theirs = JoinPath(elsewhere, "Own.EXC");
  SaveFile(theirs, "THE\r\n");
  Open(folder.Line());
  study->Words().Open(study->ExclusionList(), theirs);
  study->ExclusionList().Tree().AddChild(study->ExclusionList().Tree().Root(), "OF");
  study->Words().KeepUnsaved();
  EXPECT_EQ(ReadFile(theirs), "THE\r\n");
  EXPECT_EQ(ReadFile(folder.InFolder("Own.EXC")), "THE\r\nOF\r\n");
}

TEST_F(StrangersStudy, AnOlderDictionaryThatSheChoseGetsItsNewFormBesideIt) {
  SaveFile(JoinPath(elsewhere, "Old.SUB"), "PETS\tDOG\t1\r\n");
  fs::create_symlink("new.txt", JoinPath(elsewhere, "Old.CAT"));
  Open(folder.Line());
  study->Words().Open(study->Dictionary(), JoinPath(elsewhere, "Old.SUB"));
  answer = true;
  AddPet();
  EXPECT_THAT(ReadFile(JoinPath(elsewhere, "Old 2.CAT")), HasSubstr("CAT (1)"));
  EXPECT_FALSE(FileExists(JoinPath(elsewhere, "new.txt")));
  EXPECT_EQ(asked.size(), 1u);
}

TEST_F(StrangersStudy, TextsElsewhereAreReadOnlyWhenSheAgrees) {
  const std::string diary = JoinPath(elsewhere, "Diary.FPT");
  fs::rename(folder.InFolder("Study.FPT"), diary);
  Link("Study.FPT", diary);
  const Confirm refuse = [](const std::string&) { return false; };
  EXPECT_THROW(UseCodePageOf(folder.DataFileName(), refuse), EAbort);
  EXPECT_THROW(Open(folder.Line()), EAbort);
  EXPECT_THAT([&] { DataFile data(folder.Line()); }, ::testing::ThrowsMessage<Exception>(HasSubstr(diary)));
  answer = true;
  for (int start = 0; start < 2; ++start) Open(folder.Line());
  EXPECT_THAT(asked, ElementsAre(HasSubstr(fs::canonical(diary)), HasSubstr(fs::canonical(diary))));
  EXPECT_EQ(study->CaseText(1, 0), "Dog, cat and owl");
}

TEST_F(StrangersStudy, AnAnswerHoldsForOneStudy) {
  Open(folder.Line());
  const std::string her_link = JoinPath(elsewhere, "Desktop/Shortcut.EXC");
  fs::create_directory(JoinPath(elsewhere, "Desktop"));
  fs::create_symlink(hers, her_link);
  study->Words().Open(study->ExclusionList(), her_link);
  study->SaveOptions();
  EXPECT_THAT(asked, IsEmpty());

  TableFolder other("TEXT,M,10,0;", {{"Dog"}});
  SetFolders({folder.InFolder("program"), folder.InFolder("installed"), folder.InFolder("settings")});
  fs::create_symlink(hers, other.InFolder("Own.EXC"));
  for (const std::string& name : {std::string("Own.EXC"), hers}) {
    other.WriteOptions("Exclusion List=" + name + "\r\n");
    Open(other.Line());
    EXPECT_TRUE(study->Words().IsRefused(study->ExclusionList())) << name;
  }
  EXPECT_EQ(asked.size(), 1u);
  Open(folder.Line());
  EXPECT_TRUE(study->ExclusionList().IsOpen());
  EXPECT_EQ(asked.size(), 1u);
}

TEST_F(StrangersStudy, AnAnswerFromBeforeHoldsForWhoeverNamesTheFileItself) {
  Link("Own.EXC", hers);
  {
    TIniFile settings(ProgramIniPath());
    settings.WriteString("Files outside their study", "1", "yes " + fs::canonical(hers).string());
  }
  Open("Exclusion List=" + hers + "\r\n");
  EXPECT_TRUE(study->ExclusionList().IsOpen());
  EXPECT_THAT(asked, IsEmpty());
  Open("Exclusion List=Own.EXC\r\n");
  EXPECT_FALSE(study->ExclusionList().IsOpen());
  EXPECT_EQ(asked.size(), 1u);
}

TEST_F(StrangersStudy, LabelsElsewhereAreReadOnlyWhenSheAgrees) {
  const std::string labels = JoinPath(elsewhere, "Hers.VLB");
  SaveFile(labels, "[Quillbox labels 1]\r\n[TEXT]\r\n1 'SECRET'\r\n");
  Link("Study.VLB", labels);
  EXPECT_THROW(Open(folder.Line()), EAbort);
  answer = true;
  for (int start = 0; start < 2; ++start) Open(folder.Line());
  EXPECT_EQ(study->Data().GetValueLabel("1", "TEXT"), "SECRET");
  EXPECT_EQ(asked.size(), 2u);
}

TEST_F(StrangersStudy, ListsElsewhereAreOneQuestion) {
  const std::string theirs = JoinPath(elsewhere, "Pets.CAT");
  SaveFile(theirs, "PETS\r\n\tDOG (1)\r\n");
  for (const bool agrees : {false, true}) {
    UseProgramFolder(agrees ? "agreed" : "refused");
    answer = agrees;
    asked.clear();
    for (int start = 0; start < 2; ++start) Open("Category List=" + theirs + "\r\nExclusion List=" + hers + "\r\n");
    EXPECT_THAT(asked, ElementsAre(AllOf(HasSubstr(fs::canonical(theirs)), HasSubstr(fs::canonical(hers)))));
    EXPECT_EQ(study->Dictionary().IsOpen(), agrees);
    EXPECT_EQ(study->ExclusionList().IsOpen(), agrees);
  }
}

TEST_F(StrangersStudy, AFileInALinkedFolderIsReadOrReplacedOnlyWhenSheAgrees) {
  const std::string links = "program of others";  // begins like the folder "program", which is hers
  Link(links, elsewhere);
  const std::string result = folder.InFolder(links + "/hers.txt");
  Open(folder.Line());
  EXPECT_THROW(ReadFile(result), EAbort);
  EXPECT_THROW(SaveFile(result, "table"), EAbort);
  EXPECT_EQ(Hers(), kSecret);
  EXPECT_THAT(asked, ElementsAre(HasSubstr(fs::canonical(hers)), HasSubstr(fs::canonical(hers))));
  SaveFile(folder.InFolder(links + "/new.txt"), "table");
  answer = true;
  for (int i = 0; i < 2; ++i) SaveFile(result, "table");
  EXPECT_EQ(Hers(), "table");
  EXPECT_EQ(asked.size(), 3u);
}

TEST_F(StrangersStudy, AnOpenListIsJudgedAgainWhenALinkTakesItsPlace) {
  Open("Category List=Pets.CAT\r\n");
  DeleteFile(folder.InFolder("Pets.CAT"));
  Link("Pets.CAT", hers);
  for (int i = 0; i < 2; ++i) {
    Recount();
    AddPet();
  }
  EXPECT_THAT(asked, ElementsAre(HasSubstr(fs::canonical(hers))));
  EXPECT_EQ(Hers(), kSecret);
  EXPECT_EQ(Copies(), "");
  EXPECT_THAT(study->Dictionary().Lines(), Contains("\tDOG (1)"));
}

// Whoever shares the folder may put a link in the place of a file, and take it away again, at any time.
TEST_F(StrangersStudy, ALinkThatComesAndGoesNeverLeadsOut) {
  const std::string list = folder.InFolder("List.EXC"), link = folder.InFolder("link");
  SaveFile(list, "THE");
  Link("link", hers);
  Open("Exclusion List=List.EXC\r\n");
  std::atomic<bool> done = false;
  std::thread exchange([&] {
    while (!done) renameat2(AT_FDCWD, list.c_str(), AT_FDCWD, link.c_str(), RENAME_EXCHANGE);
  });
  int read = 0, refused = 0;
  for (int i = 0; i < 5000 && (read < 100 || refused < 100); ++i) {
    try {
      EXPECT_NE(ReadFile(list), kSecret);
      ++read;
      SaveFile(list, "THE", Links::Follow);
    } catch (const Exception&) {
      ++refused;
    }
    if (IsLink(list) || IsLink(link)) continue;  // else it has been replaced
    DeleteFile(link);
    Link("link", hers);
  }
  done = true;
  exchange.join();
  EXPECT_EQ(Hers(), kSecret);
  EXPECT_GT(read, 0);
  EXPECT_GT(refused, 0);
}

TEST_F(StrangersStudy, AStudyBehindALinkToItsTableIsTheOneAtItsRealPlace) {
  const std::string link = JoinPath(elsewhere, "Shortcut.DBF");
  fs::create_symlink(folder.DataFileName(), link);
  SaveFile(folder.InFolder("Study.VLB"), "[Quillbox labels 1]\r\n[TEXT]\r\n1 'One'\r\n");
  folder.WriteOptions("Category List=Pets.CAT\r\n");
  CommandLine line = folder.Line();
  line.data_file = link;
  Open(line);
  EXPECT_THAT(asked, IsEmpty());
  EXPECT_TRUE(study->Dictionary().IsOpen());
  EXPECT_EQ(study->Data().GetValueLabel("1", "TEXT"), "One");
  study->SetCaseText(1, 0, "A much longer text about her owl");
  study->SaveOptions();
  EXPECT_THAT(ReadFile(folder.InFolder("Study.FPT")), HasSubstr("her owl"));
  EXPECT_THAT(FindFiles(elsewhere, "*"), ElementsAre("hers.txt", "Shortcut.DBF"));
  EXPECT_THROW(study->RefuseOwnFile(link), Exception);
}

TEST_F(StrangersStudy, TheIndexThatIsAskedAboutIsTheOneThatIsOpened) {
  CommandLine line = folder.Line();
  line.data_file = folder.InFolder("Study.dbf");
  fs::rename(folder.DataFileName(), line.data_file);
  fs::rename(folder.InFolder("Study.FPT"), folder.InFolder("Study.fpt"));
  SaveFile(folder.InFolder("Study.idx"), "no index");
  Link("Study.IDX", hers);
  EXPECT_THAT([&] { Open(line); }, ::testing::ThrowsMessage<Exception>(HasSubstr("Study.idx")));
}

TEST_F(StrangersStudy, AFolderThatIsItselfALinkBringsNoQuestion) {
  const std::string link = JoinPath(elsewhere, "study");
  fs::create_directory_symlink(folder.folder, link);
  folder.WriteOptions("Category List=" + folder.InFolder("Pets.CAT") + "\r\n");
  CommandLine line = folder.Line();
  line.data_file = JoinPath(link, "Study.DBF");
  Open(line);
  AddPet();
  EXPECT_THAT(ReadFile(folder.InFolder("Pets.CAT")), HasSubstr("CAT (1)"));
  EXPECT_THAT(asked, IsEmpty());
}
