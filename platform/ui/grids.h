#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/lists.h"
#include "platform/ui/controls.h"
#include "platform/ui/gap_list.h"
#include "platform/ui/std_controls.h"

// The grid of the platform, written down in GRIDS.md and fixed by its tests.
// Result tables, outline trees and the chart's data grid stand on it. Painting and
// hit tests cost the same with 20 rows and with 200,000.

namespace quillbox {

enum TGridOption : unsigned {
  goFixedVertLine = 1,
  goFixedHorzLine = 2,
  goVertLine = 4,
  goHorzLine = 8,
  goRangeSelect = 0x10,
  goDrawFocusSelected = 0x20,
  goRowSizing = 0x40,
  goColSizing = 0x80,
  goRowMoving = 0x100,
  goColMoving = 0x200,
  goEditing = 0x400,
  goTabs = 0x800,
  goRowSelect = 0x1000,
  goAlwaysShowEditor = 0x2000,
  goThumbTracking = 0x4000,
};
using TGridOptions = unsigned;
enum TGridDrawStateBit : unsigned { gdSelected = 1, gdFocused = 2, gdFixed = 4 };
using TGridDrawState = unsigned;
enum class TGridState { Normal, Selecting, RowSizing, ColSizing, RowMoving, ColMoving };
enum TScrollStyle { ssNone, ssHorizontal, ssVertical, ssBoth };

struct TGridCoord {
  int x = -1;  // column
  int y = -1;  // row
  friend bool operator==(const TGridCoord&, const TGridCoord&) = default;
};
// Both corners belong to it. An empty one (right < left) is allowed.
struct TGridRect {
  int left = 0, top = 0, right = 0, bottom = 0;
  bool Contains(int col, int row) const { return col >= left && col <= right && row >= top && row <= bottom; }
  friend bool operator==(const TGridRect&, const TGridRect&) = default;
};

// Sizes of columns or rows: a default and the exceptions, with sums in O(log n). The
// exceptions reach as far as the last one, so a tall heading costs nothing. A gap (the
// grid line) follows every item and counts in the sums, not in the sizes.
class AxisSizes {
 public:
  int Count() const { return count_; }
  void SetCount(int count);
  int GetDefault() const { return default_; }
  void SetDefault(int size);  // forgets the exceptions
  int GetGap() const { return gap_; }
  void SetGap(int gap) { gap_ = gap; }
  int Size(int index) const;
  void SetSize(int index, int size);
  void ChangeAll(int step);             // what would vanish keeps its size
  std::int64_t Start(int index) const;  // where `index` begins
  std::int64_t Total() const { return Start(count_); }
  int IndexAt(std::int64_t position) const;  // count_ behind the last; never an item without extent
  void Move(int from, int to);
  void Insert(int index, int count);
  void Remove(int index, int count);
  void Swap(int a, int b);

 private:
  void Refresh() const;
  std::int64_t Differences(int count) const;  // sum over the first `count` items
  int count_ = 0;
  int default_ = 24;
  int gap_ = 0;
  std::vector<int> own_;                    // difference to the default
  mutable std::vector<std::int64_t> tree_;  // binary indexed sums over own_
  mutable bool fresh_ = true;
};

struct TScrollBarLook {
  enum class Style { Usual, Flat, Outlined };
  Style style = Style::Usual;
  TColor color = clNone;     // behind the thumb
  int size = 0;              // across the bar; 0: the usual one
  bool proportional = true;  // the thumb is as long as the part in view
};

class TCustomGrid;

// The text editor that opens in a cell.
class TInplaceEdit : public TEdit {
 public:
  explicit TInplaceEdit(TCustomGrid* grid);
  unsigned WantedKeys() const override { return kWantArrows | kWantTab | kWantAllKeys | kWantChars; }
  virtual void UpdateContents();  // takes text, mask and length limit from the cell
  virtual void BoundsChanged() {}
  void Place(const TRect& rect);  // shows it there
  virtual void Deselect();
  void KeyDownToGrid(int key, TShiftState shift);

