#pragma once

#include "wordproc/formats/rtf/reading/fonts_and_colors.h"

namespace quillbox::wp::rtf {

// The words that change the look of the characters that follow.
void ApplyCharacterWord(const Command& command, Reading& reading, FontTable& fonts, const ColorTable& colors);

}  // namespace quillbox::wp::rtf
