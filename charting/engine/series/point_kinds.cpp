#include "charting/engine/series/point_kinds.h"

#include "charting/engine/panel/axis_panel.h"
#include "platform/base/dates.h"

namespace quillbox::chart {

CHART_TABLE(TBubbleSeries, TPointSeries, PUBLISH_PART(RadiusValues))
CHART_TABLE(TMyPointSeries, TPointSeries, PUBLISH_PART(LinesPen))
CHART_TABLE(TCustomImagePointSeries, TPointSeries, PUBLISH_PART(ImagePoint))
CHART_TABLE(TImagePointSeries, TCustomImagePointSeries)
CHART_TABLE(TDeltaPointSeries, TCustomImagePointSeries)
CHART_TABLE(TArrowSeries, TPointSeries, PUBLISH_PART(EndXValues), PUBLISH_PART(EndYValues), PUBLISH(ArrowWidth),
            PUBLISH(ArrowHeight))
CHART_TABLE(TGanttSeries, TPointSeries, PUBLISH_PART(EndValues), PUBLISH_PART(NextTask),
            PUBLISH_PART(ConnectingPen))

TBubbleSeries::TBubbleSeries(TComponent* owner) : TPointSeries(owner) {
  Pointer().AllowChangeSize = false;
  SetColorEachPoint(true);
}

int TBubbleSeries::AddBubble(double x, double y, double radius, const std::string& label, TColor color) {
  RadiusValues().PendingValue = radius;
  return AddXY(x, y, label, color);
}

Extent TBubbleSeries::ExtentOn(Direction direction) const {
  Extent extent = TPointSeries::ExtentOn(direction);
  for (int i = 0; direction == Direction::Y && i < GetCount(); ++i) {
    if (!IsDrawn(i)) continue;
    extent.Include(YValues()[i] + RadiusValues()[i]);
    if (!AxisFor(direction).GetLogarithmic()) extent.Include(YValues()[i] - RadiusValues()[i]);
  }
  return extent;
}

double TBubbleSeries::RadiusOf(int index) const {
  const double y = YValues()[index], radius = std::isfinite(RadiusValues()[index]) ? RadiusValues()[index] : 0;
  return std::max(1.0, std::abs(Pixel(Direction::Y, y + radius) - Pixel(Direction::Y, y)));
}

// The chart stretches the upright axes first, so the radii are known here for the level ones.
Insets TBubbleSeries::Room() const {
  Insets room = TPointSeries::Room();
  for (int i = 0; Pointer().GetInflateMargins() && i < GetCount(); ++i)
    if (IsDrawn(i)) room.Include({RadiusOf(i), 0, RadiusOf(i), 0});
  return room;
}

std::optional<TChartSeries::MarkAnchor> TBubbleSeries::AnchorOf(int index, const Projection& view) const {
  std::optional<MarkAnchor> anchor = TPointSeries::AnchorOf(index, view);
  if (anchor) anchor->clearance = RadiusOf(index);
  return anchor;
}

void TBubbleSeries::DrawPointer(Stage& stage, int index, Point3 place) const {
  constexpr int kOpacity = 205;  // a small bubble is still seen behind a large one
  const double radius = RadiusOf(index) * stage.view.Scale();
  if (stage.Is3D() && Pointer().GetStyle() != psCircle)
    return Pointer().Draw(stage, place, GetValueColor(index), {radius, radius});
  Material material = Pointer().MaterialIn(GetValueColor(index));
  material.fill.opacity = kOpacity;
  if (stage.Is3D() && material.fill.Plain())
    material.fill.gradient = {gdFromTopLeft, Lighter(material.fill.color, 0.8), material.fill.color,
                              Darker(material.fill.color, 0.4)};
  DrawSign(stage.painter, Pointer().GetStyle(), Rect::Around(stage.Project(place), {2 * radius, 2 * radius}),
           material);
}

void TBubbleSeries::AddSampleValues(int count, RandomGenerator& random) {
  for (int i = 0; i < count; ++i) {
    const int y = 20 + random.Next(60);
    AddBubble(i, y, 4 + random.Next(9));
  }
}

void TMyPointSeries::Draw(Stage& stage) const {
  const Rect& plot = stage.view.Plot();
  for (int i = FirstOnPage(), end = EndOnPage(); i < end; ++i) {
    const Point3 p = PlaceOf(i);
    if (!IsDrawn(i) || !InsideBox(p, stage.view)) continue;
    const Stroke stroke = LinesPen().ToStroke(Lighter(GetValueColor(i), 0.45));
    stage.Place(p, i, [&stage, &plot, p, stroke] {
      stage.Line(p, {plot.left, p.y, p.z}, stroke);
      stage.Line(p, {p.x, plot.bottom, p.z}, stroke);
    });
  }
  DrawPointers(stage);
}

TCustomImagePointSeries::TCustomImagePointSeries(TComponent* owner) : TPointSeries(owner) {
  Pointer().SetHorizSize(8);
  Pointer().SetVertSize(8);
}

void TCustomImagePointSeries::DrawPointer(Stage& stage, int index, Point3 place) const {
  constexpr double kEmblemShare = 1.35;  // of the half size
  TPointSeries::DrawPointer(stage, index, place);
  const Size half = Pointer().HalfSize();
  const TPoint centre = ToPixel(stage.Project(place));
  const Rect rect =
      Rect::Around({centre.x + 0.5, centre.y + 0.5}, {half.width * kEmblemShare, half.height * kEmblemShare});
  if (ImagePoint().Empty())
    stage.painter.Polygon(Emblem(index, rect), IsDark(GetValueColor(index)) ? clWhite : kTextColor, {});
  else
    stage.painter.Picture(rect, *ImagePoint().GetGraphic());
}

std::vector<Point> TImagePointSeries::Emblem(int index, const Rect& rect) const {
  std::vector<Point> star;
  for (int corner = 0; corner < 10; ++corner) {
    const double share = corner % 2 == 0 ? 0.58 : 0.24;
    star.push_back(OnEllipse(rect.Centre(), {rect.Width() * share, rect.Height() * share}, 90 + 36 * corner));
  }
  return star;
}

std::vector<Point> TDeltaPointSeries::Emblem(int index, const Rect& rect) const {
  const double change = index > 0 && IsDrawn(index - 1) ? YValues()[index] - YValues()[index - 1] : 0;
  if (change == 0) return rect.Grown(0, -rect.Height() * 0.38).Corners();
  const Point reach(0, (change > 0 ? -1 : 1) * rect.Height() / 2);
  return ArrowOutline(rect.Centre() - reach, rect.Centre() + reach, rect.Width() * 0.9, rect.Height() / 2,
                      rect.Width() * 0.3);
}

TArrowSeries::TArrowSeries(TComponent* owner) : TPointSeries(owner) {}

int TArrowSeries::AddArrow(double x0, double y0, double x1, double y1, const std::string& label, TColor color) {
  EndXValues().PendingValue = x1;
  EndYValues().PendingValue = y1;
  return AddXY(x0, y0, label, color);
}

Extent TArrowSeries::ExtentOn(Direction direction) const {
  Extent extent = TPointSeries::ExtentOn(direction);
  if (direction != Direction::Z) extent.Include(ExtentOf(direction == Direction::X ? EndXValues() : EndYValues()));
  return extent;
}

void TArrowSeries::DrawPointer(Stage& stage, int index, Point3 place) const {
  const Point tip = PixelsOf(EndXValues()[index], EndYValues()[index]);
  const double half_depth = std::min(Layer().Thickness(), GetArrowHeight() / 2.0) / 2;
  stage.Prism(ArrowOutline(place.Flat(), tip, GetArrowHeight(), GetArrowWidth(), GetArrowHeight() / 3.0),
              {place.z - half_depth, place.z + half_depth}, Pointer().MaterialIn(GetValueColor(index)));
}

void TArrowSeries::DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const {
  const double y = rect.Centre().y;
  const Material material = Pointer().MaterialIn(color);
  painter.Polygon(ArrowOutline({rect.left, y}, {rect.right, y}, rect.Height(), rect.Width() / 2, rect.Height() / 3),
                  material.fill, material.edge);
}

void TArrowSeries::AddSampleValues(int count, RandomGenerator& random) {
  for (int i = 0; i < count; ++i) {
    const Point from = OnEllipse({50, 50}, {20, 20}, 360.0 * i / count);
    const int reach = 18 + random.Next(16);
    const Point to = OnEllipse(from, {reach, reach}, 360.0 * i / count + 25);
    AddArrow(std::round(from.x), std::round(from.y), std::round(to.x), std::round(to.y));
  }
}

TGanttSeries::TGanttSeries(TComponent* owner) : TPointSeries(owner) {
  XValues().SetName("Start");
  XValues().SetDateTime(true);
  EndValues().SetDateTime(true);
  Pointer().SetStyle(psRectangle);
  Pointer().SetVertSize(7);
  SetColorEachPoint(true);
}

int TGanttSeries::AddGantt(double start, double end, double row, const std::string& label, TColor color) {
  EndValues().PendingValue = end;
  NextTask().PendingValue = -1;
  return AddXY(start, row, label, color);
}

void TGanttSeries::CompleteCopiedPoint(const TChartSeries& source, int index) {
  EndValues().PendingValue = source.MainValueList()[index] + 1;
  NextTask().PendingValue = -1;
  if (&source.Class() == &Class()) TPointSeries::CompleteCopiedPoint(source, index);
}

Extent TGanttSeries::ExtentOn(Direction direction) const {
  Extent extent = TPointSeries::ExtentOn(direction);
  if (direction == Direction::X) extent.Include(ExtentOf(EndValues()));
  return direction == Direction::Y ? extent.Widened(0.3, false) : extent;
}

void TGanttSeries::DrawPointer(Stage& stage, int index, Point3 place) const {
  const double length = Pixel(Direction::X, EndValues()[index]) - place.x;
  const Size half(std::max<double>(std::abs(length) / 2, Pointer().GetHorizSize()), Pointer().GetVertSize());
  Pointer().Draw(stage, place + Point3{length / 2, 0, 0}, GetValueColor(index), half,
                 std::max(1.0, Layer().Thickness() / 2));
}

void TGanttSeries::Draw(Stage& stage) const {
  for (int i = FirstOnPage(), end = EndOnPage(); i < end; ++i) {
    if (!IsDrawn(i) || !(NextTask()[i] >= 0 && NextTask()[i] < GetCount())) continue;
    const Point from = PixelsOf(EndValues()[i], YValues()[i]), to = PlaceOf(static_cast<int>(NextTask()[i])).Flat();
    const double bend = std::round((from.x + to.x) / 2), z = Layer().Middle();
    stage.Place({0, 0, stage.view.FarZ()}, i, [=, this, &stage] {
      stage.Line(AtDepth(from, z), {bend, from.y, z}, ConnectingPen().ToStroke());
      stage.Line({bend, from.y, z}, {bend, to.y, z}, ConnectingPen().ToStroke());
      stage.Line({bend, to.y, z}, AtDepth(to, z), ConnectingPen().ToStroke());
    });
  }
  DrawPointers(stage);
}

void TGanttSeries::AddSampleValues(int count, RandomGenerator& random) {
  static constexpr const char* kTasks[] = {"Design", "Interviews", "Coding", "Analysis", "Report"};
  double start = EncodeDate(2024, 1, 8);
  for (int i = 0; i < count; ++i) {
    const double end = start + 14 + random.Next(25);
    AddGantt(start, end, count - 1 - i, kTasks[i % std::size(kTasks)]);
    if (i > 0) NextTask().SetValue(i - 1, i);
    start = end + 4 + random.Next(4);
  }
}

}  // namespace quillbox::chart
