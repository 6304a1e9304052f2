#include "controls/grid/view.h"

#include <numeric>

#include "controls/grid/adv_util.h"
#include "controls/grid/parts.h"
#include "controls/grid/update_lock.h"
#include "platform/base/numbers.h"

namespace quillbox {

int HiddenNumbers::ToReal(int shown) const {
  // With k hidden before it, the shown number s is s + k.
  int low = 0, high = Count();
  while (low < high) {
    const int k = (low + high) / 2;
    if (numbers_[static_cast<size_t>(k)] - k <= shown)
      low = k + 1;
    else
      high = k;
  }
  return shown + low;
}

void HiddenNumbers::Add(int first, int last) {
  Remove(first, last);
  const auto place = numbers_.insert(numbers_.begin() + Before(first), static_cast<size_t>(last - first + 1), 0);
  std::iota(place, place + (last - first + 1), first);
}

void HiddenNumbers::Remove(int first, int last) {
  numbers_.erase(numbers_.begin() + Before(first), numbers_.begin() + Before(last + 1));
}

void HiddenNumbers::Replace(std::vector<int> numbers) {
  numbers_ = std::move(numbers);
  std::sort(numbers_.begin(), numbers_.end());
}

// ---- Columns ----

void GridView::SetColumnFlag(RealCol col, bool visible) {
  if (visible)
    hidden_cols_.Remove(col.value, col.value);
  else
    hidden_cols_.Add(col.value, col.value);
}

void GridView::HideColumns(RealCol first, RealCol last) {
  grid_.CloseCellEditor();
  const UpdateLock lock(grid_);
  last = std::min(last, RealCol(grid_.RealColCount() - 1));
  for (RealCol col = first; col <= last; ++col) {
    if (hidden_cols_.Contains(col.value) || grid_.GetColCount() <= 1) continue;
    const ShownCol place = Shown(col);
    hidden_widths_[col.value] = grid_.GetColWidth(place.value);
    hidden_cols_.Add(col.value, col.value);
    const int fixed = grid_.TCustomGrid::GetFixedCols();
    grid_.RemoveColSizes(place.value, 1);
    if (grid_.TCustomGrid::GetFixedCols() < fixed) fixed_cols_before_ = std::max(fixed_cols_before_, fixed);
  }
}

void GridView::ShowColumns(RealCol first, RealCol last) {
  grid_.CloseCellEditor();
  const UpdateLock lock(grid_);
  const std::vector<int> hidden = hidden_cols_.Numbers();
  for (const int col : hidden) {
    if (RealCol(col) < first || RealCol(col) > last) continue;
    hidden_cols_.Remove(col, col);
    const int place = Shown(RealCol(col)).value;
    grid_.InsertColSizes(place, 1);
    const auto width = hidden_widths_.find(col);
    if (width == hidden_widths_.end()) continue;
    grid_.SetColWidth(place, width->second);
    hidden_widths_.erase(width);
  }
  if (fixed_cols_before_ > 0 && fixed_cols_before_ < grid_.GetColCount())
    grid_.SetFixedCols(std::exchange(fixed_cols_before_, 0));
}

void GridView::ColumnsRearranged(const std::function<int(int)>& place) {
  std::vector<int> hidden;
  std::map<int, int> widths;
  for (const int col : hidden_cols_.Numbers()) {
    const int now = place(col);
    if (now < 0) continue;
    hidden.push_back(now);
    widths[now] = hidden_widths_[col];
  }
  hidden_cols_.Replace(std::move(hidden));
  hidden_widths_ = std::move(widths);
}

// ---- Rows ----

void GridView::HideRows(int first, int last) {
  if (hidden_rows_.Contains(first)) return;
  last =
      std::min(last, hidden_rows_.ToReal(grid_.GetRowCount() - 1));  // hidden numbers may lie behind the grid's end
  const int from = hidden_rows_.ToShown(first), count = hidden_rows_.ToShown(last + 1) - from;
  if (count <= 0) return;
  const bool all = count == grid_.GetRowCount();  // the grid keeps one row

  const size_t old = rows_.size();
  for (int i = 0; i < count; ++i) {
    rows_.push_back({hidden_rows_.ToReal(from + i), grid_.GetRowHeight(from + i), nullptr});
  }
  const int fixed = grid_.TCustomGrid::GetFixedRows();
  auto cut = PartsOf(grid_).structure.CutRows(from, count);
  if (grid_.TCustomGrid::GetFixedRows() < fixed) fixed_rows_before_ = std::max(fixed_rows_before_, fixed);
  if (all) AddStandIn(0);
  for (size_t i = 0; i < cut.size(); ++i) rows_[old + i].Items = std::move(cut[i]);
  const auto earlier = [](const TGridItem& a, const TGridItem& b) { return a.Idx < b.Idx; };
  if (old > 0 && earlier(rows_[old], rows_[old - 1])) {
    std::inplace_merge(rows_.begin(), rows_.begin() + static_cast<std::ptrdiff_t>(old), rows_.end(), earlier);
  }
  hidden_rows_.Add(first, last);
}

void GridView::ShowRows(int first, int last) {
  if (!hidden_rows_.Contains(first)) return;
  {
    const UpdateLock lock(grid_);
    BringBack(first, last);
    RemoveStandIns();
    RestoreFixedRows();
  }
  grid_.UpdateFooter(-1);
}

// Each row comes back at its own number, or at the end when the grid has shrunk since.
void GridView::BringBack(int first, int last) {
  const TBaseGrid::LooseRanges loose(grid_);
  const int before = hidden_rows_.Before(first);
  const int end = hidden_rows_.Before(last + 1);
  for (int next = before; next < end;) {
    const int number = rows_[static_cast<size_t>(next)].Idx;
    const int place = std::min(number - before, grid_.GetRowCount() - grid_.FixedFooters);
    std::vector<std::unique_ptr<TStringGrid::RowData>> rows;
    std::vector<int> heights;
    for (; next < end && rows_[static_cast<size_t>(next)].Idx == number + static_cast<int>(rows.size()); ++next) {
      TGridItem& item = rows_[static_cast<size_t>(next)];
      rows.push_back(std::move(item.Items));
      heights.push_back(item.height);
    }
    const int count = static_cast<int>(rows.size());
    grid_.InsertRowData(place, std::move(rows));
    grid_.InsertRowSizes(place, count);
    for (int i = 0; i < count; ++i) grid_.RowSizes().SetSize(place + i, heights[static_cast<size_t>(i)]);
  }
  rows_.erase(rows_.begin() + before, rows_.begin() + end);
  hidden_rows_.Remove(first, last);
}

void GridView::AddStandIn(int row) {
  std::vector<std::unique_ptr<TStringGrid::RowData>> rows(1);
  rows[0] = std::make_unique<TStringGrid::RowData>();
  rows[0]->owns_objects = grid_.owns_objects_;
  rows[0]->stands_in = true;
  grid_.InsertRowData(row, std::move(rows));
  has_stand_in_ = true;
}

// As soon as there is a row besides; one that was written to is a row like any other.
void GridView::RemoveStandIns() {
  const int fixed = std::max(grid_.TCustomGrid::GetFixedRows(), fixed_rows_before_);
  if (!has_stand_in_ || grid_.GetRowCount() <= fixed + grid_.FixedFooters + 1) return;
  has_stand_in_ = false;
  for (int row = grid_.RowDataCount() - 1; row >= 0; --row) {
    TStringGrid::RowData* const data = grid_.FindRowData(row);
    if (!data || !std::exchange(data->stands_in, false) || row >= grid_.GetRowCount()) continue;
    const bool written = std::any_of(data->cells.begin(), data->cells.end(), [](const TStringGrid::Cell& cell) {
      return !cell.text.empty() || cell.object;
    });
    if (written) continue;
    grid_.TakeRowData(row, 1);
    grid_.RemoveRowSizes(row, 1);
  }
}

void GridView::FixedRowsGivenUp(int fixed) {
  if (!rows_.empty()) fixed_rows_before_ = std::max(fixed_rows_before_, fixed);
}

void GridView::RestoreFixedRows() {
  if (fixed_rows_before_ == 0 || fixed_rows_before_ >= grid_.GetRowCount()) return;
  if (PartsOf(grid_).selection.Hidden()) grid_.RestoreSelection();
  grid_.SetFixedRows(std::exchange(fixed_rows_before_, 0));
  grid_.SetRow(grid_.GetFixedRows());
}

void GridView::ShowAllRows() {
  if (!rows_.empty()) ShowRows(rows_.front().Idx, rows_.back().Idx);
}

void GridView::ForgetHiddenRows() {
  rows_.clear();
  hidden_rows_.Replace({});
  has_stand_in_ = false;
}

// ---- Filter ----

void GridView::ApplyFilter() {
  const UpdateLock lock(grid_);
  const int first =
      std::max(grid_.GetFixedRows(), fixed_rows_before_);  // a heading that stands alone is none of the data
  const int end = grid_.GetRowCount() - grid_.FixedFooters;
  struct Run {
    int from, to;  // real rows
  };
  std::vector<Run> rejected;
  for (int row = first; row < end; ++row) {
    if (!grid_.MatchesFilter(row)) {
      const int real = hidden_rows_.ToReal(row);
      if (!rejected.empty() && rejected.back().to == real - 1)
        rejected.back().to = real;
      else
        rejected.push_back({real, real});
    }
    if (grid_.OnFilterProgress) {
      grid_.OnFilterProgress(&grid_, static_cast<int>(Round(100.0L * (row - first + 1) / (end - first))));
    }
  }
  {
    const TBaseGrid::LooseRanges loose(grid_);  // once for all runs
    for (const Run& run : rejected) HideRows(run.from, run.to);
  }
  grid_.UpdateFooter(-1);
}

void GridView::SetFilterActive(bool on) {
  if (on == filter_active_) return;
  filter_active_ = on;
  const UpdateLock lock(grid_);
  const int fixed = grid_.TCustomGrid::GetFixedRows();
  if (on) {
    ApplyFilter();
    if (grid_.GetRowCount() == grid_.FixedFooters + fixed && !grid_.FixedRowAlways && !has_stand_in_) {
      grid_.InsertRowSizes(fixed, 1);  // something to stand on
      AddStandIn(fixed);
    }
  } else {
    ShowAllRows();
  }
  RestoreFixedRows();
}

bool TAdvStringGrid::MatchesFilter(int row) {
  for (int i = 0; i < Filter.Count(); ++i) {
    const TFilterData& condition = Filter[i];
    if (!MatchFilter(condition.Condition, GetCellText(condition.Column, row), condition.CaseSensitive))
      return false;
  }
  return true;
}

}  // namespace quillbox
