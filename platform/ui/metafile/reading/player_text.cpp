// Texts: from the place, alignment and font of a record to a base line with advances.
#include <cmath>
#include <numbers>
#include <numeric>

#include "platform/base/ansi.h"
#include "platform/ui/charsets.h"
#include "platform/ui/metafile/reading/player.h"

namespace quillbox::metafile {
namespace {

constexpr int kMeasuredHeight = 200;
constexpr double kRadians = std::numbers::pi / 180;

// A font of signs has them in the place of bytes, or of the private characters from 0xF000.
void TranslateSigns(Text& text) {
  const std::string name = LowerCase(text.face.name);
  if (name != "symbol" && !name.starts_with("wingdings")) return;
  for (char16_t& character : text.characters)
    if (character >> 8 == 0 || character >> 8 == 0xF0)
      character = FontByteToUnicode(static_cast<char>(character), name, kSymbolCharset);
  text.face.name = "DejaVu Sans";
}

// Stand-ins are never quite as wide as the font that was meant; only a clear difference is a wish.
double StretchOf(double wanted_width, double usual_width) {
  const double stretch = wanted_width / usual_width;
  return wanted_width > 0 && usual_width > 0 && (stretch < 0.75 || stretch > 1.33) ? std::clamp(stretch, 0.25, 4.0)
                                                                                   : 1;
}

}  // namespace

// Each font that is measured stays in memory, so a file may name only so many.
FontSpec Player::MeasuredFont() {
  constexpr size_t kMostFonts = 64;
  if (font_names_.size() < kMostFonts && !now.font.name.empty()) font_names_.insert(now.font.name);
  return {font_names_.contains(now.font.name) ? now.font.name : FontObject().name, -kMeasuredHeight,
          (now.font.style & fsBold) != 0, (now.font.style & fsItalic) != 0};
}

void Player::PutText(TextCall call) {
  if (call.options & kTextOpaque) Fill(TPath().AddRect(call.box), {now.ground_color});
  const Matrix m = ToDrawing();
  const double scale_x = std::hypot(m.xx, m.xy), scale_y = std::hypot(m.yx, m.yy);
  if (call.characters.empty() || scale_x == 0 || scale_y == 0) return;
  constexpr int kCharacterWork = 100;
  Spend(kCharacterWork * std::ssize(call.characters));

  const FontSpec font = MeasuredFont();
  const FontMetrics& metrics = Measurer().Metrics(font);
  const double height = now.font.height == 0 ? FontObject().height : now.font.height * scale_y;
  const double zoom = height < 0 ? -height / kMeasuredHeight : height / std::max(1, metrics.height);
  const bool mirrored = m.xx * m.yy - m.xy * m.yx < 0;
  const double turned = m.xy == 0 ? 0 : std::atan2(-m.xy, m.xx) / kRadians;
  Text text{{},
            std::move(call.characters),
            std::move(call.advances),
            {font.name, zoom * kMeasuredHeight, turned + (mirrored ? -now.font.degrees : now.font.degrees),
             StretchOf(std::abs(now.font.width) * scale_x, metrics.Width("x") * zoom), now.font.style},
            now.text_color};
  TranslateSigns(text);
  if (text.advances.size() != text.characters.size()) text.advances.clear();
  for (double& advance : text.advances) advance *= scale_x;
  for (size_t i = text.advances.size(); i < text.characters.size(); ++i)
    text.advances.push_back(Measurer().WideWidth(font, text.characters[i]) * zoom * text.face.stretch);

  const double width = std::accumulate(text.advances.begin(), text.advances.end(), 0.0);
  const TPointF along{std::cos(text.face.degrees * kRadians), -std::sin(text.face.degrees * kRadians)};
  const TPointF ascent = TPointF{along.y, -along.x} * (metrics.ascent * zoom);
  const TPointF descent = TPointF{-along.y, along.x} * (metrics.descent * zoom);
  const unsigned sideways = now.text_align & kAlignCentre, upright = now.text_align & kAlignBaseLine;
  text.start = m(now.text_align & kAlignAtPen ? now.position : call.at);
  text.start = text.start - along * (sideways == kAlignCentre ? width / 2 : sideways == kAlignRight ? width : 0);
  if (upright != kAlignBaseLine) text.start = text.start - (upright == kAlignBottom ? descent : ascent);
  if ((now.text_align & kAlignAtPen) && sideways == 0) now.position.x += width / scale_x;

  const std::shared_ptr<const ClipPaths> clip = now.clip;
  if (call.options & kTextClipped) ClipToRect(call.box, kClipAnd);
  if (now.opaque_ground) {
    const TPointF end = text.start + along * width;
    const TPointF ground[] = {text.start + ascent, end + ascent, end + descent, text.start + descent};
    Add(Shape{TPath().AddPolygon(ground), {}, Filling{now.ground_color}});
  }
  Add(std::move(text));
  now.clip = clip;
}

}  // namespace quillbox::metafile
