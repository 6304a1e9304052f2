#include "gallery/pages.h"
#include "platform/base/numbers.h"
#include "platform/ui/grids.h"

namespace quillbox {

void AddGridPage(Gallery& gallery) {
  auto* page = gallery.AddPage("Grid");
  auto* section = AddSection(page, "A table of 200,000 rows");
  section->SetStretch(1);
  auto* grid = Make<TStringGrid>(section);
  grid->SetStretch(1);
  grid->SetColCount(6);
  grid->SetRowCount(200'001);
  grid->SetDefaultRowHeight(20);
  grid->SetColWidth(0, 60);
  grid->SetColWidth(1, 140);
  grid->SetOptions(grid->GetOptions() | goColSizing | goColMoving | goEditing | goDrawFocusSelected);
  const char* titles[] = {"", "Word", "Frequency", "% Shown", "Cases", "% Cases"};
  for (int col = 0; col < 6; ++col) grid->SetCells(col, 0, titles[col]);
  const char* words[] = {"park", "street", "neighbours", "quiet", "traffic", "children", "market", "garden"};
  for (int row = 1; row <= 400; ++row) {
    grid->SetCells(0, row, IntToStr(row));
    grid->SetCells(1, row, words[row % 8]);
    for (int col = 2; col < 6; ++col) grid->SetCells(col, row, FixedText(9000.0 / row / col, col % 2 ? 1 : 0));
  }
  grid->SetSelection({1, 3, 3, 5});
}

}  // namespace quillbox
