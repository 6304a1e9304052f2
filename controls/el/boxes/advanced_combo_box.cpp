#include "controls/el/boxes/advanced_combo_box.h"

#include "platform/base/reference_property.h"
#include "platform/ui/forms.h"

namespace quillbox::el {

const ClassInfo& TCustomElAdvancedComboBox::Info() {
  using T = TCustomElAdvancedComboBox;
  static const std::vector<std::string> borders = {
      "fbtFlat",        "fbtSunken",      "fbtSunkenInner", "fbtSunkenOuter", "fbtRaised",
      "fbtRaisedInner", "fbtRaisedOuter", "fbtBump",        "fbtBigBump",     "fbtEtched",
      "fbtFramed",      "fbtLine",        "fbtLineBorder",  "fbtNone",        "fbtColorLineBorder"};
  static const ClassInfo info =
      ClassTable<T>("TElAdvancedComboBox", TWinControl::Info())
          .Field("AutoCompletion", &T::AutoCompletion)
          .Field("HandleDialogKeys", &T::HandleDialogKeys)
          .Field("HorizontalScroll", &T::HorizontalScroll)
          .Field("DropDownWidth", &T::DropDownWidth, std::int64_t{0})
          .Property("Flat", &T::GetFlat, &T::SetFlat)
          .Property("BtnFlat", &T::GetBtnFlat, &T::SetBtnFlat, false)
          .Property("BtnThinFrame", &T::GetBtnThinFrame, &T::SetBtnThinFrame, true)
          .Property("BtnTransparent", &T::GetBtnTransparent, &T::SetBtnTransparent, false)
          .Property("UseXPThemes", &T::GetUseXPThemes, &T::SetUseXPThemes, true)
          .Enumeration("ActiveBorderType", borders, &T::GetActiveBorderType, &T::SetActiveBorderType, fbtSunken)
          .Enumeration("InactiveBorderType", borders, &T::GetInactiveBorderType, &T::SetInactiveBorderType,
                       fbtSunkenOuter)
          .Property("LineBorderActiveColor", &T::GetLineBorderActiveColor, &T::SetLineBorderActiveColor)
          .Property("LineBorderInactiveColor", &T::GetLineBorderInactiveColor, &T::SetLineBorderInactiveColor)
          .Add(Reference<T, TCustomElImageForm>("ImageForm", &T::GetImageForm, &T::SetImageForm))
          .Enumeration("Style", {"csDropDown", "csDropDownList", "csSimple"}, &T::GetStyle, &T::SetStyle,
                       csDropDown)
          .Property("DropDownCount", &T::GetDropDownCount, &T::SetDropDownCount, std::int64_t{8})
          .Property("ItemHeight", &T::GetItemHeight, &T::SetItemHeight, std::int64_t{0})
          .Field("MaxLength", &T::MaxLength, std::int64_t{0})
          .Property("Sorted", &T::GetSorted, &T::SetSorted, false)
          .Object<TStringList>("Items", &T::Items)
          .Property("Text", &T::GetText, &T::SetText)
          .Property("ItemIndex", &T::GetItemIndex, &T::SetItemIndex, std::int64_t{-1});
  return info;
}
const ClassInfo& TCustomElAdvancedComboBox::Class() const { return Info(); }

TCustomElAdvancedComboBox::TCustomElAdvancedComboBox(TComponent* owner, TComboBoxStyle style)
    : Themed(owner, style) {
  SetDropDownCount(8);
  image_form_.OnChange = [this](TObject*) { Invalidate(); };
  AddHook(this, [this](TControlEvent& event) { Follow(event); });
}

void TCustomElAdvancedComboBox::Follow(TControlEvent& event) {
  using Kind = TControlEvent::Kind;
  if (event.kind == Kind::MouseEnter || event.kind == Kind::MouseLeave)
    Restyle(mouse_over_, event.kind == Kind::MouseEnter);
  if (event.kind == Kind::Enter || event.kind == Kind::Exit || event.kind == Kind::Move) Invalidate();
  if (event.key && GetStyle() != csDropDownList && OnEditMessage) OnEditMessage(this, event);
}

// ---- Typing ----

unsigned TCustomElAdvancedComboBox::WantedKeys() const {
  return Themed::WantedKeys() | (HandleDialogKeys ? unsigned{kWantAllKeys} : 0);
}

void TCustomElAdvancedComboBox::WMChar(TKeyMessage& m) {
  if (MaxLength > 0 && GetStyle() != csDropDownList && m.key >= ' ' &&
      std::ssize(GetText()) - GetSelLength() >= MaxLength)
    return;
  const auto life = Life();
  Themed::WMChar(m);
  if (!life.expired() && AutoCompletion && GetStyle() == csDropDown && m.key >= ' ') Complete();
}

void TCustomElAdvancedComboBox::Change() {
  if (MaxLength > 0 && GetItemIndex() < 0 && std::ssize(GetText()) > MaxLength)
    SetText(GetText().substr(0, MaxLength));
  Themed::Change();
}

void TCustomElAdvancedComboBox::Complete() {
  const std::string typed = GetText().substr(0, GetSelStart());
  for (int i = 0; !typed.empty() && i < Items().GetCount(); ++i) {
    const std::string item = GetItemText(i);
    if (!item.starts_with(typed)) continue;
    const bool other = item != GetText();
    SetText(item);
    Select(static_cast<int>(item.size()), static_cast<int>(typed.size()) - static_cast<int>(item.size()));
    if (other) Change();
    return;
  }
}

// ---- The list ----

int TCustomElAdvancedComboBox::GetItemWidth(int index) { return Font().Metrics().Width(GetItemText(index) + 'W'); }

void TCustomElAdvancedComboBox::DropDown() {
  const auto life = Life();
  Themed::DropDown();
  if (life.expired()) return;
  SetDroppedWidth(std::max(DropDownWidth, GetWidth()));
  int widest = 0;
  for (int i = 0; HorizontalScroll && i < Items().GetCount(); ++i) widest = std::max(widest, GetItemWidth(i));
  SetHorizontalExtent(widest);
}

void TCustomElAdvancedComboBox::CloseUp() {
  Invalidate();
  Themed::CloseUp();
}

bool TCustomElAdvancedComboBox::DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) {
  if (!OnDrawItem) return false;
  FillSolidRect(canvas, rect, selected ? clHighlight : GetColor());
  OnDrawItem(this, canvas, index, rect, selected);
  return true;
}

