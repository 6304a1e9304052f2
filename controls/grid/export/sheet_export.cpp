#include <xlsxwriter.h>

#include <algorithm>
#include <future>
#include <map>

#include "controls/grid/adv_util.h"
#include "controls/grid/export/exports.h"
#include "controls/grid/export/line_writer.h"
#include "controls/grid/parts.h"
#include "controls/grid/workbook/package.h"
#include "controls/grid/workbook/put_sheet.h"
#include "controls/grid/workbook/workbook_check.h"
#include "platform/base/ansi.h"
#include "platform/base/dates.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/base/text_tools.h"

namespace quillbox {
namespace {

void Check(lxw_error error, const std::string& file_name) {
  if (error == LXW_NO_ERROR) return;
  throw EAdvGridError("Cannot write the workbook " + file_name + ": " + lxw_strerror(error));
}

// Numbers become numbers that can be computed with, unless that changed how they read:
// a number with leading zeros is a name, "1,5" may be a list and "1." the start of one,
// and 15 digits are all that a sheet keeps.
// `picture` is the sheet's format that shows it with the same decimals.
bool ReadNumber(std::string text, double& value, std::string& picture) {
  text = std::string(Trimmed(text));  // results stand in line
  const bool percent = text.size() > 1 && text.back() == '%';
  if (percent) text.pop_back();
  if (NumberTypeOf(text) == NumberType::Other || !ThousandsGrouped(text) || !IsDigit(text.back())) return false;
  const std::string plain = ExtractNumberText(text);
  const size_t first = plain.find_first_not_of('-');
  const auto digits = std::count_if(plain.begin(), plain.end(), IsDigit);
  if (first == std::string::npos || digits == 0 || digits > 15) return false;
  if (plain[first] == '0' && first + 1 < plain.size() && IsDigit(plain[first + 1])) return false;
  int code = 0;
  value = Val(plain, code);
  if (percent) value /= 100;
  const size_t point = plain.find('.');
  picture = text.find(Formats().thousand_separator) == std::string::npos ? "0" : "#,##0";
  if (point != std::string::npos) picture += "." + std::string(plain.size() - point - 1, '0');
  if (percent) picture += '%';
  return code == 0;
}

constexpr char kDatePicture[] = "date";
constexpr int kShortDate = 14;  // the sheets' own format that follows the reader's country

struct CellLook {
  std::string picture;  // of a number
  bool bold = false;
  TAlignment alignment = taLeftJustify;
  // NOLINTNEXTLINE(modernize-use-nullptr): it sees a 0 in the comparison that the compiler makes
  auto operator<=>(const CellLook&) const = default;
};

// In the columns that are sorted by date. Sheets count the days as we do, but only from March 1900 on.
bool ReadDate(const std::string& text, double& value) {
  constexpr int kFirstDay = 61;
  return TryStrToDate(text, value) && value >= kFirstDay;
}

bool HoldsDates(TAdvStringGrid& grid, int real_col) {
  TSortStyle style = ssAutoDetect;
  std::string prefix, suffix;
  grid.DoGetFormat(real_col, style, prefix, suffix);
  return style == ssDateTime || style == ssDateDMY || style == ssDateMDY;
}

// The reader sees where a text was too long for a cell.
std::string CellString(const std::string& text) {
  constexpr size_t kLongest = 32767;
  std::string lines = WithLineBreaks(text, "\n");
  if (lines.size() > kLongest) {
    const std::string mark =
        " [cut off: " + IntToStr(static_cast<std::int64_t>(lines.size())) + " characters in all]";
    lines.replace(kLongest - mark.size(), std::string::npos, mark);
  }
  return AnsiToUtf8(lines);
}

void RequireRoom(int count, int most, const std::string& what) {
  if (count <= most) return;
  throw EAdvGridError(
      Format("A workbook holds at most %d %s, and this table has %d. Save it as delimited text instead.",
             {most, what, count}));
}

class Workbook {
 public:
  explicit Workbook(const std::string& path) {
    lxw_workbook_options options{};
    options.constant_memory = LXW_TRUE;  // rows go to the disk as they are written
    options.tmpdir = work_folder_.data();
    book_ = workbook_new_opt(path.c_str(), &options);
    if (!book_) throw EAdvGridError("Cannot Create file " + path);
  }
  // One that is given up is not packed first: that takes as long as filling it did.
  ~Workbook() {
    if (!book_) return;
    for (lxw_sheet* sheet = STAILQ_FIRST(book_->sheets); sheet; sheet = STAILQ_NEXT(sheet, list_pointers))
      if (FILE* rows = std::exchange(sheet->u.worksheet->optimize_tmpfile, nullptr)) std::fclose(rows);
    lxw_workbook_free(book_);
  }
  lxw_workbook* operator*() const { return book_; }
  lxw_workbook* Release() { return std::exchange(book_, nullptr); }