 protected:
  void KeyDown(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;
  void Change() override;  // -> SetEditText at once
  void DoExit() override;

 private:
  TCustomGrid* grid_;
  bool filling_ = false;
  std::string old_text_;  // for Escape
};

class TCustomGrid : public TCustomControl {
 public:
  explicit TCustomGrid(TComponent* owner);
  ~TCustomGrid() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  virtual int GetColCount() const { return cols_.Count(); }
  virtual void SetColCount(int count);  // at least one; fixed counts shrink with it
  virtual int GetRowCount() const { return rows_.Count(); }
  virtual void SetRowCount(int count);
  virtual int GetFixedCols() const { return fixed_cols_; }
  virtual void SetFixedCols(int count);  // raises "Fixed column count must be less than column count"
  virtual int GetFixedRows() const { return fixed_rows_; }
  virtual void SetFixedRows(int count);
  int GetCol() const { return current_.x; }
  void SetCol(int col) { MoveColRow(col, current_.y, true, true); }
  int GetRow() const { return current_.y; }
  void SetRow(int row) { MoveColRow(current_.x, row, true, true); }
  int GetLeftCol() const { return left_col_; }
  void SetLeftCol(int col);
  int GetTopRow() const { return top_row_; }
  void SetTopRow(int row);
  int VisibleColCount() const;  // scrollable ones that are shown whole
  int VisibleRowCount() const;
  int GetColWidth(int col) const { return cols_.Size(col); }
  void SetColWidth(int col, int width);
  int GetRowHeight(int row) const { return rows_.Size(row); }
  void SetRowHeight(int row, int height);
  int GetDefaultColWidth() const { return cols_.GetDefault(); }
  void SetDefaultColWidth(int width);
  int GetDefaultRowHeight() const { return rows_.GetDefault(); }
  virtual void SetDefaultRowHeight(int height);
  int GetGridLineWidth() const { return line_width_; }
  void SetGridLineWidth(int width);
  bool DefaultDrawing = true;
  TColor GetFixedColor() const { return fixed_color_; }
  void SetFixedColor(TColor color);
  TScrollStyle GetScrollBars() const { return scroll_bars_; }
  void SetScrollBars(TScrollStyle style);
  TGridOptions GetOptions() const { return options_; }
  virtual void SetOptions(TGridOptions options);
  bool HasOption(TGridOption option) const { return (options_ & option) != 0; }
  TGridRect GetSelection() const;
  void SetSelection(const TGridRect& selection);
  bool GetEditorMode() const { return editor_mode_; }
  void SetEditorMode(bool on);

  TRect CellRect(int col, int row) const;      // empty when out of view
  TGridCoord MouseToCell(int x, int y) const;  // -1 outside
  void InvalidateCell(int col, int row);
  void InvalidateRow(int row);
  // Nothing is painted or measured in between; counts may change freely.
  void LockPainting();
  void UnlockPainting();
  bool PaintingLocked() const { return locked_ > 0; }
  TSize PreferredSize() override { return {320, 200}; }
  TRect ClientRect() const override;

 protected:
  // ---- For descendants to replace ----
  virtual void DrawCell(int col, int row, const TRect& rect, TGridDrawState state) = 0;
  virtual bool SelectCell(int col, int row) { return true; }  // every change of the current cell asks it
  // The cells that act as one with this one; the top left of them becomes current.
  virtual TGridRect CellSpan(int col, int row) const { return {col, row, col, row}; }
  virtual bool CanEditShow() const;
  virtual std::string GetEditText(int col, int row) { return {}; }
  virtual void SetEditText(int col, int row, const std::string& text) {}
  virtual std::string GetEditMask(int col, int row) { return {}; }
  virtual int GetEditLimit() const { return 0; }
  virtual TInplaceEdit* CreateEditor();
  virtual void SizeChanged(int old_cols, int old_rows) {}
  virtual void ClientWidthChanged() {}  // the vertical scroll bar came or went
  virtual void ColWidthsChanged() {}
  virtual void RowHeightsChanged() {}
  virtual void TopLeftChanged() {}
  virtual void ColumnMoved(int from, int to) {}
  virtual void RowMoved(int from, int to) {}
  // Where a border can be grabbed: state, index and the distance to the border.
  virtual void CalcSizingState(int x, int y, TGridState& state, int& index, int& sizing_pos, int& sizing_offset);

