#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "wordproc/document/defs/class_registry.h"
#include "wordproc/document/objects/object.h"

// Making objects. TWPObject, TWPObjectField, TWPTagField and TWPOHorzLine are always known.
namespace quillbox::wp {

// With or without its dot; the later registration of an extension wins.
void WPRegisterObjectExt(const std::string& class_name, std::string_view extension);
std::string WPGetObjectClassForExt(std::string_view extension);

// A name that cannot be made raises once and then gives null until it is registered.
ObjectPtr WPCreateObjectByClassName(const std::string& name);
ObjectPtr WPCreateObjectForExt(std::string_view extension);
ObjectPtr WPCreateObjectFromFile(const std::string& file_name, bool link);
// With its properties but not yet its data (ReadObjectStream). Null instead of any error.
ObjectPtr WPCreateObjectFromStream(TWPRTFText* text, TStream& stream);

// The file that a document links to, if it may be opened: a regular file of bounded size
// at or below `folder`, also once symbolic links are followed.
inline constexpr std::int64_t kMaxLinkedFileSize = 64 << 20;
std::optional<std::string> ResolveLinkedFile(const std::string& folder, const std::string& name);

// Values in HTML tags.
std::string WPParseAttrString(std::string_view value);
int WPParseAttrInt(std::string_view value);
std::string WPStripPathPrefix(std::string_view prefix, std::string_view path);

}  // namespace quillbox::wp
