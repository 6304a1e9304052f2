#include "controls/entry/meter.h"

#include <algorithm>

#include "platform/base/numbers.h"
#include "platform/base/properties.h"

namespace quillbox {

const ClassInfo& TOvcCustomMeter::Info() {
  using M = TOvcCustomMeter;
  static const ClassInfo info = ClassTable<M>("TOvcCustomMeter", TOvcGraphicControl::Info())
                                    .Enumeration("BorderStyle", {"bsNone", "bsSingle"}, &M::GetBorderStyle,
                                                 &M::SetBorderStyle, TBorderStyle::bsSingle)
                                    .Property("Ctl3D", &M::GetCtl3D, &M::SetCtl3D, true)
                                    .Property("InvertPercent", &M::GetInvertPercent, &M::SetInvertPercent, true)
                                    .Enumeration("Orientation", {"moHorizontal", "moVertical"}, &M::GetOrientation,
                                                 &M::SetOrientation, moHorizontal)
                                    .Property("Percent", &M::GetPercent, &M::SetPercent)
                                    .Property("ShowPercent", &M::GetShowPercent, &M::SetShowPercent, false)
                                    .Property("UnusedColor", &M::GetUnusedColor, &M::SetUnusedColor)
                                    .Object<TBitmap>("UnusedImage", &M::UnusedImage)
                                    .StoredIf([](const M& m) { return !m.unused_image_.Empty(); })
                                    .Property("UsedColor", &M::GetUsedColor, &M::SetUsedColor)
                                    .Object<TBitmap>("UsedImage", &M::UsedImage)
                                    .StoredIf([](const M& m) { return !m.used_image_.Empty(); });
  return info;
}
const ClassInfo& TOvcCustomMeter::Class() const { return Info(); }

const ClassInfo& TOvcMeter::Info() {
  static const ClassInfo info = ClassTable<TOvcMeter>("TOvcMeter", TOvcCustomMeter::Info());
  return info;
}
const ClassInfo& TOvcMeter::Class() const { return Info(); }

TOvcCustomMeter::TOvcCustomMeter(TComponent* owner) : TOvcGraphicControl(owner) {
  used_image_.OnChange = unused_image_.OnChange = [this](TObject*) { Invalidate(); };
}

TSize TOvcCustomMeter::PreferredSize() { return orientation_ == moVertical ? TSize{24, 200} : TSize{200, 24}; }

// ---- Properties ----

template <class T>
void TOvcCustomMeter::Set(T& field, T value) {
  if (field == value) return;
  field = value;
  Invalidate();
}

void TOvcCustomMeter::SetPercent(int percent) {
  if (percent == percent_) return;
  const int seen = std::clamp(percent_, 0, 100);
  percent_ = percent;
  if (std::clamp(percent, 0, 100) != seen) Repaint();
}

void TOvcCustomMeter::SetOrientation(TMeterOrientation orientation) {
  if (orientation == orientation_) return;
  orientation_ = orientation;
  if (!Loading() && used_image_.Empty() && GetWidth() + GetHeight() > 0)
    SetBounds(GetLeft(), GetTop(), GetHeight(), GetWidth());
  SizeChangedByContent();
  Invalidate();
}

void TOvcCustomMeter::SetBorderStyle(TBorderStyle style) { Set(border_style_, style); }
void TOvcCustomMeter::SetCtl3D(bool on) { Set(ctl_3d_, on); }
void TOvcCustomMeter::SetUsedColor(TColor color) { Set(used_color_, color); }
void TOvcCustomMeter::SetUnusedColor(TColor color) { Set(unused_color_, color); }
void TOvcCustomMeter::SetShowPercent(bool on) { Set(show_percent_, on); }
void TOvcCustomMeter::SetInvertPercent(bool on) { Set(invert_percent_, on); }
void TOvcCustomMeter::SetUsedImage(const TBitmap& image) { used_image_.Assign(image); }
void TOvcCustomMeter::SetUnusedImage(const TBitmap& image) { unused_image_.Assign(image); }

// ---- Painting ----

int TOvcCustomMeter::UsedLength(int percent, int length) {
  const int used = static_cast<int>(std::int64_t{std::clamp(percent, 0, 100)} * length / 100);
  if (used < 3) return 0;
  return used == length ? length : std::min(used, length - 3);
}

void TOvcCustomMeter::Paint() {
  TCanvas& canvas = Canvas();
  TRect rect = ClientRect();
  if (border_style_ == TBorderStyle::bsSingle) {
    canvas.Frame3D(rect, clBtnShadow, clBtnShadow, 1);
    if (ctl_3d_) canvas.Frame3D(rect, unused_color_, unused_color_, 1);
  }
  if (rect.Empty()) return;
  const bool upright = orientation_ == moVertical;
  const int length = UsedLength(percent_, upright ? rect.Height() : rect.Width());
  TRect used = rect, unused = rect;
  if (upright)
    used.top = unused.bottom = rect.bottom - length;
  else
    used.right = unused.left = rect.left + length;
  PaintPart(canvas, unused, unused_color_, unused_image_, rect);
  PaintPart(canvas, used, used_color_, used_image_, rect);
  if (show_percent_) PaintText(canvas, rect, used);
}

// A part of the bar in its colour, or the same part of a picture that covers the bar.
void TOvcCustomMeter::PaintPart(TCanvas& canvas, const TRect& part, TColor color, const TBitmap& image,
                                const TRect& bar) {
  if (part.Empty()) return;
  const SavedCanvas saved(canvas);
  canvas.IntersectClipRect(part);
  canvas.Brush().SetColor(color);
  if (image.Empty())
    canvas.FillRect(part);
  else
    canvas.StretchDraw(bar, image);
}

// An inverted text has the colour of the other part wherever it stands.
void TOvcCustomMeter::PaintText(TCanvas& canvas, const TRect& rect, const TRect& used) {
  const std::string text = IntToStr(std::clamp(percent_, 0, 100)) + "%";
  const TSize size = canvas.TextExtent(text);
  const int x = rect.left + (rect.Width() - size.cx) / 2, y = rect.top + (rect.Height() - size.cy) / 2;
  canvas.Brush().SetStyle(bsClear);
  if (!invert_percent_) return canvas.TextOut(x, y, text);
  const auto write = [&](const TRect& part, TColor below) {
    const SavedCanvas saved(canvas);
    canvas.IntersectClipRect(part);
    canvas.Font().SetColor(ColorToRGB(below) ^ 0xFFFFFF);
    canvas.TextOut(x, y, text);
  };
  write(rect, unused_color_);
  write(used, used_color_);
}

}  // namespace quillbox
