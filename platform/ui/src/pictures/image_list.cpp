#include "platform/base/properties.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/pictures/bitmap_impl.h"

namespace quillbox {

TImageList::TImageList(TComponent* owner, int width, int height)
    : TComponent(owner), width_(width), height_(height) {}

TImageList::~TImageList() {
  for (TChangeLink* link : links_) link->sender_ = nullptr;
}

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
  Changed();
  return first;
}

void TImageList::Replace(int index, const TBitmap& bitmap, TColor transparent) {
  images_.at(index) = Part(bitmap, {0, 0, bitmap.GetWidth(), bitmap.GetHeight()}, transparent);
  Changed();
}

void TImageList::Draw(TCanvas& canvas, int x, int y, int index) const {
  if (index < 0 || index >= Count()) return;
  images_[index]->Draw(canvas, {x, y, x + width_, y + canvas.Downwards() * height_});
}

// ---- Those who follow its changes ----

TChangeLink::~TChangeLink() {
  if (sender_) sender_->UnRegisterChanges(*this);
}

void TImageList::RegisterChanges(TChangeLink& link) {
  if (link.sender_) link.sender_->UnRegisterChanges(link);
  link.sender_ = this;
  links_.push_back(&link);
}

void TImageList::UnRegisterChanges(TChangeLink& link) {
  if (std::erase(links_, &link) > 0) link.sender_ = nullptr;
}

void TImageList::Changed() {
  const auto life = Life();
  const std::vector<TChangeLink*> links = links_;  // one may take itself or others out
  for (TChangeLink* link : links) {
    if (life.expired()) return;
    if (std::find(links_.begin(), links_.end(), link) != links_.end() && link->OnChange) link->OnChange(this);
  }
}

}  // namespace quillbox
