#pragma once

#include <string>

#include "controls/grid/grid_types.h"
#include "platform/ui/grids.h"

namespace quillbox {

// The events of the result grid. Columns are real ones; note which come row first.
// The grid fires each through its operation Do..., where there is one.
struct GridEvents {
  using RowCol = TEvent<int, int>;
  using ColRow = TEvent<int, int>;

  // ---- Looks ----
  TEvent<int, int, TGridDrawState, TBrush&, TFont&> OnGetCellColor;       // row, column
  TEvent<int, int, TGridDrawState, TBrush&, TFont&> OnGetCellPrintColor;  // row, column
  TEvent<int, int, TPen&, TCellBorders&> OnGetCellBorder;                 // row, column
  TEvent<int, int, TPen&, TCellBorders&> OnGetCellPrintBorder;            // row, column
  TEvent<int, int, TPen&, TPen&, TPen&, TPen&> OnGetCellBorderProp;       // row, column; left top right bottom
  TEvent<int, int, TAlignment&, TVAlignment&> OnGetAlignment;             // row, column
  // canvas, column, row, state, rectangle, printing
  TEvent<TCanvas&, int, int, TGridDrawState, const TRect&, bool> OnCustomCellDraw;
  TEvent<TCanvas&, int, int, TPoint&, bool> OnCustomCellSize;      // canvas, column, row, size, printing
  TEvent<int, int, std::string&> OnGetCheckTrue, OnGetCheckFalse;  // column, row, text
  TEvent<int, int, bool&> OnIsFixedCell, OnIsPasswordCell;         // row, column
  TEvent<int, int, std::string&> OnGridHint;                       // row, column
  TEvent<int, std::string&> OnScrollHint;                          // row or column

  // ---- The current cell, clicks ----
  TEvent<int, int, bool&> OnRowChanging, OnColChanging;  // old, new, allow
  TEvent<int, int, int, int, bool&> OnCellChanging;      // old row, old column, new row, new column, allow
  RowCol OnClickCell, OnRightClickCell, OnDblClickCell;
  TEvent<int, int, const std::string&, bool&> OnAnchorClick;  // row, column, anchor; false: don't follow it
  TEvent<int, int, const std::string&> OnAnchorEnter, OnAnchorExit;
  TEvent<int, int, std::string&> OnAnchorHint;  // row, column
  // row, column, name, type and value of the control in the text
  TEvent<int, int, const std::string&, const std::string&, const std::string&> OnControlClick, OnControlEditDone;
  TEvent<int, int, const std::string&, const std::string&, const std::string&, TStringList&, bool&, int&>
      OnControlComboList;  // ... items, can be typed in, items shown
  ColRow OnButtonClick;
  TEvent<int, int, bool> OnCheckBoxClick, OnCheckBoxMouseUp;  // column, row, state
  TEvent<int, int, int> OnRadioClick, OnRadioMouseUp;         // column, row, option

  // ---- Rows and columns ----
  TEvent<bool&> OnCanAddRow;
  TEvent<int> OnAutoAddRow, OnAutoInsertRow, OnAutoInsertCol, OnAutoDeleteRow;
  TEvent<int, bool&> OnCanInsertRow, OnCanDeleteRow;
  TEvent<int, int> OnExpandNode, OnContractNode;  // shown row, real row
  TEvent<int> OnEndColumnSize, OnEndRowSize;
  TEvent<int, int&> OnUpdateColumnSize;  // column, width
  TEvent<int> OnFilterProgress;          // per cent
  TEvent<const TGridRect&> OnCellsChanged;

  // ---- Sorting ----
  TEvent<int, bool&> OnCanSort;
  TEvent<int> OnClickSort;
  TEvent<int, TSortStyle&, std::string&, std::string&> OnGetFormat;  // column, style, prefix, suffix
  TEvent<const std::string&, const std::string&, int&> OnCustomCompare;
  TEvent<int, int, int, int&> OnRawCompare;  // column, two rows, result

  // ---- Output ----
  TEvent<int> OnFileProgress;  // per cent
  TEvent<bool&> OnClipboardCopy, OnClipboardCut, OnClipboardPaste;
  TEvent<int, int, std::string&, bool&> OnClipboardBeforePasteCell;  // column, row, text, allow
  TEvent<int, int&, int&> OnPrintStart;                              // pages, from, to
  TEvent<TCanvas&, int, int, int> OnPrintPage;                       // canvas, page, width, height
  TEvent<TCanvas&, int, int, int, int, int> OnPrintPageDone;  // canvas, next row, its place, page, width, height
  TEvent<int, bool&> OnPrintNewPage;                          // row, force a new page before it
  TEvent<int, int&, int&> OnPrintHeadings;  // row that begins a page, first and last row to repeat above it
  TEvent<double&, bool&> OnFitToPage;       // scale, allow
  TEvent<int, int&> OnPrintSetColumnWidth, OnPrintSetRowHeight;

  // ---- Editing ----
  TEvent<int, int, bool&> OnCanEditCell;                 // row, column
  TEvent<int, int, TWinControl&> OnGetEditorProp;        // column, row; the editor before it gets the text
  TEvent<int, int, std::string&> OnGetEditMask;          // column, row; see entry/edit_mask.h
  TEvent<int, int, TEditorType&> OnGetEditorType;        // column, row
  TEvent<int, int, std::string&, bool&> OnCellValidate;  // column, row, text, valid
  TNotifyEvent OnEditingDone, OnRichEditSelectionChange;
  TEvent<int, int, std::string&> OnEllipsClick;             // column, row
  TEvent<int, int, int, const std::string&> OnComboChange;  // column, row, item, text
  TEvent<int, int, int, const std::string&, TObject*> OnComboObjectChange;
  TEvent<int, int, int, bool> OnSpinClick;  // column, row, value, up
  TEvent<int, int, double, bool> OnFloatSpinClick, OnDateSpinClick, OnTimeSpinClick;
};

}  // namespace quillbox
