#include "platform/base/registry.h"

#include "platform/base/collation.h"

namespace quillbox {

std::vector<std::string> TRegIniFile::SubKeys() const {
  const std::string prefix = key_ + '\\';
  TStringList sections;
  file_.ReadSections(sections);
  std::vector<std::string> names;
  for (int i = 0; i < sections.GetCount(); ++i) {
    const std::string_view path = sections.Text(i);
    if (path.size() <= prefix.size() || !SameText(path.substr(0, prefix.size()), prefix)) continue;
    if (path.find('\\', prefix.size()) == std::string_view::npos) names.emplace_back(path.substr(prefix.size()));
  }
  return names;
}

}  // namespace quillbox
