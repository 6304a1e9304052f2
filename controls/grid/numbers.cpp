#include "platform/base/numbers.h"

#include <algorithm>

#include "controls/grid/adv_grid.h"
#include "controls/grid/adv_util.h"

// Cells that hold numbers and dates as texts, and what is computed of a column.
namespace quillbox {

void TAdvStringGrid::SetCellInteger(int col, int row, int value) { SetCellText(col, row, IntToStr(value)); }

int TAdvStringGrid::GetCellInteger(int col, int row) const {
  const std::string text = GetCellText(col, row);
  std::int64_t value = 0;
  const bool number = text.empty() || TryStrToInt(text, value);
  const bool hexadecimal = text.find_first_of("$xX") != std::string::npos;  // has 32 bits
  if (!number || !(std::in_range<int>(value) || (hexadecimal && std::in_range<unsigned>(value))))
    throw EAdvGridError("Cell does not contain integer value");
  return static_cast<int>(value);
}

void TAdvStringGrid::SetCellFloat(int col, int row, double value) {
  SetCellText(col, row, Format(FloatFormat, {value}));
}

double TAdvStringGrid::GetCellFloat(int col, int row) const {
  const std::string text = ExtractNumberText(GetCellText(col, row));
  if (text.empty()) return 0;
  int code = 0;
  const double value = Val(text, code);
  if (code != 0) throw EAdvGridError("Cell does not contain a float value");
  return value;
}

void TAdvStringGrid::SetCellDate(int col, int row, TDateTime value) { SetCellText(col, row, DateToStr(value)); }

double TAdvStringGrid::ColumnSum(int col, int from_row, int to_row) const {
  double sum = 0;
  for (int row = from_row; row <= to_row; ++row) sum += GetCellFloat(col, row);
  return sum;
}

double TAdvStringGrid::ColumnAvg(int col, int from_row, int to_row) const {
  return to_row < from_row ? 0 : ColumnSum(col, from_row, to_row) / (to_row - from_row + 1);
}

double TAdvStringGrid::ColumnMin(int col, int from_row, int to_row) const {
  double least = GetCellFloat(col, from_row);
  for (int row = from_row + 1; row <= to_row; ++row) least = std::min(least, GetCellFloat(col, row));
  return least;
}

double TAdvStringGrid::ColumnMax(int col, int from_row, int to_row) const {
  double most = GetCellFloat(col, from_row);
  for (int row = from_row + 1; row <= to_row; ++row) most = std::max(most, GetCellFloat(col, row));
  return most;
}

void TAdvStringGrid::UpdateFooter(int col) {
  if (!FloatingFooter.GetVisible() || FloatingFooter.GetFooterStyle() != fsFixedLastRow) return;
  using Total = TCellProperties::Total;
  const int footer = GetRowCount() - 1, first = GetFixedRows(), last = footer - 1;
  for (int c = std::max(col, 0); c <= (col < 0 ? RealColCount() - 1 : col); ++c) {
    const TCellProperties* cell = FindCellProperties(c, footer);
    switch (cell ? cell->FooterTotal : Total::None) {
      case Total::None: break;
      case Total::Sum: SetCellFloat(c, footer, ColumnSum(c, first, last)); break;
      case Total::Average: SetCellFloat(c, footer, ColumnAvg(c, first, last)); break;
      case Total::Count: SetCellFloat(c, footer, last - first + 1); break;
      case Total::Minimum: SetCellFloat(c, footer, ColumnMin(c, first, last)); break;
      case Total::Maximum: SetCellFloat(c, footer, ColumnMax(c, first, last)); break;
    }
  }
}

}  // namespace quillbox
