#include <algorithm>
#include <cstring>

#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/filer.h"
#include "platform/base/lists.h"

// A component in the stream: class name, name, properties up to a Null, children up
// to a Null. Names are short strings (a length byte). The properties of a nested
// object carry its name and a point before theirs: "Font.Color".
namespace quillbox {

struct TWriter::State {
  TStream& stream;
  std::string buffer;
  std::string path;  // "Font." while a nested object is written

  explicit State(TStream& s) : stream(s) {}
  void Put(const void* data, size_t size) {
    buffer.append(static_cast<const char*>(data), size);
    if (buffer.size() >= 1 << 16) Flush();
  }
  void Flush() {
    if (!buffer.empty()) stream.WriteText(buffer);
    buffer.clear();
  }
  void Type(ValueType type) { Put(&type, 1); }
  template <class T>
  void Number(T value) {  // little endian, as the machine
    Put(&value, sizeof value);
  }
  void ShortText(const std::string& text) {
    if (text.size() > 255) throw EWriteError("Name too long: " + text.substr(0, 40));
    Number(static_cast<unsigned char>(text.size()));
    Put(text.data(), text.size());
  }
};

TWriter::TWriter(TStream& stream) : state_(std::make_unique<State>(stream)) {}

TWriter::~TWriter() {
  try {
    state_->Flush();
  } catch (const Exception&) {
    // Who must know calls FlushBuffer.
  }
}

void TWriter::FlushBuffer() { state_->Flush(); }
void TWriter::WriteSignature() { state_->Put("TPF0", 4); }

void TWriter::WriteInteger(std::int64_t value) {
  if (value == static_cast<std::int8_t>(value)) {
    state_->Type(ValueType::Int8);
    state_->Number(static_cast<std::int8_t>(value));
  } else if (value == static_cast<std::int16_t>(value)) {
    state_->Type(ValueType::Int16);
    state_->Number(static_cast<std::int16_t>(value));
  } else if (value == static_cast<std::int32_t>(value)) {
    state_->Type(ValueType::Int32);
    state_->Number(static_cast<std::int32_t>(value));
  } else {
    state_->Type(ValueType::Int64);
    state_->Number(value);
  }
}

void TWriter::WriteFloat(double value) {
  const long double extended = value;
  state_->Type(ValueType::Extended);
  state_->Put(&extended, 10);
}

void TWriter::WriteBoolean(bool value) { state_->Type(value ? ValueType::True : ValueType::False); }

void TWriter::WriteString(const std::string& value) {
  if (ForAnyCodePage && std::any_of(value.begin(), value.end(), [](char c) { return c & 0x80; })) {
    const std::string text = AnsiToUtf8(value);
    state_->Type(ValueType::UTF8String);
    state_->Number(static_cast<std::int32_t>(text.size()));
    state_->Put(text.data(), text.size());
  } else if (value.size() <= 255) {
    state_->Type(ValueType::String);
    state_->ShortText(value);
  } else {
    state_->Type(ValueType::LString);
    state_->Number(static_cast<std::int32_t>(value.size()));
    state_->Put(value.data(), value.size());
  }
}

void TWriter::WriteIdent(const std::string& value) {
  state_->Type(ValueType::Ident);
  state_->ShortText(value);
}

void TWriter::WriteListBegin() { state_->Type(ValueType::List); }
void TWriter::WriteListEnd() { state_->Type(ValueType::Null); }

void TWriter::DefineProperty(const std::string& name, const std::function<void(TReader&)>& read,
                             const std::function<void(TWriter&)>& write, bool has_data) {
  if (!has_data) return;
  state_->ShortText(state_->path + name);
  write(*this);
}

void TWriter::DefineBinaryProperty(const std::string& name, const std::function<void(TStream&)>& read,
                                   const std::function<void(TStream&)>& write, bool has_data) {
  if (!has_data) return;
  TMemoryStream data;
  write(data);
  state_->ShortText(state_->path + name);
  state_->Type(ValueType::Binary);
  state_->Number(static_cast<std::int32_t>(data.GetSize()));
  state_->Put(data.Memory(), static_cast<size_t>(data.GetSize()));
}

void TWriter::WriteProperties(const TPersistent& object) {
  const std::string path = state_->path;
  for (const PropertyInfo* property : object.Class().AllProperties()) {
    if (!property->IsStored(object)) continue;
    const PropertyValue value = property->get(object);
    if (property->kind == PropertyKind::Object) {
      const TPersistent* nested = std::get<TPersistent*>(value);
      if (!nested) continue;
      if (const auto* collection = dynamic_cast<const TCollection*>(nested)) {
        state_->ShortText(path + property->name);
        state_->Type(ValueType::Collection);
        state_->path.clear();
        for (int i = 0; i < collection->Count(); ++i) {
          WriteListBegin();
          WriteProperties(*collection->Items(i));
          WriteListEnd();
        }
        WriteListEnd();
      } else {
        state_->path = path + property->name + ".";
        WriteProperties(*nested);
      }
      state_->path = path;
      continue;
    }
    if (property->kind == PropertyKind::Component) {
      const auto* component = dynamic_cast<const TComponent*>(std::get<TPersistent*>(value));
      if (!component || component->GetName().empty()) continue;  // nothing to find it by
      state_->ShortText(path + property->name);
      WriteIdent(component->GetName());
      continue;
    }
    state_->ShortText(path + property->name);
    switch (property->kind) {
      case PropertyKind::Enumeration: {
        const auto ordinal = static_cast<size_t>(std::get<std::int64_t>(value));
        if (ordinal < property->names.size())
          WriteIdent(property->names[ordinal]);
        else
          WriteInteger(std::get<std::int64_t>(value));
        break;
      }
      case PropertyKind::Set:
        state_->Type(ValueType::Set);
        for (size_t i = 0; i < property->names.size(); ++i)
          if (std::get<std::int64_t>(value) >> i & 1) state_->ShortText(property->names[i]);
        state_->ShortText("");
        break;
      case PropertyKind::Boolean: WriteBoolean(std::get<bool>(value)); break;
      case PropertyKind::Float: WriteFloat(std::get<double>(value)); break;
      case PropertyKind::String: WriteString(std::get<std::string>(value)); break;
      default: WriteInteger(std::get<std::int64_t>(value)); break;
    }
  }
  const_cast<TPersistent&>(object).DefineProperties(*this);
}

void TWriter::WriteComponent(TComponent& component) {
  state_->ShortText(component.ClassName());
  state_->ShortText(component.GetName());
  WriteProperties(component);
  WriteListEnd();
  component.GetChildren([this](TComponent* child) { WriteComponent(*child); });
  WriteListEnd();
}

void TWriter::WriteRootComponent(TComponent& root) {
  WriteSignature();
  WriteComponent(root);
  FlushBuffer();
}

}  // namespace quillbox
