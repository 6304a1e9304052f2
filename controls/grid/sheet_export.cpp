#include <xlsxwriter.h>

#include <algorithm>

#include "controls/grid/adv_util.h"
#include "controls/grid/exports.h"
#include "controls/grid/line_writer.h"
#include "controls/grid/parts.h"
#include "platform/base/ansi.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

void Check(lxw_error error, const std::string& file_name) {
  if (error == LXW_NO_ERROR) return;
  throw EAdvGridError("Cannot write the workbook " + file_name + ": " + lxw_strerror(error));
}

// Numbers become numbers that can be computed with, unless that changed how they read:
// a number with leading zeros is a name, "1,5" may be a list and "1." the start of one,
// and 15 digits are all that a sheet keeps.
bool ReadNumber(std::string text, double& value, bool& percent) {
  text.erase(0, text.find_first_not_of(' '));  // results stand in line
  percent = text.size() > 1 && text.back() == '%';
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
  return code == 0;
}

class Workbook {
 public:
  explicit Workbook(const std::string& path) {
    lxw_workbook_options options{};
    options.constant_memory = LXW_TRUE;  // rows go to the disk as they are written
    book_ = workbook_new_opt(path.c_str(), &options);
    if (!book_) throw EAdvGridError("Cannot Create file " + path);
  }
  ~Workbook() {
    if (book_) workbook_close(book_);
  }
  lxw_workbook* operator*() const { return book_; }
  lxw_error Close() { return workbook_close(std::exchange(book_, nullptr)); }

 private:
  lxw_workbook* book_;
};

void Fill(TAdvStringGrid& grid, Workbook& book, const std::string& sheet_name, const std::string& file_name) {
  lxw_worksheet* sheet =
      workbook_add_worksheet(*book, sheet_name.empty() ? nullptr : AnsiToUtf8(sheet_name).c_str());
  if (!sheet) throw EAdvGridError("A sheet cannot be named \"" + sheet_name + "\"");
  lxw_format* bold = workbook_add_format(*book);
  format_set_bold(bold);
  lxw_format* per_cent = workbook_add_format(*book);
  format_set_num_format(per_cent, "0.0%");

  const int first_col = grid.SaveFixedCells ? 0 : grid.GetFixedCols();
  const int first_row = grid.SaveFixedCells ? 0 : grid.GetFixedRows();
  for (int col = first_col; col < grid.GetColCount(); ++col) {
    const auto place = static_cast<lxw_col_t>(col - first_col);
    Check(worksheet_set_column_pixels(sheet, place, place, static_cast<unsigned>(grid.GetColWidth(col)), nullptr),
          file_name);
  }
  for (int row = first_row; row < grid.GetRowCount(); ++row) {
    const bool heading = row < grid.GetFixedRows();
    const auto line = static_cast<lxw_row_t>(row - first_row);
    for (int col = first_col; col < grid.GetColCount(); ++col) {
      const auto place = static_cast<lxw_col_t>(col - first_col);
      std::string text;
      grid.GetCheckCellText(grid.RealColumn(col), row, text);
      double number = 0;
      bool percent = false;
      if (text.empty()) continue;
      if (!heading && ReadNumber(text, number, percent)) {
        Check(worksheet_write_number(sheet, line, place, number, percent ? per_cent : nullptr), file_name);
      } else {
        Check(worksheet_write_string(sheet, line, place, AnsiToUtf8(RemoveCR(text)).c_str(),
                                     heading ? bold : nullptr),
              file_name);
      }
    }
  }
  if (grid.SaveFixedCells) {
    worksheet_freeze_panes(sheet, static_cast<lxw_row_t>(grid.GetFixedRows()),
                           static_cast<lxw_col_t>(grid.GetFixedCols()));
  }
}

}  // namespace

void WriteWorkbook(TAdvStringGrid& grid, const std::string& file_name, const std::string& sheet_name) {
  const WaitCursor wait;
  RequireWritable(file_name);
  if (!sheet_name.empty() && FileExists(file_name)) {
    throw EAdvGridError("The workbook " + file_name + " exists already. Choose another name.");
  }
  const std::string temporary = TempFileName("grid", ".xlsx");
  {
    Workbook book(NameToSystem(temporary));
    Fill(grid, book, sheet_name, file_name);
    Check(book.Close(), file_name);
  }
  SaveFile(file_name, [&](TStream& stream) {
    TFileStream source(temporary, FileMode::Read);
    stream.CopyFrom(source, 0);
  });
  DeleteFile(temporary);
}

}  // namespace quillbox
