#include <algorithm>

#include "platform/base/properties.h"
#include "platform/ui/grids.h"

// The two grids with content: events for each cell, and texts with objects.
namespace quillbox {

const ClassInfo& TDrawGrid::Info() {
  static const ClassInfo info = ClassTable<TDrawGrid>("TDrawGrid", TCustomGrid::Info());
  return info;
}
const ClassInfo& TDrawGrid::Class() const { return Info(); }

void TDrawGrid::DrawCell(int col, int row, const TRect& rect, TGridDrawState state) {
  if (OnDrawCell) OnDrawCell(this, col, row, rect, state);
}

bool TDrawGrid::SelectCell(int col, int row) {
  bool allowed = true;
  if (OnSelectCell) OnSelectCell(this, col, row, allowed);
  return allowed;
}

std::string TDrawGrid::GetEditText(int col, int row) {
  std::string text;
  if (OnGetEditText) OnGetEditText(this, col, row, text);
  return text;
}

void TDrawGrid::SetEditText(int col, int row, const std::string& text) {
  if (OnSetEditText) OnSetEditText(this, col, row, text);
}

void TDrawGrid::ColumnMoved(int from, int to) {
  if (OnColumnMoved) OnColumnMoved(this, from, to);
}

void TDrawGrid::RowMoved(int from, int to) {
  if (OnRowMoved) OnRowMoved(this, from, to);
}

void TDrawGrid::TopLeftChanged() {
  if (OnTopLeftChanged) OnTopLeftChanged(this);
}

// ---- TStringGrid ----

const ClassInfo& TStringGrid::Info() {
  static const ClassInfo info = ClassTable<TStringGrid>("TStringGrid", TDrawGrid::Info());
  return info;
}
const ClassInfo& TStringGrid::Class() const { return Info(); }

TStringGrid::TStringGrid(TComponent* owner) : TDrawGrid(owner) {}
TStringGrid::~TStringGrid() { Destroying(); }

TStringGrid::RowData* TStringGrid::FindRowData(int row) const {
  return row >= 0 && row < data_.Count() ? data_[row] : nullptr;
}

const TStringGrid::Cell* TStringGrid::FindCell(int col, int row) const {
  const RowData* data = FindRowData(row);
  return data && col >= 0 && col < static_cast<int>(data->cells.size()) ? &data->cells[static_cast<size_t>(col)]
                                                                        : nullptr;
}

TStringGrid::Cell& TStringGrid::MakeCell(int col, int row) {
  if (col < 0 || row < 0) throw EInvalidOperation("Grid index out of range");
  if (row >= data_.Count()) data_.Grow(std::max(row + 1, GetRowCount()));
  std::unique_ptr<RowData>& data = data_.Slot(row);
  if (!data) {
    data = std::make_unique<RowData>();
    data->owns_objects = owns_objects_;
  }
  if (col >= static_cast<int>(data->cells.size())) {
    // The rows of a very wide grid reach only as far as they are written: most of it may be empty.
    constexpr int kVeryWide = 256;
    const int room = GetColCount() > kVeryWide ? 0 : GetColCount();
    data->cells.resize(static_cast<size_t>(std::max(col + 1, room)));
  }
  return data->cells[static_cast<size_t>(col)];
}

const std::string& TStringGrid::GetCells(int col, int row) const {
  static const std::string empty;
  const Cell* cell = FindCell(col, row);
  return cell ? cell->text : empty;
}

void TStringGrid::SetCells(int col, int row, const std::string& text) {
  if (text.empty() && !FindCell(col, row)) return;
  std::string own = text;  // it may be that of a cell in this row, which moves when the row grows
  MakeCell(col, row).text = std::move(own);
  CellWritten(col, row);
}

TObject* TStringGrid::GetObjects(int col, int row) const {
  const Cell* cell = FindCell(col, row);
  return cell ? cell->object : nullptr;
}

void TStringGrid::SetObjects(int col, int row, TObject* object) {
  if (!object && !FindCell(col, row)) return;
  MakeCell(col, row).object = object;
  CellWritten(col, row);
}

void TStringGrid::SetRows(int row, const TStrings& texts) {
  for (int col = 0; col < GetColCount(); ++col) {
    const bool given = col < texts.GetCount();
    SetCells(col, row, given ? texts.Get(col) : std::string());
    SetObjects(col, row, given ? texts.GetObject(col) : nullptr);
  }
}

void TStringGrid::GetRows(int row, TStrings& texts) const {
  texts.Clear();
  for (int col = 0; col < GetColCount(); ++col) texts.AddObject(GetCells(col, row), GetObjects(col, row));
}

void TStringGrid::DrawCell(int col, int row, const TRect& rect, TGridDrawState state) {
  if (DefaultDrawing) Canvas().TextRect(rect, rect.left + 2, rect.top + 2, GetCells(col, row));
  TDrawGrid::DrawCell(col, row, rect, state);
}

std::string TStringGrid::GetEditText(int col, int row) {
  std::string text = GetCells(col, row);
  if (OnGetEditText) OnGetEditText(this, col, row, text);
  return text;
}

void TStringGrid::SetEditText(int col, int row, const std::string& text) {
  SetCells(col, row, text);
  TDrawGrid::SetEditText(col, row, text);
}

void TStringGrid::ColumnMoved(int from, int to) {
  for (int row = 0; row < data_.Count(); ++row) {
    RowData* data = data_[row];
    if (!data) continue;
    const auto needed = static_cast<size_t>(std::max(from, to)) + 1;
    if (data->cells.size() < needed) data->cells.resize(needed);
    const auto cells = data->cells.begin();
    if (from < to)
      std::rotate(cells + from, cells + from + 1, cells + to + 1);
    else
      std::rotate(cells + to, cells + from, cells + from + 1);
  }
  TDrawGrid::ColumnMoved(from, to);
}

void TStringGrid::RowMoved(int from, int to) {
  InsertRowData(to, TakeRowData(from, 1));
  TDrawGrid::RowMoved(from, to);
}

void TStringGrid::DeleteRow(int row) {
  TakeRowData(row, 1);
  TDrawGrid::DeleteRow(row);
}

void TStringGrid::DeleteColumn(int col) {
  for (int row = 0; row < data_.Count(); ++row) {
    RowData* data = data_[row];
    if (data && col < static_cast<int>(data->cells.size())) data->cells.erase(data->cells.begin() + col);
  }
  TDrawGrid::DeleteColumn(col);
}

void TStringGrid::SwapRowData(int a, int b) {
  data_.Grow(std::max(a, b) + 1);
  data_.Slot(a).swap(data_.Slot(b));
}

void TStringGrid::InsertRowData(int row, std::vector<std::unique_ptr<RowData>> rows) {
  data_.Grow(row);
  data_.Insert(row, std::move(rows));
}

std::vector<std::unique_ptr<TStringGrid::RowData>> TStringGrid::TakeRowData(int row, int count) {
  data_.Grow(row + count);
  return data_.Take(row, count);
}

void TStringGrid::PermuteRowData(int first, const std::vector<int>& order) {
  const int count = static_cast<int>(order.size());
  std::vector<std::unique_ptr<RowData>> old = TakeRowData(first, count);
  std::vector<std::unique_ptr<RowData>> rows(old.size());
  for (size_t i = 0; i < order.size(); ++i) rows[i] = std::move(old[static_cast<size_t>(order[i])]);
  InsertRowData(first, std::move(rows));
}

}  // namespace quillbox
