#include <algorithm>

#include "platform/base/filer.h"
#include "platform/base/files.h"
#include "platform/base/properties.h"
#include "platform/ui/metafile/metafile.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/pictures/bitmap_impl.h"
#include "platform/ui/src/pictures/bmp_writer.h"
#include "platform/ui/src/pictures/picture_reader.h"

namespace quillbox {

// ---- TGraphic ----
void TGraphic::LoadFromFile(const std::string& name) {
  TFileStream file(name, FileMode::Read);
  LoadFromStream(file);
}

void TGraphic::SaveToFile(const std::string& name) const {
  SaveFile(name, [this](TStream& stream) { SaveToStream(stream); });
}

void TGraphic::ReadData(TStream& stream) {
  std::uint32_t size = 0;
  stream.ReadBuffer(&size, sizeof size);
  if (size > stream.GetSize() - stream.GetPosition()) throw EReadError("The stream holds a damaged picture.");
  std::string data(size, '\0');
  stream.ReadBuffer(data.data(), size);
  TMemoryStream file(data);
  if (size) LoadFromStream(file);
}

void TGraphic::WriteData(TStream& stream) const {
  TMemoryStream file;
  // A BMP file has no see-through pixels.
  if (const auto* bitmap = dynamic_cast<const TBitmap*>(this); &Class() == &TBitmap::Info() && bitmap->HasAlpha())
    bitmap->SaveAs(file, "PNG");
  else if (!Empty())
    SaveToStream(file);
  const auto size = static_cast<std::uint32_t>(file.GetSize());
  stream.WriteBuffer(&size, sizeof size);
  stream.WriteText(file.Text());
}

void TGraphic::DefineProperties(TFiler& filer) {
  filer.DefineBinaryProperty(
      "Data", [this](TStream& stream) { ReadData(stream); }, [this](TStream& stream) { WriteData(stream); },
      !Empty());
}

// ---- TBitmap ----
void TBitmap::Impl::BeginPainting() {
  if (image.isNull()) nowhere = QImage(1, 1, QImage::Format_RGB32);
  painter->begin(image.isNull() ? &nowhere : &image);
  if (image.isNull()) painter->setClipRect(QRect());
}

void TBitmap::Impl::Replace(const QImage& pixels) {
  if (painter) painter->end();
  image = pixels;
  sharp = QImage();
  if (!painter) return;
  BeginPainting();
  canvas->DeviceChanged();
}

TBitmap::TBitmap() : impl_(std::make_unique<Impl>()) {}
TBitmap::TBitmap(int width, int height) : TBitmap() { SetSize(width, height); }
TBitmap::TBitmap(const TBitmap& other) : TBitmap() { *this = other; }
TBitmap::~TBitmap() = default;

TBitmap& TBitmap::operator=(const TBitmap& other) {
  if (this == &other) return *this;
  const QImage sharp = other.impl_->sharp;
  impl_->Replace(other.impl_->Copy());
  impl_->sharp = sharp;
  Transparent = other.Transparent;
  transparent_color_ = other.transparent_color_;
  monochrome_ = other.monochrome_;
  PixelFormat = other.PixelFormat;
  Changed();
  return *this;
}

const ClassInfo& TBitmap::Info() {
  static const ClassInfo info = ClassTable<TBitmap>("TBitmap", TPersistent::Info());
  return info;
}
const ClassInfo& TBitmap::Class() const { return Info(); }

void TBitmap::Assign(const TPersistent& source) {
  if (const auto* bitmap = dynamic_cast<const TBitmap*>(&source)) {
    *this = *bitmap;
  } else if (const auto* metafile = dynamic_cast<const TMetafile*>(&source)) {
    constexpr int kLargestSide = 4000;  // a file may claim any size
    QSize size(metafile->GetWidth(), metafile->GetHeight());
    if (std::max(size.width(), size.height()) > kLargestSide)
      size = size.scaled(kLargestSide, kLargestSide, Qt::KeepAspectRatio).expandedTo({1, 1});
    *this = metafile->ToBitmap(size.width(), size.height());
  } else if (const auto* picture = dynamic_cast<const TPicture*>(&source)) {
    if (!picture->GetGraphic())
      SetSize(0, 0);
    else
      Assign(*picture->GetGraphic());
  } else {
    TGraphic::Assign(source);
  }
}

bool TBitmap::Empty() const { return impl_->image.isNull(); }
int TBitmap::GetWidth() const { return impl_->image.width(); }
int TBitmap::GetHeight() const { return impl_->image.height(); }

void TBitmap::SetSize(int width, int height) {
  if (width == GetWidth() && height == GetHeight()) return;
  if (width <= 0 || height <= 0) {
    impl_->Replace(QImage());
    return Changed();
  }
  const QImage old = impl_->Copy();
  QImage fresh(width, height, old.isNull() ? QImage::Format_RGB32 : old.format());
  if (fresh.isNull()) throw EInvalidGraphic("There is not enough memory for a picture of this size.");
  fresh.fill(old.hasAlphaChannel() ? Qt::transparent : Qt::white);
  const int rows = std::min(height, old.height());
  const int bytes = 4 * std::min(width, old.width());
  for (int y = 0; y < rows; ++y) std::copy_n(old.constScanLine(y), bytes, fresh.scanLine(y));
  impl_->Replace(fresh);
  Changed();
}

void TBitmap::Fill(TColor color) {
  if (Empty()) return;
  QImage fresh(impl_->image.size(), color == clNone ? QImage::Format_ARGB32_Premultiplied : impl_->image.format());
  if (fresh.isNull()) throw EInvalidGraphic("There is not enough memory for a picture of this size.");
  fresh.fill(ToQColor(color));
  impl_->Replace(fresh);
  Changed();
}

bool TBitmap::HasAlpha() const { return impl_->image.hasAlphaChannel(); }

TCanvas& TBitmap::Canvas() {
  if (impl_->canvas) return *impl_->canvas;
  impl_->painter = std::make_unique<QPainter>();
  impl_->BeginPainting();
  impl_->canvas = std::make_unique<PainterCanvas>(*impl_->painter, &impl_->image, 96, 96, false);
  impl_->canvas->on_drawn = [this] {
    impl_->sharp = QImage();
    Changed();
  };
  return *impl_->canvas;
}

std::uint32_t* TBitmap::ScanLine(int y) {
  impl_->sharp = QImage();
  if (y < 0 || y >= GetHeight()) throw EInvalidGraphic("Scan line index out of range");
  // While a canvas is open the pixels are already ours alone; detaching would part them from it.
  const uchar* line = impl_->painter ? impl_->image.constScanLine(y) : impl_->image.scanLine(y);
  return reinterpret_cast<std::uint32_t*>(const_cast<uchar*>(line));
}

const std::uint32_t* TBitmap::ScanLine(int y) const {
  if (y < 0 || y >= GetHeight()) throw EInvalidGraphic("Scan line index out of range");
  return reinterpret_cast<const std::uint32_t*>(impl_->image.constScanLine(y));
}

void TBitmap::Draw(TCanvas& canvas, const TRect& rect) const {
  if (Empty()) return;
  const TRect whole{0, 0, GetWidth(), GetHeight()};
  if (Transparent)
    canvas.BrushCopy(rect, *this, whole, GetTransparentColor());
  else
    canvas.CopyRect(rect, *this, whole);
}

TColor TBitmap::GetTransparentColor() const {
  if (transparent_color_ != clDefault || Empty()) return transparent_color_;
  const QRgb pixel = ScanLine(GetHeight() - 1)[0];
  return RGB(qRed(pixel), qGreen(pixel), qBlue(pixel));
}

void TBitmap::SetTransparentColor(TColor color) {
  transparent_color_ = color == clDefault ? clDefault : ColorToRGB(color);
  Changed();
}

// Every pixel becomes black or white; later drawing is not held to it.
void TBitmap::SetMonochrome(bool on) {
  monochrome_ = on;
  if (!on || Empty()) return;
  for (int y = 0; y < GetHeight(); ++y) {
    std::uint32_t* line = ScanLine(y);
    for (int x = 0; x < GetWidth(); ++x) line[x] = qGray(line[x]) < 128 ? 0xFF000000 : 0xFFFFFFFF;
  }
  Changed();
}

void TBitmap::LoadFromStream(TStream& stream) {
  TMemoryStream file(stream.ReadToEnd());
  if (!TMetafile::Recognises(file.Text())) return SetQImage(*this, DecodePicture(file));
  TMetafile metafile;
  metafile.LoadFromStream(file);
  Assign(metafile);
}

void TBitmap::SaveToStream(TStream& stream) const { SaveAs(stream, "BMP"); }

void TBitmap::SaveAs(TStream& stream, const std::string& format) const {
  constexpr int kJpegQuality = 90;
  if (Empty()) throw EInvalidGraphic("There is no picture to save.");
  QImage image = impl_->View();
  if (format != "PNG") {
    // No see-through pixels in these files: they become white.
    if (image.hasAlphaChannel()) image = OnWhite(image);
    if (format == "BMP") return stream.WriteText(EncodeBmp(image, monochrome_ ? pf1bit : PixelFormat));
    image = image.convertToFormat(QImage::Format_RGB888);
  }
  const QByteArray data = EncodePicture(image, format.c_str(), format == "PNG" ? -1 : kJpegQuality);
  stream.WriteBuffer(data.constData(), data.size());
}

std::unique_ptr<TGraphic> TBitmap::Clone() const { return std::make_unique<TBitmap>(*this); }

namespace {

QImage GreyedImage(const QImage& image) {
  QImage result = image.convertToFormat(QImage::Format_ARGB32);
  for (int y = 0; y < result.height(); ++y) {
    auto* pixel = reinterpret_cast<QRgb*>(result.scanLine(y));
    for (int x = 0; x < result.width(); ++x) {
      const int grey = qGray(pixel[x]);
      pixel[x] = qRgba(grey, grey, grey, qAlpha(pixel[x]) * 2 / 5);
    }
  }
  return result;
}

}  // namespace

QImage WithoutColor(const QImage& image, TColor color) {
  const QRgb key = ToQColor(color).rgb() & RGB_MASK;
  QImage result = image.convertToFormat(QImage::Format_ARGB32_Premultiplied);
  for (int y = 0; y < result.height(); ++y) {
    auto* pixel = reinterpret_cast<QRgb*>(result.scanLine(y));
    for (int x = 0; x < result.width(); ++x) {
      if ((pixel[x] & RGB_MASK) == key) pixel[x] = 0;
    }
  }
  return result;
}

TBitmap TBitmap::WithAlpha() const {
  TBitmap clear(*this);
  if (Transparent && !Empty()) SetQImage(clear, WithoutColor(impl_->Copy(), GetTransparentColor()));
  clear.Transparent = false;
  return clear;
}

TBitmap TBitmap::Silhouette(TColor color) const {
  constexpr int kDarkBelow = 160;
  const QRgb ink = ToQColor(color).rgb() & RGB_MASK;
  QImage image = ToQImage(WithAlpha()).convertToFormat(QImage::Format_ARGB32);
  for (int y = 0; y < image.height(); ++y)
    for (QRgb& pixel : std::span(reinterpret_cast<QRgb*>(image.scanLine(y)), image.width()))
      pixel = qGray(pixel) < kDarkBelow ? (pixel & ~RGB_MASK) | ink : 0;
  TBitmap result;
  SetQImage(result, image);
  return result;
}

TBitmap TBitmap::Greyed() const {
  const TBitmap clear = WithAlpha();
  TBitmap grey;
  SetQImage(grey, GreyedImage(clear.impl_->Copy()));
  if (!impl_->sharp.isNull()) grey.impl_->sharp = GreyedImage(impl_->sharp);
  return grey;
}

// ---- TIcon ----
const ClassInfo& TIcon::Info() {
  static const ClassInfo info = ClassTable<TIcon>("TIcon", TPersistent::Info());
  return info;
}
const ClassInfo& TIcon::Class() const { return Info(); }

void TIcon::SaveToStream(TStream& stream) const {
  if (Empty()) throw EInvalidGraphic("There is no picture to save.");
  const QByteArray data = EncodePicture(impl().View().convertToFormat(QImage::Format_ARGB32), "ICO");
  stream.WriteBuffer(data.constData(), data.size());
}

std::unique_ptr<TGraphic> TIcon::Clone() const { return std::make_unique<TIcon>(*this); }

// ---- Between Qt's pictures and ours ----
QImage ToQImage(const TBitmap& bitmap) { return bitmap.impl().Copy(); }

void SetQImage(TBitmap& bitmap, const QImage& image) {
  bitmap.impl().Replace(
      image.convertToFormat(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32));
  if (bitmap.OnChange) bitmap.OnChange(&bitmap);
}

QImage OnWhite(const QImage& image) {
  QImage ground(image.size(), QImage::Format_RGB32);
  ground.fill(Qt::white);
  QPainter(&ground).drawImage(0, 0, image);
  return ground;
}

QIcon ToQIcon(const TBitmap& glyph, const TBitmap& highlighted) {
  QIcon icon;
  const auto add = [&](const TBitmap& bitmap, QIcon::Mode mode) {
    if (bitmap.Empty()) return;
    icon.addPixmap(QPixmap::fromImage(bitmap.impl().Copy()), mode);
    QImage sharp = bitmap.impl().sharp;
    if (sharp.isNull()) return;
    sharp.setDevicePixelRatio(2);
    icon.addPixmap(QPixmap::fromImage(sharp), mode);
  };
  add(glyph, QIcon::Normal);
  add(highlighted, QIcon::Active);
  return icon;
}

}  // namespace quillbox
