#include "charting/engine/drawing/painter.h"

#include "charting/engine/drawing/hatching.h"
#include "platform/ui/pictures.h"

namespace quillbox::chart {
namespace {

constexpr double kClickTolerance = 3;

TPointF OnCanvas(Point p) { return {Bounded(p.x), Bounded(p.y)}; }
TRectF OnCanvas(const Rect& r) { return {Bounded(r.left), Bounded(r.top), Bounded(r.right), Bounded(r.bottom)}; }

TPath PathThrough(std::span<const Point> points) {
  TPath path;
  for (const Point p : points) path.LineTo(OnCanvas(p));
  return path;
}

TGradient GradientOver(const TRectF& r, const GradientPaint& paint, int opacity) {
  TGradient gradient;
  gradient.opacity = opacity;
  gradient.colors = {paint.start, paint.end};
  if (paint.middle != clNone) gradient.colors.insert(gradient.colors.begin() + 1, paint.middle);
  const TPointF top_left{r.left, r.top}, top_right{r.right, r.top}, bottom_left{r.left, r.bottom};
  const auto run = [&gradient](TPointF from, TPointF to) {
    gradient.from = from;
    gradient.to = to;
  };
  switch (paint.direction) {
    case gdTopBottom: run(top_left, bottom_left); break;
    case gdBottomTop: run(bottom_left, top_left); break;
    case gdLeftRight: run(top_left, top_right); break;
    case gdRightLeft: run(top_right, top_left); break;
    case gdFromCenter: run(r.Center(), top_left); break;
    case gdFromTopLeft: run(top_left, {r.right, r.bottom}); break;
    case gdFromBottomLeft: run(bottom_left, top_right); break;
  }
  if (paint.direction >= gdFromCenter) gradient.kind = TGradient::Kind::Radial;
  return gradient;
}

}  // namespace

Painter::Painter(TCanvas& canvas) : canvas_(&canvas) {
  old_pen_.Assign(canvas.Pen());
  old_brush_.Assign(canvas.Brush());
  old_font_.SetPixelsPerInch(canvas.Font().GetPixelsPerInch());
  old_font_.Assign(canvas.Font());
  canvas.Save();
  canvas.SetSmoothing(true);
  canvas.Pen().Assign(TPen());
  canvas.Brush().Assign(TBrush());
}

Painter::~Painter() {
  if (!canvas_) return;
  canvas_->Restore();
  canvas_->Pen().Assign(old_pen_);
  canvas_->Brush().Assign(old_brush_);
  canvas_->Font().Assign(old_font_);
}

bool Painter::DrawsPixels() const {
  return canvas_ && !canvas_->IsPrinter() && !canvas_->IsRecording() && canvas_->GetScale() == TPointF{1, 1};
}

void Painter::Lend(const std::function<void()>& draw) {
  if (!canvas_) return;
  const SavedCanvas saved(*canvas_);
  canvas_->Pen().Assign(TPen());
  canvas_->Brush().Assign(TBrush());
  canvas_->Font().SetOrientation(0);
  draw();
  canvas_->Pen().Assign(TPen());
  canvas_->Brush().Assign(TBrush());
}

void Painter::UseStroke(const Stroke& stroke) {
  TPen& pen = canvas_->Pen();
  pen.SetColor(stroke.color);
  pen.SetWidth(stroke.width);
  pen.SetStyle(stroke.style == psInsideFrame ? psSolid : stroke.style);
  pen.SetEndStyle(stroke.end);
}

void Painter::UseBrush(TColor color, TBrushStyle style, int opacity) {
  TBrush& brush = canvas_->Brush();
  brush.SetColor(color);
  brush.SetStyle(style);
  brush.SetOpacity(opacity);
}

void Painter::Shape(const TPath& path, const Fill& fill, const Stroke& stroke) {
  if (fill.Visible() && fill.Plain() && stroke.Visible()) {
    UseBrush(fill.color, bsSolid, fill.opacity);
    UseStroke(stroke);
    return canvas_->DrawPath(path);
  }
  if (fill.Visible()) FillPattern(path, fill);
  if (!stroke.Visible()) return;
  UseStroke(stroke);
  canvas_->StrokePath(path);
}

void Painter::FillPattern(const TPath& path, const Fill& fill) {
  const TRectF bounds = path.Bounds();
  if (fill.gradient) return canvas_->FillGradient(path, GradientOver(bounds, *fill.gradient, fill.opacity));
  UseBrush(fill.color, bsSolid, fill.opacity);
  canvas_->FillPath(path);
  if (fill.image) {
    const SavedCanvas saved(*canvas_);
    canvas_->IntersectClipPath(path);
    TilePicture({bounds.left, bounds.top, bounds.right, bounds.bottom}, *fill.image);
  } else if (fill.hatch != bsSolid && DrawsPixels()) {
    UseBrush(fill.hatch_color, fill.hatch, fill.opacity);
    canvas_->FillPath(path);
  } else if (fill.hatch != bsSolid) {
    UseStroke({fill.hatch_color, 1, psSolid, esFlat});
    canvas_->Pen().SetOpacity(fill.opacity);
    canvas_->StrokePath(HatchLines(path, fill.hatch, TRectF::Of(canvas_->ClipRect())));
    canvas_->Pen().SetOpacity(kOpaque);
  }
}

void Painter::ProbeLine(std::span<const Point> points, const Stroke& stroke) {
  for (size_t i = 1; i < points.size() && !blind_; ++i)
    hit_ |= DistanceToSegment(probe_, points[i - 1], points[i]) <= kClickTolerance + stroke.width / 2.0;
}

void Painter::Line(Point from, Point to, const Stroke& stroke) {
  constexpr double kLevel = 1e-6;
  if (std::abs(from.x - to.x) < kLevel || std::abs(from.y - to.y) < kLevel) {
    from = {std::round(from.x), std::round(from.y)};
    to = {std::round(to.x), std::round(to.y)};
  }
  const Point points[] = {from, to};
  Polyline(points, stroke);
}

void Painter::Polyline(std::span<const Point> points, const Stroke& stroke) {
  if (!stroke.Visible() || points.size() < 2) return;
  if (Probing()) return ProbeLine(points, stroke);
  UseStroke(stroke);
  // A long line that crosses itself often is smoothed much faster in pieces.
  constexpr size_t kPiece = 32;
  const size_t piece = points.size() > 16 * kPiece ? kPiece : points.size();
  for (size_t first = 0; first + 1 < points.size(); first += piece)
    canvas_->StrokePath(PathThrough(points.subspan(first, std::min(piece + 1, points.size() - first))));
}

void Painter::Polygon(std::span<const Point> points, const Fill& fill, const Stroke& stroke) {
  if (points.size() < 2 || (!fill.Visible() && !stroke.Visible())) return;
  if (Probing())
    hit_ |= !blind_ && PolygonContains(points, probe_);
  else
    Shape(PathThrough(points).Close(), fill, stroke);
}

void Painter::Rectangle(const Rect& rect, const Fill& fill, const Stroke& stroke) {
  RoundRectangle(rect, 0, fill, stroke);
}

void Painter::RoundRectangle(const Rect& rect, double radius, const Fill& fill, const Stroke& stroke) {
  if (!fill.Visible() && !stroke.Visible()) return;
  if (Probing()) {
    hit_ |= !blind_ && rect.Grown(1).Contains(probe_);
    return;
  }
  const TRectF whole = OnCanvas(rect.Rounded());
  TPath path;
  Shape(radius > 0 ? path.AddRoundRect(whole, radius, radius) : path.AddRect(whole), fill, stroke);
}

void Painter::Ellipse(const Rect& rect, const Fill& fill, const Stroke& stroke) {
  if (!fill.Visible() && !stroke.Visible()) return;
  if (!Probing()) return Shape(TPath().AddEllipse(OnCanvas(rect)), fill, stroke);
  const Point off = probe_ - rect.Centre();
  hit_ |= !blind_ && Point(off.x / (rect.Width() / 2 + 1), off.y / (rect.Height() / 2 + 1)).Length() <= 1;
}

void Painter::Picture(const Rect& rect, const TGraphic& picture) {
  if (Probing())
    hit_ |= !blind_ && rect.Contains(probe_);
  else if (!picture.Empty() && !ToPixels(rect).Empty())
    canvas_->StretchDraw(ToPixels(rect), picture);
}

// Tiles lie on one grid, so that neighbouring shapes continue each other's pattern.
void Painter::TilePicture(const Rect& rect, const TGraphic& picture) {
  if (Probing()) return Picture(rect, picture);
  constexpr int kSmallestTile = 4, kMostTiles = 200'000;
  const int width = std::clamp(picture.GetWidth(), kSmallestTile, 100'000);
  const int height = std::clamp(picture.GetHeight(), kSmallestTile, 100'000);
  const Clip clip(*this, rect);
  const TRect area = ToPixels(rect).Intersected(canvas_->ClipRect());
  const auto first = [](int edge, int size) { return edge - (edge % size + size) % size; };
  int tiles = 0;
  for (int y = first(area.top, height); y < area.bottom; y += height)
    for (int x = first(area.left, width); x < area.right && ++tiles < kMostTiles; x += width)
      canvas_->StretchDraw(TRect::Sized(x, y, width, height), picture);
}

void Painter::CheckBox(Point corner, bool checked) {
  if (canvas_) PlotDrawCheckBox(*canvas_, ToPixel(corner.x), ToPixel(corner.y), checked);
}

void Painter::TextLine(const TextStyle& style, std::string_view line, Point corner, TColor color) {
  canvas_->Font().SetColor(color);
  const TPoint at = ToPixel(corner);
  if (style.spacing == 0) return canvas_->TextOut(at.x, at.y, line);
  std::vector<int> advances;
  for (const char c : line)
    advances.push_back(style.Metrics().widths[static_cast<unsigned char>(c)] + style.spacing);
  canvas_->TextOutSpaced(at.x, at.y, line, advances);
}

void Painter::DressedTextLine(const TextStyle& style, std::string_view line, Point corner) {
  constexpr int kOutlineCopies = 8;
  if (style.shadow_color != clNone) TextLine(style, line, corner + style.shadow_offset, style.shadow_color);
  for (int i = 0; i < kOutlineCopies && style.outline.Visible(); ++i) {
    const Size reach(style.outline.width, style.outline.width);
    TextLine(style, line, OnEllipse(corner, reach, 360.0 * i / kOutlineCopies), style.outline.color);
  }
  TextLine(style, line, corner, style.color);
}

void Painter::Text(const TextStyle& style, std::string_view text, Point centre, double degrees,
                   TAlignment alignment) {
  if (Probing() || text.empty()) return;
  const Size size = style.Measure(text);
  style.ApplyTo(canvas_->Font());
  canvas_->Font().SetOrientation(ToPixel(degrees * 10) % 3600);
  canvas_->Brush().SetStyle(bsClear);
  const Point along = degrees == 0 ? Point(1, 0) : OnEllipse({}, {1, 1}, degrees);
  for (double top = -size.height / 2; !text.empty(); top += style.LineHeight()) {
    const std::string_view line = TakeLine(text);
    const double spare = size.width - style.LineWidth(line);
    const double indent = alignment == taCenter ? spare / 2 : alignment == taRightJustify ? spare : 0;
    DressedTextLine(style, line, centre + along * (indent - size.width / 2) + along.Across() * top);
  }
}

void Painter::TextIn(const TextStyle& style, std::string_view text, const Rect& rect, TAlignment alignment) {
  Point centre = rect.Centre();
  if (alignment == taLeftJustify) centre.x = rect.left + style.Measure(text).width / 2;
  if (alignment == taRightJustify) centre.x = rect.right - style.Measure(text).width / 2;
  Text(style, text, centre, 0, alignment);
}

Painter::Clip::Clip(Painter& painter, std::span<const Point> polygon)
    : painter_(painter), active_(!polygon.empty()), was_blind_(painter.blind_) {
  if (!active_) return;
  if (painter_.Probing()) {
    painter_.blind_ |= !PolygonContains(polygon, painter_.probe_);
    return;
  }
  painter_.canvas_->Save();
  const Rect bounds = BoundsOf(polygon);
  const std::vector<Point> corners = bounds.Corners();
  if (std::equal(corners.begin(), corners.end(), polygon.begin(), polygon.end()))
    painter_.canvas_->IntersectClipRect(ToPixels(bounds));
  else
    painter_.canvas_->IntersectClipPath(PathThrough(polygon).Close());
}

Painter::Clip::~Clip() {
  painter_.blind_ = was_blind_;
  if (active_ && painter_.canvas_) painter_.canvas_->Restore();
}

void PlotDrawCheckBox(TCanvas& canvas, int x, int y, bool checked) {
  canvas.DrawFrameControl(TRect::Sized(x, y, kCheckBoxSize, kCheckBoxSize), TFrameControl::CheckBox,
                          checked ? fcChecked : 0u);
}

}  // namespace quillbox::chart
