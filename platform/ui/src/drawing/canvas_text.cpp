#include <cmath>
#include <numbers>
#include <numeric>

#include "platform/ui/src/bridge.h"
#include "platform/ui/src/drawing/qt_canvas.h"
#include "platform/ui/src/drawing/qt_paths.h"

namespace quillbox {

const FontFace& PainterCanvas::Face() {
  const FontSpec spec = font_.Spec();
  const unsigned generation = FaceGeneration();
  if (!face_ || face_generation_ != generation || face_spec_ != spec) {
    face_ = &FaceOf(spec);
    face_spec_ = spec;
    face_generation_ = generation;
  }
  return *face_;
}

// Each character stands where the sum of the whole widths before it puts it, so what
// is drawn is as wide as what was measured.
void PainterCanvas::DrawChars(int x, int y, std::string_view text, std::span<const int> advances, bool underlined) {
  const Stroke stroke(*this);
  if (text.empty()) return;
  const FontFace& face = Face();
  const FontMetrics& metrics = font_.Metrics();  // a test may have put its own widths here
  if (IsRecording()) {
    std::u16string characters;
    std::vector<int> widths(advances.begin(), advances.end());
    for (const unsigned char byte : text) {
      if (widths.size() == characters.size()) widths.push_back(metrics.widths[byte]);
      characters += std::max(face.characters[byte], u' ');
    }
    return DrawWideChars(x, y, characters, widths, underlined);
  }
  const TPoint at = ToDevice({x, y});
  const bool plain = state_.mapping == Mapping::Pixels && font_.GetOrientation() == 0;
  if (plain) {
    const QRect clip = state_.clip.area.boundingRect();
    if (at.y > clip.bottom() || at.y + metrics.height < clip.top() || at.x > clip.right()) return;
  } else {
    // Angles are counted from the x axis towards smaller y, so they turn the other
    // way round where y grows upwards.
    const double degrees = font_.GetOrientation() / 10.0 * -Downwards();
    painter_.save();
    painter_.translate(at.x, at.y);
    painter_.rotate(degrees);
    painter_.scale(GetScale().x, GetScale().y);
  }
  const int left = plain ? at.x : 0;
  const int base_line = (plain ? at.y : 0) + metrics.ascent;

  const QColor color = ToQColor(font_.GetColor());
  painter_.setPen(color);
  QGlyphRun run;
  int width = 0;
  for (size_t source = 0; source < face.fonts.size(); ++source) {
    glyphs_.clear();
    places_.clear();
    bool others = false;
    width = 0;
    for (size_t i = 0; i < text.size(); ++i) {
      const auto byte = static_cast<unsigned char>(text[i]);
      if (face.source[byte] == source) {
        glyphs_.push_back(face.glyphs[byte]);
        places_.emplace_back(width, 0);
      } else if (face.source[byte] != FontFace::kNoGlyph) {
        others = true;
      }
      width += i < advances.size() ? advances[i] : metrics.widths[byte];
    }
    if (!glyphs_.empty()) {
      run.setRawFont(face.fonts[source]);
      run.setRawData(glyphs_.data(), places_.data(), static_cast<int>(glyphs_.size()));
      painter_.drawGlyphRun(QPointF(left, base_line), run);
    }
    if (!others) break;
  }
  if (underlined || (font_.GetStyle() & fsUnderline)) {
    painter_.fillRect(QRect(left, base_line + face.underline, width, face.line_width), color);
  }
  if (font_.GetStyle() & fsStrikeOut) {
    painter_.fillRect(QRect(left, base_line - face.strike_out, width, face.line_width), color);
  }
  if (!plain) painter_.restore();
}

void PainterCanvas::DrawWideChars(int x, int y, std::u16string_view text, std::span<const int> advances,
                                  bool underlined) {
  const double degrees = font_.GetOrientation() / 10.0 * Downwards();
  const double angle = degrees * std::numbers::pi / 180;
  metafile::Text run;
  run.start = TPointF{std::sin(angle), std::cos(angle)} * font_.Metrics().ascent;
  run.characters = text;
  run.advances.assign(advances.begin(), advances.begin() + std::ssize(text));
  run.face = {NameForOthers(font_.GetName()), 1.0 * Face().em, degrees, 1,
              font_.GetStyle() | (underlined ? unsigned{fsUnderline} : 0U)};
  if (font_.GetPitch() == fpFixed && !QFontDatabase::hasFamily(InstalledFamily(run.face.name)))
    run.face.name = "Courier New";
  run.color = ColorToRGB(font_.GetColor());
  PutText(metafile::Placement{TPointF::Of(ToDevice({x, y})), GetScale().x, GetScale().y}(run));
}

void PainterCanvas::WideTextOut(int x, int y, std::u16string_view text, std::span<const int> advances) {
  const Stroke stroke(*this);
  std::vector<int> widths(advances.begin(), advances.begin() + std::min(std::ssize(advances), std::ssize(text)));
  for (size_t i = widths.size(); i < text.size(); ++i) widths.push_back(WideTextWidth(text.substr(i, 1)));
  const int width = std::accumulate(widths.begin(), widths.end(), 0);
  FillTextGround(x, y, width);
  if (!text.empty()) DrawWideChars(x, y, text, widths, false);
  position_ = {x + width, y};
}

void PainterCanvas::FillTextGround(int x, int y, int width) {
  if (brush_.GetStyle() == bsClear || width <= 0) return;
  const int height = font_.Metrics().height;
  const int down = Downwards() * height;
  if (font_.GetOrientation() == 0) return FillRect({x, y, x + width, y + down});
  const double angle = font_.GetOrientation() * std::numbers::pi / 1800;
  const double along_x = std::cos(angle), along_y = -std::sin(angle);
  const double across_x = -along_y * Downwards();
  const double across_y = along_x * Downwards();
  QPolygonF ground;
  for (const auto& [a, b] : {std::pair{0, 0}, {width, 0}, {width, height}, {0, height}}) {
    const TPoint corner{x + static_cast<int>(std::lround(along_x * a + across_x * b)),
                        y + static_cast<int>(std::lround(along_y * a + across_y * b))};
    ground << ToQPoint(ToDevice(corner));
  }
  painter_.setPen(Qt::NoPen);
  painter_.setBrush(FillBrush());
  painter_.drawPolygon(ground);
}

void PainterCanvas::TextOut(int x, int y, std::string_view text) {
  const Stroke stroke(*this);
  const int width = TextWidth(text);
  FillTextGround(x, y, width);
  DrawChars(x, y, text, {}, false);
  position_ = {x + width, y};
}

void PainterCanvas::TextOutSpaced(int x, int y, std::string_view text, std::span<const int> advances) {
  const Stroke stroke(*this);
  int width = 0;
  for (const int advance : advances) width += advance;
  FillTextGround(x, y, width);
  DrawChars(x, y, text, advances, false);
}

void PainterCanvas::TextRect(const TRect& rect, int x, int y, std::string_view text) {
  const Stroke stroke(*this);
  if (brush_.GetStyle() != bsClear) FillRect(rect);
  if (text.empty()) return;
  const TSize size = TextExtent(text);
  const bool inside = font_.GetOrientation() == 0 && state_.mapping == Mapping::Pixels && x >= rect.left &&
                      y >= rect.top && x + size.cx <= rect.right && y + size.cy <= rect.bottom;
  if (inside) return DrawChars(x, y, text, {}, false);
  const SavedCanvas saved(*this);
  IntersectClipRect(rect);
  DrawChars(x, y, text, {}, false);
}

}  // namespace quillbox
