#include "charting/engine/panel/label_search.h"
#include "charting/engine/tests/chart_fixture.h"

namespace quillbox::chart {
namespace {

constexpr double kLetterWidth = 7, kLineHeight = 15;

// Words and some long names lie densely in the middle and thinly outside, and groups among them, as in a real map.
std::vector<LabelledPoint> MakeMap(int words, int groups, Size picture) {
  RandomGenerator random(words);
  const auto near_middle = [&random] { return (random.Next() + random.Next() + random.Next()) / 3; };
  std::vector<LabelledPoint> points(words + groups);
  for (LabelledPoint& point : points) {
    point.bounds = {0, 0, picture.width, picture.height};
    point.point = {picture.width * near_middle(), picture.height * near_middle()};
    const int letters = 3 + random.Next(10);
    point.label = {kLetterWidth * (random.Next(4) == 0 ? 3 * letters : letters), kLineHeight};
    point.clearance = point.air = 2;
    point.may_be_left_out = true;
  }
  return points;
}

struct Figures {
  int run_together = 0, misleading = 0, left_out = 0;
};

Figures FiguresOf(const std::vector<LabelledPoint>& points, const std::vector<LabelPlace>& places) {
  const auto rect = [&](size_t i) { return Rect::Around(points[i].point + places[i].offset, points[i].label); };
  Figures figures;
  for (size_t i = 0; i < points.size(); ++i) {
    if (!places[i].shown) {
      ++figures.left_out;
      continue;
    }
    const double own = ReadingDistance(rect(i), points[i]);
    bool runs_on = false, misleads = false;
    for (size_t k = 0; k < points.size(); ++k) {
      runs_on |= k != i && places[k].shown && ReadAsOne(rect(i), rect(k));
      misleads |= ReadingDistance(rect(i), points[k]) < own;
    }
    figures.run_together += runs_on;
    figures.misleading += misleads && !places[i].distant;
  }
  return figures;
}

TEST(Labels, KeepClearOfEachOtherAndNearTheirPoints) {
  struct Case {
    int words, groups;
    Size picture;
  };
  for (const Case& map :
       {Case{12, 2, {700, 480}}, Case{30, 7, {700, 480}}, Case{60, 7, {700, 480}}, Case{60, 7, {1000, 700}}}) {
    const std::vector<LabelledPoint> points = MakeMap(map.words, map.groups, map.picture);
    const Figures figures = FiguresOf(points, LabelSearch().Places(points, Occupancy(points[0].bounds)));
    SCOPED_TRACE(map.words);
    EXPECT_EQ(figures.run_together, 0);
    EXPECT_EQ(figures.misleading, 0);
    EXPECT_EQ(figures.left_out, 0);
  }
}

// In a map where many have no room.
TEST(Labels, GroupsComeFirstAndOneMoreNameChangesLittle) {
  const std::vector<LabelledPoint> all = MakeMap(1000, 0, {900, 620});
  const auto left_out = [&](int words, int groups) {
    std::vector<LabelledPoint> points(all.begin(), all.begin() + words);
    for (int i = 0; i < groups; ++i) points[words - 1 - i].comes_first = true;
    const std::vector<LabelPlace> places = LabelSearch().Places(points, Occupancy(points[0].bounds));
    for (int i = 0; i < groups; ++i) EXPECT_TRUE(places[words - 1 - i].shown) << words;
    return FiguresOf(points, places).left_out;
  };
  const int before = left_out(192, 8);
  EXPECT_GT(before, 10);
  EXPECT_NEAR(left_out(193, 8), before, 8);
  EXPECT_GT(left_out(1000, 8), 500);
}

TEST(Labels, OfACrowdTheEarlierOnesFindRoom) {
  const std::vector<LabelledPoint> points = MakeMap(1000, 0, {900, 620});
  const std::vector<LabelPlace> places = LabelSearch().Places(points, Occupancy(points[0].bounds));
  const auto shown = [&](int from, int to) {
    return std::count_if(places.begin() + from, places.begin() + to, [](const LabelPlace& p) { return p.shown; });
  };
  EXPECT_GT(shown(0, 250), 2 * shown(750, 1000));
}

// A turned map with two points in one place, and too little room to their left.
TEST(Labels, DoNotHidePoints) {
  struct Row {
    double x, y, width, height, weight;
  };
  std::vector<LabelledPoint> points;
  for (const Row& row :
       std::initializer_list<Row>{{252, 295.4, 49, 14, 1},    {92.3, 300, 99, 14, 1},    {144.3, 193.2, 120, 14, 1},
                                  {265.6, 115.4, 103, 14, 1}, {133, 297.5, 40, 14, 1},   {190.4, 245.7, 95, 14, 1},
                                  {149.7, 253.6, 40, 14, 1},  {111.4, 219.5, 52, 14, 1}, {128.5, 195.3, 104, 14, 1},
                                  {168.8, 192.8, 150, 14, 1}, {105.6, 142.9, 35, 14, 1}, {114.5, 182.6, 120, 14, 1},
                                  {89, 239, 111, 14, 1},      {274.1, 75.4, 43, 14, 1},  {87.5, 238.5, 119, 14, 1},
                                  {356.2, 366.5, 89, 14, 1},  {214.2, 93.9, 122, 14, 1}, {126.1, 132.2, 69, 17, 2},
                                  {66.4, 295.1, 48, 17, 2},   {235.6, 287.1, 83, 17, 2}, {212.5, 205, 46, 17, 2}}) {
    LabelledPoint& point = points.emplace_back();
    point.point = {row.x, row.y};
    point.label = {row.width, row.height};
    point.bounds = {0, 0, 515.8, 519};
    point.clearance = point.air = 2;
    point.comes_first = row.weight > 1;
    point.may_be_left_out = true;
  }
  const std::vector<LabelPlace> places = LabelSearch().Places(points, Occupancy(points[0].bounds));
  for (size_t i = 0; i < points.size(); ++i)
    for (const LabelledPoint& any : points)
      EXPECT_FALSE(Rect::Around(points[i].point + places[i].offset, points[i].label).Contains(any.point)) << i;
}

}  // namespace
}  // namespace quillbox::chart
