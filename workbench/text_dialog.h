#pragma once

#include <string>

namespace quillbox::workbench {

// A text to read and copy that may be longer than a message has room for.
void ShowText(const std::string& title, const std::string& heading, const std::string& text);

}  // namespace quillbox::workbench
