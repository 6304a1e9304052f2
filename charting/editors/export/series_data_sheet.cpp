// The binary spreadsheet: records of type, length and content, all integers little-endian.
#include <bit>

#include "charting/editors/export/series_data.h"
#include "platform/base/ansi.h"
#include "platform/base/byte_order.h"

namespace quillbox::chart {
namespace {

constexpr int kMostCells = 0xFFFF;  // in a row and in a column
constexpr size_t kLongestLabel = 255;

std::string Word(int value) { return LittleBytes(static_cast<std::uint64_t>(value), 2); }

// Takes the cells row by row.
class Sheet {
 public:
  void Number(double value) {
    if (std::isfinite(value))
      Cell(kNumber, LittleBytes(std::bit_cast<std::uint64_t>(value), 8));
    else
      Blank();
  }

  void Label(std::string text) {
    text.resize(std::min(text.size(), kLongestLabel));
    beyond_ascii_ |=
        std::any_of(text.begin(), text.end(), [](char c) { return static_cast<unsigned char>(c) >= 0x80; });
    Cell(kLabel, LittleBytes(text.size(), 1) + text);
  }

  void Blank() { Cell(kBlank, {}); }

  void EndRow() {
    ++row_;
    column_ = 0;
  }

  std::string File(int columns) const {
    constexpr int kWorksheet = 0x10;
    std::string file = Record(kBegin, Word(0) + Word(kWorksheet) + LittleBytes(0, 4));
    if (beyond_ascii_) file += Record(kCodePage, Word(static_cast<int>(ProcessCodePage())));
    file += Record(kDimensions, Word(0) + Word(row_) + Word(0) + Word(columns) + Word(0));
    return file + cells_ + Record(kEnd, {});
  }

 private:
  enum Type {
    kBlank = 0x01,
    kNumber = 0x03,
    kLabel = 0x04,
    kEnd = 0x0A,
    kCodePage = 0x42,
    kDimensions = 0x200,
    kBegin = 0x809
  };

  static std::string Record(Type type, const std::string& content) {
    return Word(type) + Word(static_cast<int>(content.size())) + content;
  }

  void Cell(Type type, const std::string& value) {
    cells_ += Record(type, Word(row_) + Word(column_++) + LittleBytes(0, 3) + value);
  }

  std::string cells_;
  int row_ = 0, column_ = 0;
  bool beyond_ascii_ = false;
};

}  // namespace

std::string TSeriesDataXLS::AsString() const {
  const std::vector<Column> columns = Prepare();
  const int points = MaxSeriesCount(), width = static_cast<int>(columns.size()) + IncludeIndex;
  if (points + IncludeHeader > kMostCells || width > kMostCells)
    throw ChartException(
        "A spreadsheet file holds no more than 65,535 rows and columns. Export these data as text.");
  Sheet sheet;
  if (IncludeHeader) {
    if (IncludeIndex) sheet.Label("Index");
    for (const Column& column : columns) sheet.Label(column.Name());
    sheet.EndRow();
  }
  for (int i = 0; i < points; ++i) {
    if (IncludeIndex) sheet.Number(i);
    for (const Column& column : columns) {
      if (!column.list)
        sheet.Label(column.Text(i));
      else if (!column.Has(i) || column.IsNull(i))
        sheet.Blank();
      else
        sheet.Number((*column.list)[i]);
    }
    sheet.EndRow();
  }
  return sheet.File(width);
}

}  // namespace quillbox::chart
