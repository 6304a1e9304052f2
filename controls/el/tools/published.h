#pragma once

#include "platform/base/reference_property.h"

// Kinds of published properties for ClassTable::Add. `T` is the class that publishes them.
namespace quillbox::el {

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
