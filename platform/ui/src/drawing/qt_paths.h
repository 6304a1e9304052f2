#pragma once

#include "platform/ui/metafile/drawing.h"
#include "platform/ui/src/qt_all.h"

// Paths, pens and brushes between their plain form and the toolkit's.
namespace quillbox {

inline QPointF ToQPointF(TPointF p) { return {p.x, p.y}; }
inline TPointF FromQPointF(const QPointF& p) { return {p.x(), p.y()}; }
inline QRectF ToQRectF(const TRectF& r) { return {r.left, r.top, r.Width(), r.Height()}; }

QPainterPath ToQPath(const TPath& path);
TPath FromQPath(const QPainterPath& path);
QColor ToQColor(TColor color, int opacity);
QPen ToQPen(const metafile::Outline& outline);
metafile::Outline FromQPen(const QPen& pen);
QBrush ToQBrush(const metafile::Filling& filling);
std::optional<metafile::Filling> FromQBrush(const QBrush& brush);  // nothing for pictures and gradients
QPainter::CompositionMode ToComposition(TCopyMode mode);
TCopyMode FromComposition(QPainter::CompositionMode mode);

}  // namespace quillbox
