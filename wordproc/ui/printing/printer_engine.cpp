#include "wordproc/ui/printing/printer_engine.h"

#include <algorithm>
#include <cmath>

#include "platform/base/numbers.h"
#include "wordproc/document/defs/published.h"
#include "wordproc/engine/paint/print_layout.h"
#include "wordproc/ui/printing/printer_wrapper.h"

namespace quillbox::wp {
namespace {

int Scaled(int twips, double pixels_per_inch) {
  return static_cast<int>(std::lround(twips * pixels_per_inch / kTwipsPerInch));
}

// One page in twips; a handler of OnMeasurePage may have given it a height and margins of its own.
PageBlock MeasuresOf(TWPRTFTextPaint& engine, int page) {
  PageBlock measures = engine.Text.Header.Page;
  if (const auto& measure = engine.Layout.Events.OnMeasurePage)
    measure(engine.Text.Sender(), page, measures.Height, measures.TopMargin, measures.BottomMargin);
  return measures;
}

TRect TextArea(const PageBlock& measures, int page, const PagePlacement& placement) {
  const bool mirrored = placement.mirror_margins && page % 2 == 1;
  const double x = placement.pixels_per_inch_x, y = placement.pixels_per_inch_y;
  return TRect::Sized(placement.corner.x + Scaled(mirrored ? measures.RightMargin : measures.LeftMargin, x),
                      placement.corner.y + Scaled(measures.TopMargin, y), Scaled(measures.TextWidth(), x),
                      Scaled(measures.TextHeight(), y));
}

// `shown` is what the rectangle stands for, in pixels at 100 %.
int ChooseZoom(TSize shown, const TRect& rect, int zoom, PaintPageOptions options) {
  const bool fit_width = zoom == 0 || options.Has(PaintPageOption::FitWidth);
  const bool fit_height = zoom == 0 || options.Has(PaintPageOption::FitHeight);
  const int across = 100 * rect.Width() / std::max(1, shown.cx);
  const int down = 100 * rect.Height() / std::max(1, shown.cy);
  if (fit_width || fit_height) zoom = std::min(fit_width ? across : down, fit_height ? down : across);
  return zoom < 1 ? 100 : zoom;
}

void DrawDottedFrame(TCanvas& canvas, const TRect& area) {
  canvas.Pen().SetWidth(1);
  canvas.Pen().SetColor(clBtnShadow);
  canvas.Pen().SetStyle(psDot);
  canvas.Brush().SetStyle(bsClear);
  canvas.Rectangle(area.Inflated(1, 1));
  canvas.Pen().SetStyle(psSolid);
}

}  // namespace

const ClassInfo& TWPPrinterEngine::Info() {
  using P = TWPPrinterEngine;
  static const ClassInfo info =
      ClassTable<P>("TWPPrinterEngine", TPersistent::Info())
          .Field("NumberOfCopies", &P::NumberOfCopies, std::int64_t{1})
          .Field("PrintTitle", &P::PrintTitle, std::string())
          .Field("PageMirror", &P::PageMirror, false)
          .Enumeration("PageRange", ValueNames<TWPPageRange>(), &P::PageRange, wprAllPages)
          .Field("PageList", &P::PageList, std::string())
          .Enumeration("PageSides", ValueNames<TWPPageSides>(), &P::PageSides, wpsAll)
          .Add(Setting<P>("PrintHeaderFooter", &P::GetPrintHeaderFooter, &P::SetPrintHeaderFooter))
          .Set("PrintHeaderFooterOnLastPage", ValueNames<TWPHeaderFooterPart>(), &P::PrintHeaderFooterOnLastPage)
          .Field("RespectPhysicalMargins", &P::RespectPhysicalMargins, true)
          .Add(Setting<P>("PrintOptions", &P::GetPrintOptions, &P::SetPrintOptions));
  return info;
}

void TWPPrinterEngine::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TWPPrinterEngine*>(&source);
  if (!other) return TPersistent::Assign(source);
  NumberOfCopies = other->NumberOfCopies;
  PageRange = other->PageRange;
  PageList = other->PageList;
  PageSides = other->PageSides;
  PageMirror = other->PageMirror;
  PrintTitle = other->PrintTitle;
}

TWPPrintHeaderFooter TWPPrinterEngine::GetPrintHeaderFooter() const { return engine_.Text.PrintHeaderFooter; }

void TWPPrinterEngine::SetPrintHeaderFooter(TWPPrintHeaderFooter where) {
  if (std::exchange(engine_.Text.PrintHeaderFooter, where) != where) engine_.RecalcPageLayout();
}

TWPPrintOptions TWPPrinterEngine::GetPrintOptions() const { return engine_.Painter.PrintOptions; }
void TWPPrinterEngine::SetPrintOptions(TWPPrintOptions options) { engine_.Painter.PrintOptions = options; }

std::vector<PageRangePair> TWPPrinterEngine::PreparePageRanges(int first, int last) const {
  if (PageRange == wprPageList) return LimitPageRanges(ParsePageRanges(PageList), first, last);
  const int other_end = last == 0 ? first : last;
  return LimitPageRanges({{first, other_end}}, 1, std::max(first, other_end));
}

void TWPPrinterEngine::PrintPages(int first, int last, int sets) {
  StopRequested = false;
  const std::vector<PageRangePair> ranges = PreparePageRanges(std::max(1, first), last);
  const ScopedValue busy(setting_up_, true);
  const ScopedValue offsets(physical_offsets_, TPoint{});
  SetJobTitle(true);
  BeginPrint(first);
  try {
    if (RespectPhysicalMargins) ReadPhysicalOffsets();
    const PrintLayout paper(engine_);
    for (int set = 0; set < std::max(1, sets); ++set) PrintRanges(ranges);
  } catch (...) {
    EndPrint(true);  // half a document must not look like all of it
    throw;
  }
  EndPrint(!WPPrinting().SheetPrinted);
}

