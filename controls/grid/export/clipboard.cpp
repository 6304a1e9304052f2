#include "controls/grid/export/clipboard.h"

#include <algorithm>
#include <random>

#include "controls/grid/adv_util.h"
#include "controls/grid/markup/html_markup.h"
#include "controls/grid/parts.h"
#include "controls/grid/rich/rich_table.h"
#include "controls/grid/update_lock.h"
#include "platform/ui/clipboard.h"

namespace quillbox {

namespace {
const char* const kCells = "TAdvStringGrid Cells";
const char* const kRichText = "Rich Text Format";
const char* const kTexts = "TAdvStringGrid Texts";
constexpr std::string_view kBreaks = "\t\r\n", kMasks = "\x1C\x1D\x1E";

void Translate(std::string& text, std::string_view from, std::string_view to) {
  for (size_t i = 0; i < from.size(); ++i) std::replace(text.begin(), text.end(), from[i], to[i]);
}

// Breaks inside a cell would move all that follows into other columns of a spreadsheet. So would a quotation mark
// at its beginning or without a second one, which begins a text with tabs there. Others stay as a letter or article
// needs them.
std::string AsOneCell(std::string text) {
  text = WithLineBreaks(text, " ");
  Translate(text, "\t", " ");
  const bool begins_text = text.starts_with('"') || std::count(text.begin(), text.end(), '"') % 2 == 1;
  return begins_text ? QuoteForCSV(text) : text;
}

// Takes the text of several lines between quotes that begins at `start`, if there is one.
bool ReadQuotedLines(const std::string& text, size_t start, size_t& end, std::string& value) {
  if (start >= text.size() || text[start] != '"') return false;
  std::string inside;
  size_t place = start + 1;
  for (; place < text.size() && (text[place] != '"' || text[place + 1] == '"'); ++place) {
    inside += text[place];
    if (text[place] == '"') ++place;
  }
  const bool closed =
      place + 1 == text.size() || (place < text.size() && kBreaks.find(text[place + 1]) != kBreaks.npos);
  if (!closed || inside.find_first_of("\r\n") == std::string::npos) return false;
  end = place + 1;
  value = WithLineBreaks(inside, "\r\n");
  return true;
}
}  // namespace

GridClipboard::GridClipboard(TAdvStringGrid& grid)
    : grid_(grid), id_(static_cast<int>(std::random_device{}() & 0x7FFFFFFF)) {}

bool GridClipboard::MayChange(int shown_col, int row) const {
  return grid_.Navigation.AllowClipboardAlways || grid_.CanEditCell(grid_.RealColumn(shown_col), row);
}

void GridClipboard::TellChanged(const TGridRect& shown) {
  grid_.CellsChanged({grid_.RealColumn(shown.left), shown.top, grid_.RealColumn(shown.right), shown.bottom});
}

// ---- Copy and cut ----

// Cells parted by TAB; rows end with CR LF unless there is only one.
std::string GridClipboard::TextOf(const TGridRect& rect, Breaks breaks) const {
  const bool one_cell = rect.left == rect.right && rect.top == rect.bottom;
  std::string result;
  for (const int row : RowsOf(rect)) {
    for (int col = rect.left; col <= rect.right; ++col) {
      if (col > rect.left) result += '\t';
      std::string text;
      grid_.GetCheckCellText(grid_.RealColumn(col), row, text);
      const bool tags = CellTextKind(text, grid_.EnableHTML) == TextKind::Html;
      if (tags && !grid_.Navigation.CopyHTMLTagsToClipboard) text = StripHtml(text);
      if (breaks == Breaks::Masked) {
        Translate(text, kBreaks, kMasks);
      } else {
        KeepTextFromComputing(text);
        if (grid_.ClipboardQuotesMultiline && LineCount(text, true) > 1)
          text = QuoteForCSV(text);
        else if (!one_cell)
          text = AsOneCell(std::move(text));
      }
      result += text;
    }
    if (rect.bottom > rect.top) result += "\r\n";
  }
  return result;
}

std::vector<int> GridClipboard::RowsOf(const TGridRect& rect) const {
  std::vector<int> rows;
  for (int row = rect.top; row <= rect.bottom; ++row) {
    if (!grid_.MouseActions.DisjunctRowSelect || grid_.IsRowSelected(row)) rows.push_back(row);
  }
  return rows;
}

bool GridClipboard::HasProperties(const TGridRect& rect) const {
  for (const int row : RowsOf(rect)) {
    for (int col = rect.left; col <= rect.right; ++col) {
      if (grid_.HasCellProperties(grid_.RealColumn(col), row)) return true;
    }
  }
  return false;
}

bool GridClipboard::CopyRect(const TGridRect& rect) {
  TClipboard::Content content;
  content.text = TextOf(rect, Breaks::Plain);
  // With nothing to copy, what the user has there stays.
  if (content.text.empty() && !(grid_.Navigation.AllowFmtClipboard && HasProperties(rect))) return false;
  if (std::string masked = TextOf(rect, Breaks::Masked); masked != content.text)
    content.formats[kTexts] = std::move(masked);
  const std::string first = grid_.GetCellText(grid_.RealColumn(rect.left), rect.top);
  if (grid_.Navigation.AllowRTFClipboard && CellTextKind(first, false) == TextKind::RichText) {
    content.formats[kRichText] = first;
  } else if (grid_.Navigation.CopyTable) {
    if (std::string table = RichTable(grid_, rect, RowsOf(rect)); !table.empty())
      content.formats[kRichText] = std::move(table);
  }
  if (grid_.Navigation.AllowFmtClipboard) {
    TMemoryStream cells;
    if (grid_.MouseActions.DisjunctRowSelect)
      WriteRowsStream(grid_, RowsOf(rect), id_, cells);
    else
      WriteCellStream(grid_, rect, id_, cells);
    content.formats[kCells] = std::string(cells.Text());
  }
  Clipboard().Set(content);
  copied_from_ = {rect.left, rect.top};
  return true;
}

bool GridClipboard::CopySelection() {
  const TGridRect all{0, 0, grid_.GetColCount() - 1, grid_.GetRowCount() - 1};
  const TGridRect rect = grid_.MouseActions.DisjunctRowSelect ? all : grid_.GetSelection();
  return all.Contains(rect.left, rect.top) && all.Contains(rect.right, rect.bottom) && CopyRect(rect);
}

void GridClipboard::Copy() {
  if (CopySelection()) was_copy_ = true;
}

void GridClipboard::Cut() {
  if (!CopySelection()) return;
  was_copy_ = false;
  if (grid_.MouseActions.DisjunctRowSelect) {
    for (int row = grid_.GetFixedRows(); row < grid_.GetRowCount(); ++row) {
      if (grid_.IsRowSelected(row)) grid_.ClearRows(row, 1);
    }
    return;
  }
  const TGridRect rect = grid_.GetSelection();
  for (int row = rect.top; row <= std::min(rect.bottom, grid_.GetRowCount() - 1); ++row) {
    for (int col = rect.left; col <= std::min(rect.right, grid_.GetColCount() - 1); ++col) {
      if (!MayChange(col, row)) continue;
      const int real = grid_.RealColumn(col);
      grid_.SetCellText(real, row, "");
      if (grid_.Navigation.AllowFmtClipboard) grid_.FreeCellProperties(real, row, real, row);
    }
  }
  TellChanged(rect);
}

// ---- Paste ----

void GridClipboard::Paste() {
  const TGridRect selection = grid_.GetSelection();
  const UpdateLock lock(grid_);
  values_ = 0;
  PasteAt(ShownCol(selection.left), selection.top);
  if (!grid_.Navigation.AllowSmartClipboard || values_ == 0) return;
  FillSelection(selection);
  TellChanged(selection);
}

int GridClipboard::PasteAt(ShownCol col, int row) {
  TClipboard& clipboard = Clipboard();
  if (grid_.Navigation.AllowFmtClipboard && clipboard.HasFormat(kCells)) {
    TMemoryStream stream(clipboard.GetFormat(kCells));
    const CellStreamHeader header = ReadCellStream(grid_, {col.value, row}, stream);
    const TGridRect pasted{col.value, row, col.value + header.columns - 1, row + header.rows - 1};
    grid_.CellsPasted(header.id == id_ ? copied_from_ : TGridCoord{}, pasted, was_copy_);
    TellChanged(pasted);
    return 0;
  }
  if (grid_.Navigation.AllowRTFClipboard && clipboard.HasFormat(kRichText)) {
    if (MayChange(col.value, row)) {
      grid_.SetCellText(grid_.RealColumn(col.value), row, clipboard.GetFormat(kRichText));
      TellChanged({col.value, row, col.value, row});
    }
    return 0;
  }
  if (clipboard.HasFormat(kTexts)) return PasteFields(col, row, clipboard.GetFormat(kTexts), Breaks::Masked);
  return clipboard.HasText() ? PasteText(col, row, clipboard.GetText()) : 0;
}

int GridClipboard::PasteText(ShownCol col, int row, const std::string& text) {
  return PasteFields(col, row, text, Breaks::Plain);
}

int GridClipboard::PasteFields(ShownCol first_col, int first_row, const std::string& text, Breaks breaks) {
  const bool allowed =
      grid_.HasOption(goEditing) || grid_.Navigation.AllowClipboardAlways || grid_.MouseActions.RangeSelectAndEdit;
  if (first_col.value < 0 || first_row < 0 || !allowed) return 0;
  // Programs that end their lines with LF alone have no other line ends.
  const char line_end = text.find('\r') == std::string::npos ? '\n' : '\r';
  int fields = 0, col = first_col.value, row = first_row, last_col = col;
  for (size_t start = 0; start <= text.size();) {
    size_t end = std::min(text.find_first_of(std::string{'\t', line_end}, start), text.size());
    std::string value = text.substr(start, end - start);
    if (breaks == Breaks::Masked)
      Translate(value, kMasks, kBreaks);
    else if (grid_.ClipboardQuotesMultiline && !ReadQuotedLines(text, start, end, value))
      value = LFToCRLF(value);
    ++fields;
    const bool nothing_left = end == text.size() && value.empty();
    if (!nothing_left) {
      values_ = fields;
      if (col >= grid_.GetColCount() && grid_.Navigation.AllowClipboardColGrow) grid_.SetColCount(col + 1);
      if (row >= grid_.GetRowCount() && grid_.Navigation.AllowClipboardRowGrow) grid_.SetRowCount(row + 1);
      if (col < grid_.GetColCount() && row < grid_.GetRowCount() && MayChange(col, row)) {
        bool allow = true;
        const int real = grid_.RealColumn(col);
        if (grid_.OnClipboardBeforePasteCell) grid_.OnClipboardBeforePasteCell(&grid_, real, row, value, allow);
        if (allow) grid_.SetDisplayCellText(col, row, value);
      }
      last_col = std::max(last_col, col);
    }
    if (end == text.size()) {
      if (nothing_left && row > first_row && col == first_col.value) --row;  // the last line end begins no row
      break;
    }
    start = end + 1;
    if (text[end] == '\t') {
      ++col;
    } else {
      if (line_end == '\r' && start < text.size() && text[start] == '\n') ++start;
      col = first_col.value;
      ++row;
    }
  }
  const TGridRect pasted{first_col.value, first_row, last_col, row};
  grid_.CellsPasted({}, pasted, was_copy_);
  TellChanged(pasted);
  return fields;
}

}  // namespace quillbox
