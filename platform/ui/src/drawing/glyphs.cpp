#include <cmath>
#include <map>
#include <tuple>

#include "platform/ui/glyph_drawing.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/pictures/bitmap_impl.h"

// The program's pictures for buttons and menus: lines of one width on a field of
// 16 x 16, drawn at the size that is asked for. glyph_drawing.h explains the letters.
namespace quillbox {
namespace {

struct Glyph {
  const char* name;
  const char* drawing;
};

constexpr Glyph kGlyphs[] = {
    // Files
    {"new", "M9.5 1.5 L3.5 1.5 L3.5 14.5 L12.5 14.5 L12.5 4.5 Z M9.5 1.5 L9.5 4.5 L12.5 4.5"},
    {"open", "M1.5 13.5 L1.5 2.5 L6 2.5 L7.5 4.5 L12.5 4.5 L12.5 6.5 M1.5 13.5 L4 6.5 L15 6.5 L12.5 13.5 Z"},
    {"save",
     "M2.5 2.5 L11.5 2.5 L13.5 4.5 L13.5 13.5 L2.5 13.5 Z M5 2.5 L5 6 L10.5 6 L10.5 2.5 M4.5 13.5 L4.5 9 L11.5 9 "
     "L11.5 13.5"},
    {"print",
     "M4.5 6 L4.5 1.5 L11.5 1.5 L11.5 6 M4.5 11.5 L1.5 11.5 L1.5 6 L14.5 6 L14.5 11.5 L11.5 11.5 M4.5 9.5 L11.5 "
     "9.5 L11.5 14.5 L4.5 14.5 Z"},
    {"export", "M10.5 9.5 L10.5 14.5 L2.5 14.5 L2.5 3.5 L6.5 3.5 M7 9 L14 2 M9.5 1.5 L14.5 1.5 L14.5 6.5"},
    {"import", "M10.5 9.5 L10.5 14.5 L2.5 14.5 L2.5 3.5 L6.5 3.5 M14.5 1.5 L7.5 8.5 M7.5 4 L7.5 8.5 L12 8.5"},
    {"folder", "M1.5 13.5 L1.5 2.5 L6 2.5 L7.5 4.5 L14.5 4.5 L14.5 13.5 Z"},
    {"newfolder",
     "M9 13.5 L1.5 13.5 L1.5 2.5 L6 2.5 L7.5 4.5 L14.5 4.5 L14.5 8 M12.5 10 L12.5 15 M10 12.5 L15 12.5"},
    {"home", "M1.5 8 L8 2 L14.5 8 M3.5 6.5 L3.5 14 L12.5 14 L12.5 6.5 M6.5 14 L6.5 9.5 L9.5 9.5 L9.5 14"},
    {"computer", "R1.5 2.5 13 8.5 1 M8 11 L8 13.5 M4.5 13.5 L11.5 13.5"},
    // Editing
    {"cut", "O4 12 2 O12 12 2 M5.2 10.4 L11.5 1.5 M10.8 10.4 L4.5 1.5"},
    {"copy", "R5.5 5.5 9 9 1 M3.5 10.5 L1.5 10.5 L1.5 1.5 L10.5 1.5 L10.5 3.5"},
    {"paste",
     "M5.5 2.5 L2.5 2.5 L2.5 14.5 L13.5 14.5 L13.5 2.5 L10.5 2.5 R5.5 1.5 5 2.5 0.5 M5 7.5 L11 7.5 M5 10.5 L11 "
     "10.5"},
    {"undo", "M5 2.5 L2 5.5 L5 8.5 M2 5.5 L9.5 5.5 C12.3 5.5 14 7.2 14 9.5 C14 11.8 12.3 13.5 9.5 13.5 L6 13.5"},
    {"redo", "M11 2.5 L14 5.5 L11 8.5 M14 5.5 L6.5 5.5 C3.7 5.5 2 7.2 2 9.5 C2 11.8 3.7 13.5 6.5 13.5 L10 13.5"},
    {"edit", "M2 14 L2.8 10.7 L11 2.5 L13.5 5 L5.3 13.2 Z M9.3 4.2 L11.8 6.7"},
    {"add", "M8 2.5 L8 13.5 M2.5 8 L13.5 8"},
    {"remove", "M2.5 8 L13.5 8"},
    {"delete",
     "M2.5 4 L13.5 4 M6 4 L6 1.5 L10 1.5 L10 4 M4 4 L4.6 14.5 L11.4 14.5 L12 4 M6.7 6.8 L6.9 11.7 M9.3 6.8 L9.1 "
     "11.7"},
    {"close", "M3.5 3.5 L12.5 12.5 M12.5 3.5 L3.5 12.5"},
    {"check", "M2.5 8.5 L6 12 L13.5 4"},
    {"up", "M8 13.5 L8 2.5 M3.5 7 L8 2.5 L12.5 7"},
    {"down", "M8 2.5 L8 13.5 M3.5 9 L8 13.5 L12.5 9"},
    {"first", "M3 3.5 L3 12.5 M13.5 8 L6 8 M10 4 L6 8 L10 12"},
    {"last", "M13 3.5 L13 12.5 M2.5 8 L10 8 M6 4 L10 8 L6 12"},
    {"left", "M13.5 8 L2.5 8 M7 3.5 L2.5 8 L7 12.5"},
    {"right", "M2.5 8 L13.5 8 M9 3.5 L13.5 8 L9 12.5"},
    // Looking
    {"find", "O6.5 6.5 4.5 M10 10 L14.5 14.5"},
    {"zoomin", "O6.5 6.5 4.5 M10 10 L14.5 14.5 M6.5 4.5 L6.5 8.5 M4.5 6.5 L8.5 6.5"},
    {"zoomout", "O6.5 6.5 4.5 M10 10 L14.5 14.5 M4.5 6.5 L8.5 6.5"},
    {"filter", "M1.5 2.5 L14.5 2.5 L9.5 8.5 L9.5 13.5 L6.5 11.5 L6.5 8.5 Z"},
    {"sort", "M4.5 2.5 L4.5 13.5 M2 11 L4.5 13.5 L7 11 M8.5 3.5 L14.5 3.5 M8.5 7.5 L13 7.5 M8.5 11.5 L11.5 11.5"},
    {"columns", "R1.5 2.5 13 11 1 M1.5 5.5 L14.5 5.5 M6 5.5 L6 13.5 M10.5 5.5 L10.5 13.5"},
    {"refresh",
     "M13.5 5.5 C12.5 3.5 10.5 2.2 8 2.2 C4.8 2.2 2.2 4.8 2.2 8 C2.2 11.2 4.8 13.8 8 13.8 C10.5 13.8 12.7 12.2 "
     "13.5 10 M13.8 1.8 L13.8 5.7 L9.9 5.7"},
    {"list", "M2.5 3.5 L3 3.5 M2.5 8 L3 8 M2.5 12.5 L3 12.5 M6 3.5 L14 3.5 M6 8 L14 8 M6 12.5 L14 12.5"},
    // Analysis
    {"chart", "M1.5 1.5 L1.5 14.5 L14.5 14.5 R3.5 8.5 2 4 0 R7.5 5.5 2 7 0 R11.5 2.5 2 10 0"},
    {"heatmap",
     "R1.5 1.5 13 13 0 R1.5 1.5 4 4 0 F R10.5 1.5 4 4 0 F R6 6 4 4 0 F R1.5 10.5 4 4 0 F R10.5 10.5 4 4 0 F"},
    {"scatter",
     "M1.5 8.5 L14.5 8.5 M7.5 1.5 L7.5 14.5 D3.5 4.5 1.4 D11 3 1.4 D13.3 5.6 1.4 D4 12.3 1.4 D11.5 12 1.4"},
    {"classify", "M2 14 L14 2 D3 3.5 1.4 D7.5 2.8 1.4 D3.3 8 1.4 O12.7 8.5 1.4 O8.5 12.8 1.4 O13 13 1.4"},
    {"exchange", "M2 5 L13.5 5 M10.5 2 L13.5 5 L10.5 8 M14 11 L2.5 11 M5.5 8 L2.5 11 L5.5 14"},
    {"cube", "M8 1.5 L14 4.5 L14 11.5 L8 14.5 L2 11.5 L2 4.5 Z M2 4.5 L8 7.5 L14 4.5 M8 7.5 L8 14.5"},
    {"walls",
     "M1.5 14.5 L1.5 5.5 L5.5 1.5 L14.5 1.5 L14.5 10.5 L10.5 14.5 Z M5.5 1.5 L5.5 10.5 L14.5 10.5 M5.5 10.5 L1.5 "
     "14.5"},
    {"rotate",
     "M8 1.5 L8 8 M11 4.3 C13 4.9 14.5 6 14.5 7.7 C14.5 9.4 13 10.7 10.5 11.2 M5 4.3 C3 4.9 1.5 6 1.5 7.7 C1.5 9.8 "
     "4 11.3 7.5 11.5 M5.3 9 L7.8 11.5 L5.3 14"},
    {"zoomreset",
     "M1.5 5.5 L1.5 1.5 L5.5 1.5 M10.5 1.5 L14.5 1.5 L14.5 5.5 M14.5 10.5 L14.5 14.5 L10.5 14.5 M5.5 14.5 L1.5 "
     "14.5 L1.5 10.5 R5.5 5.5 5 5 0"},
    {"table", "R1.5 2.5 13 11 1 M1.5 6.5 L14.5 6.5 M1.5 10 L14.5 10 M6 2.5 L6 13.5"},
    {"tree", "R1.5 1.5 5 3 0.5 R9.5 6.5 5 3 0.5 R9.5 11.5 5 3 0.5 M4 4.5 L4 13 L9.5 13 M4 8 L9.5 8"},
    {"dendrogram",
     "M1.5 2.5 L6.5 2.5 L6.5 6.5 L1.5 6.5 M6.5 4.5 L12.5 4.5 L12.5 11.5 L8.5 11.5 M1.5 9.5 L8.5 9.5 L8.5 13.5 L1.5 "
     "13.5 M12.5 8 L15 8"},
    {"axes",
     "M6.5 9.5 L6.5 1.5 M4.7 3.3 L6.5 1.5 L8.3 3.3 M6.5 9.5 L14.5 9.5 M12.7 7.7 L14.5 9.5 L12.7 11.3 M6.5 9.5 L1.5 "
     "14.5 M1.5 12 L1.5 14.5 L4 14.5"},
    {"shuffle", "R2 2 12 12 2 D5.3 5.3 1 D10.7 5.3 1 D8 8 1 D5.3 10.7 1 D10.7 10.7 1"},
    {"words", "M1.5 12.5 L5 3 L8.5 12.5 M2.8 9 L7.2 9 O12 10 2.5 M14.5 7 L14.5 12.5"},
    {"context", "M1.5 3.5 L14.5 3.5 M1.5 12.5 L14.5 12.5 R5.5 6 5 4 0.5 M1.5 8 L3.5 8 M12.5 8 L14.5 8"},
    {"book",
     "M8 4 C6.5 2.7 4 2.3 1.5 2.5 L1.5 12.5 C4 12.3 6.5 12.7 8 14 C9.5 12.7 12 12.3 14.5 12.5 L14.5 2.5 C12 2.3 "
     "9.5 2.7 8 4 Z M8 4 L8 14"},
    {"run", "M4.5 2.5 L12.5 8 L4.5 13.5 Z F"},
    {"stop", "R3.5 3.5 9 9 1 F"},
    // Program
    {"settings", "M1.5 4.5 L8 4.5 M12 4.5 L14.5 4.5 O10 4.5 2 M1.5 11.5 L4 11.5 M8 11.5 L14.5 11.5 O6 11.5 2"},
    {"help", "O8 8 6.5 M6 6.2 C6 3.6 10 3.6 10 6.2 C10 7.8 8 7.8 8 9.4 D8 11.6 0.8"},
    {"info", "O8 8 6.5 M8 7.3 L8 11.5 D8 4.8 0.8"},
    {"warning", "M8 1.8 L15 14 L1 14 Z M8 6 L8 10 D8 12 0.7"},
    {"error", "O8 8 6.5 M5.5 5.5 L10.5 10.5 M10.5 5.5 L5.5 10.5"},
    {"user", "O8 5 3 M2.5 14.5 C2.5 8.8 13.5 8.8 13.5 14.5"},
    {"dot", "D8 8 1.8"},
    {"more", "D3 8 1.2 D8 8 1.2 D13 8 1.2"},
    {"note",
     "M13.5 9.5 L13.5 2.5 L2.5 2.5 L2.5 13.5 L9.5 13.5 Z M9.5 13.5 L9.5 9.5 L13.5 9.5 M5 5.5 L11 5.5 M5 8 L8 8"},
    {"link",
     "M7 4.5 L8.7 2.8 C11.2 0.3 15.4 4.5 12.9 7 L10.8 9.1 M9 11.5 L7.3 13.2 C4.8 15.7 0.6 11.5 3.1 9 L5.2 6.9 M6 "
     "10 L10 6"},
};

class GlyphPainter {
 public:
  GlyphPainter(QPainter& painter, const QColor& color) : painter_(painter), color_(color) {}

