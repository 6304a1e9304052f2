#include <memory>

#include "controls/grid/painting/cell_glyphs.h"
#include "controls/grid/painting/measure.h"
#include "controls/grid/parts.h"
#include "controls/grid/tests/grid_fixture.h"

namespace quillbox {
namespace {

// Letters are 5 wide and 10 high.
class Looks : public GridFixture {
 protected:
  Looks() {
    SetMeasurer(&measurer_);
    grid.Font().SetHeight(-10);
    grid.SetColCount(4);
    grid.SetRowCount(6);
  }
  ~Looks() override { SetMeasurer(nullptr); }
  struct Colors {
    TColor ground, text;
    bool selected, fixed;
  };
  Colors ColorsOf(int col, int row, TGridDrawState state = 0) {
    TBrush brush;
    TFont font;
    TAlignment halign;
    TVAlignment valign;
    bool wrap = false;
    grid.GetCellColors(col, row, state, false, true, true, brush, font, halign, valign, wrap);
    return {brush.GetColor(), font.GetColor(), (state & gdSelected) != 0, (state & gdFixed) != 0};
  }
  // The leftmost pixel of a colour inside a cell, from the cell's right edge.
  int FromRight(int col, int row, TColor color) {
    grid.Invalidate();
    testing::ProcessEvents();
    const TBitmap image = testing::GrabImage(grid);
    const int frame = (grid.GetWidth() - grid.ClientWidth()) / 2;
    const TRect cell = grid.CellRect(col, row).Offset(frame, frame);
    for (int x = cell.left; x < cell.right; ++x) {
      for (int y = cell.top; y < cell.bottom; ++y) {
        const std::uint32_t pixel = image.ScanLine(y)[x];
        if (RGB(pixel >> 16, pixel >> 8, pixel) == color) return cell.right - x;
      }
    }
    return -1;
  }

