#include "wordproc/engine/objects/paint_box.h"

#include "platform/base/properties.h"
#include "wordproc/document/document.h"
#include "wordproc/engine/objects/object_drawing.h"

namespace quillbox::wp {

const ClassInfo& TWPOPaintBox::Info() {
  static const ClassInfo info =
      ClassTable<TWPOPaintBox>("TWPOPaintBox", TWPOImage::Info())
          .Field("Stretch", &TWPOPaintBox::Stretch)
          .Object("Font", static_cast<ObjectFont& (TWPOPaintBox::*)()>(&TWPOPaintBox::Font))
          .StoredIf(&TWPOPaintBox::HasOwnFont)
          .Property("Color", &TWPOPaintBox::GetColor, &TWPOPaintBox::SetColor)
          .StoredIf(&TWPOPaintBox::HasOwnColor);
  return info;
}
const ClassInfo& TWPOPaintBox::Class() const { return Info(); }

void TWPOPaintBox::Paint() {
  if (OnPaintContents && !PaintPending) DrawContents();
  TWPOImage::Paint();
}

// What is drawn in the middle of painting needs no second painting.
void TWPOPaintBox::Changed() {
  if (!drawing_contents_) TWPOImage::Changed();
}

void TWPOPaintBox::DrawContents() {
  const ScopedValue drawing(drawing_contents_, true);
  if (!Stretch || bitmap_.Empty()) {
    const int pixel = PixelOf(*this);
    bitmap_.SetSize(std::max(ScreenRect.Width() / pixel, 1), std::max(ScreenRect.Height() / pixel, 1));
  }
  OnPaintContents(this);
  SetPicture(PictureOf(bitmap_));
  PaintPending = true;
}

}  // namespace quillbox::wp
