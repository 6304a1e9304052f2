#pragma once

#include "wordproc/engine/paint/paint_job.h"

namespace quillbox::wp {

// All that a run of characters is drawn with.
struct RunLook : RunColors {
  TWPCharAttrRecord attr;  // as it is shown
  FontRef font;
  bool dotted = false;  // its underline
  bool misspelled = false;
  TWPTextEffect effect = wpeffNone;
  TColor effect_color = clBlack;
};

// Of the character at `place`, whose attribute is `attr`.
RunLook SelectAttrFont(const PaintJob& job, TextPos place, const TWPCharAttrRecord& attr, bool selected);

}  // namespace quillbox::wp
