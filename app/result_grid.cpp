#include "app/result_grid.h"

#include <unordered_set>

#include "platform/ui/layout.h"

namespace quillbox {

TAdvStringGrid* MakeResultGrid(TWinControl* parent, const std::vector<std::string>& headings, int fixed_cols) {
  auto* grid = Make<TAdvStringGrid>(parent);
  grid->SetStretch(1);
  grid->EnableHTML = false;
  grid->SetColCount(static_cast<int>(headings.size()));
  grid->SetRowCount(2);
  grid->SetFixedRows(1);
  grid->SetFixedCols(fixed_cols);
  for (size_t i = 0; i < headings.size(); ++i) grid->SetCellText(static_cast<int>(i), 0, headings[i]);
  grid->SetOptions(goFixedVertLine | goFixedHorzLine | goVertLine | goHorzLine | goRowSelect | goColSizing |
                   goThumbTracking | goDrawFocusSelected);
  grid->MouseActions.DisjunctRowSelect = true;
  grid->SortSettings.Show = true;
  grid->TextOffset = {5, 2};
  if (fixed_cols > 0)
    grid->OnGetAlignment = [](TObject*, int, int col, TAlignment& align, TVAlignment&) {
      if (col > 0) align = taRightJustify;
    };
  return grid;
}

void ClearResultGrid(TAdvStringGrid& grid) {
  grid.BeginUpdate();
  grid.SetRowCount(grid.GetFixedRows() + 1);
  grid.ClearRows(grid.GetFixedRows(), 1);
  grid.EndUpdate();
}

bool HasData(const TAdvStringGrid& grid) {
  return !grid.GetCellText(0, 1).empty() || !grid.GetCellText(1, 1).empty();
}

std::vector<std::string> ChosenTexts(const TAdvStringGrid& grid) {
  std::vector<std::string> texts;
  for (int row = grid.GetFixedRows(); row < grid.GetRowCount(); ++row)
    if (grid.IsRowSelected(row)) texts.push_back(grid.GetCellText(0, row));
  if (texts.empty() && grid.GetRow() > 0) texts.push_back(grid.GetCellText(0, grid.GetRow()));
  std::erase(texts, "");
  return texts;
}

void RemoveRowsOf(TAdvStringGrid& grid, const std::vector<std::string>& texts) {
  const std::unordered_set<std::string> gone(texts.begin(), texts.end());
  grid.BeginUpdate();
  for (int row = grid.GetRowCount() - 1; row > 0; --row) {
    if (!gone.contains(grid.GetCellText(0, row))) continue;
    if (grid.GetRowCount() > 2) grid.RemoveRows(row, 1);
    else grid.ClearRows(row, 1);
  }
  grid.EndUpdate();
}

void SetResultLook(TAdvStringGrid& grid, ResultLook look) {
  for (TFont* font : {&grid.Font(), &grid.FixedFont}) {
    font->SetStyle(look == ResultLook::Outdated ? TFontStyles{fsItalic} : TFontStyles{});
    font->SetColor(look == ResultLook::Counting ? clSilver : clWindowText);
  }
  grid.Invalidate();
}

}  // namespace quillbox
