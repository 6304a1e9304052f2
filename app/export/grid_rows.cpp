#include "app/export/grid_rows.h"

namespace quillbox {
namespace {

class GridRows : public study::ExportRows {
 public:
  explicit GridRows(const TAdvStringGrid& grid) : grid_(grid) {
    for (int col = 0; col < grid.GetColCount(); ++col) {
      const std::string title = grid.GetCellText(col, 0);
      study::ColumnFitter column(title.empty() ? "ITEM" : title, col == 0 ? 'C' : 'N');
      for (int row = 1; row < grid.GetRowCount(); ++row) column.Add(Value(col, row));
      columns_.push_back(column.Column());
    }
  }
  int Count() const override { return grid_.GetRowCount() - 1; }
  std::string Cell(int row, int col) const override { return Value(col, row + 1); }

 private:
  std::string Value(int col, int row) const {
    std::string text = grid_.GetCellText(col, row);
    if (col > 0 && text.ends_with('%')) text.pop_back();
    return text;
  }
  const TAdvStringGrid& grid_;
};

}  // namespace

std::unique_ptr<study::ExportRows> RowsOfGrid(const TAdvStringGrid& grid) {
  return std::make_unique<GridRows>(grid);
}

std::unique_ptr<TAdvStringGrid> GridOfRows(const study::ExportRows& rows) {
  auto grid = std::make_unique<TAdvStringGrid>(nullptr);
  grid->EnableHTML = false;
  const int columns = static_cast<int>(rows.Columns().size());
  grid->SetColCount(std::max(columns, 2));
  grid->SetRowCount(std::max(rows.Count(), 1) + 1);
  for (int col = 0; col < columns; ++col) {
    const study::ExportColumn& column = rows.Columns()[static_cast<size_t>(col)];
    grid->SetCellText(col, 0, column.title);
    if (column.type == 'C' || column.type == 'M') grid->TextColumns.insert(col);
  }
  grid->OnGetDisplText = [&rows, columns](TObject*, int col, int row, std::string& text) {
    if (row > 0 && row <= rows.Count() && col < columns) text = rows.Cell(row - 1, col);
  };
  const auto column = [&rows, columns](int col) {
    return col < columns ? rows.Columns()[static_cast<size_t>(col)] : study::ExportColumn{};
  };
  grid->OnGetAlignment = [column](TObject*, int, int col, TAlignment& align, TVAlignment&) {
    if (column(col).to_the_right) align = taRightJustify;
  };
  grid->OnGetFormat = [column](TObject*, int col, TSortStyle& style, std::string&, std::string&) {
    if (column(col).type == 'D') style = ssDateTime;
  };
  constexpr int kDigit = 7, kMargins = 30, kWidest = 400, kDigitsOfCounts = 5;  // in a spreadsheet
  for (int col = 0; col < columns; ++col) {
    const int room = column(col).type == 'N' ? kDigitsOfCounts : column(col).width;
    const int letters = std::max(room, static_cast<int>(column(col).title.size()));
    grid->SetColWidth(col, column(col).type == 'M' ? kWidest : std::min(letters * kDigit + kMargins, kWidest));
  }
  return grid;
}

}  // namespace quillbox
