#pragma once

#include <map>
#include <memory>

#include "controls/grid/editing/cell_editor.h"

namespace quillbox {

class TAdvInplaceEdit;
class TAdvRichEdit;
class TGridButton;
class TGridCheckBox;
class TGridCombo;
class TGridDatePicker;
class TGridEditBtn;
class TGridSpin;
class TGridUnitEditBtn;

bool IsTextEditorType(TEditorType type);

// The editors of one grid, each made when it is first asked for. Lists and limits may be set at any
// time, or for one cell in OnGetEditorType or OnGetEditorProp:
//
//   grid->Editors().Combo().Items().SetCommaText("low,middle,high");
class CellEditors {
 public:
  explicit CellEditors(TAdvStringGrid& grid) : grid_(grid) {}
  TAdvInplaceEdit& Text();  // inplace_edit.h
  TAdvInplaceEdit* TextIfMade() const;
  TGridSpin& Spin();  // this and the following: controls.h
  TGridCombo& Combo();
  TGridEditBtn& EditButton();
  TGridUnitEditBtn& UnitEdit();
  TGridDatePicker& DatePicker();
  TGridDatePicker& TimePicker();
  TGridCheckBox& CheckBox();
  TGridButton& Button();
  TAdvRichEdit& RichEdit();  // rich/rich_edit.h

  CellEditor* For(TEditorType type);  // null for those without an editor
  void Free() { made_.clear(); }

 private:
  template <class Editor, class... Args>
  Editor& Made(TEditorType type, Args... args);

  TAdvStringGrid& grid_;
  std::map<TEditorType, std::unique_ptr<CellEditor>> made_;  // by the first type that each serves
};

// Until an editor is needed it stands hidden on its grid.
void ParkOnGrid(TWinControl& control, TAdvStringGrid& grid);

}  // namespace quillbox