  lxw_format* Format(const CellLook& look) {
    if (look == CellLook{}) return nullptr;
    lxw_format*& format = formats_[look];
    if (format) return format;
    format = workbook_add_format(book_);
    if (look.picture == kDatePicture)
      format_set_num_format_index(format, kShortDate);
    else if (!look.picture.empty())
      format_set_num_format(format, look.picture.c_str());
    if (look.bold) format_set_bold(format);
    if (look.alignment == taRightJustify) format_set_align(format, LXW_ALIGN_RIGHT);
    if (look.alignment == taCenter) format_set_align(format, LXW_ALIGN_CENTER);
    return format;
  }

 private:
  std::string work_folder_ = NameToSystem(TempFolder());
  std::map<CellLook, lxw_format*> formats_;
  lxw_workbook* book_;
};

// One for each line, and an empty one.
int TitleRows(const TAdvStringGrid& grid) {
  return grid.SaveTitle.empty() ? 0 : LineCount(grid.SaveTitle, true) + 1;
}

SheetExtent ExtentOf(const TAdvStringGrid& grid) {
  return {grid.GetColCount() - (grid.SaveFixedCells ? 0 : grid.GetFixedCols()),
          grid.GetRowCount() - (grid.SaveFixedCells ? 0 : grid.GetFixedRows()) + TitleRows(grid)};
}

bool StandsOverNumber(TAdvStringGrid& grid, int real_col) {
  const int row = grid.GetFixedRows();
  std::string text, picture;
  double number = 0;
  if (row < grid.GetRowCount() && !grid.TextColumns.contains(real_col)) grid.GetCheckCellText(real_col, row, text);
  return !text.empty() && ReadNumber(text, number, picture);
}

// Gives the number of cells written.
std::int64_t Fill(TAdvStringGrid& grid, Workbook& book, const std::string& sheet_name,
                  const std::string& file_name) {
  lxw_worksheet* sheet =
      workbook_add_worksheet(*book, sheet_name.empty() ? nullptr : AnsiToUtf8(sheet_name).c_str());
  if (!sheet) throw EAdvGridError("A sheet cannot be named \"" + sheet_name + "\"");
  const int first_col = grid.SaveFixedCells ? 0 : grid.GetFixedCols();
  const int first_row = grid.SaveFixedCells ? 0 : grid.GetFixedRows();
  constexpr int kMostColumns = 16384, kMostRows = 1048576;
  const int title_rows = TitleRows(grid);
  RequireRoom(ExtentOf(grid).cols, kMostColumns, "columns");
  RequireRoom(ExtentOf(grid).rows, kMostRows, "rows");
  std::int64_t cells = 0;
  std::string title = grid.SaveTitle;
  for (lxw_row_t line = 0; !title.empty(); ++line) {
    const std::string text = CellString(TakeFirstLine(title, true));
    if (text.empty()) continue;
    ++cells;
    Check(worksheet_write_string(sheet, line, 0, text.c_str(), book.Format({{}, line == 0})), file_name);
  }
  std::vector<bool> dates;
  for (int col = first_col; col < grid.GetColCount(); ++col) {
    const auto place = static_cast<lxw_col_t>(col - first_col);
    dates.push_back(HoldsDates(grid, grid.RealColumn(col)));
    Check(worksheet_set_column_pixels(sheet, place, place, static_cast<unsigned>(grid.GetColWidth(col)), nullptr),
          file_name);
  }
  for (int row = first_row; row < grid.GetRowCount(); ++row) {
    const bool heading = row < grid.GetFixedRows();
    const auto line = static_cast<lxw_row_t>(row - first_row + title_rows);
    for (int col = first_col; col < grid.GetColCount(); ++col) {
      const auto place = static_cast<lxw_col_t>(col - first_col);
      const int real = grid.RealColumn(col);
      std::string text;
      grid.GetCheckCellText(real, row, text);
      if (text.empty()) continue;
      CellLook look{{}, heading, grid.GetCellAlignment(real, row).horizontal};
      const bool stays_text = heading || grid.TextColumns.contains(real);
      double number = 0;
      if (!stays_text && dates[place] && ReadDate(text, number)) {
        look.picture = kDatePicture;
      } else if (stays_text || !ReadNumber(text, number, look.picture)) {
        if (text[0] == '\0') continue;
        ++cells;
        if (heading && look.alignment == taLeftJustify && StandsOverNumber(grid, real))
          look.alignment = taRightJustify;
        Check(worksheet_write_string(sheet, line, place, CellString(text).c_str(), book.Format(look)), file_name);
        continue;
      }
      ++cells;
      if (look.alignment == taRightJustify) look.alignment = taLeftJustify;  // numbers stand there by themselves
      Check(worksheet_write_number(sheet, line, place, number, book.Format(look)), file_name);
    }
  }
  if (grid.SaveFixedCells) {
    worksheet_freeze_panes(sheet, static_cast<lxw_row_t>(grid.GetFixedRows() + title_rows),
                           static_cast<lxw_col_t>(grid.GetFixedCols()));
  }
  return cells;
}

// Ends the workbook and gives the bytes of its file, which is removed. None when they are not whole.
std::string Pack(lxw_workbook* book, const std::string& temporary, std::int64_t cells) {
  const ScopeExit tidy([&] { DeleteFile(temporary); });
  if (workbook_close(book) != LXW_NO_ERROR) return {};
  std::string bytes = ReadFile(temporary);
  if (!WorkbookIsWhole(bytes, cells)) return {};
  return bytes;
}

// Packing is one long call of the library, so it has a thread of its own. When OnFileProgress raises
// meanwhile, it is left to end unobserved; only the program's end waits for it.
std::string AwaitPacking(TAdvStringGrid& grid, std::future<std::string> packing) {
  static std::future<void> given_up;
  constexpr std::chrono::milliseconds kPause(20);
  try {
    do {
      if (grid.OnFileProgress) grid.OnFileProgress(&grid, 100);
    } while (packing.wait_for(kPause) != std::future_status::ready);
  } catch (...) {
    given_up = std::async(std::launch::async, [earlier = std::move(given_up), last = std::move(packing)]() mutable {
      earlier = {};
      last = {};
    });
    throw;
  }
  return packing.get();
}

std::string Joined(const std::string& file_name, std::string single, SheetExtent extent) {
  try {
    return WorkbookWithSheet(ReadFile(file_name), std::move(single), extent);
  } catch (const EWorkbookError& error) {
    throw EAdvGridError("The sheet cannot be put into the workbook " + file_name + ": " + error.Message() +
                        ". Choose another file.");
  }
}

}  // namespace

void WriteWorkbook(TAdvStringGrid& grid, const std::string& file_name, const std::string& sheet_name) {
  const WaitCursor wait;
  RequireWritable(file_name);
  const std::string temporary = TempFileName("grid", ".xlsx");
  Workbook book(NameToSystem(temporary));
  const std::int64_t cells = Fill(grid, book, sheet_name, file_name);
  std::string bytes = AwaitPacking(grid, std::async(std::launch::async, Pack, book.Release(), temporary, cells));
  if (bytes.empty())
    throw EAdvGridError("Cannot write the workbook " + file_name + ": there is too little room in the folder " +
                        TempFolder() + ". Make room there and try again.");
  if (!sheet_name.empty() && FileExists(file_name)) bytes = Joined(file_name, std::move(bytes), ExtentOf(grid));
  SaveFile(file_name, bytes);
}

}  // namespace quillbox
