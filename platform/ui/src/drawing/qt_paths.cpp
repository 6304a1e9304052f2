#include "platform/ui/src/drawing/qt_paths.h"

#include "platform/ui/src/bridge.h"

namespace quillbox {
namespace {

// In the order of our own enumerations.
constexpr Qt::BrushStyle kBrushStyles[] = {Qt::SolidPattern, Qt::NoBrush,         Qt::HorPattern,
                                           Qt::VerPattern,   Qt::FDiagPattern,    Qt::BDiagPattern,
                                           Qt::CrossPattern, Qt::DiagCrossPattern};
constexpr Qt::PenCapStyle kCaps[] = {Qt::RoundCap, Qt::SquareCap, Qt::FlatCap};
constexpr QPainter::CompositionMode kCompositions[] = {
    QPainter::CompositionMode_SourceOver, QPainter::RasterOp_SourceXorDestination,
    QPainter::RasterOp_SourceAndDestination, QPainter::RasterOp_SourceOrDestination};

template <class Ours, class Theirs, size_t N>
std::optional<Ours> Find(const Theirs (&table)[N], Theirs value) {
  const Theirs* found = std::find(table, table + N, value);
  if (found == table + N) return std::nullopt;
  return static_cast<Ours>(found - table);
}

QList<qreal> Dashes(TPenStyle style) {
  const std::span<const int> pattern = metafile::DashPattern(style);
  return {pattern.begin(), pattern.end()};
}

// The toolkit counts in whole numbers inside; what lies further out is never seen.
QPointF Bounded(TPointF p) {
  constexpr double kFarthest = 1 << 22;
  const auto bound = [&](double v) { return std::isnan(v) ? 0 : std::clamp(v, -kFarthest, kFarthest); };
  return {bound(p.x), bound(p.y)};
}

}  // namespace

QPainterPath ToQPath(const TPath& path) {
  QPainterPath result;
  result.setFillRule(path.Winding ? Qt::WindingFill : Qt::OddEvenFill);
  const std::span<const TPath::Step> steps = path.Steps();
  for (size_t i = 0; i < steps.size(); ++i) {
    const QPointF to = Bounded(steps[i].to);
    switch (steps[i].kind) {
      case TPath::Kind::Move: result.moveTo(to); break;
      case TPath::Kind::Line: result.lineTo(to); break;
      case TPath::Kind::Curve: result.cubicTo(Bounded(steps[i - 2].to), Bounded(steps[i - 1].to), to); break;
      case TPath::Kind::Close: result.closeSubpath(); break;
      case TPath::Kind::Control: break;
    }
  }
  return result;
}

// For the toolkit a figure that ends where it began is closed.
TPath FromQPath(const QPainterPath& path) {
  TPath result;
  result.Winding = path.fillRule() == Qt::WindingFill;
  const auto at = [&](int i) { return FromQPointF(path.elementAt(i)); };
  TPointF start;
  for (int i = 0; i < path.elementCount(); ++i) {
    if (path.elementAt(i).isMoveTo()) {
      result.MoveTo(start = at(i));
      continue;
    }
    const bool curve = path.elementAt(i).isCurveTo();
    if (curve) i += 2;
    const bool closes = at(i) == start && (i + 1 == path.elementCount() || path.elementAt(i + 1).isMoveTo());
    if (curve)
      result.CurveTo(at(i - 2), at(i - 1), at(i));
    else if (!closes)
      result.LineTo(at(i));
    if (closes) result.Close();
  }
  return result;
}

QColor ToQColor(TColor color, int opacity) {
  QColor result = ToQColor(color);
  if (color != clNone) result.setAlpha(std::clamp(opacity, 0, kOpaque));
  return result;
}

QPen ToQPen(const metafile::Outline& outline) {
  if (outline.style == psClear) return Qt::NoPen;
  QPen pen(ToQColor(outline.color, outline.opacity), outline.width, Qt::SolidLine, kCaps[outline.end],
           outline.round_corners ? Qt::RoundJoin : Qt::MiterJoin);
  if (!metafile::DashPattern(outline.style).empty()) {
    pen.setDashPattern(Dashes(outline.style));
    pen.setCapStyle(Qt::FlatCap);  // other ends would close the gaps
  }
  return pen;
}

metafile::Outline FromQPen(const QPen& pen) {
  metafile::Outline outline;
  outline.color = FromQColor(pen.color());
  outline.opacity = pen.color().alpha();
  outline.width = pen.widthF();
  outline.end = Find<TPenEndStyle>(kCaps, pen.capStyle()).value_or(esRound);
  outline.round_corners = pen.joinStyle() == Qt::RoundJoin;
  if (pen.style() == Qt::SolidLine) return outline;
  outline.style = psDot;
  for (const TPenStyle style : {psDash, psDashDot, psDashDotDot, psSmallDots})
    if (pen.dashPattern() == Dashes(style)) outline.style = style;
  return outline;
}

QBrush ToQBrush(const metafile::Filling& filling) {
  return {ToQColor(filling.color, filling.opacity), kBrushStyles[filling.style]};
}

std::optional<metafile::Filling> FromQBrush(const QBrush& brush) {
  const auto style = Find<TBrushStyle>(kBrushStyles, brush.style());
  if (!style) return std::nullopt;
  return metafile::Filling{FromQColor(brush.color()), *style, brush.color().alpha()};
}

QPainter::CompositionMode ToComposition(TCopyMode mode) { return kCompositions[mode]; }

TCopyMode FromComposition(QPainter::CompositionMode mode) {
  return Find<TCopyMode>(kCompositions, mode).value_or(cmSrcCopy);
}

}  // namespace quillbox
