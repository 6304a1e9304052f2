// quillbox DATAFILE TEXTVARIABLE... / FURTHERVARIABLE...
#include <fcntl.h>
#include <unistd.h>

#include <cstdio>
#include <optional>
#include <string>
#include <vector>

#include "app/host_results/results_for_host.h"
#include "app/main_form/main_form.h"
#include "app/main_form/opening_window.h"
#include "controls/entry/entry_classes.h"
#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/end_signals.h"
#include "study/data/engine_settings.h"
#include "wordproc/engine/objects/object_classes.h"
#include "workbench/login_dialog.h"

using namespace quillbox;
using namespace quillbox::study;

namespace {

void Print(std::FILE* stream, std::string text) {
  std::erase(text, '\r');
  std::fprintf(stream, "%s\n", AnsiToUtf8(text).c_str());
}

// Whoever typed the command reads the answer in the terminal; a host's user needs a window too.
bool NeedsWindow() {
  std::string why;
  return !isatty(STDERR_FILENO) && TApplication::DisplayAvailable(why);
}

int Refuse(int argc, char** argv, const std::string& text) {
  Print(stderr, text);
  if (!NeedsWindow()) return 1;
  TApplication application(argc, argv);
  WhenAskedToEnd([&] { application.Terminate(); });
  ShowErrorBox(text);
  return 1;
}

int RefuseWithoutArguments(int argc, char** argv) {
  Print(stderr, NoArgumentText() + "\n\n" + CommandLineHelp());
  if (!NeedsWindow()) return 1;
  TApplication application(argc, argv);
  WhenAskedToEnd([&] { application.Terminate(); });
  if (ConfirmYesNo(NoArgumentText() + "\r\n\r\n" + HelpQuestion())) ShowMessage(CommandLineHelp());
  return 1;
}

// A host may start the program without the standard streams. The data file would be opened in the place of
// one, and the next message written into it.
void HoldStandardStreams() {
  int file = 0;
  while (file <= STDERR_FILENO)
    if ((file = open("/dev/null", O_RDWR)) < 0) return;
  close(file);
}

}  // namespace

int main(int argc, char** argv) try {
  HoldStandardStreams();
  CatchEndSignals();
  LoadFormatsFromEnvironment();
  if (argc < 2) return RefuseWithoutArguments(argc, argv);
  const std::vector<std::string> arguments(argv + 1, argv + argc);
  if (arguments[0] == "--help" || arguments[0] == "-h") {
    Print(stdout, CommandLineHelp());
    return 0;
  }
  CommandLine line = ParseCommandLine(arguments, argv[0]);

  const EngineSettings engine_settings;
  std::optional<TApplication> application;
  TForm1* main_form = nullptr;
  const auto begin_windows = [&] {
    if (application) return;
    if (std::string why; !TApplication::DisplayAvailable(why)) throw Exception(why);
    application.emplace(argc, argv);
    WhenAskedToEnd([&] { main_form ? main_form->EndAtOnce() : application->Terminate(); });
  };
  const Confirm confirm = [&](const std::string& question) {
    begin_windows();
    return ConfirmLoss(question);
  };
  std::optional<OpeningWindow> opening(std::in_place, line.data_file, begin_windows);
  if (UseCodePageOf(line.data_file, confirm)) line = ParseCommandLine(arguments, argv[0]);
  DeleteOldResults();
  Study study(line, {{}, confirm, {}});
  opening.reset();
  begin_windows();
  RegisterEntryClasses();
  wp::RegisterObjectClasses();
  TAdsConnection::LoginDialog = workbench::AskForLogin;
  TForm1 form(study);
  main_form = &form;
  return application->Run(form);
} catch (const EAbort&) {
  return 1;
} catch (const std::exception& error) {
  return Refuse(argc, argv, error.what());
}
