#pragma once

#include <optional>
#include <string>
#include <vector>

#include "wordproc/document/text/paragraph.h"

namespace quillbox::wp {

// A link is a run of characters with afsHyperLink; the hidden characters behind it are its target.
struct Hyperlink {
  TextPos start;
  std::u16string text;
  std::u16string target;
};

// The one to which the character at `place` belongs.
std::optional<Hyperlink> GetHyperlinkAt(TextPos place);

// The web and mail addresses in [from, to).
std::vector<TextRange> FindAddresses(TWPParRecord& par, int from, int to);

// Its target, or else its text, as an http, https or mailto address; empty for anything else.
std::string SafeAddressOf(const std::string& text, const std::string& target);

}  // namespace quillbox::wp