void TWPPrinterEngine::PrintRanges(const std::vector<PageRangePair>& ranges) {
  const int copies = driver_copies_ ? 1 : std::max(1, NumberOfCopies);
  for (const PageRangePair& range : ranges) {
    for (int number = range.first; number <= range.last; ++number) {
      if (number > engine_.Layout.PageCount() || StopRequested || GlobalPrinterWrapper().GetAborted()) return;
      if (PageSides == (number % 2 == 0 ? wpsOdd : wpsEven)) continue;
      for (int copy = 0; copy < copies; ++copy) PrintSheet(number - 1);
    }
  }
}

void TWPPrinterEngine::PrintSheet(int page) {
  TWPPrinterWrapper& printer = GlobalPrinterWrapper();
  if (std::exchange(WPPrinting().SheetPrinted, true)) printer.NewPage();
  const TSize resolution = printer.GetResolution();
  PagePlacement placement;
  placement.pixels_per_inch_x = resolution.cx;
  placement.pixels_per_inch_y = resolution.cy;
  placement.corner = {-Scaled(physical_offsets_.x, resolution.cx), -Scaled(physical_offsets_.y, resolution.cy)};
  placement.mirror_margins = engine_.Text.Header.Page.MarginMirror != PageMirror;
  DrawPage(printer.GetCanvas(), page, placement, true);
}

void TWPPrinterEngine::DrawPage(TCanvas& canvas, int page, PagePlacement placement, bool events) {
  const bool last = page + 1 == engine_.Layout.PageCount();
  placement.header = !last || PrintHeaderFooterOnLastPage.Has(wprHeader);
  placement.footer = !last || PrintHeaderFooterOnLastPage.Has(wprFooter);
  placement.watermark = events && !GetPrintOptions().Has(wpDontPrintWatermark);
  if (!events || (!PrintHeader && !PrintFooter)) {
    engine_.Painter.PaintPage(canvas, page, placement);
    return;
  }

  const PageBlock measures = MeasuresOf(engine_, page);
  const TRect text = TextArea(measures, page, placement);
  const TextLine first = engine_.Layout.Pages()[static_cast<size_t>(page)].first;
  const int lines_before = LayoutOf(*first.par).lines_before + first.index;
  const auto fire = [&](const TWPPrintEvent& event, int top, int margin) {
    if (!event) return;
    canvas.Brush().SetColor(clWhite);
    event(engine_.Text.Sender(), canvas, text.left, top, text.Width(), Scaled(margin, placement.pixels_per_inch_y),
          page + 1, lines_before);
  };
  // What PrintHeader draws lies over the watermark and under the text.
  auto& under_text = engine_.Events.OnPaintPage;
  const auto watermark = std::exchange(placement.watermark, true) ? under_text : nullptr;
  {
    const ScopedValue both(under_text, [&](auto&&... arguments) {
      if (watermark) watermark(arguments...);
      fire(PrintHeader, std::max(0, placement.corner.y), measures.TopMargin);
    });
    engine_.Painter.PaintPage(canvas, page, placement);
  }
  fire(PrintFooter, text.bottom, measures.BottomMargin);
}

bool TWPPrinterEngine::PaintPage(TCanvas& canvas, const TRect& rect, int zoom, PaintPageOptions options, int page) {
  if (setting_up_ || engine_.Text.Switches.Busy) return false;
  std::optional<PrintLayout> paper;
  if (engine_.View.GetWordWrap()) paper.emplace(engine_);  // lines as wide as the window make no pages
  if (page < 0 || page >= engine_.Layout.PageCount()) return false;

  const PageBlock measures = MeasuresOf(engine_, page);
  const bool quick = options.Has(PaintPageOption::Quick);
  const bool whole = quick || options.Has(PaintPageOption::WholePaper);
  const int resolution_x = quick ? kScreenPixelsPerInch : canvas.PixelsPerInchX();
  const int resolution_y = quick ? kScreenPixelsPerInch : canvas.PixelsPerInchY();
  const TSize shown{Scaled(whole ? measures.Width : measures.TextWidth(), resolution_x),
                    Scaled(whole ? measures.Height : measures.TextHeight(), resolution_y)};
  painted_zoom_ = ChooseZoom(shown, rect, zoom, quick ? PaintPageOptions{} : options);
  painted_size_ = {MulDiv(shown.cx, painted_zoom_, 100), MulDiv(shown.cy, painted_zoom_, 100)};

  PagePlacement placement;
  const double x = placement.pixels_per_inch_x = resolution_x * painted_zoom_ / 100.0;
  const double y = placement.pixels_per_inch_y = resolution_y * painted_zoom_ / 100.0;
  placement.mirror_margins = whole && measures.MarginMirror != PageMirror;
  TPoint cut_off;  // twips of the paper that lie before the rectangle
  if (quick) cut_off = physical_offsets_;
  if (!whole) cut_off = {measures.LeftMargin, measures.TopMargin};
  placement.corner = {rect.left - Scaled(cut_off.x, x), rect.top - Scaled(cut_off.y, y)};
  DrawPage(canvas, page, placement, options.Has(PaintPageOption::Events));
  if (options.Has(PaintPageOption::Frame)) DrawDottedFrame(canvas, TextArea(measures, page, placement));
  return true;
}

}  // namespace quillbox::wp
