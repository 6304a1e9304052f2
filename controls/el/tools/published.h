#pragma once

#include <functional>

#include "platform/base/component.h"
#include "platform/base/properties.h"

// Kinds of published properties for ClassTable::Add. `T` is the class that publishes them.
namespace quillbox::el {

// Another component, which is stored by its name. One of the wrong class counts as none.
template <class T, class Target, class Get, class Set>
PropertyInfo Reference(std::string name, Get get, Set set) {
  PropertyInfo property;
  property.name = std::move(name);
  property.kind = PropertyKind::Component;
  property.get = [get](const TPersistent& object) -> PropertyValue {
    return static_cast<TPersistent*>(std::invoke(get, static_cast<const T&>(object)));
  };
  property.set = [set](TPersistent& object, const PropertyValue& value) {
    std::invoke(set, static_cast<T&>(object), dynamic_cast<Target*>(std::get<TPersistent*>(value)));
  };
  return property;
}

template <class T, class Target>
PropertyInfo ReferenceField(std::string name, TRef<Target> T::*field) {
  return Reference<T, Target>(
      std::move(name), [field](const T& object) { return (object.*field).Get(); },
      [field](T& object, Target* target) { object.*field = target; });
}

// A data member that is an enumeration or a set.
template <class T, class Value>
PropertyInfo NamedField(std::string name, PropertyKind kind, std::vector<std::string> names, Value T::*field,
                        std::int64_t usual) {
  PropertyInfo property =
      ClassTable<T>("", TPersistent::Info()).Field(std::move(name), field, usual).OwnProperties().front();
  property.kind = kind;
  property.names = std::move(names);
  return property;
}

inline std::vector<std::string> FontStyleNames() { return {"fsBold", "fsItalic", "fsUnderline", "fsStrikeOut"}; }
inline std::vector<std::string> AlignmentNames() { return {"taLeftJustify", "taRightJustify", "taCenter"}; }

}  // namespace quillbox::el
