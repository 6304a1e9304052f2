#include "controls/grid/entry/flat_combo.h"

#include <utility>

#include "platform/base/properties.h"
#include "platform/ui/forms.h"

namespace quillbox {
namespace {
constexpr int kNarrowestButton = 14, kWidestButton = 32, kFirstDropDownCount = 8;

void DrawRing(TCanvas& canvas, TRect& rect, TColor color) {
  canvas.Brush().SetColor(color);
  canvas.FrameRect(rect);
  rect = rect.Inflated(-1, -1);
}
}  // namespace

const ClassInfo& TASGComboBox::Info() {
  using T = TASGComboBox;
  static const ClassInfo info =
      ClassTable<T>("TASGComboBox", TWinControl::Info())
          .Enumeration("Style", {"csDropDown", "csDropDownList", "csSimple"}, &T::GetStyle, &T::SetStyle,
                       csDropDown)
          .Property("DropDownCount", &T::GetDropDownCount, &T::SetDropDownCount, std::int64_t{kFirstDropDownCount})
          .Property("ItemHeight", &T::GetItemHeight, &T::SetItemHeight, std::int64_t{0})
          .Field("MaxLength", &T::MaxLength, std::int64_t{0})
          .Property("ButtonWidth", &T::GetButtonWidth, &T::SetButtonWidth,
                    std::int64_t{SystemMetrics::scroll_bar_width + 4})
          .Property("Flat", &T::GetFlat, &T::SetFlat, true)
          .Property("Etched", &T::GetEtched, &T::SetEtched, false)
          .Field("FocusBorder", &T::FocusBorder, false)
          .Field("AutoFocus", &T::AutoFocus, false)
          .Property("DropWidth", &T::GetDropWidth, &T::SetDropWidth, std::int64_t{0})
          .Property("Sorted", &T::GetSorted, &T::SetSorted, false)
          .Object<TStringList>("Items", &T::Items)
          .Property("Text", &T::GetText, &T::SetText);  // one of the items
  return info;
}
const ClassInfo& TASGComboBox::Class() const { return Info(); }

TASGCustomCombo::TASGCustomCombo(TComponent* owner)
    : TCustomComboBox(owner, csDropDown), button_width_(SystemMetrics::scroll_bar_width + 4) {
  SetDropDownCount(kFirstDropDownCount);
}

void TASGCustomCombo::SetButtonWidth(int width) {
  if (width < kNarrowestButton || width > kWidestButton) return;
  button_width_ = width;
  Invalidate();
}

void TASGCustomCombo::SetFlat(bool on) {
  flat_ = on;
  Invalidate();
}

void TASGCustomCombo::SetEtched(bool on) {
  etched_ = on;
  Invalidate();
}

void TASGCustomCombo::SetDropWidth(int pixels) {
  drop_width_ = pixels;
  if (pixels > 0) SetDroppedWidth(pixels);
}

void TASGCustomCombo::KeyPress(char& key) {
  TCustomComboBox::KeyPress(key);
  const bool full = MaxLength > 0 && static_cast<int>(GetText().size()) - GetSelLength() >= MaxLength;
  if (full && GetStyle() != csDropDownList && static_cast<unsigned char>(key) >= ' ') key = 0;
}

// ---- Looks ----

bool TASGCustomCombo::DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) {
  if (!OnDrawItem) return false;
  OnDrawItem(this, canvas, index, rect, selected);
  return true;
}

int TASGCustomCombo::ItemHeight() const {
  int height = item_height_;
  if (OnMeasureItem) OnMeasureItem(const_cast<TASGCustomCombo*>(this), height);
  return height;
}

void TASGCustomCombo::PaintWindow(TCanvas& canvas) {
  if (!flat_) return;
  const bool active = hot_ || Focused();
  const TColor around = GetParent() ? GetParent()->GetColor() : clBtnFace;
  TRect rect = ClientRect();
  if (active && FocusBorder) {
    canvas.DrawEdge(rect, esNone, esLowered, ebRect, true);
    DrawRing(canvas, rect, clBtnFace);
  } else {
    DrawRing(canvas, rect, around);
    DrawRing(canvas, rect, around);
  }
  DrawRing(canvas, rect, GetColor());
  if (GetStyle() != csSimple) PaintButton(canvas, active);
}

void TASGCustomCombo::PaintButton(TCanvas& canvas, bool active) {
  TRect button{ClientWidth() - button_width_, 2, ClientWidth() - 2, ClientHeight() - 2};
  canvas.Brush().SetColor(GetColor());
  canvas.FillRect(
      {ClientWidth() - kWidestButton * 2 / 3, button.top, button.right, button.bottom});  // the usual arrow
  canvas.Brush().SetColor(clBtnFace);
  canvas.FillRect(button);
  const TPoint middle{(button.left + button.right) / 2, (button.top + button.bottom) / 2};
  if (active && GetDroppedDown()) {
    DrawRing(canvas, button, clBtnShadow);
  } else if (active) {
    canvas.DrawEdge(button, esRaised, etched_ ? esLowered : esRaised);
  }
  const TColor ink = GetEnabled() ? clBtnText : clGrayText;
  const TPoint arrow[] = {{middle.x - 3, middle.y - 2}, {middle.x + 3, middle.y - 2}, {middle.x, middle.y + 1}};
  canvas.Pen().SetColor(ink);
  canvas.Brush().SetColor(ink);
  canvas.Polygon(arrow);
}

void TASGCustomCombo::CMMouseEnter() {
  TCustomComboBox::CMMouseEnter();
  if (!GetEnabled()) return;
  hot_ = true;
  Invalidate();
  if (AutoFocus) FocusIfPossible();
}

void TASGCustomCombo::CMMouseLeave() {
  TCustomComboBox::CMMouseLeave();
  hot_ = false;
  Invalidate();
}

void TASGCustomCombo::CMEnabledChanged() {
  if (flat_ && !GetEnabled() && enabled_color_ == clNone) {
    enabled_color_ = GetColor();
    enabled_parent_color_ = GetParentColor();
    SetParentColor(true);
  } else if (GetEnabled() && enabled_color_ != clNone) {
    SetColor(std::exchange(enabled_color_, clNone));
    SetParentColor(enabled_parent_color_);
  }
  TCustomComboBox::CMEnabledChanged();
}

void TASGCustomCombo::DoEnter() {
  TCustomComboBox::DoEnter();
  Invalidate();
}

void TASGCustomCombo::DoExit() {
  TCustomComboBox::DoExit();
  Invalidate();
}

void TASGCustomCombo::DropDown() {
  Invalidate();
  TCustomComboBox::DropDown();
}

void TASGCustomCombo::CloseUp() {
  Invalidate();
  TCustomComboBox::CloseUp();
}

}  // namespace quillbox
