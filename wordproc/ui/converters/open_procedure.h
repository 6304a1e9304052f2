#pragma once

#include <string>

namespace quillbox::wp {

class TWPCustomRichText;

// The open dialog of all editors: the built-in formats, then those of the converters. True when
// a document was loaded; what goes wrong raises.
bool WPConverterOpenFile(TWPCustomRichText& editor, bool insert, bool ask, const std::string& folder);

}  // namespace quillbox::wp
