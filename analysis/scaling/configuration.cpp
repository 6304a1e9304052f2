#include "analysis/scaling/configuration.h"

#include <algorithm>
#include <limits>
#include <numbers>

namespace quillbox::scaling {

namespace {

struct Range {
  double least = std::numeric_limits<double>::infinity();
  double greatest = -std::numeric_limits<double>::infinity();
  void Include(double value) {
    least = std::min(least, value);
    greatest = std::max(greatest, value);
  }
  double Length() const { return greatest - least; }
};

}  // namespace

MapPoint TurnedPoint(const T2dMatrix& configuration, int point, int degrees) {
  const double angle = degrees * std::numbers::pi / 180;
  const double* const row = configuration.Row(point);
  return {row[0] * std::cos(angle) + row[1] * std::sin(angle), row[1] * std::cos(angle) - row[0] * std::sin(angle),
          configuration.ColCount() > 2 ? row[2] : 0};
}

double MaxRadius(const T2dMatrix& configuration) {
  double radius = 0;
  for (int i = 1; i <= configuration.RowCount(); ++i)
    radius = std::max(radius, std::hypot(configuration.Get(i, 1), configuration.Get(i, 2)));
  return radius;
}

double LargestRange(const T2dMatrix& configuration, int degrees) {
  Range x, y, z;
  for (int i = 1; i <= configuration.RowCount(); ++i) {
    const MapPoint point = TurnedPoint(configuration, i, degrees);
    x.Include(point.x);
    y.Include(point.y);
    z.Include(point.z);
  }
  return std::max({0.0, x.Length(), y.Length(), z.Length()});
}

void CentreOnMidrange(T2dMatrix& configuration) {
  for (int t = 1; t <= configuration.ColCount(); ++t) {
    Range range;
    for (int i = 1; i <= configuration.RowCount(); ++i) range.Include(configuration.Get(i, t));
    const double middle = (range.least + range.greatest) / 2;
    for (int i = 1; i <= configuration.RowCount(); ++i) configuration.Put(i, t, configuration.Get(i, t) - middle);
  }
}

void FlipAxes(T2dMatrix& configuration, int degrees) {
  for (int i = 1; i <= configuration.RowCount(); ++i) {
    const MapPoint point = TurnedPoint(configuration, i, degrees);
    configuration.Put(i, 1, point.y);
    configuration.Put(i, 2, point.z);
    configuration.Put(i, 3, point.x);
  }
}

}  // namespace quillbox::scaling
