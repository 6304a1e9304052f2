#include "study/data/command_line.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/counted.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

namespace quillbox::study {

namespace {

// As a shell reads it back.
std::string ShellWord(const std::string& text) {
  const bool plain = std::all_of(text.begin(), text.end(), [](char c) {
    return IsCharAlpha(c) || IsDigit(c) || std::string_view("_-./,:+@%").find(c) != std::string_view::npos;
  });
  if (plain && !text.empty()) return text;
  std::string word = "'";
  for (const char c : text) word += c == '\'' ? "'\\''" : std::string(1, c);
  return word + "'";
}

}  // namespace

CommandLine ParseCommandLine(const std::vector<std::string>& arguments, const std::string& program) {
  CommandLine line;
  if (arguments.empty()) return line;
  line.start = ShellWord(Utf8ToAnsi(program)) + " " + ShellWord(Utf8ToAnsi(arguments.front()));
  line.data_file = ExpandFileName(NameFromSystem(arguments.front()));
  const auto names = arguments.begin() + 1;
  const auto slash = std::find(arguments.rbegin(), std::make_reverse_iterator(names), "/");
  const auto parting = slash == std::make_reverse_iterator(names) ? arguments.end() : slash.base() - 1;
  for (auto it = names; it != arguments.end(); ++it) {
    if (*it == "/") continue;
    (it < parting ? line.text_variables : line.variables).push_back(AnsiUpperCase(Utf8ToAnsi(*it)));
  }
  return line;
}

std::string NoArgumentText() {
  return "Quillbox is not a standalone application. It is an add-on module of Corvane and Glimmerax.";
}

std::string HelpQuestion() { return "Do you want help on how to run it from these programs?"; }

std::string NoVariableText(const CommandLine& line, const std::vector<std::string>& texts,
                           const std::vector<std::string>& others, const std::string& example,
                           const std::string& groups) {
  const auto list = [](const std::vector<std::string>& names) { return names.empty() ? "none" : Listed(names); };
  const std::string text =
      Format("No variable selected.\r\n\r\nVariables of \"%s\" that hold text: %s\r\nOther variables: %s\r\n\r\n",
             {ExtractFileName(line.data_file), list(texts), list(others)});
  if (example.empty()) return text + "Quillbox needs a variable that holds text.";
  const std::string compared = groups.empty() ? "" : " / " + ShellWord(groups);
  return text +
         "Name the text variables to analyse after the data file, and behind a slash those to compare "
         "groups of cases by, for example:\r\n\r\n    " +
         line.start + " " + ShellWord(example) + compared;
}

std::string CommandLineHelp() {
  return "In Corvane or Glimmerax, open your data file, select the text variables to analyse and, if you "
         "like, further variables to compare groups of cases, and choose Quillbox from the menu of modules.\r\n\r\n"
         "The host then starts the program with the data file, the text variables, a slash, and the further "
         "variables:\r\n\r\n"
         "    quillbox survey.dbf LIKES DISLIKES / AGE REGION\r\n\r\n"
         "You can type the same command yourself. Without the slash every variable is a text variable.";
}

}  // namespace quillbox::study
