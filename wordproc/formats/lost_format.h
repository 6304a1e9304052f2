#pragma once

#include <string>
#include <vector>

#include "wordproc/document/io/format_choice.h"

namespace quillbox::wp {

class TWPRTFText;

// What the document has and a file of this format cannot hold. For a message: "headers and footers".
std::vector<std::string> PartsLostIn(TWPRTFText& text, TextFormat format);

}  // namespace quillbox::wp
