#include "controls/grid/rich/rich_table.h"

#include <algorithm>
#include <numeric>

#include "controls/grid/adv_grid.h"
#include "controls/grid/adv_util.h"
#include "platform/base/ansi.h"
#include "wordproc/document/edit/append.h"
#include "wordproc/formats/formats.h"

namespace quillbox {
namespace {

constexpr size_t kMostColumns = 63;
constexpr size_t kMostCells = 20'000;
constexpr int kPageWidth = 640;  // pixels of the grid
constexpr int kSmallPoints = 8;
constexpr int kWidthForSmall = kPageWidth * wp::WPDefaultFontSize / kSmallPoints;
constexpr int kNarrowest = 40;
constexpr int kPadding = 60;  // twips between a text and the lines beside it

// 0, 1, ... up to `count`, as far as they precede `numbers`, which may hold them already.
void PutBefore(std::vector<int>& numbers, int count) {
  std::vector<int> missing(static_cast<size_t>(std::clamp(numbers.front(), 0, count)));
  std::iota(missing.begin(), missing.end(), 0);
  numbers.insert(numbers.begin(), missing.begin(), missing.end());
}

wp::TParAlign AlignmentOf(TAlignment align) {
  return align == taRightJustify ? wp::paralRight : align == taCenter ? wp::paralCenter : wp::paralLeft;
}

// Where the page is too narrow for the columns, the letters are smaller and the widest columns give way.
class TableMaker {
 public:
  TableMaker(TAdvStringGrid& grid, const std::vector<int>& columns) : grid_(grid), columns_(columns) {
    for (const int col : columns) widths_.push_back(grid.GetColWidth(col));
    if (Total() <= kPageWidth) return;
    points_ = kSmallPoints;
    for (int widest = *std::ranges::max_element(widths_); Total() > kWidthForSmall && widest > kNarrowest; --widest)
      for (int& width : widths_) width = std::min(width, widest);
  }

  std::vector<wp::TParProps> Row(int row) const {
    std::vector<wp::TParProps> cells;
    int left = 0, from = 0;
    for (size_t i = 0; i < columns_.size(); ++i) {
      const int col = columns_[i];
      for (left += widths_[i]; i + 1 < columns_.size() && Spans(col, columns_[i + 1], row); ++i)
        left += widths_[i + 1];
      const int right = wp::kRowWidth * left / std::max(Total(), 1);
      cells.push_back(Cell(col, row, std::max(right - from, 1)));
      from = right;
    }
    return cells;
  }

 private:
  int Total() const { return std::accumulate(widths_.begin(), widths_.end(), 0); }

  bool Spans(int col, int next, int row) const {
    const TGridRect span = grid_.CellSpan(col, row);
    return span.left == col && span.right >= next;
  }

  wp::TParProps Cell(int col, int row, int width) const {
    const int real = grid_.RealColumn(col);
    std::string text;
    grid_.GetCheckCellText(real, row, text);
    if (CellTextKind(text, grid_.EnableHTML) == TextKind::Html) text = grid_.PlainCellText(real, row);
    KeepTextFromComputing(text);  // spreadsheets take this table, too
    wp::TParProps cell;
    cell.Text = AnsiToUtf16(WithLineBreaks(text, "\n"));
    std::replace_if(
        cell.Text.begin(), cell.Text.end(), [](char16_t c) { return c < u' ' && c != wp::kLineBreak; }, u' ');
    cell.Attr.Size = static_cast<std::uint8_t>(points_);
    cell.Attr.Style.Set(wp::afsBold, row < grid_.GetFixedRows());
    cell.Align = AlignmentOf(grid_.GetCellAlignment(real, row).horizontal);
    cell.IndentLeft = cell.IndentRight = kPadding;
    cell.Borders.BrdLines = wp::kBorderSides | wp::BorderSet{wp::Border::On};
    cell.CellWidth = width;
    return cell;
  }

  TAdvStringGrid& grid_;
  const std::vector<int>& columns_;
  std::vector<int> widths_;  // pixels
  int points_ = wp::WPDefaultFontSize;
};

}  // namespace

std::string RichTable(TAdvStringGrid& grid, const TGridRect& shown, std::vector<int> rows) {
  if (rows.empty() || (shown.left == shown.right && rows.size() == 1)) return {};
  std::vector<int> columns(static_cast<size_t>(shown.right - shown.left + 1));
  std::iota(columns.begin(), columns.end(), shown.left);
  PutBefore(columns, grid.GetFixedCols());
  PutBefore(rows, grid.GetFixedRows());
  if (columns.size() < 2 || columns.size() > kMostColumns || columns.size() * rows.size() > kMostCells) return {};

  wp::RegisterFormats();
  wp::TWPRTFText text;
  text.Header.StoreOptions.Add(wp::soNoNULLChar);
  text.Header.Page.LeftMargin = text.Header.Page.RightMargin =
      wp::kTwipsPerInch;  // the table is as wide as the text
  const TableMaker maker(grid, columns);
  wp::TWPParRecord* last = text.FirstPar();
  for (const int row : rows) {
    std::vector<wp::TParProps> cells = maker.Row(row);
    last = &wp::AppendTableRow(text, *last, cells, {.exact_widths = true});
  }
  TMemoryStream rtf;
  text.Io.TextSaveFormat = "RTF";
  return text.Io.SaveToStream(rtf) == wp::IoResult::Ok ? std::string(rtf.Text()) : std::string();
}

}  // namespace quillbox
