#pragma once

#include <string>
#include <string_view>

#include "engine/options.h"

namespace quillbox {

// The entries that a user has typed, parted by blanks; blanks and commas part them. Says how words with signs that
// no word of a text can have would be stored, and raises EAbort when the user declines.
std::string ReadTypedWords(std::string_view text, const EngineOptions& options);

}  // namespace quillbox
