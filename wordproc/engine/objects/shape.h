#pragma once

#include "platform/ui/graphics.h"
#include "wordproc/document/objects/object.h"

namespace quillbox::wp {

enum TShapeType { stRectangle, stSquare, stRoundRect, stRoundSquare, stEllipse, stCircle };

// A rectangle or ellipse with a caption.
class TWPOShape : public TWPObject {
 public:
  TWPOShape();
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  TPen& Pen() { return pen_; }
  TBrush& Brush() { return brush_; }
  TShapeType GetShape() const { return shape_; }
  void SetShape(TShapeType shape);
  std::string Caption;

  void Paint() override;
  TRect Outline(const TRect& place, int pen_width) const;  // through the middle of the pen

 private:
  TPen pen_;
  TBrush brush_;
  TShapeType shape_ = stRectangle;
};

}  // namespace quillbox::wp
