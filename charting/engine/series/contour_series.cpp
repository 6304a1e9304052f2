#include "charting/engine/core/formats.h"
#include "charting/engine/panel/plot_panel.h"
#include "charting/engine/series/grid_series.h"

namespace quillbox::chart {

CHART_TABLE(TContourLevel, TCollectionItem, PUBLISH(Color), PUBLISH(UpToValue))
// The levels come first: reading them ends the automatic ones.
CHART_TABLE(TContourSeries, TCustom3DGridSeries, PUBLISH_PART(Levels), PUBLISH(AutomaticLevels), PUBLISH(NumLevels),
            PUBLISH(YPosition), PUBLISH(YPositionLevel))

namespace {

TCollectionItem* NewLevel(TCollection* levels) {
  constexpr int kMostLevels = 1000;
  if (levels->Count() >= kMostLevels) throw ChartException("The contour has too many levels");
  return new TContourLevel(levels);
}

}  // namespace

void TContourLevel::Changed() {
  auto* series = static_cast<TContourSeries*>(Collection()->GetOwner());
  if (series->building_levels_) return;
  series->SetAutomaticLevels(false);
  series->Changed();
}

TContourLevels::TContourLevels(TContourSeries* series) : TCollection(NewLevel, series) {}

TContourSeries::TContourSeries(TComponent* owner) : TCustom3DGridSeries(owner) {
  SetEndColor(DefaultPaletteColor(4));
  Pen().SetWidth(2);
}

// Evenly between the lowest and the highest point, where a line would be no more than a dot.
std::vector<TContourSeries::Level> TContourSeries::AutoLevels() const {
  const double low = YValues().MinValue(), high = YValues().MaxValue();
  const double unit = RoundStep((high / 100 - low / 100) / GetNumLevels());
  std::vector<Level> levels;
  for (int i = 0; i < GetNumLevels(); ++i) {
    const double exact = std::lerp(low, high, (i + 1.0) / (GetNumLevels() + 1));
    const double value = high > low ? std::round(exact / unit) * unit : exact;
    levels.push_back({value, GetColorEachPoint() ? DefaultPaletteColor(i) : ColorAt(value)});
  }
  return levels;
}

void TContourSeries::CreateAutoLevels() {
  const ScopedValue building(building_levels_, true);
  const std::vector<Level> wanted = AutoLevels();
  while (levels_.Count() > std::ssize(wanted)) levels_.Delete(levels_.Count() - 1);
  while (levels_.Count() < std::ssize(wanted)) levels_.Add();
  for (int i = 0; i < levels_.Count(); ++i) {
    levels_.Items(i).SetUpToValue(wanted[i].value);
    levels_.Items(i).SetColor(wanted[i].color);
  }
  if (!GetAutomaticLevels()) Changed();
}

TContourLevels& TContourSeries::Levels() {
  if (GetAutomaticLevels()) CreateAutoLevels();
  return levels_;
}

std::vector<TContourSeries::Level> TContourSeries::ShownLevels() const {
  if (GetAutomaticLevels() || levels_.Count() == 0) return AutoLevels();
  std::vector<Level> levels;
  for (int i = 0; i < levels_.Count(); ++i)
    levels.push_back({levels_.Items(i).GetUpToValue(), levels_.Items(i).GetColor()});
  return levels;
}

Extent TContourSeries::ExtentOn(Direction direction) const {
  Extent extent = TCustom3DGridSeries::ExtentOn(direction);
  if (direction == Direction::Y && !SeenFromAbove() && !GetYPositionLevel()) extent.Include(GetYPosition(), true);
  return extent;
}

std::vector<TChartSeries::LegendEntry> TContourSeries::LegendEntries(int first, int end) const {
  std::vector<LegendEntry> entries;
  for (const Level& level : GetCount() > 0 ? ShownLevels() : std::vector<Level>())
    entries.insert(entries.begin(), {0, ValueText(GetValueFormat(), level.value), level.color});
  return entries;
}

// A level crosses two or four sides of a mesh; the crossings are joined in their order.
void TContourSeries::Draw(Stage& stage) const {
  static constexpr Point kCorners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
  const std::vector<Level> levels = ShownLevels();
  ForEachMesh([&](int column, int row, const std::array<int, 4>& points) {
    for (const Level& level : levels) {
      std::vector<Point3> crossings;
      for (size_t side = 0; side < points.size(); ++side) {
        const size_t next = (side + 1) % points.size();
        const double from = YValues()[points[side]], to = YValues()[points[next]];
        if ((from < level.value) == (to < level.value)) continue;
        const Point p = kCorners[side] +
                        (kCorners[next] - kCorners[side]) * ((level.value / 2 - from / 2) / (to / 2 - from / 2));
        if (std::isfinite(p.x + p.y))
          crossings.push_back(OnGrid(column + p.x, row + p.y, GetYPositionLevel() ? level.value : GetYPosition()));
      }
      const Stroke stroke = Pen().ToStroke(level.color);
      for (size_t i = 1; i < crossings.size(); i += 2)
        stage.Place(crossings[i], points[0], [&stage, a = crossings[i - 1], b = crossings[i], stroke] {
          stage.painter.Polyline(std::array{stage.Project(a), stage.Project(b)}, stroke);
        });
    }
  });
}

}  // namespace quillbox::chart
