// What series over a plane share: their colours, their place in the box, and the grid of their points.
#include "charting/engine/series/grid_series.h"

#include "charting/engine/core/formats.h"
#include "charting/engine/panel/axis_panel.h"

namespace quillbox::chart {

CHART_TABLE(TCustom3DPaletteSeries, TChartSeries, PUBLISH_PART(ZValues), PUBLISH(StartColor), PUBLISH(MidColor),
            PUBLISH(EndColor), PUBLISH(UseColorRange), PUBLISH(UsePalette), PUBLISH(PaletteSteps),
            PUBLISH_ENUM(PaletteStyle, "psPale", "psStrong"), PUBLISH(TimesZOrder))
CHART_TABLE(TCustom3DGridSeries, TCustom3DPaletteSeries, PUBLISH(IrregularGrid))

namespace {

TColor Along(std::span<const TColor> stops, double share) {
  const double place = share * static_cast<double>(stops.size() - 1);
  const size_t below = std::min(static_cast<size_t>(place), stops.size() - 2);
  return MixColors(stops[below], stops[below + 1], place - static_cast<double>(below));
}

std::int64_t KeyOf(int column, int row) { return (std::int64_t{row} << 32) + column; }

int RankIn(const std::vector<double>& lines, double value) {
  return static_cast<int>(std::lower_bound(lines.begin(), lines.end(), value) - lines.begin());
}

double LineAt(const std::vector<double>& lines, double rank, bool irregular) {
  if (lines.size() < 2) return (lines.empty() ? 0 : lines[0]) + rank;
  const double last = static_cast<double>(lines.size() - 1);
  if (!irregular) return std::lerp(lines.front(), lines.back(), rank / last);
  const double below = std::clamp(std::floor(rank), 0.0, last - 1);
  return std::lerp(lines[static_cast<size_t>(below)], lines[static_cast<size_t>(below) + 1], rank - below);
}

}  // namespace

int TCustom3DPaletteSeries::AddXYZ(double x, double y, double z, const std::string& label, TColor color) {
  ZValues().PendingValue = z;
  return AddXY(x, y, label, color);
}

// The palette grows lighter all the way, so that it can be read in grey as well.
TColor TCustom3DPaletteSeries::ColorAt(double height) const {
  static constexpr TColor kPalette[] = {RGB(0x3F, 0x1C, 0x66), RGB(0x35, 0x5C, 0x8E), RGB(0x1F, 0x95, 0x8B),
                                        RGB(0x6A, 0xC8, 0x62), RGB(0xF8, 0xE3, 0x35)};
  const double raw = (height - YValues().MinValue()) / (YValues().MaxValue() - YValues().MinValue());
  const double share = raw > 0 ? std::min(raw, 1.0) : 0;
  if (GetUsePalette()) {
    const double steps = GetPaletteSteps();
    const TColor color = Along(kPalette, (std::min(std::floor(share * steps), steps - 1) + 0.5) / steps);
    return GetPaletteStyle() == TPaletteStyle::Pale ? Lighter(color, 0.35) : color;
  }
  if (!GetUseColorRange()) return GetSeriesColor();
  if (GetMidColor() == clNone) return MixColors(GetEndColor(), GetStartColor(), share);
  return Along(std::array{GetEndColor(), GetMidColor(), GetStartColor()}, share);
}

TColor TCustom3DPaletteSeries::ColorOfFace(int index, double height) const {
  return StoredColor(index) != clDefault || GetColorEachPoint() ? TChartSeries::GetValueColor(index)
                                                                : ColorAt(height);
}

TColor TCustom3DPaletteSeries::GetValueColor(int index) const {
  return ColorOfFace(index, YValues().GetValue(index));
}

// Ever deeper, but never much more than a cube.
double TCustom3DPaletteSeries::DepthShare(double of_chart) const {
  const double wanted = of_chart * GetTimesZOrder();
  return 1.4 * wanted / (0.3 + wanted);
}

bool TCustom3DPaletteSeries::SeenFromAbove() const { return GetParentChart() && !GetParentChart()->GetView3D(); }

Extent TCustom3DPaletteSeries::ExtentOn(Direction direction) const {
  if (direction == Direction::X) return XValues().Range().Flush();
  return direction == Direction::Z || SeenFromAbove() ? ZValues().Range().Flush() : ExtentOf(YValues());
}

Point3 TCustom3DPaletteSeries::At(double x, double y, double z) const {
  return SeenFromAbove() ? AtDepth(PixelsOf(x, z), 0) : AtDepth(PixelsOf(x, y), Pixel(Direction::Z, z));
}

void TCustom3DPaletteSeries::PlaceFace(Stage& stage, std::vector<Point3> corners, int index, TColor color) const {
  constexpr double kContrast = 0.5;
  Point3 centre;
  for (const Point3 corner : corners) centre = centre + corner * (1.0 / static_cast<double>(corners.size()));
  const Material material{Brush().ToFill(color), Pen().Around(color), stage.Is3D() && !ListsValuesInLegend(),
                          kContrast};
  // Over a plane it is the place on that plane that decides what hides what.
  centre.y = stage.view.Plot().bottom;
  stage.Place(centre, index, [&stage, corners = std::move(corners), material] { stage.Face(corners, material); });
}

std::vector<TChartSeries::LegendEntry> TCustom3DPaletteSeries::LegendEntries(int first, int end) const {
  constexpr int kAboutEntries = 8;
  std::vector<LegendEntry> entries;
  const double low = YValues().MinValue(), high = YValues().MaxValue();
  if (GetCount() == 0) return entries;
  for (const double value : high > low
                                ? StepsFrom(0, RoundStep(high / kAboutEntries - low / kAboutEntries), low, high)
                                : std::vector{low})
    entries.insert(entries.begin(), {0, ValueText(GetValueFormat(), value), ColorAt(value)});
  return entries;
}

// Two hills and a hollow.
double TCustom3DPaletteSeries::SampleHeight(double u, double v) {
  const auto hill = [&](double x, double z, double width) {
    return std::exp(-((u - x) * (u - x) + (v - z) * (v - z)) / width);
  };
  return std::round(10 *
                    (30 + 60 * hill(0.33, 0.65, 0.07) + 35 * hill(0.8, 0.45, 0.04) - 22 * hill(0.5, 0.15, 0.05))) /
         10;
}

int TCustom3DGridSeries::Grid::IndexAt(int column, int row) const {
  const auto found = indexes.find(KeyOf(column, row));
  return found == indexes.end() ? -1 : found->second;
}

const TCustom3DGridSeries::Grid& TCustom3DGridSeries::TheGrid() const {
  if (grid_) return *grid_;
  Grid& grid = grid_.emplace(Grid());
  for (int i = 0; i < GetCount(); ++i) {
    if (!std::isfinite(XValues()[i]) || !std::isfinite(ZValues()[i])) continue;
    grid.xs.push_back(XValues()[i]);
    grid.zs.push_back(ZValues()[i]);
  }
  for (std::vector<double>* lines : {&grid.xs, &grid.zs}) {
    std::sort(lines->begin(), lines->end());
    lines->erase(std::unique(lines->begin(), lines->end()), lines->end());
  }
  for (int i = 0; i < GetCount(); ++i) {
    const int column = RankIn(grid.xs, XValues()[i]), row = RankIn(grid.zs, ZValues()[i]);
    if (IsComplete(i) && grid.indexes.emplace(KeyOf(column, row), i).second) grid.nodes.push_back({column, row, i});
  }
  std::sort(grid.nodes.begin(), grid.nodes.end(),
            [](const auto& a, const auto& b) { return KeyOf(a[0], a[1]) < KeyOf(b[0], b[1]); });
  return grid;
}

Point3 TCustom3DGridSeries::OnGrid(double column, double row, double height) const {
  return At(LineAt(TheGrid().xs, column, GetIrregularGrid()), height,
            LineAt(TheGrid().zs, row, GetIrregularGrid()));
}

Point3 TCustom3DGridSeries::PlaceOf(int index) const {
  return OnGrid(RankIn(TheGrid().xs, XValues()[index]), RankIn(TheGrid().zs, ZValues()[index]), YValues()[index]);
}

void TCustom3DGridSeries::ForEachMesh(const std::function<void(int, int, const std::array<int, 4>&)>& visit) const {
  const Grid& grid = TheGrid();
  for (const auto& [column, row, index] : grid.nodes) {
    const std::array points{index, grid.IndexAt(column + 1, row), grid.IndexAt(column + 1, row + 1),
                            grid.IndexAt(column, row + 1)};
    if (*std::min_element(points.begin(), points.end()) >= 0) visit(column, row, points);
  }
}

void TCustom3DGridSeries::Clear() {
  sampled_ = false;
  TCustom3DPaletteSeries::Clear();
}

void TCustom3DGridSeries::CreateValues(int num_x, int num_z) {
  if (!IsGridDefined()) return;
  const Update update(*this);
  Clear();
  sampled_ = !OnGetYValue;
  for (int z = 1; z <= num_z; ++z)
    for (int x = 1; x <= num_x; ++x)
      AddXYZ(x, OnGetYValue ? OnGetYValue(this, x, z) : SampleHeight((x - 0.5) / num_x, (z - 0.5) / num_z), z);
}

void TCustom3DGridSeries::AddSampleValues(int count, RandomGenerator& random) {
  sampled_ = true;
  CreateValues(count, count);
}

}  // namespace quillbox::chart
