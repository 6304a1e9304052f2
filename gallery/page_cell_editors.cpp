#include "controls/grid/adv_grid.h"
#include "controls/grid/editing/controls.h"
#include "controls/grid/editing/editors.h"
#include "gallery/pages.h"

// Every kind of cell editor, the floating footer, and cells with rich text.
namespace quillbox {
namespace {

struct Sample {
  const char* name;
  TEditorType type;
  std::string text;
};

const char* const kRichText =
    R"({\rtf1\ansi{\fonttbl{\f0 Tahoma;}}{\colortbl;\red190\green30\blue30;\red0\green90\blue170;})"
    R"(\f0\fs16 A {\b quiet} street, {\i\cf1 too much} {\ul\cf2 traffic}})";

TAdvStringGrid* AddEditableGrid(TWinControl* parent, const std::string& heading, int cols, int rows) {
  auto* section = AddSection(parent, heading);
  section->SetStretch(1);
  auto* grid = Make<TAdvStringGrid>(section);
  grid->SetStretch(1);
  grid->SetDefaultRowHeight(23);
  grid->SetColCount(cols);
  grid->SetRowCount(rows);
  grid->SetOptions(grid->GetOptions() | goEditing | goColSizing | goTabs);
  grid->Navigation.AdvanceOnEnter = true;
  return grid;
}

void AddEditors(TWinControl* parent) {
  const TDateTime day = EncodeDate(2024, 5, 17), time = EncodeTime(9, 30, 0, 0);
  const std::vector<Sample> samples = {{"Text with lookup", edNormal, "park"},
                                       {"Whole number", edNumeric, "-12"},
                                       {"Decimal number", edFloat, "3.5"},
                                       {"Capitals", edUpperCase, "NOISE"},
                                       {"Name", edMixedCase, "Mary O'Neill"},
                                       {"Password", edPassword, "secret"},
                                       {"Spin", edSpinEdit, "40"},
                                       {"Decimal spin", edFloatSpinEdit, "2.50"},
                                       {"Date spin", edDateSpinEdit, DateToStr(day)},
                                       {"Time spin", edTimeSpinEdit, TimeToStr(time)},
                                       {"List", edComboList, "neutral"},
                                       {"List to type in", edComboEdit, "positive"},
                                       {"Edit with button", edEditBtn, "garden"},
                                       {"Number with unit", edUnitEditBtn, "12 m2"},
                                       {"Date", edDateEdit, DateToStr(day)},
                                       {"Time", edTimeEdit, TimeToStr(time)},
                                       {"Check box", edCheckBox, "Reviewed"},
                                       {"Button", edButton, "Press"},
                                       {"Rich text", edRichEdit, kRichText}};
  auto* grid = AddEditableGrid(parent, "Editors: type, F2 or click twice", 2, static_cast<int>(samples.size()) + 1);
  grid->ColumnHeaders.SetCommaText("Editor,Value");
  grid->SetFixedColWidth(120);
  grid->SetColWidth(1, 220);
  int row = 0;
  for (const Sample& sample : samples) {
    grid->SetCellText(0, ++row, sample.name);
    grid->SetCellText(1, row, sample.text);
  }
  grid->Navigation.AdvanceDirection = adTopBottom;
  grid->MouseActions.DirectComboDrop = true;
  grid->Lookup = true;
  grid->LookupItems.SetCommaText("park,parking,playground,traffic,trees");
  grid->Editors().Combo().Items().SetCommaText("negative,neutral,positive");
  grid->Editors().UnitEdit().Units.SetCommaText("\" m2\",\" ha\",\" km2\"");
  grid->Editors().DatePicker().ShowCheckbox = true;
  grid->Editors().Spin().IncrementFloat = 0.25;
  grid->OnGetEditorType = [samples](TObject*, int, int at, TEditorType& type) { type = samples[at - 1].type; };
  grid->OnIsPasswordCell = [samples](TObject*, int at, int col, bool& password) {
    password = col == 1 && at > 0 && samples[at - 1].type == edPassword;
  };
  grid->OnEllipsClick = [](TObject*, int, int, std::string& text) { text += "!"; };
}

void AddTotals(TWinControl* parent) {
  constexpr int kRows = 30;
  auto* grid = AddEditableGrid(parent, "Totals in the footer; more than 100 is refused", 4, kRows + 2);
  grid->ColumnHeaders.SetCommaText("Case,Words,Weight,Longest");
  grid->SetOptions(grid->GetOptions() | goColMoving);
  grid->EnhRowColMove = true;
  grid->FloatFormat = "%.1f";
  for (int row = 1; row <= kRows; ++row) {
    for (int col = 0; col < 4; ++col) grid->SetCellInteger(col, row, col == 0 ? row : (row * 17 + col * 31) % 90);
  }
  using Total = TCellProperties::Total;
  grid->SetCellText(0, kRows + 1, "Total");
  grid->GetCellProperties(1, kRows + 1).FooterTotal = Total::Sum;
  grid->GetCellProperties(2, kRows + 1).FooterTotal = Total::Average;
  grid->GetCellProperties(3, kRows + 1).FooterTotal = Total::Maximum;
  grid->OnGetAlignment = [](TObject*, int, int, TAlignment& across, TVAlignment&) { across = taRightJustify; };
  grid->OnGetEditorType = [](TObject*, int, int, TEditorType& type) { type = edPositiveNumeric; };
  grid->OnCellValidate = [grid](TObject*, int col, int row, std::string&, bool& valid) {
    valid = grid->GetCellFloat(col, row) <= 100;
  };
  grid->FloatingFooter.SetVisible(true);
  grid->AllCellsChanged();
}

void AddNotes(TWinControl* parent) {
  auto* grid = AddEditableGrid(parent, "Wrapped text, controls in markup, a preview", 3, 12);
  grid->ColumnHeaders.SetCommaText("Case,Answer,Checked");
  grid->WordWrap = true;
  grid->SizeWhileTyping.Height = true;
  grid->SetColWidth(1, 230);
  grid->SetScrollType(ssFlat);
  grid->SetScrollProportional(true);
  grid->ControlLook.ControlStyle = csWinXP;
  for (int row = 1; row < grid->GetRowCount() - 1; ++row) {
    grid->SetCellInteger(0, row, row);
    TCellGraphic& check = grid->CreateCellGraphic(2, row);
    check.CellType = ctCheckBox;
    check.CellBoolean = row % 2 == 1;
  }
  grid->SetCellText(1, 1, "We moved here for the park, and stayed for the neighbours.");
  grid->SetCellText(1, 2, kRichText);
  grid->GetCellProperties(1, 2).Editor = edRichEdit;
  grid->SetCellText(1, 3,
                    R"(<B>Coder</B> <CONTROL TYPE="EDIT" ID="coder" VALUE="Ann" WIDTH="60"> )"
                    R"(<CONTROL TYPE="COMBO" ID="tone" VALUE="calm" WIDTH="70">)");
  grid->SetRowHeight(1, 36);
  grid->SetRowHeight(3, 32);
  grid->OnControlComboList = [](TObject*, int, int, const std::string&, const std::string&, const std::string&,
                                TStringList& items, bool&, int&) { items.SetCommaText("calm,worried,angry"); };
  grid->FloatingFooter.SetFooterStyle(fsCustomPreview);
  grid->FloatingFooter.SetCustomTemplate("<B>Case <#0>:</B> <#1>");
  grid->FloatingFooter.SetVisible(true);
}

}  // namespace

void AddCellEditorsPage(Gallery& gallery) {
  auto* row = Make<TRow>(gallery.AddPage("Cell editors"));
  row->SetStretch(1);
  AddEditors(row);
  auto* column = Make<TColumn>(row);
  column->SetStretch(1);
  AddTotals(column);
  AddNotes(column);
}

}  // namespace quillbox
