#include <random>

#include "wordproc/document/edit/characters.h"
#include "wordproc/engine/layout/table_cells.h"
#include "wordproc/engine/layout/tests/laid_out.h"

namespace quillbox::wp {
namespace {

TEST(Pages, KeepRules) {
  struct Case {
    const char* text;
    std::vector<int> flagged;
    ParFlag flag;
    TWPFormatOptions options;
    const char* pages;
  };
  const Case cases[] = {
      {"a|b|c|d|e", {2, 3}, parKeepWithNext, {}, "0 0 1 1 1"},
      {"a|b|c|d|e", {2, 3}, parKeepWithNext, {wpfIgnoreKeepN}, "0 0 0 0 1"},
      {"a|b|c|d|e/f/g", {1, 2, 3}, parKeepWithNext, {}, "0 0 0 0 111"},
      {"a|b|c/d/e", {2}, parKeepTogether, {}, "0 0 111"},
      {"a|b|c", {1}, parNewPage, {}, "0 1 1"},
      {"a/b/c|d/e/f", {}, parNewPage, {wpfAvoidWidows}, "000 111"},
      {"a|b/c/d/e", {}, parNewPage, {wpfAvoidOrphans}, "0 0011"},
      {"a/b/c|d/e,f;", {}, parNewPage, {wpfDontBreakTableRows}, "000 11 1"},
      {"a/b/c|d/e,f;g", {}, parNewPage, {}, "000 01 0 1"},
      {"a/b|c;d;e;", {}, parNewPage, {wpfDontBreakTables}, "00 1 1 1"},
      {"a|b;c;d;e;f;", {}, parNewPage, {wpfDontBreakTables}, "0 0 0 0 1 1"},
  };
  for (const Case& one : cases) {
    LaidOut engine(one.text, 10, 4);
    engine.Text.FormatOptions = one.options;
    for (const int index : one.flagged) engine.Par(index).ParFlags.Add(one.flag);
    EXPECT_EQ(engine.PagesOfLines(), one.pages) << one.text;
  }
}

TEST(Pages, SpacingIsLeftOutAtABreakAndNoPageStaysEmpty) {
  LaidOut engine("a/b|c|d", 10, 2);
  engine.Par(0).SpaceAfter = engine.Par(1).SpaceBefore = 5 * kUnit;
  engine.Par(2).ParFlags.Add(parNewPage);
  EXPECT_EQ(engine.PagesOfLines(), "00 1 2");
  EXPECT_EQ(engine.Layout.GetTextHeight(), 64);
  EXPECT_TRUE(engine.Line(1).flags.Has(LineFlag::StartsPage));
  EXPECT_FALSE(engine.Line(2).flags.Has(LineFlag::StartsPage));

  LaidOut tall("|a", 10, 2);
  AddBox(tall.Text, {&tall.Par(0), 0}, RefType::InLine, {0, 0, 50, 500});
  EXPECT_EQ(tall.PagesOfLines(), "0 1");
}

TEST(Pages, ARowAcrossPagesEndsLevel) {
  LaidOut engine("x/y|a,b/c/d/e,f;g", 30, 4);
  engine.Text.FormatOptions = {};
  engine.Par(3).ParFlags.Add(parCellVertBottom);
  const std::vector<CellBox> boxes{{0, 32, 64}, {1, 64, 96}};
  for (const int cell : {1, 2, 3}) EXPECT_EQ(engine.Layout.Of(engine.Par(cell)).boxes, boxes);
  EXPECT_EQ(engine.Line(3).top, 48);
  EXPECT_EQ(engine.Positions.FindPageStart(1), (TextLine{&engine.Par(2), 2}));
  EXPECT_EQ(engine.Positions.PosAtPoint({0, 70}).par, &engine.Par(1));
  EXPECT_EQ(engine.Positions.PosAtPoint({100, 85}), (TextPos{&engine.Par(2), 6}));
  std::string on_first_page;
  for (TextLine line; (line = engine.Positions.GetNextLineOnPage(line, 0));)
    on_first_page += static_cast<char>(line.par->CharAt(line->start));
  EXPECT_EQ(on_first_page, "xyabcf");
  EXPECT_EQ(engine.Positions.GetPositionInfo({&engine.Par(3), 1}).lines_before, 7);
  EXPECT_EQ(engine.Positions.FindPosition({.lines_before = 5}), (TextPos{&engine.Par(2), 4}));
}

TEST(Pages, ViewsAddAreasAndTallHeadersTakeRoom) {
  LaidOut engine("a|b|c|d|e", 10, 4);
  engine.Text.Header.YOffsetX2 = 20 * kUnit;
  for (const auto& [mode, top] : {std::pair{wplayPageGap, 64 + 20}, std::pair{wplayShowManualPageBreaks, 64},
                                  std::pair{wplayFullLayout, 10 + 96 + 64 + 96 + 20 + 96}}) {
    engine.View.SetLayoutMode(mode);
    EXPECT_EQ(engine.Line(4).top, top);
  }
  engine.Text.FormatOptions.Add(wpfCenterOnPageVert);
  EXPECT_EQ(engine.Line(4).top, 382 + 24);
  engine.Text.FormatOptions = {};

  // 48 units lie between a header's top and the margin.
  Sketch(engine.Text, engine.Text.HeaderFooters.GetHeaderFooter(wpraOnFirstPage, wpIsHeader).Chain(), "1|2|3|4");
  EXPECT_EQ(engine.PagesOfLines(), "0 0 0 1 1");
  engine.Text.PrintHeaderFooter = wprNotOnFirstPage;
  EXPECT_EQ(engine.PagesOfLines(), "0 0 0 0 1");
  engine.Layout.Events.OnMeasurePage = [](TObject*, int page, int& height, int&, int&) {
    height -= page == 0 ? 480 : 0;
  };
  engine.RecalcPageLayout();
  EXPECT_EQ(engine.PagesOfLines(), "0 0 1 1 1");
}

TEST(Pages, KeptBreaksOutlastOtherMeasures) {
  LaidOut engine("one two three four five six", 10, 2);
  const std::string lines = engine.Lines();
  engine.Layout.Settings.KeepLineBreaks = engine.Layout.Settings.KeepPageBreaks = true;
  engine.View.SetResizing(200);
  EXPECT_EQ(engine.Lines(), lines);
  EXPECT_EQ(engine.PagesOfLines(), "001");
}

TEST(Pages, AnAbsurdlyTallTextDoesNotWrapAround) {
  LaidOut engine(std::string(5000, '/') + "|end");
  engine.View.SetScreenResMode(rm1440);
  engine.Changed(0).ChangeAttrs(0, 5000, [](TWPCharAttrRecord& attr) { attr.Size = 255; });
  engine.Par(0).ParFlags |= {parMultSpacing, parKeepTogether};
  engine.Par(0).SpaceBetween = INT16_MAX;
  EXPECT_GE(engine.Line(1).top, engine.Line(0, 4999).top);
  EXPECT_GT(engine.Line(0, 4999).top, engine.Line(0, 1).top);
}

TEST(TableCells, AreFoundOrNot) {
  const LaidOut engine("a,b,c;d,e,f;g");
  EXPECT_EQ(GetCellInRow(engine.Par(0), 2), &engine.Par(2));
  EXPECT_EQ(GetCellInRow(engine.Par(0), 3), nullptr);
  EXPECT_EQ(GetTableRow(engine.Par(5), 1), &engine.Par(3));
  EXPECT_EQ(GetTableRow(engine.Par(1), 2), nullptr);
  EXPECT_EQ(GetCellIndex(engine.Par(6)), -1);
  EXPECT_EQ(CellAboveBelow(engine.Par(1), false), &engine.Par(4));
  EXPECT_EQ(CellAboveBelow(engine.Par(4), false), nullptr);
}

// ---- Random edits ----

void EditAtRandom(LaidOut& engine, std::mt19937& random) {
  TWPRTFText& text = engine.Text;
  const auto below = [&](int limit) { return static_cast<int>(random() % limit); };
  const TextPos place = text.Body().PosAt(below(text.Body().Length() + 1));
  TWPParRecord& par = *place.par;
  const auto toggle = [&](ParFlag flag) { par.ParFlags.Set(flag, !par.Has(flag)); };
  switch (below(16)) {
    case 0:
    case 1:
    case 2:
      return InsertTextInPar(text, place, std::u16string_view(u"more\twords and\nlines").substr(below(20)), Look());
    case 3:
    case 4: SplitParagraph(text, place); return;
    case 5: DeleteRange(text, {place, text.Body().PosAt(place.Absolute() + below(40))}); return;
    case 6: par.ChangeAttrs(place.offset, place.offset + 5, [&](auto& attr) { attr.Size = 8 + below(9); }); return;
    case 7: {
      std::vector<TParProps> cells(1 + below(3));
      for (TParProps& cell : cells) cell.Text = std::u16string(below(20), u'c');
      AppendTableRow(text, par, cells);
      return;
    }
    case 8: AddBox(text, place, RefType::ParRelative, TRect::Sized(below(150), below(20), 40, below(70))); return;
    case 9: return AppendSketchChar(text, par, "[]"[below(2)]);
    case 10: toggle(std::array{parKeepWithNext, parKeepTogether, parNewPage, parHidden}[below(4)]); break;
    case 11: toggle(parKeepWithNext); break;
    case 12:
      par.Number =
          par.Number ? 0 : text.NumberStyles.FindOrAddStyle({.Style = wp_i, .TextB = {}, .TextA = {}, .Font = {}});
      break;
    case 13: par.Borders() = {.BrdLines = {Border::On, Border::Box}, .BrdSpace = 1}; break;
    case 14: (below(2) ? par.SpaceAfter : par.SpaceBefore) = below(200); break;
    default: DeleteParagraph(text, par); return;
  }
  par.MarkChanged();
}

struct Everything {
  std::vector<std::vector<TWPLineRecord>> lines;
  std::vector<std::vector<std::uint16_t>> advances;
  std::vector<std::vector<CellBox>> boxes;
  std::vector<int> counts;
  std::vector<PageRecord> pages;
  friend bool operator==(const Everything&, const Everything&) = default;
};

Everything EverythingOf(LaidOut& engine) {
  Everything all;
  all.pages = engine.Layout.Pages();
  for (const TWPParRecord& par : engine.Text.Body()) {
    const ParLayout& layout = engine.Layout.Of(par);
    all.lines.push_back(layout.lines);
    all.advances.push_back(layout.advances);
    all.boxes.push_back(layout.boxes);
    all.counts.insert(all.counts.end(), {layout.lines_before, layout.passed.bookmark_depth});
  }
  return all;
}

TEST(RandomEdits, LeaveTheLayoutOfAFreshText) {
  for (unsigned seed = 0; seed < 60; ++seed) {
    std::mt19937 random(seed);
    std::string sketch;
    for (int i = 0; i < 25; ++i) sketch += "some words that fill two lines|";
    LaidOut engine(sketch, 20, 6);
    engine.Text.EditOptions.Remove(wpActivateUndo);
    engine.Text.FormatOptions = TWPFormatOptions::FromBits(random() % 256) - TWPFormatOptions{wpfIgnoreKeepN};
    engine.View.SetLayoutMode(static_cast<TWPLayoutMode>(seed % 5));
    for (int step = 0; step < 60; ++step) {
      for (unsigned edits = 1 + random() % 3; edits > 0; --edits) EditAtRandom(engine, random);
      const Everything kept_up = EverythingOf(engine);
      for (TWPParRecord& par : engine.Text.Body()) par.Layout.reset();
      engine.Text.Body().Layout.reset();
      ASSERT_TRUE(kept_up == EverythingOf(engine)) << "seed " << seed << ", step " << step;
    }
  }
}

}  // namespace
}  // namespace quillbox::wp
