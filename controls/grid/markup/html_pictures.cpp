#include "controls/grid/markup/html_pictures.h"

#include <algorithm>
#include <filesystem>
#include <utility>

#include "platform/base/ansi.h"
#include "platform/base/byte_order.h"
#include "platform/base/files.h"
#include "platform/base/properties.h"

namespace quillbox {
namespace {

constexpr std::int64_t kLargestFile = 64 << 20;

// The name may come out of an analysed document: devices and pipes are left alone.
std::string ReadPictureFile(const std::string& name) {
  std::error_code error;
  if (!std::filesystem::is_regular_file(NameToSystem(name), error)) return {};
  return FileSize(name) > kLargestFile ? std::string() : ReadFile(name);
}

int Word(const std::string& data, size_t at) { return static_cast<int>(LittleAt(data, at, 2)); }

struct GifFrame {
  size_t start;  // with the blocks that belong to it
  TRect rect;
};

// Steps over the blocks of a GIF; damaged ones end it.
std::vector<GifFrame> FindFrames(const std::string& data) {
  constexpr size_t kHeader = 13, kDescriptor = 10;
  const auto byte = [&](size_t at) { return at < data.size() ? static_cast<unsigned char>(data[at]) : 0u; };
  const auto color_table = [](unsigned flags) { return flags & 0x80 ? size_t{3} << ((flags & 7) + 1) : 0; };
  const auto behind_parts = [&](size_t at) {
    while (byte(at) != 0) at += byte(at) + 1;
    return at + 1;
  };
  std::vector<GifFrame> frames;
  size_t start = kHeader + color_table(byte(10));
  for (size_t at = start; at + kDescriptor < data.size();) {
    if (byte(at) == 0x21) {  // an extension
      at = behind_parts(at + 2);
    } else if (byte(at) == 0x2C) {
      frames.push_back(
          {start, TRect::Sized(Word(data, at + 1), Word(data, at + 3), Word(data, at + 5), Word(data, at + 7))});
      start = at = behind_parts(at + kDescriptor + color_table(byte(at + 9)) + 1);
    } else {
      break;
    }
  }
  return frames;
}

}  // namespace

// ---- THTMLPicture ----

const ClassInfo& THTMLPicture::Info() {
  static const ClassInfo info =
      ClassTable<THTMLPicture>("THTMLPicture", TPersistent::Info())
          .Field("Stretch", &THTMLPicture::Stretch, false)
          .Property("Frame", &THTMLPicture::GetFrame, &THTMLPicture::SetFrame, std::int64_t{1});
  return info;
}
const ClassInfo& THTMLPicture::Class() const { return Info(); }

void THTMLPicture::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const THTMLPicture*>(&source);
  if (!other || other == this) return;
  data_ = other->data_;
  frame_ = 1;
  Decode();
  Changed();
}

std::unique_ptr<TGraphic> THTMLPicture::Clone() const {
  auto copy = std::make_unique<THTMLPicture>();
  copy->Assign(*this);
  copy->Stretch = Stretch;
  return copy;
}

void THTMLPicture::LoadFromStream(TStream& stream) {
  const std::string old = std::exchange(data_, stream.ReadToEnd());
  try {
    Decode();
  } catch (...) {
    data_ = old;
    throw;
  }
  Changed();
}

void THTMLPicture::SaveToStream(TStream& stream) const { stream.WriteText(data_); }

void THTMLPicture::LoadFromFile(const std::string& name) {
  try {
    data_ = ReadPictureFile(name);
    Decode();
  } catch (const Exception&) {
    data_.clear();
    Decode();
  }
  Changed();
}

void THTMLPicture::LoadFromURL(const std::string& url) {
  constexpr std::string_view kFile = "FILE://", kResource = "RES://";
  url_ = AnsiUpperCase(url);
  if (url_.starts_with(kFile))
    LoadFromFile(url_.substr(kFile.size()));
  else if (url_.starts_with(kResource))
    LoadFromFile(ResourceFile(url_.substr(kResource.size())));
}

