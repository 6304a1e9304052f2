#pragma once

#include <string>

#include "controls/grid/cells/cell_properties.h"
#include "controls/grid/grid_types.h"
#include "platform/ui/grids.h"

namespace quillbox {

// A string grid whose cells can have properties of their own and be merged. It draws
// its lines inside the cells. All columns here are real ones, hidden ones included;
// ShownColumn and RealColumn translate for the screen.
class TBaseGrid : public TStringGrid {
 public:
  explicit TBaseGrid(TComponent* owner);
  ~TBaseGrid() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  // ---- Texts: those of the base cell for every cell of a merged range ----
  std::string GetCellText(int col, int row) const;  // through OnGetDisplText
  virtual void SetCellText(int col, int row, const std::string& text);
  const std::string& StoredText(int col, int row) const;  // without the event
  TEvent<int, int, std::string&> OnGetDisplText;

  // ---- Properties ----
  TCellProperties& GetCellProperties(int col, int row);  // makes them
  TCellProperties* FindCellProperties(int col, int row) const;
  bool HasCellProperties(int col, int row) const { return FindCellProperties(col, row) != nullptr; }
  void ReplaceCellObject(int col, int row, std::unique_ptr<TCellProperties> properties);  // null clears
  void FreeCellProperties(int col1, int row1, int col2, int row2);
  void FreeAllCellProperties();
  TCellGraphic* GetCellGraphic(int col, int row) const;  // null when it has none
  void SetCellGraphic(int col, int row, std::unique_ptr<TCellGraphic> graphic);

  // ---- Merged ranges ----
  virtual void MergeCells(int col, int row, int ncols, int nrows);
  virtual void SplitCells(int col, int row);
  TGridCoord GetBaseCell(int col, int row) const;
  TGridRect CellSpan(int col, int row) const override;  // in shown columns
  bool TestBaseCell(int col, int row, int& base_col, int& base_row) const;
  bool CellIsBase(int col, int row) const;
  TPoint GetMergeExtent(int col, int row) const;  // (0, 0) for a single cell
  bool IsMergedCell(int col, int row) const;
  bool IsMergedAcross(int col, int row) const;
  bool IsMergedDown(int col, int row) const;
  bool RowsMergedAlike(int row_a, int row_b) const;
  bool ColsMergedAlike(int col_a, int col_b) const;

  // Cells may be moved, added and removed while one of these lives. At its end those of a range
  // that still lie together form ranges again, each with the text of the old one.
  class LooseRanges {
   public:
    explicit LooseRanges(TBaseGrid& grid, bool needed = true);
    ~LooseRanges();
    LooseRanges(const LooseRanges&) = delete;
    LooseRanges& operator=(const LooseRanges&) = delete;

   private:
    TBaseGrid* grid_;  // null when there is nothing to do
  };
  std::shared_ptr<MergedRange> NewMergedRange(const std::string& text) const;
  bool CutsMergedRange(const TGridRect& cells) const;  // holds a part of one only

  // ---- Places, exact also for cells out of view; a hidden column has no width ----
  TRect CalcCellRect(int col, int row) const;
  TRect GetMergedCellRect(int col, int row) const;
  TPoint GetMergedCellSize(int col, int row) const;
  void RepaintCell(int col, int row);
  int FixedColsWidth() const;
  int FixedRowsHeight() const;

  int GetGridLineWidth() const { return line_width_; }
  void SetGridLineWidth(int width);
  TColor GetGridLineColor() const { return line_color_; }
  void SetGridLineColor(TColor color);

  // ---- Columns ----
  virtual int RealColumn(int shown) const { return shown; }
  virtual int ShownColumn(int real) const { return real; }  // of a hidden one: where it would stand
  virtual int RealColCount() const { return GetColCount(); }

  // ---- For descendants. IsFixedCell and the drawing take shown columns. ----
  virtual bool IsFixedCell(int col, int row) { return false; }  // drawn as a heading, never current
  virtual int GetRowIndent(int row) { return 0; }
  virtual bool HasNodeRows() { return false; }
  virtual void DrawCellContent(TCanvas& canvas, int col, int row, const TRect& rect, TGridDrawState state);
  virtual void LastRowChanged() {}
  // Colours, font and alignment of a cell before it is drawn or measured. `remap`: the
  // column is a shown one.
  virtual void GetCellColors(int col, int row, TGridDrawState& state, bool print, bool select, bool remap,
                             TBrush& brush, TFont& font, TAlignment& halign, TVAlignment& valign, bool& word_wrap) {
  }
  virtual void GetDisplText(int col, int row, std::string& text) const;

  void Paint() override;
  bool DefaultDrawing = false;  // kept for the owner: this grid always draws its cells itself

 protected:
  void DrawCell(int col, int row, const TRect& rect, TGridDrawState state) override;
  virtual void BeforeCellsMove() {}
  void CellWritten(int col, int row) override { RepaintCell(col, row); }

  bool last_row_is_footer_ = false;

 private:
  void DrawLines(TCanvas& canvas, int col, const TRect& rect, bool fixed);
  template <class Visit>
  void ForEachCellOfARange(Visit visit);
  void LoosenRanges();
  void JoinRanges();
  TGridRect LooseRectFrom(int col, int row) const;
  void FormRange(const TGridRect& cells, const std::shared_ptr<MergedRange>& range);
  std::shared_ptr<const void> ranges_alive_ = std::make_shared<char>();
  bool ranges_loose_ = false;
  int paint_pass_ = 1;
  int line_width_ = 1;
  TColor line_color_ = clSilver;
};

}  // namespace quillbox
