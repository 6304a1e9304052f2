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
constexpr int kTwipsOfPoint = 20;
constexpr int kPadding = 60, kTightPadding = 20;  // twips between a text and the lines beside it

// 0, 1, ... up to `count`, as far as they precede `numbers`, which may hold them already.
void PutBefore(std::vector<int>& numbers, int count) {
  std::vector<int> missing(static_cast<size_t>(std::clamp(numbers.front(), 0, count)));
  std::iota(missing.begin(), missing.end(), 0);
  numbers.insert(numbers.begin(), missing.begin(), missing.end());
}

wp::TParAlign AlignmentOf(TAlignment align) {
  return align == taRightJustify ? wp::paralRight : align == taCenter ? wp::paralCenter : wp::paralLeft;
}

// Where the page is too narrow for the columns, the letters are smaller and the widest columns give way: those that
// would break a word only when all others have done so and the texts have moved up to the lines.
class TableMaker {
 public:
  TableMaker(TAdvStringGrid& grid, const std::vector<int>& columns, const std::vector<int>& rows)
      : grid_(grid), columns_(columns) {
    for (const int col : columns) widths_.push_back(grid.GetColWidth(col));
    if (Total() <= kPageWidth) return;
    points_ = kSmallPoints;
    if (Total() <= kWidthForSmall) return;
    std::vector<int> words;
    for (const int col : columns) words.push_back(LongestWord(col, rows));
    const auto whole_words = [&](size_t i) { return WidthFor(words[i]); };
    Narrow(whole_words);
    if (Total() <= kWidthForSmall) return;
    padding_ = kTightPadding;
    Narrow(whole_words);
    Narrow([](size_t) { return 0; });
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

  template <class Least>
  void Narrow(Least least) {
    for (int widest = *std::ranges::max_element(widths_); Total() > kWidthForSmall && widest > kNarrowest; --widest)
      for (size_t i = 0; i < widths_.size(); ++i) widths_[i] = std::min(widths_[i], std::max(widest, least(i)));
  }

  bool Spans(int col, int next, int row) const {
    const TGridRect span = grid_.CellSpan(col, row);
    return span.left == col && span.right >= next;
  }

  std::string TextOf(int real, int row) const {
    std::string text;
    grid_.GetCheckCellText(real, row, text);
    return CellTextKind(text, grid_.EnableHTML) == TextKind::Html ? grid_.PlainCellText(real, row) : text;
  }

  // For a word of so many twips.
  int WidthFor(int word) const {
    constexpr int kNarrowPage = 9'000;  // twips between the margins of A4 paper
    return (word + 2 * padding_ + kTwipsOfPoint) * kWidthForSmall / kNarrowPage + 1;
  }

  // In twips. Cells that span columns have more room than theirs.
  int LongestWord(int col, const std::vector<int>& rows) const {
    constexpr int kFine = 100;  // a height in which widths are exact
    TFont font("Arial", wp::WPDefaultFontSize);
    font.SetHeight(-kFine);
    int widest = 0;
    for (const int row : rows) {
      if (Spans(col, col + 1, row)) continue;
      font.SetStyle(row < grid_.GetFixedRows() ? fsBold : TFontStyles{});
      const std::string text = TextOf(grid_.RealColumn(col), row);
      for (size_t start = 0, end = 0; end < text.size(); start = end + 1) {
        end = std::min(text.find_first_of(" \r\n", start), text.size());
        widest = std::max(widest, font.Metrics().Width(std::string_view(text).substr(start, end - start)));
      }
    }
    return widest * kSmallPoints * kTwipsOfPoint / kFine;
  }

  wp::TParProps Cell(int col, int row, int width) const {
    const int real = grid_.RealColumn(col);
    std::string text = TextOf(real, row);
    KeepTextFromComputing(text);  // spreadsheets take this table, too
    wp::TParProps cell;
    cell.Text = AnsiToUtf16(WithLineBreaks(text, "\n"));
    std::replace_if(
        cell.Text.begin(), cell.Text.end(), [](char16_t c) { return c < u' ' && c != wp::kLineBreak; }, u' ');
    cell.Attr.Size = static_cast<std::uint8_t>(points_);
    cell.Attr.Style.Set(wp::afsBold, row < grid_.GetFixedRows());
    cell.Align = AlignmentOf(grid_.GetCellAlignment(real, row).horizontal);
    cell.IndentLeft = cell.IndentRight = padding_;
    cell.Borders.BrdLines = wp::kBorderSides | wp::BorderSet{wp::Border::On};
    cell.CellWidth = width;
    return cell;
  }

  TAdvStringGrid& grid_;
  const std::vector<int>& columns_;
  std::vector<int> widths_;  // pixels
  int points_ = wp::WPDefaultFontSize;
  int padding_ = kPadding;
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
  const TableMaker maker(grid, columns, rows);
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
