#include "controls/grid/adv_grid.h"
#include "controls/grid/update_lock.h"
#include "gallery/pages.h"
#include "platform/base/numbers.h"

// The four tables that users see most: frequencies, a crosstab, keywords in context, and
// one with every kind of cell.
namespace quillbox {
namespace {

const char* const kWords[] = {"park",     "street", "neighbours", "quiet", "traffic", "children",
                              "shopping", "garden", "market",     "noise", "trees",   "playground"};

TAdvStringGrid* AddTable(TWinControl* page, const std::string& heading, int cols, int rows) {
  auto* section = AddSection(page, heading);
  section->SetStretch(1);
  auto* grid = Make<TAdvStringGrid>(section);
  grid->SetStretch(1);
  grid->SetColCount(cols);
  grid->SetRowCount(rows);
  grid->SetOptions(grid->GetOptions() | goColSizing);
  return grid;
}

void AddFrequencies(TWinControl* page) {
  constexpr int kRows = 200'000;
  auto* grid = AddTable(page, "Frequencies: 200,000 words", 6, kRows + 1);
  const UpdateLock lock(*grid);
  grid->ColumnHeaders.SetCommaText("\"\",Word,Frequency,\"% Shown\",Cases,\"% Cases\"");
  for (int row = 1; row <= kRows; ++row) {
    grid->SetCellInteger(0, row, row);
    grid->SetCellText(1, row, row <= 12 ? kWords[row - 1] : "word" + IntToStr(row));
    grid->SetCellInteger(2, row, kRows / row);
    grid->SetCellText(3, row, FixedText(30.0 / row, 1) + "%");
    grid->SetCellInteger(4, row, 900 / row + 1);
    grid->SetCellText(5, row, FixedText(90.0 / row, 1) + "%");
  }
  grid->OnGetAlignment = [](TObject*, int, int col, TAlignment& across, TVAlignment&) {
    if (col != 1) across = taRightJustify;
  };
  grid->SortSettings.Show = true;
  grid->SortSettings.Column = 2;
  grid->SortSettings.Direction = sdDescending;
  grid->MouseActions.DisjunctRowSelect = true;
  grid->SetOptions(grid->GetOptions() | goRowSelect);
  grid->AutoSizeColumns(true, 4);
  for (const int row : {3, 4, 7}) grid->SetRowSelected(row, true);
}

void AddCrosstab(TWinControl* page) {
  constexpr int kCols = 400;
  auto* grid = AddTable(page, "Crosstab: 400 columns", kCols + 1, 13);
  const UpdateLock lock(*grid);
  grid->SetDefaultColWidth(30);
  for (int col = 1; col <= kCols; ++col) {
    grid->SetRotatedCell(col, 0, 90, std::string(kWords[col % 12]) + " " + IntToStr(col));
    for (int row = 1; row <= 12; ++row) grid->SetCellInteger(col, row, (col * row * 37) % 100);
  }
  for (int row = 1; row <= 12; ++row) grid->SetCellText(0, row, kWords[row - 1]);
  grid->OnGetAlignment = [](TObject*, int row, int, TAlignment& across, TVAlignment& down) {
    across = taCenter;
    if (row == 0) down = vtaBottom;
  };
  grid->OnGetCellColor = [grid](TObject*, int row, int col, TGridDrawState, TBrush& brush, TFont& font) {
    if (row == 0 || col == 0) return;
    const auto share = static_cast<unsigned>(grid->GetCellInteger(col, row));
    brush.SetColor(RGB(255 - share * 2, 255 - share, 255));
  };
  grid->AutoSizeColumn(0);
  grid->AutoSizeRow(0);
}

void AddContexts(TWinControl* page) {
  auto* grid = AddTable(page, "Keywords in context", 4, 60);
  const UpdateLock lock(*grid);
  grid->ColumnHeaders.SetCommaText("RECNO,\"\",KEYWORD,\"\"");
  for (int row = 1; row < 60; ++row) {
    grid->SetCellInteger(0, row, row * 7);
    grid->SetCellText(1, row, "we would like to see more of the");
    grid->SetCellText(2, row, kWords[row % 12]);
    grid->SetCellText(3, row,
                      "<B>and</B> above all <FONT COLOR=\"#1F7A3D\">less " + std::string(kWords[(row + 5) % 12]) +
                          "</FONT> in the <A HREF=\"https://example.org\">evening</A>");
  }
  grid->OnGetAlignment = [](TObject*, int, int col, TAlignment& across, TVAlignment&) {
    across = col == 1 ? taRightJustify : col == 2 ? taCenter : taLeftJustify;
  };
  grid->OnGetCellColor = [](TObject*, int row, int col, TGridDrawState, TBrush&, TFont& font) {
    if (row > 0 && col == 2) font.SetColor(clBlue);
  };
  grid->Bands.Active = true;
  grid->Bands.PrimaryColor = RGB(0xF7, 0xF8, 0xFA);
  grid->AutoSizeColumns(true);
}

void AddKinds(TWinControl* page) {
  auto* grid = AddTable(page, "Kinds of cells, merged cells, a hidden column", 7, 8);
  const UpdateLock lock(*grid);
  grid->SetDefaultRowHeight(24);
  grid->VAlignment = vtaCenter;
  grid->ColumnHeaders.SetCommaText("Group,Check,Choice,Done,Hidden,Action,Note");
  for (int row = 1; row < 8; ++row) {
    grid->SetCellText(0, row, row < 4 ? "North" : "South");
    TCellGraphic& check = grid->CreateCellGraphic(1, row);
    check.CellType = ctCheckBox;
    check.CellVAlign = vaCenter;
    check.CellBoolean = row % 2 != 0;
    TCellGraphic& radio = grid->CreateCellGraphic(2, row);
    radio.CellType = ctRadio;
    radio.CellBoolean = true;
    radio.CellIndex = row % 3;
    auto options = std::make_unique<TStringList>();
    for (const char* option : {"yes", "no", "maybe"}) options->Add(option);
    radio.SetObject(std::move(options));
    grid->CreateCellGraphic(3, row).CellType = ctProgress;
    grid->SetCellInteger(3, row, row * 14);
    TCellGraphic& button = grid->CreateCellGraphic(5, row);
    button.CellType = ctButton;
    button.CellText = "Open";
    button.CellIndex = 64 | 20 << 16;
    button.CellHAlign = haCenter;
    button.CellVAlign = vaCenter;
    TCellGraphic& note = grid->CreateCellGraphic(6, row);
    note.CellType = ctComment;
    note.CellText = "A remark";
    grid->SetCellText(6, row, "see remark");
  }
  grid->SetColWidth(2, 150);
  grid->SetColWidth(3, 110);
  grid->SetColWidth(5, 80);
  grid->SetColWidth(6, 100);
  grid->MergeEqualCellsInColumn(0, true);
  grid->HideColumn(4);
}

}  // namespace

void AddResultGridsPage(Gallery& gallery) {
  auto* tables = gallery.AddPage("Result tables");
  AddFrequencies(tables);
  AddCrosstab(tables);
  auto* cells = gallery.AddPage("Result cells");
  AddContexts(cells);
  AddKinds(cells);
}

}  // namespace quillbox
