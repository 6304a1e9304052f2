#include "platform/base/ini_files.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "platform/base/collation.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"

namespace quillbox {
namespace {

std::string_view Bare(std::string_view text) { return Trimmed(text, " \t"); }

// The name before the "="; empty for comments and lines that are none of ours.
std::string_view KeyOf(std::string_view line) {
  line = Bare(line);
  const size_t equals = line.find('=');
  return equals == std::string_view::npos || line[0] == ';' ? std::string_view() : Bare(line.substr(0, equals));
}

std::string_view ValueOf(std::string_view line) { return Bare(line.substr(line.find('=') + 1)); }

std::string_view Unquoted(std::string_view value) {
  const bool quoted = value.size() >= 2 && (value[0] == '"' || value[0] == '\'') && value.back() == value[0];
  return quoted ? value.substr(1, value.size() - 2) : value;
}

}  // namespace

struct TIniFile::Data {
  struct Section {
    std::string name;
    std::vector<std::string> lines;
  };
  std::vector<Section> sections;               // the first has no name: what stands before any "[...]"
  std::string saved;                           // the file as it was when we last saw it
  std::vector<std::function<void()>> changes;  // since then

  void Parse(const std::string& text) {
    sections.assign(1, {});
    TStringList lines;
    lines.SetTextStr(text);
    for (int i = 0; i < lines.GetCount(); ++i) {
      const std::string& line = lines.Text(i);
      const std::string_view plain = Bare(line);
      if (plain.starts_with('[') && plain.ends_with(']') && plain.size() > 1)
        sections.push_back({std::string(Bare(plain.substr(1, plain.size() - 2))), {}});
      else
        sections.back().lines.push_back(line);
    }
  }
  Section* Find(const std::string& name) {
    for (size_t i = 1; i < sections.size(); ++i)
      if (AnsiSameText(sections[i].name, name)) return &sections[i];
    return nullptr;
  }
  std::string* FindLine(const std::string& section, const std::string& key) {
    Section* found = Find(section);
    if (!found || key.empty()) return nullptr;
    for (std::string& line : found->lines)
      if (AnsiSameText(KeyOf(line), key)) return &line;
    return nullptr;
  }
};

TIniFile::TIniFile(const std::string& name, Links links)
    : name_(name), links_(links), data_(std::make_unique<Data>()) {
  if (ExtractFileName(name).size() == name.size()) name_ = JoinPath(SettingsFolder(), name);
  if (IsThere()) data_->saved = ReadSmallFile(name_);
  data_->Parse(data_->saved);
}

TIniFile::~TIniFile() {
  try {
    UpdateFile();
  } catch (const Exception&) {
    // Settings are worth no message at the end of their use.
  }
}

bool TIniFile::IsThere() const { return FileExists(name_) && (links_ == Links::Follow || !IsLink(name_)); }

void TIniFile::UpdateFile() {
  if (data_->changes.empty()) return;
  // Another program may have saved its own settings meanwhile: both stay.
  if (const std::string now = IsThere() ? ReadSmallFile(name_) : data_->saved; now != data_->saved) {
    data_->Parse(now);
    data_->saved = now;
    for (const auto& change : std::exchange(data_->changes, {})) change();
  }
  std::string text;
  for (const Data::Section& section : data_->sections) {
    if (&section != &data_->sections.front()) text.append("[").append(section.name).append("]\r\n");
    for (const std::string& line : section.lines) text.append(line).append("\r\n");
  }
  if (links_ == Links::Follow) ForceDirectories(ExtractFileDir(name_));  // a study whose folder is gone stays gone
  SaveFile(name_, text, links_);
  data_->saved = text;
  data_->changes.clear();
}

std::string TIniFile::ReadString(const std::string& section, const std::string& key,
                                 const std::string& fallback) const {
  const std::string* line = data_->FindLine(section, key);
  return line ? std::string(Unquoted(ValueOf(*line))) : fallback;
}

std::string TIniFile::ReadVerbatim(const std::string& section, const std::string& key,
                                   const std::string& fallback) const {
  const std::string* line = data_->FindLine(section, key);
  return line ? line->substr(line->find('=') + 1) : fallback;
}

int TIniFile::ReadInteger(const std::string& section, const std::string& key, int fallback) const {
  const std::int64_t value = StrToIntDef(ReadString(section, key, ""), fallback);
  return value == static_cast<int>(value) ? static_cast<int>(value) : fallback;
}

bool TIniFile::ReadBool(const std::string& section, const std::string& key, bool fallback) const {
  return ReadInteger(section, key, fallback) != 0;
}

void TIniFile::WriteString(const std::string& section, const std::string& key, const std::string& value) {
  // One line is all there is; and quotes keep what the reader would cut.
  std::string text = value;
  std::replace_if(
      text.begin(), text.end(), [](char c) { return c == '\r' || c == '\n'; }, ' ');
  if (Unquoted(Bare(text)) != text) text = '"' + text + '"';
  const std::string line = key + "=" + text;
  if (std::string* old = data_->FindLine(section, key)) {
    if (*old == line) return;
    *old = line;
  } else {
    Data::Section* target = data_->Find(section);
    if (!target) target = &data_->sections.emplace_back(Data::Section{section, {}});
    // Blank lines at the end separate it from the next section.
    size_t end = target->lines.size();
    while (end > 0 && Bare(target->lines[end - 1]).empty()) --end;
    target->lines.insert(target->lines.begin() + static_cast<std::ptrdiff_t>(end), line);
  }
  data_->changes.push_back([=, this] { WriteString(section, key, value); });
}

void TIniFile::WriteInteger(const std::string& section, const std::string& key, int value) {
  WriteString(section, key, IntToStr(value));
}

void TIniFile::WriteBool(const std::string& section, const std::string& key, bool value) {
  WriteString(section, key, value ? "1" : "0");
}

bool TIniFile::SectionExists(const std::string& section) const { return data_->Find(section) != nullptr; }

bool TIniFile::ValueExists(const std::string& section, const std::string& key) const {
  return data_->FindLine(section, key) != nullptr;
}

void TIniFile::ReadSection(const std::string& section, TStrings& keys) const {
  keys.Clear();
  if (const Data::Section* found = data_->Find(section))
    for (const std::string& line : found->lines)
      if (!KeyOf(line).empty()) keys.Add(std::string(KeyOf(line)));
}

void TIniFile::ReadSections(TStrings& sections) const {
  sections.Clear();
  for (size_t i = 1; i < data_->sections.size(); ++i) sections.Add(data_->sections[i].name);
}

void TIniFile::ReadSectionValues(const std::string& section, TStrings& lines) const {
  lines.Clear();
  if (const Data::Section* found = data_->Find(section))
    for (const std::string& line : found->lines)
      if (!KeyOf(line).empty()) lines.Add(std::string(KeyOf(line)).append("=").append(ValueOf(line)));
}

void TIniFile::EraseSection(const std::string& section) {
  if (!data_->Find(section)) return;
  while (Data::Section* found = data_->Find(section))
    data_->sections.erase(data_->sections.begin() + (found - data_->sections.data()));
  data_->changes.push_back([=, this] { EraseSection(section); });
}

void TIniFile::DeleteKey(const std::string& section, const std::string& key) {
  const std::string* line = data_->FindLine(section, key);
  if (!line) return;
  auto& lines = data_->Find(section)->lines;
  lines.erase(lines.begin() + (line - lines.data()));
  data_->changes.push_back([=, this] { DeleteKey(section, key); });
}

}  // namespace quillbox
