#pragma once

#include "controls/memo/layout/text_measure.h"

namespace quillbox::memo {

// No line is wider, even without wrapping: sums of widths stay far from the end of an int.
inline constexpr int kWidestLine = 1 << 29;

// Makes the paragraph's display lines for this width. Those well before its first changed
// column stay as they are.
void BreakIntoLines(ParagraphRecord& paragraph, const TextMeasure& measure, int width);

}  // namespace quillbox::memo
