#include "controls/entry/numeric_edit.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "platform/base/properties.h"
#include "platform/ui/forms.h"

namespace quillbox {
namespace {

std::string WithUsersPoint(std::string text) {
  const auto is_point = [](char c) { return c == ',' || c == '.'; };
  std::replace_if(text.begin(), text.end(), is_point, Formats().decimal_separator);
  return text;
}

}  // namespace

double NumEditTextToFloat(const std::string& text) { return text.empty() ? 0 : StrToFloat(WithUsersPoint(text)); }

const ClassInfo& TNumEdit::Info() {
  static const ClassInfo info = ClassTable<TNumEdit>("TNumEdit", TWinControl::Info())
                                    .Field("IntegerOnly", &TNumEdit::IntegerOnly, false)
                                    .Field("PositiveOnly", &TNumEdit::PositiveOnly, false)
                                    .Field("RangeCheck", &TNumEdit::RangeCheck, false)
                                    .Field("RangeMinimum", &TNumEdit::RangeMinimum, 0.0)
                                    .Field("RangeMaximum", &TNumEdit::RangeMaximum, 0.0)
                                    .Property("Text", &TNumEdit::GetText, &TNumEdit::SetText)
                                    .Property("Value", &TNumEdit::GetValue, &TNumEdit::SetValue, 0.0)
                                    .StoredIf([](const TNumEdit& edit) {
                                      double value = 0;
                                      return TryStrToFloat(WithUsersPoint(edit.GetText()), value);
                                    });
  return info;
}
const ClassInfo& TNumEdit::Class() const { return Info(); }

double TNumEdit::GetValue() const {
  const std::string text = GetText();
  return text.empty() ? 0 : StrToFloatDef(WithUsersPoint(text), RangeMinimum);
}

void TNumEdit::SetValue(double value) { SetText(FloatToStr(value)); }

void TNumEdit::CreateWnd() {
  SetText(WithUsersPoint(GetText()));
  TEdit::CreateWnd();
}

void TNumEdit::KeyPress(char& key) {
  if (key != vkBack && static_cast<unsigned char>(key) < ' ')
    return TEdit::KeyPress(key);  // a command, such as Ctrl+A
  const char point = Formats().decimal_separator;
  if (key == ',' || key == '.') key = point;
  const bool once = key == '-' || key == point;  // may stand in the text one time
  std::string kept = GetText();
  kept.erase(GetSelStart(), GetSelLength());  // which the key replaces
  const bool refused = (key != vkBack && !IsDigit(key) && !once) || (once && kept.find(key) != std::string::npos) ||
                       (PositiveOnly && key == '-') || (IntegerOnly && key == point);
  if (refused) key = 0;
  TEdit::KeyPress(key);
}

void TNumEdit::CMExit() {
  if (RangeCheck) {
    double value = 0;
    const bool number = GetText().empty() || TryStrToFloat(WithUsersPoint(GetText()), value);
    if (!number || !(value >= RangeMinimum)) {
      Beep();
      SetValue(value = RangeMinimum);
    }
    if (value > RangeMaximum) {
      Beep();
      SetValue(RangeMaximum);
    }
  }
  TEdit::CMExit();
}

}  // namespace quillbox
