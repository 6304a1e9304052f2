#include "study/data/missing_value_slips.h"

#include <algorithm>

#include "platform/base/files.h"
#include "platform/base/lists.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"

namespace quillbox::study {

std::string MissingValueSlip(const std::string& data_file, const std::vector<std::string>& fields) {
  const std::string name = ChangeFileExt(data_file, ".STR");
  if (!FileExists(name)) return {};
  const auto is_field = [&](std::string_view text) {
    return std::any_of(fields.begin(), fields.end(),
                       [&](const std::string& field) { return SameLetters(field, text); });
  };
  constexpr char kHeading[] = "[Quillbox variables 1]";
  TStringList lines;
  lines.SetTextStr(TextOfFile(ReadSmallFile(name)));
  for (int i = 0; i < lines.GetCount(); ++i) {
    const std::string line(Trimmed(lines.Get(i)));
    const std::string variable = line.substr(0, line.find('\t')), word = variable.substr(0, variable.find(' '));
    if (i == 0 && !SameLetters(line, kHeading)) {
      if (!is_field(variable) && !is_field(word)) return {};  // another program's file
      return Format("The missing values in \"%s\" are not used. Put this line before the others:\r\n\r\n%s",
                    {name, kHeading});
    }
    if (word != variable && is_field(word) && !is_field(variable))
      return Format(
          "The missing values of %s are not used. In line %d of \"%s\", put one tab between the columns, not "
          "blanks.",
          {word, i + 1, name});
  }
  return {};
}

}  // namespace quillbox::study
