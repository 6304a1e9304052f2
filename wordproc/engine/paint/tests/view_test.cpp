#include <set>

#include "wordproc/document/edit/characters.h"
#include "wordproc/document/objects/line_and_image.h"
#include "wordproc/engine/layout/tests/laid_out.h"
#include "wordproc/engine/paint/print_layout.h"
#include "wordproc/engine/paint/table_commands.h"
#include "wordproc/formats/formats.h"

namespace quillbox::wp {
namespace {

// A window of pixels that paints only what the engine marks.
class Shown : public LaidOut, private EditorLink {
 public:
  explicit Shown(std::string_view sketch, int rows = 50, TSize size = {120, 64})
      : LaidOut(sketch, 10, rows), window_(size.cx, size.cy) {
    SetEditorLink(this);
    Painter.PaperColor = clWhite;
    View.SetWindowSize(size);
    FormatAndShow();
  }
  ~Shown() override { SetEditorLink(nullptr); }

  TBitmap& Painted() {
    const SavedCanvas saved(window_.Canvas());
    window_.Canvas().IntersectClipRect(std::exchange(marked, {}));
    Painter.PaintWindow(window_.Canvas());
    return window_;
  }
  TColor PixelAt(int x, int y) { return Painted().Canvas().GetPixel(x, y); }
  bool LooksAsIfPaintedAnew() {
    const TBitmap patched = Painted();
    Repaint();
    Painted();
    for (int y = 0; y < window_.GetHeight(); ++y)
      if (!std::equal(patched.ScanLine(y), patched.ScanLine(y) + window_.GetWidth(), window_.ScanLine(y)))
        return false;
    return true;
  }

  TRect marked;
  int posts = 0;

 private:
  void InvalidateArea(const TRect& area) override { marked = marked.United(area); }
  void ScrollWindow(const TRect& area, int dx, int dy) override {
    const TBitmap before = window_;
    window_.Canvas().Draw(dx, dy, before);
    marked = marked.Offset(dx, dy);
    InvalidateArea(dx != 0  ? area
                   : dy > 0 ? TRect{0, 0, area.right, dy}
                            : TRect{0, area.bottom + dy, area.right, area.bottom});
  }
  bool PostUpdate() override { return ++posts > 0; }
  TSize BoxSize() override { return View.WindowSize(); }
  void ResizeBox(TSize size) override { View.SetWindowSize(size); }

