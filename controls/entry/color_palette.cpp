#include "controls/entry/color_palette.h"

#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"

namespace quillbox {
namespace {

constexpr int kCell = 18, kColumns = 4, kRows = 5;
constexpr int kOtherTop = 98, kOtherHeight = 21;
constexpr TPoint kNoCell{-1, -1}, kCustomCell{0, 0};

}  // namespace

TDFSColorButtonPalette::TDFSColorButtonPalette(TComponent* owner)
    : TForm(owner), palette_colors_(kColumns, kRows), custom_colors_(8, 2), other_(Make<TButton>(this, "&Other")) {
  SetBorderStyle(bsNoBorder);
  SetClientSize(kWidth, kHeight);
  palette_colors_.Assign(DefaultPalette());
  other_->SetTabStop(false);
  other_->Font().SetSize(8);
  other_->SetBounds(1, kOtherTop, kWidth - 22, kOtherHeight);
  other_->OnClick = [this](TObject*) { ChooseOther(); };
}

// ---- Cells ----

bool TDFSColorButtonPalette::ValidCell(TPoint cell) {
  return cell.y == 0 || (cell.x >= 1 && cell.x <= kColumns && cell.y >= 1 && cell.y <= kRows);
}

TPoint TDFSColorButtonPalette::CellAt(TPoint p) {
  if (p.x >= kWidth - 19 && p.x <= kWidth - 1 && p.y >= 96 && p.y <= 113) return kCustomCell;
  if (p.x < 0 || p.y < 0) return kNoCell;
  const TPoint cell{p.x / kCell + 1, p.y / kCell + 1};
  return ValidCell(cell) ? cell : kNoCell;
}

TRect TDFSColorButtonPalette::CellRect(TPoint cell) const {
  if (cell.y == 0) return TRect::Sized(kWidth - 19, kOtherTop + (kOtherHeight - 16) / 2 - 1, kCell, kCell);
  return TRect::Sized((cell.x - 1) * kCell, (cell.y - 1) * kCell, kCell, kCell);
}

TColor TDFSColorButtonPalette::CellColor(TPoint cell) const {
  return cell.y == 0 ? CustomColor : palette_colors_.GetColorXY(cell.x, cell.y);
}

void TDFSColorButtonPalette::HighlightCell(TPoint cell) {
  if (cell == highlight_ || !ValidCell(cell)) return;
  highlight_ = cell;
  Invalidate();
}

void TDFSColorButtonPalette::SetSelectedColor(TColor color) {
  for (int x = 1; x <= kColumns; ++x)
    for (int y = 1; y <= kRows; ++y)
      if (ColorToRGB(palette_colors_.GetColorXY(x, y)) == ColorToRGB(color)) return HighlightCell({x, y});
  CustomColor = color;
}

// ---- Painting ----

void TDFSColorButtonPalette::PaintWindow(TCanvas& canvas) {
  const auto draw = [&](TPoint cell) {
    const TRect rect = CellRect(cell);
    if (cell.y == highlight_.y && (cell.y == 0 || cell.x == highlight_.x)) {
      canvas.Brush().SetColor(clHighlight);
      canvas.FillRect(rect);
      canvas.Brush().SetColor(clWindow);
      canvas.FillRect(rect.Inflated(-2, -2));
      canvas.Brush().SetColor(CellColor(cell));
      canvas.FillRect(rect.Inflated(-3, -3));
      return;
    }
    canvas.Brush().SetColor(CellColor(cell));
    canvas.FillRect(rect.Inflated(-2, -2));
    canvas.Brush().SetColor(clBtnShadow);
    canvas.FrameRect(rect.Inflated(-2, -2));
  };
  for (int y = 1; y <= kRows; ++y)
    for (int x = 1; x <= kColumns; ++x) draw({x, y});
  draw(kCustomCell);
  canvas.Brush().SetColor(clBtnShadow);
  canvas.FillRect({2, 93, kWidth - 2, 94});
  canvas.FrameRect({0, 0, kWidth, kHeight});
}

void TDFSColorButtonPalette::CMHintShow(THintInfo& info) {
  const TPoint cell = CellAt(ScreenToClient(info.pos));
  info.can_show = info.can_show && ShowHint && ValidCell(cell);
  if (!ValidCell(cell)) return;
  info.cursor_rect = CellRect(cell);
  info.text.clear();
  GetColorHintText(CellColor(cell), cell.x, cell.y, info.text);
}

void TDFSColorButtonPalette::GetColorHintText(TColor color, int x, int y, std::string& hint) {
  const TColor rgb = ColorToRGB(color);
  hint = Format("RGB = %.3d %.3d %.3d", {RedOf(rgb), GreenOf(rgb), BlueOf(rgb)});
  if (OnGetColorHintText) OnGetColorHintText(this, color, x, y, hint);
}

// ---- Choosing ----

void TDFSColorButtonPalette::MouseMove(TShiftState shift, int x, int y) {
  HighlightCell(CellAt({x, y}));
  TForm::MouseMove(shift, x, y);
}

void TDFSColorButtonPalette::Click() { Choose(CellAt(ScreenToClient(GetCursorPos()))); }

void TDFSColorButtonPalette::Choose(TPoint cell) {
  const auto life = Life();
  if (ValidCell(cell) && OnColorSelected) OnColorSelected(this, cell.y == 0, CellColor(cell));
  if (!life.expired()) Close();
}

void TDFSColorButtonPalette::KeyDown(int& key, TShiftState shift) {
  TPoint to = ValidCell(highlight_) ? highlight_ : kNoCell;
  const bool none = to == kNoCell;
  switch (key) {
    case vkReturn:
    case vkEscape:
      key_closed_ = true;
      Choose(key == vkReturn ? highlight_ : kNoCell);
      return;
    case vkLeft:
    case vkRight:
      if (to.y != 0) to.x += key == vkLeft ? -1 : 1;
      break;
    case vkUp:
    case vkDown: to.y += key == vkUp ? -1 : 1; break;
    default: return TForm::KeyDown(key, shift);
  }
  HighlightCell(none ? TPoint{1, 1} : to);
}

void TDFSColorButtonPalette::ChooseOther() {
  TColorDialog dialog;
  dialog.Color = ColorToRGB(CustomColor);
  for (int i = 1; i <= custom_colors_.Count(); ++i)
    dialog.CustomColors.push_back(custom_colors_.GetColorByIndex(i));
  const auto life = Life();
  in_dialog_ = true;
  const bool chosen = dialog.Execute();
  if (life.expired()) return;
  in_dialog_ = false;
  if (!chosen) return;
  CustomColor = dialog.Color;
  for (int i = 0; i < 16 && i < static_cast<int>(dialog.CustomColors.size()); ++i)
    custom_colors_.SetColorXY(i % 8 + 1, i / 8 + 1, dialog.CustomColors[i]);
  Choose(kCustomCell);
}

// ---- Closing ----

void TDFSColorButtonPalette::Deactivate() {
  const auto life = Life();
  TForm::Deactivate();
  if (!life.expired() && GetVisible()) Close();
}

void TDFSColorButtonPalette::DoClose(TCloseAction& action) {
  action = caFree;
  TForm::DoClose(action);
  if (OnPaletteClose) OnPaletteClose(this);
}

}  // namespace quillbox
