#pragma once

#include "controls/grid/adv_grid.h"
#include "platform/ui/graphics.h"

namespace quillbox {

struct PrintPlan;

// Cells on paper: their sizes, and how they are drawn. Lengths are tenths of a
// millimetre; on the canvas y grows upwards.
class PrintedCells {
 public:
  static constexpr double kUnitsPerPixel = 254.0 / 96;  // of the screen

  explicit PrintedCells(TAdvStringGrid& grid) : grid_(grid), settings_(grid.PrintSettings) {}

  // The font with its height in print units, and the height of a line in it.
  static void SetPrintFont(TFont& target, const TFont& font, double scale = 1);
  static int LineHeight(const TFont& font);

  // What the cell needs. `width`: of its column when texts are wrapped into it.
  TSize Measure(int shown_col, int row, int width);
  // `box`: the place of the cell, all its merged ones included. `right_end`, `lowest`:
  // where the table and the page end.
  void Draw(TCanvas& canvas, const PrintPlan& plan, int shown_col, int row, TRect box, int row_height,
            int right_end, int lowest);

 private:
  struct Look {  // after the colour step
    TBrush brush;
    TFont font;
    TAlignment halign = taLeftJustify;
    TVAlignment valign = vtaTop;
    bool keeps_end = false;  // where it is cut short
  };
  void GetLook(int shown_col, int row, double scale, Look& look);
  std::string TextOf(int real_col, int row, TextKind& kind);
  TPoint GraphicSize(int real_col, int row, TSize cell);
  TSize MeasureMarkup(const std::string& text);
  void DrawMarkup(TCanvas& canvas, const std::string& text, const TRect& area, double scale);
  void DrawPlain(TCanvas& canvas, const Look& look, std::string text, const TRect& box, int row_height, int angle);
  TRect DrawGraphic(TCanvas& canvas, int real_col, int row, const TRect& box, bool has_text, const Look& look);
  void DrawLines(TCanvas& canvas, int shown_col, int row, const TRect& box, bool cut_below);

  TAdvStringGrid& grid_;
  const TPrintSettings& settings_;
};

}  // namespace quillbox
