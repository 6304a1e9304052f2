#include <random>

#include "controls/grid/export/clipboard.h"
#include "controls/grid/tests/grid_fixture.h"
#include "platform/ui/clipboard.h"
#include "wordproc/document/document.h"

namespace quillbox {
namespace {

using Texts = std::vector<std::string>;

class ClipboardTest : public GridFixture {
 protected:
  ClipboardTest() { grid.SetOptions(grid.GetOptions() | goEditing); }
  std::string Copied(const TGridRect& rect) {
    grid.SetSelection(rect);
    grid.CopySelectionToClipboard();
    return Clipboard().GetText();
  }
  void PasteInto(const TGridRect& rect, const std::string& text) {
    Clipboard().SetText(text);
    grid.SetSelection(rect);
    grid.PasteSelectionFromClipboard();
  }
};

TEST_F(ClipboardTest, CellsTravelAsText) {
  Fill(5, 6);
  EXPECT_EQ(Copied({1, 1, 2, 2}), "1,1\t2,1\r\n1,2\t2,2\r\n");
  EXPECT_EQ(Copied({1, 1, 2, 1}), "1,1\t2,1");
  EXPECT_EQ(grid.PasteText(1, 4, "a\tb\tc\r\nd\te\tf\r\n"), 7);
  EXPECT_EQ(grid.GetCellText(3, 5), "f");
  EXPECT_EQ(grid.GetRowCount(), 6);
  grid.PasteText(4, 5, "x\ty\nz\n");  // line ends of other programs; the grid grows
  EXPECT_EQ(grid.GetCellText(5, 5), "y");
  EXPECT_EQ(grid.GetCellText(4, 6), "z");
  EXPECT_EQ(grid.GetRowCount(), 7);
  grid.Navigation.AllowClipboardRowGrow = false;
  grid.PasteText(1, 6, "p\r\nq");
  EXPECT_EQ(grid.GetRowCount(), 7);
  grid.SetOptions(grid.GetOptions() & ~goEditing);
  EXPECT_EQ(grid.PasteText(1, 1, "no"), 0);
}

// A name such as "=SUM" would be computed where it is pasted. The grid itself gets it back as it was.
TEST_F(ClipboardTest, ATextThatLooksLikeAFormulaStaysAText) {
  Fill(5, 6);
  const Texts texts{"=1+1", "- no buses", "-5", "@SUM(A1)"};
  for (int i = 0; i < 4; ++i) grid.SetCellText(i + 1, 1, texts[static_cast<size_t>(i)]);
  EXPECT_EQ(Copied({1, 1, 4, 1}), " =1+1\t- no buses\t-5\t @SUM(A1)");
  grid.SetSelection({1, 3, 1, 3});
  grid.PasteSelectionFromClipboard();
  for (int i = 0; i < 4; ++i) EXPECT_EQ(grid.GetCellText(i + 1, 3), texts[static_cast<size_t>(i)]);
}

TEST_F(ClipboardTest, ACellStaysOneCellInOtherPrograms) {
  Fill(4, 6);
  grid.SetCellText(2, 2, "the \"");
  EXPECT_EQ(Copied({1, 2, 2, 2}), "1,2\t\"the \"\"\"");
  grid.SetCellText(2, 2, "the \"best\" one");  // as it is pasted into a letter
  EXPECT_EQ(Copied({1, 2, 2, 2}), "1,2\tthe \"best\" one");
  grid.SetCellText(2, 2, "\"Best\" of all");
  EXPECT_EQ(Copied({1, 2, 2, 2}), "1,2\t\"\"\"Best\"\" of all\"");
  const std::string text = "Ann:\tyes\r\nno\nwell";
  grid.SetCellText(1, 1, text);
  EXPECT_EQ(Copied({1, 1, 2, 1}), "Ann: yes no well\t2,1");
  grid.SetSelection({1, 3, 1, 3});
  grid.PasteSelectionFromClipboard();
  EXPECT_EQ(grid.GetCellText(1, 3), text);
  EXPECT_EQ(Copied({1, 1, 1, 1}), text);  // alone it parts nothing
}

TEST_F(ClipboardTest, ChosenRowsAreCopiedAndCut) {
  Fill(3, 6);
  grid.MouseActions.DisjunctRowSelect = true;
  Clipboard().SetText("mine");
  grid.CopySelectionToClipboard();
  EXPECT_EQ(Clipboard().GetText(), "mine");  // nothing is selected
  grid.SetRowSelected(2, true);
  grid.SetRowSelected(4, true);
  grid.CutSelectionToClipboard();
  EXPECT_EQ(Clipboard().GetText(), "0,2\t1,2\t2,2\r\n0,4\t1,4\t2,4\r\n");
  EXPECT_EQ(Column(1), (Texts{"1,1", "", "1,3", "", "1,5"}));
}

TEST_F(ClipboardTest, WordProcessorsGetATableWithItsHeadings) {
  Fill(4, 6);
  grid.SetCellText(2, 0, "N \xE9");
  grid.SetCellText(3, 2, "=1+1");
  grid.SetCellText(2, 3, "{a}\r\n\\b");
  grid.HideColumn(1);
  EXPECT_FALSE((Copied({1, 2, 2, 3}), Clipboard().HasFormat("Rich Text Format")));
  grid.Navigation.CopyTable = true;
  EXPECT_FALSE((Copied({1, 2, 1, 2}), Clipboard().HasFormat("Rich Text Format"))) << "one cell is no table";
  EXPECT_EQ(Copied({1, 2, 2, 3}), "2,2\t =1+1\r\n{a} \\b\t3,3\r\n");

  wp::TWPRTFText text;
  TMemoryStream rtf(Clipboard().GetFormat("Rich Text Format"));
  ASSERT_EQ(text.Io.LoadFromStream(rtf), wp::IoResult::Ok);
  std::u16string cells;
  for (const wp::TWPParRecord& par : text.Body()) {
    if (!par.IsCell()) continue;
    EXPECT_EQ(par.Empty() || par.AttrAt(0).Style.Has(wp::afsBold), par.Index() < 3) << par.Index();
    cells.append(par.Text()) += par.Has(wp::parCellHasNext) ? u'|' : u'#';
  }
  EXPECT_EQ(cells, u"0,0|N \u00E9|3,0#0,2|2,2| =1+1#0,3|{a}\n\\b|3,3#");
}

TEST_F(ClipboardTest, NoWordOfATableIsBrokenWhileOtherColumnsHaveRoom) {
  grid.Navigation.CopyTable = true;
  for (const auto& [columns, head, name, word] :
       {std::tuple(8, "St Mary", "COMMUNICATION WITH DOCTORS", "COMMUNICATION"),
        {16, "2024", "GUIDE & APPLICATION", "APPLICATION"}}) {
    grid.SetColCount(columns);
    grid.SetRowCount(2);
    for (int col = 0; col < columns; ++col) {
      grid.SetColWidth(col, 150);
      grid.SetCellText(col, 0, col == 0 ? "" : head);
      grid.SetCellText(col, 1, col == 0 ? name : "27.3%");
    }
    Copied({0, 0, columns - 1, 1});
    wp::TWPRTFText text;
    TMemoryStream rtf(Clipboard().GetFormat("Rich Text Format"));
    ASSERT_EQ(text.Io.LoadFromStream(rtf), wp::IoResult::Ok);
    constexpr double kTextWidth = 6.5 * 72;  // points
    TFont font("Arial", 8);
    font.SetHeight(-100);
    const wp::TWPParRecord* cell = text.FirstPar();
    for (int col = 0; col < columns; ++col, cell = cell->Next()) {
      const double padding = (cell->IndentLeft + cell->IndentRight) / 20.0;
      EXPECT_GT(kTextWidth * cell->Cell()->Width / wp::kRowWidth,
                font.Metrics().Width(col == 0 ? word : "27.3%") * 0.08 + padding)
          << columns << " " << col;
    }
  }
}

TEST_F(ClipboardTest, APasteGoesOnWithItsSeries) {
  struct Case {
    const char* pasted;
    Texts column;
  };
  const Case cases[] = {
      {"1\r\n3", {"1", "3", "5", "7", "9"}},
      {"1\r\n3\r\n", {"1", "3", "5", "7", "9"}},
      {"0.5\r\n1", {"0.5", "1", "1.50", "2.00", "2.50"}},
      {"x\r\ny", {"x", "y", "x", "y", "x"}},
      {"x", {"x", "x", "x", "x", "x"}},
      {"1\r\n2\r\n9", {"1", "2", "9", "4", "5"}},
      {"01/30/2026\r\n01/31/2026", {"01/30/2026", "01/31/2026", "02/01/2026", "02/02/2026", "02/03/2026"}},
  };
  grid.SetRowCount(6);
  grid.Navigation.AllowSmartClipboard = true;
  for (const Case& c : cases) {
    PasteInto({1, 1, 1, 5}, c.pasted);
    EXPECT_EQ(Column(1), c.column) << c.pasted;
  }
}

TEST_F(ClipboardTest, EveryKindOfPasteIsReportedAndTotalled) {
  grid.SetRowCount(6);
  grid.HideColumn(1);
  grid.FloatingFooter.SetVisible(true);
  grid.GetCellProperties(2, 5).FooterTotal = TCellProperties::Total::Sum;
  TGridRect changed;
  grid.OnCellsChanged = [&](TObject*, const TGridRect& rect) { changed = rect; };
  grid.Navigation.AllowSmartClipboard = true;
  PasteInto({1, 1, 1, 3}, "1\r\n2");
  EXPECT_EQ(grid.GetCellFloat(2, 5), 6);
  EXPECT_EQ(changed, (TGridRect{2, 1, 2, 3}));

  grid.Navigation.AllowFmtClipboard = true;
  Copied({1, 3, 1, 3});
  grid.SetRow(4);
  grid.PasteSelectionFromClipboard();
  EXPECT_EQ(grid.GetCellFloat(2, 5), 9);
}

TEST_F(ClipboardTest, CellsKeepEverythingInTheirOwnFormat) {
  Fill(6, 8);
  grid.Navigation.AllowFmtClipboard = true;
  grid.MergeCells(2, 2, 2, 2);
  grid.GetCellProperties(2, 4).SetBrushColor(clRed);
  TCellGraphic& radio = grid.CreateCellGraphic(3, 4);
  radio.CellType = ctRadio;
  auto options = std::make_unique<TStringList>();
  options->SetTextStr("yes\r\nno");
  radio.SetObject(std::move(options));
  auto picture = std::make_unique<TBitmap>(7, 5);
  TCellGraphic& image = grid.CreateCellGraphic(2, 5);
  image.CellType = ctBitmap;
  image.SetObject(std::move(picture));
  Copied({2, 2, 3, 5});

  TAdvStringGrid other(nullptr);
  other.SetColCount(4);
  other.SetRowCount(5);
  other.Navigation.AllowFmtClipboard = true;
  other.SetSelection({1, 1, 1, 1});
  other.PasteSelectionFromClipboard();
  EXPECT_EQ(other.GetCellText(2, 2), "2,2");  // covered
  EXPECT_EQ(other.GetMergeExtent(1, 1), (TPoint{1, 1}));
  EXPECT_EQ(other.GetCellProperties(1, 3).GetBrushColor(), clRed);
  ASSERT_TRUE(other.GetRadioOptions(2, 3));
  EXPECT_EQ(other.GetRadioOptions(2, 3)->Text(1), "no");
  EXPECT_EQ(other.GetCellGraphicSize(1, 4), (TPoint{0, 5}));

  // Half of a merged range is none, and a whole grid takes the place of everything.
  Copied({2, 2, 2, 3});
  other.PasteSelectionFromClipboard();
  EXPECT_FALSE(other.IsMergedCell(1, 1));
  Copied({0, 0, 5, 7});
  other.PasteSelectionFromClipboard();
  EXPECT_EQ(other.GetRowCount(), 8);
  EXPECT_EQ(other.GetCellText(5, 7), "5,7");
}

TEST_F(ClipboardTest, ChosenRowsArePastedAsRows) {
  Fill(3, 6);
  for (const int row : {2, 4}) grid.SetCellText(0, row, "");
  grid.GetCellProperties(2, 4).SetBrushColor(clRed);
  grid.MouseActions.DisjunctRowSelect = grid.Navigation.AllowFmtClipboard = true;
  Clipboard().SetText("mine");
  grid.CopySelectionToClipboard();
  EXPECT_EQ(Clipboard().GetText(), "mine");  // properties of rows that are not chosen are no content
  grid.SetRowSelected(2, true);
  grid.SetRowSelected(4, true);
  grid.CopySelectionToClipboard();

  TAdvStringGrid other(nullptr);
  other.SetColCount(3);
  other.SetRowCount(8);
  other.SetCellText(1, 7, "stays");
  other.Navigation.AllowFmtClipboard = true;
  other.SetSelection({1, 5, 1, 5});
  other.PasteSelectionFromClipboard();
  EXPECT_EQ(other.GetRowCount(), 8);
  EXPECT_EQ(other.GetCellText(1, 7), "stays");
  EXPECT_EQ(other.GetCellText(2, 5), "2,2");
  EXPECT_EQ(other.GetCellText(2, 6), "2,4");
  EXPECT_EQ(other.GetCellProperties(2, 6).GetBrushColor(), clRed);
}

TEST_F(ClipboardTest, DamagedCellsChangeNothing) {
  Fill(4, 5);
  grid.MergeCells(1, 1, 2, 2);
  grid.SetRotatedCell(3, 3, 45, "turned");
  TMemoryStream whole;
  WriteCellStream(grid, {0, 0, 3, 4}, 1, whole);
  const std::string sound(whole.Text());
  std::mt19937 random(11);
  int refused = 0;
  for (int i = 0; i < 3000; ++i) {
    std::string damaged = sound;
    if (i % 3 == 0)
      damaged.resize(random() % damaged.size());
    else
      damaged[random() % damaged.size()] = static_cast<char>(random());
    TAdvStringGrid target(nullptr);
    target.SetCellText(1, 1, "before");
    TMemoryStream stream(damaged);
    try {
      ReadCellStream(target, {1, 1}, stream);
    } catch (const Exception&) {
      ++refused;
      ASSERT_EQ(target.GetCellText(1, 1), "before");
      ASSERT_EQ(target.GetRowCount(), 5);
    }
  }
  EXPECT_GT(refused, 500);
}

}  // namespace
}  // namespace quillbox
