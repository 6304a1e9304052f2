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

}  // namespace
}  // namespace quillbox::chart
