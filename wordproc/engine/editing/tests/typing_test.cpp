#include "wordproc/engine/editing/tests/edited.h"
#include "wordproc/engine/paint/table_commands.h"

namespace quillbox::wp {
namespace {

TEST(Typing, KeysDoWhatTheirPlaceAsksAndAreUndoneInOneStep) {
  struct Case {
    const char* before;
    int from;
    int to;
    std::u16string_view keys;
    const char* after;
    int cursor;
  };
  const Case cases[] = {
      {"", 0, 0, u"a\rb", "a|b", 3},
      {"ab", 0, 0, u"\r", "|ab", 1},
      {"abcd", 2, 2, u"\r", "ab|cd", 3},
      {"x|ab,c;", 3, 3, u"\r", "x|a/b,c;", 4},
      {"ab,c;", 0, 0, u"\r", "|ab,c;", 1},
      {"ab", 0, 0, u"\f", " |ab", 2},
      {"one two three", 4, 7, u"2", "one 2 three", 5},
      {"one two three", 4, 7, u"\x7f", "one three", 4},
      {"my dogs bark", 6, 7, u"\x7f", "my dog bark", 6},
      {"one two three", 4, 7, u"\b", "one three", 4},
      {"ab|cd", 3, 3, u"\b", "abcd", 2},
      {"ab|cd", 2, 2, u"\x7f", "abcd", 2},
      {"ab||cd", 4, 4, u"\b", "ab|cd", 3},
      {"ab", 0, 0, u"\b", "ab", 0},
      {"ab", 2, 2, u"\x7f", "ab", 2},
      {"x|ab,cd;", 5, 5, u"\b", "x|ab,cd;", 5},
      {"x|ab,cd;", 1, 1, u"\x7f", "x|b,cd;", 2},
      {"x|ab,cd;|y", 4, 4, u"\x7f", "x|ab,cd;|y", 4},
      {"a[b|c]d", 2, 2, u"\b", "ab|cd", 1},
      {"abc|def", 1, 6, u"\x7f", "af", 1},
      {"abc|d|ef,gh;y", 1, 7, u"\x7f", "a|f,gh;y", 1},
      {"ab|c,d;e,f;gh", 1, 12, u"\x7f", "ah", 1},
      {"a|lone;b", 2, 6, u"\x7f", "a|b", 2},
      {"ab", 1, 1, {u"x\0y", 3}, "axyb", 3},
      {"ab", 1, 1, u"xyz\b\b", "axb", 2},
  };
  for (const Case& one : cases) {
    Edited edited(one.before);
    const std::string before = edited.Shown();
    edited.At(one.from).Select(one.from, one.to).Type(one.keys);
    EXPECT_EQ(edited.Shown(), one.after) << before;
    EXPECT_EQ(edited.Cursor(), one.cursor) << before << " to " << one.after;
    edited.Text.History.Undo();
    EXPECT_EQ(edited.Shown(), before);
    if (one.keys == u"\b" && one.from == one.to) {
      EXPECT_EQ(edited.Cursor(), one.to) << before;
    }
    EXPECT_FALSE(edited.Text.History.CanUndo()) << before << " to " << one.after;
  }
}

TEST(Typing, OrdinaryTextFollowsAHeading) {
  Edited edited("Head");
  ParagraphStyles& styles = edited.Text.Styles;
  const int heading = styles.AddStyle("Heading"), body = styles.AddStyle("Body");
  styles.GetStyle(heading)->Next = "Body";
  TWPRTFTextStyle& look = *styles.GetStyle(body);
  look.Name = "Body";
  look.Attr.Size = 12;
  look.Par.SpaceAfter = 140;
  look.ParMask = {ParAttr::SpaceAfter};
  edited.Par(0).StyleNo = heading;
  edited.Par(0).SpaceBefore = 240;
  edited.Par(0).ParFlags.Add(parKeepWithNext);
  edited.At(2).Type(u"\r");
  EXPECT_EQ(edited.Par(1).StyleNo, heading);  // both are parts of it
  edited.At(5).Type(u"\rtext\rmore");
  for (const int i : {2, 3}) {
    const TWPParRecord& par = edited.Par(i);
    EXPECT_EQ(std::tuple(par.StyleNo, par.SpaceBefore, par.SpaceAfter, par.Has(parKeepWithNext)),
              std::tuple(body, 0, 140, false));
    EXPECT_EQ(par.AttrAt(0).Size, 12);
  }
}

TEST(Typing, ReportsHowFarItReached) {
  Edited edited("ab|cd");
  EXPECT_EQ(edited.Typing.InsertString(u"x"), RepaintLevel::Lines);
  EXPECT_EQ(edited.Typing.InsertString(u"a\rb"), RepaintLevel::Window);
  EXPECT_EQ(edited.At(0).Typing.InsertString(u"\b"), RepaintLevel::None);
}

TEST(Typing, KeysOfOneWordFoldIntoOneStep) {
  Edited edited("ab");
  for (const char* key : {"x", "y", "z"}) edited.Typing.InputString(key);
  edited.Text.History.Undo();
  EXPECT_EQ(edited.Shown(), "ab");
  edited.Text.History.Redo();
  EXPECT_EQ(edited.Shown(), "xyzab");
}

TEST(Typing, OverwritesUpToTheParagraphsEnd) {
  Edited edited("abc|d");
  edited.Text.Inserting = false;
  EXPECT_EQ(edited.At(1).Type(u"XYZ").Shown(), "aXYZ|d");
}

TEST(Typing, BackspaceAtAWrappedLineIsUndoneAndTakesAHyphenPointFirst) {
  Edited edited("aaaa bbbb");
  edited.WrapAfter(6);
  ASSERT_EQ(edited.Positions.LineOf(edited.Pos(5))->start, 5);
  edited.Style(5, 6, afsHyphen);
  EXPECT_EQ(edited.At(5).Type(u"\b").Shown(), "aaaa bbbb");
  EXPECT_FALSE(edited.Par(0).AttrAt(5).Style.Has(afsHyphen));
  edited.Text.History.NewUndoLevel();
  EXPECT_EQ(edited.Type(u"\b").Shown(), "aaaabbbb");
  edited.Text.History.Undo();
  EXPECT_EQ(edited.Shown(), "aaaa bbbb");
  EXPECT_EQ(edited.Cursor(), 5);
}

TEST(Typing, PageBreaksComeAndGo) {
  Edited edited("abcd|e,f;");
  edited.At(2).Type(u"\f");
  EXPECT_TRUE(edited.Par(1).Has(parNewPage));
  EXPECT_EQ(edited.Layout.PageCount(), 2);
  EXPECT_EQ(edited.Type(u"\b").Shown(), "abcd|e,f;");
  EXPECT_EQ(edited.Layout.PageCount(), 1);
  edited.At(8).Type(u"\f");
  EXPECT_TRUE(edited.Par(1).Has(parNewPage));
  EXPECT_FALSE(edited.Type(u"\f").Par(1).Has(parNewPage));
}

TEST(Typing, ListsAreNumberedAsItemsComeAndBackspaceEndsOne) {
  Edited edited("one|two");
  ParProperties list;
  list.Number = wp_1;
  edited.Select(0, 7).Formats.ApplyParAttrs(list, {ParChange::Number});
  edited.At(3).Type(u"\r");
  EXPECT_EQ(edited.Par(1).NumberValue, 2);
  EXPECT_EQ(edited.Par(2).NumberValue, 3);
  EXPECT_EQ(edited.Type(u"\b").Shown(), "one||two");
  EXPECT_EQ(edited.Par(1).Number, 0);
  EXPECT_EQ(edited.Par(1).IndentLeft, 0);
  EXPECT_EQ(edited.Par(1).IndentFirst, 0);
  EXPECT_EQ(edited.Type(u"\b").Par(1).NumberValue, 2);
}

TEST(Typing, DeleteInTheEmptyLastParagraphResetsIt) {
  Edited edited("a|");
  edited.Par(1).Shading = 20;
  edited.Par(1).BrdLines = {Border::On, Border::Box};
  edited.At(2).Type(u"\x7f");
  EXPECT_EQ(edited.Par(1).Shading, 0);
  EXPECT_TRUE(edited.Par(1).BrdLines.Empty());
  edited.Text.History.Undo();
  EXPECT_EQ(edited.Par(1).Shading, 20);
}

TEST(Typing, HiddenTextIsOnlyWrittenByTheProgramAndReadOnlyTextByNobody) {
  Edited edited("ab");
  edited.Text.CurrentAttr.Style.Add(afsHidden);
  EXPECT_EQ(edited.Type(u"x").Shown(), "ab");
  edited.Typing.ProgramInsertion = true;
  EXPECT_EQ(edited.Type(u"x").Shown(), "xab");
  edited.ReadOnly = true;
  EXPECT_EQ(edited.Select(0, 2).Type(u"y\x7f").Shown(), "xab");
}

TEST(Typing, CharactersBeyondTheCodePageNeedTheUnicodeFormat) {
  Edited edited;
  edited.Typing.InputString("\x80");
  edited.Type(u"Ж😀").Type(u"\b");
  EXPECT_EQ(edited.Par(0).Text(), u"€Ж");
  edited.Text.SetMemoryFormat(fmRichText);
  EXPECT_THROW(edited.Type(u"Ж"), Exception);
}

TEST(Typing, AnErrorPassesAndLeavesCursorAndUndoSound) {
  Edited edited("ab");
  edited.Editing.OnNewParCreatedEvent = [](TObject*, TWPParRecord&) { throw Exception("no"); };
  EXPECT_THROW(edited.At(1).Type(u"x\ry"), Exception);
  EXPECT_EQ(edited.Shown(), "ax|b");
  EXPECT_EQ(edited.Cursor(), 3);
  EXPECT_FALSE(edited.Typing.InputInProgress());
  edited.Text.History.Undo();
  EXPECT_EQ(edited.Shown(), "ab");
}

TEST(Typing, ProtectedTextResists) {
  Edited edited("ab safe cd");
  edited.Style(3, 7, afsProtected);
  edited.Text.ProtectedProp = {ppProtected};
  EXPECT_EQ(edited.At(4).Type(u"x").Shown(), "ab safe cd");
  EXPECT_EQ(edited.Cursor(), 5);
  EXPECT_EQ(edited.Type(u"\x7f\b").Shown(), "ab safe cd");
  EXPECT_FALSE(edited.Select(5, 9).DeleteSelection(true));
  EXPECT_EQ(edited.Cursor(), 5);
  EXPECT_EQ(edited.Select(5, 9).Type(u"xyz").Shown(), "ab safe cd");

  edited.Text.ProtectedProp.Add(ppProtectSelectedTextToo);
  EXPECT_FALSE(edited.Select(1, 9).DeleteSelection(true));
  edited.Text.ProtectedProp.Remove(ppProtectSelectedTextToo);
  EXPECT_TRUE(edited.Select(1, 9).DeleteSelection(true));
  EXPECT_EQ(edited.Shown(), "ad");
}

TEST(Deleting, FromStartToStartKeepsTheSecondFormat) {
  Edited edited("ab|cd");
  edited.Par(1).Align = paralRight;
  edited.Select(0, 3).DeleteSelection(true);
  EXPECT_EQ(edited.Shown(), "cd");
  EXPECT_EQ(edited.Par(0).Align, paralRight);
}

TEST(Typing, WhatIsWrittenBesideAHeadingIsNotKeptWithTheNextParagraph) {
  for (const auto& [place, kept] : {std::pair(0, 1), {2, 1}, {4, 0}}) {
    Edited edited("Head|b");
    edited.Par(0).ParFlags.Add(parKeepWithNext);
    edited.Text.SetCursorPos(place);
    edited.Type(u"\r");
    for (int i = 0; i < 3; ++i) EXPECT_EQ(edited.Par(i).Has(parKeepWithNext), i == kept) << place;
  }
}

TEST(Deleting, SelectedCellsAreEmptiedAndOnlyWholeEmptyRowsGo) {
  Edited edited("a,b;c,d;e,f;z");
  const auto select_cells = [&](int first, int last) {
    edited.Marking.SetSelectionMark({&edited.Par(first), 0}, SelectionMark::Anchor);
    edited.Marking.SetSelectionMark({&edited.Par(last), 0}, SelectionMark::End);
  };
  select_cells(0, 2);
  EXPECT_EQ(edited.Type(u"\x7f").Shown(), ",b;,d;e,f;z");
  select_cells(0, 2);
  EXPECT_EQ(edited.Type(u"\x7f").Shown(), ",b;,d;e,f;z");
  select_cells(2, 3);
  edited.Type(u"\x7f");
  select_cells(2, 3);
  EXPECT_EQ(edited.Type(u"\x7f").Shown(), ",b;e,f;z");
  edited.Selection.SelectRows(edited.Par(2), 1);
  EXPECT_TRUE(ClearSelectedCells(edited));
  EXPECT_EQ(edited.Shown(), ",b;z");
}

// ---- Forms ----

struct Form : Edited {
  Form() {
    for (const char* name : {"first", "second"}) {
      Type(u"Q: ");
      Typing.InputInsertpoint({WPFieldStartChar, u"ab", name, {}, {}, 0});
      Typing.InputInsertpoint({WPFieldEndChar, {}, name, {}, {}, 0});
    }
    Text.ProtectedProp = {ppAllExceptForEditFields};
  }
  std::u16string Chars() const { return std::u16string(Par(0).Text()); }
};

TEST(Forms, OnlyFieldsCanBeChanged) {
  Form form;
  ASSERT_EQ(form.Chars(), u"Q: «ab»Q: «ab»");
  EXPECT_EQ(form.Text.Insertpoints.Count(), 2);
  form.At(1).Type(u"x\b\x7f\r");
  form.At(4).Type(u"\bx");
  form.At(6).Type(u"\x7fx");
  form.Select(5, 12).Type(u"x");
  EXPECT_EQ(form.Chars(), u"Q: «ab»Q: «ab»");

  form.Text.Inserting = false;
  form.At(5).Type(u"X«YZ");
  EXPECT_EQ(form.Chars(), u"Q: «aXYZ»Q: «ab»");
  EXPECT_TRUE(form.Par(0).AttrAt(7).Style.Has(afsAutomatic));
  EXPECT_EQ(form.Par(0).AttrAt(7).Obj, form.Text.Insertpoints.FindName("first"));
  form.Type(u"\b\b\b\b\b\b");
  EXPECT_EQ(form.Chars(), u"Q: «»Q: «ab»");
  EXPECT_THROW(form.Typing.InputInsertpoint({}), EWPEngineModeError);
}

TEST(Forms, TheCursorJumpsFromFieldToFieldUnlessAHandlerRefuses) {
  Form form;
  std::string told;
  bool refuse_entry = false;
  form.Editing.OnEditFieldFocus = [&](TObject*, const std::string& name, int, bool entering, bool& refuse) {
    told += (entering ? "+" : "-") + name;
    refuse = entering && refuse_entry;
  };
  form.At(6).Moves.CursorRight();
  EXPECT_EQ(form.Cursor(), 11);
  EXPECT_EQ(std::exchange(told, {}), "-first+second");
  form.Moves.CursorRight(3);
  EXPECT_EQ(form.Cursor(), 11);

  refuse_entry = true;
  form.Moves.CursorLeft();
  EXPECT_EQ(form.Cursor(), 11);
  EXPECT_EQ(told, "-second+first+second");

  refuse_entry = false;
  form.Moves.SetCursorAtPoint(form.View.ToWindow(form.Positions.CaretRect(form.Pos(9)).TopLeft()), false, false);
  EXPECT_EQ(form.Cursor(), 4);
  for (int i = 0; i < 5; ++i) form.Moves.CursorRight(1, true);
  EXPECT_EQ(form.Selection.CopySelection(), u"ab");
}

}  // namespace
}  // namespace quillbox::wp
