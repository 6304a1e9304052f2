// A recorded picture on any canvas.
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/drawing/qt_canvas.h"
#include "platform/ui/src/drawing/qt_paths.h"
#include "platform/ui/src/pictures/bitmap_impl.h"

namespace quillbox {
namespace {

// Neighbours leave no seam between them, and the thinnest rule stays in view.
QRect Snapped(const QRectF& r) {
  const int left = qRound(r.left()), top = qRound(r.top());
  return {left, top, std::max(1, qRound(r.right()) - left), std::max(1, qRound(r.bottom()) - top)};
}

// Thin lines that run along the axes are moved into the middle of their pixels, where they are sharp.
void Sharpen(QPainterPath& path) {
  for (int i = 1; i < path.elementCount(); ++i) {
    const QPainterPath::Element from = path.elementAt(i - 1), to = path.elementAt(i);
    if (!to.isMoveTo() && (!to.isLineTo() || (from.x != to.x && from.y != to.y))) return;
  }
  for (int i = 0; i < path.elementCount(); ++i)
    path.setElementPositionAt(i, std::floor(path.elementAt(i).x) + 0.5, std::floor(path.elementAt(i).y) + 0.5);
}

}  // namespace

void PainterCanvas::Replay(const metafile::Drawing& drawing, const TRect& rect) {
  const QRect place = DeviceRect(rect);
  if (place.isEmpty() || drawing.width <= 0 || drawing.height <= 0) return;
  const Stroke stroke(*this);
  const SavedCanvas saved(*this);
  IntersectClipRect(rect);
  if (state_.clip.area.isEmpty()) return;
  const Clip frame = state_.clip;
  const metafile::Placement placement{FromQPointF(place.topLeft()), place.width() / drawing.width,
                                      place.height() / drawing.height};
  const bool stretched = placement.scale_x != 1 || placement.scale_y != 1;

  const metafile::ClipPaths* clipped_to = nullptr;
  for (const metafile::Item& item : drawing.items) {
    if (item.clip.get() != clipped_to) {
      clipped_to = item.clip.get();
      state_.clip = frame;
      if (clipped_to)
        for (const auto& path : *clipped_to) NarrowClip(path->Mapped(placement));
      ApplyClip();
    }
    if (const auto* shape = std::get_if<metafile::Shape>(&item.what))
      PutShape(placement(*shape), stretched || shape->smooth);
    else if (const auto* text = std::get_if<metafile::Text>(&item.what))
      PutText(placement(*text));
    else
      PutImage(placement(std::get<metafile::Image>(item.what)));
  }
}

void PainterCanvas::PutShape(const metafile::Shape& shape, bool smooth) {
  QPainterPath path = ToQPath(shape.path);
  const double line = shape.outline ? shape.outline->width : 0;
  const QRectF reach = path.controlPointRect().adjusted(-line - 1, -line - 1, line + 1, line + 1);
  if (!reach.intersects(state_.clip.area.boundingRect())) return;
  SetSmoothing(smooth);
  if (shape.filling && !Vector() && shape.path.IsRect())
    Fill(Snapped(path.controlPointRect()), ToQBrush(*shape.filling));
  else if (shape.filling)
    painter_.fillPath(path, ToQBrush(*shape.filling));
  if (!shape.outline) return;

  QPen pen = ToQPen(*shape.outline);
  constexpr double kWidestPen = 4096;
  const double thinnest = IsRecording() ? 0 : std::max(1.0, ppi_x_ / 300.0);
  pen.setWidthF(std::clamp(line, thinnest, kWidestPen));
  if (smooth && !Vector() && line < 1.5) Sharpen(path);
  if (!smooth && WholePixels()) path.translate(-0.5, -0.5);  // unsmoothed, a pen lies right of its line and below
  // Dashes are worked out along the whole line, also where it is not seen.
  constexpr double kMostDashes = 100'000;
  if (pen.style() != Qt::SolidLine && path.length() > kMostDashes * std::max(1.0, line))
    pen.setStyle(Qt::SolidLine);
  painter_.strokePath(path, pen);
}

void PainterCanvas::PutImage(const metafile::Image& image) {
  const QImage pixels = image.pixels->impl().View();
  const TPointF across = image.top_right - image.top_left, down = image.bottom_left - image.top_left;
  const QTransform placed(across.x / pixels.width(), across.y / pixels.width(), down.x / pixels.height(),
                          down.y / pixels.height(), image.top_left.x, image.top_left.y);
  const QRectF area = placed.mapRect(QRectF(pixels.rect()));
  constexpr double kFarthest = 1 << 22;
  if (!QRectF(-kFarthest, -kFarthest, 2 * kFarthest, 2 * kFarthest).contains(area)) return;

  SetSmoothing(false);
  state_.copy_mode = image.mode;
  painter_.setOpacity(image.opacity / double{kOpaque});
  if (across.y == 0 && down.x == 0 && !IsRecording()) {
    const QRect place = Snapped(area);
    const bool smooth = image.mode == cmSrcCopy && place.size() != pixels.size();
    DrawImage(place, pixels, pixels.rect(), across.x < 0, down.y < 0, smooth);
  } else {
    painter_.save();
    if (!printer_) painter_.setCompositionMode(ToComposition(image.mode));
    painter_.setRenderHint(QPainter::SmoothPixmapTransform);
    painter_.setTransform(placed, true);
    painter_.drawImage(0, 0, pixels);
    painter_.restore();
  }
  painter_.setOpacity(1);
}

// Character by character, each from whichever font has it.
void PainterCanvas::PutText(const metafile::Text& text) {
  const metafile::Typeface& face = text.face;
  constexpr double kSmallest = 0.5, kLargest = 20'000, kFarthest = 1 << 22, kMostStretch = 50;
  const bool sound = face.height >= kSmallest && face.height <= kLargest && face.stretch > 1 / kMostStretch &&
                     face.stretch < kMostStretch && std::hypot(text.start.x, text.start.y) < kFarthest;
  if (!sound) return;
  constexpr int kLargestFont = 256;  // larger characters are these, enlarged
  const int pixels = std::clamp(qRound(face.height), 1, kLargestFont);
  // Characters that nearly have a size of their own stand in whole pixels, where they are sharpest.
  constexpr double kNearly = 0.01;
  const bool sharp =
      !Vector() && std::abs(face.height / pixels - 1) < kNearly && std::abs(face.stretch - 1) < kNearly;
  const auto placed = [sharp](double value) { return sharp ? std::round(value) : value; };
  const double zoom = sharp ? 1 : face.height / pixels, zoom_x = sharp ? 1 : zoom * face.stretch;
  const QFont font = ToQFont({face.name, -pixels, (face.style & fsBold) != 0, (face.style & fsItalic) != 0});
  const QColor color = ToQColor(text.color);

  painter_.save();
  painter_.translate(placed(text.start.x), placed(text.start.y));
  painter_.rotate(-face.degrees);
  painter_.scale(zoom_x, zoom);
  painter_.setFont(font);
  painter_.setPen(color);
  const QRectF seen = painter_.clipBoundingRect();
  double x = 0;
  for (size_t i = 0; i < text.characters.size() && std::abs(x) < kFarthest;) {
    const size_t units = QChar::isHighSurrogate(text.characters[i]) && i + 1 < text.characters.size() ? 2 : 1;
    const bool in_view = seen.isEmpty() || (x < seen.right() + pixels && x > seen.left() - 3 * pixels);
    if (text.characters[i] > u' ' && in_view)
      painter_.drawText(QPointF(placed(x), 0),
                        QString::fromUtf16(&text.characters[i], static_cast<qsizetype>(units)));
    for (const size_t end = i + units; i < end; ++i) x += text.advances[i] / zoom_x;
  }
  if (face.style & (fsUnderline | fsStrikeOut)) {
    const QFontMetrics metrics(font);
    const auto rule = [&](int y) {
      painter_.fillRect(QRectF(0, y, std::clamp(x, -kFarthest, kFarthest), metrics.lineWidth()), color);
    };
    if (face.style & fsUnderline) rule(metrics.underlinePos());
    if (face.style & fsStrikeOut) rule(-metrics.strikeOutPos());
  }
  painter_.restore();
}

}  // namespace quillbox
