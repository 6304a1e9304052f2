#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace quillbox::wp::rtf {

// What other word processors put into a document and ours does not write again: those parts of `read` that
// `written`, the same document as it was saved, no longer has. For a message: "comments", "section breaks".
std::vector<std::string> LostParts(std::string_view read, std::string_view written);

}  // namespace quillbox::wp::rtf