  // ---- Operations ----
  void MoveColRow(int col, int row, bool move_anchor, bool show);
  void FocusCell(int col, int row, bool move_anchor);
  void ClampInView(TGridCoord cell);
  void ShowEditor();
  // A descendant with editors of its own replaces these four and keeps editor_mode_.
  virtual void ShowEditorChar(char c);
  virtual void HideEditor();
  virtual void UpdateEditor(bool take_focus);
  virtual void PlaceEditor();
  void SetBottomRoom(int height);  // for a bar that lies over the rows: the current cell stays above it
  void SetScrollBarLook(const TScrollBarLook& look);
  void UpdateEditText();
  void EndDrag();              // of a border, a heading or a selection
  int ColLeft(int col) const;  // in the client area, also of what has scrolled out of it
  int RowTop(int row) const;
  void ScrollView(int left_col, int top_row);  // clamped to the last full page
  int LastLeftCol() const;                     // the view's end: the last page is full
  int LastTopRow() const;
  virtual void DeleteRow(int row);
  virtual void DeleteColumn(int col);
  // Sizes only; descendants move their data.
  void InsertColSizes(int col, int count);
  void InsertRowSizes(int row, int count);
  void RemoveColSizes(int col, int count);  // one always stays
  void RemoveRowSizes(int row, int count);
  void MoveColumn(int from, int to);
  void MoveRow(int from, int to);
  AxisSizes& ColSizes() { return cols_; }
  AxisSizes& RowSizes() { return rows_; }

  void Paint() override;
  void PaintOverlay(TCanvas& canvas) override;  // sizing and moving lines
  void KeyDown(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
  void DblClick() override;
  void DoEnter() override;
  void DoExit() override;
  void Resize() override;
  void CMFontChanged() override;
  void CreateWnd() override;
  void GetChildren(const std::function<void(TComponent*)>& visit) override;

 public:
  void WMChar(TKeyMessage& m) override;  // a typed character opens the editor
  unsigned WantedKeys() const override;
  TCursor CursorAt(TPoint p) override;
  void WMHScroll(TScrollMessage& m) override;
  void WMVScroll(TScrollMessage& m) override;
  void WMMouseWheel(TWheelMessage& m) override;
  void WMTimer(int id) override;  // 1: scrolling while the pointer is dragged outside

 protected:
  // Read and written by descendants that handle the mouse themselves.
  TGridState grid_state_ = TGridState::Normal;
  TGridCoord current_{1, 1};
  TGridCoord anchor_{1, 1};
  int move_from_ = -1, move_to_ = -1;
  int sizing_index_ = -1, sizing_pos_ = 0, sizing_offset_ = 0;
  bool editor_mode_ = false;
  bool own_horizontal_bar_ = false;  // the descendant scrolls sideways by itself, by pixels

 private:
  friend class TInplaceEdit;
  void CountsChanged(int old_cols, int old_rows);
  void SetFixed(bool columns, int count);
  void SizesChanged(bool columns);
  void UpdateGaps();
  void UpdateScrollBars();
  void DressScrollBars();
  int BarSize() const;
  int RowsHeight() const { return ClientHeight() - bottom_room_; }
  bool HasFocusLook() const;
  TGridRect WholeRows(TGridRect rect) const;
  void SelectionMoved(const TGridRect& old);
  int ColAt(int x) const;  // GetColCount() behind the last
  int RowAt(int y) const;
  void PaintCells(const TRect& area, const TRect& clip);
  void PaintCell(int col, int row);
  void PaintLines(int col, int row, const TRect& rect, bool fixed);
  void PaintFocus();
  void DragSelection(TPoint p);
  void DragMove(TPoint p);
  void StepOutside();
  void MoveByKey(int key, TShiftState shift);
  void MoveByTab(bool back);

  AxisSizes cols_, rows_;
  int fixed_cols_ = 1, fixed_rows_ = 1;
  int left_col_ = 1, top_row_ = 1;
  int line_width_ = 1;
  TColor fixed_color_ = clBtnFace;
  TScrollStyle scroll_bars_ = ssBoth;
  TGridOptions options_ =
      goFixedVertLine | goFixedHorzLine | goVertLine | goHorzLine | goRangeSelect | goThumbTracking;
  TScrollBarLook bar_look_;
  int bottom_room_ = 0;
  TInplaceEdit* editor_ = nullptr;
  bool moving_focus_ = false;  // between the grid and its own editor
  int locked_ = 0;
  bool bar_shown_[2] = {false, false};  // horizontal, vertical
  bool updating_bars_ = false;
  int wheel_rest_ = 0;
  TPoint drag_point_;
  TGridCoord dragged_to_;                       // the cell up to which the pointer has selected, or tried to
  std::optional<TGridRect> outside_selection_;  // selects nothing, or cells beyond the grid
};

class TDrawGrid : public TCustomGrid {
 public:
  using TCustomGrid::TCustomGrid;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  TEvent<int, int, const TRect&, TGridDrawState> OnDrawCell;
  TEvent<int, int, bool&> OnSelectCell;
  TEvent<int, int, std::string&> OnGetEditText;
  TEvent<int, int, const std::string&> OnSetEditText;
  TEvent<int, int> OnColumnMoved, OnRowMoved;
  TNotifyEvent OnTopLeftChanged;