  void Draw(const char* drawing) {
    text_ = drawing;
    while (*text_) {
      const char command = *text_++;
      switch (command) {
        case 'M':
          Stroke();
          path_.moveTo(Point());
          break;
        case 'L': path_.lineTo(Point()); break;
        case 'C': {
          const QPointF a = Point(), b = Point(), c = Point();
          path_.cubicTo(a, b, c);
          break;
        }
        case 'Z': path_.closeSubpath(); break;
        case 'O': {
          Stroke();
          const QPointF middle = Point();
          const double r = Number();
          path_.addEllipse(middle, r, r);
          break;
        }
        case 'R': {
          Stroke();
          const QPointF corner = Point();
          const double width = Number(), height = Number(), r = Number();
          path_.addRoundedRect(QRectF(corner, QSizeF(width, height)), r, r);
          break;
        }
        case 'D': {
          Stroke();
          const QPointF middle = Point();
          const double r = Number();
          painter_.setPen(Qt::NoPen);
          painter_.setBrush(color_);
          painter_.drawEllipse(middle, r, r);
          break;
        }
        case 'F': painter_.fillPath(path_, color_); break;
        case 'W':
          Stroke();
          width_ = Number();
          break;
        case 'P':
          Stroke();
          color_.setAlphaF(static_cast<float>(Number()));
          break;
        default: break;
      }
    }
    Stroke();
  }

