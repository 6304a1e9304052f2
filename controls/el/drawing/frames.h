#pragma once

#include "controls/el/tools/colors.h"
#include "platform/ui/controls.h"

// Frames of the classic look. Pen and brush are left as they were. Sides are ebLeft and its like.
namespace quillbox::el {

enum TElFlatBorderType {
  fbtFlat,
  fbtSunken,
  fbtSunkenInner,
  fbtSunkenOuter,
  fbtRaised,
  fbtRaisedInner,
  fbtRaisedOuter,
  fbtBump,
  fbtBigBump,
  fbtEtched,
  fbtFramed,
  fbtLine,
  fbtLineBorder,
  fbtNone,
  fbtColorLineBorder
};

// Returns what lies inside the lines.
TRect DrawBorderLines(TCanvas& canvas, const TRect& rect, TColor top_left, TColor bottom_right, unsigned sides);
void Draw3DRect(TCanvas& canvas, const TRect& rect, TColor top_left, TColor bottom_right);
void DrawButtonFrame(TCanvas& canvas, const TRect& rect, TColor outer_top_left, TColor outer_bottom_right,
                     TColor inner_top_left, TColor inner_bottom_right);
void DrawScrollButtonFrame(TCanvas& canvas, const TRect& rect, bool raised);

struct FrameShape {
  bool deep = false, single = false, pushed = false;
};
void DrawFrameColors(TCanvas& canvas, const TRect& rect, const FrameColors& colors, FrameShape shape);
void DrawColorButtonFrame(TCanvas& canvas, const TRect& rect, TColor color, FrameShape shape);
void DrawFlatFrame(TCanvas& canvas, const TRect& rect, TColor line, TElFlatBorderType type, unsigned sides,
                   TColor ground);

struct FlatScrollBar {
  TCustomControl::ScrollInfo info;
  bool vertical = true;
  bool raised = false;
  bool thumb_only = false;
  bool enabled = true;
};
void DrawFlatScrollBar(TCanvas& canvas, const TRect& rect, const FlatScrollBar& bar);
// The bars that a control shows, on a canvas of the whole control.
void DrawFlatScrollBars(TCanvas& canvas, const TCustomControl& control, bool raised_across, bool raised_down);

// Which edges of `rect` a press at `point` would grasp; 0 inside and outside it.
unsigned SizingHitTest(const TRect& rect, TPoint point, int border_width, int corner_size);

}  // namespace quillbox::el
