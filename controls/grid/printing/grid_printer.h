#pragma once

#include <string>

#include "controls/grid/printing/print_plan.h"
#include "controls/grid/printing/printed_cells.h"

namespace quillbox {

// Prints a rectangle of cells on Printer(): measures them, parts them into strips of
// columns and pages of rows, asks which pages are wanted, and draws those.
class GridPrinter {
 public:
  GridPrinter(TAdvStringGrid& grid, const TGridRect& rect)
      : grid_(grid), settings_(grid.PrintSettings), rect_(rect), cells_(grid) {}
  void Print();
  int CountPages();

 private:
  void DrawPage(TCanvas& canvas, int page);
  int DrawRow(TCanvas& canvas, const PrintPlan::Strip& strip, int row, int y);
  void DrawPageLines(TCanvas& canvas, const PrintPlan::Strip& strip, int y);
  void DrawHeaderAndFooter(TCanvas& canvas, int page);
  std::string PageNumberText(int page) const;

  TAdvStringGrid& grid_;
  const TPrintSettings& settings_;
  const TGridRect rect_;
  PrintedCells cells_;
  PrintPlan plan_;
};

}  // namespace quillbox
