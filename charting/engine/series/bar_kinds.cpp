#include "charting/engine/series/bar_kinds.h"

namespace quillbox::chart {

CHART_TABLE(TBar3DSeries, TBarSeries, PUBLISH_PART(OffsetValues))
CHART_TABLE(TBarJoinSeries, TBarSeries, PUBLISH_PART(JoinPen))
CHART_TABLE(TImageBarSeries, TBarSeries, PUBLISH_PART(Image), PUBLISH(ImageTiled))
CHART_TABLE(TCustomErrorSeries, TBarSeries, PUBLISH_PART(ErrorValues), PUBLISH_PART(ErrorPen),
            PUBLISH_ENUM(ErrorStyle, "essLeft", "essRight", "essLeftRight", "essTop", "essBottom", "essTopBottom"),
            PUBLISH(ErrorWidth), PUBLISH_ENUM(ErrorWidthUnits, "ewuPercent", "ewuPixels"))
CHART_TABLE(TErrorSeries, TCustomErrorSeries)
CHART_TABLE(TErrorBarSeries, TCustomErrorSeries)
CHART_TABLE(THistogramSeries, TCustomBarSeries, PUBLISH_PART(LinesPen), PUBLISH(Transparency))
CHART_TABLE(TVolumeSeries, TCustomBarSeries)

int TBar3DSeries::AddBar(double x, double y, double offset, const std::string& label, TColor color) {
  OffsetValues().PendingValue = offset;
  return AddXY(x, y, label, color);
}

Extent TBar3DSeries::ExtentOn(Direction direction) const {
  Extent extent = TBarSeries::ExtentOn(direction);
  if (direction == Direction::Y) extent.Include(ExtentOf(OffsetValues()));
  return extent;
}

double TBar3DSeries::FootValue(int index) const {
  const bool stacked = GetMultiBar() == TMultiBar::Stacked || GetMultiBar() == TMultiBar::Stacked100;
  return stacked ? TBarSeries::FootValue(index) : OffsetValues()[index];
}

void TBar3DSeries::AddSampleValues(int count, RandomGenerator& random) {
  for (int i = 0; i < count; ++i) {
    const int offset = 5 + random.Next(30);
    AddBar(i, offset + 15 + random.Next(30), offset);
  }
}

TBarJoinSeries::TBarJoinSeries(TComponent* owner) : TBarSeries(owner) { SetBarWidthPercent(50); }

void TBarJoinSeries::Draw(Stage& stage) const {
  TBarSeries::Draw(stage);
  const double z = FaceZ(stage.view);
  for (int i = FirstOnPage() + 1, end = EndOnPage(); i < end; ++i) {
    if (!IsDrawn(i - 1) || !IsDrawn(i)) continue;
    const Bar left = BarOf(i - 1), right = BarOf(i);
    const Point3 from{left.far, left.end, z}, to{right.near, right.end, z};
    stage.Place((from + to) * 0.5, i - 1, [this, &stage, from, to] { stage.Line(from, to, JoinPen().ToStroke()); });
  }
}

void TImageBarSeries::DrawBar(Stage& stage, int index, const Bar& bar) const {
  constexpr double kCoinHeight = 9;
  constexpr int kMostCoins = 200;
  TBarSeries::DrawBar(stage, index, bar);
  const std::vector<Point> face = stage.Project(RectOf(bar).Corners(), FaceZ(stage.view));
  const Rect bounds = BoundsOf(face);
  const Painter::Clip clip(stage.painter, face);
  if (!Image().Empty() && GetImageTiled()) return stage.painter.TilePicture(bounds, *Image().GetGraphic());
  if (!Image().Empty()) return stage.painter.Picture(bounds, *Image().GetGraphic());
  const TColor color = GetValueColor(index);
  for (int coin = 0; coin < kMostCoins && coin * kCoinHeight < bounds.Height(); ++coin) {
    const double bottom = bounds.bottom - coin * kCoinHeight;
    stage.painter.Ellipse({bounds.left + 1, bottom - kCoinHeight * 1.3, bounds.right - 1, bottom - 1},
                          Lighter(color, 0.45), {Darker(color, 0.2)});
  }
}

int TCustomErrorSeries::AddErrorBar(double x, double y, double error, const std::string& label, TColor color) {
  ErrorValues().PendingValue = error;
  return AddXY(x, y, label, color);
}

std::vector<double> TCustomErrorSeries::Signs() const {
  switch (GetErrorStyle()) {
    case TErrorSeriesStyle::Left:
    case TErrorSeriesStyle::Bottom: return {-1};
    case TErrorSeriesStyle::Right:
    case TErrorSeriesStyle::Top: return {1};
    default: return {-1, 1};
  }
}

Extent TCustomErrorSeries::ExtentOn(Direction direction) const {
  Extent extent = TBarSeries::ExtentOn(direction);
  if (direction != (Sideways() ? Direction::X : Direction::Y)) return extent;
  for (const double sign : Signs())
    for (int i = 0; i < GetCount(); ++i)
      if (IsDrawn(i)) extent.Include((Sideways() ? XValues() : YValues())[i] + sign * ErrorValues()[i]);
  return extent;
}

std::optional<TChartSeries::MarkAnchor> TCustomErrorSeries::AnchorOf(int index, const Projection& view) const {
  std::optional<MarkAnchor> anchor = TBarSeries::AnchorOf(index, view);
  if (anchor && !Sideways() && std::isfinite(ErrorValues()[index]))
    anchor->point.y -= std::abs(Pixel(Direction::Y, YValues()[index] + ErrorValues()[index]) -
                                Pixel(Direction::Y, YValues()[index])) *
                       -anchor->outward.y;
  return anchor;
}

void TCustomErrorSeries::DrawError(Stage& stage, int index, const Bar& bar, const Stroke& stroke) const {
  const double error = ErrorValues()[index];
  if (!std::isfinite(error)) return;
  const double cap = GetErrorWidthUnits() == TErrorWidthUnit::Pixels
                         ? GetErrorWidth()
                         : std::abs(bar.far - bar.near) * GetErrorWidth() / 100;
  const Point3 centre{bar.Middle(), bar.end, FaceZ(stage.view)};
  const Point value(XValues()[index], YValues()[index]);
  const Point3 half_cap = Sideways() ? Point3{0, cap / 2, 0} : Point3{cap / 2, 0, 0};
  for (const double sign : Signs()) {
    const Point other = value + (Sideways() ? Point(sign * error, 0) : Point(0, sign * error));
    const Point3 end = centre + AtDepth(PixelsOf(other.x, other.y) - PixelsOf(value.x, value.y), 0);
    stage.Line(centre, end, stroke);
    stage.Line(end - half_cap, end + half_cap, stroke);
  }
}

void TCustomErrorSeries::AddSampleValues(int count, RandomGenerator& random) {
  for (int i = 0; i < count; ++i) {
    const double value = 3 + random.Next(40) / 10.0;
    AddErrorBar(i, value, 0.3 + random.Next(6) / 10.0);
  }
}

TErrorSeries::TErrorSeries(TComponent* owner) : TCustomErrorSeries(owner) {
  SetUseYOrigin(false);
  ErrorPen().SetWidth(2);
}

void TErrorSeries::DrawBar(Stage& stage, int index, const Bar& bar) const {
  const TColor color = GetValueColor(index);
  const Stroke stroke = ErrorPen().ToStroke(color);
  DrawError(stage, index, bar, color == GetSeriesColor() ? stroke : stroke.In(color));
  const TPoint centre = ToPixel(stage.Project({bar.Middle(), bar.end, FaceZ(stage.view)}));
  stage.painter.Ellipse(Rect::Around({centre.x, centre.y}, {8, 8}), color, {color});
}

void TErrorSeries::DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const {
  const Point centre = rect.Centre();
  painter.Line({centre.x, rect.top}, {centre.x, rect.bottom}, {color});
  for (const double y : {rect.top, rect.bottom}) painter.Line({centre.x - 4, y}, {centre.x + 4, y}, {color});
}

void TErrorBarSeries::DrawBar(Stage& stage, int index, const Bar& bar) const {
  TCustomErrorSeries::DrawBar(stage, index, bar);
  DrawError(stage, index, bar, ErrorPen().ToStroke(kTextColor));
}

THistogramSeries::THistogramSeries(TComponent* owner) : TCustomBarSeries(owner) { SetBarWidthPercent(100); }

void THistogramSeries::DrawBar(Stage& stage, int index, const Bar& bar) const {
  const TColor color = GetValueColor(index);
  stage.Box(RectOf(bar), Layer(), {Brush().ToFill(color, GetTransparency()), {}, GetDark3D()});
  const double z = FaceZ(stage.view);
  const Stroke outline = Pen().Around(color);
  stage.Line({bar.near, bar.end, z}, {bar.far, bar.end, z}, outline);
  // Each side is outline above its neighbour and parting line below. Beside other histograms it is all outline.
  const bool adjoins = GetMultiBar() == TMultiBar::None || ActivePeers().size() == 1;
  for (const int side : {-1, 1}) {
    const int next = index + side;
    const double x = side < 0 ? bar.near : bar.far;
    const double beside =
        adjoins && next >= FirstOnPage() && next < EndOnPage() && IsDrawn(next) ? BarOf(next).end : bar.foot;
    const double shared = std::clamp(beside, std::min(bar.foot, bar.end), std::max(bar.foot, bar.end));
    if (shared != bar.foot) stage.Line({x, bar.foot, z}, {x, shared, z}, LinesPen().ToStroke());
    stage.Line({x, shared, z}, {x, bar.end, z}, outline);
  }
}

// A bell.
void THistogramSeries::AddSampleValues(int count, RandomGenerator& random) {
  for (int i = 0; i < count; ++i) {
    const double z = 4.5 * (i + 0.5) / count - 2.25;
    Add(std::round(60 * std::exp(-z * z / 2)) + random.Next(8));
  }
}

TVolumeSeries::TVolumeSeries(TComponent* owner) : TCustomBarSeries(owner) {
  Pen().SetWidth(2);
  Pen().SetEndStyle(esFlat);
  SetUseYOrigin(false);
}

void TVolumeSeries::DrawBar(Stage& stage, int index, const Bar& bar) const {
  const TColor color = GetValueColor(index);
  const Stroke stroke = Pen().ToStroke(color);
  const double z = Layer().Middle();
  stage.Line({bar.Middle(), bar.foot, z}, {bar.Middle(), bar.end, z},
             color == GetSeriesColor() ? stroke : stroke.In(color));
}

void TVolumeSeries::DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const {
  for (const double share : {0.2, 0.5, 0.8}) {
    const double x = rect.left + rect.Width() * share;
    painter.Line({x, rect.bottom}, {x, rect.top + rect.Height() * std::abs(share - 0.6)},
                 {color, 2, psSolid, esFlat});
  }
}

}  // namespace quillbox::chart
