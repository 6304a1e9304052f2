#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/ui/printers.h"

namespace quillbox::wp {

// The settings of the selected printer.
struct DeviceMode {
  bool makes_copies = false;  // else each copy must be sent
  int paper_code = kCustomPaper;
  TSize paper_size;  // upright, in tenths of a millimetre
  TPaperSource source = TPaperSource::Default;
  TPrinterOrientation orientation = poPortrait;
  friend bool operator==(const DeviceMode&, const DeviceMode&) = default;
};

// All that the word processor asks of the printer. A descendant redirects printing.
class TWPPrinterWrapper {
 public:
  virtual ~TWPPrinterWrapper() = default;

  virtual void SetTitle(const std::string& title) { Printer().Title = title; }
  virtual std::string GetTitle() { return Printer().Title; }
  virtual TCanvas& GetCanvas() { return Printer().Canvas(); }
  virtual int GetCopies() { return Printer().GetCopies(); }
  virtual void SetCopies(int copies) { Printer().SetCopies(copies); }
  virtual std::string GetPrinterName() { return Printer().GetPrinterName(); }
  virtual void SetPrinterName(const std::string& name) { Printer().SetPrinterName(name); }  // unknown: no change
  virtual TPrinterOrientation GetOrientation() { return Printer().GetOrientation(); }
  virtual void SetOrientation(TPrinterOrientation orientation) { Printer().SetOrientation(orientation); }
  virtual std::optional<DeviceMode> GetPrinter();
  virtual void SetPrinter(const DeviceMode& mode);
  virtual std::vector<TPaper> GetPapers();  // none without a printer
  virtual bool SetUp() { return SetUpPrinter(); }

  // In device pixels.
  virtual int GetPageWidth() { return Printer().PageWidth(); }  // of what can be printed on
  virtual int GetPageHeight() { return Printer().PageHeight(); }
  virtual TSize GetResolution() { return {Printer().PixelsPerInchX(), Printer().PixelsPerInchY()}; }
  virtual TPoint GetPhysicalOffset();  // the dead edges at the left and top of the upright sheet

  virtual bool GetPrinting() { return Printer().Printing(); }
  virtual bool GetAborted() { return Printer().Aborted(); }
  virtual void BeginDoc() { Printer().BeginDoc(); }
  virtual void NewPage() { Printer().NewPage(); }
  virtual void EndDoc() { Printer().EndDoc(); }
  virtual void Abort() { Printer().Abort(); }
};

// What all editors share when they print: there is one job at a time.
struct PrintingState {
  std::unique_ptr<TWPPrinterWrapper> GlobalPrinterWrapper = std::make_unique<TWPPrinterWrapper>();
  int NestingLevel = 0;
  bool SheetPrinted = false;
  int JobCounter = 0;  // numbers the jobs without a title
};
PrintingState& WPPrinting();  // that of WPContext()
inline TWPPrinterWrapper& GlobalPrinterWrapper() { return *WPPrinting().GlobalPrinterWrapper; }

}  // namespace quillbox::wp
