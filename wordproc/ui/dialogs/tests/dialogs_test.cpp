#include "wordproc/ui/dialogs/page_dialog.h"
#include "wordproc/ui/dialogs/table_select.h"
#include "wordproc/ui/toolbar/tests/tools_window.h"

namespace quillbox::wp {
namespace {

using testing::Click;
using testing::Find;
using testing::WhenModal;
using ToolDialogsTest = ToolsWindowTest;

TEST(ValueEdit, ReadsAndShowsInItsUnit) {
  TForm form;
  auto* edit = Make<TWPValueEdit>(&form);
  form.Show();
  const std::tuple<TWPEditUnit, const char*, int> cases[] = {{euCm, "2.5 cm", 1417},
                                                             {euCm, "abc", 0},
                                                             {euPt, "-3", 0},
                                                             {euMultiple, "0.5", 240},
                                                             {euInch, "99999999999", 1000000000},
                                                             {euCm, "1.2.3", 0}};
  for (const auto& [unit, text, value] : cases) {
    edit->SetUnitType(unit);
    edit->SetText(text);
    EXPECT_EQ(edit->GetValue(), value) << text;
  }
  EXPECT_EQ(edit->GetText(), "0");

  int changes = 0;
  edit->OnChange = [&](TObject*) { ++changes; };
  edit->SetValue(1441);
  EXPECT_EQ(edit->GetText(), "2.54 cm");
  edit->SetUnitType(euInch);
  testing::PressKey(*edit, vkUp);
  Click(*edit->Controls(0), 5, 2);
  EXPECT_EQ(edit->GetText(), "1.20 in");
  EXPECT_EQ(edit->GetValue(), 1441 + 2 * 144);
  EXPECT_EQ(changes, 3);
  edit->SelectAll();
  testing::TypeText(*edit, "-x2");
  EXPECT_EQ(edit->GetValue(), 2880);
}

TEST_F(ToolDialogsTest, PageSetUpIsOneStepAndOnlyLookingChangesNothing) {
  Load("\\paperw11906\\paperh16838\\margl1001 text");
  const PageBlock before = editor->GetHeader().Page;
  TWPPagePropDlg dialog;
  WhenModal([](TForm& window) {
    EXPECT_EQ(Find<TComboBox>(window, "cbxPaperSize").GetText().find("A4") == std::string::npos, false);
    EXPECT_FALSE(Find<TWPValueEdit>(window, "PW").GetEnabled());
    Click(Find<TButton>(window, "OK"));
  });
  EXPECT_TRUE(dialog.Execute());
  EXPECT_FALSE(editor->GetModified());

  WhenModal([](TForm& window) {
    Find<TRadioGroup>(window, "Orientation").SetItemIndex(1);
    Find<TWPValueEdit>(window, "MB").SetText("7");
    Find<TWPValueEdit>(window, "MT").SetFocus();
    Find<TWPValueEdit>(window, "MT").SetText("15");
    Find<TWPValueEdit>(window, "ML").SetFocus();
    EXPECT_EQ(Find<TWPValueEdit>(window, "MT").GetText(), "14.00 cm");
    Click(Find<TButton>(window, "OK"));  // is refused
    testing::ProcessEvents();
    Find<TWPValueEdit>(window, "MT").SetText("2.54");
    Click(Find<TButton>(window, "OK"));
  });
  EXPECT_TRUE(dialog.Execute());
  const PageBlock& page = editor->GetHeader().Page;
  EXPECT_EQ(std::tuple(page.Landscape, page.Width, page.Height, page.TopMargin, page.LeftMargin),
            std::tuple(true, 16838, 11906, 1440, 1001));
  editor->Undo();
  EXPECT_EQ(page, before);
}

TEST_F(ToolDialogsTest, ThePapersOfTheCallerStayUnlessThePrintersAreWanted) {
  editor->PaperDefs().Add({"", "Index card", 7200, 4320, 0, false});
  TWPPagePropDlg dialog;
  for (const bool from_printer : {false, true}) {
    dialog.Options.Set(ppoGetPrinterPaperList, from_printer);
    WhenModal([&](TForm& window) {
      for (const char* name : {"PaperSize", "Margins", "btnPrinter", "btnOK", "btnCancel"})
        EXPECT_TRUE(window.FindComponent(name)) << name;
      EXPECT_EQ(Find<TComboBox>(window, "cbxPaperSize").Items().IndexOf("Index card") >= 0, !from_printer);
      Click(Find<TButton>(window, "Cancel"));
    });
    EXPECT_FALSE(dialog.Execute());
  }
}

TEST_F(ToolDialogsTest, ThePickerGrowsAndInsertsWhatWasDraggedOver) {
  Load("text");
  WhenModal([](TForm& window) {
    const int cell = static_cast<TWPTableSelect&>(window).CellSize(), width = window.GetWidth();
    auto& grid = Find<TPaintBox>(window, "PaintBox1");
    Click(grid, grid.GetWidth() - 1, cell);
    testing::Drag(grid, {2, 2}, {grid.GetWidth() + cell, cell});
    EXPECT_GT(window.GetWidth(), width);
    Click(grid, 3 * cell, 2 * cell);
    EXPECT_EQ(Find<TPanel>(window, "Status").GetCaption(), "3 X2");
    testing::PressKey(window, vkReturn);
  });
  ShowTableSelect(&form, bar, editor);
  int cells = 0;
  for (const TWPParRecord& par : editor->Document().Body()) cells += par.IsCell();
  EXPECT_EQ(cells, 6);

  WhenModal([](TForm& window) { testing::PressKey(window, vkEscape); });
  editor->SetModified(false);
  ShowTableSelect(&form, nullptr, editor);
  EXPECT_FALSE(editor->GetModified());
}

}  // namespace
}  // namespace quillbox::wp
