#include "wordproc/engine/editing/tests/edited.h"

namespace quillbox::wp {
namespace {

TEST(Moves, GoWhereTheirKindSays) {
  using enum CursorMove;
  struct Case {
    const char* text;  // wrapped after 8 characters
    int from;
    std::vector<CursorMove> moves;
    int to;
  };
  const Case cases[] = {
      {"ab: cd", 0, {WordRight}, 2},
      {"ab: cd", 0, {WordRight, WordRight}, 4},
      {"ab.", 2, {WordRight, WordRight}, 3},
      {"ab  cd|e", 7, {WordLeft, WordLeft, WordLeft}, 0},
      {"abcdefg|a|abcdefg", 5, {Down}, 9},
      {"abcdefg|a|abcdefg", 5, {Down, Down}, 15},
      {"abcdefg|a|abcdefg", 5, {Down, Left, Down}, 10},
      {"abcde fghij", 1, {LineEnd}, 5},
      {"abcde fghij", 1, {LineEnd, Right}, 6},
      {"abcde fghij", 9, {LineStart, Left}, 5},
      {"ab/cd", 0, {LineEnd}, 2},
      {"a[b]c", 1, {Right}, 3},
      {"a[b]c", 4, {Left}, 2},
      {"a[]", 1, {Right, Right}, 3},
      {"ab|cd", 1, {Up, TextEnd, Down, Right}, 5},
      {"ab|cd", 4, {TextStart, Left}, 0},
  };
  for (const Case& one : cases) {
    Edited edited(one.text);
    edited.WrapAfter(8);
    edited.At(one.from);
    for (const CursorMove move : one.moves) edited.Moves.MoveCursor(move);
    EXPECT_EQ(edited.Cursor(), one.to) << one.text << " from " << one.from;
  }
}

TEST(Moves, UpAndDownPassAHyphenatedLineOneLineAtATime) {
  Edited edited("abcdef hyphenationss abcdefgh");
  edited.Text.EditOptions.Add(wpUseHyphenation);
  edited.Style(10, 11, afsHyphen);
  edited.WrapAfter(11);
  edited.FormatAndShow();
  const auto line = [&] { return edited.Positions.CursorLine().index; };
  ASSERT_TRUE(edited.At(0).Positions.CursorLine()->flags.Has(LineFlag::Hyphenated));
  edited.At(edited.Positions.CursorLine()->end + 10);
  ASSERT_EQ(line(), 1);
  edited.Moves.CursorLineUp();
  EXPECT_EQ(line(), 0);
  edited.Moves.CursorLineDown();
  EXPECT_EQ(line(), 1);
}

TEST(Typing, AWordIsCheckedWhenTheCursorLeavesItsParagraph) {
  for (const bool by_click : {false, true}) {
    Edited edited("|below");
    edited.Layout.Events.OnSpellCheckWord = [](TObject*, const std::u16string& word, HyphenPoints&,
                                               SpellResults& result) {
      result = word == u"wrod" ? SpellResults{SpellResult::Misspelled} : SpellResults{};
    };
    edited.At(0).Type(u"wrod");
    ASSERT_FALSE(edited.Par(0).AttrAt(0).Style.Has(afsMisSpelled));
    if (by_click)
      edited.Moves.SetCursorAtPoint(edited.View.ToWindow(edited.Positions.CaretRect(edited.Pos(7))).TopLeft(), true,
                                    false);
    else
      edited.Moves.CursorLineDown();
    EXPECT_EQ(edited.Text.Cursor.par, &edited.Par(1));
    EXPECT_TRUE(edited.Par(0).AttrAt(0).Style.Has(afsMisSpelled)) << by_click;
  }
}

TEST(Moves, LeftEndsAtAChangeOfLineAndHiddenParagraphsArePassed) {
  Edited edited("abc|hidden|def");
  edited.Par(1).ParFlags.Add(parHidden);
  edited.Par(1).MarkChanged();
  edited.At(11).Moves.CursorLeft(3);
  EXPECT_EQ(edited.Cursor(), 3);
  edited.Moves.CursorLineDown();
  EXPECT_EQ(edited.Cursor(), 14);
  edited.SetLayoutFlags({PaintMode::CursorFrozen});
  edited.Moves.CursorLeft();
  EXPECT_EQ(edited.Cursor(), 14);
}

TEST(Moves, InASpreadsheetDownIsTheCellBelow) {
  Edited edited("a,b;c,d;");
  edited.Moves.CursorLineDown();
  EXPECT_EQ(edited.Text.Cursor.par, &edited.Par(1));
  edited.Text.EditOptions.Add(wpSpreadsheetCursorMovement);
  edited.Moves.CursorLineDown();
  EXPECT_EQ(edited.Text.Cursor.par, &edited.Par(3));
}

TEST(Moves, PagesScrollAndTakeTheCursorOnlyOnRequest) {
  std::string lines;
  for (int i = 0; i < 200; ++i) lines += "line|";
  Edited edited(lines);
  edited.At(2).Moves.MoveCursor(CursorMove::PageDown);
  EXPECT_EQ(edited.Cursor(), 2);
  EXPECT_GT(edited.View.ScrollY(), 250);
  edited.Moves.MoveCursor(CursorMove::PageUp);

  edited.Text.EditOptions.Add(wpMoveCPOnPageUpDown);
  edited.Moves.MoveCursor(CursorMove::PageDown, true);
  const TextLine line = edited.Positions.CursorLine();
  EXPECT_EQ(edited.Text.Cursor.par->Index(), 300 / line->Height());
  EXPECT_EQ(edited.Text.Cursor.offset, 2);
  EXPECT_EQ(edited.View.ScrollY(), line->top - edited.Positions.FirstLine(edited.Par(0))->top);
  EXPECT_EQ(edited.Text.SelStart, edited.Pos(2));

  edited.Moves.MoveCursor(CursorMove::WindowBottom);
  EXPECT_TRUE(edited.View.CaretIsInWindow());
  EXPECT_GT(edited.Positions.CursorLine().Next()->Bottom(), edited.View.ScrollY() + 300);
  for (int i = 0; i < 3; ++i) edited.Moves.MoveCursor(CursorMove::PageUp);
  EXPECT_EQ(edited.Cursor(), 0);
}

TEST(Moves, KeysAndMouseExtendTheSelectionFromItsAnchor) {
  Edited edited("one two three");
  edited.At(7).Moves.CursorWordLeft(1, true);
  EXPECT_TRUE(edited.Text.SelReversed());
  edited.Moves.MoveCursor(CursorMove::LineEnd, true);
  EXPECT_EQ(edited.Selection.CopySelection(), u" three");
  edited.Moves.MoveCursor(CursorMove::SelectionStart);
  EXPECT_EQ(edited.Cursor(), 7);

  const auto point = [&](int at) {
    return edited.View.ToWindow(edited.Positions.CaretRect(edited.Pos(at)).TopLeft());
  };
  edited.Marking.Extending = false;
  edited.Moves.SetCursorAtPoint(point(4), false, true);
  EXPECT_FALSE(edited.Text.HasTextSelection());
  edited.Moves.SetCursorAtPoint(point(1), false, true);
  EXPECT_EQ(edited.Selection.CopySelection(), u"ne ");

  edited.At(0).Marking.NoBlockMarking = true;
  edited.Moves.CursorRight(2, true);
  EXPECT_FALSE(edited.Text.HasTextSelection());
}

TEST(Moves, TheCursorAndBackspaceCrossIntoTheBoxBefore) {
  Edited first("abc");
  Edited second("def");
  second.Box.Modes = {wpemCheckCursorMovement};
  second.Editing.OnEditBoxCursorLeaves = [&](TObject*, bool up, TWPRTFTextInput*& other, char16_t) {
    if (up) other = &first;
  };
  second.Moves.CursorLeft();
  EXPECT_EQ(first.Cursor(), 3);
  second.Type(u"\b");
  EXPECT_EQ(first.Shown(), "ab");
  EXPECT_EQ(second.Shown(), "def");
}

TEST(HotStyles, ALinkOverTwoLinesIsActivatedOnce) {
  Edited edited("go to the page now");
  edited.WrapAfter(10);
  edited.Style(6, 14, afsHyperLink);
  edited.Text.Highlights.HyperlinkTextAttr.HotStyleIsActive = true;
  std::string told;
  edited.Editing.OnActivateHotStyle = [&](TObject*, const TWPCharAttrRecord&, TextPos) { told += '+'; };
  edited.Editing.OnDeactivateHotStyle = [&](TObject*) { told += '-'; };
  for (const int at : {1, 7, 12}) edited.Hot.TrackMouseOver(edited.Pos(at));
  for (int i = 0; i < 18; ++i) EXPECT_EQ(edited.Par(0).AttrAt(i).Style.Has(afsHotStyle), i >= 6 && i < 14) << i;
  edited.Hot.TrackMouseOver({});
  EXPECT_EQ(told, "+-");
  EXPECT_FALSE(edited.Par(0).AttrAt(7).Style.Has(afsHotStyle));

  edited.Hot.TrackMouseOver(edited.Pos(7));
  edited.Text.Clear();
  edited.Hot.TrackMouseOver({});  // its paragraph is gone
}

// ---- Formats ----

TEST(Formats, IndentsStepBetweenThoseInUse) {
  Edited edited("a|b|c");
  edited.Par(1).IndentLeft = 720;
  edited.Par(2).IndentLeft = 1440;
  const auto step = [&](int from, ParChange change) {
    edited.Par(0).IndentLeft = from;
    edited.Formats.ApplyParAttrs({}, {change});
    return edited.Par(0).IndentLeft;
  };
  EXPECT_EQ(step(0, ParChange::IncIndent), 720);
  EXPECT_EQ(step(100, ParChange::IncIndent), 720);
  EXPECT_EQ(step(1440, ParChange::IncIndent), 2160);
  EXPECT_EQ(step(1500, ParChange::DecIndent), 1440);
  EXPECT_EQ(step(4000, ParChange::DecIndent), 3280);
  EXPECT_EQ(step(300, ParChange::DecIndent), 0);
}

TEST(Formats, ConcernTheSelectedParagraphsAndAreOneStep) {
  Edited edited("a|b|c");
  ParProperties record;
  record.Align = paralCenter;
  record.Color = 3;
  record.IndentFirst = -500;
  record.IndentLeft = 200;
  record.BrdLines = {Border::Top};
  record.SpaceAfter = 99;
  using enum ParChange;
  EXPECT_TRUE(
      edited.Select(0, 4).Formats.ApplyParAttrs(record, {Align, Color, IndentFirst, IndentLeft, BorderLines}));
  const TWPParRecord& second = edited.Par(1);
  EXPECT_EQ(second.Align, paralCenter);
  EXPECT_EQ(second.Shading, 100);
  EXPECT_EQ(second.IndentFirst, -200);
  EXPECT_EQ(second.SpaceAfter, 0);
  EXPECT_TRUE(second.BrdLines.Has(Border::On));
  EXPECT_TRUE(second.AttrMask.HasAll({ParAttr::Align, ParAttr::Shading}));
  EXPECT_EQ(edited.Par(2).Properties(), ParProperties());
  edited.Text.History.Undo();
  EXPECT_EQ(edited.Par(0).Properties(), ParProperties());

  edited.ReadOnly = true;
  EXPECT_FALSE(edited.Formats.ApplyParAttrs(record, {Align}));
  EXPECT_EQ(edited.Par(0).Align, paralLeft);
}

TEST(Formats, NumbersHangOutAndLevelsFollowTheIndentButtons) {
  Edited edited("a");
  const TWPParRecord& par = edited.Par(0);
  edited.Formats.SetSelectionIndents(false, kUnchanged, 1000, 65000);
  ParProperties record;
  for (const int number : {wp_bullet, wp_1}) {
    record.Number = number;
    edited.Formats.ApplyParAttrs(record, {ParChange::Number});
    EXPECT_EQ(std::pair(par.IndentLeft, par.IndentFirst), std::pair(1360, -360));
  }
  edited.Formats.ApplyParAttrs({}, {ParChange::Number});
  EXPECT_EQ(std::tuple(par.IndentLeft, par.IndentFirst, par.IndentRight), std::tuple(1000, 0, 0));

  record.Number = edited.Text.NumberStyles.GetGroupLevelStyle(kOutlineGroup, 1)->Number;
  record.NumLevel = 1;
  edited.Formats.ApplyParAttrs(record, {ParChange::Number, ParChange::NumLevel});
  EXPECT_EQ(GetNumberingText(edited.Text, par).text, u"I.");
  edited.Formats.ApplyParAttrs({}, {ParChange::IncIndent});
  EXPECT_EQ(GetNumberingText(edited.Text, par).text, u"A.");
}

TEST(Formats, TablesTabsAndThePageAreUndone) {
  Edited edited("a,b,c;z");
  const int table = edited.Text.Tables.AddTable();
  for (int i = 0; i < 3; ++i) edited.Par(i).GetParExtraData().TableNo = table;
  edited.Selection.SelectRows(edited.Par(0), 1);
  const int left = edited.Positions.ParRect(edited.Par(0)).left;
  edited.Formats.SetSelectedTableBounds(false, 1440, kUnchanged);
  EXPECT_EQ(edited.Positions.ParRect(edited.Par(0)).left, left + 96);
  edited.Formats.SetCellProps("sum", "=1", {CellProp::Name}, 5);
  EXPECT_EQ(edited.Par(2).Cell()->CellName + edited.Par(2).Cell()->CellCommand, "sum");
  edited.At(6).Formats.SetSelectionTabs(TabSet().set(edited.Text.Header.AddTab(900, TabKind::Left)), false);
  EXPECT_TRUE(edited.Par(3).Tabs.any());
  const PageBlock page = edited.Text.Header.Page;
  edited.Formats.SetPageLayout(500, 600, kUnchanged, kUnchanged, 9000, kUnchanged);
  EXPECT_EQ(edited.Text.Header.Page.TextWidth(), 7900);

  for (int i = 0; i < 4; ++i) edited.Text.History.Undo();
  EXPECT_FALSE(edited.Text.History.CanUndo());
  EXPECT_EQ(edited.Text.Header.Page, page);
  EXPECT_TRUE(edited.Par(3).Tabs.none());
  EXPECT_EQ(edited.Positions.ParRect(edited.Par(0)).left, left);
}

TEST(Fonts, TravelBetweenControlsAndTheText) {
  TWPFont font;
  font.Assign(TFont("Georgia", 14, fsBold | fsUnderline));
  EXPECT_EQ(font.GetStyle().Bits(), 513U);
  TFont back;
  back.Assign(font);
  EXPECT_EQ(std::tuple(back.GetName(), back.GetSize(), back.GetStyle()),
            std::tuple("Georgia", 14, fsBold | fsUnderline));

  Edited edited("abc");
  edited.Select(1, 2).CurrentFont.SetColor(clRed);
  EXPECT_EQ(edited.Text.Header.ColorOfIndex(edited.Par(0).AttrAt(1).Color), clRed);
  EXPECT_EQ(edited.Par(0).AttrAt(2).Color, 0);
  edited.Text.Clear();
  EXPECT_EQ(std::tuple(edited.CurrentFont.GetName(), edited.CurrentFont.GetSize()), std::tuple("Arial", 11));
  EXPECT_EQ(edited.Text.CurrentAttr.Color, 0);
  edited.DefaultFont.Assign(font);
  edited.Text.Clear();
  EXPECT_EQ(edited.Type(u"x").Par(0).AttrAt(0).Size, 14);
}

}  // namespace
}  // namespace quillbox::wp
