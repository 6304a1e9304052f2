#include "tools/language_source.h"

#include <sstream>

#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

bool AddForms(const std::string& line, std::vector<std::string>& rules) {
  const size_t colon = line.find(": ");
  if (colon == line.npos) {
    rules.push_back(line);
    return line.find('=') != line.npos;
  }
  std::istringstream forms(line.substr(colon + 2));
  for (std::string form; forms >> form;) rules.push_back(form + "=" + line.substr(0, colon));
  return true;
}

void AddWords(const std::string& line, std::unordered_set<std::string>& words) {
  std::istringstream stream(line);
  for (std::string word; stream >> word;) words.insert(word);
}

}  // namespace

LanguageSource ParseLanguageSource(std::string_view text) {
  LanguageSource source;
  std::istringstream lines{std::string(text)};
  std::string section;
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    ++number;
    line = Utf8ToAnsi(line);
    while (!line.empty() && (line.back() == ' ' || line.back() == '\r')) line.pop_back();
    if (line.empty() || line[0] == '#') continue;
    bool understood = true;
    if (line[0] == '[') {
      section = line;
    } else if (section == "[Exceptions]") {
      understood = AddForms(line, source.exceptions);
    } else if (section == "[Rules]") {
      understood = AddForms(line, source.rules) && AddForms(line, source.selecting_rules);
    } else if (section == "[Verb rules]") {
      understood = AddForms(line, source.rules);
    } else if (section == "[Base forms]") {
      AddWords(line, source.base_forms);
    } else if (section == "[Both genders]") {
      AddWords(line, source.base_forms);
      AddWords(line, source.both_genders);
    } else if (section == "[No base forms]") {
      AddWords(line, source.no_base_forms);
    } else if (section == "[Elisions]") {
      AddWords(line, source.elisions);
    } else {
      understood = false;
    }
    if (!understood) throw Exception("Line " + IntToStr(number) + " is not understood: " + line);
  }
  return source;
}

}  // namespace quillbox
