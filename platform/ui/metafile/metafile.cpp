#include "platform/ui/metafile/metafile.h"

#include <algorithm>
#include <cmath>

#include "platform/base/properties.h"
#include "platform/ui/metafile/files.h"
#include "platform/ui/metafile/recorder.h"

namespace quillbox {
namespace {

constexpr double kLargestSide = 1'000'000;  // pixels

int ToUnits(double pixels) {
  return static_cast<int>(std::lround(std::clamp(pixels, 0.0, kLargestSide) / metafile::kPixelsPerUnit));
}
int ToPixels(int units) {
  return units > 0 ? std::max(1, static_cast<int>(std::lround(units * metafile::kPixelsPerUnit))) : 0;
}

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

bool TMetafile::Recognises(std::string_view file) { return metafile::IsEmf(file) || metafile::IsWmf(file); }

void TMetafile::LoadFromStream(TStream& stream) {
  std::string file = stream.ReadToEnd();
  if (!Recognises(file)) throw EInvalidGraphic("Unknown picture format. Metafiles can be EMF or WMF files.");
  const bool enhanced = metafile::IsEmf(file);
  if (!enhanced) file = metafile::MakePlaceable(std::move(file));
  drawing_ = std::make_shared<metafile::Drawing>(enhanced ? metafile::ReadEmf(file) : metafile::ReadWmf(file));
  original_ = std::make_shared<std::string>(std::move(file));
  enhanced_ = enhanced;
  SetMMSize(std::max(1, ToUnits(drawing_->width)), std::max(1, ToUnits(drawing_->height)));
}

void TMetafile::SaveToStream(TStream& stream) const {
  if (Empty()) throw EInvalidGraphic("There is no picture to save.");
  if (original_ && metafile::IsEmf(*original_) == enhanced_) return stream.WriteText(*original_);
  stream.WriteText(enhanced_ ? metafile::WriteEmf(*drawing_, size_) : metafile::WriteWmf(*drawing_, size_));
}

}  // namespace quillbox
