// random_user SECONDS [SEED]
//
// Clicks and types at random through all windows of the program, on copies of the two samples.
// Every action goes to standard error, so that a crash shows what led to it. At the end it lists the
// windows that it has seen and the errors that were shown, which are to be read: none may speak of
// the program's insides.
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <map>
#include <random>

#include "app/main_form/main_form.h"
#include "controls/entry/entry_classes.h"
#include "platform/base/ansi.h"
#include "platform/ui/desktop.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/printers.h"
#include "platform/ui/random_input.h"
#include "study/testing/study_folder.h"

using namespace quillbox;
using Clock = std::chrono::steady_clock;

namespace {

constexpr unsigned kLongestStandstill = 90;  // seconds; then the alarm ends the program
constexpr int kSessionsOnOneCopy = 3;

std::mt19937 dice;
std::map<std::string, int> windows_seen, errors_shown;

// Nothing may leave the folder of the copy: no file, no paper, no mail.
void KeepWithin(const study::StudyFolder& folder) {
  setenv("PATH", "", 1);
  Printer().SetOutputFile(folder.InFolder("printed.pdf"));
  SetPrinterChoice([](PrintRange&) { return dice() % 4 != 0; });
  TFileDialog::Answer = [&folder](TFileDialog& dialog) -> std::string {
    if (dice() % 5 == 0) return {};
    const bool saving = dynamic_cast<TSaveDialog*>(&dialog) != nullptr;
    const std::vector<std::string> files = FindFiles(folder.folder, "*.*");
    if (!saving) return folder.InFolder(ExtractFileName(files[dice() % files.size()]));
    const auto kinds = (std::count(dialog.Filter.begin(), dialog.Filter.end(), '|') + 1) / 2;
    dialog.FilterIndex = 1 + static_cast<int>(dice() % std::max<long>(kinds, 1));
    return folder.InFolder("saved" + std::to_string(dice() % 3));
  };
}

int AnswerAtRandom(const std::string& text, TMsgDlgType type, unsigned buttons) {
  if (type == mtError) ++errors_shown[text];
  std::fprintf(stderr, "  message: %s\n", AnsiToUtf8(text).c_str());
  std::vector<int> answers;
  for (const auto& [button, answer] : {std::pair(mbOK, mrOk), {mbCancel, mrCancel}, {mbYes, mrYes}, {mbNo, mrNo}})
    if (buttons & button) answers.push_back(answer);
  return answers.empty() ? mrCancel : answers[dice() % answers.size()];
}

// From the start of the program until its window has been closed.
void RunSession(const study::CommandLine& line, Clock::time_point end) {
  study::Study study(line);
  TForm1 form(study);
  // Closing is rare, or no session would come far.
  form.OnCloseQuery = [](TObject*, bool& may) { may = dice() % 20 == 0; };
  form.Show();
  const testing::RandomInput user(dice(), [](const std::string& window, const std::string& action) {
    alarm(kLongestStandstill);
    ++windows_seen[window];
    std::fprintf(stderr, "%s: %s\n", AnsiToUtf8(window).c_str(), AnsiToUtf8(action).c_str());
  });
  ProcessMessagesUntil([&] { return !form.GetVisible() || Clock::now() > end; });
}

void List(const char* heading, const std::map<std::string, int>& counts) {
  std::printf("%s\n", heading);
  for (const auto& [text, times] : counts) std::printf("%8d  %s\n", times, AnsiToUtf8(text).c_str());
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 2) {
    std::fputs("random_user SECONDS [SEED]\n", stderr);
    return 2;
  }
  const Clock::time_point end = Clock::now() + std::chrono::seconds(std::atoi(argv[1]));
  const unsigned seed = argc > 2 ? std::strtoul(argv[2], nullptr, 10) : std::random_device()();
  std::fprintf(stderr, "Seed %u\n", seed);
  dice.seed(seed);

  TApplication application(argc, argv);
  RegisterEntryClasses();
  SetMessageHandler(AnswerAtRandom);
  while (Clock::now() < end) {
    const study::SampleFolder folder;
    KeepWithin(folder);
    const study::CommandLine interviews{folder.InFolder("Interviews.DBF"), {"INTERVIEW"}, {"SEX", "AGEGROUP"}};
    const study::CommandLine line = dice() % 4 == 0 ? interviews : folder.Line();
    for (int session = 0; session < kSessionsOnOneCopy && Clock::now() < end; ++session) RunSession(line, end);
  }
  List("Actions in each window:", windows_seen);
  List("Errors shown:", errors_shown);
}
