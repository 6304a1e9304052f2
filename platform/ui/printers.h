#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/errors.h"
#include "platform/ui/graphics.h"

namespace quillbox {

QUILLBOX_ERROR(EPrinter, Exception);

enum TPrinterOrientation { poPortrait, poLandscape };

// The pages of one printout.
struct PrintRange {
  static constexpr int kLastPage = 0x7FFF'FFFF;
  int from = 1, to = kLastPage;
  int copies = 1;  // the printer makes them, unless it is a PDF file

  // The last page to print of `pages` that there are. Raises EPrinter when none of them was chosen.
  int LastOf(int pages) const;
};

// A size of paper. The codes are those that documents store: 1 Letter, 9 A4, ...
inline constexpr int kCustomPaper = 256;
struct TPaper {
  int code = kCustomPaper;
  std::string name;
  TSize size;  // upright, in tenths of a millimetre
};

// The tray, by the numbers that documents store.
enum class TPaperSource {
  Default = 0,
  Upper = 1,
  Lower = 2,
  Middle = 3,
  Manual = 4,
  Envelope = 5,
  Automatic = 7,
  LargeCapacity = 11
};

// The printer, or a PDF file. A job is begun, drawn page by page on Canvas(), and
// ended or aborted; PrintJob does the last on every way out.
class TPrinter {
 public:
  TPrinter();
  ~TPrinter();
  std::vector<std::string> Printers() const;  // may be empty
  int GetPrinterIndex() const;
  void SetPrinterIndex(int index);               // -1: the default one
  std::string GetPrinterName() const;            // empty when there is none
  bool SetPrinterName(const std::string& name);  // ignoring case; false: unknown, nothing changes
  // Where the next job goes; empty: to a real printer. Nothing else that was chosen for the last one stays but its
  // paper.
  void SetOutputFile(const std::string& pdf_name);
  TPrinterOrientation GetOrientation() const;
  void SetOrientation(TPrinterOrientation orientation);
  std::vector<TPaper> Papers() const;  // of the printer; the common ones for a PDF file
  TPaper GetPaper() const;
  bool SetPaper(int code);  // false: unknown, nothing changes
  void SetPaperSize(TSize tenth_millimetres);
  TPaperSource GetPaperSource() const;
  void SetPaperSource(TPaperSource source);  // for the next job
  int PageWidth() const;                     // printable size in device pixels
  int PageHeight() const;
  TRect PaperRect() const;  // the sheet, relative to the printable area, in device pixels
  int PixelsPerInchX() const;
  int PixelsPerInchY() const;
  int GetCopies() const;
  void SetCopies(int copies);
  bool MakesCopies() const;  // a PDF file does not: each copy must be drawn
  bool GetCollate() const;
  std::string Title;
  bool Choose(const std::string& title, PrintRange& range);  // see ChoosePrinter
  bool SetUp();                                              // see SetUpPrinter

  void BeginDoc();  // raises EPrinter: "There is no printer. Choose ... PDF file"
  void NewPage();
  void EndDoc();
  void Abort();
  bool Printing() const;
  bool Aborted() const;
  int PageNumber() const;
  TCanvas& Canvas();

 private:
  struct Impl;
  std::unique_ptr<Impl> impl_;
};
TPrinter& Printer();

class PrintJob {
 public:
  explicit PrintJob(TPrinter& printer, const std::string& title) : printer_(printer) {
    printer_.Title = title;
    printer_.BeginDoc();
  }
  void Finish() { printer_.EndDoc(); }
  ~PrintJob() {
    if (printer_.Printing()) printer_.Abort();
  }

 private:
  TPrinter& printer_;
};

// The print dialog: printer or PDF file, which is named by the title, orientation and pages. `range` has the pages
// that there are, if they are known, and gets the chosen ones. False: cancelled.
bool ChoosePrinter(const std::string& title, PrintRange& range);
// In place of the window: tests fill in the range, or answer false for Cancel.
void SetPrinterChoice(std::function<bool(PrintRange&)> answer);

// The set-up dialog of Printer(): printer, paper, tray and orientation. False: cancelled.
bool SetUpPrinter();

}  // namespace quillbox
