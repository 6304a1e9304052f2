#include "controls/entry/command_table.h"

#include <algorithm>

#include "controls/entry/string_resources.h"
#include "platform/base/files.h"
#include "platform/base/lists.h"
#include "platform/base/numbers.h"

namespace quillbox {

CommandBinding CommandBinding::FromKeys(std::uint32_t keys, int command) {
  return {static_cast<std::uint8_t>(keys), static_cast<std::uint8_t>(keys >> 8),
          static_cast<std::uint8_t>(keys >> 16), static_cast<std::uint8_t>(keys >> 24),
          static_cast<std::uint16_t>(command)};
}

const ClassInfo& TOvcCommandTable::Info() {
  static const ClassInfo info = ClassTable<TOvcCommandTable>("TOvcCommandTable", TPersistent::Info());
  return info;
}
const ClassInfo& TOvcCommandTable::Class() const { return Info(); }

TOvcCommandTable::TOvcCommandTable(std::string title, bool active)
    : Title(title.empty() ? LibraryString(30277) : std::move(title)), Active(active) {}

int TOvcCommandTable::AppendBinding(const CommandBinding& binding) {
  bindings_.push_back(binding);
  return BindingCount() - 1;
}

void TOvcCommandTable::InsertBinding(int index, const CommandBinding& binding) {
  bindings_.insert(bindings_.begin() + std::clamp(index, 0, BindingCount()), binding);
}

void TOvcCommandTable::ReplaceBinding(int index, const CommandBinding& binding) { bindings_.at(index) = binding; }

void TOvcCommandTable::DeleteBinding(int index) {
  if (index >= 0 && index < BindingCount()) bindings_.erase(bindings_.begin() + index);
}

int TOvcCommandTable::FindKeySequence(const CommandBinding& binding) const {
  const auto at = std::find_if(bindings_.begin(), bindings_.end(),
                               [&](const CommandBinding& b) { return b.Keys() == binding.Keys(); });
  return at == bindings_.end() ? -1 : static_cast<int>(at - bindings_.begin());
}

void TOvcCommandTable::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TOvcCommandTable*>(&source);
  if (!other) return TPersistent::Assign(source);
  Title = other->Title;
  Active = other->Active;
  bindings_ = other->bindings_;
}

// ---- Text files ----

void TOvcCommandTable::SaveBindingsToFile(const std::string& name) const {
  std::string text = Title + "\r\n";
  for (const CommandBinding& b : bindings_) {
    text += Format("%4d%4d%4d%4d%6d\r\n", {b.first_key, b.first_shift, b.second_key, b.second_shift, b.command});
  }
  SaveFile(name, text);
}

void TOvcCommandTable::LoadBindingsFromFile(const std::string& name) {
  TStringList lines;
  lines.SetTextStr(ReadFile(name));
  std::string title = lines.Empty() ? std::string() : lines[0];
  std::vector<CommandBinding> bindings;
  for (int i = 1; i < lines.GetCount(); ++i) {
    const std::string& line = lines.Text(i);
    const int limits[] = {0xFF, 0xFF, 0xFF, 0xFF, 0xFFFF};
    int values[5] = {};
    size_t at = line.find_first_not_of(" \t");
    if (at == std::string::npos) continue;
    for (int k = 0; k < 5; ++k) {
      const size_t end = std::min(line.find_first_of(" \t", at), line.size());
      std::int64_t value = -1;
      if (at >= line.size() || !TryStrToInt(line.substr(at, end - at), value) || value < 0 || value > limits[k]) {
        throw EConvertError(Format("Line %d of \"%s\" is no key binding of five numbers", {i + 1, name}));
      }
      values[k] = static_cast<int>(value);
      at = std::min(line.find_first_not_of(" \t", end), line.size());
    }
    bindings.push_back(CommandBinding::FromKeys(
        values[0] | values[1] << 8 | values[2] << 16 | static_cast<std::uint32_t>(values[3]) << 24, values[4]));
  }
  Title = std::move(title);
  bindings_ = std::move(bindings);
}

// ---- Streams ----

void TOvcCommandTable::DefineProperties(TFiler& filer) {
  TPersistent::DefineProperties(filer);
  filer.DefineProperty(
      "CommandList", [this](TReader& reader) { Read(reader); }, [this](TWriter& writer) { Write(writer); },
      BindingCount() > 0);
}

void TOvcCommandTable::Write(TWriter& writer) const {
  writer.WriteString(Title);
  writer.WriteBoolean(Active);
  writer.WriteListBegin();
  const auto pair = [&](std::uint32_t keys, int command) {
    writer.WriteInteger(static_cast<std::int32_t>(keys));
    writer.WriteInteger(command);
  };
  const std::vector<CommandBinding>* built_in = BuiltInBindings(Title);
  if (built_in) {
    for (const CommandBinding& b : *built_in) {
      if (FindKeySequence(b) < 0) pair(b.Keys(), 0);
    }
  }
  for (const CommandBinding& b : bindings_) {
    const bool known = built_in && std::find(built_in->begin(), built_in->end(), b) != built_in->end();
    if (!known) pair(b.Keys(), b.command);
  }
  writer.WriteListEnd();
}

void TOvcCommandTable::Read(TReader& reader) {
  Title = reader.ReadString();
  Active = reader.ReadBoolean();
  const std::vector<CommandBinding>* built_in = BuiltInBindings(Title);
  bindings_ = built_in ? *built_in : std::vector<CommandBinding>();
  reader.ReadListBegin();
  while (!reader.EndOfList()) {
    const auto keys = static_cast<std::uint32_t>(reader.ReadInteger());
    const CommandBinding binding = CommandBinding::FromKeys(keys, static_cast<int>(reader.ReadInteger()));
    const int known = built_in ? FindKeySequence(binding) : -1;
    if (known < 0)
      AppendBinding(binding);
    else if (binding.command == ccNone)
      DeleteBinding(known);
    else
      ReplaceBinding(known, binding);
  }
  reader.ReadListEnd();
}

}  // namespace quillbox
