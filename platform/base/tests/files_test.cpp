#include "platform/base/files.h"

#include <fcntl.h>
#include <grp.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <future>

#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/ini_files.h"
#include "platform/base/links.h"
#include "platform/base/mail.h"
#include "platform/base/shared_save.h"

static bool no_permissions_here = false;

// A drive without permissions (a stick, a network share) refuses to set them.
extern "C" int fchmod(int file, mode_t mode) noexcept {
  if (!no_permissions_here) return static_cast<int>(syscall(SYS_fchmod, file, mode));
  errno = EPERM;
  return -1;
}

namespace quillbox {
namespace {

namespace fs = std::filesystem;

class Files : public testing::Test {
 protected:
  std::string folder = TempFileName("files", "");
  std::string At(const std::string& name) const { return JoinPath(folder, name); }
  void SetUp() override { ASSERT_TRUE(ForceDirectories(folder)); }
  void TearDown() override {
    no_permissions_here = false;
    SetFolders({});
    fs::remove_all(folder);
  }
};

TEST(FileNames, Parts) {
  struct Case {
    const char *name, *path, *dir, *file, *ext;
  };
  for (const Case& c : {Case{"C:\\Dict\\my.list.CAT", "C:\\Dict\\", "C:\\Dict", "my.list.CAT", ".CAT"},
                        {"/a.b/c", "/a.b/", "/a.b", "c", ""},
                        {"x.txt", "", "", "x.txt", ".txt"},
                        {"/x", "/", "/", "x", ""},
                        {"a\\b/", "a\\b/", "a\\b", "", ""}}) {
    EXPECT_EQ(ExtractFilePath(c.name), c.path);
    EXPECT_EQ(ExtractFileDir(c.name), c.dir);
    EXPECT_EQ(ExtractFileName(c.name), c.file);
    EXPECT_EQ(ExtractFileExt(c.name), c.ext);
  }
  EXPECT_EQ(ChangeFileExt("/a.b/c", ".sub"), "/a.b/c.sub");
  EXPECT_EQ(ChangeFileExt("x.txt", ""), "x");
  EXPECT_EQ(ExpandFileName("/a\\b/../c"), "/a/c");
  EXPECT_EQ(RelativeTo("/a/b", "/a/b/c/d"), "c/d");
  EXPECT_EQ(RelativeTo("/a/b", "/a/bc"), "/a/bc");
}

TEST(FileNames, AnyNameSurvivesTheWayIn) {
  for (const std::string name :
       {"plain.txt", "caf\xC3\xA9", "\xD0\x96\xF0\x9F\x98\x80", "a\\b", "bad\xFF\xC3", "100%u0041", "%uXYZ", "50%"})
    EXPECT_EQ(NameToSystem(NameFromSystem(name)), name);
  EXPECT_EQ(NameFromSystem("caf\xC3\xA9"), "caf\xE9");
  EXPECT_EQ(NameToSystem("no\\such\\caf\xE9"), "no/such/caf\xC3\xA9");
}

TEST_F(Files, FoundWhateverTheLetterCaseOrSlash) {
  ForceDirectories(At("Dict"));
  SaveFile(At("Dict/\xC9t\xE9.Exc"), "x");
  EXPECT_TRUE(FileExists(folder + "\\dict\\\xE9T\xC9.EXC"));
  EXPECT_EQ(ReadFile(folder + "\\DICT\\\xE9t\xE9.exc"), "x");
  SaveFile(At("DICT/\xE9t\xE9.exc"), "y");  // the same file, not a second one
  EXPECT_EQ(FindFiles(At("dict"), "*.EXC"), std::vector<std::string>{"\xC9t\xE9.Exc"});
  EXPECT_FALSE(FileExists(At("dict")));
  EXPECT_TRUE(DirectoryExists(At("DICT\\")));
  EXPECT_FALSE(FileExists(At("dict/none")));
  EXPECT_TRUE(FileIsWritable(At("dict/none")));
  EXPECT_FALSE(FileExists(At("dict/none")));
}

TEST_F(Files, FoundHoweverItsAccentsAreStored) {
  const std::string composed = "Dico sant\xC3\xA9.CAT", from_mac = "Dico sante\xCC\x81.CAT";
  for (const auto& [on_disk, wanted] : {std::pair(from_mac, composed), {composed, from_mac}}) {
    std::ofstream(At(on_disk)) << on_disk;
    EXPECT_EQ(ReadFile(At(NameFromSystem(wanted))), on_disk);
    EXPECT_FALSE(FileExists(At("Dico sante.CAT")));
    std::filesystem::remove(At(on_disk));
  }
}

TEST_F(Files, NamesThatDifferInLetterCaseOnlyKeepApart) {
  const auto write = [&](const std::string& name) { std::ofstream(At(name)) << name; };
  for (const char* name : {"SURVEY.FPT", "Survey.Fpt", "survey.fpt", "b.FPT", "B.fpt"}) write(name);
  EXPECT_EQ(ReadFile(At("survey.FPT")), "survey.fpt");  // the memo file of survey.dbf
  EXPECT_EQ(ReadFile(At("Survey.FPT")), "Survey.Fpt");
  EXPECT_EQ(ReadFile(At("SURVEY.fpt")), "SURVEY.FPT");
  EXPECT_EQ(ReadFile(At("sURVEY.fpt")), "SURVEY.FPT");  // none is nearer: always the same one
  EXPECT_EQ(ReadFile(At("b.fpt")), "b.FPT");

  for (const char* name : {"STUDY.DBF", "STUDY.OPT", "OTHER.OPT", "other.dbf"}) write(name);
  EXPECT_TRUE(FileExists(At("study.opt"))) << "there is one study";
  write("study.dbf");
  EXPECT_FALSE(FileExists(At("study.opt"))) << "these are the other study's";
  SaveFile(At("study.opt"), "own");
  EXPECT_EQ(ReadFile(At("STUDY.opt")), "STUDY.OPT");
  EXPECT_EQ(ReadFile(At("other.opt")), "OTHER.OPT");
}

TEST_F(Files, RenameKeepsWhatIsThere) {
  SaveFile(At("a"), "1");
  SaveFile(At("b"), "2");
  EXPECT_FALSE(RenameFile(At("a"), At("b")));
  EXPECT_EQ(ReadFile(At("b")), "2");
  EXPECT_TRUE(RenameFile(At("a"), At("A")));  // only the letter case changes
  EXPECT_EQ(FindFiles(folder, "*.*"), (std::vector<std::string>{"A", "b"}));
  EXPECT_TRUE(DeleteFile(At("a")));
  EXPECT_FALSE(DeleteFile(At("a")));
}

TEST_F(Files, SavingReplacesWholeOrNotAtAll) {
  SaveFile(At("list.txt"), "old");
  ASSERT_EQ(chmod(At("list.txt").c_str(), 0640), 0);
  fs::create_symlink("list.txt", At("link.txt"));
  const auto write = [](TStream& stream) {
    for (int i = 0; i < 50000; ++i) stream.WriteText("new ");
    stream.SetPosition(0);
    stream.WriteText("NEW");
  };
  SaveFile(At("link.txt"), write, Links::Follow);
  EXPECT_TRUE(fs::is_symlink(At("link.txt")));
  const std::string saved = ReadFile(At("list.txt"));
  EXPECT_EQ(saved.size(), 200000u);
  EXPECT_EQ(saved.substr(0, 8), "NEW new ");
  EXPECT_EQ(fs::status(At("list.txt")).permissions(), fs::perms(0640));

  try {
    SaveFile(At("list.txt"), [](TStream& stream) {
      stream.WriteText("half");
      throw Exception("No more text");
    });
    FAIL();
  } catch (const EFileError& e) {
    EXPECT_NE(e.Message().find("list.txt"), std::string::npos);
    EXPECT_NE(e.Message().find("No more text"), std::string::npos);
  }
  EXPECT_EQ(ReadFile(At("list.txt")).size(), 200000u);
  EXPECT_THROW(SaveFile(At("no folder/x"), "x"), EFileError);
  EXPECT_THROW(SaveFile(folder, "x"), EFileError);
  ASSERT_EQ(mkfifo(At("device").c_str(), 0600), 0);
  EXPECT_THROW(SaveFile(At("device"), "x"), EFileError);
  EXPECT_TRUE(fs::is_fifo(At("device")) && fs::remove(At("device")));
  const int table = open(At("list.txt").c_str(), O_RDONLY | O_CLOEXEC);
  ASSERT_EQ(flock(table, LOCK_SH), 0);
  EXPECT_THROW(SaveFile(At("LIST.txt"), "x"), EFileError) << "somebody works on it";
  close(table);
  EXPECT_EQ(ReadFile(At("list.txt")).size(), 200000u);
  EXPECT_EQ(FindFiles(folder, "*").size(), 2u) << "a work file was left";
}

TEST_F(Files, FullDiskLeavesTheOldFile) {
  SaveFile(At("a"), "old");
  const pid_t child = fork();
  if (child == 0) {
    rlimit limit{1000, 1000};
    setrlimit(RLIMIT_FSIZE, &limit);
    signal(SIGXFSZ, SIG_IGN);
    for (const size_t size : {5000, 500000}) {
      try {
        SaveFile(At("a"), std::string(size, 'x'));
        _exit(1);
      } catch (const EFileError& e) {
        if (e.Message().find(std::strerror(EFBIG)) == std::string::npos) _exit(2);
      }
    }
    _exit(7);
  }
  int status = 0;
  waitpid(child, &status, 0);
  EXPECT_EQ(WEXITSTATUS(status), 7);
  EXPECT_EQ(ReadFile(At("a")), "old");
  EXPECT_EQ(FindFiles(folder, "*").size(), 1u);
}

TEST_F(Files, WhatAKilledSaveHasLeftGoesWithTheNext) {
  for (const char* name : {"a", "a.backup", "a.saving-list.txt"}) SaveFile(At(name), "old");
  const pid_t child = fork();
  if (child == 0) {
    SaveFile(At("a"), [](TStream&) { raise(SIGKILL); });
    _exit(1);
  }
  int status = 0;
  waitpid(child, &status, 0);
  ASSERT_TRUE(WIFSIGNALED(status));
  ASSERT_EQ(FindFiles(folder, "*").size(), 4u);
  SaveFile(At("a"), [&](TStream&) { SaveFile(At("a"), "meanwhile"); });  // which spares the draft of this one
  EXPECT_EQ(FindFiles(folder, "*"), (std::vector<std::string>{"a", "a.backup", "a.saving-list.txt"}));
  EXPECT_EQ(ReadFile(At("a")), "");
}

TEST_F(Files, SavedWhereThereAreNoPermissions) {
  no_permissions_here = true;
  for (const char* text : {"new", "replaced"}) {
    EXPECT_NO_THROW(SaveFile(At("a"), text));
    EXPECT_EQ(ReadFile(At("a")), text);
  }
}

TEST_F(Files, AFileOfColleaguesStaysWithTheirGroup) {
  if (geteuid() != 0) GTEST_SKIP() << "only root can play two users";
  constexpr gid_t kTeam = 6000;
  SaveFile(At("a"), "hers");
  ASSERT_EQ(chown(At("a").c_str(), 5001, kTeam), 0);
  ASSERT_EQ(chmod(At("a").c_str(), 0660), 0);
  ASSERT_EQ(chmod(folder.c_str(), 0777), 0);
  const pid_t child = fork();
  if (child == 0) {
    if (chdir(folder.c_str()) != 0 || setgroups(1, &kTeam) != 0 || setgid(5002) != 0 || setuid(5002) != 0) _exit(1);
    SaveFile("a", "his");
    _exit(7);
  }
  int status = 0;
  waitpid(child, &status, 0);
  EXPECT_EQ(WEXITSTATUS(status), 7);
  struct stat saved;
  ASSERT_EQ(stat(At("a").c_str(), &saved), 0);
  EXPECT_EQ(ReadFile(At("a")), "his");
  EXPECT_EQ(saved.st_gid, kTeam);
  EXPECT_EQ(saved.st_mode & 0777, 0660u);
}

TEST_F(Files, TemporaryFilesStayPrivateAfterTheSystemHasClearedThemAway) {
  fs::remove_all(TempFolder());
  ForceDirectories(TempFileName("draft", ""));
  struct stat made;
  ASSERT_EQ(stat(TempFolder().c_str(), &made), 0);
  EXPECT_EQ(made.st_mode & 0777, 0700u);
}

TEST_F(Files, WhatIsSavedTakesThePlaceOfALink) {
  SaveFile(At("hers"), "[Main]\r\nSecret=1\r\n");
  for (const char* target : {"hers", "not there yet"}) {
    fs::create_symlink(target, At("a.ini"));
    SaveFile(At("a.ini"), "x");
    EXPECT_TRUE(fs::is_regular_file(fs::symlink_status(At("a.ini"))));
    DeleteFile(At("a.ini"));

    fs::create_symlink(target, At("a.ini"));
    TIniFile settings(At("a.ini"), Links::Replace);
    settings.WriteInteger("Main", "Width", 1);
    settings.UpdateFile();
    EXPECT_EQ(ReadFile(At("a.ini")), "[Main]\r\nWidth=1\r\n");
    DeleteFile(At("a.ini"));
  }
  EXPECT_EQ(ReadFile(At("hers")), "[Main]\r\nSecret=1\r\n");
  EXPECT_EQ(FindFiles(folder, "*"), std::vector<std::string>{"hers"});

  TIniFile settings(At("moved away/a.ini"), Links::Replace);  // nor does it bring back a folder
  settings.WriteInteger("Main", "Width", 1);
  EXPECT_THROW(settings.UpdateFile(), EFileError);
  EXPECT_FALSE(DirectoryExists(At("moved away")));
}

TEST_F(Files, SettingsFollowALink) {
  SaveFile(At("hers"), "hers");
  fs::create_symlink("hers", At("a.ini"));
  TIniFile settings(At("a.ini"));
  settings.WriteInteger("Main", "Width", 1);
  settings.UpdateFile();
  EXPECT_TRUE(IsLink(At("a.ini")));
  EXPECT_NE(ReadFile(At("hers")).find("Width=1"), std::string::npos);
}

TEST_F(Files, KeptWorkReplacesNoneWhateverItsVariableIsCalled) {
  for (const char* text : {"first", "second"}) KeepBeside(At("a.dbf"), "a case 1 Pro/Con kept.txt", text);
  EXPECT_EQ(ReadFile(At("a case 1 Pro_Con kept.txt")), "first");
  EXPECT_EQ(ReadFile(At("a case 1 Pro_Con kept 2.txt")), "second");
}

TEST_F(Files, LinksLeadToTheRealPlace) {
  ForceDirectories(At("real/sub"));
  fs::create_directory_symlink("real/sub", At("short"));
  fs::create_symlink("short/../new", At("file"));
  fs::create_symlink("loop", At("loop"));
  const std::string real = fs::canonical(At("real"));
  EXPECT_EQ(RealPath(At("SHORT\\x")), real + "/sub/x");
  EXPECT_EQ(RealPath(At("file")), real + "/new");
  EXPECT_EQ(RealPath(At("short/../../x")), fs::canonical(folder) / "x");
  EXPECT_EQ(ExtractFileName(RealPath(At("loop"))), "loop");
}

TEST_F(Files, WhatNeverEndsIsNotRead) {
  ASSERT_EQ(mkfifo(At("pipe").c_str(), 0600), 0);
  fs::create_symlink("/dev/zero", At("device"));
  SaveFile(At("film"), "A");
  fs::resize_file(At("film"), 40 << 20);
  for (const char* name : {"pipe", "device"}) EXPECT_THROW(ReadFile(At(name)), EFOpenError) << name;
  EXPECT_THROW(ReadSmallFile(At("film")), EFOpenError);
  EXPECT_EQ(ReadFile("/proc/self/pagemap"), "");
}

TEST(MailLinks, CarryOneAddressAndNothingElse) {
  const std::pair<const char*, const char*> cases[] = {
      {"mailto:me.too@a-b.org", "mailto:me.too@a-b.org"},
      {"MAILTO:me@a.org?subject=Hi&attach=/etc/passwd", "mailto:me@a.org"},
      {"mailto:me@a.org&attach=/etc/passwd", ""},
      {"mailto:me@a.org',attachment='/etc/passwd", ""},
      {"mailto:me%27@a.org", ""},
      {"mailto:?to=me@a.org", ""},
      {"mailto:", ""},
  };
  for (const auto& [link, plain] : cases) EXPECT_EQ(PlainMailLink(link), plain) << link;
}

TEST_F(Files, OwnFilesStandBeforeInstalledOnes) {
  SetFolders({At("own"), At("installed"), At("settings")});
  ForceDirectories(At("own/Dict"));
  ForceDirectories(At("installed/Dict"));
  SaveFile(At("installed/Dict/Default.exc"), "installed");
  SaveFile(At("installed/Dict/other.exc"), "installed");
  EXPECT_EQ(ReadFile(ResourceFile("Dict\\default.EXC")), "installed");
  SaveFile(At("own/Dict/DEFAULT.exc"), "own");
  EXPECT_EQ(ReadFile(ResourceFile("Dict\\default.EXC")), "own");
  EXPECT_EQ(ResourceFile("Dict/new.exc"), At("own/Dict/new.exc"));
  EXPECT_EQ(FindResources("Dict", "*.exc"), (std::vector<std::string>{"DEFAULT.exc", "other.exc"}));
}

TEST_F(Files, SettingsSurviveWithWhatIsUnknown) {
  SetFolders({"", "", folder});
  SaveFile(At("Quillbox.ini"),
           "; made by hand\r\n[Main]\r\nWidth = 640\r\nodd line\r\n\r\n[Other]\r\nA='x y '\r\n");
  {
    TIniFile ini("QUILLBOX.INI");
    EXPECT_EQ(ini.ReadInteger("main", "WIDTH", 0), 640);
    EXPECT_EQ(ini.ReadString("Other", "a", ""), "x y ");
    EXPECT_EQ(ini.ReadInteger("Main", "odd line", 5), 5);
    ini.WriteBool("Main", "Big", true);
    ini.WriteInteger("Main", "width", 800);
    for (const std::string text : {" a ", "\"q\"", "a=b;c", ""}) {
      ini.WriteString("New", "Text", text);
      EXPECT_EQ(ini.ReadString("New", "Text", "?"), text);
    }
    ini.DeleteKey("Other", "A");
  }
  EXPECT_EQ(ReadFile(At("Quillbox.ini")),
            "; made by hand\r\n[Main]\r\nwidth=800\r\nodd "
            "line\r\nBig=1\r\n\r\n[Other]\r\n[New]\r\nText=\r\n");
  TIniFile ini("quillbox.ini");
  EXPECT_TRUE(ini.ReadBool("Main", "Big", false));
  ini.EraseSection("main");
  TStringList sections;
  ini.ReadSections(sections);
  EXPECT_EQ(sections.GetCommaText(), "Other,New");
}

TEST_F(Files, TwoProgramsKeepEachOthersSettings) {
  SaveFile(At("both.ini"), "[Main]\r\nA=1\r\nB=1\r\nC=1\r\n");
  TIniFile ours(At("both.ini"));
  ours.WriteString("Main", "A", "2");
  ours.WriteString("Main", "B", "2");
  ours.DeleteKey("Main", "C");
  SaveFile(At("both.ini"), "[Host]\r\nProject=x\r\n[Main]\r\nB=3\r\nC=3\r\nD=3\r\n");
  ours.UpdateFile();
  EXPECT_EQ(ReadFile(At("both.ini")), "[Host]\r\nProject=x\r\n[Main]\r\nB=2\r\nD=3\r\nA=2\r\n");
}

TEST_F(Files, AJudgeIsAskedOnItsOwnThreadOnly) {  // its question would open a window
  struct Refusal : FileJudge {
    void Judge(const std::string& name, const std::string&) override { throw Exception(name); }
  };
  SaveFile(At("packed.xlsx"), "cells");
  const Refusal refusal;
  EXPECT_THROW(ReadFile(At("packed.xlsx")), Exception);
  EXPECT_EQ(std::async(std::launch::async, [&] { return ReadFile(At("packed.xlsx")); }).get(), "cells");
}

}  // namespace
}  // namespace quillbox
