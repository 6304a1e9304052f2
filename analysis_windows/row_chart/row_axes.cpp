#include "analysis_windows/row_chart/row_axes.h"

#include <set>
#include <string_view>

#include "analysis_windows/row_chart/row_chart_data.h"
#include "charting/engine/series/bar_series.h"
#include "charting/engine/series/line_series.h"
#include "charting/engine/series/polar_series.h"
#include "charting/engine/series/range_series.h"

namespace quillbox::row_chart {
namespace {

using chart::Direction;
using chart::TChart;
using chart::TChartAxis;
using chart::TChartSeries;

// No two of these have an axis in common.
enum class Ground { Upright, Lying, Round };

Ground GroundOf(const TChartSeries& series) {
  return !series.UsesAxes() ? Ground::Round : series.IsHorizontal() ? Ground::Lying : Ground::Upright;
}

std::set<Ground> GroundsOf(const TChart& chart) {
  std::set<Ground> grounds;
  for (const TChartSeries* series : chart.SeriesList()) grounds.insert(GroundOf(*series));
  return grounds;
}

bool Lies(const std::set<Ground>& grounds) {
  return grounds.contains(Ground::Lying) && !grounds.contains(Ground::Upright);
}

// The rings of a radar have the scale of the left axis.
chart::Extent ExtentOn(const TChart& chart, Direction direction) {
  chart::Extent extent;
  for (const TChartSeries* series : chart.SeriesList())
    if (series->UsesAxes() || dynamic_cast<const chart::TCustomPolarSeries*>(series))
      extent.Include(series->ExtentOn(direction));
  return extent;
}

// Whether all show percentages of their stacks, whatever the figures are.
bool ShowsShares(const TChart& chart) {
  const std::vector<TChartSeries*>& all = chart.SeriesList();
  return !all.empty() && std::all_of(all.begin(), all.end(), [](const TChartSeries* series) {
    const auto* bars = dynamic_cast<const chart::TCustomBarSeries*>(series);
    const auto* lines = dynamic_cast<const chart::TCustomSeries*>(series);
    return (bars && bars->GetMultiBar() == chart::TMultiBar::Stacked100) ||
           (lines && lines->GetStacked() == chart::TCustomSeriesStack::Stack100);
  });
}

// Each row is one box then, and stands where its groups stood.
bool ShowsBoxes(const TChart& chart) {
  const std::vector<TChartSeries*>& all = chart.SeriesList();
  return !all.empty() && std::all_of(all.begin(), all.end(), [](const TChartSeries* series) {
    return dynamic_cast<const chart::TCustomBoxSeries*>(series) != nullptr;
  });
}

void ExchangeCaptions(chart::TChartAxisTitle& a, chart::TChartAxisTitle& b) {
  const std::string caption = a.GetCaption();
  a.SetCaption(b.GetCaption());
  b.SetCaption(caption);
}

void NameShares(TChartAxis& axis, bool shares) {
  constexpr std::string_view kSign = " %";  // the blank tells it from that of a table of percentages
  std::string format = axis.GetAxisValuesFormat();
  if (shares && format.find('%') == std::string::npos)
    format += kSign;
  else if (!shares && format.ends_with(kSign))
    format.erase(format.size() - kSign.size());
  axis.SetAxisValuesFormat(format);

  // A row's percentages of its table are others than these.
  constexpr std::string_view kOfStack = " (share of the stack)";
  std::string title = axis.Title().GetCaption();
  if (shares && !title.empty())
    title += kOfStack;
  else if (!shares && title.ends_with(kOfStack))
    title.erase(title.size() - kOfStack.size());
  axis.Title().SetCaption(title);
}

// `lay`: the values have run along the bottom axis so far.
void SwapAxes(TChart& chart, bool lay) {
  TChartAxis &left = chart.LeftAxis(), &bottom = chart.BottomAxis();
  const auto swap = [&](auto get, auto set) {
    const auto of_left = (left.*get)();
    (left.*set)((bottom.*get)());
    (bottom.*set)(of_left);
  };
  const bool logarithmic[] = {left.GetLogarithmic(), bottom.GetLogarithmic()};
  for (TChartAxis* axis : {&left, &bottom}) axis->SetLogarithmic(false);
  swap(&TChartAxis::SaveRange, &TChartAxis::RestoreRange);
  swap(&TChartAxis::GetIncrement, &TChartAxis::SetIncrement);
  swap(&TChartAxis::GetAxisValuesFormat, &TChartAxis::SetAxisValuesFormat);
  swap(&TChartAxis::GetLabelsSeparation, &TChartAxis::SetLabelsSeparation);
  TChartAxis &values = lay ? bottom : left, &groups = lay ? left : bottom;
  groups.SetInverted(values.GetInverted());
  values.SetInverted(false);  // an order of groups is none of values, and those that lie need another than others
  bottom.SetLogarithmic(logarithmic[0]);
  left.SetLogarithmic(logarithmic[1]);

  ExchangeCaptions(left.Title(), bottom.Title());
  for (const auto& [of_left, of_bottom] :
       {std::pair(&left.Grid(), &bottom.Grid()), {&left.MinorTicks(), &bottom.MinorTicks()}}) {
    const bool visible = of_left->GetVisible();
    of_left->SetVisible(of_bottom->GetVisible());
    of_bottom->SetVisible(visible);
  }
}

}  // namespace

// What the axes have to show, and how far the one of the values goes.
class AxesFollower::Reach {
 public:
  explicit Reach(TChart& chart)
      : grounds_(GroundsOf(chart)),
        lies_(Lies(grounds_)),
        values_(ExtentOn(chart, lies_ ? Direction::X : Direction::Y)),
        places_(ExtentOn(chart, lies_ ? Direction::Y : Direction::X)),
        shares_(ShowsShares(chart)),
        boxes_(ShowsBoxes(chart)) {}

