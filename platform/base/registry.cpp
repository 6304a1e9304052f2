#include "platform/base/registry.h"

#include <algorithm>

#include "platform/base/collation.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

using Type = RegistryValue::Type;

// A plain text stands in the file as it is; all else is escaped behind one of these, by its type.
constexpr std::string_view kPrefixes[] = {"text:", "dword:", "multi:", "hex:"};
constexpr char kDefaultName[] = "@";

std::string Escaped(std::string_view text, std::string_view special) {
  std::string escaped;
  for (size_t i = 0; i < text.size(); ++i) {
    const auto c = static_cast<unsigned char>(text[i]);
    const bool outer_blank = c == ' ' && (i == 0 || i + 1 == text.size());
    if (c < ' ' || c == '%' || outer_blank || special.find(text[i]) != std::string_view::npos)
      escaped += '%' + IntToHex(c, 2);
    else
      escaped += text[i];
  }
  return escaped;
}

std::string Unescaped(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    std::int64_t code = 0;
    const bool escape =
        text[i] == '%' && i + 2 < text.size() && TryStrToInt('$' + std::string(text.substr(i + 1, 2)), code);
    plain += escape ? static_cast<char>(code) : text[i];
    if (escape) i += 2;
  }
  return plain;
}

std::string FileName(const std::string& name) { return name.empty() ? kDefaultName : Escaped(name, "=;[@"); }

}  // namespace

std::vector<std::string> TRegistry::SectionsFrom(const std::string& key) const {
  TStringList sections;
  file_.ReadSections(sections);
  std::vector<std::string> found;
  for (int i = 0; i < sections.GetCount(); ++i) {
    const std::string& section = sections.Text(i);
    if (key.empty() || AnsiSameText((section + '\\').substr(0, key.size() + 1), key + '\\'))
      found.push_back(section);
  }
  return found;
}

bool TRegistry::KeyExists(const std::string& key) const { return key.empty() || !SectionsFrom(key).empty(); }

bool TRegistry::CreateKey(const std::string& key) {
  if (key.find_first_of("\r\n") != std::string::npos) return false;
  if (KeyExists(key)) return true;
  file_.WriteString(key, kDefaultName, "");  // the section outlasts its last value
  file_.DeleteKey(key, kDefaultName);
  return true;
}

bool TRegistry::DeleteKey(const std::string& key) {
  if (key.empty() || !KeyExists(key)) return false;
  for (const std::string& section : SectionsFrom(key)) file_.EraseSection(section);
  if (const size_t last = key.rfind('\\'); last != std::string::npos) CreateKey(key.substr(0, last));
  return true;
}

std::vector<std::string> TRegistry::KeyNames(const std::string& key) const {
  std::vector<std::string> names;
  const size_t from = key.empty() ? 0 : key.size() + 1;
  for (const std::string& section : SectionsFrom(key)) {
    if (section.size() <= from) continue;
    const std::string name = section.substr(from, section.find('\\', from) - from);
    if (std::none_of(names.begin(), names.end(), [&](const std::string& n) { return AnsiSameText(n, name); }))
      names.push_back(name);
  }
  return names;
}

std::vector<std::string> TRegistry::ValueNames(const std::string& key) const {
  TStringList stored;
  file_.ReadSection(key, stored);
  std::vector<std::string> names;
  for (int i = 0; i < stored.GetCount(); ++i)
    names.push_back(stored.Text(i) == kDefaultName ? std::string() : Unescaped(stored.Text(i)));
  return names;
}

std::optional<RegistryValue> TRegistry::Read(const std::string& key, const std::string& name) const {
  if (!file_.ValueExists(key, FileName(name))) return std::nullopt;
  const std::string text = file_.ReadString(key, FileName(name), "");
  for (size_t type = 0; type < std::size(kPrefixes); ++type)
    if (text.starts_with(kPrefixes[type]))
      return RegistryValue{static_cast<Type>(type), Unescaped(text.substr(kPrefixes[type].size()))};
  return RegistryValue{Type::Text, text};
}

bool TRegistry::Write(const std::string& key, const std::string& name, const RegistryValue& value) {
  if (!CreateKey(key)) return false;
  const std::string escaped = Escaped(value.data, "");
  const bool plain = value.type == Type::Text && escaped == value.data &&
                     std::none_of(std::begin(kPrefixes), std::end(kPrefixes),
                                  [&](std::string_view prefix) { return escaped.starts_with(prefix); });
  const std::string prefix(plain ? "" : kPrefixes[static_cast<size_t>(value.type)]);
  file_.WriteString(key, FileName(name), prefix + escaped);
  return true;
}

bool TRegistry::DeleteValue(const std::string& key, const std::string& name) {
  if (!file_.ValueExists(key, FileName(name))) return false;
  file_.DeleteKey(key, FileName(name));
  return true;
}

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
