#include "wordproc/ui/dialogs/value_edit.h"

#include <algorithm>
#include <array>

#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/forms.h"
#include "platform/ui/menus.h"
#include "wordproc/document/defs/messages.h"
#include "wordproc/document/defs/published.h"
#include "wordproc/document/defs/units.h"
#include "wordproc/document/text/par_properties.h"

namespace quillbox::wp {
namespace {

constexpr int kButtonWidth = 15;
constexpr double kLargestValue = 1e9;

struct UnitRule {
  double factor;  // from what is typed to the value
  int step;
  const char* suffix;
};
// In the order of TWPEditUnit.
constexpr std::array<UnitRule, 7> kUnits{{{1, 1, " tw"},
                                          {kTwipsPerInch, 144, " in"},
                                          {kTwipsPerCm, 56, " cm"},
                                          {kTwipsPerPoint, 20, " pt"},
                                          {1, 1, " %"},
                                          {kSingleSpacing, 120, ""},
                                          {1, 1, ""}}};

bool IsRelative(TWPEditUnit unit) { return unit == euPercent || unit == euMultiple; }

}  // namespace

const ClassInfo& TWPValueEdit::Info() {
  using T = TWPValueEdit;
  static const ClassInfo info = ClassTable<T>("TWPValueEdit", TEdit::Info())
                                    .Property("Caption", &T::GetCaption, &T::SetCaption)
                                    .NeverStored()  // it shows the value
                                    .Set("AvailableUnits", ValueNames<TWPEditUnit>(), &T::AvailableUnits)
                                    .Field("EditorEnabled", &T::EditorEnabled, true)
                                    .Field("AutoSelect", &T::AutoSelect, true)
                                    .Field("Precision", &T::Precision)
                                    .Field("AllowNegative", &T::AllowNegative)
                                    .Add(Setting<T>("UnitType", &T::GetUnitType, &T::SetUnitType))
                                    .Add(Setting<T>("Value", &T::GetValue, &T::SetValue));
  return info;
}

TWPValueEdit::TWPValueEdit(TComponent* owner) : TEdit(owner, "0"), button_(new TWPSpinButton(this)) {
  button_->SetParent(this);
  button_->OnUpClick = [this](TObject*) { UpClick(); };
  button_->OnDownClick = [this](TObject*) { DownClick(); };
  SetTextMargin(kButtonWidth + 2);
  SetWidthInChars(13);
}

int TWPValueEdit::GetMinHeight() { return TEdit::PreferredSize().cy; }
TSize TWPValueEdit::PreferredSize() { return TEdit::PreferredSize(); }

void TWPValueEdit::AlignControls(TRect& rect) {
  constexpr int kInset = 2;
  button_->SetBounds(rect.right - kButtonWidth - kInset, rect.top + kInset, kButtonWidth,
                     rect.Height() - 2 * kInset);
}

int TWPValueEdit::TypedValue() {
  const std::string text = GetText();
  if (!shown_text_.empty() && text == shown_text_) return shown_value_;
  const std::string allowed = std::string("0123456789") + Formats().decimal_separator + (AllowNegative ? "-" : "");
  const std::string number = text.substr(0, text.find_first_not_of(allowed));
  double typed = 0;
  if (!number.empty() && !TryStrToFloat(number, typed)) {
    const ScopedValue quiet(rewriting_, true);
    SetText("0");
    return 0;
  }
  return static_cast<int>(Round(std::clamp(typed * kUnits[unit_].factor, -kLargestValue, kLargestValue)));
}

int TWPValueEdit::GetValue() { return ClampValue(TypedValue()); }

int TWPValueEdit::ClampValue(int value) const {
  if (unit_ == euMultiple) return std::max(value, kSingleSpacing);
  return AllowNegative ? value : std::max(value, 0);
}

void TWPValueEdit::FormatValue(int value) {
  const UnitRule& rule = kUnits[unit_];
  std::string text;
  if (unit_ == euInch || unit_ == euCm || unit_ == euMultiple)
    text = FixedText(value / rule.factor, unit_ == euMultiple ? 1 : Precision);
  else
    text = IntToStr(value / static_cast<int>(rule.factor));
  text += rule.suffix;
  if (OnFormatValue) OnFormatValue(this, unit_, value, text);
  shown_text_ = text;
  shown_value_ = value;
  const ScopedValue quiet(rewriting_, true);
  SetText(text);
}

void TWPValueEdit::ShowValue(int value) {
  FormatValue(ClampValue(value));
  if (!Loading()) Change();
}

void TWPValueEdit::SetValue(int value) {
  button_->Release();
  ShowValue(value);
}

void TWPValueEdit::SetUnitType(TWPEditUnit unit) {
  if (unit == unit_) return;
  const int value = GetValue();
  const bool same_measure = !IsRelative(unit_) && !IsRelative(unit);
  unit_ = unit;
  shown_text_.clear();
  if (same_measure) FormatValue(value);
  if (unit == euPercent) SetValue(100);
  if (OnUnitChange) OnUnitChange(this);
}

void TWPValueEdit::Step(int direction, const TNotifyEvent& event) {
  if (GetReadOnly()) return Beep();
  ShowValue(GetValue() + direction * kUnits[unit_].step);
  if (event) event(this);
}

bool TWPValueEdit::IsValidChar(char c) const {
  if (c == vkEscape) return true;
  return EditorEnabled && (c == vkBack || (c >= '0' && c <= '9') || c == Formats().decimal_separator);
}

void TWPValueEdit::KeyDown(int& key, TShiftState shift) {
  if (key == vkUp) UpClick();
  if (key == vkDown) DownClick();
  TEdit::KeyDown(key, shift);
  if (key == vkDelete && !EditorEnabled) key = 0;
}

void TWPValueEdit::KeyPress(char& key) {
  const bool command = static_cast<unsigned char>(key) < ' ' && key != vkBack;  // Enter, Ctrl+C, Ctrl+A
  if (command || IsValidChar(key)) return TEdit::KeyPress(key);
  key = '\0';
  Beep();
}

void TWPValueEdit::CutToClipboard() {
  if (!EditorEnabled || GetReadOnly()) return;
  TEdit::CutToClipboard();
  ShowValue(GetValue());
}

void TWPValueEdit::PasteFromClipboard() {
  if (!EditorEnabled || GetReadOnly()) return;
  TEdit::PasteFromClipboard();
  ShowValue(GetValue());
}

void TWPValueEdit::Change() {
  if (!rewriting_ && !GetText().empty()) TEdit::Change();
}

void TWPValueEdit::CMEnter() {
  if (AutoSelect && !CurrentShift().left) SelectAll();
  TEdit::CMEnter();
}

void TWPValueEdit::CMExit() {
  if (const int typed = TypedValue(); typed != ClampValue(typed))
    ShowValue(typed);
  else
    FormatValue(typed);  // with its unit
  TEdit::CMExit();
}

void TWPValueEdit::WMRButtonUp(TMouseMessage& m) {
  if (PopupMenu || AvailableUnits.Empty() || IsRelative(unit_) || unit_ == euStandard) return TEdit::WMRButtonUp(m);
  m.handled = true;
  ShowUnitMenu(ClientToScreen(m.Pos()));
}

void TWPValueEdit::ShowUnitMenu(TPoint screen) {
  TPopupMenu menu(nullptr);
  const auto offer = [&](TWPEditUnit unit, const std::string& caption) {
    if (!AvailableUnits.Has(unit)) return;
    menu.Add(caption, [this, unit](TObject*) { SetUnitType(unit); })->Checked = unit == unit_;
  };
  offer(euInch, WPLoadMessage(meUnitInch));
  offer(euCm, WPLoadMessage(meUnitCm));
  offer(euPt, "Pt");
  offer(euTwips, "Twips");
  menu.Popup(screen);
}

}  // namespace quillbox::wp
