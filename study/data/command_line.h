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
};

// `arguments` as the system gives them (UTF-8), without the program's name.
CommandLine ParseCommandLine(const std::vector<std::string>& arguments);

// What the start says when it cannot go on.
std::string NoArgumentText();
std::string HelpQuestion();  // after it; CommandLineHelp answers
std::string CommandLineHelp();
std::string NoVariableText(const std::string& data_file, const std::vector<std::string>& texts,
                           const std::vector<std::string>& others);

}  // namespace quillbox::study
