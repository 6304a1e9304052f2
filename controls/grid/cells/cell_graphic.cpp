#include "controls/grid/cells/cell_graphic.h"

#include <algorithm>

#include "controls/grid/markup/html_pictures.h"
#include "platform/base/numbers.h"
#include "platform/base/properties.h"

namespace quillbox {

// ---- TFilePicture ----

namespace {
PropertyInfo ReadOnly(const std::string& name, int (TFilePicture::*getter)() const) {
  PropertyInfo property;
  property.name = name;
  property.get = [getter](const TPersistent& picture) -> PropertyValue {
    return std::int64_t{(static_cast<const TFilePicture&>(picture).*getter)()};
  };
  return property;
}
}  // namespace

const ClassInfo& TFilePicture::Info() {
  static const ClassInfo info =
      ClassTable<TFilePicture>("TFilePicture", TPersistent::Info())
          .Property("Filename", &TFilePicture::GetFilename, &TFilePicture::SetFilename, std::string())
          .Add(ReadOnly("Width", &TFilePicture::Width))
          .Add(ReadOnly("Height", &TFilePicture::Height));
  return info;
}
const ClassInfo& TFilePicture::Class() const { return Info(); }

void TFilePicture::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TFilePicture*>(&source);
  if (!other) return TPersistent::Assign(source);
  filename_ = other->filename_;
  width_ = other->width_;
  height_ = other->height_;
}

void TFilePicture::SetFilename(const std::string& name) {
  filename_ = name;
  THTMLPicture picture;
  picture.LoadFromFile(name);
  width_ = picture.GetWidth();
  height_ = picture.GetHeight();
}

void TFilePicture::Draw(TCanvas& canvas, const TRect& rect) const {
  if (filename_.empty()) return;
  THTMLPicture picture;
  picture.LoadFromFile(filename_);
  picture.Stretch = true;
  picture.Draw(canvas, rect);
}

// ---- TCellGraphic ----

const ClassInfo& TCellGraphic::Info() {
  static const ClassInfo info = ClassTable<TCellGraphic>("TCellGraphic", TPersistent::Info())
                                    .EnumField("CellType", &TCellGraphic::CellType, ctVirtCheckBox)
                                    .EnumField("CellVAlign", &TCellGraphic::CellVAlign, vaFull)
                                    .EnumField("CellHAlign", &TCellGraphic::CellHAlign, haFull)
                                    .Field("CellIndex", &TCellGraphic::CellIndex)
                                    .Field("CellTransparent", &TCellGraphic::CellTransparent)
                                    .Field("CellBoolean", &TCellGraphic::CellBoolean)
                                    .Field("CellAngle", &TCellGraphic::CellAngle)
                                    .Field("CellValue", &TCellGraphic::CellValue)
                                    .Field("CellErrFrom", &TCellGraphic::CellErrFrom)
                                    .Field("CellErrLen", &TCellGraphic::CellErrLen)
                                    .Field("ProgressColor", &TCellGraphic::ProgressColor)
                                    .Field("ProgressRestColor", &TCellGraphic::ProgressRestColor)
                                    .Field("CellText", &TCellGraphic::CellText);
  return info;
}
const ClassInfo& TCellGraphic::Class() const { return Info(); }

void TCellGraphic::Assign(const TPersistent& source) {
  if (dynamic_cast<const TCellGraphic*>(&source))
    CopyProperties(source, *this);
  else
    TPersistent::Assign(source);
}

void TCellGraphic::SetObject(std::unique_ptr<TPersistent> object) {
  owned_ = std::move(object);
  object_ = owned_.get();
}

void TCellGraphic::BorrowObject(TPersistent* object) {
  owned_.reset();
  object_ = object;
}

void TCellGraphic::SetRotated(int angle) {
  CellType = ctRotated;
  while (angle < 0) angle += 360;
  while (angle > 360) angle -= 360;
  CellAngle = angle;
}

namespace {

enum FitMode { kFill = 1, kKeepProportions = 2, kFillWhenLarger = 3, kShrink = 4 };

TSize InProportion(TSize picture, TSize area, double largest) {
  const auto factor = [&](int room, int size) { return size <= 0 ? 1 : std::min(largest, double(room) / size); };
  const double across = factor(area.cx, picture.cx), down = factor(area.cy, picture.cy);
  if (across < down) return {area.cx, static_cast<int>(Round(picture.cy * across))};
  return {static_cast<int>(Round(picture.cx * down)), area.cy};
}

}  // namespace

TSize TCellGraphic::PictureSize(int available_width, int available_height) const {
  TSize size;
  if (const auto* file = ObjectAs<TFilePicture>())
    size = {file->Width(), file->Height()};
  else if (const auto* graphic = ObjectAs<TGraphic>())
    size = {graphic->GetWidth(), graphic->GetHeight()};
  else if (const auto* picture = ObjectAs<TPicture>())
    size = {picture->GetWidth(), picture->GetHeight()};

  const TSize area{available_width - CellIndex, available_height - CellIndex};
  const bool larger = size.cx > area.cx || size.cy > area.cy;
  switch (CellAngle) {
    case kFill: return area;
    case kKeepProportions: return InProportion(size, area, 1e9);
    case kFillWhenLarger: return larger ? area : size;
    case kShrink: return larger ? InProportion(size, area, 1) : size;
    default: return size;
  }
}

}  // namespace quillbox
