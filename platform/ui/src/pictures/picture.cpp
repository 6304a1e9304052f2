#include "platform/ui/pictures.h"

#include "platform/base/ansi.h"
#include "platform/base/filer.h"
#include "platform/base/files.h"
#include "platform/base/properties.h"
#include "platform/ui/metafile/metafile.h"

namespace quillbox {

const ClassInfo& TPicture::Info() {
  static const ClassInfo info = ClassTable<TPicture>("TPicture", TPersistent::Info());
  return info;
}
const ClassInfo& TPicture::Class() const { return Info(); }

void TPicture::Assign(const TPersistent& source) {
  if (const auto* picture = dynamic_cast<const TPicture*>(&source)) {
    if (picture != this) SetGraphic(picture->graphic_ ? picture->graphic_->Clone() : nullptr);
  } else if (const auto* graphic = dynamic_cast<const TGraphic*>(&source)) {
    SetGraphic(graphic->Clone());
  } else {
    TPersistent::Assign(source);
  }
}

void TPicture::SetGraphic(std::unique_ptr<TGraphic> graphic) {
  graphic_ = std::move(graphic);
  const auto changed = [this](TObject*) {
    if (OnChange) OnChange(this);
  };
  if (graphic_) graphic_->OnChange = changed;
  changed(this);
}

TBitmap& TPicture::Bitmap() {
  if (auto* bitmap = dynamic_cast<TBitmap*>(graphic_.get())) return *bitmap;
  SetGraphic(std::make_unique<TBitmap>());
  return static_cast<TBitmap&>(*graphic_);
}

void TPicture::LoadFromFile(const std::string& name) {
  TFileStream file(name, FileMode::Read);
  LoadFromStream(file);
}

void TPicture::LoadFromStream(TStream& stream) {
  if (OnProgress) OnProgress(this, psStarting, 0, false);
  TMemoryStream file(stream.ReadToEnd());
  std::unique_ptr<TGraphic> graphic = std::make_unique<TBitmap>();
  if (TMetafile::Recognises(file.Text())) graphic = std::make_unique<TMetafile>();
  graphic->LoadFromStream(file);  // a damaged file leaves the old picture
  SetGraphic(std::move(graphic));
  if (OnProgress) OnProgress(this, psEnding, 100, true);
}

void TPicture::SaveToFile(const std::string& name) const {
  if (!graphic_) throw EInvalidGraphic("There is no picture to save.");
  const std::string extension = UpperCase(ExtractFileExt(name));
  const auto* bitmap = dynamic_cast<const TBitmap*>(graphic_.get());
  if (const auto* metafile = dynamic_cast<const TMetafile*>(graphic_.get());
      metafile && (extension == ".EMF" || extension == ".WMF")) {
    TMetafile named(*metafile);
    named.SetEnhanced(extension == ".EMF");
    return named.SaveToFile(name);
  }
  if (!bitmap || (extension != ".PNG" && extension != ".JPG" && extension != ".JPEG"))
    return graphic_->SaveToFile(name);
  SaveFile(name, [&](TStream& stream) { bitmap->SaveAs(stream, extension == ".PNG" ? "PNG" : "JPEG"); });
}

// The class's name, then the graphic's own data.
void TPicture::DefineProperties(TFiler& filer) {
  const auto read = [this](TStream& stream) {
    unsigned char length = 0;
    stream.ReadBuffer(&length, 1);
    std::string name(length, '\0');
    stream.ReadBuffer(name.data(), length);
    std::unique_ptr<TGraphic> graphic;
    if (name == TIcon::Info().Name())
      graphic = std::make_unique<TIcon>();
    else if (name == TBitmap::Info().Name())
      graphic = std::make_unique<TBitmap>();
    else if (name == TMetafile::Info().Name())
      graphic = std::make_unique<TMetafile>();
    else if (!name.empty())
      throw EReadError("Class " + name + " not found");
    if (graphic) graphic->ReadData(stream);
    SetGraphic(std::move(graphic));
  };
  const auto write = [this](TStream& stream) {
    const std::string name = graphic_->ClassName();
    const auto length = static_cast<unsigned char>(name.size());
    stream.WriteBuffer(&length, 1);
    stream.WriteText(name);
    graphic_->WriteData(stream);
  };
  filer.DefineBinaryProperty("Data", read, write, !Empty());
}

}  // namespace quillbox
