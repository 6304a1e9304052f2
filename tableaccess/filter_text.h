#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "tableaccess/field_values.h"

namespace quillbox {

struct FilterText {
  std::string text;
  bool exact = true;  // false: "=" compares the beginnings of texts
};

// What a user writes as NAME = "AB*" the engine knows as a comparison of
// beginnings. Arguments of CONTAINS( ) keep their asterisks.
FilterText PrepareFilterText(std::string_view filter);

// Do the key fields ("B;A") fill the first places of the index ("A;B;C") without a
// gap? Gives the last of those places' fields in capitals.
std::optional<std::string> KeyFieldsMatchIndex(std::string_view index_fields, std::string_view key_fields);

// The condition that a field holds a value; `data` null: that it holds none. Means
// the same whatever the engine's setting for "=". With `exact` off a text need only
// begin with the value.
std::string FieldCondition(const TACEFieldDef& def, const FieldData* data, bool exact, bool case_insensitive);

}  // namespace quillbox
