#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <csignal>
#include <filesystem>

#include "study/data/data_file.h"
#include "study/testing/study_folder.h"

using namespace quillbox;
using namespace quillbox::study;

namespace {

struct Answer {
  int code;
  std::string text;
};

std::string Program() { return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "quillbox"; }

// Runs the program without a display.
Answer Start(const std::string& arguments) {
  const std::string program = Program();
  const std::string command =
      "env -u DISPLAY -u WAYLAND_DISPLAY -u QT_QPA_PLATFORM '" + program + "' " + arguments + " 2>&1";
  Answer answer{-1, {}};
  FILE* pipe = popen(command.c_str(), "r");
  std::array<char, 256> part;
  while (pipe && fgets(part.data(), part.size(), pipe)) answer.text += part.data();
  const int status = pclose(pipe);
  if (WIFEXITED(status)) answer.code = WEXITSTATUS(status);
  return answer;
}

}  // namespace

TEST(Start, SaysWhatIsWrongAndEnds) {
  // Half of them have not told their sex, and each has another age: neither makes groups to compare.
  const PeopleFolder folder({{"F", 30, "19900101", "Bees"},
                             {"M", 31, "19900101", "Wasps"},
                             {"", 32, "19910101", "Ants"},
                             {"", 33, "19910101", "Moths"}});
  const std::string file = folder.DataFileName();
  const std::pair<std::string, std::string> cases[] = {
      {"", "Quillbox is not a standalone application."},
      {file,
       "No variable selected.\n\nVariables of \"Study.DBF\" that hold text: SEX, TEXT\nOther variables: AGE, BORN"},
      {file, "\n    " + Program() + " " + file + " TEXT / BORN\n"},
      {file + " / AGE", "No variable selected"},
      {"/nowhere/data.dbf TEXT", "File \"/nowhere/data.dbf\" not found."},
      {"'D:\\data.dbf' TEXT", "D:\\data.dbf\" not found."},
      {folder.folder + " TEXT", "is a folder. Name the data file in it."},
      {file + " TEXT / AGE HEIGHT", "has no variable HEIGHT.\n\nIts variables are: SEX, AGE, BORN, TEXT"},
      {file + " AGE", "No variable selected"},
      {file + " text / age", "There is no display"},
  };
  for (const auto& [arguments, text] : cases) {
    const Answer answer = Start(arguments);
    EXPECT_EQ(answer.code, 1) << arguments;
    EXPECT_NE(answer.text.find(text), std::string::npos) << arguments << "\n" << answer.text;
  }
  DataFile open(folder.Line());
  const Answer answer = Start(file + " TEXT");
  EXPECT_EQ(answer.code, 1);
  EXPECT_NE(answer.text.find("is in use by"), std::string::npos) << answer.text;
}

TEST(Start, AHostMayCloseTheStandardStreams) {
  const PeopleFolder folder({{"F", 30, "19900101", "Bees"}});
  const std::string before = ReadFile(folder.DataFileName());
  for (const char* closed : {"0<&- 1>&- 2>&-", "0<&- 2>&-", "1>&- 2>&-"}) {
    // The toolkit complains of its platform, so it has something to say.
    const std::string command = std::string("( exec ") + closed + "; exec env QT_QPA_PLATFORM=none '" + Program() +
                                "' '" + folder.DataFileName() + "' TEXT )";
    EXPECT_NE(std::system(command.c_str()), 0);
    EXPECT_EQ(ReadFile(folder.DataFileName()), before) << closed;
  }
}

TEST(Start, HelpIsNoError) {
  const Answer answer = Start("--help");
  EXPECT_EQ(answer.code, 0);
  EXPECT_NE(answer.text.find("quillbox survey.dbf"), std::string::npos) << answer.text;
}

TEST(Start, ALogoutSavesTheOptionsAndLeavesNothingBehind) {
  const PeopleFolder folder({{"F", 30, "19900101", "Bees"}});
  const std::string temporary = folder.InFolder("tmp");
  ForceDirectories(temporary);
  const std::string command = "exec env QT_QPA_PLATFORM=offscreen TMPDIR='" + temporary + "' XDG_RUNTIME_DIR='" +
                              TempFolder() + "' XDG_DATA_HOME='" + folder.folder + "' XDG_CONFIG_HOME='" +
                              folder.folder + "' '" + Program() + "' '" + folder.DataFileName() + "' TEXT";
  const pid_t child = fork();
  if (child == 0) _exit(execl("/bin/sh", "sh", "-c", command.c_str(), nullptr));
  int status = 0;
  while (std::filesystem::is_empty(temporary)) {  // until it has begun to work
    ASSERT_EQ(waitpid(child, &status, WNOHANG), 0);
    usleep(10'000);
  }
  kill(child, SIGTERM);
  waitpid(child, &status, 0);
  EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 0) << status;
  EXPECT_TRUE(FileExists(folder.InFolder("Study.OPT")));
  EXPECT_TRUE(std::filesystem::is_empty(temporary));
}
