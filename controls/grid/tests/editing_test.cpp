#include "controls/grid/editing/controls.h"
#include "controls/grid/editing/editors.h"
#include "controls/grid/editing/inplace_edit.h"
#include "controls/grid/footer/footer_panel.h"
#include "controls/grid/tests/grid_fixture.h"
#include "platform/base/ansi.h"
#include "platform/ui/clipboard.h"

namespace quillbox {
namespace {

using testing::PressKey;

class Editing : public GridFixture {
 protected:
  Editing() {
    Fill(4, 5);
    grid.SetOptions(grid.GetOptions() | goEditing);
    grid.OnGetEditorType = [this](TObject*, int, int, TEditorType& editor) { editor = type; };
    Show();
  }
  void Open(TEditorType editor, const std::string& text) {
    grid.CloseCellEditor();
    type = editor;
    grid.SetCurrentCellText(text);
    PressKey(vkF2);
    ASSERT_TRUE(grid.GetEditorMode());
  }
  void Type(const std::string& text) {
    for (const char c : text) testing::TypeText(*form.GetActiveControl(), std::string(1, c));
  }
  std::string Cell(int col = 1, int row = 1) const { return grid.GetCellText(col, row); }
  TGridCoord Current() const { return {grid.GetCol(), grid.GetRow()}; }
  TCustomEdit& Box() { return grid.InplaceEditor()->Box(); }
  TEditorType type = edNormal;
};

TEST_F(Editing, OnlyAChangedTextIsValidatedAndARefusalKeepsTheEditorOpen) {
  int validated = 0, changed = 0, done = 0;
  grid.OnCellsChanged = [&](TObject*, const TGridRect&) { ++changed; };
  grid.OnEditingDone = [&](TObject*) { ++done; };
  grid.OnCellValidate = [&](TObject*, int, int, std::string& text, bool& valid) {
    ++validated;
    valid = text == "good";
    if (text == "zero") text = "0";
  };
  Type("1,1");
  PressKey(vkReturn);
  EXPECT_EQ(validated + changed, 0);
  EXPECT_EQ(done, 1);

  Type("bad");
  PressKey(vkReturn);
  EXPECT_EQ(Cell(), "1,1");
  ASSERT_TRUE(grid.GetEditorMode());
  Box().SelectAll();
  Type("zero");
  ClickCell(2, 3);
  testing::ProcessEvents();
  EXPECT_EQ(Cell(), "0");
  EXPECT_EQ(Current(), (TGridCoord{1, 1}));
  ASSERT_TRUE(Box().Focused());

  Box().SelectAll();
  Type("good");
  PressKey(vkDown);
  EXPECT_EQ(Cell(), "good");
  EXPECT_EQ(Current(), (TGridCoord{1, 2}));
  EXPECT_EQ(validated, 3);
  EXPECT_EQ(changed, 3);
  EXPECT_EQ(done, 2);
}

TEST_F(Editing, TheCheckerComesFirstAndColumnsAreRealOnes) {
  struct Shouting : TAdvStringGridCheck {
    using TAdvStringGridCheck::TAdvStringGridCheck;
    std::string Correct(int, int, const std::string& text) override { return AnsiUpperCase(text); }
    std::string MarkError(int, int, const std::string& text) override { return text + "?"; }
  } checker(nullptr);
  checker.AutoCorrect = checker.AutoMarkError = true;
  grid.CellChecker = &checker;
  grid.HideColumn(1);
  std::string seen;
  grid.OnCellValidate = [&](TObject*, int col, int, std::string& text, bool&) {
    seen = std::to_string(col) + text;
  };
  Type("ab");
  auto* other = Make<TEdit>(&form);
  other->SetFocus();
  EXPECT_EQ(seen, "2AB");
  EXPECT_EQ(Cell(2), "AB?");
  EXPECT_FALSE(grid.GetEditorMode());
  EXPECT_TRUE(other->Focused());
}

TEST_F(Editing, AnErrorInAHandBackDoesNotEndValidation) {
  grid.OnCellValidate = [](TObject*, int, int, std::string&, bool&) { throw Exception("broken"); };
  Type("x");
  EXPECT_THROW(grid.CloseCellEditor(), Exception);
  EXPECT_EQ(Cell(), "1,1");
  grid.OnCellValidate = [](TObject*, int, int, std::string& text, bool&) { text += "!"; };
  Type("y");
  PressKey(vkReturn);
  EXPECT_EQ(Cell(), "y!");
}

TEST_F(Editing, AnOpenEditorNeverWritesIntoAnotherCell) {
  Type("new");
  grid.InsertRows(1, 1);
  EXPECT_FALSE(grid.GetEditorMode());
  EXPECT_EQ(Cell(1, 1), "");
  EXPECT_EQ(Cell(1, 2), "new");
  Open(edEditBtn, "old");
  grid.SetCurrentCellText("by the program");
  PressKey(vkReturn);
  EXPECT_EQ(Cell(1, grid.GetRow()), "by the program");
  Type("typed");
  grid.ClearAll();
  PressKey(vkEscape);
  EXPECT_EQ(Cell(1, grid.GetRow()), "");
}

TEST_F(Editing, AnEditorThatIsAlwaysShownSelectsItsTextWhenTheFocusComes) {
  Make<TEdit>(&form)->SetFocus();
  grid.SetOptions(grid.GetOptions() | goAlwaysShowEditor);
  grid.SetRow(2);
  grid.SetFocus();
  testing::ProcessEvents();
  Type("a");
  PressKey(vkDown);
  Type("b");
  EXPECT_EQ(Cell(1, 2) + Cell(1, 3), "ab");
}

TEST_F(Editing, EachTypeFiltersWhatIsTyped) {
  const struct {
    TEditorType type;
    const char *typed, *kept;
  } cases[] = {{edNumeric, "-1a-2.", "-12"}, {edPositiveNumeric, "-12", "12"}, {edFloat, "-1.5,x.2", "-1.52"},
               {edUpperCase, "aB", "AB"},    {edLowerCase, "aB", "ab"},        {edMixedCase, "ann lee", "Ann Lee"},
               {edPassword, "a b", "a b"},   {edNumericEditBtn, "4x2", "42"},  {edSpinEdit, "2x50", "100"},
               {edComboEdit, "own", "own"},  {edFloatSpinEdit, "1.5.", "1.50"}};
  for (const auto& c : cases) {
    type = c.type;
    Type(c.typed);
    PressKey(vkReturn);
    EXPECT_EQ(Cell(), c.kept) << c.typed;
  }
  grid.SetMaxEditLength(3);
  type = edNormal;
  Type("abcd");
  EXPECT_EQ(Cell(), "abc");
  grid.SetMaxEditLength(4);  // the editor is open
  Type("def");
  EXPECT_EQ(Cell(), "abcd");
  grid.InplaceEditor()->LengthLimit = 2;
  Open(edNormal, "");
  Type("xyz");
  EXPECT_EQ(Cell(), "xy");
}

TEST_F(Editing, LookingIntoACellOrEscapeChangesNothing) {
  const std::pair<TEditorType, std::string> cases[] = {
      {edUnitEditBtn, "12 m2"}, {edFloatSpinEdit, "3.14159"}, {edSpinEdit, "250"},  {edNormal, "<B>a</B>"},
      {edNormal, "a\nb"},       {edCheckBox, "Reviewed"},     {edEditBtn, "a & b"}, {edDateEdit, "05/17/2024"}};
  for (const auto& [editor, text] : cases) {
    Open(editor, text);
    grid.CloseCellEditor();
    EXPECT_EQ(Cell(), text);
    Open(editor, text);
    Type("1");
    PressKey(vkEscape);
    EXPECT_EQ(Cell(), text);
    EXPECT_TRUE(grid.Focused());
  }
}

TEST_F(Editing, LookupCompletesAndRemembers) {
  grid.Lookup = grid.LookupHistory = true;
  grid.LookupItems.SetCommaText("Apple,Apricot");
  Type("ap");
  EXPECT_EQ(Box().GetText(), "apple");
  EXPECT_EQ(Box().GetSelText(), "ple");
  Type("r");
  EXPECT_EQ(Box().GetText(), "apricot");
  EXPECT_EQ(Box().GetSelText(), "icot");
  PressKey(vkBack);
  PressKey(vkHome);
  PressKey(vkReturn);
  EXPECT_EQ(Cell(), "apr");
  EXPECT_EQ(grid.LookupItems.Text(2), "apr");
}

TEST_F(Editing, PastingObeysTheType) {
  Open(edNumeric, "7");
  Clipboard().SetText("12a");
  Box().WMPaste();
  EXPECT_EQ(Cell(), "7");
  Clipboard().SetText("12");
  Box().WMPaste();
  EXPECT_EQ(Cell(), "12");
  grid.OnClipboardCut = [](TObject*, bool& allow) { allow = false; };
  Box().WMCut();
  EXPECT_EQ(Cell(), "12");
}

TEST_F(Editing, APasswordNeverReachesTheClipboard) {
  Clipboard().SetText("before");
  Open(edPassword, "secret");
  Box().WMCopy();
  Box().WMCut();
  EXPECT_EQ(Clipboard().GetText(), "before");
}

TEST_F(Editing, ADateWithoutItsCheckMarkIsAnEmptyCell) {
  TGridDatePicker& picker = grid.Editors().DatePicker();
  picker.ShowCheckbox = true;
  Open(edDateEdit, "05/17/2024");
  testing::Click(picker.Mark(), 6, picker.Mark().GetHeight() / 2);
  EXPECT_FALSE(picker.Mark().GetChecked());
  PressKey(vkSpace);
  PressKey(vkReturn);
  EXPECT_EQ(Cell(), "05/17/2024");
  Open(edDateEdit, "05/17/2024");
  PressKey(vkSpace);
  PressKey(vkReturn);
  EXPECT_EQ(Cell(), "");
}

TEST_F(Editing, AMaskShapesTheTextAndAFullOneAdvances) {
  grid.OnGetEditMask = [](TObject*, int, int, std::string& mask) { mask = ">LL-00"; };
  grid.Navigation.AdvanceAuto = grid.Navigation.AdvanceOnEnter = true;
  Type("a1b-x42");
  EXPECT_EQ(Cell(), "AB-42");
  EXPECT_EQ(Current(), (TGridCoord{2, 1}));
}

TEST_F(Editing, SeveralLinesInAMergedRange) {
  grid.Multilinecells = true;
  grid.MergeCells(1, 1, 2, 2);
  Type("a");
  EXPECT_EQ(Box().GetWidth(), grid.GetMergedCellSize(1, 1).x - 1);
  PressKey(vkReturn, {.ctrl = true});
  Type("b");
  PressKey(vkUp);
  ASSERT_TRUE(grid.GetEditorMode());
  PressKey(vkDown);
  PressKey(vkDown);
  EXPECT_EQ(Cell(), "a\r\nb");
  EXPECT_EQ(Current(), (TGridCoord{1, 3}));
}

TEST_F(Editing, EnterAdvancesOverLockedCellsAndGrowsTheGrid) {
  grid.Navigation.AdvanceOnEnter = true;
  grid.OnCanEditCell = [](TObject*, int, int col, bool& can) { can = col != 2; };
  Type("a");
  PressKey(vkReturn);
  EXPECT_EQ(Current(), (TGridCoord{3, 1}));
  EXPECT_TRUE(grid.GetEditorMode());
  grid.AdvanceCell(3, 4, true);
  EXPECT_EQ(Current(), (TGridCoord{1, 1}));
  grid.AdvanceCell(1, 1, false);
  EXPECT_EQ(Current(), (TGridCoord{3, 4}));

  int added = 0;
  grid.Navigation.AdvanceInsert = true;
  grid.OnAutoAddRow = grid.OnAutoInsertCol = [&](TObject*, int index) { added = index; };
  PressKey(vkReturn);
  EXPECT_EQ(Current(), (TGridCoord{1, 5}));
  EXPECT_EQ(added, 5);
  grid.Navigation.AdvanceDirection = adTopBottom;
  grid.AdvanceCell(3, 5, true);
  EXPECT_EQ(Current(), (TGridCoord{4, 1}));
  EXPECT_EQ(added, 4);

  grid.Navigation.AdvanceInsert = false;
  grid.OnCanEditCell = [](TObject*, int, int, bool& can) { can = false; };
  grid.AdvanceCell(4, 1, true);
  EXPECT_EQ(Current(), (TGridCoord{4, 1}));
}

TEST_F(Editing, TheCursorWalksOneCellAndAlwaysEditFollows) {
  grid.Navigation.CursorWalkEditor = true;
  grid.SetCol(3);
  Open(edNormal, "x");
  PressKey(vkHome);
  PressKey(vkLeft);
  EXPECT_EQ(Current(), (TGridCoord{2, 1}));
  grid.Navigation.AlwaysEdit = true;
  ClickCell(1, 3);
  testing::ProcessEvents();
  EXPECT_TRUE(Box().Focused());
  EXPECT_EQ(Box().GetText(), "1,3");
}

TEST_F(Editing, SpinEditsStepWithinTheirBounds) {
  TGridSpin& spin = grid.Editors().Spin();
  spin.Increment = 10;
  int told = 0;
  grid.OnSpinClick = [&](TObject*, int, int, int value, bool) { told = value; };
  Open(edSpinEdit, "95");
  PressKey(vkPageUp);
  EXPECT_EQ(spin.GetValue(), 95);
  Open(edSpinEdit, "90");
  PressKey(vkPageUp);
  EXPECT_EQ(spin.GetValue(), 100);
  testing::Click(spin.Buttons(), 5, spin.Buttons().GetHeight() - 3);
  EXPECT_EQ(told, 90);
  spin.MaxValue = 0;
  spin.SetValue(-500);
  PressKey(vkReturn);
  EXPECT_EQ(Cell(), "-500");

  Open(edTimeSpinEdit, "00:00:00");
  spin.Select(8, 0);
  PressKey(vkDown);
  EXPECT_EQ(spin.GetText(), "23:59:59");
  Open(edDateSpinEdit, "01/31/2024");
  spin.Select(1, 0);
  PressKey(vkUp);
  PressKey(vkReturn);
  EXPECT_EQ(Cell(), "02/29/2024");
}

TEST_F(Editing, AListStoresItsChoiceAndTellsOfIt) {
  TGridCombo& combo = grid.Editors().Combo();
  combo.Items().SetCommaText("low,middle,high");
  std::string told;
  grid.OnComboChange = [&](TObject*, int, int, int item, const std::string& text) {
    told = std::to_string(item) + text;
  };
  grid.SetCol(2);
  Open(edComboList, "middle");
  PressKey(vkDown);
  EXPECT_EQ(told, "2high");
  PressKey(vkLeft);
  EXPECT_EQ(Cell(2), "high");
  EXPECT_EQ(Current(), (TGridCoord{1, 1}));

  grid.Lookup = true;
  Open(edComboEdit, "");
  Type("m");
  EXPECT_EQ(told, "-1m");
  PressKey(vkReturn);
  EXPECT_EQ(Cell(), "middle");
  for (const auto& [asked, taken] : {std::pair{14, 14}, {13, 14}, {32, 32}, {33, 32}}) {
    combo.SetButtonWidth(asked);
    EXPECT_EQ(combo.GetButtonWidth(), taken);
  }
}

TEST_F(Editing, KeysReachTheEditorWhileItsListIsOpen) {
  TGridCombo& combo = grid.Editors().Combo();
  combo.Items().SetCommaText("low,middle,high");
  grid.MouseActions.DirectComboDrop = true;
  const std::tuple<TEditorType, std::vector<int>, const char*> cases[] = {
      {edComboEdit, {'M', 'X', vkReturn}, "mx"}, {edComboEdit, {'M', vkEscape}, "middle"},
      {edComboEdit, {vkDown, vkTab}, "high"},    {edComboEdit, {vkDown, 'M', vkReturn}, "m"},
      {edComboList, {vkUp, vkReturn}, "low"},    {edComboList, {vkDown, vkEscape}, "middle"},
      {edComboList, {vkReturn}, "middle"}};
  for (const auto& [editor, keys, text] : cases) {
    Open(editor, "middle");
    ASSERT_TRUE(combo.GetDroppedDown());
    for (const int key : keys) testing::PressListKey(key);
    EXPECT_EQ(Cell(), text) << editor;
    EXPECT_FALSE(grid.GetEditorMode());
  }
}

TEST_F(Editing, AListThatAPressOpensDropsAtTheRelease) {
  type = edComboList;
  TGridCombo& combo = grid.Editors().Combo();
  combo.Items().SetCommaText("low,high");
  grid.MouseActions.DirectEdit = grid.MouseActions.DirectComboDrop = true;
  grid.OnClickCell = [&](TObject*, int, int) { EXPECT_FALSE(combo.GetDroppedDown()); };
  ClickCell(2, 2);
  testing::ProcessEvents();
  EXPECT_TRUE(combo.GetDroppedDown());
}

TEST_F(Editing, TheButtonAsksTheOwnerAndScrollingEndsTheEdit) {
  grid.SetRowCount(100);
  grid.SetRow(5);
  grid.OnEllipsClick = [](TObject*, int, int, std::string& text) { text += "+"; };
  Open(edEditBtn, "a");
  PressKey(vkF4);
  testing::Click(grid.Editors().EditButton().ButtonHolder());
  grid.SetTopRow(2);
  EXPECT_FALSE(grid.GetEditorMode());
  EXPECT_EQ(Cell(1, 5), "a++");
}

TEST_F(Editing, AnEditInsideMarkupWritesItsValueBack) {
  grid.SetColWidth(1, 150);
  grid.SetRowHeight(1, 40);
  grid.SetCellText(1, 1, R"(<CONTROL TYPE="EDIT" ID="a" VALUE="old" WIDTH="100"><B></B>)");
  std::vector<std::string> values;
  grid.OnControlEditDone = [&](TObject*, int, int, const std::string&, const std::string&,
                               const std::string& value) { values.push_back(value); };
  const TRect cell = grid.CellRect(1, 1);
  testing::Click(grid, cell.left + 30, cell.top + 12);
  Type("type \"w");
  PressKey(vkReturn);
  testing::Click(grid, cell.left + 30, cell.top + 12);
  PressKey(vkReturn);
  EXPECT_EQ(values, (std::vector<std::string>{"type \"w", "type \"w"}));
}

TEST_F(Editing, TheFooterTotalsFollowAndItsRowIsNeverCurrent) {
  FillColumn(1, std::vector<std::string>(40, "1"));
  grid.GetCellProperties(1, 40).FooterTotal = TCellProperties::Total::Sum;
  grid.FloatingFooter.SetVisible(true);
  EXPECT_EQ(grid.FooterPanel().GetHeight(), 20);
  grid.OnCellValidate = [](TObject*, int, int, std::string& text, bool&) { text += "0"; };
  Type("5");
  PressKey(vkReturn);
  EXPECT_EQ(Cell(1, 40), "88.00");
  for (int page = 0; page < 4; ++page) PressKey(vkPageDown);
  EXPECT_EQ(grid.GetRow(), 39);
  EXPECT_LE(grid.CellRect(1, 39).bottom, grid.FooterPanel().GetTop());

  grid.SetCellText(2, 39, "17");
  const TFooterPanel& footer = grid.FooterPanel();
  EXPECT_EQ(footer.ExpandTemplate("Total: <#2> items<#x>"), "Total: 17 items");
  EXPECT_EQ(footer.ExpandTemplate("<#2> <#2"), "17 <#2");
}

TEST_F(Editing, FlatScrollBarsHaveTheirOwnWidthAndColour) {
  grid.SetRowCount(100);
  const int usual = grid.ClientWidth() + grid.GetScrollWidth();
  grid.SetScrollType(ssFlat);
  grid.SetScrollWidth(30);
  grid.SetScrollColor(clRed);
  EXPECT_EQ(grid.ClientWidth(), usual - 30);
  EXPECT_EQ(testing::GrabImage(grid).Canvas().GetPixel(grid.GetWidth() - 28, 200), clRed);
}

}  // namespace
}  // namespace quillbox
