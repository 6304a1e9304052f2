#include <algorithm>
#include <cstdlib>
#include <utility>

#include "platform/ui/forms.h"
#include "platform/ui/grids.h"

// Where cells are: scrolling, rectangles and hit tests.
namespace quillbox {

int TCustomGrid::ColLeft(int col) const {
  std::int64_t x = cols_.Start(col);
  if (col >= fixed_cols_) x += cols_.Start(fixed_cols_) - cols_.Start(left_col_);
  return static_cast<int>(std::clamp<std::int64_t>(x, -100'000'000, 100'000'000));
}

int TCustomGrid::RowTop(int row) const {
  std::int64_t y = rows_.Start(row);
  if (row >= fixed_rows_) y += rows_.Start(fixed_rows_) - rows_.Start(top_row_);
  return static_cast<int>(std::clamp<std::int64_t>(y, -100'000'000, 100'000'000));
}

int TCustomGrid::ColAt(int x) const {
  const std::int64_t fixed = cols_.Start(fixed_cols_);
  return x < fixed ? cols_.IndexAt(x) : cols_.IndexAt(x - fixed + cols_.Start(left_col_));
}

int TCustomGrid::RowAt(int y) const {
  const std::int64_t fixed = rows_.Start(fixed_rows_);
  return y < fixed ? rows_.IndexAt(y) : rows_.IndexAt(y - fixed + rows_.Start(top_row_));
}

TRect TCustomGrid::CellRect(int col, int row) const {
  if (col < 0 || row < 0 || col >= cols_.Count() || row >= rows_.Count()) return {};
  if (col >= fixed_cols_ && col < left_col_) return {};
  if (row >= fixed_rows_ && row < top_row_) return {};
  const TRect client = ClientRect();
  const int left = ColLeft(col), top = RowTop(row);
  if (left >= client.right || top >= client.bottom) return {};
  return TRect::Sized(left, top, cols_.Size(col), rows_.Size(row));
}

TGridCoord TCustomGrid::MouseToCell(int x, int y) const {
  if (!ClientRect().Contains({x, y})) return {};
  const TGridCoord cell{ColAt(x), RowAt(y)};
  return {cell.x < cols_.Count() ? cell.x : -1, cell.y < rows_.Count() ? cell.y : -1};
}

void TCustomGrid::InvalidateCell(int col, int row) {
  if (locked_ > 0 || !HandleAllocated()) return;
  if (const TGridRect span = CellSpan(col, row); span.right > span.left || span.bottom > span.top)
    return Invalidate();  // a merged cell may begin and end out of sight
  const TRect rect = CellRect(col, row);
  if (!rect.Empty())
    InvalidateRect({rect.left, rect.top, rect.right + cols_.GetGap(), rect.bottom + rows_.GetGap()});
}

void TCustomGrid::InvalidateRow(int row) {
  if (locked_ > 0 || !HandleAllocated()) return;
  if (row >= fixed_rows_ && row < top_row_) return;
  const int top = RowTop(row);
  InvalidateRect({0, top, ClientWidth(), top + rows_.Size(row) + rows_.GetGap()});
}

namespace {

// How many items from `first` on end before `end`.
int WholeItems(const AxisSizes& sizes, int fixed, int first, int client) {
  const std::int64_t room = client - sizes.Start(fixed);
  if (room <= 0) return 0;
  const std::int64_t end = sizes.Start(first) + room;
  int last = sizes.IndexAt(end);  // the one that holds the first pixel outside
  if (last < sizes.Count() && sizes.Start(last) + sizes.Size(last) <= end) ++last;  // only its line is cut
  return std::max(0, last - first);
}

// The first item of the last page.
int LastStart(const AxisSizes& sizes, int fixed, int client) {
  const int last = std::max(fixed, sizes.Count() - 1);
  const std::int64_t room = client - sizes.Start(fixed);
  if (room <= 0) return last;
  const std::int64_t start = sizes.Total() - sizes.GetGap() - room;
  if (start <= sizes.Start(fixed)) return fixed;
  int index = sizes.IndexAt(start);
  if (sizes.Start(index) < start) ++index;
  return std::clamp(index, fixed, last);
}

}  // namespace

int TCustomGrid::VisibleColCount() const { return WholeItems(cols_, fixed_cols_, left_col_, ClientWidth()); }
int TCustomGrid::VisibleRowCount() const { return WholeItems(rows_, fixed_rows_, top_row_, RowsHeight()); }
int TCustomGrid::LastLeftCol() const { return LastStart(cols_, fixed_cols_, ClientWidth()); }
int TCustomGrid::LastTopRow() const { return LastStart(rows_, fixed_rows_, RowsHeight()); }

void TCustomGrid::SetLeftCol(int col) { ScrollView(col, top_row_); }
void TCustomGrid::SetTopRow(int row) { ScrollView(left_col_, row); }

void TCustomGrid::ScrollView(int left_col, int top_row) {
  left_col = std::clamp(left_col, fixed_cols_, LastLeftCol());
  top_row = std::clamp(top_row, fixed_rows_, LastTopRow());
  if (left_col == left_col_ && top_row == top_row_) return;
  const std::int64_t dx = cols_.Start(left_col_) - cols_.Start(left_col);
  const std::int64_t dy = rows_.Start(top_row_) - rows_.Start(top_row);
  left_col_ = left_col;
  top_row_ = top_row;
  if (locked_ == 0 && HandleAllocated()) {
    const TRect client = ClientRect();
    const TRect moving{dx != 0 ? ColLeft(left_col) : 0, dy != 0 ? RowTop(top_row) : 0, client.right, client.bottom};
    if ((dx != 0 && dy != 0) || std::llabs(dx) >= moving.Width() || std::llabs(dy) >= moving.Height()) {
      InvalidateRect(client);
    } else {
      ScrollContents(moving, static_cast<int>(dx), static_cast<int>(dy));
    }
  }
  UpdateScrollBars();
  PlaceEditor();
  TopLeftChanged();
}

void TCustomGrid::ClampInView(TGridCoord cell) {
  int left = left_col_, top = top_row_;
  if (cell.x >= fixed_cols_ && !HasOption(goRowSelect)) {
    if (cell.x < left) {
      left = cell.x;
    } else if (cell.x >= left + VisibleColCount()) {
      const std::int64_t room = ClientWidth() - cols_.Start(fixed_cols_) - cols_.Size(cell.x);
      const std::int64_t start = std::max(cols_.Start(fixed_cols_), cols_.Start(cell.x) - room);
      left = cols_.IndexAt(start);
      if (cols_.Start(left) < start) ++left;
      left = std::min(left, cell.x);
    }
  }
  if (cell.y >= fixed_rows_) {
    if (cell.y < top) {
      top = cell.y;
    } else if (cell.y >= top + VisibleRowCount()) {
      const std::int64_t room = RowsHeight() - rows_.Start(fixed_rows_) - rows_.Size(cell.y);
      const std::int64_t start = std::max(rows_.Start(fixed_rows_), rows_.Start(cell.y) - room);
      top = rows_.IndexAt(start);
      if (rows_.Start(top) < start) ++top;
      top = std::min(top, cell.y);
    }
  }
  ScrollView(left, top);
}

// ---- Scroll bars: positions are rows and columns ----

void TCustomGrid::UpdateScrollBars() {
  if (locked_ > 0 || updating_bars_ || !HandleAllocated()) return;
  updating_bars_ = true;
  // Whether a bar is needed depends on the room that the other one takes.
  const int width = ClientWidth() + (bar_shown_[1] ? BarSize() : 0);
  const int height = RowsHeight() + (bar_shown_[0] ? BarSize() : 0);
  const bool allow_h = !own_horizontal_bar_ && (scroll_bars_ == ssHorizontal || scroll_bars_ == ssBoth);
  const bool allow_v = scroll_bars_ == ssVertical || scroll_bars_ == ssBoth;
  const auto needed = [](const AxisSizes& sizes, int room) { return sizes.Total() - sizes.GetGap() > room; };
  bool horizontal = allow_h && needed(cols_, width);
  const bool vertical = allow_v && needed(rows_, height - (horizontal ? BarSize() : 0));
  if (vertical) horizontal = allow_h && needed(cols_, width - BarSize());
  bar_shown_[0] = horizontal;
  const bool other_width = std::exchange(bar_shown_[1], vertical) != vertical;
  if (!horizontal && !own_horizontal_bar_) HideScrollBar(false);
  if (!vertical) HideScrollBar(true);
  const int room_w = width - (vertical ? BarSize() : 0);
  const int room_h = height - (horizontal ? BarSize() : 0);
  const int last_left = LastStart(cols_, fixed_cols_, room_w);
  const int last_top = LastStart(rows_, fixed_rows_, room_h);
  const bool moved = left_col_ > last_left || top_row_ > last_top;
  left_col_ = std::min(left_col_, last_left);
  top_row_ = std::min(top_row_, last_top);
  const auto set_bar = [this](bool upright, int count, int last, int position) {
    const int page = bar_look_.proportional ? count - last : 1;
    SetScrollBar(upright, {0, last + page, page, 1, position});
  };
  if (horizontal) set_bar(false, cols_.Count() - fixed_cols_, last_left - fixed_cols_, left_col_ - fixed_cols_);
  if (vertical) set_bar(true, rows_.Count() - fixed_rows_, last_top - fixed_rows_, top_row_ - fixed_rows_);
  updating_bars_ = false;
  if (moved) {
    Invalidate();
    TopLeftChanged();
  }
  if (other_width) ClientWidthChanged();
}

void TCustomGrid::Resize() {
  TCustomControl::Resize();
  UpdateScrollBars();
  PlaceEditor();
}

void TCustomGrid::CreateWnd() {
  TCustomControl::CreateWnd();
  bar_shown_[0] = bar_shown_[1] = false;
  DressScrollBars();
  UpdateScrollBars();
  if (HasOption(goAlwaysShowEditor)) ShowEditor();
}

namespace {
int Scrolled(TScrollCode code, int position, int first, int now, int page, int last, bool tracking) {
  switch (code) {
    case TScrollCode::LineUp: return now - 1;
    case TScrollCode::LineDown: return now + 1;
    case TScrollCode::PageUp: return now - std::max(1, page);
    case TScrollCode::PageDown: return now + std::max(1, page);
    case TScrollCode::ThumbPosition: return first + position;
    case TScrollCode::ThumbTrack: return tracking ? first + position : now;
    case TScrollCode::Top: return first;
    case TScrollCode::Bottom: return last;
    case TScrollCode::EndScroll: break;
  }
  return now;
}
}  // namespace

void TCustomGrid::WMHScroll(TScrollMessage& m) {
  SetLeftCol(Scrolled(m.code, m.position, fixed_cols_, left_col_, VisibleColCount(), LastLeftCol(),
                      HasOption(goThumbTracking)));
}

void TCustomGrid::WMVScroll(TScrollMessage& m) {
  SetTopRow(Scrolled(m.code, m.position, fixed_rows_, top_row_, VisibleRowCount(), LastTopRow(),
                     HasOption(goThumbTracking)));
}

void TCustomGrid::WMMouseWheel(TWheelMessage& m) {
  const bool sideways = m.shift.shift;
  if (!bar_shown_[sideways ? 0 : 1]) {
    TCustomControl::WMMouseWheel(m);
    return;
  }
  // Fine wheels send parts of a notch.
  wheel_rest_ += m.delta * SystemMetrics::wheel_lines;
  const int lines = wheel_rest_ / 120;
  wheel_rest_ -= lines * 120;
  if (sideways)
    SetLeftCol(left_col_ - lines);
  else
    SetTopRow(top_row_ - lines);
  m.handled = true;
}

}  // namespace quillbox
