#include "controls/entry/rotated_label.h"

#include <cmath>
#include <cstdlib>
#include <numbers>

#include "platform/base/numbers.h"
#include "platform/base/properties.h"
#include "platform/ui/font_kinds.h"

namespace quillbox {
namespace {
constexpr char kSubstitute[] = "Arial";
}

const ClassInfo& TOvcCustomRotatedLabel::Info() {
  using L = TOvcCustomRotatedLabel;
  const auto placed_by_hand = [](const L& label) { return !label.GetAutoSize(); };
  static const ClassInfo info =
      ClassTable<L>("TOvcCustomRotatedLabel", TOvcGraphicControl::Info())
          .Enumeration("Alignment", {"taLeftJustify", "taRightJustify", "taCenter"}, &L::GetAlignment,
                       &L::SetAlignment, taLeftJustify)
          .Property("AutoSize", &L::GetAutoSize, &L::SetAutoSize, false)
          .Property("FontAngle", &L::GetFontAngle, &L::SetFontAngle, std::int64_t{0})
          .Property("OriginX", &L::GetOriginX, &L::SetOriginX, std::int64_t{0})
          .StoredIf(placed_by_hand)
          .Property("OriginY", &L::GetOriginY, &L::SetOriginY, std::int64_t{0})
          .StoredIf(placed_by_hand)
          .Property("ShadowColor", &L::GetShadowColor, &L::SetShadowColor, std::int64_t{clBtnShadow})
          .Property("ShadowedText", &L::GetShadowedText, &L::SetShadowedText, false)
          .Property("Transparent", &L::GetTransparent, &L::SetTransparent, false);
  return info;
}
const ClassInfo& TOvcCustomRotatedLabel::Class() const { return Info(); }

const ClassInfo& TOvcRotatedLabel::Info() {
  static const ClassInfo info = ClassTable<TOvcRotatedLabel>("TOvcRotatedLabel", TOvcCustomRotatedLabel::Info());
  return info;
}
const ClassInfo& TOvcRotatedLabel::Class() const { return Info(); }

TOvcCustomRotatedLabel::TOvcCustomRotatedLabel(TComponent* owner) : TOvcGraphicControl(owner) {
  Font().SetName(kSubstitute);
}

void TOvcCustomRotatedLabel::SetFontAngle(int degrees) {
  degrees %= 360;
  if (degrees == font_angle_) return;
  if (degrees != 0 && !Loading() && !CanTurn(Font())) Font().SetName(kSubstitute);
  font_angle_ = degrees;
  AdjustSize();
  Invalidate();
}

void TOvcCustomRotatedLabel::SetAutoSize(bool on) {
  auto_size_ = on;
  AdjustSize();
}

void TOvcCustomRotatedLabel::Loaded() {
  TOvcGraphicControl::Loaded();
  AdjustSize();
}

void TOvcCustomRotatedLabel::CMTextChanged() {
  AdjustSize();
  Repaint();
}

bool TOvcCustomRotatedLabel::CanTurn(const TFont& font) const {
  return font.GetName() == kSubstitute || IsOutlineFont(font);
}

void TOvcCustomRotatedLabel::CMFontChanged() {
  if (!Loading() && !CanTurn(Font())) font_angle_ = 0;
  AdjustSize();
  Invalidate();
}

// ---- Size ----

// Room for the turned text with half a line around it, and the place of its first
// character in there.
TOvcCustomRotatedLabel::Extent TOvcCustomRotatedLabel::Measure() const {
  const FontMetrics& metrics = Font().Metrics();
  const int length = metrics.Width(GetCaption()), line = metrics.height;
  if (font_angle_ == 0) return {{length, line}, {0, 0}};
  const double angle = font_angle_ * std::numbers::pi / 180;
  const int across = static_cast<int>(Round(std::cos(angle) * length));
  const int up = static_cast<int>(Round(std::sin(angle) * length));
  const TSize size{std::abs(across) + 2 * line, std::abs(up) + 2 * line};
  const int x = across < 0 ? size.cx - line : line;
  const int y = up < 0 ? line : across < 0 ? size.cy - line : size.cy - line - line / 2;
  return {size, {x, y}};
}

void TOvcCustomRotatedLabel::AdjustSize() {
  if (!auto_size_ || Loading()) return;
  const Extent extent = Measure();
  origin_x_ = extent.origin.x;
  origin_y_ = extent.origin.y;
  SetBounds(GetLeft(), GetTop(), extent.size.cx, extent.size.cy);
}

TSize TOvcCustomRotatedLabel::PreferredSize() { return auto_size_ ? Measure().size : TSize{130, 20}; }

// ---- Painting ----

void TOvcCustomRotatedLabel::Paint() {
  TCanvas& canvas = Canvas();
  TRect client = ClientRect();
  if (!transparent_) {
    canvas.Brush().SetColor(GetColor());
    canvas.FillRect(client);
  }
  canvas.Brush().SetStyle(bsClear);
  const std::string text = GetCaption().substr(0, 255);
  const auto draw = [&](TColor color, int dx, int dy) {
    canvas.Font().SetColor(color);
    if (font_angle_ != 0) return canvas.TextOut(origin_x_ + dx, origin_y_ + dy, text);
    TRect place = client.Offset(dx, dy);
    const unsigned across = alignment_ == taCenter ? dtCenter : alignment_ == taRightJustify ? dtRight : dtLeft;
    canvas.DrawText(text, place, across | dtNoPrefix);
  };
  if (font_angle_ != 0) canvas.Font().SetOrientation(font_angle_ * 10);
  if (shadowed_text_) draw(shadow_color_, 2, 1);
  draw(IsEnabledWithParents() ? Font().GetColor() : clGrayText, 0, 0);
}

}  // namespace quillbox
