#include "wordproc/engine/objects/object_drawing.h"

#include "platform/base/numbers.h"
#include "platform/ui/std_controls.h"
#include "wordproc/engine/paint/text_paint.h"

namespace quillbox::wp {
namespace {

const TWPRTFTextPaint* EngineOf(const TWPObject& object) {
  return object.Text ? dynamic_cast<const TWPRTFTextPaint*>(&object.Text->Host()) : nullptr;
}

// A bitmap keeps its see-through pixels only as a PNG.
Picture PictureWith(const TGraphic* graphic) {
  if (!graphic || graphic->Empty()) return {};
  TMemoryStream file;
  if (const auto* bitmap = dynamic_cast<const TBitmap*>(graphic))
    bitmap->HasAlpha() ? bitmap->SaveAs(file, "PNG") : bitmap->TBitmap::SaveToStream(file);
  else
    graphic->SaveToStream(file);
  return Picture::FromBytes(std::string(file.Text()));
}

}  // namespace

TCanvas* CanvasOf(const TWPObject& object) { return object.Canvas ? CanvasOf(*object.Canvas) : nullptr; }

int PixelOf(const TWPObject& object) {
  const auto* surface = dynamic_cast<const ObjectSurface*>(object.Canvas);
  return surface ? std::max(surface->PixelsPerInch() / kScreenPixelsPerInch, 1) : 1;
}

TWinControl* WindowOf(const TWPObject& object) {
  const TWPRTFTextPaint* engine = EngineOf(object);
  return engine ? engine->Link().Window() : nullptr;
}

void AssignObjectFont(TFont& font, const TWPObject& object) {
  using Look = ObjectFont::Look;
  const ObjectFont& own = object.Font();
  const TWPRTFTextPaint* engine = EngineOf(object);
  const int points = own.Size > 0 ? std::min(own.Size, UINT8_MAX) : WPDefaultFontSize;
  font.SetName(own.Name);
  font.SetSize(std::max(MulDiv(points, engine ? engine->View.GetZooming() : 100, 100), 1));
  font.SetColor(own.Color);
  TFontStyles style = 0;
  if (own.Style.Has(Look::Bold)) style |= fsBold;
  if (own.Style.Has(Look::Italic)) style |= fsItalic;
  if (own.Style.Has(Look::Underline)) style |= fsUnderline;
  if (own.Style.Has(Look::StrikeOut)) style |= fsStrikeOut;
  font.SetStyle(style);
}

std::optional<Picture> PictureOfGraphic(const TPersistent& source) {
  if (const auto* image = dynamic_cast<const TImage*>(&source))
    return PictureWith(const_cast<TImage*>(image)->Picture().GetGraphic());
  if (const auto* picture = dynamic_cast<const TPicture*>(&source)) return PictureWith(picture->GetGraphic());
  if (const auto* graphic = dynamic_cast<const TGraphic*>(&source)) return PictureWith(graphic);
  return std::nullopt;
}

Picture PictureOf(const TPersistent& source) {
  std::optional<Picture> picture = PictureOfGraphic(source);
  if (!picture) throw EWPIOClassError(WPLoadMessage(meObjNotSupported));
  return *std::move(picture);
}

}  // namespace quillbox::wp
