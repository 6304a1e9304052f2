#pragma once

#include <string_view>

namespace quillbox::spelling {

// How many characters must be inserted, removed or changed; two neighbours exchanged count once.
int EditDistance(std::string_view a, std::string_view b);

}  // namespace quillbox::spelling
