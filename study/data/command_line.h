#pragma once

#include <string>
#include <vector>

namespace quillbox::study {

// quillbox DATAFILE TEXTVARIABLE... / FURTHERVARIABLE...
// "/" counts only as an argument of its own; the last one parts the two lists.
// Without it every name is a text variable.
struct CommandLine {
  std::string data_file;  // absolute
  std::vector<std::string> text_variables;
  std::vector<std::string> variables;
  std::string start = {};  // the program and the data file as they were typed, for a command to copy
};

// `arguments` as the system gives them (UTF-8), behind the name by which the program was started.
CommandLine ParseCommandLine(const std::vector<std::string>& arguments, const std::string& program = "quillbox");

// What the start says when it cannot go on.
std::string NoArgumentText();
std::string HelpQuestion();  // after it; CommandLineHelp answers
std::string CommandLineHelp();
// `example` is one of the texts, to show how it is done, and `groups` what to compare by; empty: none.
std::string NoVariableText(const CommandLine& line, const std::vector<std::string>& texts,
                           const std::vector<std::string>& others, const std::string& example,
                           const std::string& groups);

}  // namespace quillbox::study
