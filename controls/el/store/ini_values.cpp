// Reading and writing the store's values.
#include <algorithm>
#include <utility>

#include "controls/el/store/ini_file.h"
#include "controls/el/store/registry_branch.h"
#include "controls/el/tools/strings.h"
#include "platform/base/numbers.h"

namespace quillbox::el {

using ValueType = ElIniValueType;

TElIniEntry* TElIniFile::CreateValue(const std::string& key, const std::string& name) {
  RefuseInRegistry("CreateValue method is not available when using registry.");
  TElIniEntry* holder = CanBeReadBack(name) ? Walk(key, true) : nullptr;
  if (!holder) return nullptr;
  TElIniEntry& entry = holder->MakeValue(name);
  entry.value = {};
  modified_ = true;
  return &entry;
}

TElIniEntry* TElIniFile::GetValueEntry(const std::string& key, const std::string& name) {
  RefuseInRegistry("GetValueEntry method is not available when using registry.");
  TElIniEntry* holder = Walk(key, false);
  if (!holder) return nullptr;
  if (TElIniEntry* entry = holder->FindValue(name)) return entry;
  return name.empty() && holder != &root_ ? holder : nullptr;
}

bool TElIniFile::SetValueType(const std::string& key, const std::string& name, ElIniValueType kind) {
  RefuseInRegistry("SetValueType method is not available when using registry.");
  TElIniEntry* entry = CreateValue(key, name);
  if (entry) entry->value.kind = kind;
  return entry != nullptr;
}

IniValue TElIniFile::Fetch(const std::string& key, const std::string& name) {
  if (registry_) return registry_->Fetch(RegistryKey(key), name);
  const TElIniEntry* entry = GetValueEntry(key, name);
  return entry ? entry->value : IniValue{};
}

bool TElIniFile::Put(const std::string& key, const std::string& name, IniValue value) {
  if (registry_) return registry_->Put(RegistryKey(key), name, value) && Changed();
  if (simple_ && value.kind != ValueType::Integer && value.kind != ValueType::String) return false;
  TElIniEntry* entry = CreateValue(key, name);
  if (!entry) return false;
  entry->value = std::move(value);
  return Changed();
}

// ---- Reading ----

bool TElIniFile::ReadBool(const std::string& key, const std::string& name, bool& value, bool fallback) {
  const IniValue stored = Fetch(key, name);
  const bool fits = stored.kind == ValueType::Boolean || stored.kind == ValueType::Integer;
  value = fits ? stored.number != 0 : fallback;
  return fits;
}

bool TElIniFile::ReadInteger(const std::string& key, const std::string& name, int& value, int fallback) {
  const IniValue stored = Fetch(key, name);
  value = stored.kind == ValueType::Integer ? static_cast<int>(stored.number) : fallback;
  if (stored.kind == ValueType::String && !registry_) TryTextToInt(stored.bytes, value);
  return stored.kind == ValueType::Integer;
}

bool TElIniFile::ReadString(const std::string& key, const std::string& name, std::string& value,
                            const std::string& fallback) {
  const IniValue stored = Fetch(key, name);
  switch (stored.kind) {
    case ValueType::Boolean: value = stored.number ? "true" : "false"; return true;
    case ValueType::Integer: value = IntToStr(stored.number); return true;
    case ValueType::String: value = stored.bytes; return true;
    case ValueType::Binary: value = BinaryToText(stored.bytes); return true;
    case ValueType::StringList:
      value.clear();
      for (const std::string& line : stored.lines) value.append(line).append("\r\n");
      return true;
    default: value = fallback; return false;
  }
}

bool TElIniFile::ReadMultiString(const std::string& key, const std::string& name, TStrings& lines) {
  const IniValue stored = Fetch(key, name);
  if (stored.kind != ValueType::StringList) return false;
  lines.Clear();
  for (const std::string& line : stored.lines) lines.Add(line);
  return true;
}

bool TElIniFile::ReadBinary(const std::string& key, const std::string& name, void* buffer, int& size) {
  const IniValue stored = Fetch(key, name);
  if (stored.kind != ValueType::Binary) return false;
  const int capacity = std::exchange(size, static_cast<int>(stored.bytes.size()));
  if (capacity < size) return false;
  std::copy(stored.bytes.begin(), stored.bytes.end(), static_cast<char*>(buffer));
  return true;
}

// ---- Writing ----

bool TElIniFile::WriteBool(const std::string& key, const std::string& name, bool value) {
  return Put(key, name, {ValueType::Boolean, value});
}

bool TElIniFile::WriteInteger(const std::string& key, const std::string& name, int value) {
  return Put(key, name, {ValueType::Integer, value});
}

bool TElIniFile::WriteString(const std::string& key, const std::string& name, const std::string& value) {
  return Put(key, name, {.kind = ValueType::String, .bytes = value});
}

bool TElIniFile::WriteMultiString(const std::string& key, const std::string& name, const TStrings& lines) {
  IniValue list{ValueType::StringList};
  for (int i = 0; i < lines.GetCount(); ++i) list.lines.push_back(lines[i]);
  return Put(key, name, std::move(list));
}

bool TElIniFile::WriteBinary(const std::string& key, const std::string& name, const void* buffer, int size) {
  const auto* first = static_cast<const char*>(buffer);
  return size >= 0 && Put(key, name, {.kind = ValueType::Binary, .bytes = std::string(first, first + size)});
}

}  // namespace quillbox::el
