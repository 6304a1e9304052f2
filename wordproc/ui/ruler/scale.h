#pragma once

#include "platform/ui/graphics.h"
#include "wordproc/document/text/header.h"

// The drawings of a ruler that need nothing but measures.
namespace quillbox::wp {

struct RulerScale {
  int origin = 0;   // where 0 is
  double unit = 0;  // pixels
  int left = 0;     // it is drawn between these
  int right = 0;
  int middle = 0;  // the y of its ticks
  bool numbered = true;
  int number_width = 0;  // of the widest; 0 when none is drawn. Ticks keep clear of them.
};

// With the canvas's pen and font.
void DrawTicks(TCanvas& canvas, const RulerScale& scale);
void DrawNumbers(TCanvas& canvas, const RulerScale& scale);

// The stem of the mark stands on `foot`.
void DrawTabMark(TCanvas& canvas, TPoint foot, TabKind kind, TColor color);

}  // namespace quillbox::wp
