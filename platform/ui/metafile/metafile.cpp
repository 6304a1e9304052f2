#include "platform/ui/metafile/metafile.h"

#include <algorithm>

#include "platform/base/numbers.h"
#include "platform/base/properties.h"
#include "platform/ui/metafile/drawing.h"
#include "platform/ui/metafile/recorder.h"

namespace quillbox {
namespace {

constexpr int kUnitsPerInch = 2540;  // hundredths of a millimetre
constexpr int kPixelsPerInch = 96;
constexpr int kLargestSide = 1'000'000;  // pixels

int ToUnits(int pixels) { return MulDiv(std::clamp(pixels, 0, kLargestSide), kUnitsPerInch, kPixelsPerInch); }
int ToPixels(int units) { return units > 0 ? std::max(1, MulDiv(units, kPixelsPerInch, kUnitsPerInch)) : 0; }

}  // namespace

TMetafile::TMetafile(const TMetafile& other) : TGraphic() { *this = other; }

TMetafile& TMetafile::operator=(const TMetafile& other) {
  if (this == &other) return *this;
  drawing_ = other.drawing_;
  original_ = other.original_;
  size_ = other.size_;
  enhanced_ = other.enhanced_;
  Changed();
  return *this;
}

const ClassInfo& TMetafile::Info() {
  static const ClassInfo info = ClassTable<TMetafile>("TMetafile", TPersistent::Info());
  return info;
}
const ClassInfo& TMetafile::Class() const { return Info(); }

void TMetafile::Assign(const TPersistent& source) {
  if (const auto* other = dynamic_cast<const TMetafile*>(&source)) {
    *this = *other;
  } else if (const auto* picture = dynamic_cast<const TPicture*>(&source)) {
    picture->GetGraphic() ? Assign(*picture->GetGraphic()) : Clear();
  } else {
    TGraphic::Assign(source);
  }
}

std::unique_ptr<TGraphic> TMetafile::Clone() const { return std::make_unique<TMetafile>(*this); }

void TMetafile::Clear() {
  drawing_.reset();
  original_.reset();
  size_ = {};
  Changed();
}

TMetafile TMetafile::Record(int width, int height, const std::function<void(TCanvas&)>& draw) {
  TMetafile picture;
  if (width <= 0 || height <= 0) return picture;
  picture.drawing_ = std::make_shared<metafile::Drawing>(metafile::RecordDrawing(width, height, draw));
  picture.SetSize(width, height);
  return picture;
}

void TMetafile::Draw(TCanvas& canvas, const TRect& rect) const {
  if (drawing_) canvas.Replay(*drawing_, rect);
}

TBitmap TMetafile::ToBitmap(int width, int height, TColor ground) const {
  TBitmap bitmap(width, height);
  bitmap.Fill(ground);
  Draw(bitmap.Canvas(), {0, 0, width, height});
  return bitmap;
}

int TMetafile::GetWidth() const { return ToPixels(size_.cx); }
int TMetafile::GetHeight() const { return ToPixels(size_.cy); }
void TMetafile::SetSize(int width, int height) { SetMMSize(ToUnits(width), ToUnits(height)); }

void TMetafile::SetMMSize(int width, int height) {
  const int largest = ToUnits(kLargestSide);
  size_ = {std::clamp(width, 0, largest), std::clamp(height, 0, largest)};
  Changed();
}

// ---- Files ----

bool TMetafile::Recognises(std::string_view) { return false; }
void TMetafile::LoadFromStream(TStream&) { throw EInvalidGraphic("Metafiles cannot be read yet."); }
void TMetafile::SaveToStream(TStream&) const { throw EInvalidGraphic("Metafiles cannot be written yet."); }

}  // namespace quillbox
