#include "controls/grid/adv_util.h"
#include "controls/grid/exports.h"
#include "controls/grid/line_writer.h"
#include "controls/grid/parts.h"
#include "platform/base/ansi.h"
#include "platform/base/numbers.h"

// Texts in columns of equal width, and texts parted by a character.
namespace quillbox {
namespace {

std::string Aligned(std::string line, TAlignment alignment, int width) {
  const auto wanted = static_cast<size_t>(width);
  if (alignment == taRightJustify && line.size() < wanted) line.insert(0, wanted - line.size(), ' ');
  while (alignment == taCenter && line.size() < wanted) line = " " + line + " ";
  return line;
}

}  // namespace

void WriteFixedText(TAdvStringGrid& grid, const std::string& file_name) {
  const WaitCursor wait;
  std::vector<int> widths;
  for (int col = 0; col < grid.GetColCount(); ++col) {
    widths.push_back(PartsOf(grid).measure.ColumnTextWidth(ShownCol(col)));
  }
  WriteLines(file_name, false, [&](LineWriter& file) {
    for (int row = 0; row < grid.GetRowCount(); ++row) {
      std::vector<std::string> lines(1);  // further ones for texts of several lines
      size_t start = 0;
      for (int col = 0; col < grid.GetColCount(); ++col) {
        const int real = grid.RealColumn(col), width = widths[static_cast<size_t>(col)];
        const TAlignment alignment = grid.GetCellAlignment(real, row).horizontal;
        std::string text;
        grid.GetCheckCellText(real, row, text);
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
    if (grid.OemConvert) text = AnsiToOem(text);
    if (text.empty() && !grid.AlwaysQuotes) {
      return std::string(grid.TildeBreaks ? "^" : grid.QuoteEmptyCells ? "\"\"" : "");
    }
    const bool splits = text.find_first_of(std::string{delimiter, '\r', '\n'}) != std::string::npos;
    if (splits && grid.TildeBreaks)
      text = CRToTilde(text);
    else if (splits)
      return QuoteForCSV(text);
    return grid.AlwaysQuotes ? "\"" + text + "\"" : text;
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
