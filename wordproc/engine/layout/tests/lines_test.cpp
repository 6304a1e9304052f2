#include "wordproc/engine/layout/line_metrics.h"
#include "wordproc/engine/layout/tests/laid_out.h"
#include "wordproc/engine/layout/visual_order.h"

namespace quillbox::wp {
namespace {

void AddStyle(TWPParRecord& par, int from, int to, TOneWrtStyle style) {
  par.ChangeAttrs(from, to, [style](TWPCharAttrRecord& attr) { attr.Style.Add(style); });
}

TEST(LineBreaking, BreaksWhereAReaderExpects) {
  const std::pair<const char*, const char*> cases[] = {
      {"one two three four", "one two |three four"},
      {"0123456789     next", "0123456789     |next"},
      {"abcdefghijklmnopqrstuvw", "abcdefghij|klmnopqrst|uvw"},
      {"ab/cd/", "ab/|cd/|"},
      {"\tabcdefghij", "\tabcde|fghij"},
      {"", ""},
  };
  for (const auto& [text, lines] : cases) EXPECT_EQ(LaidOut(text).Lines(), lines);
}

TEST(LineBreaking, KeepsPairsTogetherAndHeedsTheLimits) {
  LaidOut engine("123456789|abcdefgh|one two three four");
  engine.Par(0).Append(u"x\U0001F600", Look());
  EXPECT_EQ(engine.Line(0).end, 10);
  engine.Changed(2).ParFlags.Add(parNoWrap);
  EXPECT_EQ(engine.Lines(2), "one two three four");
  EXPECT_EQ(engine.X(2, 18), 110);
  engine.Layout.Settings.MaxLineChars = 3;
  EXPECT_EQ(engine.Lines(1), "abc|def|gh");
}

TEST(LineBreaking, HiddenTextTakesNoRoomAndMakesNoLineTaller) {
  LaidOut engine("ab/SECRETcdefghij");
  engine.Par(0).ChangeAttrs(2, 9, [](TWPCharAttrRecord& attr) { attr = {.Style = {afsHidden}, .Size = 40}; });
  EXPECT_EQ(engine.Line(0).end, 17);
  EXPECT_EQ(engine.Line(0).Height(), 16);
  engine.Text.SetCursorPos(2);
  engine.SkipHiddenAtCursor();
  EXPECT_EQ(engine.Text.Cursor.offset, 9);
  engine.Text.ViewOptions.Add(wpShowInvisibleText);
  EXPECT_EQ(engine.Line(0).end, 3);
}

TEST(LineBreaking, HyphenatesAtMarksAndWhereTheEventSays) {
  LaidOut engine("the hyphenation");
  engine.Text.EditOptions.Add(wpUseHyphenation);
  AddStyle(engine.Par(0), 6, 7, afsHyphen);
  EXPECT_EQ(engine.Lines(), "the hy|phenation");
  EXPECT_TRUE(engine.Line(0).flags.Has(LineFlag::Hyphenated));
  EXPECT_EQ(engine.Positions.PosAtPoint({500, 0}).offset, 6);
  engine.Layout.Events.OnHyphenate = [](TObject*, const std::u16string& word, int& count, HyphenPoints& points) {
    EXPECT_EQ(word, u"hyphenation");
    points = {2, 5, 9};
    count = 1000;
  };
  engine.RefreshLayout();
  EXPECT_EQ(engine.Lines(), "the hyphe|nation");
}

TEST(LineBreaking, AlignsAndJustifies) {
  LaidOut engine("a b c de fghij kl|abcd  |abcd");
  engine.Changed(0).Align = paralBlock;
  engine.Changed(1).Align = paralCenter;
  engine.Changed(2).Align = paralRight;
  engine.Changed(0).IndentRight = kUnit;  // 20 free units for three blanks
  EXPECT_EQ(engine.Lines(), "a b c de |fghij kl");
  EXPECT_EQ((std::array{engine.X(0, 2), engine.X(0, 4), engine.X(0, 6), engine.X(0, 8)}),
            (std::array{27, 54, 80, 100}));
  EXPECT_EQ(engine.Line(0, 1).width, 80);
  EXPECT_EQ(engine.X(1, 0), 30);
  EXPECT_EQ(engine.X(2, 4), 101);
  for (int offset = 0; offset < 9; ++offset)
    EXPECT_EQ(engine.Positions.PosAtPoint({engine.X(0, offset) + 3, 0}).offset, offset);
  EXPECT_EQ(engine.Positions.PosAtPoint({500, 0}).offset, 8);
  EXPECT_FALSE(engine.Positions.FindLineAtPoint({0, 64}).inside);
}

TEST(TabStops, PlaceTheTextBehindThem) {
  struct Case {
    const char* text;
    int stop;
    TabKind kind;
    int x;  // of the character behind the tab
  };
  for (const Case& one : {Case{"a\tb", 0, TabKind::Left, 48}, Case{"abcde\tb", 0, TabKind::Left, 96},
                          Case{"a\tb", 120, TabKind::Left, 120}, Case{"a\tbcd", 120, TabKind::Right, 90},
                          Case{"a\tbcdefghijklmn", 120, TabKind::Right, 10},
                          Case{"a\tbcde", 120, TabKind::Center, 100}, Case{"a\t12.50", 120, TabKind::Decimal, 100},
                          Case{"a\t(7)", 120, TabKind::Decimal, 100}, Case{"a\tb", 360, TabKind::Left, 10}}) {
    LaidOut engine(one.text, 30);
    engine.Text.Header.DecimalTabChar = '.';
    if (one.stop > 0) engine.Par(0).Tabs.set(engine.Text.Header.AddTab(one.stop * kUnit, one.kind));
    EXPECT_EQ(engine.X(0, static_cast<int>(std::string_view(one.text).find('\t')) + 1), one.x) << one.text;
  }
  LaidOut hanging("a\tb\tc", 30);
  hanging.Par(0).IndentLeft = 30 * kUnit;
  hanging.Par(0).IndentFirst = -30 * kUnit;
  EXPECT_EQ(hanging.X(0, 2), 30);
  EXPECT_EQ(hanging.X(0, 4), 48);
  hanging.Changed(0);
  hanging.Par(0).ParFlags.Add(parNoFirstIndent);
  EXPECT_EQ(hanging.X(0, 0), 30);
}

TEST(LineMetrics, SpacingsAndStoredHeights) {
  LaidOut engine("a|b|c|d");
  engine.Par(0).ParFlags.Add(parMultSpacing);
  engine.Par(0).SpaceBetween = 360;
  engine.Par(1).ParFlags.Add(parMultSpacing);
  engine.Par(1).SpaceBetween = 120;
  engine.Par(2).SpaceBetween = -10 * kUnit;
  engine.Par(3).SpaceBefore = 5 * kUnit;
  engine.Par(3).SpaceAfter = 7 * kUnit;
  EXPECT_EQ((std::array{engine.Line(0).Height(), engine.Line(1).Height(), engine.Line(2).Height(),
                        engine.Line(3).Height()}),
            (std::array{24, 16, 10, 28}));
  EXPECT_EQ(engine.Par(1).SpaceBetween, 240);
  EXPECT_EQ(engine.Line(3).Baseline(), 50 + 5 + 13);

  LaidOut table("a;b;");
  table.Par(1).GetParExtraData().Padding = {0, 6 * kUnit, 0, 7 * kUnit};
  EXPECT_EQ(table.Line(1).Height(), table.Line(0).Height() + 13);

  LaidOut stored("abcdef|gh");
  stored.Text.UseStoredLineHeights = true;
  stored.Par(0).StoredLines = {{2, 276}, {4, 276}, {6, 276}};
  stored.Par(1).StoredLines = {{1, 276}, {2, 276}};
  EXPECT_EQ(stored.Lines(), "ab|cd|ef");
  EXPECT_EQ(stored.Line(0, 2).Height(), 19);
  EXPECT_EQ(stored.Layout.GetTextHeight(), 92);
}

TEST(LineMetrics, EdgesOfCellsAndShading) {
  LaidOut engine("a,b,c;");
  engine.View.SetScreenResMode(rm1440);
  engine.Text.Header.Page.Width = engine.Text.Header.Page.LeftMargin + engine.Text.Header.Page.RightMargin + 9000;
  EXPECT_EQ(engine.Layout.DrawingEdges(&engine.Par(1)), (Edges{3000, 6000}));
  EXPECT_EQ(engine.Layout.TextEdges(engine.Par(1)), (Edges{3000, 5975}));
  engine.Par(1).GetParExtraData().Padding = {50, 60, 50, 70};
  EXPECT_EQ(engine.Layout.TextEdges(engine.Par(1)), (Edges{3050, 5950}));
  EXPECT_EQ(GetShadedColor(engine.Text.Header, 0, 25), RGB(191, 191, 191));
}

TEST(Measuring, BookmarksAndNumbersFollowEditsElsewhere) {
  LaidOut engine("a[b|c|d]e");
  const auto inside = [&](int par, int offset) {
    engine.Layout.Update();
    return engine.Par(par).AttrAt(offset).Style.Has(afsBookmark);
  };
  EXPECT_TRUE(!inside(0, 0) && inside(0, 2) && inside(1, 0) && inside(2, 1) && !inside(2, 2));
  engine.Par(0).Erase(1, 1);
  EXPECT_FALSE(inside(1, 0));

  const int style = engine.Text.NumberStyles.FindOrAddStyle(
      {.Style = wp_1, .TextB = {}, .TextA = u".", .Font = {}, .Indent = 450});
  for (int i = 0; i < 3; ++i) engine.Changed(i).Number = style;
  EXPECT_EQ(engine.X(2, 0), 30);
  engine.Text.Body().DeleteParagraph(engine.Par(0));
  engine.FormatAndShow();
  EXPECT_EQ(engine.GetParText(engine.Par(1)), "2.de");
  EXPECT_EQ(engine.GetParTextW(engine.Par(1)).size(), 5U);
}

TEST(Measuring, TheWidthCacheForgetsWhatWasNotUsedForLongest) {
  LaidOut engine("");
  WidthCache& fonts = engine.Layout.Fonts;
  fonts.SetWidthCacheSize(2);
  const FontRef plain = fonts.SelectWidthCache(Look()), italic = fonts.SelectWidthCache(Look({afsItalic}));
  EXPECT_EQ(italic->Advance(u'\''), 12);
  fonts.SelectWidthCache(Look());
  fonts.SelectWidthCache(Look({afsBold}));
  EXPECT_EQ(fonts.SelectWidthCache(Look()), plain);
  EXPECT_NE(fonts.SelectWidthCache(Look({afsItalic})), italic);
  EXPECT_EQ(fonts.Count(), 2);
}

TEST(Measuring, AHandlersHeightAlsoMultipliesAnAbsoluteOne) {
  LaidOut engine("a");
  engine.Text.ViewOptions.Add(wpUseAbsoluteFontHeight);
  EXPECT_EQ(engine.Line(0).Height(), 16);
  engine.Layout.Events.OnMeasureChar = [](TObject*, bool& keep, const TWPCharAttrRecord&, double& height, double&) {
    keep = false;
    height = 2;
  };
  engine.RefreshLayout();
  EXPECT_EQ(engine.Line(0).Height(), 32);
}

TEST(Measuring, AParagraphsNumberGetsTheRoomThatItNeeds) {
  LaidOut engine("1|2|3|4|5|6|7|8|x");
  const auto field = MakeObject<TWPObjectField>();
  field->FieldName = "PARNUM";
  AddBox(engine.Text, {&engine.Par(8), 0}, RefType::InLine, {}, field);
  engine.FormatAndShow();
  EXPECT_EQ(engine.X(8, 1), 10);
  engine.Text.Body().InsertBlank(&engine.Par(0));
  engine.FormatAndShow();
  EXPECT_EQ(engine.X(9, 1), 20);
}

TEST(Highlights, OnlyFieldsHaveTheLookOfFields) {
  LaidOut engine("");
  AddBox(engine.Text, {&engine.Par(0), 0}, RefType::InLine, {0, 0, 9, 9});
  AddBox(engine.Text, {&engine.Par(0), 1}, RefType::InLine, {0, 0, 9, 9}, MakeObject<TWPObjectField>());
  EXPECT_EQ(engine.Layout.GetHighlightAttr(engine.Par(0).AttrAt(0)), nullptr);
  EXPECT_EQ(engine.Layout.GetHighlightAttr(engine.Par(0).AttrAt(1)), &engine.Text.Highlights.FieldObjectTextAttr);
}

TEST(FloatingObjects, TextFlowsBesideOrBelowThem) {
  LaidOut engine("a|b|c|d", 20);
  TTextObj& entry = AddBox(engine.Text, {&engine.Par(0), 1}, RefType::ParRelative, {0, 0, 50, 40});
  EXPECT_EQ((std::array{engine.X(0, 0), engine.X(2, 0), engine.X(3, 0)}), (std::array{53, 53, 0}));
  EXPECT_EQ(engine.Positions.ObjectAtPoint({10, 30}), &entry);
  engine.Changed(2).SpaceBefore = 600;  // the object ends within it
  engine.FormatAndShow();
  EXPECT_EQ(engine.X(2, 0), 0);
  engine.Changed(2).SpaceBefore = 0;
  entry.Wrap = kNothingBeside;
  engine.Changed(0);
  EXPECT_EQ(engine.Line(0).TextTop(), 40);
  entry.Wrap = kAutomaticSide;
  entry.Width = 190 * kUnit;
  engine.Changed(0);
  EXPECT_EQ(engine.Line(0).TextTop(), 40);
  EXPECT_EQ(engine.X(2, 0), 0);
}

std::u16string LeftToRight(LaidOut& engine) {
  const TextLine line = engine.Positions.FirstLine(engine.Par(0));
  const VisualOrder order = GetVisualOrder(engine.Text, line);
  std::u16string shown;
  for (int i = 0; i < line->Length(); ++i) shown += order.ShownAt(i);
  return shown;
}

TEST(RightToLeft, HebrewNeedsNoSwitch) {
  LaidOut inside("ab ");
  inside.Par(0).Append(u"\u05D0\u05D1\u05D2 c", Look());
  EXPECT_EQ(LeftToRight(inside), u"ab \u05D2\u05D1\u05D0 c");
  EXPECT_EQ(inside.X(0, 1), 10);
  EXPECT_GT(inside.X(0, 4), inside.X(0, 5));
  for (const int offset : {1, 4, 5, 7, 8})
    EXPECT_EQ(inside.Positions.PosAtPoint({inside.X(0, offset), 0}).offset, offset);

  LaidOut whole("", 30);
  whole.Par(0).Append(u"\u05D0\u05D1 (12) ab \u05D2\U0001F600\u05D3", Look());
  EXPECT_EQ(LeftToRight(whole), u"\u05D3\U0001F600\u05D2 ab (12) \u05D1\u05D0");
  EXPECT_EQ(whole.X(0, whole.Par(0).Length()), 0);
}

TEST(RightToLeft, NumbersKeepTheirOrder) {
  LaidOut engine("ab 1.5 c");
  engine.Par(0).ParFlags.Add(parRightToLeft);
  EXPECT_EQ(LeftToRight(engine), u"c 1.5 ba");
  EXPECT_EQ(engine.X(0, 1), 70);
  EXPECT_EQ(engine.Positions.PosAtPoint({69, 0}).offset, 1);
}

TEST(WordCheck, OffersEachWordOnceAndNeverAnAddress) {
  LaidOut engine("|good baad", 50);
  engine.Par(1).Append(u" me@x.org http://a.b/c", Look());
  std::u16string offered;
  engine.Layout.Events.OnSpellCheckWord = [&](TObject*, const std::u16string& word, HyphenPoints& points,
                                              SpellResults& result) {
    offered += word + u" ";
    points = {3};
    result = {word.starts_with(u"baa") ? SpellResult::Misspelled : SpellResult::HyphenPointsGiven};
  };
  engine.FormatAndShow();
  EXPECT_EQ(offered, u"good baad ");
  EXPECT_TRUE(engine.Par(1).AttrAt(3).Style.Has(afsHyphen));
  EXPECT_TRUE(engine.Par(1).AttrAt(5).Style.Has(afsMisSpelled));

  offered.clear();
  engine.Layout.Words.SkipCursorWord = true;
  engine.Par(1).Insert(9, StyledText(u"d", Look()));
  engine.Text.Cursor = {&engine.Par(1), 10};
  engine.FormatAndShow();
  EXPECT_FALSE(engine.Par(1).AttrAt(5).Style.Has(afsMisSpelled));
  engine.RecheckCursorWord(false);
  EXPECT_EQ(offered, u"baadd ");
  EXPECT_TRUE(engine.Par(1).AttrAt(5).Style.Has(afsMisSpelled));
}

}  // namespace
}  // namespace quillbox::wp
