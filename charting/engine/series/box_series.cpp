#include "charting/engine/series/range_series.h"

namespace quillbox::chart {

CHART_TABLE(TCustomBoxSeries, TChartSeries, PUBLISH(Position), PUBLISH(WhiskerLength), PUBLISH_PART(Pointer),
            PUBLISH_PART(MildOut), PUBLISH_PART(ExtrOut), PUBLISH_PART(MedianPen), PUBLISH_PART(WhiskerPen))
CHART_TABLE(TBoxSeries, TCustomBoxSeries)
CHART_TABLE(THorizBoxSeries, TCustomBoxSeries)

std::optional<TCustomBoxSeries::Summary> TCustomBoxSeries::Summarize() const {
  std::vector<double> sample;
  for (int i = 0; i < GetCount(); ++i)
    if (IsDrawn(i)) sample.push_back(MainValueList()[i]);
  if (sample.empty()) return std::nullopt;
  std::sort(sample.begin(), sample.end());
  const auto quantile = [&sample](double share) {
    const double rank = share * static_cast<double>(sample.size() - 1);
    const auto below = static_cast<size_t>(rank);
    return std::lerp(sample[below], sample[std::min(below + 1, sample.size() - 1)], rank - std::floor(rank));
  };
  Summary summary{0, quantile(0.25), quantile(0.5), quantile(0.75), 0};
  const double reach = GetWhiskerLength() * (summary.third_quartile - summary.first_quartile);
  summary.low_whisker = summary.first_quartile;
  summary.high_whisker = summary.third_quartile;
  for (const double value : sample) {
    if (value >= summary.first_quartile - reach) summary.low_whisker = std::min(summary.low_whisker, value);
    if (value <= summary.third_quartile + reach) summary.high_whisker = std::max(summary.high_whisker, value);
  }
  return summary;
}

double TCustomBoxSeries::ShownPosition() const {
  double position = GetPosition();
  for (const TChartSeries* peer : ActivePeers()) {
    if (peer == this) break;
    if (static_cast<const TCustomBoxSeries*>(peer)->GetPosition() == GetPosition()) ++position;
  }
  return position;
}

Extent TCustomBoxSeries::ExtentOn(Direction direction) const {
  if (direction != SecondaryDirection()) return TChartSeries::ExtentOn(direction);
  Extent extent;
  extent.Include(ShownPosition());
  return extent.Widened(0.6, true);
}

Insets TCustomBoxSeries::Room() const {
  Insets room = MildOut().Room();
  room.Include(ExtrOut().Room());
  const Insets box = Pointer().Room();
  room.Include(IsHorizontal() ? Insets{0, box.top, 0, box.bottom} : Insets{box.left, 0, box.right, 0});
  room.Include(TChartSeries::Room());
  return room;
}

void TCustomBoxSeries::Prepare(const Projection& view) {
  place_ = std::round(Pixel(SecondaryDirection(), ShownPosition()));
  summary_ = Summarize();
}

// The values inside the whiskers are not drawn, and their marks would bury the box.
std::optional<TChartSeries::MarkAnchor> TCustomBoxSeries::AnchorOf(int index, const Projection& view) const {
  const double value = MainValueList()[index];
  if (!summary_ || (value > summary_->low_whisker && value < summary_->high_whisker)) return std::nullopt;
  std::optional<MarkAnchor> anchor = TChartSeries::AnchorOf(index, view);
  if (anchor) anchor->outward = Oriented(IsHorizontal() ? -1 : 1, 0);
  return anchor;
}

Point3 TCustomBoxSeries::At(double value) const {
  return AtDepth(Oriented(place_, Pixel(MainDirection(), value)), Layer().Middle());
}

void TCustomBoxSeries::DrawBox(Stage& stage, const Summary& summary) const {
  const double half_width = IsHorizontal() ? Pointer().GetVertSize() : Pointer().GetHorizSize();
  const Point3 across = AtDepth(Oriented(half_width, 0), 0);
  const Point3 first = At(summary.first_quartile), third = At(summary.third_quartile);
  const auto whisker = [&](Point3 from, double value) {
    stage.Line(from, At(value), WhiskerPen().ToStroke());
    stage.Line(At(value) - across * 0.5, At(value) + across * 0.5, WhiskerPen().ToStroke());
  };
  whisker(first, summary.low_whisker);
  const double half_depth = std::max(1.0, std::min(half_width, Layer().Thickness() / 2));
  const Point half = Oriented(half_width, (third - first).Flat().Length() / 2);
  const TColor color = Lighter(GetSeriesColor(), 0.4);
  if (Pointer().GetVisible()) Pointer().Draw(stage, (first + third) * 0.5, color, {half.x, half.y}, half_depth);
  whisker(third, summary.high_whisker);
  Point3 median = At(summary.median);
  if (Pointer().GetDraw3D()) median.z += stage.view.NearZ() > 0 ? half_depth : -half_depth;
  Stroke stroke = MedianPen().ToStroke(Darker(GetSeriesColor(), 0.45));
  if (stroke.end == esRound) stroke.end = esFlat;
  stage.Line(median - across, median + across, stroke);
}

void TCustomBoxSeries::Draw(Stage& stage) const {
  const std::optional<Summary> summary = summary_;
  if (!summary) return;
  stage.Place(At(summary->median), -1, [this, &stage, summary] { DrawBox(stage, *summary); });
  const double far = 2 * GetWhiskerLength() * (summary->third_quartile - summary->first_quartile);
  for (int i = 0; i < GetCount(); ++i) {
    const double value = MainValueList()[i];
    if (!IsDrawn(i) || (value >= summary->low_whisker && value <= summary->high_whisker)) continue;
    const bool extreme = value < summary->first_quartile - far || value > summary->third_quartile + far;
    const TSeriesPointer* sign = extreme ? &ExtrOut() : &MildOut();
    if (sign->GetVisible())
      stage.Place(At(value), i,
                  [=, this, &stage] { sign->Draw(stage, At(value), GetValueColor(i), sign->HalfSize()); });
  }
}

// A heap with one mild and one extreme outlier.
void TCustomBoxSeries::AddSampleValues(int count, RandomGenerator& random) {
  const int centre = 40 + random.Next(20);
  for (int i = 0; i < count; ++i) {
    const int first = random.Next(31), second = random.Next(31);
    Add(centre + (i == 1 ? 50 : i == 2 ? 85 : first + second - 30));
  }
}

}  // namespace quillbox::chart
