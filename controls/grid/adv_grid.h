#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>

#include "controls/grid/base_grid.h"
#include "controls/grid/editing/cell_checker.h"
#include "controls/grid/filter.h"
#include "controls/grid/grid_events.h"
#include "controls/grid/int_lists.h"
#include "controls/grid/settings.h"

namespace quillbox {

class CellEditors;
class TAdvInplaceEdit;
class TFooterPanel;
class TPictureContainer;
struct GridParts;

// Assigned as a whole, they empty the row of headings first.
class TColumnHeaders : public TStringList {
 public:
  explicit TColumnHeaders(TAdvStringGrid& grid) : grid_(grid) {}
  void Assign(const TPersistent& source) override;

 private:
  TAdvStringGrid& grid_;
};

struct CellAlignment {
  TAlignment horizontal = taLeftJustify;
  TVAlignment vertical = vtaTop;
};

// The table in which every result is shown. Fill it between BeginUpdate and EndUpdate.
// Texts, objects and events go by real columns, ColCount and what the user points at by
// shown ones. What it does lives in its parts (parts.h).
class TAdvStringGrid : public TBaseGrid, public GridEvents {
 public:
  explicit TAdvStringGrid(TComponent* owner);
  ~TAdvStringGrid() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  // ---- Counts and fixed cells ----
  void SetColCount(int count) override;
  void SetRowCount(int count) override;
  int GetFixedCols() const override;
  int GetFixedRows() const override;
  bool FixedRowAlways = false, FixedColAlways = false;
  Watched<int> FixedFooters{this, 0}, FixedRightCols{this, 0};
  int GetFixedColWidth() const { return GetColWidth(0); }
  void SetFixedColWidth(int width);  // of all fixed columns
  int GetFixedRowHeight() const { return GetRowHeight(0); }
  void SetFixedRowHeight(int height);
  bool FixedAsButtons = false;
  TColumnHeaders ColumnHeaders{*this};  // a change writes them into row 0; "\n" breaks
  TStringList RowHeaders;               // into column 0

  // Nothing is painted in between; calls may be nested.
  void BeginUpdate() { LockPainting(); }
  void EndUpdate() { UnlockPainting(); }
  void ResetUpdate() {  // ends them all
    while (PaintingLocked()) EndUpdate();
  }

  // ---- Options, by the object that holds them ----
  TSortSettings SortSettings{this};
  TPrintSettings PrintSettings;
  THTMLSettings HTMLSettings;
  TNavigation Navigation;
  TMouseActions MouseActions;
  TColumnSize ColumnSize{this};
  TSizeWhileTyping SizeWhileTyping;
  TControlLook ControlLook{this};
  TCellNode CellNode{this};
  TBands Bands{this};
  TBackGround BackGround{this};
  TFloatingFooter FloatingFooter{this};
  TFilter Filter{this};

  // ---- Looks ----
  Watched<TGridLook> Look{this, glSoft};
  Watched<bool> Flat{this, false};
  TFont FixedFont, ActiveCellFont;  // as large as the cells' font until they get a size of their own
  Watched<TColor> SelectionColor{this, clHighlight}, SelectionTextColor{this, clHighlightText};
  Watched<bool> SelectionRectangle{this, false}, SelectionResizer{this, false};
  Watched<bool> ShowSelection{this, true};
  bool SelectionRTFKeep = false;
  bool HideFocusRect = false;
  Watched<bool> ActiveCellShow{this, false};
  Watched<TColor> ActiveCellColor{this, clGray};
  Watched<TVAlignment> VAlignment{this, vtaTop};
  Watched<bool> WordWrap{this, false};
  Watched<bool> URLShow{this, false}, URLFull{this, false};
  Watched<TColor> URLColor{this, clBlue};
  bool URLEdit = false;
  bool EnableHTML = true;  // off for grids that show texts of documents
  bool EnableBlink = false;
  bool Hovering = false;
  bool AutoNumAlign = false;
  bool EnhTextSize = false;  // texts that are too long end in "..."
  bool Multilinecells = false;
  TBitmap RowIndicator;
  TRef<TImageList> GridImages;
  TRef<TPictureContainer> PictureContainer;
  std::string FloatFormat = "%.2f";
  TPoint TextOffset{2, 2};  // between the border of a cell and its text
  char PasswordChar = '*';

