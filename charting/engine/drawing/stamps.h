#pragma once

#include <map>

#include "charting/engine/drawing/stage.h"
#include "platform/ui/pictures.h"

namespace quillbox::chart {

// A small sign that stands at thousands of places is drawn once for each of its colours, as it is seen in
// the middle of the box, and then copied. For pictures of pixels only.
class Stamps {
 public:
  using DrawSign = std::function<void(Stage& stage, Point3 centre, TColor color)>;
  Stamps(Stage& stage, int reach, DrawSign draw) : stage_(stage), reach_(reach), draw_(std::move(draw)) {}
  void Put(Point3 centre, TColor color);

 private:
  void Cut(TBitmap& stamp, TColor color) const;
  Stage& stage_;
  int reach_;  // pixels from its centre to its farthest edge
  DrawSign draw_;
  std::map<TColor, TBitmap> stamps_;
};

}  // namespace quillbox::chart
