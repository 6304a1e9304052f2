#include "wordproc/document/objects/line_and_image.h"

#include <fcntl.h>

#include <cerrno>

#include "platform/base/filer.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "wordproc/document/defs/units.h"
#include "wordproc/document/io/protocol.h"
#include "wordproc/document/objects/registry.h"

namespace quillbox::wp {
namespace {

constexpr int kRuleHeight = 40;
constexpr int kThinnestSizedRule = 30;

// Writes the bytes under a name that no file had. Returns it, or nothing when that failed.
std::string WriteNewFile(const std::string& folder, const std::string& extension, std::string_view bytes) {
  for (unsigned number = 1; number != 0; ++number) {
    const std::string name = JoinPath(folder, "PIC" + IntToHex(number, 4) + extension);
    const int fd = open(NameToSystem(name).c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    if (fd < 0 && errno == EEXIST) continue;
    if (fd < 0) break;
    const auto size = static_cast<std::int64_t>(bytes.size());
    if (TFileStream(fd).Write(bytes.data(), size) == size) return name;
    DeleteFile(name);
    break;
  }
  return {};
}

}  // namespace

// ---- The rule ----

TWPOHorzLine::TWPOHorzLine() {
  UsePageWidth = true;
  SetHeightTW(kRuleHeight);
}

const ClassInfo& TWPOHorzLine::Info() {
  static const ClassInfo info("TWPOHorzLine", &TWPObject::Info());
  return info;
}
const ClassInfo& TWPOHorzLine::Class() const { return Info(); }

void TWPOHorzLine::Paint() {
  if (Canvas) Canvas->FillRect(ScreenRect, clBlack);
}

void TWPOHorzLine::WriteHTML(TWPCustomTextWriter& writer) {
  const int points = (GetHeightTW() + kTwipsPerPoint / 2) / kTwipsPerPoint;
  writer.WriteRaw(GetHeightTW() < kThinnestSizedRule ? "<hr/>\r\n" : "<hr SIZE=" + IntToStr(points) + "/>\r\n");
}

// ---- The picture ----

const ClassInfo& TWPOImageObject::Info() {
  static const ClassInfo info("TWPOImageObject", &TWPObject::Info());
  return info;
}
const ClassInfo& TWPOImageObject::Class() const { return Info(); }

void TWPOImageObject::Assign(const TPersistent& source) {
  if (const auto* image = dynamic_cast<const TWPOImageObject*>(&source)) {
    SetPicture(image->GetPicture());
    SetCrop(image->Crop());
    FromPage = image->FromPage;
  } else {
    TWPObject::Assign(source);
  }
}

void TWPOImageObject::DefineProperties(TFiler& filer) {
  TWPObject::DefineProperties(filer);
  filer.DefineBinaryProperty(
      "PictureData", [this](TStream& stream) { LoadData(stream); }, [this](TStream& stream) { SaveData(stream); },
      CopyingToClipboard() && !GetPicture().Empty());
}

ObjectPtr TWPOImageObject::Clone() {
  ObjectPtr copy = TWPObject::Clone();
  if (!copy) return nullptr;
  copy->Assign(*this);  // shares the bytes, and brings those of a linked picture too
  copy->DataLoaded = DataLoaded || !GetPicture().Empty();
  return copy;
}

void TWPOImageObject::SetPicture(Picture picture) {
  picture_ = std::move(picture);
  crop_ = {};
  HTMLImageFile.clear();
  FontChanged();
}

void TWPOImageObject::SetCrop(const TRect& crop) {
  const auto fits = [](int first, int second) {
    return first >= 0 && second >= 0 && first + second < kWholePicture;
  };
  if (fits(crop.left, crop.right) && fits(crop.top, crop.bottom)) crop_ = crop;
}

TSize TWPOImageObject::WholeSize(TSize shown) const {
  return {MulDiv(shown.cx, kWholePicture, kWholePicture - crop_.left - crop_.right),
          MulDiv(shown.cy, kWholePicture, kWholePicture - crop_.top - crop_.bottom)};
}

TSize TWPOImageObject::ShownSize(TSize whole) const {
  return {MulDiv(whole.cx, kWholePicture - crop_.left - crop_.right, kWholePicture),
          MulDiv(whole.cy, kWholePicture - crop_.top - crop_.bottom, kWholePicture)};
}

std::string TWPOImageObject::GetDataExt() const { return std::string(GetPicture().Type()); }
std::string TWPOImageObject::GetPictureExt() const {
  return GetPicture().Empty() ? std::string() : "." + GetDataExt();
}

bool TWPOImageObject::LosesLink(const std::string& file, const std::string& folder) const {
  return !file.empty() && !folder.empty() && !GetPicture().Empty() && file.find("://") == file.npos &&
         !ResolveLinkedFile(folder, file);
}

int TWPOImageObject::GetNaturalWidth() {
  return GetPicture().Empty() ? TWPObject::GetNaturalWidth() : ShownSize(GetPicture().Twips()).cx;
}

int TWPOImageObject::GetNaturalHeight() {
  return GetPicture().Empty() ? TWPObject::GetNaturalHeight() : ShownSize(GetPicture().Twips()).cy;
}

void TWPOImageObject::LoadData(TStream& stream) {
  Picture read = Picture::FromBytes(stream.ReadToEnd());
  if (!read.Empty()) SetPicture(std::move(read));
}

void TWPOImageObject::SaveData(TStream& stream) {
  if (!GetPicture().Empty()) stream.WriteText(GetPicture().Bytes());
}

void TWPOImageObject::Paint() {
  if (!Canvas || GetPicture().Empty()) return;
  const TSize whole = WholeSize({ScreenRect.Width(), ScreenRect.Height()});
  const TRect rect = TRect::Sized(ScreenRect.left - MulDiv(whole.cx, crop_.left, kWholePicture),
                                  ScreenRect.top - MulDiv(whole.cy, crop_.top, kWholePicture), whole.cx, whole.cy);
  Canvas->DrawPicture(GetPicture(), rect, ScreenRect, Transparent);
}

Picture TWPOImageObject::CreateBitmap() {
  return GetPicture().IsMetafile() ? TWPObject::CreateBitmap() : GetPicture();
}

void TWPOImageObject::WriteHTMLImage(const std::string& folder) {
  if (folder.empty() || GetPicture().Empty()) return;
  const bool is_there = !HTMLImageFile.empty() && FileExists(HTMLImageFile) &&
                        JoinPath(folder, ExtractFileName(HTMLImageFile)) == HTMLImageFile;
  if (is_there) return;
  const Picture drawn = CreateBitmap();
  const Picture& shown = drawn.Empty() ? GetPicture() : drawn;
  HTMLImageFile = WriteNewFile(folder, "." + std::string(shown.Type()), shown.Bytes());
}

}  // namespace quillbox::wp