  // ---- Behaviour ----
  // The wheel moves the current row. Without this it scrolls the view, and so it does with
  // MouseActions.DisjunctRowSelect, where the current row cannot be seen.
  bool EnableWheel = true;
  bool IntelliZoom = true;
  TIntelliPan IntelliPan = ipVertical;
  bool EnhRowColMove = false;
  bool SizeWithForm = false;
  bool GetIntegralHeight() const { return integral_height_; }
  void SetIntegralHeight(bool on);
  TColor HintColor = clInfoBk;
  bool HintShowCells = false, HintShowLargeText = false, HintShowSizing = false, HTMLHint = false,
       AnchorHint = false;
  TScrollType GetScrollType() const { return scroll_.type; }
  void SetScrollType(TScrollType type);
  TColor GetScrollColor() const { return scroll_.color; }
  void SetScrollColor(TColor color);
  int GetScrollWidth() const;
  void SetScrollWidth(int width);
  bool GetScrollProportional() const { return scroll_.proportional; }
  void SetScrollProportional(bool on);  // of flat bars; the thumbs of the usual ones always are
  bool ScrollSynch = false;
  TScrollHintType ScrollHints = shNone;
  bool ExcelStyleDecimalSeparator = false;

  // ---- Editing (editing/README.md) ----
  int GetMaxEditLength() const { return max_edit_length_; }
  void SetMaxEditLength(int length);  // 0: any; an editor that is open takes it at once
  bool EditWithTags = false;
  bool Lookup = false, LookupCaseSensitive = false, LookupHistory = false;
  TStringList LookupItems;
  TRef<TAdvStringGridCheck> CellChecker;
  CellEditors& Editors();                  // editing/editors.h
  TAdvInplaceEdit* InplaceEditor() const;  // null until a text has been edited
  void ShowCellEditor(int shown_col, int row);
  // To the next cell that can be edited; only with Navigation.AdvanceOnEnter, or by force.
  void AdvanceCell(int shown_col, int row, bool forward, bool open_control = true, bool force = false);
  void ControlEditDone();  // of an EDIT or COMBO inside markup
  // Told of CellsChanged for as long as the listener lives.
  void AddChangeListener(TComponent* listener, std::function<void(const TGridRect&)> changed);

  // ---- Files and clipboard ----
  std::string SaveTitle;      // above a saved table; delimited text has none, its first line names the columns
  std::set<int> TextColumns;  // in a workbook their cells stay texts, also where they look like numbers
  char Delimiter = '\0';      // '\0' is a comma
  bool SaveFixedCells = true;
  bool SaveHiddenCells = false;
  bool QuoteEmptyCells = true;
  bool AlwaysQuotes = false;
  bool TildeBreaks = false;
  bool OemConvert = false;
  bool ClipboardQuotesMultiline = false;

  // ---- Numbers and dates in cells ----
  void SetCellInteger(int col, int row, int value);
  int GetCellInteger(int col, int row) const;  // "Cell does not contain integer value"
  void SetCellFloat(int col, int row, double value);
  double GetCellFloat(int col, int row) const;  // "Cell does not contain a float value"
  void SetCellDate(int col, int row, TDateTime value);
  double ColumnSum(int col, int from_row, int to_row) const;
  double ColumnAvg(int col, int from_row, int to_row) const;
  double ColumnMin(int col, int from_row, int to_row) const;
  double ColumnMax(int col, int from_row, int to_row) const;
  virtual void UpdateFooter(int col);  // -1: all columns

  // ---- Kinds of cells ----
  virtual TCellGraphic* GetCellGraphicObject(int col, int row) const { return GetCellGraphic(col, row); }
  virtual TCellType GetCellType(int col, int row) const;
  TCellGraphic& CreateCellGraphic(int col, int row);  // in place of the one it had
  bool RemoveCellGraphic(int col, int row);
  void SetRotatedCell(int col, int row, int angle, const std::string& text);
  bool GetRotatedAngle(int col, int row, int& angle) const;
  bool IsCheckBoxCell(int col, int row) const;
  bool IsTextStateCell(int col, int row) const;  // its state is its text
  bool IsControlCell(int col, int row) const;    // check box or radio group
  bool IsButtonCell(int col, int row) const;
  bool IsRadioCell(int col, int row) const;
  TStringList* GetRadioOptions(int col, int row) const;
  bool GetRadioIndex(int col, int row, int& index) const;  // -1: the group goes by its cell's text
  int ChosenRadioOption(int col, int row) const;           // -1: none
  bool GetCheckBoxState(int col, int row, bool& state);
  void SetCheckBoxState(int shown_col, int row, bool state);
  bool GetCommentText(int col, int row, std::string& text) const;
  void GetErrorRange(int col, int row, int& from, int& length) const;  // the part of the text marked as wrong
  TIntList* GetImagesList(int col, int row) const;
  int GetCellImage(int col, int row) const;
  TRect GetButtonRect(int shown_col, int row) const;
  virtual bool ToggleCheckBox(int col, int row, bool from_user);
  void NextRadioOption(int col, int row, bool from_user);
  virtual TPoint GetCellGraphicSize(int col, int row);
  virtual TPoint GetPrintGraphicSize(int col, int row, int cell_width, int cell_height, double scale);

