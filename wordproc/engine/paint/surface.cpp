#include "wordproc/engine/paint/surface.h"

#include <cmath>
#include <optional>

#include "wordproc/document/defs/characters.h"

namespace quillbox::wp {
namespace {

constexpr double kFarthest = 1 << 29;
constexpr int kDotLength = 2, kDashLength = 6;  // in thicknesses of the line

int Rounded(double value) { return static_cast<int>(std::lround(std::clamp(value, -kFarthest, kFarthest))); }

std::optional<unsigned char> ByteOf(char16_t c, const FontWidths& font) {
  if (c < 128 || (font.symbols && (c < 256 || (c & 0xFF00) == 0xF000))) return static_cast<unsigned char>(c);
  return font.symbols ? std::nullopt : UnicodeToByte(c, CharsetToCodePage(font.spec.charset));
}

// What the code page holds goes out as bytes, which the canvas draws much faster.
void DrawChars(TCanvas& canvas, TPoint corner, std::u16string_view chars, const FontWidths& font,
               std::span<const int> advances) {
  std::string bytes;
  for (size_t start = 0, end = 0; start < chars.size(); start = end) {
    bytes.clear();
    for (; end < chars.size(); ++end) {
      const std::optional<unsigned char> byte = ByteOf(chars[end], font);
      if (byte ? bytes.size() != end - start : !bytes.empty()) break;
      if (byte) bytes += static_cast<char>(*byte);
    }
    const std::span<const int> widths = advances.subspan(start, end - start);
    if (bytes.empty())
      canvas.WideTextOut(corner.x, corner.y, chars.substr(start, end - start), widths);
    else
      canvas.TextOutSpaced(corner.x, corner.y, bytes, widths);
    for (const int width : widths) corner.x += width;
  }
}

}  // namespace

Surface Surface::Moved(int dx, int dy) const {
  Surface moved = *this;
  moved.shift_ = shift_ + TPoint{dx, dy};
  return moved;
}

TPoint Surface::ToDevice(TPoint point) const {
  return origin_ +
         TPoint{Rounded((1.0 * point.x + shift_.x) * scale_x_), Rounded((1.0 * point.y + shift_.y) * scale_y_)};
}

TRect Surface::ToDevice(const TRect& rect) const {
  const TPoint from = ToDevice(rect.TopLeft()), to = ToDevice(rect.BottomRight());
  return {from.x, from.y, to.x, to.y};
}

TRect Surface::Visible() const {
  const TRect clip = canvas_.ClipRect().Offset(-origin_.x, -origin_.y).Inflated(1, 1);
  const TRect visible{Rounded(clip.left / scale_x_), Rounded(clip.top / scale_y_), Rounded(clip.right / scale_x_),
                      Rounded(clip.bottom / scale_y_)};
  return visible.Offset(-shift_.x, -shift_.y);
}

int Surface::Pixel() const {
  const double device_pixels = canvas_.IsPrinter() ? 1.0 * canvas_.PixelsPerInchY() / kScreenPixelsPerInch : 1;
  return std::max(Rounded(device_pixels / scale_y_), 1);
}

void Surface::Fill(const TRect& rect, TColor color) const {
  if (rect.Empty()) return;
  canvas_.Brush().SetColor(color);
  canvas_.FillRect(ToDevice(rect));
}

void Surface::Rule(const TRect& rect, TColor color, TPenStyle style) const {
  TRect bar = ToDevice(rect);
  const bool level = rect.Width() >= rect.Height();
  const int thickness = std::max(Rounded(level ? rect.Height() * scale_y_ : rect.Width() * scale_x_), 1);
  (level ? bar.bottom : bar.right) = (level ? bar.top : bar.left) + thickness;
  canvas_.Brush().SetColor(color);
  if (style == psSolid) return canvas_.FillRect(bar);

  const TRect clip = canvas_.ClipRect();
  const int mark = thickness * (style == psDash ? kDashLength : kDotLength), period = mark + thickness * kDotLength;
  const int start = level ? bar.left : bar.top;
  const int end = level ? std::min(bar.right, clip.right) : std::min(bar.bottom, clip.bottom);
  const int unseen = std::max((level ? clip.left : clip.top) - start, 0);
  for (int at = start + unseen - unseen % period; at < end; at += period) {
    const int to = std::min(at + mark, end);
    canvas_.FillRect(level ? TRect{at, bar.top, to, bar.bottom} : TRect{bar.left, at, bar.right, to});
  }
}

void Surface::Frame(const TRect& rect, TColor color, int thickness) const {
  Rule({rect.left, rect.top, rect.right, rect.top + thickness}, color);
  Rule({rect.left, rect.bottom - thickness, rect.right, rect.bottom}, color);
  Rule({rect.left, rect.top, rect.left + thickness, rect.bottom}, color);
  Rule({rect.right - thickness, rect.top, rect.right, rect.bottom}, color);
}

void Surface::Line(TPoint from, TPoint to, TColor color) const {
  canvas_.Pen().SetStyle(psSolid);
  canvas_.Pen().SetWidth(1);
  canvas_.Pen().SetColor(color);
  canvas_.Polyline(std::array{ToDevice(from), ToDevice(to)});
}

void Surface::Text(TPoint baseline, std::u16string_view chars, const FontWidths& font, TColor color,
                   std::span<const int> advances) const {
  std::vector<int> own_advances;
  if (advances.size() != chars.size()) {
    for (const char16_t c : chars) own_advances.push_back(font.Advance(c));
    advances = own_advances;
  }
  TFont& face = canvas_.Font();
  face.SetName(font.spec.name);
  face.SetHeight(font.spec.height);
  face.SetStyle((font.spec.bold ? fsBold : 0U) | (font.spec.italic ? fsItalic : 0U));
  face.SetCharset(font.spec.charset);
  face.SetPitch(fpDefault);
  face.SetOrientation(0);
  face.SetColor(color);
  canvas_.Brush().SetStyle(bsClear);
  const TPoint up{0, face.Metrics().ascent};
  if (scale_x_ == 1 && scale_y_ == 1) return DrawChars(canvas_, ToDevice(baseline) - up, chars, font, advances);

  const SavedCanvas saved(canvas_);
  const TPoint origin = canvas_.GetOrigin() + ToDevice(baseline);
  canvas_.SetOrigin(origin.x, origin.y);
  canvas_.SetScale(scale_x_, scale_y_);
  DrawChars(canvas_, TPoint{} - up, chars, font, advances);
}

}  // namespace quillbox::wp
