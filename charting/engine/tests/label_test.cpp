#include "charting/engine/panel/label_search.h"
#include "charting/engine/tests/chart_fixture.h"

namespace quillbox::chart {
namespace {

constexpr double kLetterWidth = 7, kLineHeight = 15;

// Words lie densely in the middle and thinly outside, and groups among them, as in a real map.
std::vector<LabelledPoint> MakeMap(int words, int groups, Size picture) {
  RandomGenerator random(words);
  const auto near_middle = [&random] { return (random.Next() + random.Next() + random.Next()) / 3; };
  std::vector<LabelledPoint> points(words + groups);
  for (LabelledPoint& point : points) {
    point.bounds = {0, 0, picture.width, picture.height};
    point.point = {picture.width * near_middle(), picture.height * near_middle()};
    point.label = {kLetterWidth * (3 + random.Next(10)), kLineHeight};
    point.clearance = point.air = 2;
    point.may_be_left_out = true;
  }
  return points;
}

struct Figures {
  int overlapping = 0, nearer_to_another = 0, left_out = 0;
};

Figures FiguresOf(const std::vector<LabelledPoint>& points, const std::vector<LabelPlace>& places) {
  const auto rect = [&](size_t i) { return Rect::Around(points[i].point + places[i].offset, points[i].label); };
  const auto distance = [&](size_t label, size_t point) {
    return (rect(label).Nearest(points[point].point) - points[point].point).Length();
  };
  Figures figures;
  for (size_t i = 0; i < points.size(); ++i) {
    if (!places[i].shown) {
      ++figures.left_out;
      continue;
    }
    bool overlaps = false, misleads = false;
    for (size_t k = 0; k < points.size(); ++k) {
      overlaps |= k != i && places[k].shown && rect(i).Overlaps(rect(k));
      misleads |= distance(i, k) < distance(i, i);
    }
    figures.overlapping += overlaps;
    figures.nearer_to_another += misleads;
  }
  return figures;
}

TEST(Labels, KeepClearOfEachOtherAndNearTheirPoints) {
  struct Case {
    int words, groups;
    Size picture;
    int most_nearer_to_another;
  };
  for (const Case& map : {Case{12, 2, {700, 480}, 0}, Case{30, 7, {700, 480}, 0}, Case{60, 7, {700, 480}, 5},
                          Case{60, 7, {1000, 700}, 1}}) {
    const std::vector<LabelledPoint> points = MakeMap(map.words, map.groups, map.picture);
    const Figures figures = FiguresOf(points, LabelSearch().Places(points, Occupancy(points[0].bounds)));
    SCOPED_TRACE(map.words);
    EXPECT_EQ(figures.overlapping, 0);
    EXPECT_LE(figures.nearer_to_another, map.most_nearer_to_another);
    EXPECT_EQ(figures.left_out, 0);
  }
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
    point.weight = row.weight;
    point.may_be_left_out = true;
  }
  const std::vector<LabelPlace> places = LabelSearch().Places(points, Occupancy(points[0].bounds));
  for (size_t i = 0; i < points.size(); ++i)
    for (const LabelledPoint& any : points)
      EXPECT_FALSE(Rect::Around(points[i].point + places[i].offset, points[i].label).Contains(any.point)) << i;
}

}  // namespace
}  // namespace quillbox::chart