  // ---- Hidden columns and rows, filter. Real numbers unless named otherwise. ----
  int RealColIndex(int shown_col) const;
  int DisplayColIndex(int real_col) const;
  int RealCurrentCol() const { return RealColIndex(GetCol()); }
  int RealColumn(int shown) const override { return RealColIndex(shown); }
  int ShownColumn(int real) const override { return DisplayColIndex(real); }
  int RealColCount() const override { return GetColCount() + HiddenColCount(); }
  bool IsColumnVisible(int real_col) const;
  void SetColumnVisibleFlag(int real_col, bool visible);
  int HiddenColCount() const;
  void HideColumn(int col) { HideColumns(col, col); }
  void HideColumns(int from, int to);
  void ShowColumns(int from, int to);
  void ShowAllColumns() { ShowColumns(0, RealColCount()); }
  int RealRowIndex(int shown_row) const;
  int DisplayRowIndex(int real_row) const;
  bool IsRowHidden(int real_row) const;
  void HideRow(int row) { HideRows(row, row); }
  void HideRows(int from, int to);
  void ShowRows(int from, int to);
  void ShowAllRows();
  virtual bool MatchesFilter(int shown_row);
  void ApplyFilter();
  bool GetFilterActive() const;
  void SetFilterActive(bool on);

  // ---- Selected rows: flags with MouseActions.DisjunctRowSelect ----
  bool IsRowSelected(int row) const;  // "Invalid Row accessed"
  void SetRowSelected(int row, bool selected);
  void SelectRows(int row, int count);
  void ClearRowSelection();
  int GetSelectedRowCount() const;
  void TakeOverRangeSelection(bool clear_others);
  void HideSelection();
  void RestoreSelection();
  bool IsCellSelected(int col, int row) const;  // shown column; never a fixed cell
  TGridRect DataCells() const;                  // shown columns; without headings, right fixed columns and footers

  // ---- Sizes ----
  void AutoSizeColumns(bool include_fixed, int extra = 0);
  void AutoSizeColumn(int shown_col);
  void AutoSizeRows(bool include_fixed, int extra = 0);
  void AutoSizeRow(int row);
  int ColumnTextWidth(int shown_col);  // the letters of its longest line
  bool GetAutoSize() const { return auto_size_; }
  void SetAutoSize(bool on);  // fits every column that is not fixed, with 10 pixels to spare
  int MinColWidth = 0, MaxColWidth = 0, MinRowHeight = 0, MaxRowHeight = 0;  // limits of fitting
  bool AutoSizeGrowOnly = false;
  void StretchColumn(int shown_col);  // "Stretch column index out of range"
  void StretchLastColumn() { StretchColumn(GetColCount() - 1); }
  void SaveColumnSizes();
  void LoadColumnSizes();
  void SetDefaultRowHeight(int height) override;
  void Zoom(int step);
  int ZoomLevel() const;

  // ---- Rows and columns ----
  virtual void RemoveRows(int row, int count);
  virtual void InsertRows(int row, int count);
  void AddRow();
  virtual void RemoveCols(int col, int count);
  virtual void InsertCols(int col, int count);
  virtual void ClearRect(int col1, int row1, int col2, int row2);
  void ClearRows(int row, int count);
  void ClearCols(int col, int count);
  void ClearAll();
  void MergeEqualCellsInColumn(int col, bool across_merges);
  void MergeEqualCellsInRow(int row, bool across_merges);
  void SplitColumnCells(int col);
  TIntList& MergedColumns();  // these stay merged by equal cells
  virtual void SwapRows(int row1, int row2);
  void SwapColumns(int col1, int col2);
  using TBaseGrid::MoveColumn;  // shown columns
  using TBaseGrid::MoveRow;
  virtual void AutoInsertRow(int row);
  virtual void AutoDeleteRow(int row);

