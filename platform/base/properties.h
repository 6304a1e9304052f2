#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <type_traits>
#include <variant>
#include <vector>

#include "platform/base/errors.h"
#include "platform/base/object.h"

namespace quillbox {

// One table for each class with published properties. It serves the component
// stream, reading and writing a property by its name, cloning, Assign and tests.
//
//   const ClassInfo& TPen::Info() {
//     static const ClassInfo info =
//         ClassTable<TPen>("TPen", TPersistent::Info())
//             .Property("Color", &TPen::Color, &TPen::SetColor, clBlack)
//             .Enumeration("Style", {"psSolid", "psDash"}, &TPen::Style, &TPen::SetStyle, 0);
//     return info;
//   }
//   const ClassInfo& TPen::Class() const { return Info(); }
enum class PropertyKind { Integer, Float, Boolean, String, Enumeration, Set, Object, Component };

// Integer, Enumeration (its number) and Set (its bits) are int64; Object is a
// nested persistent that the owner keeps; Component a reference to another one.
using PropertyValue = std::variant<std::monostate, std::int64_t, double, bool, std::string, TPersistent*>;

struct PropertyInfo {
  std::string name;
  PropertyKind kind = PropertyKind::Integer;
  std::vector<std::string> names;  // of an enumeration's values or a set's members
  std::function<PropertyValue(const TPersistent&)> get;
  std::function<void(TPersistent&, const PropertyValue&)> set;  // empty: read only
  PropertyValue default_value;                                  // monostate: always stored
  std::function<bool(const TPersistent&)> stored;               // empty: by the default value
  bool in_streams = true;                                       // false: never stored, whatever its value

  bool IsStored(const TPersistent& object) const;
};

class ClassInfo {
 public:
  ClassInfo(std::string name, const ClassInfo* parent) : name_(std::move(name)), parent_(parent) {}

  const std::string& Name() const { return name_; }
  const ClassInfo* Parent() const { return parent_; }
  bool InheritsFrom(const ClassInfo& ancestor) const;
  const std::vector<PropertyInfo>& OwnProperties() const { return properties_; }
  std::vector<const PropertyInfo*> AllProperties() const;   // ancestors first
  const PropertyInfo* Find(const std::string& name) const;  // ignores case

 protected:
  std::string name_;
  const ClassInfo* parent_;
  std::vector<PropertyInfo> properties_;
};

// What a data member publishes: itself, or the Value of a wrapper that tells its owner of every change.
template <class V>
struct PublishedAs {
  using Type = V;
};
template <class V>
requires requires { typename V::Value; }
struct PublishedAs<V> {
  using Type = typename V::Value;
};

template <class T>
class ClassTable : public ClassInfo {
 public:
  ClassTable(std::string name, const ClassInfo& parent) : ClassInfo(std::move(name), &parent) {}

  // Integer types and colours, bool, floating types and std::string by their getter.
  // Getter and setter may belong to an ancestor (G, S).
  template <class R, class G, class S, class A>
  ClassTable& Property(std::string name, R (G::*getter)() const, void (S::*setter)(A), PropertyValue def = {}) {
    using V = std::decay_t<R>;
    PropertyInfo p;
    p.name = std::move(name);
    p.default_value = std::move(def);
    p.kind = KindOf<V>();
    p.get = [getter](const TPersistent& o) { return ToValue<V>((static_cast<const T&>(o).*getter)()); };
    p.set = [setter](TPersistent& o, const PropertyValue& value) {
      (static_cast<T&>(o).*setter)(Convert<V>(value));
    };
    return Add(std::move(p));
  }
  template <class R, class G, class S, class A>
  ClassTable& Enumeration(std::string name, std::vector<std::string> names, R (G::*getter)() const,
                          void (S::*setter)(A), std::optional<std::int64_t> def = {}) {
    Property(std::move(name), getter, setter, OrAlwaysStored(def));
    return Named(PropertyKind::Enumeration, std::move(names));
  }
  template <class R, class G, class S, class A>
  ClassTable& Set(std::string name, std::vector<std::string> names, R (G::*getter)() const, void (S::*setter)(A),
                  std::optional<std::int64_t> def = {}) {
    Property(std::move(name), getter, setter, OrAlwaysStored(def));
    return Named(PropertyKind::Set, std::move(names));
  }

