#include "controls/grid/painting/measure.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "controls/grid/adv_util.h"
#include "controls/grid/parts.h"

namespace quillbox {

// ---- The size of one cell's text ----

TSize CellPainter::TextExtent(ShownCol shown, int row, bool wrap_to_cell) {
  const int col = grid_.RealColumn(shown.value);
  TCanvas& canvas = grid_.Canvas();
  TFont& font = canvas.Font();
  TGridDrawState state = 0;
  TAlignment halign;
  TVAlignment valign;
  Colors(shown.value, row, state, false, true, true, canvas.Brush(), font, halign, valign);
  ZoomFont(grid_, font);

  std::string text = grid_.ShownText(col, row);
  const int across = 2 * grid_.TextOffset.x, down = 2 * grid_.TextOffset.y;
  const TextKind kind = CellTextKind(text, grid_.EnableHTML);
  if (kind == TextKind::Html) {
    HtmlRequest request = RequestWithPictures(grid_);
    request.measure_only = true;
    request.selected = true;
    const HtmlResult size = DrawHtml(canvas, text, {0, 0, 65535, 65535}, request);
    return {size.width + across + 2, size.height + down + 2};
  }
  if (kind == TextKind::RichText) {
    const int room = wrap_to_cell ? std::max(1, grid_.GetMergedCellSize(col, row).x - across - 2) : 0;
    const TSize size = PartsOf(grid_).rich_text.Measure(text, room);
    return {size.cx + across, size.cy + down};
  }
  if (wrap_to_cell) {
    const TRect cell = grid_.GetMergedCellRect(col, row);
    TRect measured = cell.Inflated(-grid_.TextOffset.x - 1, -grid_.TextOffset.y - 1);
    canvas.DrawText(text, measured, dtEditControl | dtCalcRect | dtWordBreak | dtNoPrefix);
    return {measured.Width() + across, measured.Height() + down};
  }
  const bool shorten_url = kind == TextKind::Plain && grid_.URLShow && !grid_.URLFull;
  const FontMetrics& metrics = font.Metrics();
  int widest = 0, lines = 0;
  do {
    std::string line = grid_.Multilinecells ? TakeFirstLine(text, true) : std::exchange(text, {});
    if (shorten_url && IsURL(line)) StripURLPrefix(line);
    widest = std::max(widest, metrics.Width(line));
    ++lines;
  } while (!text.empty());
  int angle = 0;
  if (grid_.GetRotatedAngle(col, row, angle)) {
    const double radians = angle * std::numbers::pi / 180, height = metrics.height * lines;
    const auto part = [](double value) { return std::abs(static_cast<int>(value)); };
    return {part(std::cos(radians) * widest) + part(std::sin(radians) * height) + 12,
            part(std::sin(radians) * widest) + part(std::cos(radians) * height) + 12};
  }
  return {widest + across, metrics.height * lines + down};
}

// ---- Fitting ----

namespace {
constexpr int kSortMark = 14;  // beside the text of a heading that can be clicked
}  // namespace

void GridMeasure::FitColumn(ShownCol shown, bool grow_only) {
  const int col = grid_.RealColumn(shown.value);
  const int line = 2 * grid_.GetGridLineWidth() + 2;
  int widest = 0;
  for (int row = 0; row < grid_.GetRowCount(); ++row) {
    if (grid_.IsMergedAcross(col, row)) continue;
    int width = PartsOf(grid_).painter.TextExtent(shown, row, false).cx;
    if (const TCellGraphic* graphic = grid_.GetCellGraphicObject(col, row)) {
      const int beside = grid_.GetCellGraphicSize(col, row).x;
      width = graphic->CellVAlign == vaFull ? beside - line - grid_.TextOffset.x : width + beside;
    }
    if (grid_.SortSettings.Show && row == grid_.SortSettings.GetRow()) width += kSortMark;
    widest = std::max(widest, width);
  }
  int width = widest + grid_.TextOffset.x + line;
  if (grow_only && grid_.GetColWidth(shown.value) >= width) return;
  grid_.ColumnAutoSized(col, width);
  grid_.SetColWidth(shown.value, LimitValue(width, grid_.MinColWidth, grid_.MaxColWidth));
}

void GridMeasure::FitRow(int row, bool grow_only) {
  const int line = 2 * grid_.GetGridLineWidth();
  int highest = 0;
  for (ShownCol shown(0); shown.value < grid_.GetColCount(); ++shown) {
    const int col = grid_.RealColumn(shown.value);
    if (grid_.IsMergedDown(col, row)) continue;
    int height = PartsOf(grid_).painter.TextExtent(shown, row, grid_.WordWrap).cy;
    if (const TCellGraphic* graphic = grid_.GetCellGraphicObject(col, row)) {
      const int above = grid_.GetCellGraphicSize(col, row).y;
      height = graphic->CellVAlign == vaFull ? above - line - 2 - grid_.TextOffset.y : height + above;
    }
    highest = std::max(highest, height);
  }
  const int height = highest + grid_.TextOffset.y + line;
  if (grow_only && grid_.GetRowHeight(row) >= height) return;
  grid_.SetRowHeight(row, LimitValue(height, grid_.MinRowHeight, grid_.MaxRowHeight));
}

int GridMeasure::HeightForLines(int lines, int extra) const {
  TFont font;
  font.Assign(grid_.Font());
  ZoomFont(grid_, font);
  const int height = font.Metrics().height;
  return LimitValue(lines * (height + height / 4) + extra, grid_.MinRowHeight, grid_.MaxRowHeight);
}

int GridMeasure::ColumnTextWidth(ShownCol shown) {
  size_t longest = 0;
  for (int row = 0; row < grid_.GetRowCount(); ++row) {
    std::string text;
    grid_.GetCheckCellText(grid_.RealColumn(shown.value), row, text);
    while (!text.empty()) longest = std::max(longest, TakeFirstLine(text, grid_.Multilinecells).size());
  }
  return static_cast<int>(longest);
}

int GridMeasure::RowLineCount(int row) const {
  int lines = 1;
  if (!grid_.Multilinecells) return lines;
  for (int col = 0; col < grid_.GetColCount(); ++col) {
    lines = std::max(lines, LineCount(grid_.GetCellText(grid_.RealColumn(col), row), true));
  }
  return lines;
}

// ---- Rotated texts ----

TPoint RotatedTextOrigin(const TRect& rect, int angle, TSize text, TAlignment halign, TVAlignment valign,
                         TPoint text_offset) {
  const double radians = angle * std::numbers::pi / 180;
  const auto part = [](double value) { return std::abs(static_cast<int>(value)); };
  const int f = part(std::cos(radians) * text.cx), e = part(std::sin(radians) * text.cy);
  const int d = part(std::sin(radians) * text.cx), c = part(std::cos(radians) * text.cy);
  const int right = rect.right - 2, bottom = rect.bottom - 2;

  int left = rect.left, top = rect.top;  // of the box around the turned text
  if (halign == taRightJustify) left = right - (e + f);
  if (halign == taCenter) left += (right - rect.left - (e + f)) / 2;
  if (valign == vtaBottom) top = bottom - (c + d);
  if (valign == vtaCenter) top += (bottom - rect.top - (c + d)) / 2;

  TPoint start{left + e, top};
  if (angle <= 90)
    start = {left, top + d};
  else if (angle <= 180)
    start = {left + f, top + c + d};
  else if (angle <= 270)
    start = {left + e + f, top + c};
  return start - text_offset;
}

}  // namespace quillbox
