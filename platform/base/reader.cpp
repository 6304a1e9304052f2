#include <algorithm>
#include <cmath>
#include <cstring>

#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/errors.h"
#include "platform/base/filer.h"
#include "platform/base/lists.h"

namespace quillbox {
namespace {

constexpr int kMaxDepth = 100;

[[noreturn]] void FormatError() { throw EReadError("Invalid stream format"); }
[[noreturn]] void ValueError() { throw EReadError("Invalid property value"); }

}  // namespace

struct TReader::State {
  struct Reference {
    TPersistent* object;
    const PropertyInfo* property;
    std::string name;
  };

  TStream& stream;
  char buffer[4096];
  size_t position = 0, filled = 0;
  int depth = 0;
  std::string wanted;  // the defined part that is looked for, and whether it was found
  bool handled = false;
  std::vector<Reference> references;
  std::vector<TComponent*> loaded;
  TComponent* root = nullptr;

  explicit State(TStream& s) : stream(s) {}

  std::int64_t Left() const {
    return static_cast<std::int64_t>(filled - position) + stream.GetSize() - stream.GetPosition();
  }
  void Get(void* data, size_t size) {
    auto* out = static_cast<char*>(data);
    while (size > 0) {
      if (position == filled) {
        filled = static_cast<size_t>(stream.Read(buffer, sizeof buffer));
        position = 0;
        if (filled == 0) throw EReadError("Stream read error");
      }
      const size_t part = std::min(size, filled - position);
      std::memcpy(out, buffer + position, part);
      position += part;
      out += part;
      size -= part;
    }
  }
  unsigned char Peek() {
    unsigned char byte;
    Get(&byte, 1);
    --position;
    return byte;
  }
  template <class T>
  T Number() {
    T value;
    Get(&value, sizeof value);
    return value;
  }
  ValueType Type() { return Number<ValueType>(); }
  std::string Bytes(std::int64_t size) {
    if (size < 0 || size > Left()) FormatError();
    std::string text(static_cast<size_t>(size), '\0');
    Get(text.data(), text.size());
    return text;
  }
  std::string ShortText() { return Bytes(Number<unsigned char>()); }
  // Puts the stream itself where the reading stands.
  void Synchronize() {
    if (position < filled) stream.Seek(-static_cast<std::int64_t>(filled - position), SeekFrom::Current);
    position = filled = 0;
  }
};

namespace {
struct Deeper {
  int& depth;
  explicit Deeper(int& d) : depth(d) {
    if (depth >= kMaxDepth) FormatError();
    ++depth;
  }
  ~Deeper() { --depth; }
};
}  // namespace

TReader::TReader(TStream& stream) : state_(std::make_unique<State>(stream)) {}
TReader::~TReader() { state_->Synchronize(); }

void TReader::ReadSignature() {
  char signature[4];
  state_->Get(signature, 4);
  if (std::memcmp(signature, "TPF0", 4) != 0) FormatError();
}

ValueType TReader::NextValue() { return static_cast<ValueType>(state_->Peek()); }
bool TReader::EndOfList() { return NextValue() == ValueType::Null; }

void TReader::ReadListBegin() {
  if (state_->Type() != ValueType::List) ValueError();
}

void TReader::ReadListEnd() {
  if (state_->Type() != ValueType::Null) ValueError();
}

std::int64_t TReader::ReadInteger() {
  switch (state_->Type()) {
    case ValueType::Int8: return state_->Number<std::int8_t>();
    case ValueType::Int16: return state_->Number<std::int16_t>();
    case ValueType::Int32: return state_->Number<std::int32_t>();
    case ValueType::Int64: return state_->Number<std::int64_t>();
    default: ValueError();
  }
}

double TReader::ReadFloat() {
  switch (NextValue()) {
    case ValueType::Extended: {
      state_->Type();
      long double value = 0;
      state_->Get(&value, 10);
      return static_cast<double>(value);
    }
    case ValueType::Double:
    case ValueType::Date: state_->Type(); return state_->Number<double>();
    case ValueType::Single: state_->Type(); return state_->Number<float>();
    case ValueType::Currency: state_->Type(); return static_cast<double>(state_->Number<std::int64_t>()) / 10000;
    default: return static_cast<double>(ReadInteger());
  }
}

bool TReader::ReadBoolean() {
  const ValueType type = state_->Type();
  if (type != ValueType::True && type != ValueType::False) ValueError();
  return type == ValueType::True;
}

std::string TReader::ReadString() {
  switch (state_->Type()) {
    case ValueType::String: return state_->ShortText();
    case ValueType::LString: return state_->Bytes(state_->Number<std::int32_t>());
    case ValueType::UTF8String: return Utf8ToAnsi(state_->Bytes(state_->Number<std::int32_t>()));
    case ValueType::WString: {
      const std::string bytes = state_->Bytes(std::int64_t{2} * state_->Number<std::int32_t>());
      std::u16string text(bytes.size() / 2, u'\0');
      std::memcpy(text.data(), bytes.data(), bytes.size());
      return Utf16ToAnsi(text);
    }
    default: ValueError();
  }
}

std::string TReader::ReadIdent() {
  switch (state_->Type()) {
    case ValueType::Ident: return state_->ShortText();
    case ValueType::False: return "False";
    case ValueType::True: return "True";
    case ValueType::Nil: return "nil";
    case ValueType::Null: return "Null";
    default: ValueError();
  }
}

void TReader::SkipValue() {
  const Deeper deeper(state_->depth);
  const auto skip = [this](std::int64_t size) { state_->Bytes(size); };
  switch (state_->Type()) {
    case ValueType::Null:
    case ValueType::False:
    case ValueType::True:
    case ValueType::Nil: break;
    case ValueType::List:
      while (!EndOfList()) SkipValue();
      ReadListEnd();
      break;
    case ValueType::Int8: skip(1); break;
    case ValueType::Int16: skip(2); break;
    case ValueType::Int32:
    case ValueType::Single: skip(4); break;
    case ValueType::Currency:
    case ValueType::Date:
    case ValueType::Double:
    case ValueType::Int64: skip(8); break;
    case ValueType::Extended: skip(10); break;
    case ValueType::String:
    case ValueType::Ident: state_->ShortText(); break;
    case ValueType::LString:
    case ValueType::UTF8String:
    case ValueType::Binary: skip(state_->Number<std::int32_t>()); break;
    case ValueType::WString: skip(std::int64_t{2} * state_->Number<std::int32_t>()); break;
    case ValueType::Set:
      while (!state_->ShortText().empty()) {
      }
      break;
    case ValueType::Collection:
      while (!EndOfList()) {
        if (NextValue() != ValueType::List) ReadInteger();  // an item's own number may stand first
        ReadListBegin();
        SkipProperties();
      }
      ReadListEnd();
      break;
    default: FormatError();
  }
}

void TReader::SkipProperties() {
  while (!EndOfList()) {
    state_->ShortText();
    SkipValue();
  }
  ReadListEnd();
}

void TReader::DefineProperty(const std::string& name, const std::function<void(TReader&)>& read,
                             const std::function<void(TWriter&)>& write, bool has_data) {
  if (state_->handled || !SameText(name, state_->wanted)) return;
  state_->handled = true;
  read(*this);
}

void TReader::DefineBinaryProperty(const std::string& name, const std::function<void(TStream&)>& read,
                                   const std::function<void(TStream&)>& write, bool has_data) {
  if (state_->handled || !SameText(name, state_->wanted)) return;
  state_->handled = true;
  if (state_->Type() != ValueType::Binary) ValueError();
  TMemoryStream data(state_->Bytes(state_->Number<std::int32_t>()));
  read(data);
}

// The value of a plain property; what its kind cannot take raises after the value was read.
PropertyValue TReader::ReadValue(const PropertyInfo& property) {
  const ValueType next = NextValue();
  const auto number_of = [&](const std::string& name) -> std::int64_t {
    for (size_t i = 0; i < property.names.size(); ++i)
      if (SameText(property.names[i], name)) return static_cast<std::int64_t>(i);
    return -1;
  };
  const bool number =
      next == ValueType::Int8 || next == ValueType::Int16 || next == ValueType::Int32 || next == ValueType::Int64;
  const bool real = next == ValueType::Extended || next == ValueType::Double || next == ValueType::Single ||
                    next == ValueType::Currency || next == ValueType::Date;
  switch (property.kind) {
    case PropertyKind::Integer:
      if (number) return ReadInteger();
      break;
    case PropertyKind::Float:
      if (number || real) return ReadFloat();
      break;
    case PropertyKind::Boolean:
      if (next == ValueType::True || next == ValueType::False) return ReadBoolean();
      break;
    case PropertyKind::String:
      if (next == ValueType::String || next == ValueType::LString || next == ValueType::WString ||
          next == ValueType::UTF8String)
        return ReadString();
      break;
    case PropertyKind::Enumeration:
      if (number) {
        const std::int64_t value = ReadInteger();
        if (value < 0 || value >= static_cast<std::int64_t>(property.names.size())) ValueError();
        return value;
      }
      if (next == ValueType::Ident) {
        const std::int64_t value = number_of(ReadIdent());
        if (value < 0) ValueError();
        return value;
      }
      break;
    case PropertyKind::Set:
      if (next == ValueType::Set) {
        state_->Type();
        std::int64_t bits = 0;
        for (std::string name = state_->ShortText(); !name.empty(); name = state_->ShortText()) {
          const std::int64_t value = number_of(name);
          if (value >= 0) bits |= std::int64_t{1} << value;
        }
        return bits;
      }
      break;
    default: break;
  }
  SkipValue();
  ValueError();
}

void TReader::ReadCollection(TCollection& collection) {
  state_->Type();
  collection.BeginUpdate();
  try {
    collection.Clear();
    while (!EndOfList()) {
      if (NextValue() != ValueType::List) ReadInteger();
      ReadListBegin();
      ReadProperties(*collection.Add());
      ReadListEnd();
    }
    ReadListEnd();
  } catch (...) {
    collection.EndUpdate();
    throw;
  }
  collection.EndUpdate();
}

void TReader::ReadProperty(TPersistent& object) {
  const std::string path = state_->ShortText();
  std::string name = path;
  TPersistent* target = &object;
  const PropertyInfo* property = nullptr;
  for (;;) {
    const size_t point = name.find('.');
    property = target->Class().Find(name.substr(0, point));
    if (point == std::string::npos) break;
    if (!property || property->kind != PropertyKind::Object) {
      target = nullptr;
      break;
    }
    target = std::get<TPersistent*>(property->get(*target));
    name.erase(0, point + 1);
    if (!target) break;
  }
  const auto complain = [&](const std::string& message) {
    if (!OnError || !OnError(*this, message)) throw EReadError(message);
  };
  if (!target) {
    complain("Property " + path + " does not exist");
    return SkipValue();
  }
  if (!property) {
    state_->wanted = name;
    state_->handled = false;
    target->DefineProperties(*this);
    const bool handled = state_->handled;
    if (handled) return;
    complain("Property " + path + " does not exist");
    return SkipValue();
  }
  if (property->kind == PropertyKind::Object) {
    auto* collection = dynamic_cast<TCollection*>(std::get<TPersistent*>(property->get(*target)));
    if (collection && NextValue() == ValueType::Collection) return ReadCollection(*collection);
    complain("Invalid property value: " + path);
    return SkipValue();
  }
  if (property->kind == PropertyKind::Component) {
    if (NextValue() == ValueType::Ident) {
      state_->references.push_back({target, property, ReadIdent()});
    } else {
      SkipValue();
      if (property->set) property->set(*target, static_cast<TPersistent*>(nullptr));
    }
    return;
  }
  const std::int64_t before = state_->Left();
  try {
    const PropertyValue value = ReadValue(*property);
    if (property->set) property->set(*target, value);
  } catch (const EAbort&) {
    throw;
  } catch (const Exception& e) {
    // The value lies behind us, so that reading can go on; at the stream's end it cannot.
    if (state_->Left() == before || state_->Left() == 0) throw;
    complain(e.Message() + ": " + path);
  }
}

void TReader::ReadProperties(TPersistent& object) {
  const Deeper deeper(state_->depth);
  while (!EndOfList()) ReadProperty(object);
}

void TReader::ReadPrefix() {
  const unsigned char next = state_->Peek();
  if ((next & 0xF0) != 0xF0) return;
  state_->Number<unsigned char>();
  if (next & 2) ReadInteger();
}

void TReader::SkipComponent() {
  const Deeper deeper(state_->depth);
  SkipProperties();
  while (!EndOfList()) {
    ReadPrefix();
    state_->ShortText();
    state_->ShortText();
    SkipComponent();
  }
  ReadListEnd();
}

void TReader::ReadBody(TComponent& component) {
  const Deeper deeper(state_->depth);
  component.loading_ = true;
  state_->loaded.push_back(&component);
  ReadProperties(component);
  ReadListEnd();
  while (!EndOfList()) {
    ReadPrefix();
    const std::string class_name = state_->ShortText();
    const std::string name = state_->ShortText();
    TComponent* child = nullptr;
    try {
      child = static_cast<TComponent*>(CreateByName(class_name, TComponent::Info(), component.ChildOwner()));
    } catch (const EClassNotFound& e) {
      if (!OnError || !OnError(*this, e.Message())) throw;
      SkipComponent();
      continue;
    }
    child->SetParentComponent(&component);
    child->SetName(name);
    ReadBody(*child);
  }
  ReadListEnd();
}

TComponent* TReader::ReadRootComponent(TComponent* root, const ClassInfo& base, TComponent* owner) {
  ReadSignature();
  ReadPrefix();
  const std::string class_name = state_->ShortText();
  const std::string name = state_->ShortText();
  state_->references.clear();
  state_->loaded.clear();
  TComponent* made = nullptr;
  if (!root) {
    if (!base.InheritsFrom(TComponent::Info())) throw EClassNotFound("Class " + class_name + " not found");
    root = made = static_cast<TComponent*>(CreateByName(class_name, base, owner));
  }
  try {
    // A copy read beside its original keeps a name of its own.
    if (!name.empty() && !(root->Owner() && root->Owner()->FindComponent(name))) root->SetName(name);
    ReadBody(*root);
    for (const State::Reference& reference : state_->references) {
      TComponent* target = SameText(root->GetName(), reference.name) ? root : root->FindComponent(reference.name);
      if (reference.property->set) reference.property->set(*reference.object, static_cast<TPersistent*>(target));
    }
    for (TComponent* component : state_->loaded) component->Loaded();
  } catch (...) {
    if (made) {
      made->Free();
    } else {
      for (TComponent* component : state_->loaded) component->loading_ = false;
    }
    throw;
  }
  state_->Synchronize();
  return root;
}

}  // namespace quillbox