  // Data members, of the class itself or of an ancestor (A).
  template <class V, class A>
  ClassTable& Field(std::string name, V A::*field, PropertyValue def = {}) {
    using Value = typename PublishedAs<V>::Type;
    PropertyInfo p;
    p.name = std::move(name);
    p.default_value = std::move(def);
    p.kind = KindOf<Value>();
    p.get = [field](const TPersistent& o) { return ToValue<Value>(static_cast<const T&>(o).*field); };
    p.set = [field](TPersistent& o, const PropertyValue& value) {
      static_cast<T&>(o).*field = Convert<Value>(value);
    };
    return Add(std::move(p));
  }
  // A number that no name stands for raises EConvertError.
  template <class V, class A>
  ClassTable& Enumeration(std::string name, std::vector<std::string> names, V A::*field,
                          std::optional<std::int64_t> def = {}) {
    Field(std::move(name), field, OrAlwaysStored(def));
    return Named(PropertyKind::Enumeration, std::move(names)).Below(Count());
  }
  template <class V, class A>
  ClassTable& Set(std::string name, std::vector<std::string> names, V A::*field,
                  std::optional<std::int64_t> def = {}) {
    Field(std::move(name), field, OrAlwaysStored(def));
    return Named(PropertyKind::Set, std::move(names)).Below(std::int64_t{1} << Count());
  }
  // An enumeration that travels by its number; one beyond `last` raises EConvertError.
  template <class V>
  ClassTable& EnumField(std::string name, V T::*field, V last) {
    return Field(std::move(name), field).Below(static_cast<std::int64_t>(last) + 1);
  }
  // A nested object that lives as long as its owner; reading fills it in place.
  template <class O, class G>
  ClassTable& Object(std::string name, O& (G::*getter)()) {
    PropertyInfo p;
    p.name = std::move(name);
    p.kind = PropertyKind::Object;
    p.get = [getter](const TPersistent& o) -> PropertyValue {
      return static_cast<TPersistent*>(&(const_cast<T&>(static_cast<const T&>(o)).*getter)());
    };
    p.set = [getter](TPersistent& o, const PropertyValue& v) {
      if (auto* source = std::get<TPersistent*>(v)) (static_cast<T&>(o).*getter)().Assign(*source);
    };
    return Add(std::move(p));
  }
  template <std::derived_from<TPersistent> O, class A>
  ClassTable& Object(std::string name, O A::*field) {
    PropertyInfo p;
    p.name = std::move(name);
    p.kind = PropertyKind::Object;
    p.get = [field](const TPersistent& o) -> PropertyValue {
      return static_cast<TPersistent*>(&(const_cast<T&>(static_cast<const T&>(o)).*field));
    };
    p.set = [field](TPersistent& o, const PropertyValue& v) {
      if (const TPersistent* source = std::get<TPersistent*>(v)) (static_cast<T&>(o).*field).Assign(*source);
    };
    return Add(std::move(p));
  }
  // A text that can only be read, such as a version: setting it changes nothing.
  ClassTable& ReadOnlyText(std::string name, std::string text) {
    PropertyInfo p;
    p.name = std::move(name);
    p.kind = PropertyKind::String;
    p.get = [text = std::move(text)](const TPersistent&) -> PropertyValue { return text; };
    p.set = [](TPersistent&, const PropertyValue&) {};
    return Add(std::move(p)).NeverStored();
  }
  // Any other rule: hand over the whole record.
  ClassTable& Add(PropertyInfo p) {
    properties_.push_back(std::move(p));
    return *this;
  }
  // Condition of the property added last.
  ClassTable& StoredIf(std::function<bool(const T&)> condition) {
    properties_.back().stored = [condition](const TPersistent& o) { return condition(static_cast<const T&>(o)); };
    return *this;
  }
  ClassTable& NeverStored() {
    properties_.back().in_streams = false;
    return *this;
  }

