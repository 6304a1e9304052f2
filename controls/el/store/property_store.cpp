#include "controls/el/store/property_store.h"

#include <cmath>
#include <limits>

#include "controls/el/tools/streams.h"
#include "controls/el/tools/strings.h"
#include "platform/base/numbers.h"
#include "platform/base/properties.h"

namespace quillbox::el {
namespace {

constexpr int kExtendedSize = 10;  // the bytes of a long double that count

TPersistent* ObjectOf(const PropertyInfo* property, const TPersistent& owner) {
  if (!property || property->kind != PropertyKind::Object) return nullptr;
  return std::get<TPersistent*>(property->get(owner));
}

// One walk over objects serves both directions.
class Transfer {
 public:
  Transfer(TElIniFile& store, bool saving) : store_(store), saving_(saving) {}

  void Everything(TPersistent& object) {
    for (const PropertyInfo* property : object.Class().AllProperties()) {
      TPersistent* nested = ObjectOf(property, object);
      if (auto* collection = dynamic_cast<TCollection*>(nested))
        Collection(*collection, property->name);
      else if (nested && !dynamic_cast<TStrings*>(nested))
        EverythingIn(property->name, *nested);
      else if (property->kind != PropertyKind::Float)
        Single(object, *property);
    }
  }

  void Collection(TCollection& collection, const std::string& name) {
    const OpenedKey key(store_, name, saving_);
    for (int i = 0; key && i < collection.Count(); ++i) EverythingIn("Item" + IntToStr(i), *collection.Items(i));
  }

  void Chosen(const TElMTreeItem& item, TComponent& form, TPersistent* object) {
    for (const auto& child : item.children) {
      const auto* node = std::any_cast<TElPropData>(&child->data);
      if (!node) continue;
      if (node->kind == TElPropData::Kind::Property) {
        if (const PropertyInfo* property = object ? object->Class().Find(node->name) : nullptr)
          Single(*object, *property);
        continue;
      }
      TPersistent* inner = Named(*node, form, object);
      if (!inner) continue;
      if (node->store_all)
        Everything(*inner);
      else if (const OpenedKey key(store_, node->name, true); key)
        Chosen(*child, form, inner);
    }
  }

 private:
  static TPersistent* Named(const TElPropData& node, TComponent& form, TPersistent* object) {
    if (node.kind == TElPropData::Kind::Object)
      return object ? ObjectOf(object->Class().Find(node.name), *object) : form.FindComponent(node.name);
    const size_t open = node.name.find('<'), close = node.name.find('>');
    if (!object || open >= close || close == std::string::npos) return nullptr;
    auto* items = dynamic_cast<TCollection*>(ObjectOf(object->Class().Find(node.name.substr(0, open)), *object));
    const int index = TextToIntDef(node.name.substr(open + 1, close - open - 1), -1);
    return items && index >= 0 && index < items->Count() ? items->Items(index) : nullptr;
  }

  void EverythingIn(const std::string& name, TPersistent& object) {
    if (const OpenedKey key(store_, name, saving_); key) Everything(object);
  }

  void Single(TPersistent& object, const PropertyInfo& property) {
    const PropertyValue now = property.get(object);
    if (auto* lines = dynamic_cast<TStrings*>(ObjectOf(&property, object))) {
      if (saving_)
        store_.WriteMultiString("", property.name, *lines);
      else
        store_.ReadMultiString("", property.name, *lines);
    } else if (saving_) {
      Write(property.name, now);
    } else if (const PropertyValue stored = Read(property.name, now); property.set && Allowed(property, stored)) {
      if (stored != now) property.set(object, stored);
    }
  }

  static bool Allowed(const PropertyInfo& property, const PropertyValue& value) {
    const auto* ordinal = std::get_if<std::int64_t>(&value);
    if (!ordinal || property.names.empty()) return true;
    const std::int64_t count = std::ssize(property.names);
    return *ordinal >= 0 && *ordinal < (property.kind == PropertyKind::Set ? std::int64_t{1} << count : count);
  }

  void Write(const std::string& name, const PropertyValue& value) {
    if (const auto* text = std::get_if<std::string>(&value)) store_.WriteString("", name, *text);
    if (const auto* flag = std::get_if<bool>(&value)) store_.WriteInteger("", name, *flag);
    if (const auto* ordinal = std::get_if<std::int64_t>(&value))
      store_.WriteInteger("", name, static_cast<int>(*ordinal));
    if (const auto* real = std::get_if<double>(&value)) {
      const long double extended = *real;
      store_.WriteBinary("", name, &extended, kExtendedSize);
    }
  }

  PropertyValue Read(const std::string& name, const PropertyValue& now) {
    int number = 0;
    if (const auto* text = std::get_if<std::string>(&now)) {
      std::string stored;
      store_.ReadString("", name, stored, *text);
      return stored;
    }
    if (const auto* flag = std::get_if<bool>(&now)) {
      store_.ReadInteger("", name, number, *flag);
      return number != 0;
    }
    if (const auto* ordinal = std::get_if<std::int64_t>(&now)) {
      store_.ReadInteger("", name, number, static_cast<int>(*ordinal));
      return number == static_cast<int>(*ordinal) ? now : PropertyValue(std::int64_t{number});
    }
    long double extended = 0;
    int size = kExtendedSize;
    const bool read = std::holds_alternative<double>(now) && store_.ReadBinary("", name, &extended, size);
    if (!read || size != kExtendedSize || !(std::abs(extended) <= std::numeric_limits<double>::max())) return now;
    return static_cast<double>(extended);
  }

  TElIniFile& store_;
  const bool saving_;
};

}  // namespace

void SaveObjectProperties(TPersistent& object, TElIniFile& store) { Transfer(store, true).Everything(object); }
void LoadObjectProperties(TPersistent& object, TElIniFile& store) { Transfer(store, false).Everything(object); }

void SaveCollection(TCollection& collection, const std::string& name, TElIniFile& store) {
  Transfer(store, true).Collection(collection, name);
}

void LoadCollection(TCollection& collection, const std::string& name, TElIniFile& store) {
  Transfer(store, false).Collection(collection, name);
}

void TElStoredProps::SaveProperties(TComponent& form, TElIniFile& store) const {
  Transfer(store, true).Chosen(Root(), form, nullptr);
}

void TElStoredProps::RestoreProperties(TComponent& form, TElIniFile& store) const {
  Transfer(store, false).Chosen(Root(), form, nullptr);
}

void TElStoredProps::DoSaveData(TElMTreeItem& item, TStream& stream) {
  const TElPropData node = item.data.has_value() ? std::any_cast<TElPropData>(item.data) : TElPropData();
  WriteNumber(stream, node.kind);
  WriteNumber<std::uint8_t>(stream, node.store_all);
  WriteCounted(stream, node.name);
}

void TElStoredProps::DoLoadData(TElMTreeItem& item, TStream& stream) {
  TElPropData node;
  node.kind = ReadNumber<TElPropData::Kind>(stream);
  node.store_all = ReadNumber<std::uint8_t>(stream) != 0;
  node.name = ReadCounted(stream);
  item.data = std::move(node);
}

}  // namespace quillbox::el
