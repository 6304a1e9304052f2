#include "controls/entry/knob.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "platform/base/numbers.h"
#include "platform/base/reference_property.h"
#include "platform/ui/layout.h"

namespace quillbox {
namespace {

constexpr int kFirstAngle = 240, kLastAngle = -60;
constexpr double kDegree = std::numbers::pi / 180;

int ToInt(double value) { return static_cast<int>(Round(value)); }

}  // namespace

const ClassInfo& TKnob::Info() {
  static const ClassInfo info =
      ClassTable<TKnob>("TKnob", TCustomControl::Info())
          .Property("LineColor", &TKnob::GetLineColor, &TKnob::SetLineColor, std::int64_t{clActiveCaption})
          .Property("Max", &TKnob::GetMax, &TKnob::SetMax, std::int64_t{127})
          .Property("Min", &TKnob::GetMin, &TKnob::SetMin, std::int64_t{0})
          .Field("PageSize", &TKnob::PageSize, std::int64_t{10})
          .Property("Position", &TKnob::GetPosition, &TKnob::SetPosition, std::int64_t{0})
          .Add(Reference<TKnob, TLabel>("PositionLabel", &TKnob::GetPositionLabel, &TKnob::SetPositionLabel))
          .Property("SpringLoaded", &TKnob::GetSpringLoaded, &TKnob::SetSpringLoaded, false);
  return info;
}
const ClassInfo& TKnob::Class() const { return Info(); }

TKnob::TKnob(TComponent* owner) : TCustomControl(owner) {
  control_style_ = csClickEvents | csCaptureMouse | csClickFocus | csTransparent;
  SetTabStop(true);
}

// In a box it fills its place and draws itself in the middle.
void TKnob::SetBounds(int left, int top, int width, int height) {
  if (!dynamic_cast<TBox*>(GetParent())) {
    const int side = GetWidth();
    if (width > side || height > side)
      width = height = std::max(width, height);
    else if (width < side || height < side)
      width = height = std::min(width, height);
  }
  TCustomControl::SetBounds(left, top, width, height);
}

// ---- Position and angle ----

float TKnob::Factor() const {
  return max_ == min_ ? 0 : 300.0f / (static_cast<float>(max_) - static_cast<float>(min_));
}

int TKnob::IndicatorAngle() const {
  return kFirstAngle - ToInt((static_cast<double>(position_) - min_) * Factor());
}

int TKnob::PositionForAngle(int angle) const {
  const float factor = Factor();
  return factor == 0 ? min_ : ToInt((kFirstAngle - angle) / factor) + min_;
}

int TKnob::AngleAt(TPoint p) const {
  const int x = p.x - GetWidth() / 2, y = GetHeight() / 2 - p.y;  // from the middle, upwards
  if (x == 0) return y < 0 ? kFirstAngle : 90;
  int angle = ToInt(std::atan(static_cast<double>(y) / x) / kDegree);
  if (x < 0) angle = (angle + 540) % 360;
  if (angle > kFirstAngle && angle <= 270) return kFirstAngle;
  return std::max(angle, kLastAngle);
}

void TKnob::SetParams(int position, int min, int max) {
  min_ = min;
  max_ = max;
  position_ = std::max(min, std::min(position, max));
  Invalidate();
  ShowInLabel(position_);
  if (OnChange) OnChange(this);
}

void TKnob::SetSpringLoaded(bool on) {
  spring_loaded_ = on;
  if (on) SetPosition(0);
}

// ---- The label ----

void TKnob::SetPositionLabel(TLabel* label) {
  label_ = label;
  if (!label) return;
  FreeNotification(label);
  ShowInLabel(position_);
}

void TKnob::ShowInLabel(int position) {
  if (label_) label_->SetCaption(IntToStr(position) + " " + GetCaption());
}

void TKnob::Notification(TComponent* component, TOperation operation) {
  if (operation == TOperation::Removed && component == label_) label_ = nullptr;
  TCustomControl::Notification(component, operation);
}

void TKnob::CMTextChanged() { ShowInLabel(position_); }

void TKnob::CMEnabledChanged() {
  TCustomControl::CMEnabledChanged();
  if (label_) label_->SetEnabled(GetEnabled());
}

void TKnob::CMVisibleChanged() {
  TCustomControl::CMVisibleChanged();
  if (label_) label_->SetVisible(GetVisible());
}

// ---- Mouse and keys ----

void TKnob::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  const double dx = 2.0 * x / std::max(1, GetWidth()) - 1, dy = 2.0 * y / std::max(1, GetHeight()) - 1;
  const auto life = Life();
  if (button == mbLeft && dx * dx + dy * dy <= 1) {
    dragging_ = true;
    SetPosition(PositionForAngle(AngleAt({x, y})));
  }
  if (!life.expired()) TCustomControl::MouseDown(button, shift, x, y);
}

