#pragma once

#include "platform/ui/pictures.h"
#include "wordproc/formats/objects/image.h"

namespace quillbox::wp {

// A picture that the application draws: once, and again after ClearPaintPending.
class TWPOPaintBox : public TWPOImage {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  bool Stretch = false;          // the bitmap keeps the size that it has; else it follows the object's
  TNotifyEvent OnPaintContents;  // draws on Bitmap()
  TBitmap& Bitmap() { return bitmap_; }

  void Paint() override;
  void Changed() override;

 private:
  void DrawContents();
  TBitmap bitmap_;
  bool drawing_contents_ = false;
};

}  // namespace quillbox::wp
