#include "analysis/numeric/matrices.h"

#include <algorithm>
#include <cmath>

#include "platform/base/files.h"
#include "platform/base/numbers.h"

namespace quillbox {

void TDoubleMatrix::Fill(double value) {
  for (std::vector<double>& row : rows_) std::fill(row.begin(), row.end(), value);
  SortColumn = 0;
}

void TDoubleMatrix::AppendRows(int count, double value) {
  rows_.resize(rows_.size() + static_cast<size_t>(count), std::vector<double>(static_cast<size_t>(cols_), value));
  SortColumn = 0;
}

void TDoubleMatrix::Sort(int from, int to, int column, bool ascending) {
  if (SortColumn == column && sort_ascending_ == ascending && sort_from_ == from && sort_to_ == to) return;
  SortColumn = column;
  sort_ascending_ = ascending;
  sort_from_ = from;
  sort_to_ = to;
  if (to <= from) return;
  const auto before = [=](const std::vector<double>& a, const std::vector<double>& b) {
    const double x = a[static_cast<size_t>(column) - 1], y = b[static_cast<size_t>(column) - 1];
    if (std::isnan(x) || std::isnan(y)) return !std::isnan(x);
    return ascending ? x < y : x > y;
  };
  std::stable_sort(rows_.begin() + from - 1, rows_.begin() + to, before);
}

void TDoubleMatrix::SaveAsText(const std::string& name, int decimals) const {
  std::string text;
  for (const std::vector<double>& row : rows_) {
    for (const double value : row) text += '\t' + FloatToStrF(value, FloatFormat::Fixed, 10, decimals);
    text += "\r\n";
  }
  SaveFile(name, text);
}

void TSingleMatrix::ShiftColumnsLeft(int first, int row_count, int last) {
  for (int r = 1; r <= row_count; ++r) {
    float* const row = Row(r);
    std::copy(row + first, row + last + 1, row + first - 1);
  }
}

void TSingleMatrix::ShiftRowsUp(int first, int col_count, int last) {
  for (int r = first; r <= last; ++r) std::copy_n(Row(r + 1), col_count, Row(r));
}

}  // namespace quillbox
