#pragma once

#include <string>

#include "platform/ui/graphics.h"
#include "wordproc/document/defs/options.h"
#include "wordproc/ui/printing/page_ranges.h"
#include "wordproc/ui/printing/paper_definitions.h"

namespace quillbox::wp {

class TWPRTFTextPaint;
struct PagePlacement;

enum TWPHeaderFooterPart : std::uint8_t { wprHeader, wprFooter };
using TWPHeaderFooterParts = EnumSet<TWPHeaderFooterPart, std::uint8_t>;

// The numbers are those of the bits.
enum class PaintPageOption : std::uint8_t {
  WholePaper,  // the rectangle stands for the sheet, else for the text area
  Frame,       // dotted, around the text area
  FitWidth,
  FitHeight,
  Events = 6,  // OnPaintPage, PrintHeader and PrintFooter
  Quick = 7,   // the whole paper at the given zoom of the screen, less the printer's dead edge
};
using PaintPageOptions = EnumSet<PaintPageOption, std::uint8_t>;

using TWPPrintEvent = TEvent<TCanvas&, int /*x*/, int /*y*/, int /*width*/, int /*height*/, int /*page, from 1*/,
                             int /*lines before it*/>;

// Prints the document of one editor, which owns it and publishes it as PrintParameter.
class TWPPrinterEngine : public TPersistent {
 public:
  explicit TWPPrinterEngine(TWPRTFTextPaint& engine) : engine_(engine) { PaperDefs.LoadPaperList(false); }
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;  // copies, pages, sides, mirror and title

  int NumberOfCopies = 1;  // of each page, one after the other
  std::string PrintTitle;
  bool PageMirror = false;  // turns the document's MarginMirror round
  TWPPageRange PageRange = wprAllPages;
  std::string PageList;
  TWPPageSides PageSides = wpsAll;
  TWPHeaderFooterParts PrintHeaderFooterOnLastPage{wprHeader, wprFooter};
  bool RespectPhysicalMargins = true;
  TWPPrintHeaderFooter GetPrintHeaderFooter() const;
  void SetPrintHeaderFooter(TWPPrintHeaderFooter where);
  TWPPrintOptions GetPrintOptions() const;
  void SetPrintOptions(TWPPrintOptions options);
  TWPPaperDefinitionCollection PaperDefs{*this};

  TWPPrintEvent PrintHeader, PrintFooter;  // the editor is their sender

  // ---- Printing. Pages count from 1; those that do not exist end the job quietly. ----
  static constexpr int kLastPage = 0xFFFFFF;
  // `sets`: collated copies of the whole job, from one layout.
  void PrintPages(int first = 1, int last = kLastPage, int sets = 1);
  // Paper has the same layout in both modes of the screen.
  void PrintPagesFixedRes(int first, int last) { PrintPages(first, last); }
  bool StopRequested = false;  // for handlers: no further page
  // What is printed between the two is one job. They nest.
  void BeginPrint(int first_page = 1);
  void EndPrint();
  std::vector<PageRangePair> PreparePageRanges(int first, int last) const;

  // A page, from 0, on any canvas. Zoom 0 fits it into the rectangle. False when there is no such page.
  bool PaintPage(TCanvas& canvas, const TRect& rect, int zoom, PaintPageOptions options, int page);
  int PaintedZoom() const { return painted_zoom_; }
  TSize PaintedSize() const { return painted_size_; }

  // ---- The device ----
  // Upright sizes in twips; source and code 0 or less: none is given. True when it changed an open job.
  bool ApplyPageToPrinter(int width, int height, bool landscape, int paper_source, int paper_code);
  void ReadPhysicalOffsets();
  TPoint PhysicalOffsets() const { return physical_offsets_; }  // twips

 private:
  void SetJobTitle(bool number_file_name);
  void EndPrint(bool abandon);
  void PrintRanges(const std::vector<PageRangePair>& ranges);
  void PrintSheet(int page);
  void DrawPage(TCanvas& canvas, int page, PagePlacement placement, bool events);
  int ChoosePaperCode(int width, int height, int wanted, int present) const;

  TWPRTFTextPaint& engine_;
  bool driver_copies_ = false;
  int saved_copies_ = 0;  // the printer's own, while a job has changed them
  bool setting_up_ = false;
  TPoint physical_offsets_;
  int painted_zoom_ = 100;
  TSize painted_size_;
};

}  // namespace quillbox::wp
