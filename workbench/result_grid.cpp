#include "workbench/result_grid.h"

#include <algorithm>
#include <unordered_set>

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "platform/ui/forms.h"

namespace quillbox::workbench {

namespace {

// Names choose their rows as figures do, and a menu belongs to the row under the mouse.
void RowPressed(TAdvStringGrid& grid, TMouseButton button, TShiftState shift, TGridCoord cell) {
  if (cell.y < grid.GetFixedRows()) return;
  if (button == mbRight) {
    if (grid.IsRowSelected(cell.y))
      grid.SetRow(cell.y);  // for commands that take one; the others take all chosen ones
    else
      ChooseRow(grid, cell.y);
    return;
  }
  if (button != mbLeft || cell.x >= grid.GetFixedCols()) return;
  if (shift.shift) {
    const int first = std::min(grid.GetRow(), cell.y), last = std::max(grid.GetRow(), cell.y);
    grid.ClearRowSelection();
    grid.SelectRows(first, last - first + 1);
  } else if (shift.ctrl) {
    const bool chosen = grid.IsRowSelected(cell.y);
    grid.SetRow(cell.y);
    grid.SetRowSelected(cell.y, !chosen);
  } else {
    ChooseRow(grid, cell.y);
  }
}

std::int64_t SelectedCellCount(const TAdvStringGrid& grid) {
  if (grid.MouseActions.DisjunctRowSelect) return std::int64_t{grid.GetSelectedRowCount()} * grid.GetColCount();
  const TGridRect cells = grid.GetSelection();
  return std::int64_t{cells.right - cells.left + 1} * (cells.bottom - cells.top + 1);
}

// Typing goes to the row whose text begins so. After a pause it begins another word.
void FindByTyping(TAdvStringGrid& grid) {
  constexpr unsigned kPause = 1000;
  grid.Navigation.AutoGotoWhenSorted = true;
  grid.OnKeyDown = [&grid, last = 0u, others = grid.OnKeyDown](TObject* sender, int& key,
                                                               TShiftState shift) mutable {
    if (key != vkShift)
      grid.Navigation.AutoGotoIncremental = GetTickCount() - std::exchange(last, GetTickCount()) < kPause;
    others(sender, key, shift);
  };
  grid.OnKeyPress = [&grid](TObject*, char& key) {
    if (key > ' ' && !grid.IsRowSelected(grid.GetRow())) ChooseRow(grid, grid.GetRow());
  };
}

void SetColumns(TAdvStringGrid& grid, int count) {
  constexpr int kManyColumns = 200;
  grid.SetColCount(count);
  grid.SortSettings.Full = count < kManyColumns;  // ties would be followed through all of them
}

}  // namespace

void AllowCopyingOnly(TAdvStringGrid& grid) {
  constexpr int kMostCopiedCells = 2'000'000;
  grid.Navigation.AllowClipboardShortCuts = grid.Navigation.CopyTable = true;
  grid.OnClipboardCut = grid.OnClipboardPaste = [](TObject*, bool& allow) { allow = false; };
  grid.OnClipboardCopy = [&grid](TObject*, bool&) {
    if (SelectedCellCount(grid) > kMostCopiedCells)
      throw Exception("Too many cells are selected for the clipboard. Select fewer, or save the table to disk.");
  };
}

TAdvStringGrid* MakeResultGrid(TWinControl* parent, const std::vector<std::string>& headings, int fixed_cols) {
  auto* grid = Make<TAdvStringGrid>(parent);
  grid->SetStretch(1);
  grid->EnableHTML = false;
  grid->SetColCount(static_cast<int>(headings.size()));
  grid->SetRowCount(2);
  grid->SetFixedRows(1);
  grid->SetFixedCols(fixed_cols);
  for (size_t i = 0; i < headings.size(); ++i) grid->SetCellText(static_cast<int>(i), 0, headings[i]);
  grid->SetOptions(goFixedVertLine | goFixedHorzLine | goVertLine | goHorzLine | goRowSelect | goRangeSelect |
                   goColSizing | goThumbTracking | goDrawFocusSelected);
  grid->MouseActions.DisjunctRowSelect = true;
  grid->Navigation.MoveRowOnSort = true;
  grid->SortSettings.Show = grid->SortSettings.FixedCols = true;
  grid->SortSettings.Column = -1;
  grid->TextOffset = {5, 2};
  AllowCopyingOnly(*grid);
  grid->OnMouseDown = [grid](TObject*, TMouseButton button, TShiftState shift, int x, int y) {
    RowPressed(*grid, button, shift, grid->MouseToCell(x, y));
  };
  grid->OnContextPopup = [grid](TObject*, TPoint at, bool& handled) {  // the commands are about rows
    handled = at.y < grid->CellRect(0, grid->GetFixedRows() - 1).bottom;
  };
  grid->OnKeyDown = [grid](TObject*, int& key, TShiftState shift) {
    if (key != 'A' || !shift.ctrl) return;
    grid->SelectRows(grid->GetFixedRows(), grid->GetRowCount() - grid->GetFixedRows());
    key = 0;
  };
  if (fixed_cols == 0) return grid;
  FindByTyping(*grid);
  grid->OnGetAlignment = [](TObject*, int, int col, TAlignment& align, TVAlignment&) {
    if (col > 0) align = taRightJustify;
  };
  grid->OnGetCellColor = [grid](TObject*, int row, int col, TGridDrawState, TBrush& brush, TFont& font) {
    if (col > 0 || row == 0 || !grid->IsRowSelected(row)) return;
    brush.SetColor(grid->SelectionColor);
    font.SetColor(grid->SelectionTextColor);
  };
  return grid;
}

void SetHeadings(TAdvStringGrid& grid, const std::vector<std::string>& headings) {
  grid.BeginUpdate();
  SetColumns(grid, static_cast<int>(headings.size()));
  for (size_t i = 0; i < headings.size(); ++i) grid.SetCellText(static_cast<int>(i), 0, headings[i]);
  grid.EndUpdate();
}

void ShowHeadings(TAdvStringGrid& grid, int columns, std::function<std::string(int col)> heading) {
  grid.BeginUpdate();
  SetColumns(grid, columns);
  grid.OnGetDisplText = [cells = grid.OnGetDisplText, heading = std::move(heading)](TObject* sender, int col,
                                                                                    int row, std::string& shown) {
    if (row > 0)
      cells(sender, col, row, shown);
    else if (col > 0)
      shown = heading(col);
  };
  grid.EndUpdate();
}

// All that a row stores is the number of its item, in its first cell.
void ShowItems(TAdvStringGrid& grid, int count, std::function<std::string(int item, int col)> text) {
  grid.BeginUpdate();
  grid.OnGetDisplText = {};
  ClearResultGrid(grid);
  const int first = grid.GetFixedRows();
  grid.SetRowCount(first + std::max(count, 1));
  for (int item = 0; item < count; ++item) grid.SetCells(0, first + item, IntToStr(item));
  grid.OnGetDisplText = [&grid, text = std::move(text)](TObject*, int col, int row, std::string& shown) {
    if (const int item = ItemOfRow(grid, row); item >= 0) shown = text(item, col);
  };
  if (count > 0) ChooseRow(grid, first);
  grid.EndUpdate();
}

int ItemOfRow(const TAdvStringGrid& grid, int row) {
  return row < grid.GetFixedRows() ? -1 : static_cast<int>(StrToIntDef(grid.GetCells(0, row), -1));
}

int WidthOfColumn(TAdvStringGrid& grid, int col) {
  constexpr int kMostCells = 100'000;  // of the whole grid
  constexpr int kMargins = 14, kSortMark = 12;
  const int rows = grid.GetRowCount() - 1;
  const int budget = kMostCells / (col == 0 ? 2 : grid.GetColCount());
  std::string longest;
  const auto look_at = [&](int row) {
    if (std::string text = grid.GetCellText(col, row); text.size() > longest.size()) longest = std::move(text);
  };
  // Large figures gather at one end.
  for (int row = 1; row <= std::min(rows, budget); ++row) look_at(row);
  for (int row = std::max(rows - budget, budget) + 1; row <= rows; ++row) look_at(row);
  const int heading =
      grid.FixedFont.Metrics().Width(grid.GetCellText(col, 0)) + (grid.SortSettings.Show ? kSortMark : 0);
  const int text = grid.Font().Metrics().Width(longest);
  return std::max(heading, text + text / 8) + kMargins;  // a shorter text may have wider letters
}

void FitColumns(TAdvStringGrid& grid) {
  constexpr int kNarrowest = 60, kNames = 140, kWidestNames = 320;
  constexpr int kManyColumns = 2000;
  grid.BeginUpdate();
  const int count = grid.GetColCount();
  const std::string middle = grid.GetCellText(count / 2, 0);
  if (count > kManyColumns && !middle.empty() && IsDigit(middle.back()) &&
      grid.GetCellText(count - 1, 0).size() < 8) {  // numbers of cases
    grid.SetDefaultColWidth(std::max(WidthOfColumn(grid, count - 1), kNarrowest));
  } else {
    for (int col = 1; col < count; ++col) grid.SetColWidth(col, std::max(WidthOfColumn(grid, col), kNarrowest));
  }
  grid.SetColWidth(0, std::clamp(WidthOfColumn(grid, 0), kNames, std::max(grid.GetWidth() / 2, kWidestNames)));
  grid.EndUpdate();
}

void ChooseRow(TAdvStringGrid& grid, int row) {
  grid.ClearRowSelection();
  grid.SetRow(row);
  grid.SetRowSelected(row, true);
}

void ClearResultGrid(TAdvStringGrid& grid) {
  grid.BeginUpdate();
  grid.ClearRowSelection();
  grid.SortSettings.Column = -1;
  // Rows that are only cut off would come back with their old texts.
  grid.ClearRows(grid.GetFixedRows(), grid.GetRowCount() - grid.GetFixedRows());
  grid.SetRowCount(grid.GetFixedRows() + 1);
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
  int next = 1;  // what follows the first of them is chosen then
  grid.BeginUpdate();
  for (int row = grid.GetRowCount() - 1; row > 0; --row) {
    if (!gone.contains(grid.GetCellText(0, row))) continue;
    next = row;
    if (grid.GetRowCount() > 2)
      grid.RemoveRows(row, 1);
    else
      grid.ClearRows(row, 1);
  }
  ChooseRow(grid, std::min(next, grid.GetRowCount() - 1));
  grid.EndUpdate();
}

void SetResultLook(TAdvStringGrid& grid, ResultLook look) {
  for (TFont* font : {&grid.Font(), &grid.FixedFont}) {
    font->SetStyle(look == ResultLook::Outdated ? TFontStyles{fsItalic} : TFontStyles{});
    font->SetColor(look == ResultLook::Counting ? clSilver : clWindowText);
  }
  grid.Invalidate();
}

}  // namespace quillbox::workbench
