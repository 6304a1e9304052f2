#pragma once

#include <functional>

#include "platform/base/component.h"
#include "platform/base/properties.h"

// Published references for ClassTable::Add. `T` is the class that publishes them.
namespace quillbox {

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

}  // namespace quillbox
