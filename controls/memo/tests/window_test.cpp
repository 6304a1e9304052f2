#include <random>

#include "controls/memo/memo_printer.h"
#include "controls/memo/tests/memo_window.h"
#include "platform/base/files.h"
#include "platform/ui/clipboard.h"

namespace quillbox::memo {
namespace {

std::string NumberedLines(int count) {
  std::string text = "0";
  for (int i = 1; i < count; ++i) text += "\r\n" + std::to_string(i);
  return text;
}

TEST_F(MemoWindow, TheOwnerIsAskedBeforeEveryChange) {
  std::vector<std::string> asked;
  std::string wanted;
  memo_->OnBeforeChange = [&](TObject*, std::string& text) {
    asked.push_back(text);
    if (!wanted.empty()) text = std::exchange(wanted, {});
  };
  memo_->SetStaticFormat(true);
  memo_->SetTextBuf("one two");
  memo_->SetSelStart(0), memo_->SetSelLength(3);
  wanted = "ONE";
  memo_->DropSelection(7, false);
  EXPECT_EQ(memo_->GetText(), " twoONE");
  memo_->Undo();
  memo_->Redo();
  EXPECT_EQ(memo_->GetText(), " twoONE");
  memo_->SetSelStart(0), memo_->SetSelLength(4);
  memo_->ToggleStyle('\x02');
  EXPECT_EQ(asked, (std::vector<std::string>{"one", "", "", "\x02 two\x02"}));
  asked.clear();
  memo_->SetOptions(memo_->GetOptions() | pmoBlockSelection);
  memo_->SetSelStart(0), memo_->SetSelLength(2);
  memo_->Editor().Block = ColumnBlock{0, 2};
  memo_->CopyToClipboard();
  memo_->PasteFromClipboard();
  EXPECT_EQ(asked.size(), 1U);
}

TEST_F(MemoWindow, WrapsAlignsAndJustifies) {
  memo_->SetText("one two three four five\tx\r\n" + std::string(25, 'w'));
  EXPECT_EQ(memo_->Lines().GetCount(), 4);
  EXPECT_EQ(memo_->Lines()[0], "one two three four ");
  EXPECT_EQ(memo_->Lines()[3], "wwwww");
  EXPECT_EQ(memo_->ColumnToX(0, 24, 1), kMargin + 8 * kWidth);
  memo_->SetJustified(true);
  EXPECT_EQ(memo_->ColumnToX(0, 18, 0), kMargin + 20 * kWidth);
  memo_->SetWordWrap(false);
  EXPECT_EQ(memo_->Lines().GetCount(), 2);
  memo_->SetAlignment(taRightJustify);
  EXPECT_EQ(memo_->ColumnToX(1, 20, 1), kMargin + 15 * kWidth);
  memo_->SetColumnWrap(10);
  EXPECT_EQ(memo_->Lines()[0], "one two ");
}

TEST_F(MemoWindow, TypingIsUndoneStretchByStretch) {
  Type("abc");
  Press(vkLeft);
  Type("x\ry");
  Press(vkHome);
  Press(vkBack);
  EXPECT_EQ(memo_->GetText(), "abxyc");
  for (const char* text : {"abx\r\nyc", "abc", ""}) {
    Press('Z', kCtrl);
    EXPECT_EQ(memo_->GetText(), text);
  }
  Press('Z', {.shift = true, .ctrl = true});
  EXPECT_EQ(memo_->GetText(), "abc");

  const std::string large(100000, 'x');  // more than the undo list may hold
  memo_->SetText(large);
  memo_->SelectAll();
  Press(vkDelete);
  memo_->Undo();
  EXPECT_EQ(memo_->GetText(), large);
}

TEST_F(MemoWindow, KeysMoveByWordsLinesAndCodes) {
  memo_->SetText("one two, three four five\r\nx\r\n\x02long\x02 line");
  const std::tuple<int, TShiftState, int> steps[] = {
      {vkRight, kCtrl, 4}, {vkRight, kCtrl, 9}, {vkDown, {}, 24},   {vkDown, {}, 27}, {vkDown, {}, 40},
      {vkHome, {}, 29},    {vkRight, {}, 31},   {vkHome, kCtrl, 0}, {vkEnd, {}, 19},  {vkLeft, kCtrl, 15}};
  for (const auto& [key, shift, offset] : steps) {
    Press(key, shift);
    EXPECT_EQ(memo_->GetSelStart(), offset) << key;
  }
  Press(vkUp, kShift);
  Press(vkLeft, {.shift = true, .ctrl = true});
  EXPECT_EQ(memo_->GetSelText(), "three ");
}

TEST_F(MemoWindow, StyleCodesStayInPairs) {
  Type("a");
  Press('B', kCtrl);
  Type("bc");
  EXPECT_EQ(memo_->GetText(),
            "a\x02"
            "bc\x02");
  EXPECT_EQ(memo_->StyleAtCaret(), kBold);
  memo_->SetSelStart(0);
  memo_->SetSelLength(3);
  Press(vkDelete);
  EXPECT_EQ(memo_->GetText(),
            "\x02"
            "c\x02");
  memo_->SelectAll();
  Press('B', kCtrl);
  EXPECT_EQ(memo_->GetText(), "c");
  memo_->Undo();
  EXPECT_EQ(memo_->GetText(),
            "\x02"
            "c\x02");
}

TEST_F(MemoWindow, IndentsOverwritesAndFillsGaps) {
  memo_->SetOptions(pmoAutoIndent | pmoBackIndent | pmoKeepColumnPos | pmoPutExtraSpaces | pmoInsertKeyActive);
  Type(" a\r  b\r");
  Press(vkBack);
  Type("c");
  Press(vkRight);
  Press(vkRight);
  Type("d");
  Press(vkHome);
  Press(vkInsert);
  Type("XY");
  EXPECT_EQ(memo_->GetText(), " a\r\n   b\r\nXY  d");
  memo_->SetReadOnly(true);
  Type("z");
  Press(vkBack);
  Press('Z', kCtrl);
  EXPECT_EQ(memo_->GetParagraph(2), "XY  d");
}

TEST_F(MemoWindow, CutsAndPastesColumnBlocks) {
  memo_->SetWordWrap(false);
  memo_->SetOptions(kDefaultOptions | pmoBlockSelection);
  memo_->SetText("abcd\r\ne\r\nfghi");
  memo_->SetSelStart(1);
  for (const int key : {vkRight, vkRight, vkDown, vkDown}) Press(key, {.shift = true, .alt = true});
  EXPECT_EQ(memo_->GetSelText(), "bc\r\n\r\ngh\r\n");
  Press('X', kCtrl);
  EXPECT_EQ(memo_->GetText(), "ad\r\ne\r\nfi");
  Press(vkEnd, kCtrl);
  Press('V', kCtrl);
  EXPECT_EQ(memo_->GetText(), "ad\r\ne\r\nfibc\r\n  \r\n  gh");
  memo_->Undo();
  memo_->Undo();
  EXPECT_EQ(memo_->GetText(), "abcd\r\ne\r\nfghi");

  Clipboard().SetText("1\n2");
  memo_->SelectAll();
  memo_->PasteFromClipboard();
  EXPECT_EQ(memo_->GetText(), "1\r\n2");
}

// Every character of the loaded text is another one, and "_" is what was written since, so the text
// itself tells what it is made of.
TEST_F(MemoWindow, KnowsItsPiecesWhereverTheyWent) {
  std::string loaded;
  for (char c = '!'; c <= '~'; ++c) loaded += c == '_' ? "\r\n" : std::string(1, c);
  memo_->SetText(loaded);
  Clipboard().SetText("_");
  std::mt19937 random(3);
  const auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
  for (int step = 0; step < 3000; ++step) {
    if (any(3)) memo_->SetSelStart(any(memo_->TextLength() + 1));
    if (any(2)) memo_->SetSelLength(any(21) - 10);
    switch (any(8)) {
      case 0: memo_->Undo(); break;
      case 1: memo_->Redo(); break;
      case 2: memo_->DropSelection(any(memo_->TextLength() + 1), any(4) == 0); break;
      case 3: memo_->CutToClipboard(); break;
      case 4: memo_->CopyToClipboard(); break;
      case 5: memo_->TextLength() < 300 ? memo_->PasteFromClipboard() : memo_->Undo(); break;
      default: memo_->SetSelText(std::string(any(3), '_'));
    }
    std::string text = memo_->GetText();
    for (const TextPiece& piece : memo_->Editor().Pieces().All()) {
      const std::string here = text.substr(0, piece.length);
      text.erase(0, piece.length);
      if (piece.from == TextPiece::kWritten)
        ASSERT_EQ(here.find_first_not_of("_\r\n"), here.npos) << step << ": " << here;
      else
        ASSERT_EQ(here, loaded.substr(piece.from, piece.length)) << step;
    }
    ASSERT_EQ(text, "");
  }
}

TEST_F(MemoWindow, FindsInBothDirections) {
  memo_->SetText("cat concat\r\nCat");
  const auto find = [&](bool forward, bool match_case, bool whole_word) {
    return memo_->FindText("cat", forward, match_case, whole_word, false) ? memo_->Editor().From() : -1;
  };
  EXPECT_EQ(find(true, false, true), 0);
  EXPECT_EQ(find(true, false, true), 12);
  EXPECT_EQ(find(true, false, false), -1);
  EXPECT_EQ(find(false, true, false), 7);
  EXPECT_EQ(find(false, true, false), 0);
  EXPECT_EQ(find(false, true, false), -1);
}

TEST_F(MemoWindow, TheMouseSelectsDragsAndClicksSpans) {
  memo_->Keywords().AddKeyWord("two", kWholeWord, kBold, 7, crHandPoint, kNoColor, kNoColor);
  memo_->SetText("one two three\r\nfour");
  std::vector<int> clicked;
  memo_->OnContext = [&](TObject*, int context, int start, int stop) { clicked = {context, start, stop}; };
  Click(4, 0);
  EXPECT_EQ(memo_->GetSelStart(), memo_->TextLength());
  Click(0, 1);
  EXPECT_TRUE(clicked.empty());
  Click(0, 5);
  EXPECT_EQ(clicked, (std::vector{7, 4, 7}));
  EXPECT_EQ(memo_->CursorAt(At(0, 5)), crHandPoint);
  Click(1, 2, kShift);
  EXPECT_EQ(memo_->GetSelText(), "wo three\r\nfo");
  Click(0, -1);
  EXPECT_EQ(memo_->GetSelText(), "one two three\r\n");

  Click(1, 0);
  testing::DoubleClick(*memo_, At(0, 9).x, At(0, 9).y);
  EXPECT_EQ(memo_->GetSelText(), "three");
  testing::Drag(*memo_, At(0, 9), At(1, 2));
  EXPECT_EQ(memo_->GetText(), "one two \r\nfothreeur");
  EXPECT_EQ(memo_->GetSelText(), "three");
  testing::Drag(*memo_, At(1, 3), At(0, 0), kCtrl);
  EXPECT_EQ(memo_->GetText(), "threeone two \r\nfothreeur");
  memo_->Undo();
  memo_->Undo();
  EXPECT_EQ(memo_->GetText(), "one two three\r\nfour");
}

TEST_F(MemoWindow, ScrollsByWheelKeysAndCaret) {
  memo_->SetText(NumberedLines(100));
  int scrolls = 0;
  memo_->OnVScroll = [&](TObject*) { ++scrolls; };
  const std::pair<int, int> turns[] = {{-120, 3}, {60, 2}, {60, 0}, {120, 0}};
  for (const auto& [delta, top] : turns) {
    testing::Wheel(*memo_, 20, 20, delta);
    EXPECT_EQ(memo_->View().TopLine(), top);
  }
  EXPECT_EQ(scrolls, 3);
  Press(vkEnd, kCtrl);
  EXPECT_EQ(memo_->View().TopLine(), 95);
  Press(vkPageUp);
  EXPECT_EQ(memo_->CaretLine(), 94);

  memo_->SetWordWrap(false);
  memo_->SetText(std::string(40, 'x'));
  memo_->SetSelStart(22);  // two pixels beyond the window
  memo_->ScrollInView();
  EXPECT_EQ(memo_->View().HorizontalPosition(), 5 * kWidth);
  scrolls = 0;
  memo_->Font().SetHeight(-20);
  EXPECT_EQ(scrolls, 1);
}

TEST_F(MemoWindow, LaysTheRestOutInTheBackground) {
  std::string text;
  for (int i = 0; i < 500; ++i) text += "a paragraph of two lines\r\n";
  memo_->SetText(text);
  EXPECT_LT(memo_->LineCount(), 1001);
  for (int i = 0; i < 200 && !memo_->Store().AllLaidOut(); ++i) testing::Wait(10);
  EXPECT_EQ(memo_->LineCount(), 1001);
  EXPECT_EQ(memo_->Progress(), 100);
}

TEST_F(MemoWindow, PaintsSpansAndSelection) {
  memo_->StartStopKeys().AddStartStopKey("[", "]", 0, 0, 1, 0, clYellow, kNoColor, false);
  memo_->SetSelBackColor(clBlue);
  memo_->SetText("[   ]      x");
  memo_->SetSelStart(6);
  memo_->SetSelLength(3);
  const auto pixel = [&](int line, int column) {
    return testing::GrabImage(*memo_).Canvas().GetPixel(At(line, column).x, line * kHeight);
  };
  EXPECT_EQ(pixel(0, 2), clYellow);
  EXPECT_EQ(pixel(1, 2), clRed);  // the end of the text
  EXPECT_EQ(pixel(0, 7), ColorToRGB(clWindow) ^ clWhite);
  memo_->SetOptions(pmoWindowsSelColors);
  EXPECT_EQ(pixel(0, 7), clBlue);
}

TEST(MemoPrinter, BreaksPagesAtFormFeeds) {
  using Lines = PagePlan::Lines;
  EXPECT_EQ(PagePlan(19, 10, {}).PageCount(), 2);
  EXPECT_EQ(PagePlan(20, 10, {}).PageCount(), 3);
  EXPECT_EQ(PagePlan(12, 10, {5}).Page(0), (Lines{0, 5}));
  EXPECT_EQ(PagePlan(12, 10, {5}).Page(1), (Lines{5, 7}));
  EXPECT_EQ(PagePlan(12, 10, {10}).Page(1), (Lines{10, 0}));
}

TEST(MemoPrinter, PrintsMarksNeverShownAndTakesAStoppedJobBack) {
  TKeywordMemo memo(nullptr);
  memo.Keywords().AddKeyWord("199", kWholeWord, kBold, 1, 0, kNoColor, clRed);
  memo.SetText(NumberedLines(200));
  const std::string file = TempFileName("memo", ".pdf");
  Printer().SetOutputFile(file);
  TKeywordMemoPrinter printer;
  printer.SetMemoToPrint(&memo);
  printer.Footer = "{p}";
  printer.LineNumbers = true;
  std::string marked;
  printer.OnFormatPrint = [&](TObject* copy) {
    if (marked.empty()) marked = Marked(*static_cast<TKeywordMemo*>(copy));
  };
  printer.OnProgress = [&](TObject*) { printer.Aborted |= printer.CurrentPage() == 1; };
  printer.Print();
  EXPECT_FALSE(FileExists(file));
  EXPECT_TRUE(marked.ends_with("|<0199>"));

  std::vector<int> pages;
  printer.OnProgress = [&](TObject*) { pages.push_back(printer.CurrentPage()); };
  printer.Print({.from = 2, .to = 3});
  EXPECT_EQ(pages, (std::vector{1, 2, -1}));
  EXPECT_TRUE(ReadFile(file).starts_with("%PDF"));
}

}  // namespace
}  // namespace quillbox::memo