 protected:
  void DrawCell(int col, int row, const TRect& rect, TGridDrawState state) override;
  bool SelectCell(int col, int row) override;
  std::string GetEditText(int col, int row) override;
  void SetEditText(int col, int row, const std::string& text) override;
  void ColumnMoved(int from, int to) override;
  void RowMoved(int from, int to) override;
  void TopLeftChanged() override;
};

// A text and an object for each cell. A row is one record behind a pointer, made
// when something is written to it: swapping, inserting and hiding rows move
// pointers. Cells outside the counts keep their content, as after a shrink.
class TStringGrid : public TDrawGrid {
 public:
  struct Cell {
    std::string text;
    TObject* object = nullptr;
  };
  struct RowData {
    std::vector<Cell> cells;
    bool owns_objects = false;
    bool stands_in = false;  // an empty row that the grid added, for want of others
    ~RowData() {
      if (!owns_objects) return;
      for (const Cell& cell : cells) delete cell.object;
    }
  };

  explicit TStringGrid(TComponent* owner);
  ~TStringGrid() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  const std::string& GetCells(int col, int row) const;  // empty for what was never written
  void SetCells(int col, int row, const std::string& text);
  TObject* GetObjects(int col, int row) const;
  void SetObjects(int col, int row, TObject* object);
  void SetRows(int row, const TStrings& texts);  // text and object
  void GetRows(int row, TStrings& texts) const;

 protected:
  void DrawCell(int col, int row, const TRect& rect, TGridDrawState state) override;
  std::string GetEditText(int col, int row) override;
  void SetEditText(int col, int row, const std::string& text) override;
  void ColumnMoved(int from, int to) override;
  void RowMoved(int from, int to) override;
  void DeleteRow(int row) override;
  void DeleteColumn(int col) override;

  virtual void CellWritten(int col, int row) { InvalidateCell(col, row); }

  // Whole rows, for those who sort, hide and insert. Each is O(1) but for insert
  // and take, which move the pointers behind.
  void SwapRowData(int a, int b);
  void InsertRowData(int row, std::vector<std::unique_ptr<RowData>> rows);
  std::vector<std::unique_ptr<RowData>> TakeRowData(int row, int count);
  void PermuteRowData(int first, const std::vector<int>& order);  // row first+i becomes old row first+order[i]
  RowData* FindRowData(int row) const;                            // null when nothing was written
  int RowDataCount() const { return data_.Count(); }              // also rows beyond RowCount
  // Whether the rows free the objects in them. Set it before anything is written.
  bool owns_objects_ = false;

 private:
  Cell& MakeCell(int col, int row);
  const Cell* FindCell(int col, int row) const;
  GapList<RowData> data_;
};

}  // namespace quillbox
