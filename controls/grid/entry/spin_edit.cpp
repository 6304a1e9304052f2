#include "controls/grid/entry/spin_edit.h"

#include <algorithm>
#include <limits>

#include "platform/base/numbers.h"
#include "platform/base/properties.h"
#include "platform/ui/forms.h"

namespace quillbox {
namespace {

constexpr int kSecondsPerDay = 24 * 60 * 60;

template <class Number>
Number Bounded(Number value, Number min, Number max) {
  return min == max ? value : std::max(min, std::min(value, max));
}

TDateTime SteppedTime(TDateTime time, int field, int direction) {
  constexpr int kSeconds[] = {60 * 60, 60, 1};
  const std::int64_t seconds = Round(time * kSecondsPerDay) + direction * kSeconds[field] + kSecondsPerDay;
  return static_cast<double>(seconds % kSecondsPerDay) / kSecondsPerDay;
}

// The fields stand in the order of the user's date format.
TDateTime SteppedDate(TDateTime date, int field, int direction) {
  std::string order;
  for (const char c : Formats().short_date_format) {
    const char letter = c == 'D' ? 'd' : c == 'M' ? 'm' : c == 'Y' ? 'y' : c;
    if ((letter == 'd' || letter == 'm' || letter == 'y') && !order.ends_with(letter)) order += letter;
  }
  const char unit = order.size() == 3 ? order[field] : "dmy"[field];
  return unit == 'd' ? date + direction : IncMonth(date, direction * (unit == 'm' ? 1 : 12));
}

}  // namespace

// A number, date or time is stored as such where the text shows it in the manner of the user's country.
const ClassInfo& TAsgSpinEdit::Info() {
  using T = TAsgSpinEdit;
  static const ClassInfo info =
      ClassTable<T>("TAsgSpinEdit", TWinControl::Info())
          .Property("Caption", &T::GetCaption, &T::SetCaption)
          .NeverStored()
          .Property("ReadOnly", &T::GetReadOnly, &T::SetReadOnly, false)
          .Field("AutoSelect", &T::AutoSelect, true)
          .Enumeration("SpinType", {"sptNormal", "sptFloat", "sptDate", "sptTime"}, &T::SpinType, sptNormal)
          .Field("MinValue", &T::MinValue, std::int64_t{0})
          .Field("MaxValue", &T::MaxValue, std::int64_t{100})
          .Field("MinFloatValue", &T::MinFloatValue, 0.0)
          .Field("MaxFloatValue", &T::MaxFloatValue, 100.0)
          .Field("MinDateValue", &T::MinDateValue, 0.0)
          .Field("MaxDateValue", &T::MaxDateValue, 0.0)
          .Field("Increment", &T::Increment, std::int64_t{1})
          .Field("IncrementFloat", &T::IncrementFloat, 0.0)
          .Property("Precision", &T::GetPrecision, &T::SetPrecision, std::int64_t{0})
          .Field("EditorEnabled", &T::EditorEnabled, true)
          .Enumeration("Direction", {"spVertical", "spHorizontal"}, &T::GetDirection, &T::SetDirection, spVertical)
          .Property("SpinFlat", &T::GetSpinFlat, &T::SetSpinFlat, false)
          .Field("ReturnIsTab", &T::ReturnIsTab, false)
          .Property("Text", &T::GetText, &T::SetText, std::string("0"))
          .Property("Value", &T::GetValue, &T::SetValue)
          .NeverStored()
          .Property("FloatValue", &T::GetFloatValue, &T::SetFloatValue)
          .StoredIf([](const T& edit) {
            return edit.SpinType == sptFloat && edit.GetText() == edit.FloatText(edit.GetFloatValue());
          })
          .Property("DateValue", &T::GetDateValue, &T::SetDateValue)
          .StoredIf([](const T& edit) {
            return edit.SpinType == sptDate && edit.GetText() == edit.DateText(edit.GetDateValue());
          })
          .Property("TimeValue", &T::GetTimeValue, &T::SetTimeValue)
          .StoredIf([](const T& edit) {
            return edit.SpinType == sptTime && edit.GetText() == TimeToStr(edit.GetTimeValue());
          });
  return info;
}
const ClassInfo& TAsgSpinEdit::Class() const { return Info(); }

TAsgSpinEdit::TAsgSpinEdit(TComponent* owner) : TEdit(owner, "0"), buttons_(new TAsgSpinButton(this)) {
  buttons_->SetParent(this);
  buttons_->FocusControl = this;
  buttons_->OnUpClick = [this](TObject*) { UpClick(); };
  buttons_->OnDownClick = [this](TObject*) { DownClick(); };
}

// ---- Values ----

int TAsgSpinEdit::GetValue() const {
  using Limits = std::numeric_limits<int>;
  return static_cast<int>(Bounded<std::int64_t>(StrToIntDef(GetText(), MinValue), Limits::min(), Limits::max()));
}

void TAsgSpinEdit::SetValue(std::int64_t value) {
  SetText(IntToStr(Bounded<std::int64_t>(value, MinValue, MaxValue)));
}

double TAsgSpinEdit::GetFloatValue() const { return StrToFloatDef(GetText(), MinFloatValue); }

void TAsgSpinEdit::SetFloatValue(double value) { SetText(FloatText(value)); }

std::string TAsgSpinEdit::FloatText(double value) const {
  value = Bounded(value, MinFloatValue, MaxFloatValue);
  return precision_ != 0 ? FixedText(value, precision_) : FloatToStr(value);
}

TDateTime TAsgSpinEdit::GetDateValue() const {
  const std::string text = GetText();
  if (text.empty() || text == "0") return Date();
  TDateTime date = 0;
  return TryStrToDate(text, date) ? date : MinDateValue;
}

void TAsgSpinEdit::SetDateValue(TDateTime value) { ShowKeepingCaret(DateText(value)); }

std::string TAsgSpinEdit::DateText(TDateTime value) const {
  return DateToStr(Bounded(value, MinDateValue, MaxDateValue));
}

TDateTime TAsgSpinEdit::GetTimeValue() const {
  TDateTime time = 0;
  return TryStrToTime(GetText(), time) ? time : 0;
}

void TAsgSpinEdit::SetTimeValue(TDateTime value) { ShowKeepingCaret(TimeToStr(value)); }

void TAsgSpinEdit::ShowKeepingCaret(const std::string& text) {
  const int caret = GetSelStart();
  SetText(text);
  Select(caret, 0);
}

void TAsgSpinEdit::SetPrecision(int decimals) {
  precision_ = decimals;
  if (SpinType == sptFloat) SetFloatValue(GetFloatValue());
}

void TAsgSpinEdit::BringIntoBounds() {
  const auto outside = [](auto value, auto min, auto max) { return Bounded(value, min, max) != value; };
  switch (SpinType) {
    case sptNormal:
      if (outside(GetValue(), MinValue, MaxValue)) SetValue(GetValue());
      break;
    case sptFloat:
      if (outside(GetFloatValue(), MinFloatValue, MaxFloatValue)) SetFloatValue(GetFloatValue());
      break;
    case sptDate:
      if (outside(GetDateValue(), MinDateValue, MaxDateValue)) SetDateValue(GetDateValue());
      break;
    case sptTime:
      if (outside(GetTimeValue(), MinDateValue, MaxDateValue)) SetTimeValue(GetTimeValue());
      break;
  }
}

// ---- Steps ----

int TAsgSpinEdit::FieldAtCaret(char separator) const {
  const std::string before = GetText().substr(0, GetSelStart());
  return std::min(2, static_cast<int>(std::count(before.begin(), before.end(), separator)));
}

void TAsgSpinEdit::Step(int direction) {
  if (GetReadOnly()) return Beep();
  switch (SpinType) {
    case sptNormal: return SetValue(std::int64_t{GetValue()} + std::int64_t{direction} * Increment);
    case sptFloat: return SetFloatValue(GetFloatValue() + direction * IncrementFloat);
    case sptDate:
      return SetDateValue(SteppedDate(GetDateValue(), FieldAtCaret(Formats().date_separator), direction));
    case sptTime:
      return SetTimeValue(SteppedTime(GetTimeValue(), FieldAtCaret(Formats().time_separator), direction));
  }
}

// ---- Keys ----

bool TAsgSpinEdit::FitsDecimalNumber(char& key) const {
  const char point = Formats().decimal_separator;
  if (key == Formats().thousand_separator) key = point;
  const std::string text = GetText();
  const size_t place = text.find(point);
  if (place == std::string::npos) return true;
  if (key == point) return GetSelText().find(point) != std::string::npos;
  const bool among_decimals = GetSelLength() == 0 && static_cast<size_t>(GetSelStart()) > place;
  return precision_ < 1 || !among_decimals || text.size() - place - 1 < static_cast<size_t>(precision_);
}

bool TAsgSpinEdit::IsValidChar(char& key) {
  if (static_cast<unsigned char>(key) < ' ') return key != vkReturn && (EditorEnabled || key != vkBack);
  if (!EditorEnabled) return false;
  const FormatSettings& formats = Formats();
  if (SpinType == sptTime && key == formats.time_separator) {
    const std::string text = GetText(), selected = GetSelText();
    return std::count(text.begin(), text.end(), key) - std::count(selected.begin(), selected.end(), key) < 2;
  }
  if (SpinType == sptDate && key == formats.date_separator) return true;
  const bool of_a_number = (key >= '0' && key <= '9') || key == '+' || key == '-' ||
                           key == formats.decimal_separator || key == formats.thousand_separator;
  return of_a_number && (SpinType != sptFloat || FitsDecimalNumber(key));
}

void TAsgSpinEdit::KeyPress(char& key) {
  if (!IsValidChar(key)) {
    key = 0;
    return Beep();
  }
  TEdit::KeyPress(key);
  if (Mask.Empty() || GetReadOnly() || (key != vkBack && static_cast<unsigned char>(key) < ' ')) return;
  if (key == vkBack)
    Mask.Erase(*this, true);
  else if (!Mask.Type(*this, key))
    Beep();
  key = 0;
}

void TAsgSpinEdit::WMKeyDown(TKeyMessage& m) {
  m.handled = true;
  if (m.key == vkUp) return UpClick();
  if (m.key == vkDown) return DownClick();
  if (m.key == vkReturn && ReturnIsTab) return SendKeyDown(vkTab, m.shift);
  if (m.key == vkDelete && !EditorEnabled) return;
  if (m.key == vkDelete && !Mask.Empty() && !GetReadOnly()) return Mask.Erase(*this, false);
  m.handled = false;
  TEdit::WMKeyDown(m);
}

void TAsgSpinEdit::CutToClipboard() {
  if (EditorEnabled) TEdit::CutToClipboard();
}

void TAsgSpinEdit::PasteFromClipboard() {
  if (EditorEnabled) TEdit::PasteFromClipboard();
}

void TAsgSpinEdit::DoEnter() {
  if (AutoSelect && !(CurrentShift().left && EditorEnabled)) SelectAll();
  TEdit::DoEnter();
}

void TAsgSpinEdit::DoExit() {
  TEdit::DoExit();
  BringIntoBounds();
}

// ---- Layout ----

void TAsgSpinEdit::SetDirection(TSpinDirection direction) {
  buttons_->SetDirection(direction);
  SetBounds(GetLeft(), GetTop(), GetWidth(), GetHeight());
}

void TAsgSpinEdit::SetBounds(int left, int top, int width, int height) {
  const int text = Font().Metrics().height;
  height = std::max(height, text + std::min(text, TFont().Metrics().height) / 4 + 2);
  TEdit::SetBounds(left, top, width, height);
  const int buttons = buttons_->GetWidth();
  buttons_->SetBounds(width - buttons - 1, 1, buttons, height - 2);
  SetTextMargin(buttons + 1);
}

}  // namespace quillbox
