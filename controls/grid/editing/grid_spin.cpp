#include "controls/grid/adv_util.h"
#include "controls/grid/editing/controls.h"
#include "controls/grid/parts.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

std::int64_t LeadingInteger(const std::string& text) {
  std::int64_t value = 0;
  if (TryStrToInt(text, value)) return value;
  const size_t start = std::min(text.find_first_not_of(" +-"), text.size());
  return StrToIntDef(text.substr(start, text.find_first_not_of("0123456789", start) - start), 0);
}

}  // namespace

TGridSpin::TGridSpin(TAdvStringGrid* grid) : CellControl(grid) { SetBorderStyle(bsNone); }

void TGridSpin::Prepare(TEditorType type, const std::string&) {
  SpinType = type == edFloatSpinEdit  ? sptFloat
             : type == edDateSpinEdit ? sptDate
             : type == edTimeSpinEdit ? sptTime
                                      : sptNormal;
}

void TGridSpin::Load(const std::string& text) {
  int error = 0;
  TDateTime date = 0;
  switch (SpinType) {
    case sptNormal: SetValue(LeadingInteger(text)); break;
    case sptFloat: SetFloatValue(Val(ExtractNumberText(text), error)); break;
    case sptDate: SetDateValue(TryStrToDate(text, date) ? date : Now()); break;
    case sptTime: SetText(text); break;
  }
  given_ = text;
  shown_ = GetText();
}

// Looking into a cell does not round its value or cut it to the bounds.
std::optional<std::string> TGridSpin::Value() {
  if (GetText() == shown_ && !given_.empty()) return given_;
  BringIntoBounds();
  if (SpinType == sptFloat) return Format(grid_.FloatFormat, {GetFloatValue()});
  return SpinType == sptDate ? DateToStr(GetDateValue()) : GetText();
}

void TGridSpin::UpClick() {
  TAsgSpinEdit::UpClick();
  TellStep(true);
}

void TGridSpin::DownClick() {
  TAsgSpinEdit::DownClick();
  TellStep(false);
}

void TGridSpin::TellStep(bool up) {
  const auto tell = [&](const auto& event, auto value) {
    if (event) event(&grid_, grid_.GetCol(), grid_.GetRow(), value, up);
  };
  switch (SpinType) {
    case sptNormal: return tell(grid_.OnSpinClick, GetValue());
    case sptFloat: return tell(grid_.OnFloatSpinClick, GetFloatValue());
    case sptDate: return tell(grid_.OnDateSpinClick, GetDateValue());
    case sptTime: return tell(grid_.OnTimeSpinClick, GetTimeValue());
  }
}

// A whole step or none; Home is the top of the range.
void TGridSpin::Jump(int key) {
  const auto jumped = [key](auto value, auto step, auto min, auto max) {
    if (key == vkHome || key == vkEnd) return key == vkHome ? max : min;
    if (key == vkPageUp) return value + step <= max ? value + step : value;
    return value - step >= min ? value - step : value;
  };
  using Wide = std::int64_t;
  if (SpinType == sptNormal) SetValue(jumped(Wide{GetValue()}, Wide{Increment}, Wide{MinValue}, Wide{MaxValue}));
  if (SpinType == sptFloat) SetFloatValue(jumped(GetFloatValue(), IncrementFloat, MinFloatValue, MaxFloatValue));
  if (grid_.OnSpinClick) grid_.OnSpinClick(&grid_, grid_.GetCol(), grid_.GetRow(), GetValue(), false);
}

bool TGridSpin::TakeKey(int key, TShiftState shift) {
  if (key >= vkPageUp && key <= vkHome)
    Jump(key);
  else if (key == vkTab || key == vkReturn || key == vkEscape)
    LeaveBy(key, shift);
  else
    return false;
  return true;
}

}  // namespace quillbox
