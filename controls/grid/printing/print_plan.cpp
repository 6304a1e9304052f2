#include "controls/grid/printing/print_plan.h"

#include <algorithm>

#include "controls/grid/adv_grid.h"
#include "controls/grid/printing/printed_cells.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

bool IsTop(TPrintPosition position) {
  return position == ppTopLeft || position == ppTopRight || position == ppTopCenter;
}

class Planner {
 public:
  Planner(TAdvStringGrid& grid, const TGridRect& rect, PrintedCells& cells, PrintPlan& plan)
      : grid_(grid), settings_(grid.PrintSettings), rect_(rect), cells_(cells), plan_(plan) {}

  void Run() {
    plan_.eighth = PrintedCells::LineHeight(settings_.Font) / 8;
    plan_.column_gap = settings_.UseFixedWidth ? 0 : settings_.ColumnSpacing + 20;
    MeasureMargins();
    MeasureColumns();
    FitToPage();
    if (grid_.OnPrintSetColumnWidth)
      for (int col = rect_.left; col <= rect_.right; ++col) grid_.OnPrintSetColumnWidth(&grid_, col, Width(col));
    CutWideColumns();
    plan_.heights.assign(static_cast<size_t>(grid_.GetRowCount()), -1);
    for (int first = rect_.left; first <= rect_.right;) {
      AddStrip(first);
      AddPages();
      first = plan_.strips.back().last + 1;
    }
  }

 private:
  int& Width(int col) { return plan_.widths[static_cast<size_t>(col)]; }
  int FixedColumns() const { return settings_.RepeatFixedCols ? grid_.GetFixedCols() : 0; }

  void MeasureMargins() {
    const TPrintPosition positions[] = {settings_.Time, settings_.Date, settings_.PageNr, settings_.Title};
    const bool top = std::any_of(std::begin(positions), std::end(positions), IsTop);
    const bool bottom =
        std::any_of(std::begin(positions), std::end(positions), [](auto p) { return p != ppNone && !IsTop(p); });
    const int header_text = PrintedCells::LineHeight(settings_.HeaderFont);
    const int footer_text = PrintedCells::LineHeight(settings_.FooterFont);
    const int more_lines = std::max(settings_.TitleLines.GetCount() - 1, 0);
    plan_.header_height = settings_.HeaderSize;
    if (top) plan_.header_height += plan_.eighth + header_text;
    if (IsTop(settings_.Title)) plan_.header_height += more_lines * header_text;
    plan_.footer_height = (bottom ? 2 : 1) * (plan_.eighth + footer_text) + settings_.FooterSize;
    if (settings_.Title != ppNone && !IsTop(settings_.Title)) plan_.footer_height += more_lines * footer_text;
  }

  void MeasureColumns() {
    plan_.widths.assign(static_cast<size_t>(grid_.GetColCount()), 0);
    std::vector<int> fitted;
    for (int col = 0; col < grid_.GetColCount(); ++col) {
      const bool repeated = col < FixedColumns();
      if (!repeated && (col < rect_.left || col > rect_.right)) continue;
      if (settings_.NoAutoSize) {
        Width(col) = static_cast<int>(Round((grid_.GetColWidth(col) - 4) * PrintedCells::kUnitsPerPixel));
      } else if (settings_.UseFixedWidth) {
        Width(col) = settings_.FixedWidth;
      } else {
        fitted.push_back(col);
      }
    }
    // Row by row, since that is how cells are made and how a gauge follows them.
    for (int row = rect_.top; row <= rect_.bottom; ++row)
      for (const int col : fitted)
        if (!grid_.IsMergedAcross(grid_.RealColIndex(col), row))
          Width(col) = std::max(Width(col), cells_.Measure(col, row, 0).cx);
  }

  int Total() {
    int total = 0;
    for (int col = rect_.left; col <= rect_.right; ++col) total += Width(col) + plan_.column_gap;
    return total;
  }

  void FitToPage() {
    if (settings_.FitToPage == fpNever) return;
    const int gaps = (rect_.right - rect_.left + 1) * plan_.column_gap;
    const int total = Total();
    double scale = 1;
    if (total != gaps)
      scale = static_cast<double>(plan_.page.cx - settings_.RightSize - settings_.LeftSize - gaps) / (total - gaps);
    if (settings_.FitToPage == fpShrink) scale = std::min(scale, 1.0);
    if (settings_.FitToPage == fpGrow) scale = std::max(scale, 1.0);
    if (settings_.FitToPage == fpCustom && scale != 1 && grid_.OnFitToPage) {
      bool allow = true;
      grid_.OnFitToPage(&grid_, scale, allow);
      if (!allow) scale = 1;
    }
    if (scale <= 0) scale = 1;  // the margins alone fill the page
    if (scale != 1)
      for (int& width : plan_.widths) width = static_cast<int>(width * scale);
    plan_.scale = scale;
  }

