#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/base/errors.h"
#include "platform/base/properties.h"
#include "wordproc/document/defs/enum_set.h"
#include "wordproc/document/defs/names.h"

// For the tables of published properties in the word processor.
namespace quillbox::wp {

// "... kValue = quillbox::wp::afsBold ..." for a value, "... kValue = (quillbox::wp::TOneWrtStyle)99 ..." for a
// number that has no name.
template <auto kValue>
constexpr std::string_view NameOfValue() {
  constexpr std::string_view kBefore = "kValue = ";
  std::string_view text = __PRETTY_FUNCTION__;
  text.remove_prefix(text.find(kBefore) + kBefore.size());
  text = text.substr(0, text.find_first_of(";]"));
  return text.starts_with('(') ? std::string_view() : text.substr(text.rfind(':') + 1);
}

// The names of an enumeration's values are those in the code, so the two cannot drift apart. Renaming a value
// changes what component streams hold. The values count from 0; the enumeration has an underlying type.
template <class E>
std::vector<std::string> ValueNames() {
  constexpr int kMostValues = 33;  // more than a set can hold
  std::vector<std::string> names;
  const auto add = [&](std::string_view name) { return !name.empty() && (names.emplace_back(name), true); };
  [&]<int... kNumbers>(std::integer_sequence<int, kNumbers...>) {
    (add(NameOfValue<static_cast<E>(kNumbers)>()) && ...);
  }
  (std::make_integer_sequence<int, kMostValues>());
  return names;
}

template <class V>
struct NamesIn {
  static std::vector<std::string> Get() {
    if constexpr (requires { V{0}; } && std::is_enum_v<V>)  // only with an underlying type
      return ValueNames<V>();
    else
      return {};
  }
};
template <class E, class Word>
struct NamesIn<EnumSet<E, Word>> {
  static std::vector<std::string> Get() { return ValueNames<E>(); }
};

template <class T>
T& Published(const TPersistent& object) {
  return static_cast<T&>(const_cast<TPersistent&>(object));
}

// A property that is read by `get(object)` and written by `set(object, value)`; members will do as well.
// Enumerations and sets refuse what has no name.
template <class T, class Get, class Set, class V = std::decay_t<std::invoke_result_t<Get, T&>>>
PropertyInfo Setting(std::string name, Get get, Set set, std::vector<std::string> names = NamesIn<V>::Get()) {
  constexpr bool kIsSet = requires(V value) { V::FromBits(value.Bits()); };
  constexpr bool kTravelsAsItIs = std::is_same_v<V, bool> || std::is_same_v<V, std::string>;
  const std::int64_t count = static_cast<std::int64_t>(names.size()),
                     limit = kIsSet ? std::int64_t{1} << count : count;
  PropertyInfo property;
  property.name = std::move(name);
  property.names = std::move(names);
  property.kind = std::is_same_v<V, bool>          ? PropertyKind::Boolean
                  : std::is_same_v<V, std::string> ? PropertyKind::String
                  : kIsSet                         ? PropertyKind::Set
                  : count > 0                      ? PropertyKind::Enumeration
                                                   : PropertyKind::Integer;
  property.get = [get](const TPersistent& object) -> PropertyValue {
    const V value = std::invoke(get, Published<T>(object));
    if constexpr (kTravelsAsItIs)
      return value;
    else if constexpr (kIsSet)
      return static_cast<std::int64_t>(value.Bits());
    else
      return static_cast<std::int64_t>(value);
  };
  property.set = [=, name = property.name](TPersistent& object, const PropertyValue& value) {
    T& target = Published<T>(object);
    if constexpr (kTravelsAsItIs) {
      std::invoke(set, target, std::get<V>(value));
    } else {
      const auto number = std::get<std::int64_t>(value);
      if (limit > 0 && (number < 0 || number >= limit)) throw EConvertError("Invalid value for " + name);
      if constexpr (kIsSet)
        std::invoke(set, target, V::FromBits(static_cast<std::uint64_t>(number)));
      else
        std::invoke(set, target, static_cast<V>(number));
    }
  };
  return property;
}

// One whose place `place(object)` refers to.
template <class T, class Place>
PropertyInfo Setting(std::string name, Place place) {
  return Setting<T>(std::move(name), place,
                    [place](T& object, auto value) { std::invoke(place, object) = std::move(value); });
}

// Those of TEdgeStyle, as panels publish them.
inline std::vector<std::string> BevelNames() { return {"bvNone", "bvRaised", "bvLowered"}; }

// A field of a record that the object gives and takes as a whole.
template <class T, class Record, class Base, class V>
PropertyInfo FieldOf(std::string name, const Record& (Base::*get)() const, void (Base::*set)(const Record&),
                     V Record::*field, std::vector<std::string> names = NamesIn<V>::Get()) {
  return Setting<T>(
      std::move(name), [=](T& object) { return (object.*get)().*field; },
      [=](T& object, const V& value) {
        Record record = (object.*get)();
        record.*field = value;
        (object.*set)(record);
      },
      std::move(names));
}

// Stored only when it differs; an empty text comes back only so.
inline PropertyInfo WithDefault(PropertyInfo property, PropertyValue value) {
  property.default_value = std::move(value);
  return property;
}

// An object that `place(object)` refers to; reading fills it in place.
template <class T, class Place>
PropertyInfo Part(std::string name, Place place) {
  PropertyInfo property;
  property.name = std::move(name);
  property.kind = PropertyKind::Object;
  property.get = [place](const TPersistent& object) -> PropertyValue {
    return static_cast<TPersistent*>(&std::invoke(place, Published<T>(object)));
  };
  property.set = [place](TPersistent& object, const PropertyValue& value) {
    if (const TPersistent* source = std::get<TPersistent*>(value))
      std::invoke(place, Published<T>(object)).Assign(*source);
  };
  return property;
}

// A text that may hold what the process code page lacks.
template <class T, class Owner>
PropertyInfo WideText(std::string name, std::u16string Owner::*field) {
  return Setting<T>(
      std::move(name), [field](T& object) { return EncodeName(object.*field); },
      [field](T& object, const std::string& text) { object.*field = DecodeName(text); });
}

}  // namespace quillbox::wp
