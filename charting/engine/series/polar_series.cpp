#include "charting/engine/series/polar_series.h"

#include "charting/engine/core/formats.h"
#include "platform/base/ansi.h"
#include "platform/base/dates.h"
#include "platform/ui/std_controls.h"

namespace quillbox::chart {

CHART_TABLE(TCustomPolarSeries, TCircledSeries, PUBLISH(CloseCircle), PUBLISH(AngleIncrement),
            PUBLISH(RadiusIncrement), PUBLISH_PART(CirclePen), PUBLISH(CircleLabels), PUBLISH(CircleLabelsRotated),
            PUBLISH(CircleLabelsInside), PUBLISH(ClockWiseLabels), PUBLISH_PART(CircleLabelsFont),
            PUBLISH(Transparency), PUBLISH_PART(Pointer))
CHART_TABLE(TCustom2DPolarSeries, TCustomPolarSeries)
CHART_TABLE(TPolarSeries, TCustom2DPolarSeries)
CHART_TABLE(TRadarSeries, TCustomPolarSeries)
CHART_TABLE(TWindRoseSeries, TPolarSeries)
CHART_TABLE(TClockSeries, TCustomPolarSeries, PUBLISH_ENUM(Style, "cssDecimal", "cssRoman"), PUBLISH_PART(PenHours),
            PUBLISH_PART(PenMinutes), PUBLISH_PART(PenSeconds))

namespace {
constexpr double kSpokeLabelGap = 5;
}

TCustomPolarSeries::TCustomPolarSeries(TComponent* owner) : TCircledSeries(owner) {
  XValues().SetName("Angle");
  Pen().SetWidth(2);
}

std::string TCustomPolarSeries::AngleText(double angle) const {
  return ValueText("0.#", angle) + Utf8ToAnsi("\u00B0");
}

std::vector<TCustomPolarSeries::Spoke> TCustomPolarSeries::Spokes() const {
  std::vector<Spoke> spokes;
  for (const double angle : StepsFrom(0, GetAngleIncrement() >= 1 ? GetAngleIncrement() : 90, 0, 359.5))
    spokes.push_back({angle, AngleText(angle)});
  return spokes;
}

// All series of a class lie on the disc and the scale of the first.
void TCustomPolarSeries::Prepare(const Projection& view) {
  constexpr double kPlateThickness = 0.05, kMostLabelShare = 0.22, kMostRings = 100;
  if (const TCustomPolarSeries& leader = Leader(); &leader != this) {
    disc_ = leader.disc_;
    std::tie(low_, high_, step_, turn_, clockwise_) =
        std::tie(leader.low_, leader.high_, leader.step_, leader.turn_, leader.clockwise_);
    return;
  }
  turn_ = GetRotationAngle();
  clockwise_ = NorthUp() || GetClockWiseLabels();
  Size margin(4, 4);
  const TextStyle style = CircleLabelsFont().ToStyle();
  for (const Spoke& spoke :
       GetCircleLabels() && HasRoomForLabels() && !GetCircleLabelsInside() ? Spokes() : std::vector<Spoke>())
    margin = {std::max(margin.width, style.Measure(spoke.label).width + kSpokeLabelGap),
              style.LineHeight() + kSpokeLabelGap};
  Insets pointers;
  for (const TChartSeries* peer : ActivePeers())
    pointers.Include(static_cast<const TCustomPolarSeries*>(peer)->Pointer().Room());
  const Rect plot = view.Plot().Without(pointers);
  FitDisc(plot.Grown(-std::min(margin.width, plot.Width() * kMostLabelShare),
                     -std::min(margin.height, plot.Height() * kMostLabelShare)),
          kPlateThickness);

  Extent extent{0, 0};
  for (const TChartSeries* peer : ActivePeers()) extent.Include(peer->ExtentOn(Direction::Y));
  const TChartAxis& axis = AxisFor(Direction::Y);
  const AxisScale range(axis.GetAutomaticMinimum() ? extent.min : axis.GetMinimum(),
                        axis.GetAutomaticMaximum()
                            ? std::max(extent.max, extent.min == 0 && extent.max == 0 ? 1.0 : 0.0)
                            : axis.GetMaximum(),
                        0, 1, false);
  const double span = range.High() - range.Low();
  const double rings = std::clamp(disc_.radii.height / (1.3 * style.LineHeight()), 2.0, 6.0);
  step_ = GetRadiusIncrement() * kMostRings > span ? GetRadiusIncrement() : RoundStep(span / rings);
  low_ = axis.GetAutomaticMinimum() ? std::floor(range.Low() / step_) * step_ : range.Low();
  high_ = axis.GetAutomaticMaximum() ? std::ceil(range.High() / step_) * step_ : range.High();
}

double TCustomPolarSeries::OnScreen(double angle) const {
  return (NorthUp() ? 90 : 0) + turn_ + (clockwise_ ? -1 : 1) * std::fmod(angle, 360);
}

double TCustomPolarSeries::ShareOf(int index) const {
  const double share = (YValues()[index] - low_) / (high_ - low_);
  return share > 0 ? std::min(share, 1.0) : 0;
}

std::vector<Point> TCustomPolarSeries::Ring(double share) const {
  return ArcPoints(disc_.centre, disc_.Scaled(share), 0, 360);
}

void TCustomPolarSeries::DrawSpokeLabels(Painter& painter) const {
  if (!GetCircleLabels() || !HasRoomForLabels()) return;
  const TextStyle style = CircleLabelsFont().ToStyle();
  std::optional<Rect> first, last;
  for (const Spoke& spoke : Spokes()) {
    const double angle = OnScreen(spoke.angle);
    const Point out = OnEllipse({}, {1, 1}, angle);
    const Size size = style.Measure(spoke.label);
    const Point reach =
        GetCircleLabelsRotated() ? out * (size.height / 2) : Point(out.x * size.width / 2, out.y * size.height / 2);
    const Point away = out * kSpokeLabelGap + reach;
    const Point centre =
        disc_.At(angle) +
        (GetCircleLabelsInside() ? away * -1.5 : away + Point(0, out.y > 0.1 ? disc_.thickness : 0));
    const Rect box = Rect::Around(centre, size).Grown(0, -2);
    if ((last && last->Overlaps(box)) || (first && first->Overlaps(box))) continue;
    last = box;
    if (!first) first = box;
    painter.Text(style, spoke.label, centre,
                 GetCircleLabelsRotated() ? std::fmod(angle + (out.y > 0.1 ? 810 : 630), 360) : 0);
  }
}

void TCustomPolarSeries::DrawWeb(Painter& painter) const {
  const TChartAxis& distances = AxisFor(Direction::Y);
  DrawPlate(painter, Ring(1), CirclePen().ToStroke(kFrameColor));
  for (const Spoke& spoke : Spokes())
    painter.Line(disc_.centre, disc_.At(OnScreen(spoke.angle)), AxisFor(Direction::X).Grid().ToStroke(kGridColor));
  const TextStyle style = distances.LabelsFont().ToStyle(0.85).In(kAxisColor);
  const bool readable = distances.GetVisible() && distances.GetLabels() &&
                        disc_.radii.height * step_ / (high_ - low_) >= style.LineHeight() * 0.8;
  for (const double value : StepsFrom(0, step_, low_ + step_ / 2, high_)) {
    const double share = (value - low_) / (high_ - low_);
    if (share < 0.999) painter.Polygon(Ring(share), {}, distances.Grid().ToStroke(kGridColor));
    const std::string text = ValueText(distances.GetAxisValuesFormat(), value);
    if (readable)
      painter.Text(style, text, disc_.At(90, share) + Point(style.LineWidth(text) / 2 + 3, style.LineHeight() / 2));
  }
  DrawSpokeLabels(painter);
}

void TCustomPolarSeries::DrawPointers(Stage& stage) const {
  for (int i = 0; i < GetCount() && Pointer().GetVisible(); ++i)
    if (IsDrawn(i))
      stage.Place({}, i,
                  [this, &stage, i] { DrawPointerAt(stage.painter, Pointer(), PointAt(i), GetValueColor(i)); });
}

void TCustomPolarSeries::DrawFigure(Stage& stage) const {
  std::vector<Point> points;
  for (int i = 0; i < GetCount(); ++i)
    if (IsDrawn(i)) points.push_back(PointAt(i));
  if (points.empty()) return;
  points.push_back(GetCloseCircle() ? points[0] : disc_.centre);
  stage.Place({}, -1, [this, &stage, points] {
    stage.painter.Polygon(points, Brush().ToFill(GetSeriesColor(), GetTransparency()), {});
    stage.painter.Polyline(std::span(points).first(points.size() - (GetCloseCircle() ? 0 : 1)),
                           Pen().ToStroke(GetSeriesColor()));
  });
  DrawPointers(stage);
}

void TCustomPolarSeries::Draw(Stage& stage) const {
  if (&Leader() == this && !stage.painter.Probing())
    stage.Place({}, -1, [this, &stage] { DrawWeb(stage.painter); });
  DrawFigure(stage);
}

std::optional<TChartSeries::MarkAnchor> TCustomPolarSeries::AnchorOf(int index, const Projection& view) const {
  return MarkAnchor{PointAt(index), OnEllipse({}, {1, 1}, OnScreen(AngleOf(index))), Pointer().Clearance()};
}

void TCustomPolarSeries::AddSampleValues(int count, RandomGenerator& random) {
  const double lean = 2 * kPi * random.Next();
  for (int i = 0; i < count; ++i)
    AddXY(360.0 * i / count, std::round(48 + 20 * std::cos(2 * kPi * i / count + lean)) + random.Next(30));
}

int TRadarSeries::SpokeCount() const {
  int most = 3;
  for (const TChartSeries* peer : ActivePeers()) most = std::max(most, peer->GetCount());
  return most;
}

std::vector<TCustomPolarSeries::Spoke> TRadarSeries::Spokes() const {
  std::vector<Spoke> spokes;
  const int count = SpokeCount();
  const bool numbered = GetPointLabel(0).empty();
  for (int i = 0; i < count; i += 1 + count / 360)
    spokes.push_back({360.0 * i / count, numbered ? std::to_string(i + 1) : GetPointLabel(i)});
  return spokes;
}

std::vector<Point> TRadarSeries::Ring(double share) const {
  std::vector<Point> corners;
  for (const Spoke& spoke : Spokes()) corners.push_back(disc_.At(OnScreen(spoke.angle), share));
  return corners;
}

void TRadarSeries::AddSampleValues(int count, RandomGenerator& random) {
  static constexpr const char* kTraits[] = {"Humor", "Looks", "Work", "Sport", "Arts", "Family"};
  for (int i = 0; i < count; ++i) Add(30 + random.Next(70), kTraits[i % std::size(kTraits)]);
}

TWindRoseSeries::TWindRoseSeries(TComponent* owner) : TPolarSeries(owner) {
  SetAngleIncrement(45);
  SetTransparency(25);
  Pen().SetWidth(1);
  Pointer().SetVisible(false);
}

std::string TWindRoseSeries::AngleText(double angle) const {
  static constexpr const char* kWinds[] = {"N", "NNE", "NE", "ENE", "E", "ESE", "SE", "SSE",
                                           "S", "SSW", "SW", "WSW", "W", "WNW", "NW", "NNW"};
  const double wind = angle / (360.0 / std::size(kWinds));
  return wind == std::floor(wind) ? kWinds[static_cast<size_t>(wind) % std::size(kWinds)]
                                  : TPolarSeries::AngleText(angle);
}

// With CloseCircle the petals nearly touch.
void TWindRoseSeries::DrawFigure(Stage& stage) const {
  const double half = std::min(SmallestGap(XValues()), 45.0) * (GetCloseCircle() ? 0.42 : 0.22);
  for (int i = 0; i < GetCount(); ++i) {
    if (!IsDrawn(i)) continue;
    const double angle = OnScreen(AngleOf(i));
    std::vector<Point> petal = ArcPoints(disc_.centre, disc_.Scaled(ShareOf(i)), angle - half, angle + half);
    petal.push_back(disc_.centre);
    stage.Place({}, i, [this, &stage, petal, i] {
      stage.painter.Polygon(petal, Brush().ToFill(GetValueColor(i), GetTransparency()),
                            Pen().ToStroke(GetSeriesColor()));
    });
  }
  DrawPointers(stage);
}

TClockSeries::TClockSeries(TComponent* owner) : TCustomPolarSeries(owner) {
  YValues().SetDateTime(true);
  SetShowInLegend(false);
  SetCircleLabelsInside(true);
  SetTransparency(92);
  CirclePen().SetColor(kAxisColor);
  CirclePen().SetWidth(2);
  auto* timer = new TTimer(this);
  timer->OnTimer = [this](TObject*) {
    if (GetCount() == 0 && GetActive()) Changed();
  };
  timer->SetEnabled(true);
}

std::vector<TCustomPolarSeries::Spoke> TClockSeries::Spokes() const {
  static constexpr const char* kRoman[] = {"XII", "I",   "II",   "III", "IV", "V",
                                           "VI",  "VII", "VIII", "IX",  "X",  "XI"};
  std::vector<Spoke> spokes;
  for (int hour = 0; hour < 12; ++hour)
    spokes.push_back({hour * 30.0, GetStyle() == TClockSeriesStyle::Roman ? kRoman[hour]
                                                                          : std::to_string(hour == 0 ? 12 : hour)});
  return spokes;
}

void TClockSeries::DrawWeb(Painter& painter) const {
  DrawPlate(painter, Ring(1), CirclePen().ToStroke());
  painter.Polygon(Ring(1), Brush().ToFill(GetSeriesColor(), GetTransparency()), CirclePen().ToStroke());
  painter.Polygon(Ring(0.55), {}, AxisFor(Direction::Y).Grid().ToStroke(kGridColor));
  for (int minute = 0; minute < 60; ++minute) {
    const double angle = OnScreen(minute * 6);
    painter.Line(disc_.At(angle), disc_.At(angle, minute % 5 == 0 ? 0.94 : 0.97), {kAxisColor});
  }
  DrawSpokeLabels(painter);
}

void TClockSeries::DrawFigure(Stage& stage) const {
  const double time = GetCount() > 0 && IsDrawn(0) ? YValues()[0] : Time();
  const double seconds = std::round((time - std::floor(time)) * 86400);
  stage.Place({}, GetCount() - 1, [this, &stage, seconds] {
    const auto hand = [&](double period, double length, const TChartPen& pen) {
      stage.painter.Line(disc_.centre, disc_.At(OnScreen(360 * seconds / period), length),
                         pen.ToStroke(GetSeriesColor()));
    };
    hand(12 * 3600, 0.48, PenHours());
    hand(3600, 0.72, PenMinutes());
    hand(60, 0.85, PenSeconds());
    if (Pointer().GetVisible()) DrawPointerAt(stage.painter, Pointer(), disc_.centre, GetSeriesColor());
  });
}

std::optional<TChartSeries::MarkAnchor> TClockSeries::AnchorOf(int index, const Projection& view) const {
  return MarkAnchor{disc_.centre, {0, 1}, disc_.radii.height / 5};
}

void TClockSeries::AddSampleValues(int count, RandomGenerator& random) {
  Add(EncodeTime(10, 8, 20 + random.Next(25), 0));
}

}  // namespace quillbox::chart