  TBitmap window_;
};

std::string Paragraphs(int count) {
  std::string sketch = "line";
  while (--count > 0) sketch += "|line";
  return sketch;
}

TEST(View, AnAccentWithoutWidthIsDrawnUnlessHidden) {
  const auto ink = [](std::u16string_view accent, WrtStyle style) {
    Shown engine("e");
    engine.Par(0).Append(accent, Look(style));
    engine.FormatAndShow();
    int pixels = 0;
    for (int i = 0; i < 20 * 16; ++i) pixels += engine.PixelAt(i % 20, i / 20) != clWhite;
    return pixels;
  };
  EXPECT_GT(ink(u"\u0301", {}), ink(u"", {}));
  EXPECT_EQ(ink(u"\u0301", {afsHidden}), ink(u"", {}));
}

TEST(View, MarksAllThatChangesAndLittleMore) {
  Shown engine(Paragraphs(30), 6, {160, 200});
  engine.Painted();
  InsertTextInPar(engine.Text, {&engine.Par(3), 0}, u"x", Look());
  engine.FormatAndShow();
  EXPECT_LT(engine.marked.Height(), 32);
  for (const TWPLayoutMode mode : {wplayNormal, wplayPageGap, wplayFullLayout}) {
    engine.View.SetLayoutMode(mode);
    const std::function<void()> steps[] = {
        [&] {
          InsertTextInPar(engine.Text, {&engine.Par(2), 0}, u"more words ", Look());
        },
        [&] { engine.Selection.SetSelection(3, 20); },
        [&] { engine.Selection.SetSelection(3, 9); },
        [&] { engine.Selection.ChangeSelectionStyle({afsUnderline}, true); },
        [&] {
          SetBorders(engine, {BorderChange::Set, BorderChange::Set, BorderChange::Set, BorderChange::Set});
        },
        [&] { engine.Selection.SetSelection(0, 0); },
        [&] { engine.View.ScrollDown(21); },
        [&] { DeleteParagraph(engine.Text, engine.Par(4)); },
        [&] { engine.Text.History.Undo(); },
    };
    for (const auto& step : steps) {
      engine.Painted();
      step();
      engine.FormatAndShow();
      EXPECT_TRUE(engine.LooksAsIfPaintedAnew()) << "mode " << int{mode} << ", step " << &step - steps;
    }
  }
}

TEST(View, ScrollsWithinTheTextAndFollowsTheCursor) {
  Shown engine(Paragraphs(20));
  int moves = 0;
  engine.Events.OnYPosChanged = [&](TObject*) { ++moves; };
  engine.View.ScrollUp(10);
  EXPECT_EQ(engine.View.ScrollY(), 0);
  engine.View.ScrollDown(70);  // more than a window: to the top of a line
  EXPECT_EQ(engine.View.ScrollY(), 64);
  engine.View.VScroll(ScrollCommand::End);
  EXPECT_EQ(engine.View.ScrollY(), 19 * 16 - 42);
  EXPECT_FALSE(engine.View.CaretIsInWindow());
  engine.Text.Cursor = {&engine.Par(5), 2};
  for (int i = 0; i < 10; ++i) engine.KeepCursorVisible();
  EXPECT_EQ(engine.View.CaretRect(), (TRect{20, 0, 22, 16}));
  EXPECT_EQ(moves, 1);
  EXPECT_EQ(engine.posts, 1);

  engine.Text.EditOptions.Add(wpNoVertScrolling);
  engine.View.VScroll(ScrollCommand::LineForward);
  EXPECT_EQ(engine.View.ScrollY(), 80);
  engine.View.SetZooming(200);
  EXPECT_EQ(engine.View.ScreenToDoc(10), 5);
  engine.MoveCursorToPoint({62, 40}, false, true);
  EXPECT_EQ(engine.Text.Cursor, (TextPos{&engine.Par(6), 3}));
}

TEST(View, WrapsAtTheWindowButPrintsAtThePage) {
  Shown engine("one two three", 50, {64, 64});
  engine.View.SetWordWrap(true);
  EXPECT_EQ(engine.Lines(), "one |two |three");
  {
    const PrintLayout paper(engine);
    EXPECT_EQ(engine.Lines(), "one two |three");
  }
  EXPECT_EQ(engine.Lines(), "one |two |three");
}

TEST(Painting, SelectionShadingAndBordersOnScreenAndPaper) {
  Shown engine("    |  , ;");
  engine.Changed(1).Color = static_cast<std::uint8_t>(engine.Text.Header.GetColorIndex(clRed));
  engine.Changed(2).Borders() = {.BrdLines = {Border::On, Border::Box}};
  engine.Selection.SetSelection(1, 2);
  const TColor highlight = ColorToRGB(clHighlight);
  EXPECT_EQ((std::array{engine.PixelAt(9, 8), engine.PixelAt(10, 8), engine.PixelAt(29, 8), engine.PixelAt(30, 8)}),
            (std::array{clWhite, highlight, highlight, clWhite}));
  EXPECT_EQ(engine.PixelAt(5, 20), clRed);
  EXPECT_EQ(engine.PixelAt(80, 32), clBlack);

  const auto printed = [&](TPoint at) {
    TBitmap page(400, 400);
    EXPECT_TRUE(engine.Painter.PaintPage(page.Canvas(), 0, {.corner = {-125, -96}}));
    return page.Canvas().GetPixel(at.x, at.y);
  };
  EXPECT_EQ(printed({15, 8}), clWhite);
  EXPECT_EQ(printed({5, 20}), clRed);
  engine.Painter.PrintOptions = {wpIgnoreShading, wpIgnoreBorders};
  EXPECT_EQ(printed({5, 20}), clWhite);
  EXPECT_EQ(printed({80, 32}), clWhite);
}

TEST(Painting, ATransparentWindowShowsNeitherSheetNorDesktop) {
  Shown engine("    ", 2);
  engine.View.SetLayoutMode(wplayLayout);
  const auto colors_over = [&](PaintModes mode) {
    engine.View.SetPaintMode(mode);
    engine.Painted().Fill(clLime);
    engine.Repaint();
    TBitmap& window = engine.Painted();
    std::set<TColor> colors;
    for (int x = 0; x < window.GetWidth(); ++x)
      for (int y = 0; y < window.GetHeight(); ++y) colors.insert(window.Canvas().GetPixel(x, y));
    return colors;
  };
  EXPECT_EQ(colors_over({PaintMode::Transparent}), std::set<TColor>{clLime});
  EXPECT_EQ(colors_over({PaintMode::NoBackground}), std::set<TColor>{clLime});
  EXPECT_FALSE(colors_over({}).contains(clLime));
}

TEST(Painting, TheAutomaticColourIsThatOfTextWithoutOne) {
  Shown engine("    ");
  engine.Changed(0).ChangeAttrs(0, 4, [](TWPCharAttrRecord& attr) { attr.Style = {afsUnderline, afsMisSpelled}; });
  const ScopedValue text(WPAutoColor, clNavy), wave(WPMisspelledColor, clFuchsia);
  engine.FormatAndShow();
  std::set<TColor> colors;
  for (int y = 0; y < 20; ++y) colors.insert(engine.PixelAt(20, y));
  EXPECT_TRUE(colors.contains(clNavy) && colors.contains(clFuchsia) && !colors.contains(clBlack));
  int index = 1;
  EXPECT_TRUE(engine.Text.Header.FindColor(clNavy, false, index));
  EXPECT_EQ(index, 0);
}

TEST(Painting, AnObjectThatFailsIsKeptAndCrossedOut) {
  struct Failing : TWPObject {
    void Paint() override { throw Exception("no"); }
  };
  Shown engine("|");
  const TTextObj& entry =
      AddBox(engine.Text, {&engine.Par(0), 0}, RefType::InLine, {0, 0, 30, 30}, MakeObject<Failing>());
  AddBox(engine.Text, {&engine.Par(1), 0}, RefType::InLine, {0, 0, 5, 4}, MakeObject<TWPOHorzLine>());
  engine.FormatAndShow();
  EXPECT_EQ(engine.PixelAt(15, 15), clBlack);
  EXPECT_NE(entry.Object, nullptr);
  EXPECT_EQ(engine.PixelAt(90, 32), clBlack);
}

TEST(Painting, FieldsOfAFooterShowEachPage) {
  Shown engine("a|b|c", 2);
  ParChain& footer = engine.Text.HeaderFooters.GetHeaderFooter(wpraOnAllPages, wpIsFooter).Chain();
  Sketch(engine.Text, footer, "@");
  std::string shown;
  engine.Text.Events.OnTextFieldGetText = [&](TObject*, TWPObjectField& field, std::string&, bool&) {
    if (!field.Measuring)
      shown += std::to_string(engine.Text.Page.Number) + "/" + std::to_string(engine.Text.Page.Count) + " ";
  };
  TBitmap page(400, 400);
  for (int index = 0; engine.Painter.PaintPage(page.Canvas(), index, {}); ++index) continue;
  EXPECT_EQ(shown, "1/2 2/2 ");
}

TEST(Painting, PagePicturesAreMadeOnceAndTheOldestGoes) {
  Shown engine(Paragraphs(8), 2);
  std::string made;
  engine.Events.OnPaintPage = [&](TObject*, TCanvas&, const TRect&, int, int, int page, TextLine, auto*) {
    made += std::to_string(page);
  };
  engine.Text.ViewOptions.Add(wpUseWatermark);
  engine.View.SetLayoutMode(wplayLayout);
  engine.Painted();
  for (const int page : {0, 1, 2, 3, 1, 0}) engine.Background.UpdatePagePicture(false, page);
  EXPECT_EQ(made, "01230");
}

TEST(Selection, ByOffsetsAndItsAttributes) {
  Shown engine("ab|c|de");
  engine.Selection.SetSelStart(0);
  EXPECT_FALSE(engine.Selection.HasSelection());
  engine.Selection.SetSelLength(4);
  EXPECT_EQ(engine.Selection.CopySelection(), u"ab\rc");
  engine.Selection.SetSelection(1, INT32_MAX);
  EXPECT_EQ(engine.Selection.GetSelRange()->length, 6);
  engine.Selection.ChangeSelectionStyle({afsBold}, true);
  EXPECT_EQ(engine.X(0, 2), 22);
  EXPECT_TRUE(engine.Par(1).Attr.Style.Has(afsBold) && !engine.Par(2).Attr.Style.Has(afsBold));
  engine.Text.History.Undo();
  EXPECT_EQ(engine.X(2, 2), 20);
  EXPECT_FALSE(engine.Par(1).Attr.Style.Has(afsBold) || engine.Text.History.CanUndo());
}

TEST(TableCommands, BordersRowsAndColumnsAreUndoable) {
  using enum BorderChange;
  Shown engine("p|a,b;c,d;");
  SetBorders(engine, {Set, Set, Set, Set});
  EXPECT_EQ(engine.Par(0).BrdLines.Bits(), 63);
  SetBorders(engine, {Clear, Clear, Clear, Clear});
  EXPECT_EQ(engine.Par(0).BrdLines.Bits(), 0);

  engine.Selection.SelectColumn(engine.Par(1));
  EXPECT_EQ(engine.Text.CellSelCount, 2);
  SetBorders(engine, {Set, Set, Set, Set, Clear});
  EXPECT_EQ(engine.Par(1).BrdLines, (BorderSet{Border::On, Border::Left, Border::Top}));
  EXPECT_EQ(engine.Par(3).BrdLines, (BorderSet{Border::On, Border::Left, Border::Bottom}));
  EXPECT_EQ(engine.Par(4).BrdLines, (BorderSet{Border::On, Border::Left}));
  ClearCellContents(engine);
  InsertRowBelow(engine, engine.Par(1));
  EXPECT_EQ(SketchOf(engine.Text.Body()), "p|,b;,;,d;");
  EXPECT_EQ(SetColumnWidth(engine, engine.Par(3), 500, true), 0);
  EXPECT_EQ(SetColumnWidth(engine, engine.Par(3), 30, true), -20);
  EXPECT_EQ(engine.Layout.DrawingEdges(&engine.Par(6)).left, 30);
  for (int step = 0; step < 4; ++step) engine.Text.History.Undo();
  EXPECT_EQ(SketchOf(engine.Text.Body()), "p|a,b;c,d;");
  EXPECT_TRUE(engine.Par(4).BrdLines.Empty());
  EXPECT_EQ(engine.Layout.DrawingEdges(&engine.Par(4)).left, 50);
}

void Type(Shown& engine, std::u16string_view chars) {
  engine.Box.KeepState();
  InsertTextAtCursor(engine.Text, chars, Look());
  engine.FormatAndShow();
}

TEST(EditBox, RefusesOrGrows) {
  Shown engine("abc|def", 50, {120, 32});
  engine.Box.MaxLength = 10;
  EXPECT_FALSE(engine.Box.CanInsertChars(u'x', 1));
  EXPECT_TRUE(engine.Box.CanInsertChars(8, 1));
  engine.Box.Modes = {wpemLimitTextHeight};
  engine.Text.SetCursorPos(3);
  Type(engine, u" x");
  Type(engine, u" too much");
  EXPECT_EQ(SketchOf(engine.Text.Body()), "abc x|def");
  EXPECT_EQ(engine.Text.GetCursorPos(), 5);
  engine.Box.Modes = {wpemAutoSizeHeight};
  Type(engine, u" too much");
  EXPECT_EQ(engine.View.WindowSize().cy, 3 * 16 + 4);
}

TEST(EditBox, TextFlowsOutAndBack) {
  RegisterFormats();
  Shown second(""), first("one two", 50, {120, 16});
  first.Box.Modes = {wpemCheckTextFlow, wpemCheckCursorMovement};
  first.Box.OnEditBoxTextFlowsOut = [&](TObject*, TStream& rtf) { second.Text.Io.LoadFromStream(rtf); };
  first.Box.OnEditBoxTextFlowsIn =
      first.Box.OnEditBoxCursorLeaves = [&](TObject*, TWPRTFTextPaint*& other) { other = &second; };
  first.Text.SetCursorPos(7);
  Type(first, u" three");
  EXPECT_EQ(SketchOf(first.Text.Body()) + "+" + SketchOf(second.Text.Body()), "one two +three");
  EXPECT_EQ(second.Text.GetCursorPos(), 5);
  DeleteTextInPar(first.Text, {&first.Par(0), 0}, 4);
  first.Box.RequestFlowIn();
  first.FormatAndShow();
  EXPECT_EQ(SketchOf(first.Text.Body()) + "+" + SketchOf(second.Text.Body()), "two three+");
}

TEST(EditBox, UndoNeitherLosesNorDoublesTextThatHasFlowed) {
  RegisterFormats();
  Shown second("mine"), first("one two", 50, {120, 16});
  first.Box.Modes = {wpemCheckTextFlow};
  first.Box.OnEditBoxTextFlowsOut = [&](TObject*, TStream& rtf) { second.Text.Io.LoadFromStream(rtf); };
  first.Box.OnEditBoxTextFlowsIn = [&](TObject*, TWPRTFTextPaint*& other) { other = &second; };
  const auto undo_all = [&] {
    for (Shown* box : {&first, &second})
      for (int step = 0; step < 9; ++step) box->Text.History.Undo();
    return SketchOf(first.Text.Body()) + "+" + SketchOf(second.Text.Body());
  };
  Type(second, u"all ");
  first.Text.SetCursorPos(7);
  Type(first, u" three");
  EXPECT_EQ(undo_all(), "one two +threeall mine");

  DeleteTextInPar(first.Text, {&first.Par(0), 0}, 4);
  DeleteTextInPar(second.Text, {&second.Par(0), 0}, 9);
  first.Box.RequestFlowIn();
  first.FormatAndShow();
  EXPECT_EQ(undo_all(), "two mine+");
}

}  // namespace
}  // namespace quillbox::wp
