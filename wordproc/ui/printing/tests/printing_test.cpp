#include "platform/base/scope_guards.h"
#include "wordproc/ui/printing/char_walk.h"
#include "wordproc/ui/printing/printer_wrapper.h"
#include "wordproc/ui/toolbar/tests/tools_window.h"

namespace quillbox::wp {
namespace {

// Prints on a bitmap at 96 dots to the inch.
class BitmapPrinter : public TWPPrinterWrapper {
 public:
  void SetTitle(const std::string& text) override { title = text; }
  TCanvas& GetCanvas() override { return sheet.Canvas(); }
  int GetCopies() override { return copies; }
  void SetCopies(int count) override { copies = count; }
  std::optional<DeviceMode> GetPrinter() override { return mode; }
  void SetPrinter(const DeviceMode& changed) override { mode = changed; }
  std::vector<TPaper> GetPapers() override { return {}; }
  TSize GetResolution() override { return {96, 96}; }
  TPoint GetPhysicalOffset() override { return edge; }
  bool GetPrinting() override { return open; }
  bool GetAborted() override { return false; }
  void BeginDoc() override {
    open = true;
    NewPage();
  }
  void NewPage() override { sheet.Fill(clWhite); }
  void EndDoc() override {
    open = false;
    jobs.push_back(title + " x" + std::to_string(copies));
  }
  void Abort() override { open = false; }

  TBitmap sheet{816, 1056};
  DeviceMode mode;
  TPoint edge;
  std::string title;
  std::vector<std::string> jobs;  // that were finished
  int copies = 1;
  bool open = false;
};

TRect InkOf(TBitmap& bitmap) {
  TRect ink;
  for (int y = 0; y < bitmap.GetHeight(); ++y) {
    for (int x = 0; x < bitmap.GetWidth(); ++x)
      if ((bitmap.ScanLine(y)[x] & 0xFF) < 0x80) ink = ink.United(TRect::Sized(x, y, 1, 1));
  }
  return ink;
}

class PrintingTest : public ToolsWindowTest {
 protected:
  PrintingTest() {
    WPPrinting().GlobalPrinterWrapper.reset(printer);
    Load("\\margl1440\\margr2880\\margt1440 H\\page H\\page H\\page H\\page H");
    job.PrintHeader = [this](TObject*, TCanvas&, int, int, int, int, int page, int) {
      pages += std::to_string(page);
    };
  }
  std::string Print(int first = 0, int last = TWPRichText::kAllPages, int sets = 1) {
    pages.clear();
    editor->PrintPages(first, last, sets);
    return pages;
  }

