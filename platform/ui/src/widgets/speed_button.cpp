#include <algorithm>

#include "platform/ui/src/control_access.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

TSpeedButton::TSpeedButton(TComponent* owner, const std::string& caption) : TGraphicControl(owner) {
  text_ = caption;
  control_style_ = csClickEvents | csCaptureMouse;
}

void TSpeedButton::SetGlyph(const TBitmap& glyph, int images) {
  glyph_ = glyph;
  images_ = std::max(1, images);
  Invalidate();
  SizeChangedByContent();
}

TSize TSpeedButton::PreferredSize() {
  const FontMetrics& metrics = Font().Metrics();
  const int glyph = glyph_.Empty() ? 0 : glyph_.GetWidth() / images_;
  TRect text;
  if (!text_.empty()) Canvas().DrawText(text_, text, dtCalcRect | dtSingleLine);
  const int gap = glyph && !text_.empty() ? 5 : 0;
  const int height = std::max(metrics.height, glyph_.GetHeight()) + 8;
  return {std::max(height, glyph + gap + text.Width() + (text_.empty() ? 8 : 14)), height};
}

// Only the group's others come up; nobody is told.
void TSpeedButton::SetDown(bool down) {
  if (GroupIndex == 0) down = false;
  if (down == down_) return;
  down_ = down;
  Invalidate();
  if (!down || !GetParent()) return;
  for (int i = 0; i < GetParent()->ControlCount(); ++i) {
    auto* other = dynamic_cast<TSpeedButton*>(GetParent()->Controls(i));
    if (other && other != this && other->GroupIndex == GroupIndex) other->SetDown(false);
  }
}

void TSpeedButton::Click() {
  if (GroupIndex != 0) SetDown(!down_ || !AllowAllUp);
  TGraphicControl::Click();
}

bool TSpeedButton::CMDialogChar(char character) {
  if (!Showing() || !IsEnabledWithParents() || !IsAccelerator(character, text_)) return false;
  Click();
  return true;
}

void TSpeedButton::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  if (button == mbLeft) {
    pressed_ = true;
    Invalidate();
  }
  TGraphicControl::MouseDown(button, shift, x, y);
}

void TSpeedButton::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  if (pressed_) {
    pressed_ = false;
    Invalidate();
  }
  TGraphicControl::MouseUp(button, shift, x, y);
}

void TSpeedButton::CMMouseEnter() {
  hot_ = true;
  Invalidate();
  TGraphicControl::CMMouseEnter();
}

void TSpeedButton::CMMouseLeave() {
  hot_ = false;
  Invalidate();
  TGraphicControl::CMMouseLeave();
}

void TSpeedButton::Paint() {
  TCanvas& canvas = Canvas();
  const bool enabled = IsEnabledWithParents();
  const bool sunken = pressed_ || down_;
  if (!Flat || (enabled && (sunken || hot_))) {
    unsigned state = 0;
    if (sunken) state |= fcPushed;
    if (hot_ && enabled) state |= fcHot;
    if (!enabled) state |= fcInactive;
    canvas.DrawFrameControl(ClientRect(), TFrameControl::PushButton, state);
  }

  const int width = glyph_.Empty() ? 0 : glyph_.GetWidth() / images_;
  TRect text;
  if (!text_.empty()) canvas.DrawText(text_, text, dtCalcRect | dtSingleLine);
  const int gap = width && !text_.empty() ? 5 : 0;
  int x = std::max(2, (GetWidth() - width - gap - text.Width()) / 2);
  if (width) {
    const TRect place = TRect::Sized(x, (GetHeight() - glyph_.GetHeight()) / 2, width, glyph_.GetHeight());
    if (images_ == 1) {
      if (enabled)
        glyph_.Draw(canvas, place);
      else
        glyph_.Greyed().Draw(canvas, place);
    } else {
      const TRect part = TRect::Sized(enabled ? 0 : width, 0, width, glyph_.GetHeight());
      canvas.BrushCopy(place, glyph_, part, glyph_.GetTransparentColor());
    }
    x += width + gap;
  }
  if (text_.empty()) return;
  if (!enabled) canvas.Font().SetColor(clGrayText);
  TRect place{x, 0, std::min(GetWidth(), x + text.Width()), GetHeight()};
  canvas.DrawText(text_, place, dtSingleLine | dtVCenter);
}

}  // namespace quillbox
