#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/marks.h"
#include "wordproc/document/edit/protection.h"
#include "wordproc/document/edit/queries.h"
#include "wordproc/document/edit/tables.h"
#include "wordproc/document/io/rtf_strings.h"
#include "wordproc/document/tests/fixture.h"

namespace quillbox::wp {
namespace {

void AddStyle(TWPParRecord& par, int from, int to, TOneWrtStyle style) {
  par.ChangeAttrs(from, to, [style](TWPCharAttrRecord& attr) { attr.Style.Add(style); });
}

std::vector<int> RowGeometry(const TWPParRecord* cell) {
  std::vector<int> values;
  for (; cell; cell = cell->Has(parCellHasNext) ? cell->Next() : nullptr)
    values.insert(values.end(), {cell->Cell()->Left, cell->Cell()->Width});
  return values;
}

TEST(Text, CountsPositionsAndShowsWhatIsVisible) {
  Sketched empty;
  EXPECT_TRUE(empty.IsEmpty());
  EXPECT_EQ(empty.ParCount() + empty.CountPages(), 0);

  Sketched text("ab|c");
  EXPECT_EQ(text.Pos(3), (TextPos{&text.Par(1), 0}));
  text.SetCursorPos(99);
  EXPECT_EQ(text.GetCursorPos(), 4);
  std::vector<TWPCharAttrRecord> attrs;
  EXPECT_EQ(GetTextBuffer(text), u"ab\r\nc");
  EXPECT_EQ(GetTextBuffer(text, nullptr, 3), u"ab\r");
  EXPECT_EQ(GetTextBuffer(text, &attrs), u"ab\rc");
  EXPECT_EQ(attrs.size(), 4u);

  Sketched coded("[seen]secret, (word)");
  AddStyle(coded.Par(0), 6, 12, afsHidden);
  EXPECT_EQ(GetTextBuffer(coded), u"seen\r\n (word)");
  EXPECT_EQ(WordAtPosition({&coded.Par(1), 0}), u"word");
}

TEST(Text, ShowsItsParagraphsAsLines) {
  Sketched text;
  TWPRtfStrings lines(text);
  for (const char* line : {"a", "c\xE9"}) lines.Add(line);
  lines.Insert(1, "b");
  lines.Insert(0, "0");
  lines.Put(9, "last\x80");
  lines.Delete(1);
  EXPECT_EQ(lines.GetTextStr(), "0\r\nb\r\nlast\x80\r\n");
  EXPECT_EQ(text.Par(2).Text(), u"last\u20AC");
  EXPECT_FALSE(text.History.CanUndo()) << "the program wrote this, not the user";
  text.Par(0).Append(u"\U0001F600z", Look());
  EXPECT_EQ(lines.Get(0), "0??z");
}

TEST(Text, ANewParagraphGoesOnInTheFormatButNotInTheTable) {
  Sketched text("a;x");
  TWPParRecord& numbered = text.Par(1);
  numbered.Number = wp_1;
  numbered.NumberValue = 3;
  numbered.BrdLines = {Border::On, Border::EndOfGroup, Border::Box};
  const TWPParRecord& next = text.Body().InsertParagraphAfter(numbered);
  EXPECT_EQ(next.NumberValue, 4);
  EXPECT_TRUE(next.BrdLines.Has(Border::EndOfGroup) && !numbered.BrdLines.Has(Border::EndOfGroup));

  text.Par(0).Tabs.set(1);
  const TWPParRecord& behind_cell = text.Body().InsertParagraphAfter(text.Par(0));
  EXPECT_TRUE(!behind_cell.IsCell() && behind_cell.Tabs.none());
}

TEST(Editing, DeletesRangesWithTheMatesOfTheirMarksAndOnlyWholeRows) {
  struct Case {
    const char* before;
    int from;
    int to;
    const char* after;
    int place;
  };
  for (const Case& c : std::initializer_list<Case>{
           {"one|two|three", 2, 9, "onhree", 2},
           {"a[b|c]d", 1, 2, "ab|cd", 1},
           {"a[b|c]d", 5, 6, "ab|cd", 4},
           {"[a[b]c]", 2, 3, "[abc]", 2},
           {"[a[b]c]", 0, 1, "a[b]c", 0},
           {"[a]b[c]", 4, 7, "[a]b", 4},
           {"x|a,b;c,d;y", 0, 10, "y", 0},
           {"xx|a,b;cc,d;y", 1, 8, "x|,;c,d;y", 1},
           {"xx|a,b;cc,d;y", 1, 7, "x|cc,d;y", 1},
           {"aa,b;c,d;yy", 1, 10, "a,;,;y", 1},
           {"a,b;c,d;", 0, 7, "", 0},
           {"abc", 2, 1, "abc", 2},
       }) {
    Sketched text(c.before);
    EXPECT_EQ(DeleteRange(text, {text.Pos(c.from), text.Pos(c.to)}).Absolute(), c.place) << c.before;
    EXPECT_EQ(text.Shown(), c.after);
    text.History.Undo();
    EXPECT_EQ(text.Shown(), c.before);
  }
}

TEST(Editing, JoinsSplitsAndReplaces) {
  Sketched text("abc||def|g,h;");
  text.Par(2).Align = paralRight;
  EXPECT_TRUE(DeleteChar(text, text.Pos(4)));
  EXPECT_EQ(text.Par(1).Align, paralRight) << "an empty paragraph gives way";
  EXPECT_TRUE(DeleteChar(text, text.Pos(7)));
  EXPECT_FALSE(DeleteChar(text, EndOf(text.Par(1))));
  EXPECT_EQ(text.Shown(), "abc|defg,h;");
  EXPECT_EQ(SplitParagraph(text, text.Pos(5)), nullptr);

  EXPECT_EQ(ReplaceChars(text, text.Pos(0), 3, u"12345"), 2);
  EXPECT_EQ(ReplaceChars(text, text.Pos(2), 3, u""), 0);
  text.Inserting = false;
  InsertChar(text, text.Pos(0), u'x', Look());
  SplitParagraph(text, text.Pos(1));
  EXPECT_EQ(text.Shown(), "x|2|defg,h;");

  InsertTextInPar(text, text.Pos(0), u"\U0001F600", Look());
  DeleteChar(text, text.Pos(1));
  EXPECT_EQ(text.Par(0).Text(), u"x");
}

TEST(Editing, ALinkThatIsCutKeepsItsTargetInBothParts) {
  struct Case {
    int cut;
    const char* after;
  };
  for (const Case& c : {Case{4, "a li_t|nk_t b"}, {2, "a |link_t b"}, {6, "a link_t| b"}, {1, "a| link_t b"}}) {
    Sketched text("a link_t b");
    AddStyle(text.Par(0), 2, 6, afsHyperLink);
    AddStyle(text.Par(0), 6, 8, afsHidden);
    SplitParagraph(text, text.Pos(c.cut));
    EXPECT_EQ(text.Shown(), c.after);
    text.History.Undo();
    EXPECT_EQ(text.Shown(), "a link_t b");
  }
  for (const std::string end : {"", ";"}) {
    Sketched text("a link_t b" + end);
    AddStyle(text.Par(0), 2, 6, afsHyperLink);
    AddStyle(text.Par(0), 6, 8, afsHidden);
    for (const int place : {6, 4}) {
      ParChain piece;
      Sketch(text, piece, "X");
      text.Cursor = text.Pos(place);
      InsertParChain(text, text.Cursor, piece);
    }
    EXPECT_EQ(text.Shown(), "a li_tXnk_tX b" + end);
  }
}

TEST(Editing, ReplacingPartOfACodedTextKeepsTheCode) {
  for (const auto& [before, after] : {std::pair{"a w[rod b]", "a word[ b]"}, {"[a wr]od b", "[a ]word b"}}) {
    Sketched text(before);
    const int start = static_cast<int>(std::string_view(before).find('w'));
    ReplaceChars(text, text.Pos(start), 5, u"word");
    EXPECT_EQ(text.Shown(), after);
  }
}

TEST(Editing, PairsMarksByDepth) {
  Sketched text("[a[b|]c]");
  const int code = text.References.FindField("CODE", kBookmarkKind)->Number;
  EXPECT_EQ(FindFieldMarkEnd(text.Pos(0), code, true), text.Pos(7));
  EXPECT_EQ(FindFieldMarkEnd(text.Pos(5), code, false), text.Pos(2));
  TextPos place = text.Pos(1);
  EXPECT_EQ(NextObjectMark(place, {code}), code);
  EXPECT_EQ(place, text.Pos(2));

  text.SetCursorPos(8);
  EXPECT_EQ(ReleaseRefsInLine(text, text.Par(0), afsIsObject, 0, 1), 1);
  PurgeDeletedChars(text);
  EXPECT_EQ(text.Shown(), "[a[b|]c");
  EXPECT_EQ(text.GetCursorPos(), 7);
}

TEST(Editing, TakesReadParagraphsIn) {
  struct Case {
    const char* before;
    int at;
    const char* chain;
    const char* after;
    int cursor;
  };
  for (const Case& c : std::initializer_list<Case>{
           {"ad", 1, "b|c", "ab|cd", 4},
           {"ad,e;", 1, "1|2|3", "a1/2/3d,e;", 6},
           {"ad", 1, "b,c;", "a|b,c;d", 6},
           {"a,b,c;d,e,f;", 2, "1,2,3;4,5,6;7,8,9;", "a,1,2;d,4,5;", 11},
           {"a,b,c;d,e,f;", 4, "[1;2];", "a,b,[1];d,e,[2];", 15},  // and codes no cell between them
           {"a,b,c;d,e,f;", 0, "[1,2;3,4];", "[1,2],c;[3,4],f;", 13},
       }) {
    Sketched text(c.before);
    ParChain chain;
    Sketch(text, chain, c.chain);
    text.SetCursorPos(c.at);
    InsertParChain(text, text.Cursor, chain);
    EXPECT_EQ(text.Shown(), c.after);
    EXPECT_EQ(text.GetCursorPos(), c.cursor) << c.after;
  }
}

TEST(Editing, WhatStandsBehindAnInsertionKeepsItsFormat) {
  struct Case {
    int at;
    const char* chain;
    const char* after;
  };
  for (const Case& c : std::initializer_list<Case>{
           {0, "Beta|", "Beta|Alpha|next"},
           {0, "Be", "BeAlpha|next"},
           {2, "x|y", "Alx|ypha|next"},
           {5, "Beta|", "AlphaBeta||next"},
           {0, "b,c;", "b,c;Alpha|next"},
       }) {
    Sketched text("Alpha|next");
    TWPParRecord& alpha = text.Par(0);
    alpha.ParFlags.Add(parNewPage);
    alpha.IndentLeft = 100;
    alpha.NumberStart = 1;
    ParProperties own = alpha.Properties();
    ParChain chain;
    Sketch(text, chain, c.chain);
    for (TWPParRecord& par : chain) {
      par.Align = paralCenter;
      par.ParFlags.Add(parNewPage);
    }
    text.SetCursorPos(c.at);
    InsertParChain(text, text.Cursor, chain);
    EXPECT_EQ(text.Shown(), c.after);
    EXPECT_TRUE(text.Par(0).Has(parNewPage) && text.Par(0).NumberStart == 1) << c.after;
    const TWPParRecord& behind = *text.Body().Last()->Prev();
    if (behind.Prev()) {  // the page and the count begin above
      own.ParFlags.Remove(parNewPage);
      own.NumberStart = 0;
    }
    EXPECT_EQ(behind.Properties(), own) << c.after;
    text.History.Undo();
    EXPECT_EQ(text.Shown(), "Alpha|next");
  }
}

TEST(Protection, GuardsTheInsideOfProtectedTextAndReportsIt) {
  Sketched text("abCDEf|GH");
  AddStyle(text.Par(0), 2, 5, afsProtected);
  AddStyle(text.Par(0), 3, 4, afsBold);
  AddStyle(text.Par(1), 0, 2, afsProtected);
  std::u16string reported;
  text.Events.OnProtectedChange = [&](TObject*, const std::u16string& chars, int) { reported = chars; };
  const auto refusals = [&] {
    std::string places;
    for (int i = 0; i <= text.Body().Length(); ++i) places += IsProtectedPos(text, text.Pos(i)) ? 'X' : '.';
    return places;
  };
  EXPECT_EQ(refusals(), "..........");
  text.ProtectedProp = {ppProtected};
  EXPECT_EQ(refusals(), "...XX...X.");
  text.ProtectedProp.Add(ppNoEditAfterProtection);
  EXPECT_EQ(refusals(), "...XX...XX");

  EXPECT_FALSE(DeleteChar(text, text.Pos(2)));
  EXPECT_EQ(reported, u"CDE");
  DeleteRange(text, {text.Pos(1), text.Pos(6)});
  EXPECT_EQ(text.Shown(), "aCDEf|GH");
}

TEST(Protection, GuardsInsertPointsObjectsAndParagraphs) {
  Sketched text("a%@b|locked|c,d;");
  AddStyle(text.Par(0), 1, 2, afsIsInsertpoint);
  text.ProtectedProp = {ppIsInsertpoint, ppParProtected};
  text.EditOptions.Remove(wpObjectDeletion);
  text.Par(1).ParFlags.Add(parProtected);
  text.Par(2).GetParExtraData().CellFlags = 0xF0;
  EXPECT_FALSE(DeleteChar(text, text.Pos(1)));
  EXPECT_FALSE(DeleteChar(text, text.Pos(2)));
  EXPECT_FALSE(InsertChar(text, {&text.Par(1), 0}, u'x', Look()));
  EXPECT_FALSE(InsertChar(text, {&text.Par(2), 0}, u'x', Look()));
  EXPECT_TRUE(InsertChar(text, text.Pos(1), u'x', Look()));
  const ScopedValue ignoring(text.Switches.IgnoreProtection, true);
  EXPECT_TRUE(InsertChar(text, {&text.Par(1), 0}, u'x', Look()));
}

TEST(Tables, SplitAndCombine) {
  Sketched text("plain");
  SplitCells(text);
  EXPECT_EQ(RowGeometry(&text.Par(0)), (std::vector{0, 127, 127, 128}));
  EXPECT_EQ(text.Par(1).BrdLines.Bits(), 65);
  EXPECT_EQ(text.Cursor.par, &text.Par(1));
  CombineCells(text);
  EXPECT_EQ(text.Shown(), "plain;");
  CombineCells(text);
  EXPECT_EQ(text.Shown(), "plain");

  Sketched sexes("Men,Women,,x;");
  ASSERT_TRUE(SelectCellRange(sexes, &sexes.Par(0), &sexes.Par(2)));
  CombineCells(sexes);
  EXPECT_EQ(sexes.Shown(), "Men/Women,x;");

  Sketched row("a,b,c;");
  SplitCell(row, row.Par(1), true);
  EXPECT_EQ(row.Shown(), "a,,b,c;");
  EXPECT_EQ(RowGeometry(&row.Par(0)), (std::vector{0, 85, 85, 42, 127, 43, 170, 85}));
}

TEST(Tables, ADeletedColumnComesBackWithItsText) {
  Sketched text("a,b,c;wide,f;g,h,i;");
  ASSERT_TRUE(SelectCellRange(text, &text.Par(6), &text.Par(1)));
  EXPECT_EQ(text.CellSelCount, 2) << "cells that stick out stay unselected";
  ClearAndCombineCells(text);
  EXPECT_EQ(text.Shown(), "a,c;wide,f;g,i;");
  text.History.Undo();
  EXPECT_EQ(text.Shown(), "a,b,c;wide,f;g,h,i;");

  Sketched four("a,b,c,d;text|e;");
  EXPECT_FALSE(SelectCellRange(four, &four.Par(0), &four.Par(5)));
  SelectCellRange(four, &four.Par(0), &four.Par(3));
  ClearAndCombineCells(four);
  EXPECT_EQ(four.Shown(), ",;text|e;");
}

TEST(Appending, GivesCellsTheirWidths) {
  using Widths = std::vector<int>;
  for (const auto& [given, geometry] : std::initializer_list<std::pair<Widths, Widths>>{
           {{0, 0}, {0, 128, 128, 127}},
           {{0, 0, 0, 0}, {0, 64, 64, 64, 128, 64, 192, 63}},
           {{50, 100}, {0, 50, 50, 205}},
           {{200, 200, 200}, {0, 200, 200, 55, 255, 0}},
       }) {
    Sketched text;
    std::vector<TParProps> cells(given.size());
    for (size_t i = 0; i < given.size(); ++i) cells[i].CellWidth = given[i];
    AppendTableRow(text, text.Par(0), cells);
    EXPECT_EQ(RowGeometry(text.FirstPar()), geometry);
    EXPECT_EQ(text.Par(0).Text(), u" ");
  }
}

TEST(Appending, TakesTextObjectsAndFormat) {
  Sketched text;
  TParProps props;
  props.Text = u"title";
  props.PageBreak = true;
  props.IndentLeft = 100000;
  TWPParRecord& first = AppendParagraph(text, text.Par(0), props);
  EXPECT_FALSE(first.Has(parNewPage));
  EXPECT_EQ(first.IndentLeft, INT16_MAX);

  props = {};
  props.Mask = {ParProp::ByMask, ParProp::TabPositions, ParProp::NewPage};
  props.TabPositions = {720, 1440};
  props.TabKinds = {TabKind::Left, TabKind::Decimal};
  props.Obj = MakeObject<TWPObject>();
  TWPParRecord& second = AppendParagraph(text, first, props);
  EXPECT_EQ(second.IndentLeft, INT16_MAX) << "what the mask leaves out goes on";
  EXPECT_EQ(second.Tabs.count(), 2u);
  EXPECT_TRUE(text.Header.IsWPTabParagraph(second));
  EXPECT_EQ(props.ObjRef->Width, 1001);

  props = {};
  props.Text = u"more";
  AppendTextToPar(text, second, props);
  EXPECT_EQ(text.Shown(), "title|@more");
  EXPECT_EQ(text.CountPages(), 2);
  EXPECT_FALSE(text.History.CanUndo());
}

TEST(Selection, IsSummarizedForTheToolbar) {
  Sketched text("ab|cd|ef");
  AddStyle(text.Par(1), 0, 1, afsBold);
  text.Par(2).Align = paralCenter;
  text.SelStart = text.Pos(6);
  text.SelEnd = text.Pos(2);
  SelectionSummary summary;
  GetSelectionAttributes(text, summary);
  EXPECT_EQ(summary.Different, EnumSet<Differs>{Differs::Style});
  EXPECT_TRUE(summary.AnyStyle.Has(afsBold) && !summary.NoneStyle.Has(afsBold) && summary.NoneStyle.Has(afsItalic));
  EXPECT_TRUE(text.CurrentAttr.Style.Has(afsBold));
}

}  // namespace
}  // namespace quillbox::wp
