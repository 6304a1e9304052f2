#include "controls/el/store/registry_branch.h"

#include "controls/el/tools/strings.h"
#include "platform/base/numbers.h"

namespace quillbox::el {

using ValueType = ElIniValueType;
using Type = RegistryValue::Type;

IniValue RegistryBranch::Fetch(const std::string& key, const std::string& name) const {
  const std::optional<RegistryValue> stored = Read(key, name);
  if (!stored) return {};
  if (stored->type == Type::Text) return {.kind = ValueType::String, .bytes = stored->data};
  if (stored->type == Type::Bytes) return {.kind = ValueType::Binary, .bytes = stored->data};
  if (stored->type == Type::Number) {
    int number = 0;
    return TryTextToInt(stored->data, number) ? IniValue{ValueType::Integer, number} : IniValue{};
  }
  TStringList lines;
  lines.SetTextStr(stored->data);
  IniValue list{ValueType::StringList};
  for (int i = 0; i < lines.GetCount(); ++i) list.lines.push_back(lines.Text(i));
  return list;
}

bool RegistryBranch::Put(const std::string& key, const std::string& name, const IniValue& value) {
  if (value.kind == ValueType::String) return Write(key, name, {Type::Text, value.bytes});
  if (value.kind == ValueType::Binary) return Write(key, name, {Type::Bytes, value.bytes});
  if (value.kind != ValueType::StringList) return Write(key, name, {Type::Number, IntToStr(value.number)});
  std::string text;
  for (const std::string& line : value.lines) text.append(line).append("\r\n");
  return Write(key, name, {Type::Lines, text});
}

bool RegistryBranch::ClearKey(const std::string& key) { return DeleteKey(key) && CreateKey(key); }

bool RegistryBranch::RenameValue(const std::string& key, const std::string& old_name, const std::string& new_name) {
  const std::optional<RegistryValue> value = Read(key, old_name);
  return value && !Read(key, new_name) && Write(key, new_name, *value) && DeleteValue(key, old_name);
}

}  // namespace quillbox::el
