// The store's binary file: a record for each key, and behind it one for each of its values.
#include "controls/el/store/ini_file.h"
#include "controls/el/tools/streams.h"

namespace quillbox::el {
namespace {

using ValueType = ElIniValueType;

enum class Record : unsigned char { Value, Key };

void ReadData(ValueType kind, TStream& data, IniValue& value) {
  if (kind != ValueType::StringList || value.kind != kind) value = {kind};
  switch (kind) {
    case ValueType::Boolean: value.number = ReadNumber<std::uint8_t>(data) != 0; break;
    case ValueType::Integer: value.number = ReadNumber<std::int32_t>(data); break;
    case ValueType::Int64: value.number = ReadNumber<std::int64_t>(data); break;
    case ValueType::StringList:
      while (data.GetPosition() < data.GetSize()) value.lines.push_back(ReadCounted(data));
      break;
    default: value.bytes = ReadCounted(data);
  }
}

void WriteData(TStream& data, const IniValue& value) {
  switch (value.kind) {
    case ValueType::Boolean: return WriteNumber<std::uint8_t>(data, value.number != 0);
    case ValueType::Integer: return WriteNumber(data, static_cast<std::int32_t>(value.number));
    case ValueType::Int64: return WriteNumber(data, value.number);
    case ValueType::StringList:
      for (const std::string& line : value.lines) WriteCounted(data, line);
      return;
    default: return WriteCounted(data, value.bytes);
  }
}

}  // namespace

void TElIniFile::ReadRecords(std::string_view contents) {
  TMemoryStream stream(contents);
  TElIniEntry* key = &root_;
  while (stream.GetPosition() < stream.GetSize()) {
    const auto record = ReadNumber<Record>(stream);
    if (record > Record::Key) throw EReadError("The settings file is damaged: " + path_);
    const std::string name = ReadCounted(stream);
    if (record == Record::Key) {
      key = Walk(name.starts_with(delimiter_) ? name : delimiter_ + name, true);
      continue;
    }
    const auto kind = ReadNumber<ValueType>(stream);
    TMemoryStream data(ReadCounted(stream));
    if (key && kind != ValueType::None && kind <= ValueType::Int64)
      ReadData(kind, data, key->MakeValue(name).value);
  }
}

void TElIniFile::WriteRecords(TStream& stream, const TElIniEntry& key) const {
  WriteNumber(stream, Record::Key);
  WriteCounted(stream, key.Path(delimiter_));
  for (const auto& child : key.Children()) {
    if (child->IsKey() || child->value.kind == ValueType::None) continue;
    TMemoryStream data;
    WriteData(data, child->value);
    WriteNumber(stream, Record::Value);
    WriteCounted(stream, child->Name());
    WriteNumber(stream, child->value.kind);
    WriteCounted(stream, data.Text());
  }
  for (const auto& child : key.Children())
    if (child->IsKey()) WriteRecords(stream, *child);
}

}  // namespace quillbox::el
