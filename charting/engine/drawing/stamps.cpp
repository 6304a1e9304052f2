#include "charting/engine/drawing/stamps.h"

namespace quillbox::chart {

void Stamps::Cut(TBitmap& stamp, TColor color) const {
  const Point3 middle = AtDepth(stage_.view.Plot().Rounded().Centre(), stage_.view.Depth() / 2);
  const TPoint seen = ToPixel(stage_.Project(middle));
  stamp.SetSize(2 * reach_, 2 * reach_);
  stamp.Fill(clNone);
  Painter painter(stamp.Canvas());
  stamp.Canvas().SetOrigin(reach_ - seen.x, reach_ - seen.y);
  Stage own(painter, stage_.view);
  draw_(own, middle, color);
}

void Stamps::Put(Point3 centre, TColor color) {
  constexpr size_t kMostColors = 256;
  auto stamp = stamps_.find(color);
  if (stamp == stamps_.end()) {
    if (stamps_.size() == kMostColors) return draw_(stage_, centre, color);
    stamp = stamps_.try_emplace(color).first;
    Cut(stamp->second, color);
  }
  stage_.painter.Picture(Rect::Around(stage_.Project(centre), {2 * reach_, 2 * reach_}), stamp->second);
}

}  // namespace quillbox::chart
