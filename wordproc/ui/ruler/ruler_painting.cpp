#include <array>

#include "wordproc/ui/ruler/ruler.h"
#include "wordproc/ui/ruler/scale.h"

namespace quillbox::wp {
namespace {

constexpr int kBandTop = 4;

void Fill(TCanvas& canvas, const TRect& rect, TColor color) {
  if (rect.Empty()) return;
  canvas.Brush().SetColor(color);
  canvas.FillRect(rect);
}

}  // namespace

TNewTabkind::TNewTabkind(TComponent* owner) : TGraphicControl(owner) {
  control_style_ = csClickEvents | csCaptureMouse;
  SetHint("The kind of new tab stops: left, right, centred or decimal");
}

void TNewTabkind::Click() {
  kind_ = kind_ == TabKind::Decimal ? TabKind::Left : static_cast<TabKind>(static_cast<int>(kind_) + 1);
  Invalidate();
  TGraphicControl::Click();
}

void TNewTabkind::Paint() {
  Canvas().DrawFrameControl(ClientRect(), TFrameControl::PushButton, 0);
  const int aside = kind_ == TabKind::Left ? -2 : kind_ == TabKind::Right ? 2 : 0;
  DrawTabMark(Canvas(), {GetWidth() / 2 + aside, GetHeight() / 2 + 2}, kind_, clBtnText);
}

TRect TWPRuler::Band() const {
  return {tab_kind_->GetVisible() ? tab_kind_->BoundsRect().right + 1 : 1, kBandTop, GetWidth() - 1, BandBottom};
}

void TWPRuler::Paint() {
  TWPBasicRulerType::Paint();
  const SavedCanvas saved(Canvas());
  Canvas().IntersectClipRect({Band().left, 0, Band().right, GetHeight()});
  PaintBand();
  PaintScale();
  if (options_.Has(wrShowTabStops) && Header) PaintTabStops();
  if (TextLeft != PageLeft || TextPixelWidth != PagePixelWidth) PaintCellEdges();
}

void TWPRuler::PaintBand() {
  const TRect band = Band();
  Fill(Canvas(), band, colors_.Ruler);
  Fill(Canvas(), {TextOrigin(), band.top, TextOrigin() + TextPixelWidth, band.bottom}, colors_.TextArea);
  if (!draw_options_.Has(wrShow3DLines)) return;
  for (int y : {1, band.bottom}) {
    for (const TColor color : {clWhite, clBtnShadow, clBlack}) {
      Fill(Canvas(), {band.left, y, band.right, y + 1}, color);
      ++y;
    }
  }
}

void TWPRuler::PaintScale() {
  const TRect band = Band();
  RulerScale scale{PageOrigin(),
                   UnitPixels(),
                   band.left,
                   band.right,
                   (band.top + band.bottom) / 2,
                   draw_options_.Has(wrShowNumbers)};
  if (scale.numbered && GetHeight() < 2 * scale.unit) scale.number_width = Canvas().TextWidth("00");
  Canvas().Pen().SetColor(colors_.Label);
  Canvas().Font().SetColor(colors_.Label);
  if (draw_options_.Has(wrShowLines)) DrawTicks(Canvas(), scale);
  if (scale.number_width > 0) DrawNumbers(Canvas(), scale);
}

void TWPRuler::PaintTabStops() {
  for (size_t slot = 0; slot < Header->TabStops.size(); ++slot) {
    const TabStop& stop = Header->TabStops[slot];
    if (stop.Pos > 0 && Tabs[slot])
      DrawTabMark(Canvas(), {TextOrigin() + ToPixels(stop.Pos), BandBottom}, stop.Kind, colors_.TabStop);
  }
}

void TWPRuler::PaintCellEdges() {
  const auto edge = [this](int x, const std::array<TColor, 4>& colors) {
    for (const TColor color : colors) {
      Fill(Canvas(), {x, kBandTop, x + 1, BandBottom}, color);
      ++x;
    }
  };
  edge(TextOrigin() - 3, {clBlack, clBtnFace, clBtnFace, clWhite});
  edge(TextOrigin() + TextPixelWidth, {clBtnShadow, clBtnFace, clBtnFace, clBlack});
}

}  // namespace quillbox::wp
