// quillbox DATAFILE TEXTVARIABLE... / FURTHERVARIABLE...
#include <unistd.h>

#include <cstdio>
#include <string>
#include <vector>

#include "app/main_form.h"
#include "app/results_for_host.h"
#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"

using namespace quillbox;

namespace {

void Print(std::string text) {
  std::erase(text, '\r');
  std::fprintf(stderr, "%s\n", AnsiToUtf8(text).c_str());
}

// Whoever typed the command reads the answer in the terminal; a host's user needs a window.
bool AnswersInTerminal() {
  std::string why;
  return isatty(STDERR_FILENO) || !TApplication::DisplayAvailable(why);
}

int Refuse(int argc, char** argv, const std::string& text) {
  if (AnswersInTerminal()) {
    Print(text);
  } else {
    TApplication application(argc, argv);
    ShowErrorBox(text);
  }
  return 1;
}

int RefuseWithoutArguments(int argc, char** argv) {
  if (AnswersInTerminal()) {
    Print(NoArgumentText() + "\n\n" + CommandLineHelp());
  } else {
    TApplication application(argc, argv);
    if (ConfirmYesNo(NoArgumentText() + "\r\n\r\n" + HelpQuestion())) ShowMessage(CommandLineHelp());
  }
  return 1;
}

}  // namespace

int main(int argc, char** argv) try {
  LoadFormatsFromEnvironment();
  if (argc < 2) return RefuseWithoutArguments(argc, argv);
  const std::vector<std::string> arguments(argv + 1, argv + argc);
  CommandLine line = ParseCommandLine(arguments);
  if (line.text_variables.empty()) return Refuse(argc, argv, NoVariableText());

  if (UseCodePageOf(line.data_file)) line = ParseCommandLine(arguments);
  DeleteOldResults();
  DataFile data(line);
  std::string why;
  if (!TApplication::DisplayAvailable(why)) return Refuse(argc, argv, why);
  TApplication application(argc, argv);
  TForm1 form(data);
  return application.Run(form);
} catch (const std::exception& error) {
  return Refuse(argc, argv, error.what());
}
