#include "controls/grid/editing/editors.h"

#include "controls/grid/adv_grid.h"
#include "controls/grid/editing/controls.h"
#include "controls/grid/editing/inplace_edit.h"
#include "controls/grid/rich/rich_edit.h"

namespace quillbox {

bool IsTextEditorType(TEditorType type) {
  switch (type) {
    case edNormal:
    case edNumeric:
    case edPositiveNumeric:
    case edFloat:
    case edCapital:
    case edMixedCase:
    case edPassword:
    case edLowerCase:
    case edUpperCase: return true;
    default: return false;
  }
}

void ParkOnGrid(TWinControl& control, TAdvStringGrid& grid) {
  control.Hide();
  control.SetTabStop(false);
  control.SetParent(&grid);
}

template <class Editor, class... Args>
Editor& CellEditors::Made(TEditorType type, Args... args) {
  std::unique_ptr<CellEditor>& editor = made_[type];
  if (!editor) {
    editor = std::make_unique<Editor>(&grid_, args...);
    ParkOnGrid(editor->Control(), grid_);
  }
  return static_cast<Editor&>(*editor);
}

TAdvInplaceEdit& CellEditors::Text() {
  if (!TextIfMade()) made_[edNormal].reset(grid_.CreateTextEditor());
  return *TextIfMade();
}

TAdvInplaceEdit* CellEditors::TextIfMade() const {
  const auto found = made_.find(edNormal);
  return found == made_.end() ? nullptr : static_cast<TAdvInplaceEdit*>(found->second.get());
}

TGridSpin& CellEditors::Spin() { return Made<TGridSpin>(edSpinEdit); }
TGridCombo& CellEditors::Combo() { return Made<TGridCombo>(edComboEdit); }
TGridEditBtn& CellEditors::EditButton() { return Made<TGridEditBtn>(edEditBtn); }
TGridUnitEditBtn& CellEditors::UnitEdit() { return Made<TGridUnitEditBtn>(edUnitEditBtn); }
TGridDatePicker& CellEditors::DatePicker() { return Made<TGridDatePicker>(edDateEdit, dtkDate); }
TGridDatePicker& CellEditors::TimePicker() { return Made<TGridDatePicker>(edTimeEdit, dtkTime); }
TGridCheckBox& CellEditors::CheckBox() { return Made<TGridCheckBox>(edCheckBox); }
TGridButton& CellEditors::Button() { return Made<TGridButton>(edButton); }
TAdvRichEdit& CellEditors::RichEdit() { return Made<TAdvRichEdit>(edRichEdit); }

CellEditor* CellEditors::For(TEditorType type) {
  switch (type) {
    case edSpinEdit:
    case edFloatSpinEdit:
    case edTimeSpinEdit:
    case edDateSpinEdit: return &Spin();
    case edComboEdit:
    case edComboList: return &Combo();
    case edEditBtn:
    case edNumericEditBtn:
    case edFloatEditBtn: return &EditButton();
    case edUnitEditBtn: return &UnitEdit();
    case edDateEdit:
    case edDateEditUpDown: return &DatePicker();
    case edTimeEdit: return &TimePicker();
    case edCheckBox: return &CheckBox();
    case edButton: return &Button();
    case edRichEdit: return &RichEdit();
    default: return IsTextEditorType(type) ? &Text() : nullptr;
  }
}

}  // namespace quillbox