 private:
  void Stroke() {
    if (!path_.isEmpty())
      painter_.strokePath(path_, QPen(color_, width_, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    path_ = QPainterPath();
  }
  double Number() {
    char* end = nullptr;
    double value = 0;
    // Digits and one point only: no locale has a say.
    while (*text_ == ' ') ++text_;
    value = std::strtol(text_, &end, 10);
    if (*end == '.') {
      double place = 0.1;
      for (++end; *end >= '0' && *end <= '9'; ++end, place /= 10) value += (*end - '0') * place;
    }
    text_ = end;
    return value;
  }
  QPointF Point() {
    const double x = Number();
    return {x, Number()};
  }

  QPainter& painter_;
  QColor color_;
  double width_ = 1.15;
  QPainterPath path_;
  const char* text_ = nullptr;
};

QImage Render(const char* drawing, int size, const QColor& color) {
  QImage image(size, size, QImage::Format_ARGB32_Premultiplied);
  image.fill(Qt::transparent);
  QPainter painter(&image);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.scale(size / 16.0, size / 16.0);
  GlyphPainter(painter, color).Draw(drawing);
  return image;
}

}  // namespace

TBitmap DrawnGlyph(const char* drawing, int size, TColor color) {
  TBitmap bitmap;
  if (size <= 0) return bitmap;
  SetQImage(bitmap, Render(drawing, size, ToQColor(ColorToRGB(color))));
  bitmap.impl().sharp = Render(drawing, 2 * size, ToQColor(ColorToRGB(color)));
  return bitmap;
}

TBitmap NamedGlyph(const std::string& name, int size, TColor color) {
  static std::map<std::tuple<std::string, int, TColor>, TBitmap> drawn;
  const TColor rgb = ColorToRGB(color);
  const auto key = std::make_tuple(name, size, rgb);
  const auto found = drawn.find(key);
  if (found != drawn.end()) return found->second;
  TBitmap bitmap;
  for (const Glyph& glyph : kGlyphs) {
    if (name == glyph.name) bitmap = DrawnGlyph(glyph.drawing, size, rgb);
  }
  if (!bitmap.Empty()) drawn.emplace(key, bitmap);
  return bitmap;
}

std::vector<std::string> GlyphNames() {
  std::vector<std::string> names;
  for (const Glyph& glyph : kGlyphs) names.push_back(glyph.name);
  return names;
}

// A quill that stands in a box, on a tile.
TBitmap ProgramIcon(int size) {
  constexpr const char* kQuill =
      "M13.4 2.4 C9.2 2.6 6.9 5 6.9 8.4 C10.6 8.6 12.9 6.2 13.4 2.4 Z F M7.4 7.9 L5.6 11";
  constexpr const char* kBox = "M4.4 8.5 L3 8.5 L3 13.2 L11.4 13.2 L11.4 9.8";
  TBitmap icon;
  if (size <= 0) return icon;
  QImage image(size, size, QImage::Format_ARGB32_Premultiplied);
  image.fill(Qt::transparent);
  QPainter painter(&image);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.scale(size / 16.0, size / 16.0);
  painter.setPen(Qt::NoPen);
  painter.setBrush(QColor(0x24, 0x5C, 0xA8));
  painter.drawRoundedRect(QRectF(0, 0, 16, 16), 3, 3);
  for (const char* drawing : {kBox, kQuill}) GlyphPainter(painter, Qt::white).Draw(drawing);
  painter.end();
  SetQImage(icon, image);
  return icon;
}

}  // namespace quillbox
