#include "wordproc/engine/paint/object_surface.h"

#include "platform/base/numbers.h"
#include "platform/ui/controls.h"
#include "wordproc/document/defs/units.h"
#include "wordproc/engine/paint/text_paint.h"

namespace quillbox::wp {
namespace {

constexpr std::int64_t kMostCachedPixels = 32 << 20;
constexpr size_t kMostCachedPictures = 200;

TColor BottomRightColor(const TBitmap& bitmap) {
  const std::uint32_t pixel = bitmap.ScanLine(bitmap.GetHeight() - 1)[bitmap.GetWidth() - 1];
  return RGB(pixel >> 16 & 0xFF, pixel >> 8 & 0xFF, pixel & 0xFF);
}

}  // namespace

const TGraphic* PictureCache::Decoded(const Picture& picture) {
  const auto is_it = [&](const Entry& entry) { return entry.bytes == picture.SharedBytes(); };
  if (const auto found = std::find_if(entries_.begin(), entries_.end(), is_it); found != entries_.end()) {
    entries_.splice(entries_.begin(), entries_, found);
    return found->picture->GetGraphic();
  }
  auto decoded = std::make_unique<TPicture>();
  try {
    TMemoryStream stream{std::string(picture.Bytes())};
    decoded->LoadFromStream(stream);
  } catch (const Exception&) {
    decoded->SetGraphic(nullptr);  // remembered, so that it is not tried at every paint
  }
  entries_.push_front({picture.SharedBytes(), std::move(decoded)});
  std::int64_t pixels = 0;
  for (const Entry& entry : entries_)
    pixels += std::int64_t{entry.picture->GetWidth()} * entry.picture->GetHeight();
  while (entries_.size() > 1 && (pixels > kMostCachedPixels || entries_.size() > kMostCachedPictures)) {
    pixels -= std::int64_t{entries_.back().picture->GetWidth()} * entries_.back().picture->GetHeight();
    entries_.pop_back();
  }
  return entries_.front().picture->GetGraphic();
}

void ObjectSurface::FillRect(const TRect& rect, TColor color) {
  canvas_.Brush().SetColor(color);
  canvas_.FillRect(rect);
}

void ObjectSurface::DrawPicture(const Picture& picture, const TRect& rect, const TRect& shown, bool transparent) {
  const TGraphic* graphic = engine_.Painter.Pictures.Decoded(picture);
  if (!graphic) throw EInvalidGraphic("The picture is damaged.");
  const SavedCanvas saved(canvas_);
  if (shown != rect) canvas_.IntersectClipRect(shown);
  const auto* bitmap = dynamic_cast<const TBitmap*>(graphic);
  if (!bitmap || !transparent || bitmap->HasAlpha() || bitmap->Empty()) return canvas_.StretchDraw(rect, *graphic);
  see_through_color_ = BottomRightColor(*bitmap);
  canvas_.BrushCopy(rect, *bitmap, {0, 0, bitmap->GetWidth(), bitmap->GetHeight()}, see_through_color_);
}

void ObjectSurface::FillBackground(const TWPObjectBase& object, const TRect& rect) {
  if (object.ForeignCanvas || engine_.Text.Page.Printing)
    FillRect(rect, engine_.Painter.GetPaperColor());
  else
    engine_.Background.PaintBackgroundRect(canvas_, rect);
}

void ObjectSurface::SelectFont(const TWPObject& object) {
  using enum ObjectFont::Look;
  const ObjectFont& font = object.Font();
  canvas_.Font().SetName(font.Name);
  canvas_.Font().SetCharset(1);
  canvas_.Font().SetHeight(
      -MulDiv(font.Size < 1 ? WPDefaultFontSize : font.Size, pixels_per_inch_, kPointsPerInch));
  canvas_.Font().SetColor(font.Color);
  canvas_.Font().SetStyle((font.Style.Has(Bold) ? fsBold : 0U) | (font.Style.Has(Italic) ? fsItalic : 0U) |
                          (font.Style.Has(Underline) ? fsUnderline : 0U) |
                          (font.Style.Has(StrikeOut) ? fsStrikeOut : 0U));
}

void ObjectSurface::DrawControl(TWPObject& object, const TRect& rect) {
  auto* control = dynamic_cast<TWinControl*>(object.GetControl());
  if (!control || control->GetWidth() <= 0 || control->GetHeight() <= 0) return;
  TBitmap snapshot(control->GetWidth(), control->GetHeight());
  control->PaintTo(snapshot.Canvas());
  canvas_.StretchDraw(rect, snapshot);
}

}  // namespace quillbox::wp
