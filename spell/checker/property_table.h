#pragma once

#include <string>
#include <vector>

#include "platform/base/properties.h"
#include "spell/checker/options.h"

// Entries of a class table for the kinds of data members that the checker publishes. None has a
// default value, so all of them are stored.
namespace quillbox::spelling {

template <class T, class Get, class Set>
PropertyInfo NamedProperty(std::string name, PropertyKind kind, std::vector<std::string> names, Get get, Set set) {
  PropertyInfo property;
  property.name = std::move(name);
  property.kind = kind;
  property.names = std::move(names);
  property.get = [get](const TPersistent& object) -> PropertyValue {
    return static_cast<std::int64_t>(get(static_cast<const T&>(object)));
  };
  const auto count = static_cast<std::int64_t>(property.names.size());
  const std::int64_t limit = kind == PropertyKind::Set ? std::int64_t{1} << count : count;
  property.set = [set, limit, what = property.name](TPersistent& object, const PropertyValue& value) {
    const auto* number = std::get_if<std::int64_t>(&value);
    if (!number || *number < 0 || *number >= limit) throw EConvertError("Invalid value for " + what);
    set(static_cast<T&>(object), static_cast<unsigned>(*number));
  };
  return property;
}

template <class T, class Enum>
PropertyInfo EnumerationField(std::string name, Enum T::*field, std::vector<std::string> names) {
  return NamedProperty<T>(
      std::move(name), PropertyKind::Enumeration, std::move(names),
      [field](const T& object) { return object.*field; },
      [field](T& object, unsigned number) { object.*field = static_cast<Enum>(number); });
}

template <class T, class Member>
PropertyInfo SetField(std::string name, SetOf<Member> T::*field, std::vector<std::string> names) {
  return NamedProperty<T>(
      std::move(name), PropertyKind::Set, std::move(names),
      [field](const T& object) { return (object.*field).Bits(); },
      [field](T& object, unsigned bits) { object.*field = SetOf<Member>::FromBits(bits); });
}

template <class T, class Object>
PropertyInfo ObjectField(std::string name, Object T::*field) {
  PropertyInfo property;
  property.name = std::move(name);
  property.kind = PropertyKind::Object;
  property.get = [field](const TPersistent& object) -> PropertyValue {
    return static_cast<TPersistent*>(&(const_cast<T&>(static_cast<const T&>(object)).*field));
  };
  property.set = [field](TPersistent& object, const PropertyValue& value) {
    if (const TPersistent* source = std::get<TPersistent*>(value)) (static_cast<T&>(object).*field).Assign(*source);
  };
  return property;
}

}  // namespace quillbox::spelling
