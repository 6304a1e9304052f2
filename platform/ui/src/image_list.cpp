#include "platform/base/properties.h"
#include "platform/ui/src/bitmap_impl.h"
#include "platform/ui/src/bridge.h"

namespace quillbox {

TImageList::TImageList(TComponent* owner, int width, int height)
    : TComponent(owner), width_(width), height_(height) {}

const ClassInfo& TImageList::Info() {
  static const ClassInfo info = ClassTable<TImageList>("TImageList", TComponent::Info());
  return info;
}
const ClassInfo& TImageList::Class() const { return Info(); }

namespace {

std::unique_ptr<TBitmap> Part(const TBitmap& bitmap, const QRect& part, TColor transparent) {
  auto image = std::make_unique<TBitmap>();
  if (part.size() == QSize(bitmap.GetWidth(), bitmap.GetHeight()))
    *image = bitmap;
  else
    SetQImage(*image, ToQImage(bitmap).copy(part));
  if (transparent != clNone) {
    image->Transparent = true;
    image->SetTransparentColor(transparent);
  }
  return image;
}

}  // namespace

int TImageList::Add(const TBitmap& bitmap, TColor transparent) {
  const int first = Count();
  const int several = bitmap.GetHeight() == height_ ? std::max(1, bitmap.GetWidth() / width_) : 1;
  for (int i = 0; i < several; ++i) {
    const QRect part =
        several == 1 ? QRect(0, 0, bitmap.GetWidth(), bitmap.GetHeight()) : QRect(i * width_, 0, width_, height_);
    images_.push_back(Part(bitmap, part, transparent));
  }
  return first;
}

void TImageList::Replace(int index, const TBitmap& bitmap, TColor transparent) {
  images_.at(index) = Part(bitmap, {0, 0, bitmap.GetWidth(), bitmap.GetHeight()}, transparent);
}

void TImageList::Clear() { images_.clear(); }

void TImageList::Draw(TCanvas& canvas, int x, int y, int index, bool enabled) const {
  if (index < 0 || index >= Count()) return;
  const int down = canvas.GetMapping() == TCanvas::Mapping::Pixels ? height_ : -height_;
  const TRect place{x, y, x + width_, y + down};
  if (enabled)
    images_[index]->Draw(canvas, place);
  else
    images_[index]->Greyed().Draw(canvas, place);
}

}  // namespace quillbox
