#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "wordproc/document/io/format_choice.h"

namespace quillbox::wp {

class TWPRTFText;

// What is lost when the document is saved in this format: what that cannot hold, and what another program has put
// into `replaced`, the file or memo that it came from. For a message: "headers and footers".
std::vector<std::string> PartsLostIn(TWPRTFText& text, TextFormat format, std::string_view replaced = {});

}  // namespace quillbox::wp