  // ---- Outline rows ----
  bool IsNodeRow(int row) const { return GetCellType(0, row) == ctNode; }
  bool IsNodeCollapsed(int row) const;
  int GetNodeSpan(int row) const;
  void ExpandNode(int real_row);
  void CollapseNode(int real_row);
  int GetNodeLineKind(int row) const;
  bool HasNodeRows() override { return NodeRowCount > 0; }
  int GetRowIndent(int row) override;
  int NodeRowCount = 0;

  // ---- Sorting ----
  virtual void SortRows();
  virtual void SortRowsIndexed();  // "No indexes specified for indexed sort"
  virtual void SortRowsWithinNodes();
  int CompareCells(int col, int row1, int row2);
  TSortIndexList& SortIndexes();

  // ---- Output ----
  void SaveToFixedText(const std::string& file_name);
  void SaveToCSV(const std::string& file_name) { WriteCSVFile(file_name, false); }
  void WriteCSVFile(const std::string& file_name, bool append);
  void SaveToHTML(const std::string& file_name) { WriteHTMLFile(file_name, false); }
  void WriteHTMLFile(const std::string& file_name, bool append);
  void SaveToXLS(const std::string& file_name) { WriteXLSFile(file_name, ""); }
  void WriteXLSFile(const std::string& file_name, const std::string& sheet_name);
  void CopySelectionToClipboard();
  void CutSelectionToClipboard();
  void PasteSelectionFromClipboard();
  int PasteFromClipboardAt(int shown_col, int row);  // the texts read; 0 for whole cells and rich text
  int PasteText(int shown_col, int row, const std::string& text);
  void Print();
  void PrintRect(const TGridRect& rect);
  int PrintedPages();  // that Print would make

  // ---- The current cell ----
  void GotoCell(int shown_col, int row);
  virtual void GetCurrentCellText(std::string& text) const;
  virtual void SetCurrentCellText(const std::string& text);
  std::string PlainCellText(int col, int row) const;  // without markup or rich text's formatting
  std::string ShownText(int col, int row);            // with formulas replaced

  // ---- Texts and looks for painting, printing and files ----
  CellAlignment GetCellAlignment(int col, int row);
  virtual void CalcCellText(int col, int row, std::string& text) {}    // what a text that begins with "=" shows
  virtual void GetCheckCellText(int col, int row, std::string& text);  // for files: a check box has its words
  void GetCellTextExtent(int shown_col, int row, bool wrap_to_cell, TPoint& size);
  void GetCellColors(int col, int row, TGridDrawState& state, bool print, bool select, bool remap, TBrush& brush,
                     TFont& font, TAlignment& halign, TVAlignment& valign, bool& word_wrap) override;
  void DrawCellContent(TCanvas& canvas, int col, int row, const TRect& rect, TGridDrawState state) override;
  bool IsFixedCell(int col, int row) override;
  void RepaintRect(const TGridRect& rect);  // shown cells
  void UpdateFrame();                       // grey in the soft looks, else the platform's
  TFooterPanel& FooterPanel();
  void RepaintFooterPanel();
  void LastRowChanged() override { RepaintFooterPanel(); }
  virtual int GetVersionNr() const;
  virtual std::string GetVersionString() const;

  // ---- Hooks of editing ----
  bool CanEditCell(int col, int row);
  bool IsPasswordCellAt(int col, int row);
  virtual TAdvInplaceEdit* CreateTextEditor();  // the grid takes it over
  virtual void EditorTextChanged(const std::string& text, int caret) {}
  virtual void CloseCellEditor();
  virtual void StoreEditorValue(int col, int row, const std::string& text);
  virtual void RestoreEditText();
  virtual void EditingStarted(int col, int row);
  virtual bool ValidateCell(std::string& text);
  virtual void CellChanged(int col, int row);
  virtual void CellsChanged(const TGridRect& rect);  // real columns
  virtual void AllCellsChanged();
  virtual void CellsPasted(TGridCoord source, const TGridRect& pasted, bool was_copy) {}
  virtual void SetDisplayCellText(int col, int row, const std::string& text);

