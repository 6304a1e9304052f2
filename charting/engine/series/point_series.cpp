#include "charting/engine/series/point_series.h"

namespace quillbox::chart {

CHART_TABLE(TPointSeries, TCustomSeries)
CHART_TABLE(TPoint3DSeries, TPointSeries, PUBLISH_PART(ZValues), PUBLISH(DepthSize))

TPointSeries::TPointSeries(TComponent* owner) : TCustomSeries(owner) { Pointer().SetVisible(true); }

bool TPointSeries::LabelsAxis(Direction direction) const {
  return TCustomSeries::LabelsAxis(direction) && !SeriesHasCustomXValues(*this);
}

// Marks of points may go to any side and are kept inside by themselves; they need only a little air.
Insets TPointSeries::Room() const {
  Insets room = TCustomSeries::Room();
  if (HasZValues()) return Pointer().Room();
  room.bottom = std::max(room.bottom, room.top / 2);
  return room;
}

std::optional<TChartSeries::MarkAnchor> TPointSeries::AnchorOf(int index, const Projection& view) const {
  std::optional<MarkAnchor> anchor = TCustomSeries::AnchorOf(index, view);
  if (anchor && !Pointer().GetVisible() && !Marks().Arrow().GetVisible()) anchor->outward = {};
  return anchor;
}

void TPointSeries::DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const {
  Pointer().DrawSymbol(painter, rect, color);
}

TPoint3DSeries::TPoint3DSeries(TComponent* owner) : TPointSeries(owner) {
  LinePen().SetVisible(false);
  LinePen().SetWidth(1);
}

int TPoint3DSeries::AddXYZ(double x, double y, double z, const std::string& label, TColor color) {
  ZValues().PendingValue = z;
  return AddXY(x, y, label, color);
}

Extent TPoint3DSeries::ExtentOn(Direction direction) const {
  return direction == Direction::Z ? ExtentOf(ZValues()) : TPointSeries::ExtentOn(direction);
}

Point3 TPoint3DSeries::PlaceOf(int index) const {
  return AtDepth(TPointSeries::PlaceOf(index).Flat(), Pixel(Direction::Z, ZValues()[index]));
}

void TPoint3DSeries::Draw(Stage& stage) const {
  const Stroke line = LinePen().ToStroke(GetSeriesColor());
  for (int i = 1; i < GetCount() && line.Visible(); ++i) {
    if (!IsDrawn(i - 1) || !IsDrawn(i)) continue;
    const Point3 from = PlaceOf(i - 1), to = PlaceOf(i);
    const Point3 farther = stage.view.Distance(from) > stage.view.Distance(to) ? from : to;
    stage.Place(farther, i - 1, [&stage, from, to, line] { stage.Line(from, to, line); });
  }
  DrawPointers(stage);
}

// A spiral.
void TPoint3DSeries::AddSampleValues(int count, RandomGenerator& random) {
  const double start = 2 * kPi * random.Next();
  for (int i = 0; i < count; ++i) {
    const double angle = start + 4 * kPi * i / count;
    AddXYZ(std::round(50 * std::cos(angle)), i + random.Next(3), std::round(50 * std::sin(angle)));
  }
}

void TPoint3DSeries::PrepareForGallery(bool enabled) {
  TPointSeries::PrepareForGallery(enabled);
  FillSampleValues(NumSampleValues(), 1);
  LinePen().SetVisible(true);
}

}  // namespace quillbox::chart