  int Room() const { return plan_.page.cx - settings_.RightSize - (settings_.Centered ? 0 : settings_.LeftSize); }

  // A column that finds no room beside the fixed ones is made narrower, so that its figures keep their names.
  void CutWideColumns() {
    const int room = Room(), gap = plan_.column_gap;
    if (room / 2 <= gap) return;  // the margins alone fill the page
    int fixed = 0;
    for (int col = 0; col < FixedColumns(); ++col) {
      if (Width(col) + gap > room) Width(col) = room / 2 - gap;
      fixed += Width(col) + gap;
    }
    if (fixed > room / 2) fixed = 0;
    for (int col = std::max(rect_.left, FixedColumns()); col <= rect_.right; ++col)
      Width(col) = std::min(Width(col), room - fixed - gap);
  }

  // A strip ends where the next column would reach into the margin. The fixed columns come again where there is
  // room beside them.
  void AddStrip(int first) {
    const int room = Room();
    PrintPlan::Strip strip;
    strip.first = first;
    strip.fixed_columns = first > rect_.left ? std::min(FixedColumns(), first) : 0;
    int used = 0;
    const auto place = [&](int col, std::vector<int>& positions) {
      positions.push_back(used);
      used += Width(col) + plan_.column_gap;
    };
    for (int col = 0; col < strip.fixed_columns; ++col) place(col, strip.fixed_positions);
    if (used + Width(first) + plan_.column_gap > room) {
      strip.fixed_columns = used = 0;
      strip.fixed_positions.clear();
    }
    int next = first;
    do {
      place(next++, strip.positions);
    } while (next <= rect_.right && used + Width(next) + plan_.column_gap <= room);
    strip.positions.push_back(used);
    strip.last = next - 1;
    int shift = settings_.LeftSize;
    if (settings_.Centered) shift = std::max(plan_.page.cx - used, 0) / 2;
    for (int& position : strip.fixed_positions) position += shift;
    for (int& position : strip.positions) position += shift;
    plan_.strips.push_back(std::move(strip));
  }

  int Height(int row) {
    int& height = plan_.heights[static_cast<size_t>(row)];
    if (height < 0) {
      const int m = MeasureRow(row);
      height = m + m / 8 + 2 * plan_.eighth + settings_.RowSpacing;
    }
    return height;
  }

  int MeasureRow(int row) {
    const double growth = std::max(plan_.scale, 1.0);  // letters grow with their columns
    if (settings_.NoAutoSizeRow)
      return static_cast<int>(Round((grid_.GetRowHeight(row) - 4) * PrintedCells::kUnitsPerPixel * growth));
    if (settings_.UseFixedHeight) return static_cast<int>(settings_.FixedHeight * growth);
    if (grid_.OnPrintSetRowHeight) {
      int height = settings_.FixedHeight;
      grid_.OnPrintSetRowHeight(&grid_, row, height);
      return height;
    }
    int highest = 0, last = 0;
    for (int col = rect_.left; col <= rect_.right; ++col) {
      last = static_cast<int>(cells_.Measure(col, row, static_cast<int>(Width(col) / growth)).cy * growth);
      if (!grid_.IsMergedDown(grid_.RealColIndex(col), row)) highest = std::max(highest, last);
    }
    return highest > 0 ? highest : last;
  }

  void AddPages() {
    const int bottom = plan_.page.cy - plan_.footer_height;
    int row = rect_.top;
    for (int number = 0; row <= rect_.bottom; ++number) {
      PrintPlan::Page page;
      page.strip = static_cast<int>(plan_.strips.size()) - 1;
      page.number_in_strip = number;
      page.first_row = row;
      if (settings_.RepeatFixedRows && row >= grid_.GetFixedRows()) page.last_heading = grid_.GetFixedRows() - 1;
      if (grid_.OnPrintHeadings) grid_.OnPrintHeadings(&grid_, row, page.first_heading, page.last_heading);
      int y = plan_.header_height + settings_.TitleSpacing;
      for (int heading = page.first_heading; heading <= page.last_heading; ++heading) y += Height(heading);
      // At least one row a page, also when it is higher than the paper.
      bool new_page = false;
      do {
        y += Height(row++);
        if (grid_.OnPrintNewPage) grid_.OnPrintNewPage(&grid_, row, new_page);
      } while (!new_page && row <= rect_.bottom && y + Height(row) <= bottom);
      page.last_row = row - 1;
      plan_.pages.push_back(page);
    }
  }

  TAdvStringGrid& grid_;
  const TPrintSettings& settings_;
  const TGridRect& rect_;
  PrintedCells& cells_;
  PrintPlan& plan_;
};

}  // namespace

PrintPlan MakePrintPlan(TAdvStringGrid& grid, const TGridRect& rect, TSize page, PrintedCells& cells) {
  PrintPlan plan;
  plan.page = page;
  Planner(grid, rect, cells, plan).Run();
  return plan;
}

}  // namespace quillbox
