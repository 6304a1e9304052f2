#pragma once

#include <memory>
#include <string>

#include "controls/grid/cells/cell_graphic.h"
#include "controls/grid/grid_types.h"

namespace quillbox {

class TBaseGrid;

// What the cells of one merged range share. They take it along wherever they are moved.
struct MergedRange {
  std::string text;                   // of its base cell, while the range is loose
  std::shared_ptr<const void> alive;  // tells the grid that it has ranges
};

// What one cell has of its own: made for cells that need it, and owned by their row.
class TCellProperties : public TPersistent {
 public:
  TCellProperties() = default;  // for streams
  TCellProperties(TBaseGrid* grid, int col, int row) : OwnerCol(col), OwnerRow(row), grid_(grid) {}
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;  // not CellObject, the graphic and the total

  int OwnerCol = 0, OwnerRow = 0;
  TObject* CellObject = nullptr;  // the user's own, never freed here
  TBrushStyle BrushStyle = bsSolid;
  int FontSize = 0;  // 0: not set
  TColor FontColor = clNone;
  TFontStyles FontStyle = 0;
  std::string FontName;
  int BorderWidth = 0;
  TColor BorderColor = clBlack;
  TAlignment Alignment = taLeftJustify;
  int NodeLevel = 0;  // outline depth of the row, in column 0
  TEditorType Editor = edNormal;
  bool ReadOnly = false;

  // A merged range: its top left cell is the base and holds the extents (columns and
  // rows less one), the covered cells their distance to it. -1: not merged.
  bool IsBaseCell = true;
  int CellSpanX = -1, CellSpanY = -1;
  bool Merged() const { return CellSpanX != -1 && CellSpanY != -1; }
  void Unmerge() {
    IsBaseCell = true;
    CellSpanX = CellSpanY = -1;
  }
  std::shared_ptr<MergedRange> Range;

  // These draw the cell again.
  TColor GetBrushColor() const { return brush_color_; }
  void SetBrushColor(TColor color);
  TVAlignment GetVAlignment() const { return valignment_; }
  void SetVAlignment(TVAlignment alignment);
  bool GetWordWrap() const { return word_wrap_; }
  void SetWordWrap(bool on);

  TCellGraphic* Graphic() const { return graphic_.get(); }
  void SetGraphic(std::unique_ptr<TCellGraphic> graphic) { graphic_ = std::move(graphic); }
  std::unique_ptr<TCellGraphic> TakeGraphic() { return std::move(graphic_); }

  int PaintStamp = 0;  // the paint pass that has drawn the merged range
  enum class Total : unsigned char { None, Sum, Average, Count, Minimum, Maximum };
  Total FooterTotal = Total::None;  // read in the last row

 private:
  void Repaint();
  TBaseGrid* grid_ = nullptr;
  TColor brush_color_ = clNone;
  TVAlignment valignment_ = vtaTop;
  bool word_wrap_ = false;
  std::unique_ptr<TCellGraphic> graphic_;
};

}  // namespace quillbox