 private:
  static PropertyValue OrAlwaysStored(std::optional<std::int64_t> def) {
    return def ? PropertyValue(*def) : PropertyValue();
  }
  std::int64_t Count() const { return static_cast<std::int64_t>(properties_.back().names.size()); }
  ClassTable& Named(PropertyKind kind, std::vector<std::string> names) {
    properties_.back().kind = kind;
    properties_.back().names = std::move(names);
    return *this;
  }
  // The number set by the property added last has to lie between 0 and `limit`.
  ClassTable& Below(std::int64_t limit) {
    PropertyInfo& property = properties_.back();
    property.set = [set = std::move(property.set), limit, name = property.name](TPersistent& o,
                                                                                const PropertyValue& value) {
      const auto number = Convert<std::int64_t>(value);
      if (number < 0 || number >= limit) throw EConvertError("Invalid value for " + name);
      set(o, number);
    };
    return *this;
  }

  // A set class, which gives its members as bits.
  template <class V>
  static constexpr bool kSetClass = requires(V value) {
    V::FromBits(value.Bits());
  };
  template <class V>
  static constexpr PropertyKind KindOf() {
    return std::is_same_v<V, bool>          ? PropertyKind::Boolean
           : std::is_floating_point_v<V>    ? PropertyKind::Float
           : std::is_same_v<V, std::string> ? PropertyKind::String
                                            : PropertyKind::Integer;
  }
  template <class V>
  static PropertyValue ToValue(const V& value) {
    if constexpr (std::is_same_v<V, bool> || std::is_same_v<V, std::string>)
      return value;
    else if constexpr (std::is_floating_point_v<V>)
      return static_cast<double>(value);
    else if constexpr (kSetClass<V>)
      return static_cast<std::int64_t>(value.Bits());
    else
      return static_cast<std::int64_t>(value);
  }
  template <class V>
  static V Convert(const PropertyValue& value) {
    if constexpr (std::is_same_v<V, std::string>)
      return std::get<std::string>(value);
    else if constexpr (std::is_same_v<V, bool>) {
      if (auto* i = std::get_if<std::int64_t>(&value)) return *i != 0;
      return std::get<bool>(value);
    } else if constexpr (kSetClass<V>) {
      return V::FromBits(std::get<std::int64_t>(value));
    } else {
      if (auto* d = std::get_if<double>(&value)) return static_cast<V>(*d);
      if (auto* b = std::get_if<bool>(&value)) return static_cast<V>(*b);
      return static_cast<V>(std::get<std::int64_t>(value));
    }
  }
};

// By name on any object; unknown names raise "Property %s does not exist".
PropertyValue GetProperty(const TPersistent& object, const std::string& name);
void SetProperty(TPersistent& object, const std::string& name, const PropertyValue& value);
// Copies every property that both classes have.
void CopyProperties(const TPersistent& source, TPersistent& target);

// ---- Classes made by name. Register explicitly at start-up, not from static
// initialisers; a second registration of the same name changes nothing. ----
class TComponent;
using ComponentFactory = std::function<TPersistent*(TComponent* owner)>;
void RegisterClass(const ClassInfo& info, ComponentFactory factory);
template <class T>
void RegisterClass() {
  RegisterClass(T::Info(), [](TComponent* owner) -> TPersistent* { return new T(owner); });
}
const ClassInfo* GetClass(const std::string& name);  // null when unknown; ignores case
std::vector<const ClassInfo*> RegisteredClasses();
// "Class %s not found", also when it is no descendant of `base`.
TPersistent* CreateByName(const std::string& name, const ClassInfo& base, TComponent* owner);

}  // namespace quillbox