  // ---- One operation for each event that asks something; descendants may answer
  // without the event. ----
  virtual void DoGridHint(int col, int row, std::string& hint);
  virtual void DoGetCellColor(int col, int row, TGridDrawState state, TBrush& brush, TFont& font);
  virtual void DoGetCellPrintColor(int col, int row, TGridDrawState state, TBrush& brush, TFont& font);
  virtual void DoGetCellBorder(int col, int row, TPen& pen, TCellBorders& borders);
  virtual void DoGetCellPrintBorder(int col, int row, TPen& pen, TCellBorders& borders);
  virtual void DoGetAlignment(int col, int row, TAlignment& halign, TVAlignment& valign);
  virtual void DoGetFormat(int col, TSortStyle& style, std::string& prefix, std::string& suffix);
  virtual void DoGetEditorType(int col, int row, TEditorType& editor);
  virtual void DoIsFixedCell(int col, int row, bool& fixed);
  virtual void DoCanEditCell(int col, int row, bool& can_edit);
  virtual void DoIsPasswordCell(int col, int row, bool& password);
  virtual void DoGetCheckTrue(int col, int row, std::string& text);
  virtual void DoGetCheckFalse(int col, int row, std::string& text);
  virtual bool HasFilterButton(int col) { return false; }
  virtual void ColumnSized(int col, int& width);      // by the user
  virtual void ColumnAutoSized(int col, int& width);  // by fitting
  virtual void ColumnHeadersChanged() {}

  // ---- What happens to the control ----
  void PaintOverlay(TCanvas& canvas) override;
  void SetBounds(int left, int top, int width, int height) override;
  TSize MinimumSize() override;
  void Invalidate() override;
  void Loaded() override;
  TCursor CursorAt(TPoint p) override;
  void CMHintShow(THintInfo& info) override;
  void CMMouseLeave() override;
  void WMKeyDown(TKeyMessage& m) override;
  void WMChar(TKeyMessage& m) override;
  void WMLButtonDown(TMouseMessage& m) override;
  void WMLButtonUp(TMouseMessage& m) override;
  void WMLButtonDblClk(TMouseMessage& m) override;
  void WMRButtonDown(TMouseMessage& m) override;
  void WMMButtonDown(TMouseMessage& m) override;
  void WMMouseWheel(TWheelMessage& m) override;
  void WMVScroll(TScrollMessage& m) override;
  void WMHScroll(TScrollMessage& m) override;
  void WMTimer(int id) override;
  void WMSetFocus(TWinControl* previous) override;
  void WMKillFocus(TWinControl* next) override;
  void Click() override;

 protected:
  bool SelectCell(int col, int row) override;
  std::string GetEditText(int col, int row) override;
  void SetEditText(int col, int row, const std::string& text) override;
  int GetEditLimit() const override { return max_edit_length_; }
  std::string GetEditMask(int col, int row) override;
  bool CanEditShow() const override;
  void ShowEditorChar(char typed) override;
  void HideEditor() override;
  void UpdateEditor(bool take_focus) override;
  void PlaceEditor() override;
  void BeforeCellsMove() override;
  void CellWritten(int col, int row) override;
  void DoEnter() override;
  void DoExit() override;
  void SizeChanged(int old_cols, int old_rows) override;
  void ClientWidthChanged() override;
  void ColWidthsChanged() override;
  void RowHeightsChanged() override;
  void TopLeftChanged() override;
  void ColumnMoved(int from, int to) override;
  void RowMoved(int from, int to) override;
  void KeyUp(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
  void CreateWnd() override;
  void Resize() override;
  void CMFontChanged() override;
  void BeforeDestruction() override;

 private:
  void HideNodeRows(int row);
  friend class GridView;
  friend class GridSelection;
  friend class GridStructure;
  friend class GridSorter;
  friend class GridEditing;
  friend class TFloatingFooter;
  friend class GridKeys;
  friend class GridMouse;
  friend class GridWheel;
  friend class CellPainter;
  friend class GridMeasure;
  friend class GridClipboard;
  friend class GridPrinter;
  friend GridParts& PartsOf(TAdvStringGrid& grid);
  void ApplyColumnHeaders();
  void ApplyRowHeaders();
  void MergeListedColumns();
  void FormResized();
  void FooterChanged();
  void ApplyScrollLook();

  std::unique_ptr<GridParts> parts_;
  ScrollSettings scroll_;
  bool integral_height_ = false;
  int asked_height_ = 0, fitted_height_ = -1;  // before and after IntegralHeight
  bool auto_size_ = false;
  int max_edit_length_ = 0;
  int column_headers_written_ = 0;
  FontSpec last_font_ = TFont().Spec();
  TSize form_size_;
};

// For the free functions of the grid's own files.
inline GridParts& PartsOf(TAdvStringGrid& grid) { return *grid.parts_; }

}  // namespace quillbox
