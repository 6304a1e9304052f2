#include "charting/engine/buttons/plot_button.h"

#include "charting/engine/core/palette.h"
#include "platform/base/properties.h"
#include "platform/ui/dialogs.h"

namespace quillbox::chart {
namespace {
bool IsRealColor(TColor color) { return color != clDefault && color != clNone; }
}  // namespace

TColor EditColorDialog(TComponent* owner, TColor color) {
  static std::vector<TColor> custom_colors;
  TColorDialog dialog(owner);
  dialog.Color = IsRealColor(color) ? color : clWhite;
  dialog.CustomColors = custom_colors;
  if (!dialog.Execute()) return color;
  custom_colors = dialog.CustomColors;
  return dialog.Color;
}

void TPlotButton::LinkProperty(TPersistent* object, const std::string& property_name) {
  if (object && !property_name.empty()) GetProperty(*object, property_name);
  linked_ = object;
  property_name_ = property_name;
  Invalidate();
}

// The caption stands in the middle, so the symbol's room is needed on both sides.
TSize TPlotButton::PreferredSize() {
  constexpr int kSymbolRoom = 10;
  const TSize plain = TButton::PreferredSize();
  return {plain.cx + 2 * kSymbolRoom, plain.cy};
}

void TPlotButton::PaintWindow(TCanvas& canvas) {
  if (IsEnabledWithParents()) DrawSymbol(canvas);
}

TColor TButtonColor::SymbolColor() const {
  if (GetColorProc) return GetColorProc();
  return linked_ ? static_cast<TColor>(std::get<std::int64_t>(GetProperty(*linked_, property_name_))) : clNone;
}

void TButtonColor::Click() {
  const TColor old = SymbolColor();
  if (const TColor chosen = linked_ ? EditColorDialog(nullptr, old) : old; chosen != old)
    SetProperty(*linked_, property_name_, std::int64_t{chosen});
  Invalidate();
  TPlotButton::Click();
}

void TButtonColor::DrawSymbol(TCanvas& canvas) {
  constexpr int kSize = 11, kFromRight = 12;
  const TColor color = SymbolColor();
  const Rect swatch =
      Rect::Around({GetWidth() - kFromRight, GetHeight() / 2}, {kSize, kSize}).Rounded().Moved({-1, -1});
  Painter painter(canvas);
  painter.Rectangle(swatch, IsRealColor(color) ? color : clWhite, {kAxisColor});
  if (!IsRealColor(color)) painter.Line({swatch.left, swatch.bottom}, {swatch.right, swatch.top}, {kAxisColor});
}

}  // namespace quillbox::chart
