#pragma once

#include <functional>
#include <string>
#include <vector>

#include "controls/grid/adv_grid.h"

namespace quillbox::workbench {

// A grid as every result page has it: any set of rows can be chosen, columns can be
// sized, a click on a heading sorts. Texts of documents are no markup. With a fixed
// column, which names the rows, the others hold figures and are aligned to the right.
TAdvStringGrid* MakeResultGrid(TWinControl* parent, const std::vector<std::string>& headings, int fixed_cols);

// Results are copied, never cut or pasted over. So many cells that the window would stand still are refused.
void AllowCopyingOnly(TAdvStringGrid& grid);

void SetHeadings(TAdvStringGrid& grid, const std::vector<std::string>& headings);  // and the number of columns

// Gives the grid a row for each item, whose texts are made when they are shown, saved or
// sorted: a table of a hundred million cells costs no more than its rows. The first is chosen.
void ShowItems(TAdvStringGrid& grid, int count, std::function<std::string(int item, int col)> text);
int ItemOfRow(const TAdvStringGrid& grid, int row);  // after sorting and removing too; -1: none
// After ShowItems, in place of SetHeadings: those behind the corner are made when they are shown, too.
void ShowHeadings(TAdvStringGrid& grid, int columns, std::function<std::string(int col)> heading);

// For its heading and its texts; of a long column only some rows are looked at.
int WidthOfColumn(TAdvStringGrid& grid, int col);
void FitColumns(TAdvStringGrid& grid);  // the names get at most half of the window

// Makes a row the current and the only chosen one.
void ChooseRow(TAdvStringGrid& grid, int row);

// Empties the grid down to one blank row below the headings.
void ClearResultGrid(TAdvStringGrid& grid);

// A result stands in the first row below the headings.
bool HasData(const TAdvStringGrid& grid);

// The texts in column 0 of the selected rows, top to bottom; else that of the current row.
std::vector<std::string> ChosenTexts(const TAdvStringGrid& grid);

// Takes out the rows with these texts in column 0; a last one is emptied.
void RemoveRowsOf(TAdvStringGrid& grid, const std::vector<std::string>& texts);

// Grey while a pass runs, slanted when the options have changed since.
enum class ResultLook { Current, Counting, Outdated };
void SetResultLook(TAdvStringGrid& grid, ResultLook look);

}  // namespace quillbox::workbench
