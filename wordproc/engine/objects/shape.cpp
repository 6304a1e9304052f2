#include "wordproc/engine/objects/shape.h"

#include <utility>

#include "platform/base/properties.h"
#include "wordproc/engine/objects/object_drawing.h"

namespace quillbox::wp {
namespace {

constexpr int kWidestPen = 1000;  // widths come from files

}  // namespace

TWPOShape::TWPOShape() {
  pen_.OnChange = brush_.OnChange = [this](TObject*) { Changed(); };
}

const ClassInfo& TWPOShape::Info() {
  static const ClassInfo info =
      ClassTable<TWPOShape>("TWPOShape", TWPObject::Info())
          .Object("Pen", &TWPOShape::Pen)
          .Object("Brush", &TWPOShape::Brush)
          .Enumeration("Shape",
                       {"stRectangle", "stSquare", "stRoundRect", "stRoundSquare", "stEllipse", "stCircle"},
                       &TWPOShape::GetShape, &TWPOShape::SetShape, stRectangle)
          .Field("Caption", &TWPOShape::Caption, std::string())
          .Property("Color", &TWPOShape::GetColor, &TWPOShape::SetColor)
          .StoredIf(&TWPOShape::HasOwnColor);
  return info;
}
const ClassInfo& TWPOShape::Class() const { return Info(); }

void TWPOShape::SetShape(TShapeType shape) {
  if (std::exchange(shape_, shape) != shape) Changed();
}

TRect TWPOShape::Outline(const TRect& place, int pen_width) const {
  const int loss = std::max(pen_width - 1, 0);
  TRect outline = TRect::Sized(place.left + pen_width / 2, place.top + pen_width / 2, place.Width() - loss,
                               place.Height() - loss);
  if (shape_ != stSquare && shape_ != stRoundSquare && shape_ != stCircle) return outline;
  const int side = std::min(outline.Width(), outline.Height());
  return TRect::Sized(outline.left + (outline.Width() - side) / 2, outline.top + (outline.Height() - side) / 2,
                      side, side);
}

void TWPOShape::Paint() {
  TCanvas* canvas = CanvasOf(*this);
  if (!canvas) return;
  if (!Transparent) Canvas->FillRect(ScreenRect, GetColor());
  const int pen_width = std::clamp(pen_.GetWidth(), 0, kWidestPen) * PixelOf(*this);
  canvas->Pen().Assign(pen_);
  canvas->Pen().SetWidth(pen_width);
  canvas->Brush().Assign(brush_);
  const TRect outline = Outline(ScreenRect, pen_width);
  const int corner = std::min(outline.Width(), outline.Height()) / 4;
  if (shape_ == stRectangle || shape_ == stSquare)
    canvas->Rectangle(outline);
  else if (shape_ == stRoundRect || shape_ == stRoundSquare)
    canvas->RoundRect(outline, corner, corner);
  else
    canvas->Ellipse(outline);

  if (!Caption.empty()) {
    Canvas->SelectFont(*this);
    canvas->Brush().SetStyle(bsClear);
    TRect room = outline.Inflated(-canvas->TextWidth("A") / 2, 0);
    canvas->DrawText(Caption, room, dtCenter | dtVCenter | dtSingleLine | dtEndEllipsis | dtNoPrefix);
  }
  canvas->Pen().Assign(TPen());
  canvas->Brush().Assign(TBrush());
}

}  // namespace quillbox::wp
