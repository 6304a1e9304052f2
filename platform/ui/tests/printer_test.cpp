#include "platform/ui/printers.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

#include "platform/base/files.h"

namespace quillbox {
namespace {

int Count(const std::string& text, const std::string& part) {
  int count = 0;
  for (size_t at = text.find(part); at != text.npos; at = text.find(part, at + 1)) ++count;
  return count;
}

TEST(Printer, MakesAPdfPageByPage) {
  TPrinter printer;
  const std::string name = TempFileName("pages", ".pdf");
  printer.SetOutputFile(name);
  printer.SetOrientation(poLandscape);
  EXPECT_GT(printer.PageWidth(), printer.PageHeight());
  printer.SetOrientation(poPortrait);
  EXPECT_LT(printer.PageWidth(), printer.PageHeight());
  {
    PrintJob job(printer, "Two pages");
    TCanvas& canvas = printer.Canvas();
    EXPECT_EQ(canvas.Font().GetPixelsPerInch(), printer.PixelsPerInchX());
    canvas.SetMapping(TCanvas::Mapping::TenthMillimetres);
    const TRect page = canvas.ClipRect();
    EXPECT_EQ(page.top, 0);
    EXPECT_NEAR(page.right, printer.PageWidth() * 254 / printer.PixelsPerInchX(), 1);
    EXPECT_NEAR(page.bottom, -printer.PageHeight() * 254 / printer.PixelsPerInchY(), 1);
    canvas.Font().SetHeight(-50);
    canvas.TextOut(100, -100, "First");
    EXPECT_FALSE(FileExists(name));
    printer.NewPage();
    EXPECT_EQ(printer.PageNumber(), 2);
    canvas.TextOut(100, -100, "Second");
    job.Finish();
  }
  EXPECT_FALSE(printer.Printing());
  const std::string pdf = ReadFile(name);
  EXPECT_EQ(pdf.substr(0, 5), "%PDF-");
  EXPECT_EQ(Count(pdf, "/Type /Page\n"), 2);
}

TEST(Printer, APdfThatWasCutOffIsNotTakenForFinished) {
  TPrinter printer;
  const std::string name = TempFileName("kept", ".pdf");
  SaveFile(name, "an older file");
  printer.SetOutputFile(name);
  PrintJob job(printer, "One page");
  printer.Canvas().TextOut(100, 100, "Some words");

  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  const rlimit full_disk{1000, before.rlim_max};
  std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &full_disk);
  bool refused = false;
  try {
    job.Finish();
  } catch (const EPrinter&) {
    refused = true;
  }
  setrlimit(RLIMIT_FSIZE, &before);
  EXPECT_TRUE(refused);
  EXPECT_TRUE(ReadFile(name) == "an older file");
}

TEST(Printer, LeavesNothingBehindWhenAJobFails) {
  TPrinter printer;
  const std::string name = TempFileName("kept", ".pdf");
  SaveFile(name, "an older file");
  printer.SetOutputFile(name);
  EXPECT_THROW(
      {
        PrintJob job(printer, "Broken");
        printer.Canvas().TextOut(0, 0, "half a page");
        throw EAbort();
      },
      EAbort);
  EXPECT_TRUE(printer.Aborted());
  EXPECT_FALSE(printer.Printing());
  EXPECT_EQ(ReadFile(name), "an older file");
}

TEST(Printer, SaysWhatToDoWithoutOne) {
  TPrinter printer;
  if (!printer.Printers().empty()) GTEST_SKIP() << "this computer has a printer";
  try {
    printer.BeginDoc();
    FAIL() << "printed on nothing";
  } catch (const EPrinter& error) {
    EXPECT_NE(error.Message().find("PDF"), std::string::npos);
  }
}

}  // namespace
}  // namespace quillbox