int TCustomElAdvancedComboBox::ItemHeight() const {
  int height = item_height_;
  if (OnMeasureItem) OnMeasureItem(const_cast<TCustomElAdvancedComboBox*>(this), height);
  return height;
}

void TCustomElAdvancedComboBox::ListEvent(TControlEvent& event) {
  if (OnListMessage) OnListMessage(this, event);
}

bool TCustomElAdvancedComboBox::DrawListBar(TCanvas& canvas, const TRect& rect, const Bar& bar) {
  if (!flat_ || IsThemeApplied()) return false;
  FillSolidRect(canvas, rect, clBtnFace);
  DrawFlatScrollBar(canvas, rect, {bar.info, bar.vertical, bar.thumb_held});
  const int side = std::min(rect.Width(), rect.Height());
  DrawArrow(canvas, bar.vertical ? ArrowDirection::Up : ArrowDirection::Left,
            TRect::Sized(rect.left, rect.top, side, side), true, clBtnText);
  DrawArrow(canvas, bar.vertical ? ArrowDirection::Down : ArrowDirection::Right,
            TRect::Sized(rect.right - side, rect.bottom - side, side, side), true, clBtnText);
  return true;
}

// ---- The closed box; with the theme it is the platform's own. ----

TRect TCustomElAdvancedComboBox::ButtonRect() const {
  TRect button = ClientRect().Inflated(-SystemMetrics::edge, -SystemMetrics::edge);
  button.left = button.right - SystemMetrics::scroll_bar_width;
  return button;
}

void TCustomElAdvancedComboBox::PaintWindow(TCanvas& canvas) {
  if (GetStyle() == csDropDownList && GetItemIndex() >= 0) {
    const TRect button = ButtonRect();
    const TRect field{SystemMetrics::edge + 1, button.top + 1, button.left - 1, button.bottom - 1};
    const SavedCanvas saved(canvas);
    canvas.IntersectClipRect(field);
    DrawItem(canvas, GetItemIndex(), field, false);
  }
  if (!IsThemeApplied()) PaintFrame(canvas);
}

void TCustomElAdvancedComboBox::PaintFrame(TCanvas& canvas) {
  const bool active = Focused() || mouse_over_;
  const TElFlatBorderType border = !flat_ ? fbtSunken : active ? active_border_ : inactive_border_;
  const TColor line = active ? active_line_ : inactive_line_;
  DrawFlatFrame(canvas, ClientRect(), line, border, ebRect, GetColor());
  PaintButton(canvas, border, line);
}

void TCustomElAdvancedComboBox::PaintButton(TCanvas& canvas, TElFlatBorderType border, TColor line) {
  const TRect rect = ButtonRect();
  const TColor face = GetColor() == clWindow ? clBtnFace : GetColor();
  const bool open = GetDroppedDown();
  FillSolidRect(canvas, rect, button_transparent_ ? GetColor() : face);
  if (!button_transparent_) {
    const bool shallow = flat_ && (button_thin_ || !(Focused() || mouse_over_));
    if (button_flat_ && !open)
      Draw3DRect(canvas, rect, GetColor(), GetColor());
    else if (border == fbtColorLineBorder)
      DrawFlatFrame(canvas, rect, line, border, ebRect, face);
    else
      DrawColorButtonFrame(canvas, rect, face, {!shallow, button_thin_, open});
  }
  DrawArrow(canvas, ArrowDirection::Down, rect, IsEnabledWithParents(), Font().GetColor());
}

}  // namespace quillbox::el