  ScopedValue<PrintingState> state{WPPrinting(), {}};
  BitmapPrinter* printer = new BitmapPrinter;
  TWPPrinterEngine& job = editor->PrintParameter();
  std::string pages;
};

TEST_F(PrintingTest, RangesSidesAndCopies) {
  EXPECT_EQ(Print(), "12345");
  EXPECT_EQ(Print(2, 3, 2), "2323");
  job.PageRange = wprPageList;
  const std::pair<const char*, const char*> lists[] = {{"1-3, 5", "1235"}, {"5-", "5"},    {"-3", ""},
                                                       {"2,x,3", "23"},    {"3-1", "123"}, {"10-20", ""}};
  for (const auto& [list, printed] : lists) {
    job.PageList = list;
    EXPECT_EQ(Print(), printed) << list;
  }
  job.PageList = "1-1,1-10,5-6";
  EXPECT_EQ(Print(2, 4), "234");
  job.PageRange = wprAllPages;
  job.PageSides = wpsEven;
  job.NumberOfCopies = 3;
  EXPECT_EQ(Print(), "222444");
  printer->mode.makes_copies = true;
  job.PrintTitle = "Report";
  EXPECT_EQ(Print(), "24");
  EXPECT_EQ(printer->jobs.back(), "Report x3");
  EXPECT_EQ(printer->copies, 1);
}

TEST_F(PrintingTest, JobsAreNumberedNestAndAreNotFinishedAfterAnError) {
  Print();
  job.BeginPrint();
  Print();
  Print();
  job.EndPrint();
  EXPECT_EQ(printer->jobs.front(), "Printing 1 x1");
  EXPECT_EQ(printer->jobs.size(), 2U);

  const TRect caret = editor->Engine().View.CaretRect();
  job.PrintFooter = [](auto&&...) { throw Exception("out of paper"); };
  EXPECT_THROW(Print(), Exception);
  EXPECT_EQ(printer->jobs.size(), 2U);
  EXPECT_FALSE(printer->open);
  EXPECT_EQ(editor->Engine().View.CaretRect(), caret);
}

TEST_F(PrintingTest, TextStandsAtTheMarginsLessTheDeadEdge) {
  Print(2, 2);
  const TRect ink = InkOf(printer->sheet);
  EXPECT_NEAR(ink.left, 97, 2);
  EXPECT_NEAR(ink.top, 100, 4);
  printer->edge = {16, 8};
  job.PageMirror = true;
  Print(2, 2);
  EXPECT_EQ(InkOf(printer->sheet), ink.Offset(96 - 16, -8));

  TBitmap half(408, 528);
  job.PageMirror = false;
  EXPECT_TRUE(job.PaintPage(half.Canvas(), {0, 0, 408, 600}, 0, {PaintPageOption::WholePaper}, 4));
  EXPECT_EQ(job.PaintedZoom(), 50);
  EXPECT_NEAR(InkOf(half).left, ink.left / 2, 3);
  EXPECT_FALSE(job.PaintPage(half.Canvas(), {0, 0, 408, 528}, 0, {}, 5));
}

TEST_F(PrintingTest, AHandlersHeaderLiesBetweenWatermarkAndText) {
  editor->Engine().Events.OnPaintPage = [this](auto&&...) { pages += "watermark "; };
  job.PrintHeader = [this](TObject*, TCanvas& canvas, int, int, int, int, int, int) {
    pages += "header";
    canvas.FillRect({0, 0, 816, 1056});
  };
  EXPECT_EQ(Print(1, 1), "watermark header");
  EXPECT_FALSE(InkOf(printer->sheet).Empty());
  job.SetPrintOptions({wpDontPrintWatermark});
  EXPECT_EQ(Print(1, 1), "header");
}

TEST_F(PrintingTest, TheDialogShowsThePagesPaperAndALongJobCanBeStopped) {
  printer->mode.orientation = poLandscape;  // from another job
  SetPrinterChoice([this](PrintRange& range) {
    EXPECT_EQ(printer->mode.orientation, poPortrait);
    range.copies = 20;
    return true;
  });
  const ScopeExit no_choice([] { SetPrinterChoice({}); });
  EXPECT_TRUE(editor->Commands.PrintDialog());
  EXPECT_EQ(pages.size(), 100U);

  job.PrintFooter = [](TObject*, TCanvas&, int, int, int, int, int page, int) {
    if (page == 3) testing::Click(testing::Find<TButton>(*Screen().Forms().back(), "Stop"));
  };
  pages.clear();
  EXPECT_FALSE(editor->Commands.PrintDialog());
  EXPECT_EQ(pages, "123");
  EXPECT_EQ(printer->jobs.size(), 1U);  // the stopped one was not finished
}

TEST_F(PrintingTest, ThePrinterGetsThePaper) {
  editor->PaperDefs().LoadPaperList(true);
  EXPECT_EQ(editor->PaperDefs().Count(), 7);
  job.ApplyPageToPrinter(11900, 16840, true, 0, 0);
  EXPECT_EQ(printer->mode.paper_code, 9);
  EXPECT_EQ(printer->mode.orientation, poLandscape);

  printer->mode = {.paper_size = {2100, 2970}};
  job.ApplyPageToPrinter(CmToTwips(20), CmToTwips(20), false, 0, 0);
  EXPECT_EQ(printer->mode.paper_size, (TSize{2100, 2970}));
  job.ApplyPageToPrinter(CmToTwips(25), CmToTwips(20), false, 0, 0);
  EXPECT_EQ(printer->mode.paper_size, (TSize{2500, 2000}));
}

TEST_F(PrintingTest, TextIsPouredIntoRectangles) {
  Load("\\fs20 one\\par two\\par three");
  const TRect caret = editor->Engine().View.CaretRect();
  TBitmap sheet(200, 200);
  EXPECT_EQ(editor->RenderRange(nullptr, {0, 0, 100, 1}, 0, RenderMode::Measure), 1);
  EXPECT_EQ(editor->RenderRange(&sheet.Canvas(), {50, 100, 150, 200}, 1, RenderMode::Draw), 0);
  const TRect ink = InkOf(sheet);
  EXPECT_NEAR(ink.left, 51, 2);
  EXPECT_NEAR(ink.top, 103, 3);
  EXPECT_NEAR(ink.bottom, editor->RenderedBottom() - 3, 3);
  EXPECT_LT(ink.Height(), 32);
  EXPECT_EQ(editor->Engine().View.CaretRect(), caret);
}

TEST_F(PrintingTest, TheWalkMeetsEachCharacterOnceInBothDirections) {
  Load("a\\line b\\line\\par c");
  TextLine line = editor->Engine().Positions.CursorLine();
  int index = 0;
  std::u16string forward{WPCharAtPos(line, index)};
  while (WPNextCharPos(line, index)) forward += WPCharAtPos(line, index);
  std::u16string backward{WPCharAtPos(line, index)};
  while (WPPrevCharPos(line, index)) backward.insert(0, 1, WPCharAtPos(line, index));
  EXPECT_EQ(forward, u"a\nb\n\rc\r");
  EXPECT_EQ(backward, forward);
}

}  // namespace
}  // namespace quillbox::wp
