#include "controls/grid/adv_util.h"
#include "controls/grid/export/exports.h"
#include "controls/grid/export/line_writer.h"
#include "controls/grid/parts.h"
#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"

// Texts in columns of equal width, and texts parted by a character.
namespace quillbox {
namespace {

std::string Aligned(std::string line, TAlignment alignment, int width) {
  const auto wanted = static_cast<size_t>(width);
  if (alignment == taRightJustify && line.size() < wanted) line.insert(0, wanted - line.size(), ' ');
  while (alignment == taCenter && line.size() < wanted) line = " " + line + " ";
  return line;
}

// Its lines end with CR; where a cell has one line only, they follow each other.
std::string FixedText(TAdvStringGrid& grid, int real_col, int row) {
  std::string text;
  grid.GetCheckCellText(real_col, row, text);
  return WithLineBreaks(text, grid.Multilinecells ? "\r" : " ");
}

// Of each column. Row by row, since that is how cells are made and how a gauge follows them.
std::vector<int> LongestLines(TAdvStringGrid& grid) {
  std::vector<int> widths(static_cast<size_t>(grid.GetColCount()));
  for (int row = 0; row < grid.GetRowCount(); ++row) {
    for (int col = 0; col < grid.GetColCount(); ++col) {
      int& width = widths[static_cast<size_t>(col)];
      for (std::string text = FixedText(grid, grid.RealColumn(col), row); !text.empty();)
        width = std::max(width, static_cast<int>(TakeFirstLine(text, true).size()));
    }
  }
  return widths;
}

// Results are padded to stand in line on the screen.
void UnpadNumber(std::string& text) {
  const std::string_view trimmed = Trimmed(text);
  if (trimmed.empty() || trimmed.size() == text.size()) return;
  const std::string bare(trimmed);
  if (NumberTypeOf(bare.ends_with('%') ? bare.substr(0, bare.size() - 1) : bare) != NumberType::Other) text = bare;
}

}  // namespace

void WriteFixedText(TAdvStringGrid& grid, const std::string& file_name) {
  const WaitCursor wait;
  const std::vector<int> widths = LongestLines(grid);
  WriteLines(file_name, false, [&](LineWriter& file) {
    if (!grid.SaveTitle.empty()) file.Line(WithLineBreaks(grid.SaveTitle, "\r\n") + "\r\n");
    for (int row = 0; row < grid.GetRowCount(); ++row) {
      std::vector<std::string> lines(1);  // further ones for texts of several lines
      size_t start = 0;
      for (int col = 0; col < grid.GetColCount(); ++col) {
        const int real = grid.RealColumn(col), width = widths[static_cast<size_t>(col)];
        const TAlignment alignment = grid.GetCellAlignment(real, row).horizontal;
        std::string text = FixedText(grid, real, row);
        size_t number = 0;
        do {
          if (number == lines.size()) lines.emplace_back();
          lines[number].resize(std::max(lines[number].size(), start), ' ');
          lines[number] += Aligned(TakeFirstLine(text, grid.Multilinecells), alignment, width);
          ++number;
        } while (!text.empty());
        start += static_cast<size_t>(width) + 1;
        lines[0].resize(std::max(lines[0].size(), start), ' ');
      }
      for (const std::string& line : lines) file.Line(line);
    }
  });
}

void WriteDelimited(TAdvStringGrid& grid, const std::string& file_name, bool append) {
  const char delimiter = grid.Delimiter == '\0' ? ',' : grid.Delimiter;
  const bool all = grid.SaveFixedCells;
  const int first_col = all ? 0 : grid.GetFixedCols(), first_row = all ? 0 : grid.GetFixedRows();
  const int end_row = grid.GetRowCount() - (all ? 0 : static_cast<int>(grid.FixedFooters));
  const int end_col = grid.GetColCount() - (all ? 0 : static_cast<int>(grid.FixedRightCols)) +
                      (grid.SaveHiddenCells ? grid.HiddenColCount() : 0);

  const auto field = [&](int real, int row) {
    std::string text;
    grid.GetCheckCellText(real, row, text);
    UnpadNumber(text);
    if (grid.OemConvert) text = AnsiToOem(text);
    if (text.empty() && !grid.AlwaysQuotes) {
      return std::string(grid.TildeBreaks ? "^" : grid.QuoteEmptyCells ? "\"\"" : "");
    }
    if (grid.TildeBreaks) text = CRToTilde(text);
    const bool splits =
        !grid.TildeBreaks && text.find_first_of(std::string{delimiter, '\r', '\n', '"'}) != std::string::npos;
    return splits || grid.AlwaysQuotes ? QuoteForCSV(text) : text;
  };

  WriteLines(file_name, append, [&](LineWriter& file) {
    int reported = -1;
    for (int row = first_row; row < end_row; ++row) {
      std::string line;
      for (int col = first_col; col < end_col; ++col) {
        if (col > first_col) line += delimiter;
        line += field(grid.SaveHiddenCells ? col : grid.RealColumn(col), row);
      }
      file.Line(line);
      if (!grid.OnFileProgress) continue;
      const int last = grid.GetRowCount() - 1;
      const int progress = last == 0 ? 100 : static_cast<int>(Round(100.0L * row / last));
      if (progress != reported) grid.OnFileProgress(&grid, progress);
      reported = progress;
    }
  });
}

}  // namespace quillbox
