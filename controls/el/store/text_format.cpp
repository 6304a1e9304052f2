// The store's text file: "[A\B]" for a key, "Name=text" for a value, whose kind shows in its text.
#include <algorithm>

#include "controls/el/store/ini_file.h"
#include "controls/el/tools/streams.h"
#include "controls/el/tools/strings.h"
#include "platform/base/collation.h"
#include "platform/base/numbers.h"

namespace quillbox::el {
namespace {

using ValueType = ElIniValueType;

constexpr char kBareMark = '#';  // begins the name of a line that has none

IniValue ValueOfText(const std::string& text) {
  if (SameText(text, "true")) return {ValueType::Boolean, 1};
  if (SameText(text, "false")) return {ValueType::Boolean, 0};
  if (text == "0.0") return {ValueType::Int64, 0};
  if (int number = 0; TryTextToInt(text, number) && IntToStr(number) == text) return {ValueType::Integer, number};
  if (!text.starts_with(kBinaryMark)) return {.kind = ValueType::String, .bytes = text};
  IniValue binary{ValueType::Binary};
  TextToBinary(text, binary.bytes);
  return binary;
}

std::string TextOfValue(const IniValue& value, bool simple) {
  switch (value.kind) {
    case ValueType::Boolean: return simple ? IntToStr(value.number) : value.number ? "true" : "false";
    case ValueType::Integer: return IntToStr(value.number);
    case ValueType::Binary: return BinaryToText(value.bytes);
    case ValueType::Int64: return Int64ToText(value.number);
    default: return value.bytes;
  }
}

// The format has no escapes; a line break would let a text add keys of its own.
std::string InOneLine(std::string text) {
  ReplaceAll(text, "\r\n", " ");
  std::replace_if(
      text.begin(), text.end(),
      [](const char& c) {
        return HasLineBreak({&c, 1});
      },
      ' ');
  return text;
}

}  // namespace

TElIniFile::ParsedLine TElIniFile::ParseLine(std::string_view line) const {
  ParsedLine parsed;
  bool quoted = false;
  for (size_t i = 0; i < line.size(); ++i) {
    if (line[i] == '"') quoted = !quoted;
    const bool plain = !quoted && line[i] != '"';
    if (plain && !Comment.empty() && line.substr(i).starts_with(Comment)) break;
    if (plain && line[i] == DivChar && !parsed.has_divider)
      parsed.has_divider = true;
    else
      (parsed.has_divider ? parsed.value : parsed.name) += line[i];
  }
  return parsed;
}

bool TElIniFile::CanBeReadBack(const std::string& name) const {
  if (BinaryMode) return true;
  if (HasLineBreak(name) || name.starts_with(kBareMark) || name.starts_with('[') || name.ends_with(']'))
    return false;
  const ParsedLine parsed = ParseLine(name + DivChar);
  return parsed.has_divider && parsed.name == name;
}

// ---- Reading ----

void TElIniFile::ReadText(std::string_view contents) {
  if (contents.find('\0') != std::string_view::npos) throw EReadError("The settings file is damaged: " + path_);
  TStringList lines;
  lines.SetTextStr(contents);
  TElIniEntry* key = &root_;
  for (int i = 0; i < lines.GetCount(); ++i) {
    const std::string& line = lines.Text(i);
    if (line.empty() || (!Comment.empty() && line.starts_with(Comment))) continue;
    if (line.starts_with('['))
      key = Walk(delimiter_ + line.substr(1, line.size() - (line.ends_with(']') ? 2 : 1)), true);
    else if (key)
      ReadValueLine(*key, line, i + 1);
  }
}

void TElIniFile::ReadValueLine(TElIniEntry& key, std::string_view line, int line_number) {
  ParsedLine parsed = ParseLine(line);
  std::string& name = parsed.name;
  if (!parsed.has_divider) {
    key.MakeValue(kBareMark + IntToStr(line_number)).value = ValueOfText(name);
    return;
  }
  bool list_item = false;
  if (name.ends_with(']')) {
    const size_t open = name.find('['), close = name.find(']');
    if (open > close) return;
    int index = 0;
    list_item = TryTextToInt(name.substr(open + 1, close - open - 1), index);
    name.erase(open);
  }
  if (name.empty() || !(name.starts_with(kBareMark) || CanBeReadBack(name))) return;  // it would hinder saving
  IniValue& value = key.MakeValue(name).value;
  if (!list_item) {
    value = ValueOfText(parsed.value);
    return;
  }
  if (value.kind != ValueType::StringList) value = {ValueType::StringList};
  value.lines.push_back(parsed.value);
}

// ---- Writing ----

void TElIniFile::WriteText(TStream& stream, const TElIniEntry& key) const {
  if (&key != &root_) WriteLine(stream, "\r\n[" + key.Path(delimiter_) + ']');
  for (const auto& child : key.Children())
    if (!child->IsKey() && child->value.kind != ValueType::None) WriteValueLines(stream, *child);
  for (const auto& child : key.Children())
    if (child->IsKey()) WriteText(stream, *child);
}

void TElIniFile::WriteValueLines(TStream& stream, const TElIniEntry& entry) const {
  const std::string& name = entry.Name();
  const bool bare = name.empty() || name.starts_with(kBareMark);
  if (!bare && !CanBeReadBack(name)) throw EElIniError("A text file cannot hold a value named " + name);
  const auto write = [&](const std::string& label, const std::string& text) {
    const std::string line = InOneLine(bare ? text : label + DivChar + text);
    WriteLine(stream, line.starts_with('[') ? ' ' + line : line);  // it must not pass for a key
  };
  if (entry.value.kind != ValueType::StringList) return write(name, TextOfValue(entry.value, simple_));
  int index = 0;
  for (const std::string& line : entry.value.lines) write(Format("%s[%d]", {name, index++}), line);
}

}  // namespace quillbox::el