void THTMLPicture::Draw(TCanvas& canvas, const TRect& rect) const {
  if (Empty()) return;
  if (Stretch) return canvas.StretchDraw(rect, image_);
  canvas.StretchDraw(TRect::Sized(rect.left, rect.top, GetWidth() * canvas.PixelsPerInchX() / 96,
                                  GetHeight() * canvas.PixelsPerInchY() / 96),
                     image_);
}

// The wanted frame is decoded as if it were the first one of its file.
void THTMLPicture::Decode() {
  frame_rect_ = {};
  if (data_.empty()) {
    image_.SetSize(0, 0);
    return;
  }
  const std::vector<GifFrame> frames = IsGIF() ? FindFrames(data_) : std::vector<GifFrame>();
  std::string file = data_;
  frame_ = std::clamp(frame_, 1, std::max(1, static_cast<int>(frames.size())));
  if (!frames.empty()) {
    const GifFrame& shown = frames[static_cast<size_t>(frame_ - 1)];
    frame_rect_ = shown.rect;
    file.erase(frames[0].start, shown.start - frames[0].start);
  }
  TMemoryStream stream(file);
  image_.LoadFromStream(stream);
}

void THTMLPicture::SetFrame(int frame) {
  frame_ = std::max(1, frame);
  if (data_.empty()) return;  // a stream brings it before the picture
  Decode();
  if (OnFrameChange) OnFrameChange(this);
}

int THTMLPicture::FrameCount() const { return IsGIF() ? static_cast<int>(FindFrames(data_).size()) : -1; }
bool THTMLPicture::IsGIF() const { return data_.size() > 4 && data_.starts_with("GIF8"); }

TSize THTMLPicture::FrameSize() const {
  constexpr size_t kScreenSize = 6;
  if (IsGIF() && data_.size() >= kScreenSize + 4) return {Word(data_, kScreenSize), Word(data_, kScreenSize + 2)};
  return {GetWidth(), GetHeight()};
}

// ---- Where pictures are found ----

THTMLPicture* THTMLPictureCache::FindPicture(const std::string& url) const {
  for (const auto& picture : pictures_) {
    if (picture->LoadedURL() == url) return picture.get();
  }
  return nullptr;
}

THTMLPicture* THTMLPictureCache::AddPicture() {
  return pictures_.emplace_back(std::make_unique<THTMLPicture>()).get();
}

const ClassInfo& TPictureItem::Info() {
  static const ClassInfo info = ClassTable<TPictureItem>("TPictureItem", TCollectionItem::Info())
                                    .Object("Picture", &TPictureItem::Picture)
                                    .Field("Name", &TPictureItem::Name)
                                    .Field("Tag", &TPictureItem::Tag, std::int64_t{0});
  return info;
}
const ClassInfo& TPictureItem::Class() const { return Info(); }

void TPictureItem::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TPictureItem*>(&source);
  if (!other) return TCollectionItem::Assign(source);
  Name = other->Name;
  Tag = other->Tag;
  Picture.Assign(other->Picture);
}

const ClassInfo& TPictureContainer::Info() {
  static const ClassInfo info = ClassTable<TPictureContainer>("TPictureContainer", TComponent::Info())
                                    .Object<TCollection>("Items", &TPictureContainer::Items);
  return info;
}
const ClassInfo& TPictureContainer::Class() const { return Info(); }

TPictureContainer::TPictureContainer(TComponent* owner)
    : TComponent(owner), items_([](TCollection* items) { return new TPictureItem(items); }, this) {}

THTMLPicture* TPictureContainer::FindPicture(const std::string& name) const {
  for (int i = 0; i < items_.Count(); ++i) {
    auto* item = static_cast<TPictureItem*>(items_.Items(i));
    if (AnsiUpperCase(item->Name) == AnsiUpperCase(name)) return &item->Picture;
  }
  return nullptr;
}

}  // namespace quillbox
