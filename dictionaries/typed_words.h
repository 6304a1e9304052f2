#pragma once

#include <string>
#include <string_view>

#include "engine/options.h"

namespace quillbox {

// Words that a user has typed, as a dictionary or an exclusion list is to hold them.
struct TypedWords {
  std::string entries;  // parted by blanks
  std::string note;     // what has become of some of them, for the status line
};

// Blanks and commas part words. With stemming they are stored in their base forms, as a count looks for these;
// `counted` ones have them already. Says how words with signs that no word of a text can have would be stored, and
// raises EAbort when the user declines.
TypedWords ReadTypedWords(std::string_view text, const EngineOptions& options, std::string_view counted = {});

}  // namespace quillbox
