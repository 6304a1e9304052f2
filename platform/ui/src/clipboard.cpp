#include "platform/ui/clipboard.h"

#include "platform/ui/src/bridge.h"

namespace quillbox {
namespace {

// The names that other programs know a format by. The first is what we write.
QStringList MimeTypes(const std::string& name) {
  if (name == "Rich Text Format") return {"text/rtf", "application/rtf"};
  if (name == "HTML Format") return {"text/html"};
  return {"application/x-quillbox;format=\"" + ToQString(name) + "\""};
}

const QMimeData* Contents() { return QGuiApplication::clipboard()->mimeData(); }

}  // namespace

TClipboard& Clipboard() {
  static TClipboard clipboard;
  return clipboard;
}

void TClipboard::Set(const Content& content) {
  auto* data = new QMimeData;  // the clipboard takes it over
  if (!content.text.empty()) data->setText(ToQString(content.text));
  for (const auto& [name, bytes] : content.formats) {
    const QByteArray copy(bytes.data(), static_cast<qsizetype>(bytes.size()));
    for (const QString& type : MimeTypes(name)) data->setData(type, copy);
  }
  if (content.bitmap && !content.bitmap->Empty()) data->setImageData(ToQImage(*content.bitmap));
  QGuiApplication::clipboard()->setMimeData(data);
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

void TClipboard::Clear() { QGuiApplication::clipboard()->clear(); }

}  // namespace quillbox
