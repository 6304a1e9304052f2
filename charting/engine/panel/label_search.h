#pragma once

#include <optional>

#include "charting/engine/panel/occupancy.h"

namespace quillbox::chart {

// A point with a sign, and its label, which stands beside it.
struct LabelledPoint {
  Point point;
  double clearance = 0;  // from the middle of the sign to its edge
  double air = 0;        // between the sign and the label
  Size label;
  Rect bounds;                  // for the label
  std::optional<Point> wanted;  // from the point to the middle of the label, where it stands best
  bool has_arrow = false;       // so that it is never taken for another point's
  bool may_be_left_out = false;
  double weight = 1;  // a heavier label has the better place
  friend bool operator==(const LabelledPoint&, const LabelledPoint&) = default;
};

struct LabelPlace {
  Point offset;          // from the point to the middle of the label
  bool shown = false;    // only one that may be left out is ever hidden
  bool distant = false;  // it stands apart, or could be taken for another's: a line shows where it belongs
};

// Finds places for all labels at once, so that each is seen to belong to its point: near it, and clear of the
// others, of the signs and of what is `taken`. The same points always give the same places.
class LabelSearch {
 public:
  const std::vector<LabelPlace>& Places(const std::vector<LabelledPoint>& points, const Occupancy& taken);

 private:
  // What was asked last, since pictures are drawn again and again.
  std::vector<LabelledPoint> points_;
  std::optional<Occupancy> taken_;
  std::vector<LabelPlace> places_;
};

// With more labels, a picture has no room for all anyway, and the search would take too long.
inline constexpr size_t kMostSearchedLabels = 192;

}  // namespace quillbox::chart
