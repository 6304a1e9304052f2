#include <algorithm>

#include "controls/grid/adv_util.h"
#include "controls/grid/editing/inplace_edit.h"
#include "controls/grid/editing/typing.h"
#include "controls/grid/parts.h"
#include "platform/base/ansi.h"
#include "platform/base/numbers.h"

// The keyboard in the text editor.
namespace quillbox {

bool TAdvInplaceEdit::TakeKey(int key, TShiftState shift) {
  lookup_allowed_ = false;
  char escape = vkEscape;
  switch (key) {
    case vkEscape:
      if (!GridTakes(escape)) Editing().Cancel();
      return true;
    case vkReturn: return TakeReturn(shift);
    case vkTab:
      if (!grid_.HasOption(goTabs)) return false;
      Editing().Close();
      Editing().HandOver(key, shift);
      return true;
    case vkUp:
    case vkDown:
      if (shift.ctrl || !OnLineOf(key == vkUp ? 0 : Length())) break;
      [[fallthrough]];
    case vkPageUp:
    case vkPageDown: MoveOn(key, shift); return true;
    case vkLeft:
    case vkRight:
      if (TakeSideways(key, shift)) return true;
      break;
    case vkF2:
      if (box_->GetSelLength() == Length())
        CaretToEnd();
      else
        box_->SelectAll();
      return true;
    default: break;
  }
  if (grid_.OnKeyDown) grid_.OnKeyDown(&grid_, key, shift);
  if (key != vkDelete || mask_.Empty()) return key == 0;
  mask_.Erase(*box_, false);
  return true;
}

bool TAdvInplaceEdit::OnLineOf(int place) {
  return !HasLines() || box_->PointOfPlace(box_->GetSelStart()).y == box_->PointOfPlace(place).y;
}

void TAdvInplaceEdit::MoveOn(int key, TShiftState shift) {
  if (Editing().Finish()) Editing().HandOver(key, shift);
}

// Of Enter and Ctrl+Enter, one breaks the line and the other ends the edit.
bool TAdvInplaceEdit::TakeReturn(TShiftState shift) {
  if (shift.ctrl == grid_.Navigation.LineFeedOnEnter || !HasLines()) {
    char enter = vkReturn;
    if (Editing().Commit() && !GridTakes(enter)) MoveOn(vkReturn, {});
    return true;
  }
  if (LengthLimit > 0 && Length() - box_->GetSelLength() + 2 > LengthLimit) return true;
  box_->SetSelText("\r\n");
  if (grid_.SizeWhileTyping.Height && grid_.Multilinecells) {
    const GridMeasure& measure = PartsOf(grid_).measure;
    const int lines = std::max(box_->LineCount(), measure.RowLineCount(grid_.GetRow()));
    grid_.SetRowHeight(grid_.GetRow(), measure.HeightForLines(lines, 2 * grid_.TextOffset.y));
  }
  return true;
}

// At the ends of the text the arrows leave the cell.
bool TAdvInplaceEdit::TakeSideways(int key, TShiftState shift) {
  const bool forward = key == vkRight;
  if (!shift.NoKeys() || box_->GetSelLength() > 0 || box_->GetSelStart() != (forward ? Length() : 0)) return false;
  if (grid_.Navigation.CursorWalkEditor)
    Editing().Advance({grid_.GetCol(), grid_.GetRow()}, forward, true, adLeftRight);
  else
    MoveOn(key, shift);
  return true;
}

bool TAdvInplaceEdit::GridTakes(char& character) {
  if (grid_.OnKeyPress) grid_.OnKeyPress(&grid_, character);
  return character == 0;
}

bool TAdvInplaceEdit::TakeChar(TKeyMessage& m) {
  char character = static_cast<char>(m.key);
  if (m.keypad && character == '.' && grid_.ExcelStyleDecimalSeparator) character = Formats().decimal_separator;
  const bool printable = static_cast<unsigned char>(character) >= ' ';
  const bool full = mask_.Empty() && LengthLimit > 0 && Length() >= LengthLimit && box_->GetSelLength() == 0;
  if ((printable && full) || !AcceptsTyped(type_, *box_, character)) return true;
  if (type_ == edCapital || type_ == edUpperCase) character = UpperChar(character);
  if (type_ == edLowerCase) character = LowerChar(character);
  if (GridTakes(character)) return true;
  m.key = static_cast<unsigned char>(character);
  if (mask_.Empty() || (!printable && character != vkBack)) return false;
  TypeIntoMask(character);
  return true;
}

void TAdvInplaceEdit::TypeIntoMask(char character) {
  if (character == vkBack) return mask_.Erase(*box_, true);
  if (!mask_.Type(*box_, character)) return Beep();
  if (grid_.Navigation.AdvanceAuto && mask_.Filled(box_->GetText()) && box_->GetSelStart() == Length())
    MoveOn(vkReturn, {});
}

void TAdvInplaceEdit::CharTyped() {
  lookup_allowed_ = true;
  if (type_ != edMixedCase) return;
  const int caret = box_->GetSelStart();
  box_->SetText(ProperCase(box_->GetText()));
  box_->Select(caret, 0);
}

void TAdvInplaceEdit::KeyReleased(int key, TShiftState shift) {
  if (key == vkLeft || key == vkRight) return;
  if (grid_.OnKeyUp) grid_.OnKeyUp(&grid_, key, shift);
  if (!Editing().IsOpen()) return;
  DoLookup();
  SizeCell();
}

}  // namespace quillbox
