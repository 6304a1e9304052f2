#pragma once

#include <functional>

#include "platform/base/properties.h"
#include "wordproc/document/defs/enum_set.h"

// Entries for the property table of an editor E, whose settings live in its parts and its engine.
// Enumerations travel by their number, sets by their bits.
namespace quillbox::wp {

template <class V>
concept IsEnumSet = requires(V set) {
  set.Bits();
};

template <class E>
E& Published(const TPersistent& object) {
  return static_cast<E&>(const_cast<TPersistent&>(object));
}

// One that is read by `get(editor)` and written by `set(editor, value)`.
template <class E, class Get, class Set>
PropertyInfo Setting(std::string name, Get get, Set set) {
  using V = std::decay_t<std::invoke_result_t<Get, E&>>;
  constexpr bool kTravelsAsItIs = std::is_same_v<V, bool> || std::is_same_v<V, std::string>;
  PropertyInfo property;
  property.name = std::move(name);
  if constexpr (kTravelsAsItIs)
    property.kind = std::is_same_v<V, bool> ? PropertyKind::Boolean : PropertyKind::String;
  property.get = [get](const TPersistent& object) -> PropertyValue {
    const V value = std::invoke(get, Published<E>(object));
    if constexpr (kTravelsAsItIs)
      return value;
    else if constexpr (IsEnumSet<V>)
      return static_cast<std::int64_t>(value.Bits());
    else
      return static_cast<std::int64_t>(value);
  };
  property.set = [set](TPersistent& object, const PropertyValue& value) {
    if constexpr (kTravelsAsItIs)
      std::invoke(set, Published<E>(object), std::get<V>(value));
    else if constexpr (IsEnumSet<V>)
      std::invoke(set, Published<E>(object), V::FromBits(std::get<std::int64_t>(value)));
    else
      std::invoke(set, Published<E>(object), static_cast<V>(std::get<std::int64_t>(value)));
  };
  return property;
}

// One that is a plain field, to which `place(editor)` refers.
template <class E, class Place>
PropertyInfo Setting(std::string name, Place place) {
  return Setting<E>(std::move(name), place, [place](E& editor, auto value) { place(editor) = std::move(value); });
}

// Another component, which is found again by its name.
template <class E, class Get, class Set>
PropertyInfo Link(std::string name, Get get, Set set) {
  PropertyInfo property;
  property.name = std::move(name);
  property.kind = PropertyKind::Component;
  property.get = [get](const TPersistent& object) -> PropertyValue {
    return static_cast<TPersistent*>(get(Published<E>(object)));
  };
  property.set = [set](TPersistent& object, const PropertyValue& value) {
    using Target = std::invoke_result_t<Get, E&>;
    std::invoke(set, Published<E>(object), dynamic_cast<Target>(std::get<TPersistent*>(value)));
  };
  return property;
}

// An object that the editor owns; reading fills it in place.
template <class E, class Get>
PropertyInfo Owned(std::string name, Get get) {
  PropertyInfo property;
  property.name = std::move(name);
  property.kind = PropertyKind::Object;
  property.get = [get](const TPersistent& object) -> PropertyValue {
    return static_cast<TPersistent*>(&get(Published<E>(object)));
  };
  property.set = [get](TPersistent& object, const PropertyValue& value) {
    if (const TPersistent* source = std::get<TPersistent*>(value)) get(Published<E>(object)).Assign(*source);
  };
  return property;
}

}  // namespace quillbox::wp
