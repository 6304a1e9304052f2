#include "controls/el/boxes/panel.h"
#include "controls/el/drawing/frames.h"
#include "platform/base/scope_guards.h"

namespace quillbox::el {

void TCustomElPanel::PaintParent(TCanvas& canvas) {
  const ScopedValue<decltype(control_style_)> see_through(control_style_, control_style_ | csTransparent);
  TWinControl::PaintBackground(canvas);
}

// Also asked for by the children that let it shine through.
void TCustomElPanel::PaintBackground(TCanvas& canvas) {
  FillSolidRect(canvas, ClientRect(), GetColor());
  if (IsThemeApplied()) {
    if (transparent_themed_) PaintParent(canvas);
    return;
  }
  if (transparent_)
    PaintParent(canvas);
  else if (owner_draw_ && !always_background_)
    return;
  else if (!image_form_.PaintBehind(*this, canvas))
    return PaintOwnBackground(canvas);
  if (alpha_ > 0) BlendRectWithColor(canvas, ClientRect(), GetColor(), alpha_);
}

void TCustomElPanel::PaintOwnBackground(TCanvas& canvas) {
  const TRect rect = GetBackgroundRect();
  gradient_.vertical = type_ == bgtVertGradient;
  if (IsGradient(type_))
    GradientFill(canvas, rect, gradient_);
  else
    PaintBackgroundArea(canvas, rect, type_, background_, GetColor(), {}, rect);
}

void TCustomElPanel::PaintBevel(TRect& rect, TPanelBevel bevel) {
  if (bevel == bvNone) return;
  const TColor light = IsThemeApplied() ? cl3DLight : clBtnHighlight;
  Canvas().Frame3D(rect, bevel == bvRaised ? light : clBtnShadow, bevel == bvRaised ? clBtnShadow : light,
                   bevel_width_);
}

void TCustomElPanel::PaintHandle(const TRect& rect, int side) {
  const TElPanelGrabHandle& handle = handles_[side];
  if (handle.Room() <= 0 || handle.BevelKind == bvNone) return;
  const TRect strip = Strip(rect, side, handle.Size);
  const bool upright = side == kLeft || side == kRight, raised = handle.BevelKind == bvRaised;
  const int middle = handle.Size / 2 - 1;
  const TRect line = upright ? TRect::Sized(strip.left + middle, strip.top + 1, 1, strip.Height() - 2)
                             : TRect::Sized(strip.left + 1, strip.top + middle, strip.Width() - 2, 1);
  FillSolidRect(Canvas(), strip, GetColor());
  FillSolidRect(Canvas(), line, raised ? clBtnHighlight : clBtnShadow);
  FillSolidRect(Canvas(), line.Offset(upright, !upright), raised ? clBtnShadow : clBtnHighlight);
}

void TCustomElPanel::PaintCaption(TRect rect) {
  const unsigned flags = dtExpandTabs | (alignment_ == taCenter         ? dtCenter
                                         : alignment_ == taRightJustify ? dtRight
                                                                        : dtLeft);
  TRect measured = rect;
  const int free_height = rect.Height() - Canvas().DrawText(text_, measured, flags | dtCalcRect);
  rect.top += layout_ == tlBottom ? free_height : layout_ == tlCenter ? free_height / 2 : 0;
  DrawColoredText(Canvas(), rect, text_, IsEnabledWithParents() ? Font().GetColor() : clGrayText, flags);
}

void TCustomElPanel::Paint() {
  if (IsThemeApplied()) DrawThemedBackground();
  TRect rect = ClientRect();
  PaintBevel(rect, outer_);
  rect = rect.Inflated(-border_width_, -border_width_);
  PaintBevel(rect, inner_);
  for (int side = 0; side < kSides; ++side) PaintHandle(rect, side);
  AdjustClientRect(rect);
  if (owner_draw_)
    DoPaint();
  else
    PaintCaption(rect);
  Canvas().DrawFrameControl(SizeGripRect(), TFrameControl::SizeGrip, 0);
}

}  // namespace quillbox::el
