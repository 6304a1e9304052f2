#include <random>

#include "platform/base/files.h"
#include "platform/ui/metafile/metafile.h"
#include "wordproc/document/defs/characters.h"
#include "wordproc/document/edit/tables.h"
#include "wordproc/document/objects/line_and_image.h"
#include "wordproc/ui/editor/hyperlinks.h"
#include "wordproc/ui/tests/editor_window.h"

namespace quillbox::wp {
namespace {

class Editor : public ::testing::Test, protected EditorWindow<> {
 protected:
  std::string PictureFile(int width, int height) {
    const std::string name = TempFileName("picture", ".bmp");
    TBitmap(width, height).SaveToFile(name);
    return name;
  }
  TTextObj& FirstObject() { return *editor_.Document().References.begin(); }
  void LoadSomePages() {
    editor_.ChangePageLayout(1440, 1440, 1440, 1440, 12240, 15840);
    editor_.Display.SetLayoutMode(wplayFullLayout);
    std::string text = "1";
    for (int i = 2; i <= 150; ++i) text += "\r\n" + std::to_string(i);
    Load(text);
  }
};

// ---- For programs ----

TEST_F(Editor, CountsOnePositionForEachParagraphEnd) {
  EXPECT_EQ(editor_.GetAsString(), "");
  Load("ab\r\ncd");
  EXPECT_EQ(editor_.GetText(), "ab\r\ncd");
  EXPECT_EQ(editor_.GetSelText(), "");
  editor_.SelectAll();
  EXPECT_EQ(editor_.GetSelText(), "ab\rcd");
  editor_.SetSelStart(3);
  editor_.SetSelLength(1);
  EXPECT_EQ(editor_.GetSelText(), "c");
  editor_.SetSelLength(0);
  editor_.SetSelStart(1);
  EXPECT_FALSE(editor_.HasSelection());
  editor_.SetCursorPosition(-5);
  EXPECT_EQ(editor_.GetCursorOffset(), 0);
  EXPECT_EQ(changes_, 0);
}

TEST_F(Editor, SetSelTextInsertsAllAndSelectsJustThat) {
  Load(R"({\rtf1 a {\b b} c})");
  editor_.SetSelection(2, 1);
  editor_.SetSelText(std::string(300, 'x') + "\r\ny");
  EXPECT_EQ(editor_.GetSelText(), std::string(300, 'x') + "\ry");
  EXPECT_TRUE(StyleAt(2).Has(afsBold));
  editor_.Undo();
  EXPECT_EQ(editor_.GetText(), "a b c");
}

TEST_F(Editor, LaysOutAtTheEndOfTheOutermostBulkUpdate) {
  editor_.EndBulkUpdate();  // one too many locks nothing out
  editor_.BeginBulkUpdate();
  editor_.BeginBulkUpdate();
  for (TParProps props; editor_.Document().ParCount() < 3;) {
    props.Text = u"line";
    props.Attr = editor_.GetCurrentAttr();
    editor_.AppendParagraph(props);
  }
  editor_.EndBulkUpdate();
  testing::ProcessEvents();
  EXPECT_FALSE(Par(2).Layout);
  editor_.EndBulkUpdate();
  EXPECT_TRUE(Par(2).Layout);
  EXPECT_TRUE(editor_.Engine().View.IsLive());
}

TEST_F(Editor, KeepsSettingsWithinTheirLimits) {
  EXPECT_EQ(TWPRichText(nullptr).GetEditOptions().Bits(), 550397u);
  EXPECT_EQ(editor_.Display.GetYOffset(), 141);
  editor_.SetZooming(5);
  EXPECT_EQ(editor_.GetZooming(), 10);
  editor_.SetResizing(7);
  EXPECT_EQ(editor_.GetResizing(), 10);
  editor_.SetResizing(0);
  EXPECT_EQ(editor_.GetResizing(), 100);
  editor_.SetEditBoxModes({wpemLimitTextHeight, wpemCheckTextFlow});
  EXPECT_EQ(editor_.Engine().Box.Modes, TWPEditBoxModes{wpemLimitTextHeight});
  EXPECT_EQ(editor_.Display.GetScrollBars(), ssHorizontal);
  editor_.SetEditBoxModes({});
  editor_.SetMaxLength(6);  // the end of the paragraph counts too
  Type("ab");
  Press(vkTab);
  Type("cd");
  EXPECT_EQ(editor_.GetText(), "ab\t");
}

// ---- Keys ----

TEST_F(Editor, TypesDeletesAndUndoes) {
  Type("one two");
  Press(vkReturn, kShift);
  Type("three");
  Press(vkReturn, kCtrl);
  editor_.SendWideText(u"\u0416\U0001F600");
  EXPECT_EQ(Par(0).Text(), u"one two\nthree");
  EXPECT_EQ(Par(1).Text(), u"\u0416\U0001F600");
  EXPECT_TRUE(Par(1).Has(parNewPage));

  Load("one two three");
  editor_.SetCursorPosition(6);
  Press(vkBack, kCtrl);
  EXPECT_EQ(editor_.GetText(), "one o three");
  Press(vkDelete, kCtrl);
  EXPECT_EQ(editor_.GetText(), "one three");
  Press('Z', kCtrl);
  Press('Y', kCtrl);  // has no hot key by default
  EXPECT_EQ(editor_.GetText(), "one o three");
  Press(vkEnd, kShift);
  EXPECT_EQ(editor_.GetSelLength(), 11 - editor_.GetSelStart());
  Press(vkEscape);
  Press(vkHome);
  Press(vkInsert);
  Type("ONE");
  EXPECT_EQ(editor_.GetText(), "ONE o three");
}

TEST_F(Editor, KeysTakeWhatIsSeenAndSpareBookmarksAndTargets) {
  const struct {
    int cursor, key;
    std::u16string_view result;
  } cases[] = {
      {2, vkBack, u"\2bc\3d"}, {5, vkBack, u"a\2b\3d"}, {1, vkDelete, u"a\2c\3d"}, {4, vkDelete, u"a\2bc\3"}};
  const std::string coded = R"({\rtf1 a{\*\bkmkstart code}bc{\*\bkmkend code}d})";
  for (const auto& one : cases) {
    Load(coded);
    editor_.SetCursorPosition(one.cursor);
    Press(one.key);
    EXPECT_EQ(Par(0).Text(), one.result);
  }
  Load(coded);
  editor_.SetInserting(false);
  Type("wxyz");
  EXPECT_EQ(Par(0).Text(), u"w\2xy\3z");
  for (int i = 0; i < 4; ++i) Press(vkBack);
  EXPECT_EQ(Par(0).Text(), u"w");  // once it is empty it goes

  Load(R"({\rtf1 {\field{\*\fldinst HYPERLINK "http://a.org/"}{\fldrslt pages}}})");
  editor_.SetCursorPosition(Par(0).Length());
  Press(vkBack);
  EXPECT_EQ(Par(0).Text(), u"pagehttp://a.org/");
}

TEST_F(Editor, GoesOnInTheChosenLookBeforeOtherText) {
  Load(R"({\rtf1 a {\i slanted}})");
  editor_.SetCursorPosition(2);
  EXPECT_TRUE(editor_.GetCurrentAttr().Style.Has(afsItalic));  // of the word that follows a blank
  editor_.SetCursorPosition(1);
  editor_.Commands.Execute(wpaBold);
  Type("x y");
  EXPECT_EQ((StyleAt(3) & WrtStyle{afsBold, afsItalic}), WrtStyle{afsBold});
}

TEST_F(Editor, SignalsOnlyRealChanges) {
  Load("ab");
  Press(vkBack);
  Press('V', kCtrl);
  Press('X', kCtrl);
  Press('Z', kCtrl);
  editor_.Commands.Execute(wpaBAllOff);
  editor_.Mouse.OnMouseDownRight = [](auto&&...) {};
  ClickAt(0, {}, mbRight);
  editor_.SetReadOnly(true);
  Press('A', kCtrl);
  Press('X', kCtrl);
  Press('V', kCtrl);
  Type("x");
  testing::DropFiles(editor_, {PictureFile(4, 4)}, {5, 5});
  editor_.Transfer.DropFiles({PictureFile(4, 4)}, {5, 5});
  EXPECT_EQ(Clipboard().GetText(), "ab");
  EXPECT_EQ(editor_.GetText(), "ab");
  EXPECT_EQ(changes_, 0);
  EXPECT_FALSE(editor_.GetModified());
}

TEST_F(Editor, TabWalksThroughCells) {
  editor_.Tables.InsertTable(2, 1, true);
  Type("a");
  Press(vkTab);
  Type("b");
  editor_.SendKeyDown(vkTab, kShift);
  editor_.Keys.Character(u'c', {});
  EXPECT_EQ(Par(0).Text(), u"ca");
  Press(vkTab, kCtrl);
  EXPECT_EQ(Par(0).Text(), u"c\ta");
  editor_.SetEditOptions(editor_.GetEditOptions() | TWPEditOptions{wpAutoInsertRow});
  Press(vkTab);
  Press(vkTab);
  EXPECT_EQ(editor_.GetCurrentParagraph(), &Par(2));
  EXPECT_TRUE(Par(3).IsCell());
}

TEST_F(Editor, DeletingKeysHeldDownStopAtATable) {
  const auto hold = [&](int par, int key, TShiftState shift) {
    Load(R"({\rtf1 above\par\par\trowd\cellx4000\intbl cell\cell\row\pard below})");
    editor_.SetCursorPosition(Par(par).Start());
    for (int i = 0; i < 9; ++i) Press(key, shift);
    return editor_.GetText();
  };
  for (const TShiftState shift : {TShiftState{}, kCtrl}) {
    EXPECT_EQ(hold(1, vkDelete, shift), shift.ctrl ? "above\r\n\r\ncell\r\nbelow" : "above\r\ncell\r\nbelow");
    EXPECT_EQ(hold(3, vkBack, shift), "above\r\n\r\ncell\r\nbelow");
  }
}

TEST_F(Editor, CellsPastedOverThemselvesStay) {
  editor_.Tables.InsertTable(2, 2, true);
  for (const char* text : {"a", "b", "c", "d"}) {
    Type(text);
    Press(vkTab);
  }
  editor_.SetCursorPosition(4);  // in the last one
  ASSERT_TRUE(SelectCellRange(editor_.Document(), &Par(0), &Par(2)));
  editor_.CopyToClipboard();
  editor_.PasteFromClipboard();
  for (int i = 0; i < 4; ++i) EXPECT_EQ(Par(i).Text(), std::u16string(1, static_cast<char16_t>(u'a' + i)));
}

TEST_F(Editor, NoPastedCellIsLostWithoutAWord) {
  const auto row = [](const std::string& cells) {
    std::string rtf = "\\trowd";
    for (size_t i = 0; i < cells.size(); ++i) rtf += "\\cellx" + std::to_string(900 * (i + 1));
    for (const char c : cells) rtf += std::string("\\intbl ") + c + "\\cell";
    return rtf + "\\row";
  };
  const std::string small = "{\\rtf1 top\\par" + row("ab") + row("cd") + "\\pard end}";
  const std::string large = "{\\rtf1 " + row("123") + row("456") + row("789") + "\\pard\\par}";
  const auto paste = [&](const std::string& rtf) {
    Clipboard().Set({"", {{"Rich Text Format", rtf}}, nullptr, nullptr});
    editor_.PasteFromClipboard();
    return editor_.GetText();
  };
  Load(small);
  const std::string before = editor_.GetText();
  const auto select = [&] { ASSERT_TRUE(SelectCellRange(editor_.Document(), &Par(1), &Par(4))); };

  editor_.SetSelection(Par(1).Start(), 1);  // one word in a cell
  EXPECT_EQ(paste(large), before);
  ASSERT_EQ(messages_.size(), 1u);
  EXPECT_NE(messages_[0].find("Select the whole table"), std::string::npos);

  select();
  EXPECT_EQ(paste(large), "top\r\n1\r\n2\r\n3\r\n4\r\n5\r\n6\r\n7\r\n8\r\n9\r\nend");
  EXPECT_TRUE(Par(9).IsCell() && !Par(9).Has(parCellHasNext) && !Par(10).IsCell());
  editor_.Undo();
  EXPECT_EQ(editor_.GetText(), before);

  select();
  EXPECT_EQ(paste("{\\rtf1 " + row("12") + "}"), "top\r\n1\r\n2\r\n\r\n\r\nend");
  select();
  Press(vkDelete);
  EXPECT_EQ(editor_.GetText(), "top\r\nend");
  EXPECT_EQ(messages_.size(), 1u);

  // A smaller table would leave old figures beside the new ones. Within the table it is a block of cells.
  Load(large);
  const std::string block = "{\\rtf1 " + row("ab") + row("cd") + "\\pard\\par}", larger = editor_.GetText();
  EXPECT_EQ(paste(block), larger);
  EXPECT_EQ(messages_.size(), 2u);
  editor_.SetCursorPosition(Par(4).Start());
  EXPECT_EQ(paste(block), "1\r\n2\r\n3\r\n4\r\na\r\nb\r\n7\r\nc\r\nd\r\n\r\n");
  ASSERT_TRUE(SelectCellRange(editor_.Document(), &Par(0), &Par(8)));
  EXPECT_EQ(paste(block), "a\r\nb\r\nc\r\nd\r\n\r\n");

  Load("");
  editor_.Tables.InsertTable(3, 3, true);
  editor_.SetCursorPosition(0);
  EXPECT_EQ(paste(block).substr(0, 14), "a\r\nb\r\n\r\nc\r\nd\r\n");
  EXPECT_EQ(messages_.size(), 2u) << "nothing old stands beside them";
  editor_.SetCursorPosition(0);
  const std::string begun = editor_.GetText();
  EXPECT_EQ(paste("{\\rtf1 " + row("ef") + row("gh") + "\\pard\\par}"), begun);
  EXPECT_EQ(messages_.size(), 3u);
}

TEST_F(Editor, LayoutsStayWithTheirText) {
  const std::string number = "\\pard{\\*\\pn\\pnlvlbody\\pndec\\pnstart1{\\pntxta .}}\\fi-360\\li720 ";
  const std::string text =
      "{\\rtf1 \\pard\\qc head\\par\\pard body\\par\\par\\pard\\qr\\par" + number + "\\par\\pard end}";
  const auto layouts = [&] {  // a letter for each paragraph
    std::string all;
    for (const TWPParRecord& par : editor_.Document().Body()) all += par.Number > 0 ? 'n' : "lcrb"[par.Align];
    return all;
  };
  Load(text);
  ASSERT_EQ(layouts(), "cllrnl");

  const std::pair<int, const char*> typed_over[] = {{9, "clrnl"}, {7, "llrnl"}, {5, "llrnl"}};
  for (const auto& [length, result] : typed_over) {
    Load(text);
    editor_.SetSelection(0, length);
    Type("x");
    EXPECT_EQ(layouts(), result) << length;
  }
  const std::tuple<int, int, const char*> pasted[] = {// what from the start, and where
                                                      {0, 10, "clcrnl"},
                                                      {0, 11, "cllrnl"},
                                                      {0, 12, "cllrnl"},
                                                      {5, 11, "cllrnl"}};
  for (const auto& [start, place, result] : pasted) {
    Load(text);
    editor_.SetSelection(start, 4);
    editor_.CopyToClipboard();
    editor_.HideSelection();
    editor_.SetCursorPosition(place);
    editor_.PasteFromClipboard();
    EXPECT_EQ(layouts(), result) << start << " to " << place;
  }

  const auto pasted_line = [&](int start, int place) -> const TWPParRecord& {
    editor_.SetSelection(start, 4);
    editor_.CopyToClipboard();
    editor_.HideSelection();
    editor_.SetCursorPosition(place);
    editor_.PasteFromClipboard();
    EXPECT_EQ(Par(2).Length(), 4);
    return Par(2);
  };
  Load("{\\rtf1 \\sl276\\slmult1 word\\par\\pard\\li600\\sb100 quote\\par\\par\\pard end}");
  const ParProperties quote = Par(1);
  EXPECT_EQ(pasted_line(0, 11), quote) << "words alone";
  Load("");
  editor_.Tables.InsertTable(2, 1, true);
  Type("cell");
  editor_.Commands.Execute(wpaCenter);
  EXPECT_EQ(pasted_line(0, 6).BrdLines, BorderSet{}) << "the lines of a table";
}

TEST_F(Editor, TextIsInSightAfterAllBehindItWasDeleted) {
  LoadSomePages();
  editor_.SetCursorPosition(Par(30).Start());
  Press(vkEnd, {.shift = true, .ctrl = true});
  Press(vkDelete);
  EXPECT_EQ(editor_.Document().Body().Count(), 31);
  const TextView& view = editor_.Engine().View;
  EXPECT_GT(view.CaretRect().top, editor_.ClientHeight() / 2);
}

// A cut piece that comes back to its place, between the marks of a code or without them, leaves no trace. Elsewhere
// it brings the layout of its whole paragraphs along, and changes none.
TEST_F(Editor, CutAndPasteChangeNoLayout) {
  const std::string layouts[] = {"\\pard ", "\\pard\\qc ", "\\pard\\li720 ",
                                 "\\pard{\\*\\pn\\pnlvlbody\\pndec\\pnstart1{\\pntxta .}}\\fi-360\\li720 "};
  using Text = std::vector<std::pair<std::string, int>>;  // with the layout
  std::mt19937 random(5);
  const auto below = [&](size_t limit) { return static_cast<int>(random() % limit); };
  const auto shown = [&] {
    Text text;
    for (const TWPParRecord& par : editor_.Document().Body()) {
      std::string letters;
      for (const char16_t c : par.Text())
        if (!IsRangeMark(c)) letters += static_cast<char>(c);
      text.push_back({letters, par.Number > 0 ? 3 : par.IndentLeft > 0 ? 2 : par.Align == paralCenter ? 1 : 0});
    }
    return text;
  };
  editor_.Transfer.ClipboardOptions.Add(wpcoDontAutoAppendSpace);
  editor_.Document().EditOptions.Add(wpDontDeleteExtraSpace);

  for (int round = 0; round < 400; ++round) {
    Text before;
    std::string rtf;
    for (int i = 0; i < 5; ++i) {
      before.push_back({std::string(3, static_cast<char>('a' + i)), below(4)});
      rtf += (i > 0 ? "\\par" : "") + layouts[before.back().second] + before.back().first;
    }
    Load("{\\rtf1 " + rtf + "}");
    ASSERT_EQ(shown(), before);
    const int first = below(5), last = first + below(5 - first);
    const int from = below(4), to = first == last ? from + below(4 - from) : below(4);
    if (first == last && from == to) continue;
    SCOPED_TRACE(rtf + ", from " + std::to_string(4 * first + from) + " to " + std::to_string(4 * last + to));

    const int start = 4 * first + from, length = 4 * last + to - start;
    const bool coded = below(2) == 0;
    if (coded) {
      Clipboard().Set({"", {{"Rich Text Format", "{\\rtf1{\\*\\bkmkstart A}{\\*\\bkmkend A}}"}}, nullptr, nullptr});
      editor_.SetCursorPosition(start + length);
      editor_.PasteFromClipboard();
    }
    editor_.SetSelection(start, length);
    editor_.CutToClipboard();
    const Text rest = shown();
    editor_.SetCursorPosition(start + coded);
    editor_.PasteFromClipboard();
    ASSERT_EQ(shown(), before);
    editor_.Undo();
    ASSERT_EQ(shown(), rest);
    editor_.Redo();
    ASSERT_EQ(shown(), before);

    editor_.SetSelection(start + coded, length);
    editor_.CutToClipboard();
    ASSERT_EQ(shown(), rest);
    const int target = below(rest.size());
    const int offset = below(rest[target].first.size() + 1);
    int position = offset + coded * 2 * (target >= first);
    for (int i = 0; i < target; ++i) position += static_cast<int>(rest[i].first.size()) + 1;
    if (target == first) continue;
    editor_.SetCursorPosition(position);
    editor_.PasteFromClipboard();
    const Text after = shown();
    const int grown = static_cast<int>(after.size() - rest.size());
    ASSERT_TRUE((offset == 0 && grown > 0) || after[target].second == rest[target].second);
    const bool goes_on = offset < std::ssize(rest[target].first);
    ASSERT_TRUE(!goes_on || after[target + grown].second == rest[target].second);
    for (int i = 1; i < grown; ++i) ASSERT_EQ(after[target + i], before[first + i]);
  }
}

TEST_F(Editor, WhatIsReadStaysInPlaceWhenItIsWrappedAnew) {
  constexpr int kParagraphs = 200;
  std::string text;
  for (int i = 0; i < kParagraphs; ++i) text += std::string(300 + i * 7 % 200, 'n') + " word\r\n";
  for (size_t i = 7; i < text.size(); i += 8)
    if (text[i] == 'n') text[i] = ' ';
  editor_.SetWordWrap(true);
  Load(text);
  TextView& view = editor_.Engine().View;
  view.ScrollTo(0, editor_.GetTextHeight() / 2);
  const auto top = [&] { return editor_.Engine().Positions.PosAtPoint({0, view.ScrollY()}).par->Index(); };
  const int read = top();
  const auto resize = [this](int width) {
    form_.SetClientSize(width, 402);
    testing::ProcessEvents();
  };
  for (const int width : {1500, 500}) {
    resize(width);
    EXPECT_NEAR(top(), read, 1) << width;
  }
  editor_.SetCursorPosition(Par(kParagraphs / 2).Start());
  const int height = view.CaretRect().top;
  for (const int width : {1500, 500}) {
    resize(width);
    EXPECT_NEAR(view.CaretRect().top, height, 2) << width;
  }
}

// ---- Mouse ----

TEST_F(Editor, SelectsWithTheMouse) {
  Load("pay 12.500,75 to someone");
  DoubleClickAt(8);
  EXPECT_EQ(editor_.GetSelText(), "12.500,75");
  ClickAt(6);  // inside the selection
  EXPECT_FALSE(editor_.HasSelection());
  EXPECT_EQ(editor_.GetCursorOffset(), 6);
  ClickAt(16, kShift);
  EXPECT_EQ(editor_.GetSelText(), ".500,75 to");
  ClickAt(8, {}, mbRight);
  EXPECT_TRUE(editor_.HasSelection());
  testing::Drag(editor_, PointOf(20), PointOf(17));
  EXPECT_EQ(editor_.GetSelText(), "som");
}

TEST_F(Editor, ADoubleClickOnANumberTakesNeitherPunctuationNorBrackets) {
  const std::tuple<const char*, int, const char*> cases[] = {
      {"In 1999, she", 4, "1999"}, {"of 12.500.", 4, "12.500"}, {"of 12.500.", 5, "12.500"},
      {"(1999) [7]", 2, "1999"},   {"(1999) [7]", 8, "7"},      {"p <.05, n", 5, "<.05"},
      {"\"1999\" and", 3, "1999"}, {"by 3,5% of", 4, "3,5%"},   {"the 2nd-4th,", 4, "2nd-4th"},
      {"word.Next 5", 4, ""},      {"1999,she", 1, "1999"},     {"(12(3)", 1, "12"}};
  for (const auto& [text, position, selected] : cases) {
    Load(text);
    DoubleClickAt(position);
    EXPECT_EQ(editor_.GetSelText(), selected) << text;
  }
}

TEST_F(Editor, SelectingBeyondTheWindowPassesTheEndsOfPages) {
  LoadSomePages();
  ASSERT_GT(editor_.Document().CountPages(), 2);
  const auto drag_to = [&](int y) {
    editor_.Mouse.Move({.left = true}, {300, y});
    for (int tick = 0; tick < 400; ++tick) {
      editor_.Mouse.AutoScroll();
      if (tick % 10 == 0) editor_.Mouse.Move({.left = true}, {300 + tick % 3, y});  // no hand keeps still
    }
  };
  editor_.Mouse.Down(mbLeft, {.left = true}, PointOf(0));
  drag_to(editor_.ClientHeight() + 10);
  EXPECT_EQ(editor_.GetSelLength(), editor_.Document().Body().Length());
  drag_to(-10);
  EXPECT_LT(editor_.GetSelLength(), 2);
  editor_.Mouse.Up(mbLeft, {}, {300, -10});
}

TEST_F(Editor, FollowsOnlyWebAndMailLinks) {
  Load(R"({\rtf1 see {\field{\*\fldinst HYPERLINK "http://a.org/"}{\fldrslt this page}} now})");
  std::string told;
  editor_.Mouse.HyperLinkEvent = [&](TObject*, const std::string& text, const std::string& target, int) {
    told += text + "|" + target;
  };
  DoubleClickAt(10);
  EXPECT_EQ(told, "this page|http://a.org/");
  EXPECT_FALSE(editor_.HasSelection());
  EXPECT_EQ(SafeAddressOf("www.a.org", ""), "http://www.a.org");
  EXPECT_EQ(SafeAddressOf("me@a.org", ""), "mailto:me@a.org");
  for (const char* target : {"file:///etc/passwd", "ftp://me@a.org", "/bin/sh", "javascript:a@b"})
    EXPECT_EQ(SafeAddressOf("http://a.org", target), "") << target;
}

TEST_F(Editor, TheRightButtonOffersTheWord) {
  Load("a wrod here");
  editor_.Mouse.OnMouseDownRight = [](TObject*, TMouseButton, TShiftState, TPoint, int position, int length,
                                      std::u16string& word, TWPCharAttrRecord&) {
    EXPECT_EQ(std::tie(position, length, word), std::make_tuple(2, 4, u"wrod"));
    word = u"phrase";
  };
  ClickAt(4, {}, mbRight);
  EXPECT_EQ(editor_.GetText(), "a phrase here");
  EXPECT_EQ(changes_, 1);
}

TEST_F(Editor, AnEmptyHeaderUnderTheCursorIsNotTheWholeText) {
  Load("body");
  editor_.SetWorkOnText(TextLayer::Header);
  EXPECT_NE(editor_.GetAsString().find("body"), std::string::npos);
}

TEST_F(Editor, DragsAColumnBorderInOneStep) {
  editor_.Tables.InsertTable(2, 2, true);
  const TRect cell = editor_.Engine().View.ToWindow(editor_.Engine().Positions.ParRect(Par(0)));
  const TPoint border{cell.right, cell.top + 5};
  EXPECT_EQ(editor_.CursorAt(border), crHSplit);
  int presses = 0;
  editor_.OnMouseDown = [&](auto&&...) { ++presses; };
  testing::Drag(editor_, border, border - TPoint{100, 0});
  EXPECT_EQ(presses, 1);
  EXPECT_LT(Par(0).Cell()->Width, 100);
  EXPECT_EQ(Par(2).Cell()->Width, Par(0).Cell()->Width);
  editor_.Undo();
  EXPECT_EQ(Par(2).Cell()->Width, 128);
  testing::Click(editor_, border.x + 2, border.y);  // without padding the text begins there
  EXPECT_EQ(editor_.GetCurrentParagraph(), &Par(1));
}

TEST_F(Editor, MovesTheSelectionByDragging) {
  Load("one two three four");
  editor_.SetSelection(4, 3);
  testing::Drag(editor_, PointOf(5), PointOf(14));
  EXPECT_EQ(editor_.GetText(), "one three two four");
  editor_.Undo();
  editor_.SetSelection(4, 3);
  testing::Drag(editor_, PointOf(5), PointOf(0), kCtrl);
  EXPECT_EQ(editor_.GetText(), "two one two three four");

  Load("one two three.");
  editor_.SetSelection(0, 3);
  testing::Drag(editor_, PointOf(1), PointOf(13));
  EXPECT_EQ(editor_.GetText(), "two threeone.");

  Load("one two three");
  editor_.Transfer.OnBeforePasteEvent = [](TObject*, bool& do_it, ParChain&) { do_it = false; };
  editor_.SetSelection(0, 3);
  editor_.Transfer.HandleDragDrop(&editor_, PointOf(8));
  EXPECT_EQ(editor_.GetText(), "one two three");
}

TEST_F(Editor, TellsWhenADragComesAndGoes) {
  std::vector<TDragState> states;
  editor_.OnDragOver = [&](auto&&...) { states.push_back(editor_.Transfer.DragState()); };
  bool accept = false;
  for (const int x : {5, 9}) editor_.Transfer.HandleDragOver(&form_, {x, 5}, accept);
  editor_.Transfer.FollowDrag();  // nothing is dragged any more
  EXPECT_EQ(states, (std::vector{dsDragEnter, dsDragMove, dsDragLeave}));
}

TEST_F(Editor, AReadOnlyTextLeavesDropsToTheHandlersThatAcceptThem) {
  Load("text");
  TControl label(nullptr);
  label.SetText("label");
  TObject* dropped = nullptr;
  editor_.OnDragDrop = [&](TObject*, TObject* source, int, int) { dropped = source; };
  editor_.Transfer.HandleDragDrop(&label, {700, 2});
  EXPECT_EQ(dropped, nullptr);
  editor_.SetReadOnly(true);
  editor_.Transfer.HandleDragDrop(&label, {700, 2});
  EXPECT_EQ(dropped, &label);
  EXPECT_EQ(editor_.GetText(), "textlabel");
}

TEST_F(Editor, TellsBeforeWhatIsReplacedIsGone) {
  std::string told;
  editor_.Document().Events.SaveForUNDO = [&](TObject*) { told += editor_.GetText() + ";"; };
  const auto first_told = [&](const std::function<void()>& change) {
    told.clear();
    change();
    return told.substr(0, told.find(';'));
  };
  Load("one two");
  editor_.SetSelection(0, 4);
  Clipboard().SetText("new");
  EXPECT_EQ(first_told([&] { editor_.PasteFromClipboard(); }), "one two");
  Load("one two");
  editor_.SetSelection(0, 3);
  EXPECT_EQ(first_told([&] { editor_.Transfer.HandleDragDrop(&editor_, {700, 2}); }), "one two");
  EXPECT_EQ(editor_.GetText(), "twoone");

  Load("");
  editor_.Tables.InsertTable(2, 1, true);
  const std::string table = editor_.GetText();
  ASSERT_TRUE(SelectCellRange(editor_.Document(), &Par(0), &Par(1)));
  const std::string cell = R"({\rtf1\trowd\cellx900 a\cell\row\trowd\cellx900 b\cell\row\pard\par})";
  Clipboard().Set({"", {{"Rich Text Format", cell}}, nullptr, nullptr});
  EXPECT_EQ(first_told([&] { editor_.PasteFromClipboard(); }), table);
  EXPECT_EQ(editor_.GetText().substr(0, 4), "a\r\nb");
}

TEST_F(Editor, TakesDropsFromElsewhere) {
  TWPRichText other(nullptr);
  other.SetText("from there");
  other.SetSelection(0, 5);
  editor_.Transfer.HandleDragDrop(&other, {2, 2});
  EXPECT_EQ(other.GetText(), "from there");
  TControl label(nullptr);
  label.SetText("{a\\b}");
  editor_.Transfer.HandleDragDrop(&label, {700, 2});
  const std::string file = TempFileName("dropped", ".txt");
  SaveFile(file, " caf\xC3\xA9");
  editor_.SetAcceptFiles(true);
  testing::DropFiles(editor_, {file}, {700, 2});
  EXPECT_EQ(editor_.GetText(), "from {a\\b} caf\xE9");
  EXPECT_EQ(editor_.Files.GetLastFileName(), "");
}

// ---- Display ----

TEST_F(Editor, FitsThePageIntoTheWindow) {
  editor_.Display.SetScrollBars(ssNone);
  editor_.ChangePageLayout(1440, 1440, 1440, 1440, 12240, 15840);
  ASSERT_EQ(editor_.ClientWidth(), 800);
  editor_.Display.SetAutoZoom(wpAutoZoomWidth);
  EXPECT_EQ(editor_.GetZooming(), 126);
  editor_.Display.SetLayoutMode(wplayLayout);
  EXPECT_EQ(editor_.GetZooming(), 97);
  int zooms = 0;
  editor_.OnChangeZooming = [&](TObject*) { ++zooms; };
  for (const int width : {500, 600, 415}) editor_.SetWidth(width);
  testing::ProcessEvents();
  EXPECT_LE(zooms, 1);
  editor_.SetZooming(150);
  EXPECT_EQ(editor_.Display.GetAutoZoom(), wpAutoZoomOff);
}

TEST_F(Editor, ScrollsALongTextToItsVeryEnd) {
  std::string text;
  for (int i = 0; i < 6000; ++i) text += "line\r\n";
  Load(text);
  const TextView& view = editor_.Engine().View;
  const int range = editor_.GetTextHeight() - view.WindowHeight();
  ASSERT_EQ(editor_.Display.VertShift(), 3) << range;
  editor_.Display.Scroll(true, TScrollCode::ThumbPosition, 100);
  EXPECT_EQ(view.ScrollY(), 800);
  testing::Wheel(editor_, 10, 10, -120);
  EXPECT_EQ(view.ScrollY(), 848);
  const TCustomControl::ScrollInfo bar = editor_.GetScrollBar(true);
  EXPECT_EQ(bar.position, 106);
  editor_.Display.Scroll(true, TScrollCode::ThumbPosition, bar.max - bar.page);
  EXPECT_EQ(view.ScrollY(), range);
  Load("short");
  EXPECT_EQ(view.ScrollY(), 0);
  EXPECT_EQ(editor_.ClientWidth(), 800);
}

TEST_F(Editor, ShowsTheTopOfALongTextBeforeTheRestIsLaidOut) {
  const auto fill = [&] {
    const BulkUpdate bulk(editor_);
    editor_.Clear();
    for (int i = 0; i < 5000; ++i) {
      TParProps props;
      props.Text = std::u16string(20 + i % 200, u'x');
      props.Attr = editor_.GetCurrentAttr();
      editor_.AppendParagraph(props);
    }
    editor_.SetCursorPosition(0);
  };
  const auto pixels = [&] {
    TBitmap image(editor_.ClientWidth(), editor_.ClientHeight());
    editor_.Display.Paint(image.Canvas());
    return std::vector(image.ScanLine(0), image.ScanLine(image.GetHeight() - 1));
  };
  editor_.Display.SetLayoutMode(wplayFullLayout);
  fill();
  const auto at_first = pixels();
  EXPECT_FALSE(Par(4999).Layout);
  const int height = editor_.GetTextHeight();  // a question gets the whole truth at once
  EXPECT_GT(height, 5000 * 16);
  EXPECT_TRUE(pixels() == at_first);

  fill();
  while (editor_.Engine().Layout.HasOnlyHead()) testing::Wait(1);
  EXPECT_EQ(editor_.GetScrollBar(true).max, editor_.Display.VertScrollInfo().max);
  EXPECT_EQ(editor_.GetTextHeight(), height);
  fill();
  Press(vkEnd, kCtrl);
  EXPECT_EQ(editor_.GetCurrentParagraph(), &Par(4999));
}

// ---- Clipboard ----

TEST_F(Editor, KeepsPastedWordsApart) {
  const struct {
    const char *text, *pasted, *result;
  } cases[] = {{" b", "xy", " xy b"},
               {" cole", "\xC9",
                " \xC9"
                "cole"},
               {"a b", "x", "ax b"},
               {" b", "x ", " x b"},
               {" b", "x\xBB",
                " x\xBB"
                "b"},
               {"ab", "x", "axb"},
               {" .", "x", " x."},
               {" ]", "x", " x]"},
               {"a", "x", "ax"}};
  for (const auto& one : cases) {
    Load(one.text);
    Clipboard().SetText(one.pasted);
    editor_.SetCursorPosition(1);
    Press('V', kCtrl);
    EXPECT_EQ(editor_.GetText(), one.result);
    editor_.Undo();
    EXPECT_EQ(editor_.GetText(), one.text);
  }
}

TEST_F(Editor, WhatIsCutAndPastedBackStandsAsBefore) {
  Load("Etat one children.");
  const auto replace = [&](int start, int length, const char* pasted) {
    editor_.SetSelection(start, length);
    if (!pasted) Press('X', kCtrl);
    if (pasted) Clipboard().SetText(pasted);
    Press('V', kCtrl);
    return editor_.GetText();
  };
  EXPECT_EQ(replace(5, 3, nullptr), "Etat one children.");
  EXPECT_EQ(replace(9, 8, nullptr), "Etat one children.");
  EXPECT_EQ(replace(9, 8, "kids"), "Etat one kids.");
  EXPECT_EQ(replace(5, 3, "two"), "Etat two kids.");
  EXPECT_EQ(replace(0, 1, "\xC9"), "\xC9tat two kids.");
  EXPECT_EQ(replace(5, 3, "a b"), "\xC9tat a b kids.");
  EXPECT_EQ(replace(5, 1, nullptr), "\xC9tat a b kids.") << "a word of one letter";
}

TEST_F(Editor, CutsOnlyWhatReachedTheClipboard) {
  Load(R"({\rtf1 {\b bold\u1046?} plain})");
  editor_.SetSelection(0, 5);
  editor_.Transfer.ClipboardOptions = {wpcoDontCopyRTF, wpcoDontCopyANSI};
  editor_.CutToClipboard();
  EXPECT_EQ(changes_, 0);
  editor_.Transfer.ClipboardOptions = {wpcoDontCopyRTF};
  editor_.CopyToClipboard();
  EXPECT_FALSE(Clipboard().HasFormat("Rich Text Format"));
  EXPECT_EQ(Clipboard().GetFormat("UTF-8 Text"), "bold\xD0\x96");
  editor_.Transfer.ClipboardOptions = {};
  Press(vkDelete, kShift);
  Press(vkEnd);
  Press(vkInsert, kShift);
  EXPECT_EQ(Par(0).Text(), u"plainbold\u0416");
  EXPECT_TRUE(StyleAt(6).Has(afsBold));
}

TEST_F(Editor, PastesThePageOfHtmlDataWithoutItsHead) {
  editor_.Transfer.ClipboardOptions = {wpcoPasteHTMLWhenAvailable};
  const std::string page = "<html><body><b>caf\xC3\xA9</b></body></html>trailing";
  for (const std::string head :
       {"", "Version:0.9\r\nStartHTML:0041\r\nEndHTML:79\r\n", "Version:1.0\r\nStartHTML:999\r\n"}) {
    Load("");
    Clipboard().Set({"plain", {{"HTML Format", head + page}}, nullptr, nullptr});
    editor_.PasteFromClipboard();
    EXPECT_EQ(editor_.GetText(), "caf\xE9") << head;
  }
}

// ---- Objects ----

TEST_F(Editor, PastesFramesMovesAndCutsAPicture) {
  editor_.ChangePageLayout(1440, 1440, 1440, 1440, 12240, 15840);
  const TBitmap wide(1000, 500);
  Clipboard().Set({"text", {}, &wide, nullptr});
  editor_.PasteFromClipboard();
  EXPECT_EQ(Par(0).Text(), u"text");
  Clipboard().SetGraphic(wide);
  editor_.PasteFromClipboard();
  EXPECT_EQ((TSize{FirstObject().Width, FirstObject().Height}), (TSize{9360, 4680}));

  editor_.Objects.MoveObjectChar(FirstObject(), {&Par(0), 0});
  EXPECT_EQ(Par(0).Text(), u"\1text");
  editor_.SetCursorPosition(0);
  testing::Click(editor_, 100, 100);
  ASSERT_EQ(editor_.ObjectEnv.FramedEntry(), &FirstObject());
  Press('X', kCtrl);
  EXPECT_EQ(Par(0).Text(), u"text");
  Press(vkEnd);
  Press('V', kCtrl);
  ASSERT_EQ(Par(0).Text(), u"text\1");
  const auto width = [&] { return editor_.Document().References.FindReference(Par(0).AttrAt(4).Obj)->Width; };
  EXPECT_EQ(width(), 9360);

  testing::Click(editor_, 100, 100);
  ASSERT_TRUE(editor_.ObjectEnv.FramedEntry());
  Clipboard().SetGraphic(TBitmap(96, 96));
  Press('V', kCtrl);
  EXPECT_EQ(Par(0).Text(), u"text\1");
  EXPECT_EQ(width(), 1440);
  editor_.Undo();
  EXPECT_EQ(Par(0).Text(), u"text\1");
  EXPECT_EQ(width(), 9360);
}

TEST_F(Editor, ACopiedPictureKeepsItsOwnResolution) {
  const auto copied = [&](const TGraphic& graphic, const TRect& crop) {
    Load("");
    editor_.ObjectEnv.InsertObjectEx(graphic, {.name = {}, .stream_name = {}, .width = 1440, .height = 720});
    auto& image = dynamic_cast<TWPOImageObject&>(*FirstObject().Object);
    image.SetCrop(crop);
    image.Text = &editor_.Document();
    EXPECT_TRUE(image.CopyToClipboard());
    EXPECT_TRUE(Clipboard().HasFormat(kObjectClipboardFormat));
    return Clipboard().GetGraphic();
  };
  // How large it is on the page: a PNG file tells its pixels by metre.
  const auto resolution = [] {
    TMemoryStream file;
    Clipboard().GetBitmap().SaveAs(file, "PNG");
    const size_t at = file.Text().find("pHYs") + 4;
    return std::string(file.Text().substr(at, 8));
  };
  using namespace std::string_literals;
  const TBitmap large(400, 200);
  EXPECT_EQ(copied(large, {})->GetWidth(), 400);
  EXPECT_EQ(resolution(), "\0\0\x3D\x84\0\0\x3D\x84"s);       // 15748: 400 to the inch
  EXPECT_EQ(copied(large, {0, 0, 5000, 0})->GetWidth(), 96);  // as it is shown
  EXPECT_EQ(resolution(), "\0\0\x0E\xC4\0\0\x0E\xC4"s);
  const TMetafile drawing = TMetafile::Record(400, 200, [](TCanvas& canvas) { canvas.Ellipse({0, 0, 400, 200}); });
  EXPECT_TRUE(dynamic_cast<TMetafile*>(copied(drawing, {}).get()));
  // Programs that know no metafiles get pixels, and word processors the drawing.
  ASSERT_EQ(Clipboard().GetBitmap().GetWidth(), 96);
  TWPRichText letter(nullptr);
  letter.SetText(Clipboard().GetFormat("Rich Text Format"));
  const auto object = letter.Document().References.begin()->Object;
  EXPECT_TRUE(dynamic_cast<TWPOImageObject&>(*object).GetPicture().IsMetafile());
}

TEST_F(Editor, OnlyAPictureTakesThePlaceOfASelectedOne) {
  const auto shown_after_paste = [&](const std::function<void()>& copy) {
    Load("text");
    editor_.SetCursorPosition(4);
    Clipboard().SetGraphic(TBitmap(96, 96));
    editor_.PasteFromClipboard();
    copy();
    testing::Click(editor_, 50, 50);
    EXPECT_TRUE(editor_.ObjectEnv.FramedEntry());
    Press('V', kCtrl);
    EXPECT_FALSE(editor_.ObjectEnv.FramedEntry());
    return Par(0).Text();
  };
  EXPECT_EQ(shown_after_paste([] { Clipboard().SetText("note"); }), u"textnote\1");
  const auto copy = [&](int start, int length) {
    editor_.SetSelection(start, length);
    Press('C', kCtrl);
    editor_.HideSelection();
  };
  EXPECT_EQ(shown_after_paste([&] { copy(0, 4); }), u"texttext\1");
  EXPECT_EQ(shown_after_paste([&] { copy(4, 1); }), u"text\1");
  EXPECT_EQ(shown_after_paste([] {}), u"text\1");
}

TEST_F(Editor, CommandsConcernTheParagraphOfAClickedPicture) {
  Load("\r\nbelow");
  Clipboard().SetGraphic(TBitmap(80, 80));
  editor_.PasteFromClipboard();
  Press(vkEnd, kCtrl);
  testing::Click(editor_, 40, 40);
  editor_.Commands.Execute(wpaCenter);
  EXPECT_EQ(Par(0).Align, paralCenter);
  EXPECT_EQ(Par(1).Align, paralLeft);
}

TEST_F(Editor, ReadsLinkedPicturesOnlyBesideTheDocument) {
  const std::string picture = PictureFile(20, 10);
  const std::string folder = JoinPath(TempFolder(), "inner");
  ForceDirectories(folder);
  for (const auto& [place, is_read] : {std::pair{TempFolder(), true}, std::pair{folder, false}}) {
    const std::string page = JoinPath(place, "linked.htm");
    SaveFile(page, "<html><img src=\"" + picture + "\"></html>");
    editor_.Files.LoadFromFile(page);
    EXPECT_EQ(FirstObject().Object->GetNaturalWidth() == 300, is_read) << place;
  }
}

}  // namespace
}  // namespace quillbox::wp
