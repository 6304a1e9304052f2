#include "wordproc/ui/dialogs/shading.h"

#include <algorithm>

#include "platform/base/numbers.h"
#include "platform/base/reference_property.h"
#include "wordproc/document/defs/published.h"
#include "wordproc/ui/base/context.h"
#include "wordproc/ui/dialogs/attr_dialog.h"

namespace quillbox::wp {
namespace {

constexpr int kLightestGrey = 192;
constexpr int kGreyRange = 64;

void PaintGradient(TCanvas& canvas, const TRect& area, const Shading& shading) {
  const int stripes = shading.Horizontal ? area.Width() : area.Height();
  for (int i = 0; i < stripes; ++i) {
    const int way = shading.ShadeBothWays ? 2 * std::min(i, stripes - i) : i;
    const auto grey = static_cast<unsigned>(kLightestGrey - MulDiv(way, kGreyRange, stripes));
    canvas.Brush().SetColor(RGB(grey, grey, grey));
    canvas.FillRect(shading.Horizontal ? TRect::Sized(area.left + i, area.top, 1, area.Height())
                                       : TRect::Sized(area.left, area.top + i, area.Width(), 1));
  }
}

// Tiles count from the canvas's origin, so that neighbouring areas continue the pattern.
void PaintTiles(TCanvas& canvas, const TRect& area, const TGraphic& tile) {
  const auto first = [](int from, int size) { return from - (from % size + size) % size; };
  const SavedCanvas saved(canvas);
  canvas.IntersectClipRect(area);
  for (int y = first(area.top, tile.GetHeight()); y < area.bottom; y += tile.GetHeight()) {
    for (int x = first(area.left, tile.GetWidth()); x < area.right; x += tile.GetWidth()) canvas.Draw(x, y, tile);
  }
}

}  // namespace

Shading& WPDialogShading() { return WPContext().DialogShading; }

void PaintShadedArea(TCanvas& canvas, const TRect& area, TColor color, const Shading& shading) {
  if (!shading.Image) return PaintGradient(canvas, area, shading);
  canvas.Brush().SetColor(color);
  canvas.FillRect(area);
  const TPicture& picture = shading.Image->Picture();
  if (picture.GetWidth() <= 0 || picture.GetHeight() <= 0) return;
  if (shading.ImageTiled && dynamic_cast<const TBitmap*>(picture.GetGraphic()))
    PaintTiles(canvas, area, *picture.GetGraphic());
  else
    canvas.StretchDraw(area, *picture.GetGraphic());
}

const ClassInfo& TWPShadedPanel::Info() {
  using P = TWPShadedPanel;
  const auto of_shading = [](std::string name, bool Shading::*field) {
    return FieldOf<P>(std::move(name), &P::GetShading, &P::SetShading, field);
  };
  static const ClassInfo info = ClassTable<P>("TWPShadedPanel", TCustomControl::Info())
                                    .Enumeration("BevelInner", BevelNames(), &P::BevelInner)
                                    .Enumeration("BevelOuter", BevelNames(), &P::BevelOuter)
                                    .Field("BorderWidth", &P::BorderWidth)
                                    .Add(of_shading("ShadeBothWays", &Shading::ShadeBothWays))
                                    .Add(of_shading("Horizontal", &Shading::Horizontal))
                                    .Add(of_shading("ImageTiled", &Shading::ImageTiled))
                                    .Add(Reference<P, TImage>(
                                        "Image", [](const P& panel) { return panel.GetShading().Image.Get(); },
                                        [](P& panel, TImage* image) {
                                          Shading shading = panel.GetShading();
                                          shading.Image = image;
                                          panel.SetShading(shading);
                                        }));
  return info;
}

void TWPShadedPanel::SetShading(const Shading& shading) {
  shading_ = shading;
  Invalidate();
}

void TWPShadedPanel::Paint() {
  if (shading_.Plain) return TPanel::Paint();
  const int edge = (BevelInner != esNone) + (BevelOuter != esNone) + BorderWidth;
  PaintShadedArea(Canvas(), ClientRect().Inflated(-edge, -edge), GetColor(), shading_);
  if (OnPaint) OnPaint(this);
  TRect rect = ClientRect();
  Canvas().DrawEdge(rect, esNone, BevelOuter, ebRect, true);
  Canvas().Frame3D(rect, GetColor(), GetColor(), BorderWidth);
  Canvas().DrawEdge(rect, BevelInner, esNone);
}

TWPShadedForm::TWPShadedForm(TComponent* owner) : TWPLocalizeForm(owner) { LocalizePrefix = "WPTDlg"; }

void TWPShadedForm::PaintBackground(TCanvas& canvas) {
  if (WPDialogShading().Plain) return TWPLocalizeForm::PaintBackground(canvas);
  PaintShadedArea(canvas, ClientRect(), GetColor(), WPDialogShading());
}

void TWPShadedForm::DoShow() {
  TWPLocalizeForm::DoShow();
  if (auto* dialog = dynamic_cast<TWPCustomAttrDlg*>(Owner())) dialog->DoShowDialog(*this);
}

}  // namespace quillbox::wp
