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
  bool comes_first = false;  // others are left out before it
  friend bool operator==(const LabelledPoint&, const LabelledPoint&) = default;
};

struct LabelPlace {
  Point offset;          // from the point to the middle of the label
  bool shown = false;    // only one that may be left out is ever hidden, and the first ones later than the last
  bool distant = false;  // it stands apart, or could be taken for another's: a line shows where it belongs
};

// How far the eye goes from a label to the sign of a point. It reads on along the line.
double ReadingDistance(const Rect& label, const LabelledPoint& to);
// Labels that are closer side by side are read as one.
inline Rect WithBlanks(const Rect& label) {
  constexpr double kBlank = 0.6;  // heights
  return label.Grown(kBlank * label.Height(), 0);
}
inline bool ReadAsOne(const Rect& a, const Rect& b) { return WithBlanks(a).Overlaps(b); }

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

}  // namespace quillbox::chart
