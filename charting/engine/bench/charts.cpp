// Turning a map of many labelled points, long lines, and filling an ordered series.
#include <cstdlib>

#include "benchmark/bench.h"
#include "charting/engine/chart.h"
#include "platform/ui/forms.h"

namespace {

using namespace quillbox;
using namespace quillbox::chart;

constexpr TRect kPicture{0, 0, 1200, 800};

// As the windows show a map: walls, no axes, a small cube and a frameless label for each point.
void MakeMap(TChart& chart, const std::vector<std::string>& labels) {
  chart.SetBounds(0, 0, kPicture.Width(), kPicture.Height());
  chart.Legend().SetVisible(false);
  chart.SetAxisVisible(false);
  chart.SetView3D(true);
  chart.SetChart3DPercent(100);
  chart.View3DOptions().SetOrthogonal(false);
  chart.View3DOptions().SetZoom(73);
  auto* points = new TPoint3DSeries(&chart);
  chart.AddSeries(points);
  points->Pointer().SetStyle(psRectangle);
  points->Pointer().SetDark3D(false);
  points->Marks().SetVisible(true);
  points->Marks().SetTransparent(true);
  points->Marks().SetClip(true);
  points->Marks().Arrow().SetVisible(false);
  RandomGenerator random(1);
  for (const std::string& label : labels) {
    const double x = random.Next(), y = random.Next(), z = random.Next();
    points->AddXYZ(x, y, z, label, DefaultPaletteColor(random.Next(8)));
  }
}

void TurnMap(bench::Group& group) {
  RandomGenerator random(2);
  std::vector<std::string> labels(2000);
  for (std::string& label : labels)
    for (int length = 4 + random.Next(8); length > 0; --length) label += static_cast<char>('A' + random.Next(26));
  TChart chart(nullptr);
  MakeMap(chart, labels);
  TBitmap bitmap(kPicture.Width(), kPicture.Height());
  TCanvas& canvas = bitmap.Canvas();
  const auto write_labels = [&] {
    canvas.Brush().SetStyle(bsClear);
    for (const std::string& label : labels) canvas.TextOut(random.Next(1100), random.Next(780), label);
  };
  int rotation = 320;
  group.Ratio(
      "turn a map of 2,000 labels / TextOut of them", 3, write_labels,
      [&] {
        chart.View3DOptions().SetRotation(++rotation);
        chart.Draw(canvas, kPicture);
      },
      21);
}

void DrawLine(int count) {
  TChart chart(nullptr);
  auto* line = new TLineSeries(&chart);
  chart.AddSeries(line);
  RandomGenerator random(3);
  double value = 0;
  for (int i = 0; i < count; ++i) line->AddXY(i, value += random.Next() - 0.5);
  bench::Keep(chart.CreateBitmapImage(kPicture)->GetWidth());
}

void FillOrdered(bench::Group& group) {
  RandomGenerator random(4);
  std::vector<std::pair<double, double>> points(200'000);
  for (auto& point : points) point = {random.Next(), random.Next()};
  const auto sort = [&] {
    auto sorted = points;
    std::sort(sorted.begin(), sorted.end());
    bench::Keep(sorted[0].first);
  };
  TChart chart(nullptr);
  auto* series = new TPointSeries(&chart);
  chart.AddSeries(series);
  series->XValues().SetOrder(TChartListOrder::Ascending);
  group.Ratio("fill 200,000 points kept ascending / sort them", 5, sort, [&] {
    const TChartSeries::Update update(*series);
    series->Clear();
    for (const auto& point : points) series->AddXY(point.first, point.second);
  });
}

// With any number of names a map is drawn as soon.
void FindPlaces(bench::Group& group) {
  RandomGenerator random(5);
  std::vector<LabelledPoint> points(2000);
  for (LabelledPoint& point : points) {
    point.bounds = Rect::Of(kPicture);
    point.point = {kPicture.Width() * random.Next(), kPicture.Height() * random.Next()};
    point.label = {20 + 80 * random.Next(), 15};
    point.clearance = point.air = 2;
    point.may_be_left_out = true;
  }
  const std::vector<LabelledPoint> few(points.begin(), points.begin() + 200);
  const Occupancy taken(points[0].bounds);
  group.Ratio(
      "find places for 2,000 names / for 200", 3, [&] { bench::Keep(LabelSearch().Places(few, taken).size()); },
      [&] { bench::Keep(LabelSearch().Places(points, taken).size()); });
}

}  // namespace

int main(int argc, char** argv) {
  setenv("QT_QPA_PLATFORM", "offscreen", 0);
  TApplication app(argc, argv);
  bench::Group group("charts");
  TurnMap(group);
  group.Ratio(
      "add and draw 1,000,000 line points / 100,000", 12, [] { DrawLine(100'000); }, [] { DrawLine(1'000'000); });
  FillOrdered(group);
  FindPlaces(group);
  return group.Finish();
}
