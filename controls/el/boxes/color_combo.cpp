#include "controls/el/boxes/color_combo.h"

#include "platform/base/collation.h"
#include "platform/base/properties.h"
#include "platform/ui/forms.h"

namespace quillbox::el {
namespace {

constexpr char kCustom[] = "Custom ...";
constexpr TColor kSixteen[] = {clBlack,  clMaroon, clGreen, clOlive,  clNavy, clPurple,  clTeal, clGray,
                               clSilver, clRed,    clLime,  clYellow, clBlue, clFuchsia, clAqua, clWhite};

}  // namespace

const ClassInfo& TElColorCombo::Info() {
  using T = TElColorCombo;
  static const ClassInfo info =
      ClassTable<T>("TElColorCombo", TElAdvancedComboBox::Info())
          .Object("Items", &T::IgnoredItems)
          .Field("ItemHeight", &T::ignored_height_, std::int64_t{0})
          .Field("ItemIndex", &T::ignored_index_, std::int64_t{-1})
          .Enumeration("Style", {"csDropDown", "csDropDownList", "csSimple"}, &T::ignored_style_, 0)
          .Field("Transparent", &T::ignored_transparent_, false)
          .Set("Options", {"ccoNoColor", "cco4BitColors", "ccoSystemColors", "ccoCustomChoice", "ccoShowNames"},
               &T::GetOptions, &T::SetOptions, kAllColorOptions)
          .Set("DialogOptions", {"cdFullOpen", "cdPreventFullOpen", "cdShowHelp", "cdSolidColor", "cdAnyColor"},
               &T::DialogOptions, cdFullOpen)
          .Property("SelectedColor", &T::GetSelectedColor, &T::SetSelectedColor);
  return info;
}
const ClassInfo& TElColorCombo::Class() const { return Info(); }

TElColorCombo::TElColorCombo(TComponent* owner) : TElAdvancedComboBox(owner, csDropDownList) { FillColorList(); }

void TElColorCombo::Loaded() {
  TElAdvancedComboBox::Loaded();
  FillColorList();
}

void TElColorCombo::CreateWnd() {
  FillColorList();
  TElAdvancedComboBox::CreateWnd();
}

void TElColorCombo::SetOptions(TColorComboOptions options) {
  if (Changes(options_, options) && !Loading()) FillColorList();
}

void TElColorCombo::FillColorList() {
  TStrings& items = Items();
  items.Clear();
  if (options_ & ccoNoColor) items.Add(ColorToString(clNone));
  if (options_ & cco4BitColors)
    for (const TColor color : kSixteen) items.Add(ColorToString(color));
  if (options_ & ccoSystemColors)
    for (int i = 0; i < kSystemColorCount; ++i) items.Add(ColorToString(clScrollBar + i));
  AddExtraColors(items);
  if (options_ & ccoCustomChoice) items.Add(kCustom);
  SetItemIndex(IndexFor(selected_));
}

void TElColorCombo::AddExtraColors(TStrings& items) {
  if (OnAddColors) OnAddColors(this, items);
}

void TElColorCombo::TranslateColorName(TColor color, std::string& name) {
  if (OnTranslateColorName) OnTranslateColorName(this, color, name);
}

bool TElColorCombo::IsCustom(int index) { return index >= 0 && Items().Text(index) == kCustom; }

int TElColorCombo::IndexFor(TColor color) {
  const int index = Items().IndexOf(ColorToString(color));
  return index >= 0 ? index : Items().IndexOf(kCustom);
}

TColor TElColorCombo::ColorAt(int index) {
  if (index < 0 || IsCustom(index)) return selected_;
  try {
    return StringToColor(Items().Text(index));
  } catch (const EConvertError&) {
    return selected_;
  }
}

void TElColorCombo::SetSelectedColor(TColor color) {
  const int index = IndexFor(color);
  if (index < 0 && !Loading()) return;
  selected_ = color;
  SetItemIndex(index);
}

void TElColorCombo::Change() {
  if (in_dialog_) return;
  selected_ = ColorAt(GetItemIndex());
  if (IsCustom(GetItemIndex())) {
    const auto life = Life();
    TColorDialog dialog;
    dialog.Color = selected_;
    dialog.Options = DialogOptions;
    dialog.OnHelp = OnDialogHelp;
    in_dialog_ = true;
    const bool chosen = dialog.Execute();
    if (life.expired()) return;
    in_dialog_ = false;
    SetSelectedColor(chosen ? dialog.Color : selected_);
  }
  TElAdvancedComboBox::Change();
}

int TElColorCombo::ItemHeight() const { return Font().Metrics().height + 2 * SystemMetrics::edge; }

void TElColorCombo::DrawSwatch(TCanvas& canvas, const TRect& rect, TColor color) {
  FillSolidRect(canvas, rect, color == clNone ? GetColor() : color);
  Draw3DRect(canvas, rect, clWindowText, clWindowText);
  if (color != clNone) return;
  canvas.Pen().SetColor(clWindowText);
  canvas.MoveTo(rect.left, rect.top);
  canvas.LineTo(rect.right - 1, rect.bottom - 1);
  canvas.MoveTo(rect.left, rect.bottom - 1);
  canvas.LineTo(rect.right - 1, rect.top);
}

bool TElColorCombo::DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) {
  const TColor color = ColorAt(index);
  const bool named = options_ & ccoShowNames;
  const TRect swatch = named ? TRect::Sized(rect.left, rect.top, rect.Height(), rect.Height()) : rect;
  FillSolidRect(canvas, rect, selected ? clHighlight : GetColor());
  DrawSwatch(canvas, swatch.Inflated(-1, -1), color);
  if (!named) return true;
  std::string name = Items().Text(index);
  if (SameText(name.substr(0, 2), "cl")) name.erase(0, 2);
  TranslateColorName(color, name);
  const TColor ink = !IsEnabledWithParents() ? clGrayText : selected ? clHighlightText : Font().GetColor();
  DrawColoredText(canvas, {swatch.right + 2, rect.top, rect.right, rect.bottom}, name, ink,
                  dtSingleLine | dtVCenter | dtNoPrefix);
  return true;
}

}  // namespace quillbox::el
