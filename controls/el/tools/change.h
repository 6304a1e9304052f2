#pragma once

#include <type_traits>

namespace quillbox::el {

// For setters: stores the value and says whether it was another one.
template <class T>
bool Changes(T& field, const std::type_identity_t<T>& value) {
  if (field == value) return false;
  field = value;
  return true;
}

}  // namespace quillbox::el
