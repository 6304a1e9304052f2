#include "analysis/heat_map/heat_table.h"

#include <algorithm>
#include <cmath>

#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

void NeedSensibleSize(int rows, int cols) {
  if (rows == 0) throw Exception("A heat map needs at least one keyword, and none was counted.");
  if (cols == 0)
    throw Exception("A heat map needs at least one group, but no case with keywords has a value of this variable.");
  if (rows > kMostHeatMapItems)
    throw Exception(
        Format("A heat map takes up to %d keywords, and this table has %d. Remove rare words from the "
               "count, or sort the words into categories.",
               {kMostHeatMapItems, rows}));
  if (cols > kMostHeatMapItems)
    throw Exception(
        Format("A heat map takes up to %d groups, and this table has %d. Choose a variable with fewer "
               "values under \"With:\".",
               {kMostHeatMapItems, cols}));
}

}  // namespace

HeatTable MakeHeatTable(const CrosstabTable& table, const TS_StringList& keywords) {
  NeedSensibleSize(table.cells.RowCount(), table.cells.ColCount());
  HeatTable heat;
  heat.tabulate = table.tabulate;
  heat.column_labels = table.headings;
  heat.shares = CrosstabMatrix(table.cells.RowCount(), table.cells.ColCount());
  for (int row = 0; row < heat.RowCount(); ++row) {
    heat.row_labels.push_back(keywords.Text(row));
    heat.counts.push_back(keywords.Record(row));
    std::vector<CrosstabMatrix::Cell> cells;
    for (const CrosstabMatrix::Cell& cell : table.cells.Row(row)) {
      const GroupValue& group = table.groups[cell.column];
      const double divisor = table.tabulate == Tabulate::CaseOccurrence ? group.cases : group.words;
      if (divisor > 0) cells.push_back({cell.column, cell.value / divisor});
    }
    heat.shares.PutRow(row, std::move(cells));
  }
  return heat;
}

double HeatTable::Percent(int row, int col) const { return std::round(shares.Get(row, col) * 10000) / 100; }

double HeatTable::LargestPercent() const {
  double largest = 0;
  for (int row = 0; row < RowCount(); ++row)
    for (const CrosstabMatrix::Cell& cell : shares.Row(row)) largest = std::max(largest, cell.value);
  return largest * 100;
}

double HeatTable::SmallestPercent() const {
  double smallest = 0;
  for (int row = 0; row < RowCount(); ++row)
    for (const CrosstabMatrix::Cell& cell : shares.Row(row)) smallest = std::min(smallest, cell.value);
  return smallest * 100;
}

std::vector<int> HeatTable::RowsInOrder(CrosstabOrder order) const {
  TS_StringList list;
  for (int row = 0; row < RowCount(); ++row) {
    list.Add(row_labels[row]);
    list.Record(row) = counts[row];
    list.Record(row).Extra6 = row;
  }
  SortKeywords(list, order);
  std::vector<int> rows;
  for (int i = 0; i < list.GetCount(); ++i) rows.push_back(static_cast<int>(list.Record(i).Extra6));
  return rows;
}

}  // namespace quillbox
