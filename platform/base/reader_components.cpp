// From the values of a component stream to properties and components.
#include "platform/base/collation.h"
#include "platform/base/lists.h"
#include "platform/base/reader_state.h"

namespace quillbox {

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
  if (state_->Type() != ValueType::Binary) PropertyValueError();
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
        if (value < 0 || value >= static_cast<std::int64_t>(property.names.size())) PropertyValueError();
        return value;
      }
      if (next == ValueType::Ident) {
        const std::int64_t value = number_of(ReadIdent());
        if (value < 0) PropertyValueError();
        return value;
      }
      break;
    case PropertyKind::Set:
      if (number) {  // the bits
        const std::int64_t bits = ReadInteger();
        if (bits < 0 || bits >> property.names.size() != 0) PropertyValueError();
        return bits;
      }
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
  PropertyValueError();
}

void TReader::ReadCollection(TCollection& collection) {
  state_->Type();
  collection.Clear();
  while (!EndOfList()) {
    if (NextValue() != ValueType::List) ReadInteger();
    ReadListBegin();
    ReadProperties(*collection.Add());
    ReadListEnd();
  }
  ReadListEnd();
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
  const State::Deeper deeper(*state_);
  while (!EndOfList()) ReadProperty(object);
}

void TReader::ReadPrefix() {
  const unsigned char next = state_->Peek();
  if ((next & 0xF0) != 0xF0) return;
  state_->Number<unsigned char>();
  if (next & 2) ReadInteger();
}

void TReader::SkipComponent() {
  const State::Deeper deeper(*state_);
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
  const State::Deeper deeper(*state_);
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
    child->SetName(name);
    child->SetParentComponent(&component);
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
