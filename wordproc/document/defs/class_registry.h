#pragma once

#include <functional>
#include <set>
#include <string>
#include <type_traits>

#include "platform/base/properties.h"

// Readers, writers and text objects are made by the name of their class. Names ignore
// case. A name can only ever make what it was registered as: a document that names a
// class cannot have anything but a text object made.
namespace quillbox::wp {

class TWPCustomTextReader;
class TWPCustomTextWriter;
class TWPObject;

enum class ClassRole { Reader, Writer, TextObject };
using ClassFactory = std::function<TPersistent*()>;

// A second registration of a name changes nothing.
void WPRegisterClass(const std::string& name, ClassRole role, ClassFactory factory);
const ClassFactory* WPFindClass(const std::string& name, ClassRole role);  // null when unknown

// In lower case: object classes that could not be made and have not been registered since.
std::set<std::string>& WPFailedObjectClasses();

//   WPRegisterClass<TWPRtfReader>("TWPRTFReader");
//   WPRegisterClass<TWPOImage>();  // under the name in its property table
template <class T>
void WPRegisterClass(const std::string& name = T::Info().Name()) {
  const ClassFactory factory = []() -> TPersistent* { return new T(); };
  if constexpr (std::is_convertible_v<T*, const TWPCustomTextReader*>) {
    WPRegisterClass(name, ClassRole::Reader, factory);
  } else if constexpr (std::is_convertible_v<T*, const TWPCustomTextWriter*>) {
    WPRegisterClass(name, ClassRole::Writer, factory);
  } else {
    static_assert(std::is_convertible_v<T*, const TWPObject*>);
    WPRegisterClass(name, ClassRole::TextObject, factory);
  }
}

template <class... T>
void WPRegisterClasses() {
  (WPRegisterClass<T>(), ...);
}

}  // namespace quillbox::wp