// The label shows where a click would lead.
void TKnob::MouseMove(TShiftState shift, int x, int y) {
  const int position = PositionForAngle(AngleAt({x, y}));
  const auto life = Life();
  if (dragging_ && position != position_) SetPosition(position);
  if (life.expired()) return;
  ShowInLabel(position);
  TCustomControl::MouseMove(shift, x, y);
}

void TKnob::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  const auto life = Life();
  if (std::exchange(dragging_, false)) {
    const int position = PositionForAngle(AngleAt({x, y}));
    if (spring_loaded_)
      SetPosition(0);
    else if (position != position_)
      SetPosition(position);
  }
  if (!life.expired()) TCustomControl::MouseUp(button, shift, x, y);
}

void TKnob::CMMouseLeave() {
  ShowInLabel(position_);
  TCustomControl::CMMouseLeave();
}

void TKnob::KeyDown(int& key, TShiftState shift) {
  const auto life = Life();
  TCustomControl::KeyDown(key, shift);
  if (life.expired()) return;
  switch (key) {
    case vkPageUp: return SetPosition(position_ + PageSize);
    case vkPageDown: return SetPosition(position_ - PageSize);
    case vkEnd: return SetPosition(max_);
    case vkHome: return SetPosition(min_);
    case vkLeft:
    case vkDown: return SetPosition(position_ - 1);
    case vkRight:
    case vkUp: return SetPosition(position_ + 1);
    default: return;
  }
}

void TKnob::WMSetFocus(TWinControl* previous) {
  Invalidate();
  TCustomControl::WMSetFocus(previous);
}

void TKnob::WMKillFocus(TWinControl* next) {
  const auto life = Life();
  dragging_ = false;
  Invalidate();
  if (spring_loaded_) SetPosition(0);
  if (!life.expired()) TCustomControl::WMKillFocus(next);
}

// ---- Look ----

void TKnob::SetLineColor(TColor color) {
  if (color == line_color_ || color == clBtnFace) return;  // would not be seen
  line_color_ = color;
  Invalidate();
}

void TKnob::Paint() {
  TCanvas& canvas = Canvas();
  const int side = std::min(GetWidth(), GetHeight()), radius = side / 2;
  const TPoint middle{GetWidth() / 2, GetHeight() / 2};
  const bool enabled = IsEnabledWithParents();
  canvas.Pen().SetColor(Focused() ? clHighlight : enabled ? clWindowFrame : clBtnShadow);
  canvas.Brush().SetColor(enabled ? clWindow : clBtnFace);
  canvas.Ellipse(TRect::Sized(middle.x - radius, middle.y - radius, side, side));
  canvas.Pen().SetColor(enabled ? line_color_ : clGrayText);
  canvas.Pen().SetWidth(2);
  const auto at = [&](int distance) {
    const double angle = IndicatorAngle() * kDegree;
    return TPoint{middle.x + ToInt(distance * std::cos(angle)), middle.y - ToInt(distance * std::sin(angle))};
  };
  const TPoint from = at(radius - 11), to = at(radius - 5);
  canvas.MoveTo(from.x, from.y);
  canvas.LineTo(to.x, to.y);
}

}  // namespace quillbox
