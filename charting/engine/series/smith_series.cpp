#include <complex>

#include "charting/engine/core/formats.h"
#include "charting/engine/series/polar_series.h"

namespace quillbox::chart {

CHART_TABLE(TSmithSeries, TCircledSeries, PUBLISH(CLabels), PUBLISH(RLabels), PUBLISH_PART(CCirclePen),
            PUBLISH_PART(RCirclePen), PUBLISH_PART(CirclePen), PUBLISH_PART(CLabelsFont), PUBLISH_PART(RLabelsFont),
            PUBLISH(ImagSymbol), PUBLISH_PART(Pointer))

namespace {
constexpr double kGridValues[] = {0.2, 0.5, 1, 2, 5};
}

TSmithSeries::TSmithSeries(TComponent* owner) : TCircledSeries(owner) {
  XValues().SetName("Resistance");
  YValues().SetName("Reactance");
  Pen().SetWidth(2);
}

void TSmithSeries::Prepare(const Projection& view) {
  constexpr double kPlateThickness = 0.05;
  const Size label =
      GetCLabels() && HasRoomForLabels() ? CLabelsFont().ToStyle().Measure("-0.5" + GetImagSymbol()) : Size();
  FitDisc(view.Plot().Without(Pointer().Room()).Grown(-label.width - 4, -label.height - 4), kPlateThickness);
}

Point TSmithSeries::At(double resistance, double reactance) const {
  const std::complex<double> impedance(std::max(0.0, resistance), reactance);
  const std::complex<double> reflection = (impedance - 1.0) / (impedance + 1.0);
  return disc_.At(std::arg(reflection) * 180 / kPi + GetRotationAngle(), std::abs(reflection));
}

void TSmithSeries::DrawWeb(Painter& painter) const {
  constexpr int kSteps = 90;
  DrawPlate(painter, ArcPoints(disc_.centre, disc_.radii, 0, 360), CirclePen().ToStroke());
  // The tangent spreads the steps over all values up to infinity.
  const auto curve = [&](double from_degrees, const TChartPen& pen, const auto& at) {
    std::vector<Point> points;
    for (int i = 0; i <= kSteps; ++i)
      points.push_back(at(std::tan(Radians(from_degrees + (89.99 - from_degrees) * i / kSteps))));
    painter.Polyline(points, pen.ToStroke(kGridColor));
  };
  curve(0, CCirclePen(), [&](double r) { return At(r, 0); });
  for (const double value : kGridValues) {
    curve(-89.99, RCirclePen(), [&](double x) { return At(value, x * (1 + value)); });
    for (const double x : {value, -value}) curve(0, CCirclePen(), [&](double r) { return At(r * (1 + value), x); });
  }
  if (!HasRoomForLabels()) return;
  const TextStyle r_style = RLabelsFont().ToStyle(), c_style = CLabelsFont().ToStyle();
  for (const double value : kGridValues) {
    if (GetRLabels())
      painter.Text(r_style, ValueText({}, value), At(value, 0) - Point(0, r_style.LineHeight() / 2));
    for (const double x : {value, -value}) {
      const std::string text = ValueText({}, x) + GetImagSymbol();
      const Point rim = At(0, x), out = (rim - disc_.centre).Unit();
      const Point away(out.x * (c_style.LineWidth(text) / 2 + 4),
                       out.y * (c_style.LineHeight() / 2 + 3) + (out.y > 0 ? disc_.thickness : 0));
      if (GetCLabels()) painter.Text(c_style, text, rim + away);
    }
  }
}

void TSmithSeries::Draw(Stage& stage) const {
  if (ActivePeers()[0] == this && !stage.painter.Probing())
    stage.Place({}, -1, [this, &stage] { DrawWeb(stage.painter); });
  const auto point = [this](int i) { return At(XValues()[i], YValues()[i]); };
  for (int i = 1; i < GetCount(); ++i)
    if (IsDrawn(i - 1) && IsDrawn(i))
      stage.Place({}, i - 1, [=, this, &stage] {
        stage.painter.Line(point(i - 1), point(i), Pen().ToStroke(GetSeriesColor()));
      });
  for (int i = 0; i < GetCount() && Pointer().GetVisible(); ++i)
    if (IsDrawn(i))
      stage.Place({}, i,
                  [=, this, &stage] { DrawPointerAt(stage.painter, Pointer(), point(i), GetValueColor(i)); });
}

std::optional<TChartSeries::MarkAnchor> TSmithSeries::AnchorOf(int index, const Projection& view) const {
  return MarkAnchor{At(XValues()[index], YValues()[index]), {0, -1}, Pointer().Clearance()};
}

void TSmithSeries::AddSampleValues(int count, RandomGenerator& random) {
  const double least = 0.2 + random.Next(4) / 10.0;
  for (int i = 0; i < count; ++i) AddXY(least + 1.0 * i * i / count / count, 3.2 * i / count - 1.5);
}

}  // namespace quillbox::chart