 private:
  PlainMeasurer measurer_;
};

TEST_F(Looks, ColumnsFitTheirTexts) {
  FillColumn(1, {"aaaaaaaa", "aaaaaaaaaaa", "a", "", ""});
  grid.AutoSizeColumn(1);
  EXPECT_EQ(grid.GetColWidth(1), 55 + 4 + 2 + 2 + 2);  // text, its offsets, offset, lines, air
  grid.MaxColWidth = 50;
  grid.AutoSizeColumn(1);
  EXPECT_EQ(grid.GetColWidth(1), 50);
  grid.MinColWidth = 50;  // equal limits are none
  grid.AutoSizeColumn(1);
  EXPECT_EQ(grid.GetColWidth(1), 65);
  grid.AutoSizeGrowOnly = true;
  grid.SetColWidth(1, 200);
  grid.AutoSizeColumn(1);
  EXPECT_EQ(grid.GetColWidth(1), 200);
  grid.AutoSizeGrowOnly = false;

  grid.MergeCells(1, 2, 2, 1);  // a text across columns decides for none of them
  grid.OnUpdateColumnSize = [](TObject*, int, int& width) { width += 100; };
  grid.MinColWidth = grid.MaxColWidth = 0;
  grid.AutoSizeColumn(1);
  EXPECT_EQ(grid.GetColWidth(1), 50 + 100);

  grid.OnGetCellColor = [](TObject*, int row, int, TGridDrawState, TBrush&, TFont& font) {
    if (row == 3) font.SetHeight(-200);
  };
  grid.AutoSizeColumn(1);
  EXPECT_EQ(grid.GetColWidth(1), 100 + 4 + 6 + 100);
}

TEST_F(Looks, RowsFitTheirLines) {
  grid.Multilinecells = true;
  grid.SetCellText(1, 2, "a\r\nb\r\nc");
  grid.AutoSizeRows(false, 1);
  EXPECT_EQ(grid.GetRowHeight(2), 3 * (10 + 2) + 1);
  EXPECT_EQ(grid.GetRowHeight(1), 10 + 2 + 1);

  grid.Multilinecells = false;
  grid.WordWrap = true;
  grid.SetColWidth(1, 26);  // room for four letters
  grid.SetCellText(1, 1, "aaa bbb ccc");
  grid.AutoSizeRow(1);
  EXPECT_EQ(grid.GetRowHeight(1), 30 + 4 + 2 + 2);
}

TEST_F(Looks, TurnedTextsTakeTheirRoom) {
  struct Case {
    int angle;
    TPoint size;   // of the cell's content
    TPoint start;  // of the text, aligned to the left and top of (10, 20, 110, 120)
  };
  const Case cases[] = {
      {0, {52, 22}, {10, 20}},
      {90, {22, 52}, {10, 60}},
      {180, {52, 22}, {50, 30}},
      {270, {22, 52}, {20, 20}},
      {45, {28 + 7 + 12, 28 + 7 + 12}, {10, 48}},
  };
  for (const Case& c : cases) {
    grid.SetRotatedCell(1, 0, c.angle, "aaaaaaaa");  // 40 x 10
    TPoint size;
    grid.GetCellTextExtent(1, 0, false, size);
    EXPECT_EQ(size, c.size) << c.angle;
    const TRect rect{10, 20, 110, 120};
    EXPECT_EQ(RotatedTextOrigin(rect, c.angle, {40, 10}, taLeftJustify, vtaTop, {0, 0}), c.start) << c.angle;
  }
  // To the right and bottom two pixels stay free.
  EXPECT_EQ(RotatedTextOrigin({0, 0, 100, 100}, 90, {40, 10}, taRightJustify, vtaBottom, {2, 2}), (TPoint{86, 96}));
}

TEST_F(Looks, ColorsFollowTheirOrder) {
  const TColor own = RGB(1, 2, 3);
  grid.Bands.Active = true;
  grid.Bands.PrimaryLength = 2;
  grid.Bands.PrimaryColor = clYellow;
  grid.Bands.SecondaryColor = clAqua;
  grid.SetSelection({3, 5, 3, 5});
  grid.GetCellProperties(1, 2).SetBrushColor(own);
  EXPECT_EQ(ColorsOf(1, 1).ground, clYellow);
  EXPECT_EQ(ColorsOf(2, 2).ground, clYellow);
  EXPECT_EQ(ColorsOf(1, 3).ground, clAqua);
  EXPECT_EQ(ColorsOf(1, 2).ground, own);
  EXPECT_EQ(ColorsOf(3, 5).ground, clHighlight);
  EXPECT_EQ(ColorsOf(3, 5).text, clHighlightText);

  grid.SetSelection({1, 0, 2, 3});
  EXPECT_TRUE(ColorsOf(1, 2).selected);  // the selection covers a colour of its own
  EXPECT_EQ(ColorsOf(1, 2).ground, clHighlight);
  EXPECT_TRUE(ColorsOf(1, 0).fixed);  // but no heading
  EXPECT_EQ(ColorsOf(1, 0).ground, grid.GetFixedColor());
  grid.OnGetCellColor = [&](TObject*, int row, int col, TGridDrawState state, TBrush& brush, TFont&) {
    if (row == 0) brush.SetColor(state & gdFixed ? clLime : clRed);
    if (col == 1) brush.SetColor(clFuchsia);
  };
  EXPECT_EQ(ColorsOf(2, 0).ground, clLime);  // the event has the last word
  EXPECT_EQ(ColorsOf(1, 4).ground, clFuchsia);
  EXPECT_EQ(ColorsOf(1, 2).ground, clHighlight);

  grid.SelectionColor = clNone;
  EXPECT_EQ(ColorsOf(2, 2).ground, clHighlight);
  EXPECT_EQ(ColorsOf(2, 2, gdFocused).ground, clYellow);
  grid.ShowSelection = false;
  EXPECT_FALSE(ColorsOf(2, 2).selected);
}

TEST_F(Looks, FlaggedRowsAreShownSelected) {
  grid.MouseActions.DisjunctRowSelect = true;
  grid.SetRowSelected(2, true);
  grid.SetRow(4);
  EXPECT_TRUE(ColorsOf(1, 2).selected);
  EXPECT_EQ(ColorsOf(1, 4).ground, grid.GetColor());  // the current row is not
}

TEST_F(Looks, GraphicsStandBesideTheText) {
  const TColor mark = RGB(250, 1, 2);
  TBitmap glyph(15, 15);
  glyph.Canvas().Brush().SetColor(mark);
  glyph.Canvas().FillRect({0, 0, 15, 15});
  glyph.Canvas().SetPixel(0, 14, clWhite);  // names the colour that is left out
  grid.ControlLook.ControlStyle = csGlyph;
  grid.ControlLook.CheckedGlyph = glyph;
  grid.SetSelection({3, 5, 3, 5});
  grid.SetColWidth(1, 100);
  grid.SetCellText(1, 1, "aaaaaa");  // 30 wide
  TCellGraphic& check = grid.CreateCellGraphic(1, 1);
  check.CellType = ctCheckBox;
  check.CellBoolean = true;
  Show();
  const int line = 1;
  EXPECT_EQ(FromRight(1, 1, mark), 100 - 1 - line);
  grid.OnGetAlignment = [](TObject*, int, int, TAlignment& across, TVAlignment&) { across = taRightJustify; };
  EXPECT_EQ(FromRight(1, 1, mark), 50 + line);
  grid.SetCellText(1, 1, "");
  EXPECT_EQ(FromRight(1, 1, mark), 16 + line);
  grid.ControlLook.ControlStyle = csTheme;  // no styles of another system here
  EXPECT_EQ(FromRight(1, 1, mark), -1);

  // A picture in a cell that is narrower begins at its left.
  TImageList images(&form, 15, 15);
  images.Add(glyph);
  grid.GridImages = &images;
  TCellGraphic& image = grid.CreateCellGraphic(2, 1);
  image.CellType = ctImageList;
  image.CellHAlign = haCenter;
  EXPECT_EQ(FromRight(2, 1, mark), 64 - line - (62 - 15) / 2);
  grid.SetColWidth(2, 10);
  EXPECT_EQ(FromRight(2, 1, mark), 10 - 1 - line);
}

TEST_F(Looks, WrongTextsNeverStopPainting) {
  const char* const texts[] = {"",   "abc", "1.5",    "-7",        "99999999999", "<",
                               "<B", "=x",  "{\\rtf", "a<A href=", "\r\r"};
  grid.SetRowCount(20 + 1);
  grid.SetColCount(12);
  grid.SetDefaultColWidth(30);
  for (int type = ctBitmap; type <= ctVirtCheckBox; ++type) {
    for (int col = 1; col < 12; ++col) {
      grid.CreateCellGraphic(col, type + 1).CellType = static_cast<TCellType>(type);
      grid.SetCellText(col, type + 1, texts[col - 1]);
    }
  }
  int drawn = 0;
  grid.OnDrawCell = [&](TObject*, int, int, const TRect&, TGridDrawState) { ++drawn; };
  Show();
  testing::GrabImage(grid);
  EXPECT_GE(drawn, 12 * 19);
  grid.AutoSizeColumns(true);
}

TEST_F(Looks, PicturesFitTheirCell) {
  struct Case {
    TSize picture;
    int mode;
    TSize shown;
  };
  const Case cases[] = {
      {{200, 100}, 0, {200, 100}}, {{200, 100}, 1, {100, 100}}, {{200, 100}, 2, {100, 50}},
      {{200, 100}, 3, {100, 100}}, {{200, 100}, 4, {100, 50}},  {{50, 20}, 2, {100, 40}},
      {{50, 20}, 3, {50, 20}},     {{50, 20}, 4, {50, 20}},
  };
  for (const Case& c : cases) {
    TCellGraphic graphic;
    graphic.CellType = ctPicture;
    graphic.CellAngle = c.mode;
    graphic.SetObject(std::make_unique<TBitmap>(c.picture.cx, c.picture.cy));
    EXPECT_EQ(graphic.PictureSize(100, 100), c.shown) << c.picture.cx << " in mode " << c.mode;
    TCellGraphic copy;
    copy.Assign(graphic);
    EXPECT_EQ(copy.CellAngle, c.mode);
    EXPECT_EQ(copy.Object(), nullptr);
  }
  grid.SortSettings.SetRow(1);
  EXPECT_THROW(grid.SortSettings.SetRow(2), Exception);
  EXPECT_EQ(grid.SortSettings.GetRow(), 1);
}

TEST_F(Looks, EachSideOfABorderHasItsPen) {
  int asked = 0;
  grid.OnGetCellBorderProp = [&](TObject*, int, int, TPen& left, TPen&, TPen&, TPen&) {
    ++asked;
    left.SetColor(clRed);
  };
  Show();
  EXPECT_EQ(FromRight(1, 1, clRed), -1);
  EXPECT_GT(asked, 0);  // also where there is no border
  grid.OnGetCellBorder = [](TObject*, int, int, TPen&, TCellBorders& sides) { sides = cbLeft; };
  EXPECT_EQ(FromRight(1, 1, clRed), grid.GetColWidth(1) - 1);
}

TEST_F(Looks, AGridGrowsAndShrinksWithItsForm) {
  auto& later = *new TAdvStringGrid(&form);  // the form has its size already
  later.SetParent(&form);
  grid.SetAlign(alNone);
  for (TAdvStringGrid* each : {&grid, &later}) {
    each->SetBounds(10, 10, 400, 300);
    each->SizeWithForm = true;
  }
  Show();
  const std::pair<TSize, TSize> sizes[] = {{{540, 430}, {440, 330}},
                                           {{120, 110}, {20, 10}},
                                           {{300, 200}, {200, 100}},
                                           {{80, 430}, {200, 100}},  // nothing would be left of it
                                           {{540, 430}, {440, 330}}};
  for (const auto& [window, size] : sizes) {
    form.SetClientSize(window.cx, window.cy);
    testing::ProcessEvents();
    for (const TAdvStringGrid* each : {&grid, &later})
      EXPECT_EQ(each->BoundsRect(), TRect::Sized(10, 10, size.cx, size.cy)) << window.cx << " x " << window.cy;
  }
}

}  // namespace
}  // namespace quillbox
