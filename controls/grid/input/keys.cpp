
#include "controls/grid/parts.h"
#include "platform/base/ansi.h"
#include "platform/base/numbers.h"

namespace quillbox {

void GridKeys::KeyDown(TKeyMessage& m) {
  if (PartsOf(grid_).wheel.Panning()) PartsOf(grid_).wheel.StopPan();
  const int key = m.key, row = grid_.GetRow();
  const TShiftState shift = m.shift;
  const TGridRect selected = grid_.GetSelection();
  if (key == vkSpace) ToggleCurrent();
  if (key == vkF2 && grid_.MouseActions.RangeSelectAndEdit) grid_.SetOptions(grid_.GetOptions() | goEditing);
  if ((key == vkHome || key == vkEnd) && grid_.Navigation.HomeEndKey == heFirstLastRow) {
    const int last = grid_.GetRowCount() - (grid_.FloatingFooter.GetVisible() && grid_.GetRowCount() > 2 ? 2 : 1);
    grid_.SetRow(key == vkHome ? grid_.GetFixedRows() : last);
    m.handled = true;
    return;
  }
  if (key == vkTab && grid_.HasOption(goTabs)) {
    grid_.TCustomControl::KeyDown(m.key, shift);  // the event, without the platform's own step
    if (m.key == vkTab) TabAdvance(shift.shift);
    m.handled = true;
    return;
  }
  grid_.TBaseGrid::WMKeyDown(m);
  if (m.key == 0) return;
  if (key == vkPageDown && grid_.GetRow() == row) PageToLastDataRow(shift);
  if (grid_.SelectionRectangle && grid_.GetSelection() != selected) {
    grid_.RepaintRect(selected);
    grid_.RepaintRect(grid_.GetSelection());
  }
  if (grid_.Navigation.AllowClipboardShortCuts && Clipboard(key, shift)) return;
  const int last_row = grid_.GetRowCount() - grid_.FixedFooters - 1;
  if (key == vkInsert && grid_.Navigation.AllowInsertRow && shift.NoKeys()) {
    InsertRow();
  } else if (key == 'A' && shift.ctrl) {
    if (grid_.HasOption(goRowSelect) && grid_.HasOption(goRangeSelect)) {
      grid_.SetSelection(grid_.DataCells());
    }
  } else if (grid_.MouseActions.DisjunctRowSelect) {
    SelectByKey(key, shift);
  }
  if (key == vkDelete && grid_.Navigation.AllowDeleteRow && !shift.alt && last_row >= grid_.GetFixedRows()) {
    DeleteRow();
  }
}

// A page that would end in the footer ends above it.
void GridKeys::PageToLastDataRow(TShiftState shift) {
  const int last = grid_.GetRowCount() - grid_.FixedFooters - 1, row = grid_.GetRow();
  if (grid_.FixedFooters == 0 || row >= last || (!shift.ctrl && row + grid_.VisibleRowCount() <= last)) return;
  grid_.FocusCell(grid_.GetCol(), last, !shift.shift);
}

// Space on a check box or radio group changes it.
bool GridKeys::ToggleCurrent() {
  const int col = grid_.RealCurrentCol(), row = grid_.GetRow();
  if (!grid_.IsControlCell(col, row)) return false;
  bool can_edit = grid_.HasOption(goEditing) || grid_.MouseActions.RangeSelectAndEdit;
  grid_.DoCanEditCell(col, row, can_edit);
  if (!can_edit) return false;
  if (grid_.IsCheckBoxCell(col, row)) {
    bool state = false;
    if (grid_.ToggleCheckBox(col, row, true) && grid_.GetCheckBoxState(col, row, state) && grid_.OnCheckBoxClick) {
      grid_.OnCheckBoxClick(&grid_, col, row, state);
    }
  } else {
    grid_.NextRadioOption(col, row, true);
    if (grid_.OnRadioClick) grid_.OnRadioClick(&grid_, col, row, grid_.ChosenRadioOption(col, row));
  }
  grid_.RepaintCell(col, row);
  return true;
}

bool GridKeys::Clipboard(int key, TShiftState shift) {
  GridClipboard& clipboard = PartsOf(grid_).clipboard;
  const auto run = [&](const TEvent<bool&>& event, void (GridClipboard::*operation)()) {
    bool allow = true;
    if (event) event(&grid_, allow);
    if (allow) (clipboard.*operation)();
    return true;
  };
  if (key == 'X' && shift.ctrl) return run(grid_.OnClipboardCut, &GridClipboard::Cut);
  if (key == 'V' && shift.ctrl) return run(grid_.OnClipboardPaste, &GridClipboard::Paste);
  if ((key == vkInsert || key == 'C') && shift.ctrl) return run(grid_.OnClipboardCopy, &GridClipboard::Copy);
  if (key == vkInsert && shift.shift) return run(grid_.OnClipboardPaste, &GridClipboard::Paste);
  if (key == vkDelete && shift.shift) return run(grid_.OnClipboardCut, &GridClipboard::Cut);
  return false;
}

void GridKeys::InsertRow() {
  const int row = grid_.GetRow();
  bool allow = true;
  if (grid_.OnCanInsertRow) grid_.OnCanInsertRow(&grid_, row, allow);
  if (!allow) return;
  const bool after = grid_.Navigation.InsertPosition == pInsertAfter;
  grid_.AutoInsertRow(after ? row + 1 : row);
  if (after) grid_.SetRow(row + 1);
  grid_.UpdateFooter(-1);
}

void GridKeys::DeleteRow() {
  bool allow = true;
  if (grid_.OnCanDeleteRow) grid_.OnCanDeleteRow(&grid_, grid_.GetRow(), allow);
  if (!allow) return;
  grid_.AutoDeleteRow(grid_.GetRow());
  grid_.UpdateFooter(-1);
}

void GridKeys::SelectByKey(int key, TShiftState shift) {
  GridSelection& selection = PartsOf(grid_).selection;
  if (key >= vkPageUp && key <= vkDown) {
    if (!shift.shift && !shift.ctrl) selection.ClearRows();
    if (shift.shift)
      selection.TakeOverRange(true);
    else
      selection.SetRow(grid_.GetRow(), true);
  } else if (key == vkSpace) {
    selection.SetRow(grid_.GetRow(), !selection.Row(grid_.GetRow()));
  }
}

// Through the cells that are not fixed, row by row, round the end.
void GridKeys::TabAdvance(bool backward) {
  const int first_col = grid_.GetFixedCols(), last_col = grid_.GetColCount() - grid_.FixedRightCols - 1;
  const int first_row = grid_.GetFixedRows(), last_row = grid_.GetRowCount() - grid_.FixedFooters - 1;
  const TGridRect here = grid_.CellSpan(grid_.GetCol(), grid_.GetRow());
  int col = backward ? here.left - 1 : here.right + 1, row = grid_.GetRow();
  if (backward && col < first_col) {
    col = last_col;
    row = row <= first_row ? last_row : row - 1;
  } else if (!backward && col > last_col) {
    col = first_col;
    row = row >= last_row ? first_row : row + 1;
  }
  grid_.FocusCell(col, row, true);
}

// ---- Characters ----

void GridKeys::Char(TKeyMessage& m) {
  const int col = grid_.RealCurrentCol(), row = grid_.GetRow();
  const bool control = grid_.IsControlCell(col, row);
  if (m.keypad && m.key == '.' && grid_.ExcelStyleDecimalSeparator) {
    m.key = static_cast<unsigned char>(Formats().decimal_separator);
  }
  if (control && m.key != vkReturn) {
    m.handled = true;
    return;
  }
  if (grid_.MouseActions.RangeSelectAndEdit && !control && grid_.CanEditCell(col, row)) {
    grid_.SetOptions(grid_.GetOptions() | goEditing);
  }
  grid_.TBaseGrid::WMChar(m);
}

// Typing goes to the first row that begins so.
void GridKeys::KeyPress(char& key) {
  if (key == vkEscape) PartsOf(grid_).editing.Cancel();
  if (key == vkReturn && grid_.IsControlCell(grid_.RealCurrentCol(), grid_.GetRow())) {
    key = 0;
    return grid_.AdvanceCell(grid_.GetCol(), grid_.GetRow(), true);
  }
  if (grid_.HasOption(goEditing) || !grid_.Navigation.AutoGotoWhenSorted) return;
  if (!grid_.Navigation.AutoGotoIncremental)
    search_ = std::string(1, key);
  else if (key != vkBack)
    search_ += key;
  else if (!search_.empty())
    search_.pop_back();
  const int row = FindLookupRow(AnsiUpperCase(search_));
  if (row >= 0) grid_.SetRow(row);
}

int GridKeys::FindLookupRow(const std::string& upper_text) const {
  if (grid_.GetRowCount() <= 1) return -1;
  const int col = grid_.SortSettings.Show ? std::max(grid_.SortSettings.Column, 0) : 1;  // unsorted: the first
  for (int row = grid_.GetFixedRows(); row < grid_.GetRowCount(); ++row) {
    if (AnsiUpperCase(grid_.GetCellText(col, row).substr(0, upper_text.size())) == upper_text) return row;
  }
  return -1;
}

void GridKeys::KeyUp(int key) {
  switch (key) {
    case vkPageUp:
    case vkPageDown:
    case vkEnd:
    case vkUp:
    case vkDown:
    case vkLeft:
    case vkRight:
    case vkInsert:
    case vkDelete: search_.clear(); break;
    default: break;
  }
  const bool moved = (key >= vkLeft && key <= vkDown) || (key == vkTab && grid_.HasOption(goTabs));
  if (moved && grid_.Navigation.AlwaysEdit) grid_.ShowEditor();
}

}  // namespace quillbox
