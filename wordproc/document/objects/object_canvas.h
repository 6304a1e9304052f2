#pragma once

#include "platform/base/colors.h"
#include "platform/base/geometry.h"

namespace quillbox::wp {

class Picture;
class TWPObject;
class TWPObjectBase;

// All that objects need in order to draw themselves. The painting layer puts it over a
// real canvas; objects of that layer may ask their canvas for more.
class ObjectCanvas {
 public:
  virtual ~ObjectCanvas() = default;
  virtual void FillRect(const TRect& rect, TColor color) = 0;
  // Into `rect`, of which only `shown` is seen.
  virtual void DrawPicture(const Picture& picture, const TRect& rect, const TRect& shown, bool transparent) = 0;
  // With the paper's colour or background picture, as it lies behind the object.
  virtual void FillBackground(const TWPObjectBase& object, const TRect& rect) = 0;
  // The object's font at the present resolution; a size below 1 counts as 10 points.
  virtual void SelectFont(const TWPObject& object) = 0;
  // A picture of the object's window control.
  virtual void DrawControl(TWPObject& object, const TRect& rect) = 0;
};

}  // namespace quillbox::wp
