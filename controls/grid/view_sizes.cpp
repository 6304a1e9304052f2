#include "controls/grid/parts.h"
#include "controls/grid/update_lock.h"
#include "platform/base/ini_files.h"
#include "platform/base/numbers.h"

// Column widths that are kept between runs, fill the window or change together.
namespace quillbox {

void GridView::StretchColumn(int col) {
  if (grid_.Loading()) return;
  if (col == -1) col = grid_.GetColCount() - 1;
  if (col < 0 || col >= grid_.GetColCount()) throw Exception("Stretch column index out of range");
  if (!grid_.ColumnSize.GetStretch() || !may_stretch_) return;
  int others = 0;
  for (int i = 0; i < grid_.GetColCount(); ++i) {
    if (i != col) others += grid_.GetColWidth(i);
  }
  may_stretch_ = false;
  const auto fit = [&] {
    const int client = grid_.ClientWidth();
    if (grid_.GetColCount() == 1)
      grid_.SetColWidth(col, client);
    else
      grid_.SetColWidth(col, others < client ? client - others - 1 : grid_.GetDefaultColWidth());
    return grid_.ClientWidth() == client;
  };
  if (!fit()) fit();  // a scroll bar came or went with the old width
  may_stretch_ = true;
}

void GridView::WidthsChanged() {
  if (may_stretch_ && grid_.ColumnSize.GetStretch()) StretchColumn(grid_.ColumnSize.StretchColumn);
  widths_changed = true;
  if (sizing.column < 0) return;
  const Sizing done = std::exchange(sizing, {});  // what follows changes widths again
  const int width = grid_.GetColWidth(done.column);
  if (grid_.MouseActions.AllColumnSize && done.start_size > 0) {
    const double ratio = static_cast<double>(width) / done.start_size;
    for (int col = grid_.GetFixedCols(); col < grid_.GetColCount(); ++col) {
      if (col != done.column) grid_.SetColWidth(col, static_cast<int>(Round(grid_.GetColWidth(col) * ratio)));
    }
  }
  const int real = Real(ShownCol(done.column)).value;
  if (grid_.OnEndColumnSize) grid_.OnEndColumnSize(&grid_, real);
  int wanted = width;
  grid_.ColumnSized(real, wanted);
  if (wanted != width) grid_.SetColWidth(done.column, wanted);
}

void GridView::HeightsChanged() {
  if (sizing.row < 0) return;
  const Sizing done = std::exchange(sizing, {});
  if (grid_.MouseActions.AllRowSize && done.start_size > 0) {
    const double ratio = static_cast<double>(grid_.GetRowHeight(done.row)) / done.start_size;
    const UpdateLock lock(grid_);
    for (int row = grid_.GetFixedRows(); row < grid_.GetRowCount(); ++row) {
      if (row != done.row) grid_.SetRowHeight(row, static_cast<int>(Round(grid_.GetRowHeight(row) * ratio)));
    }
  }
  if (grid_.OnEndRowSize) grid_.OnEndRowSize(&grid_, done.row);
}

void GridView::Resized() {
  const int width = grid_.ClientWidth();
  const int old = std::exchange(last_width_, width);
  if (grid_.ColumnSize.GetStretch()) {
    StretchColumn(grid_.ColumnSize.StretchColumn);
  } else if (grid_.ColumnSize.SynchWithGrid && old > 0 && width > 0 && width != old) {
    grid_.CloseCellEditor();
    for (int col = 0; col < grid_.GetColCount(); ++col) {
      grid_.SetColWidth(col, static_cast<int>(Round(static_cast<double>(grid_.GetColWidth(col)) * width / old)));
    }
  }
}

void GridView::SaveWidths() const {
  const TColumnSize& place = grid_.ColumnSize;
  if (place.Key.empty() || place.Section.empty()) return;
  TIniFile file(place.Key);
  for (int col = 0; col < grid_.GetColCount(); ++col) {
    file.WriteInteger(place.Section, "Col" + IntToStr(col), grid_.GetColWidth(col));
  }
}

void GridView::LoadWidths() {
  const TColumnSize& place = grid_.ColumnSize;
  if (place.Key.empty() || place.Section.empty()) return;
  const TIniFile file(place.Key);
  for (int col = 0; col < grid_.GetColCount(); ++col) {
    grid_.SetColWidth(col, file.ReadInteger(place.Section, "Col" + IntToStr(col), grid_.GetDefaultColWidth()));
  }
}

}  // namespace quillbox
