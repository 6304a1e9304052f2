#include "platform/ui/clipboard.h"

#include "platform/ui/metafile/metafile.h"
#include "platform/ui/src/bridge.h"

namespace quillbox {
namespace {

// The names that other programs know a format by. The first is what we write.
QStringList MimeTypes(const std::string& name) {
  if (name == "Rich Text Format") return {"text/rtf", "application/rtf"};
  if (name == "HTML Format") return {"text/html"};
  if (name == "UTF-8 Text") return {"text/plain"};
  return {"application/x-quillbox;format=\"" + ToQString(name) + "\""};
}

// Office programs ask for the last name of each.
const QStringList kEmfTypes = {"image/emf", "image/x-emf",
                               R"(application/x-openoffice-emf;windows_formatname="Image EMF")"};
const QStringList kWmfTypes = {"image/wmf", "image/x-wmf",
                               R"(application/x-openoffice-wmf;windows_formatname="Image WMF")"};

// Alone: office programs would take a bitmap beside it, and print that.
void AddMetafile(QMimeData& data, const TMetafile& picture) {
  TMemoryStream file;
  picture.SaveToStream(file);
  const QByteArray bytes = QByteArrayView(file.Text()).toByteArray();
  for (const QString& type : picture.GetEnhanced() ? kEmfTypes : kWmfTypes) data.setData(type, bytes);
}

// See-through pixels would be black in formats that have none.
class MimeData : public QMimeData {
 protected:
  QVariant retrieveData(const QString& type, QMetaType wanted) const override {
    static const QStringList kOpaqueTypes = {"image/bmp", "image/jpeg", "image/jpg", "image/ppm"};
    const QImage image = kOpaqueTypes.contains(type) ? qvariant_cast<QImage>(imageData()) : QImage();
    if (!image.hasAlphaChannel()) return QMimeData::retrieveData(type, wanted);
    QImage opaque = OnWhite(image);
    opaque.setDotsPerMeterX(image.dotsPerMeterX());
    opaque.setDotsPerMeterY(image.dotsPerMeterY());
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    opaque.save(&file, type.section('/', 1).toLatin1());
    return file.data();
  }
};

const QMimeData* Contents() { return QGuiApplication::clipboard()->mimeData(); }

QString MetafileType() {  // empty: there is none
  for (const QString& type : kEmfTypes + kWmfTypes)
    if (Contents() && Contents()->hasFormat(type)) return type;
  return {};
}

}  // namespace

TClipboard& Clipboard() {
  static TClipboard clipboard;
  return clipboard;
}

void TClipboard::Set(const Content& content) {
  auto data = std::make_unique<MimeData>();
  if (!content.text.empty()) data->setText(ToQString(content.text));
  for (const auto& [name, bytes] : content.formats) {
    const QByteArray copy(bytes.data(), static_cast<qsizetype>(bytes.size()));
    for (const QString& type : MimeTypes(name)) data->setData(type, copy);
  }
  if (content.metafile && !content.metafile->Empty()) AddMetafile(*data, *content.metafile);
  if (content.bitmap && !content.bitmap->Empty()) {
    QImage image = ToQImage(*content.bitmap);
    image.setDotsPerMeterX(std::max(content.resolution.cx, 0));  // 0 changes nothing
    image.setDotsPerMeterY(std::max(content.resolution.cy, 0));
    data->setImageData(image);
  }
  QGuiApplication::clipboard()->setMimeData(data.release());
}

void TClipboard::SetGraphic(const TGraphic& graphic) {
  Set({{}, {}, dynamic_cast<const TBitmap*>(&graphic), dynamic_cast<const TMetafile*>(&graphic)});
}

std::string TClipboard::GetText() const { return FromQString(QGuiApplication::clipboard()->text()); }
bool TClipboard::HasText() const { return Contents() && Contents()->hasText(); }

bool TClipboard::HasFormat(const std::string& name) const {
  for (const QString& type : MimeTypes(name)) {
    if (Contents() && Contents()->hasFormat(type)) return true;
  }
  return false;
}

std::string TClipboard::GetFormat(const std::string& name) const {
  for (const QString& type : MimeTypes(name)) {
    if (Contents() && Contents()->hasFormat(type)) return Contents()->data(type).toStdString();
  }
  return {};
}

bool TClipboard::HasBitmap() const { return Contents() && Contents()->hasImage(); }

TBitmap TClipboard::GetBitmap() const {
  TBitmap bitmap;
  if (HasBitmap()) SetQImage(bitmap, qvariant_cast<QImage>(Contents()->imageData()));
  return bitmap;
}

bool TClipboard::HasMetafile() const { return !MetafileType().isEmpty(); }

std::unique_ptr<TGraphic> TClipboard::GetGraphic() const {
  if (HasMetafile()) {
    TMemoryStream file(Contents()->data(MetafileType()).toStdString());
    auto picture = std::make_unique<TMetafile>();
    try {
      picture->LoadFromStream(file);
      return picture;
    } catch (const EInvalidGraphic&) {
      if (!HasBitmap()) throw;
    }
  }
  return HasBitmap() ? GetBitmap().Clone() : nullptr;
}

void TClipboard::Clear() { QGuiApplication::clipboard()->clear(); }

}  // namespace quillbox