  const std::set<Ground>& Grounds() const { return grounds_; }
  // The range that the program gives the axis of the values.
  std::pair<double, double> Fitting() const {
    const ValueScale scale(std::min(0.0, values_.min), std::max(0.0, values_.max));
    return {scale.minimum, shares_ ? values_.max : scale.maximum};
  }

  // `before` is that of the same chart before a change.
  void Follow(TChart& chart, const Reach& before) const {
    if (lies_ != before.lies_) SwapAxes(chart, before.lies_);
    TChartAxis& axis = lies_ ? chart.BottomAxis() : chart.LeftAxis();
    if (shares_ != before.shares_) NameShares(axis, shares_);
    if (boxes_ != before.boxes_)
      ExchangeCaptions((lies_ ? chart.LeftAxis() : chart.BottomAxis()).Title(), chart.RightAxis().Title());
    if (values_.Empty()) return;
    if (lies_ != before.lies_ || Differ(places_, before.places_))
      (lies_ ? chart.LeftAxis() : chart.BottomAxis()).SetAutomatic(true);
    if (axis.GetAutomatic()) return;
    const bool cut = values_.max > axis.GetMaximum() || values_.min < axis.GetMinimum();
    const bool chosen = std::pair(axis.GetMinimum(), axis.GetMaximum()) != before.Fitting();
    if (!before.values_.Empty() && (Fitting() == before.Fitting() || (chosen && !cut))) return;
    const auto [least, most] = Fitting();
    axis.SetMinMax(least, most);
    axis.SetIncrement(shares_ ? kShareStep : 0);  // else steps of 1, 2, 5, 10, 20 ...
  }

 private:
  static constexpr double kShareStep = 10;
  static bool Differ(const chart::Extent& a, const chart::Extent& b) { return a.min != b.min || a.max != b.max; }
  std::set<Ground> grounds_;
  bool lies_;
  chart::Extent values_, places_;
  bool shares_, boxes_;
};

namespace {

// One that was turned, or has become a pie, takes all with it.
void TurnTogether(TChart& chart, const std::set<Ground>& before) {
  const std::vector<TChartSeries*> all = chart.SeriesList();
  const auto turned = std::ranges::find_if(all, [&](const auto* s) { return !before.contains(GroundOf(*s)); });
  if (turned == all.end()) return;
  const ClassInfo& wanted = (*turned)->Class();
  for (TChartSeries* series : all)
    if (before.contains(GroundOf(*series))) chart::ChangeSeriesType(series, &wanted);
}

}  // namespace

AxesFollower::AxesFollower(TChart& chart) : chart_(chart), known_(std::make_unique<Reach>(chart)) {}
AxesFollower::~AxesFollower() = default;

void AxesFollower::Follow() {
  TurnTogether(chart_, known_->Grounds());
  Reach(chart_).Follow(chart_, *known_);
  known_ = std::make_unique<Reach>(chart_);
}

void ChangeSeries(TChart& chart, const std::function<void()>& change) {
  AxesFollower axes(chart);
  change();
  axes.Follow();
}

void StandUpright(TChart& chart) {
  if (Lies(GroundsOf(chart))) SwapAxes(chart, true);
}

}  // namespace quillbox::row_chart
