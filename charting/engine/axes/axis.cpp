#include "charting/engine/axes/axis.h"

#include "charting/engine/core/texts.h"
#include "charting/engine/panel/axis_panel.h"
#include "charting/engine/series/series.h"

namespace quillbox::chart {
namespace {

constexpr int kMostCustomAxes = 200;

TCollectionItem* NewCustomAxis(TCollection* axes) {
  if (axes->Count() >= kMostCustomAxes) throw ChartException("The chart has too many axes");
  return new TChartAxis(axes);
}

}  // namespace

CHART_TABLE(TChartAxisTitle, TPersistent, PUBLISH(Caption), PUBLISH(Angle), PUBLISH(Visible), PUBLISH_PART(Font))
CHART_TABLE(TChartAxis, TCollectionItem, PUBLISH(Automatic), PUBLISH(AutomaticMinimum), PUBLISH(AutomaticMaximum),
            PUBLISH(Minimum), PUBLISH(Maximum), PUBLISH(Logarithmic), PUBLISH(LogarithmicBase), PUBLISH(Increment),
            PUBLISH(ExactDateTime), PUBLISH(Inverted), PUBLISH(Visible), PUBLISH(Horizontal), PUBLISH(OtherSide),
            PUBLISH(StartPosition), PUBLISH(EndPosition), PUBLISH(PositionPercent), PUBLISH_PART(Title),
            PUBLISH(TitleSize), PUBLISH(Labels),
            PUBLISH_ENUM(LabelStyle, "talAuto", "talNone", "talValue", "talMark", "talText"), PUBLISH(LabelsOnAxis),
            PUBLISH(RoundFirstLabel), PUBLISH(LabelsAngle), PUBLISH(LabelsSeparation), PUBLISH(LabelsSize),
            PUBLISH(LabelsMultiLine), PUBLISH(LabelsExponent), PUBLISH_ENUM(LabelsAlign, "alDefault", "alOpposite"),
            PUBLISH_PART(LabelsFont), PUBLISH(AxisValuesFormat), PUBLISH(DateTimeFormat), PUBLISH(TickLength),
            PUBLISH(TickInnerLength), PUBLISH(TickOnLabelsOnly), PUBLISH(GridCentered), PUBLISH(MinorTickLength),
            PUBLISH(MinorTickCount), PUBLISH_PART(Axis), PUBLISH_PART(Grid), PUBLISH_PART(Ticks),
            PUBLISH_PART(TicksInner), PUBLISH_PART(MinorTicks), PUBLISH_PART(MinorGrid))

TChartCustomAxes::TChartCustomAxes(TCustomAxisPanel* chart) : TCollection(NewCustomAxis, chart) {}

TChartAxis::TChartAxis(TCustomAxisPanel& chart, Place place)
    : TCollectionItem(nullptr), depth_(place == Place::Depth) {
  SetHorizontal(place == Place::Top || place == Place::Bottom);
  SetOtherSide(place == Place::Top || place == Place::Right);
  SetVisible(!depth_);
  Title().SetAngle(place == Place::Left ? 90 : place == Place::Right ? 270 : 0);
  chart_ = &chart;  // only now: the chart is still being made
}

TChartAxis::TChartAxis(TCollection* custom_axes)
    : TCollectionItem(custom_axes), chart_(static_cast<TCustomAxisPanel*>(custom_axes->GetOwner())) {
  Title().SetAngle(90);
}

TChartAxis::~TChartAxis() {
  if (IsCustom() && !chart_->BeingDestroyed()) chart_->ForgetAxis(*this);
}

void TChartAxis::Assign(const TPersistent& source) {
  const TCustomPlotPanel::LoadScope loading(*chart_);
  CopyProperties(source, *this);
}

void TChartAxis::Changed() {
  if (chart_) chart_->Changed();
}

std::vector<TChartSeries*> TChartAxis::BoundSeries() const {
  std::vector<TChartSeries*> bound;
  for (TChartSeries* series : chart_->SeriesList())
    if (series->GetActive() && series->UsesAxis(*this)) bound.push_back(series);
  return bound;
}

Extent TChartAxis::SeriesExtent() const {
  Extent extent;
  for (const TChartSeries* series : BoundSeries()) extent.Include(series->ExtentOnPage(GetDirection()));
  return extent.Empty() ? Extent{0, 0} : extent;
}

double TChartAxis::GetMinimum() const {
  if (!minimum_.automatic) return minimum_.value;
  return maximum_.automatic ? SeriesExtent().min : std::min(SeriesExtent().min, maximum_.value);
}

double TChartAxis::GetMaximum() const {
  if (!maximum_.automatic) return maximum_.value;
  return minimum_.automatic ? SeriesExtent().max : std::max(SeriesExtent().max, minimum_.value);
}

void TChartAxis::SetMinimum(double value) {
  const double maximum = maximum_.given ? maximum_.value : GetMaximum();
  if (!chart_->IsLoading() && value > maximum) throw AxisException(PlotConst::kMinimumAboveMaximum);
  minimum_ = {minimum_.automatic, !chart_->IsLoading(), value};
  Changed();
}

void TChartAxis::SetMaximum(double value) {
  const double minimum = minimum_.given ? minimum_.value : GetMinimum();
  if (!chart_->IsLoading() && value < minimum) throw AxisException(PlotConst::kMaximumBelowMinimum);
  maximum_ = {maximum_.automatic, !chart_->IsLoading(), value};
  Changed();
}

void TChartAxis::SetMinMax(double minimum, double maximum) {
  RestoreRange({{false, false, std::min(minimum, maximum)}, {false, false, std::max(minimum, maximum)}});
}

void TChartAxis::RestoreRange(const std::pair<Bound, Bound>& range) {
  std::tie(minimum_, maximum_) = range;
  Changed();
}

void TChartAxis::SetBoundAutomatic(Bound& bound, bool on, double current) {
  const bool changed = bound.automatic != on;
  bound = {on, false, bound.given ? bound.value : current};
  if (changed) Changed();
}

void TChartAxis::SetAutomaticMinimum(bool on) { SetBoundAutomatic(minimum_, on, GetMinimum()); }
void TChartAxis::SetAutomaticMaximum(bool on) { SetBoundAutomatic(maximum_, on, GetMaximum()); }

void TChartAxis::SetAutomatic(bool on) {
  SetAutomaticMinimum(on);
  SetAutomaticMaximum(on);
}

void TChartAxis::RecalcAutoMinMax() {
  minimum_.given = maximum_.given = false;
  Changed();
}

void TChartAxis::SetLogarithmic(bool on) {
  if (on == logarithmic_) return;
  logarithmic_ = on;  // first, since bars then leave their origin out
  const bool has_range = !GetAutomatic() || GetMinimum() != 0 || GetMaximum() != 0;
  if (on && !chart_->IsLoading() && has_range && !(GetMinimum() > 0)) {
    logarithmic_ = false;
    throw AxisException(PlotConst::kLogarithmicRange);
  }
  Changed();
}

bool TChartAxis::IsDateTimeAxis() const {
  if (depth_) return false;
  const std::vector<TChartSeries*> bound = BoundSeries();
  return !bound.empty() && (GetHorizontal() ? bound[0]->XValues() : bound[0]->YValues()).GetDateTime();
}

const AxisScale& TChartAxis::Scale() const {
  chart_->EnsureLayout();
  return scale_;
}

void TChartAxis::Scroll(double pixels) {
  const AxisScale shown = Scale();
  SetMinMax(shown.ToValue(shown.LowPixel() - pixels), shown.ToValue(shown.HighPixel() - pixels));
}

void TChartAxis::Stretch(const Rect& plot, double depth) {
  constexpr double kAir = 0.03;  // of the length, between the outermost point and the end
  const double start = GetStartPosition() / 100, end = GetEndPosition() / 100;
  Insets room;
  for (const TChartSeries* series : BoundSeries()) room.Include(series->Room());
  double low_pixel = 0, high_pixel = depth, low_room = 0, high_room = 0;
  if (GetDirection() == Direction::X) {
    std::tie(low_pixel, high_pixel) = std::pair(plot.left + plot.Width() * start, plot.left + plot.Width() * end);
    std::tie(low_room, high_room) = std::pair(room.left, room.right);
  } else if (GetDirection() == Direction::Y) {
    std::tie(low_pixel, high_pixel) = std::pair(plot.top + plot.Height() * end, plot.top + plot.Height() * start);
    std::tie(low_room, high_room) = std::pair(room.bottom, room.top);
  }
  if (GetInverted()) std::swap(low_pixel, high_pixel);

  const Extent extent = minimum_.automatic || maximum_.automatic ? SeriesExtent() : Extent();
  const double low = minimum_.automatic ? extent.min : minimum_.value;
  double high = maximum_.automatic ? extent.max : maximum_.value;
  if (low == high && extent.flush_min && maximum_.automatic) high = low + 1;  // bars that are all 0 keep their feet
  const AxisScale exact(std::min(low, high), maximum_.automatic ? std::max(low, high) : high, low_pixel, high_pixel,
                        logarithmic_);
  const double air = exact.Length() * kAir;
  scale_ = exact.Padded(minimum_.automatic ? low_room + (extent.flush_min ? 0 : air) : 0,
                        maximum_.automatic ? high_room + (extent.flush_max ? 0 : air) : 0);
}

}  // namespace quillbox::chart
