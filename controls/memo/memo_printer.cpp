#include "controls/memo/memo_printer.h"

#include <cmath>

#include "controls/memo/view/line_painter.h"
#include "platform/base/numbers.h"
#include "platform/base/reference_property.h"

namespace quillbox::memo {
namespace {

int Nearest(double value) { return static_cast<int>(std::lround(value)); }

}  // namespace

const ClassInfo& TKeywordMemoPrinter::Info() {
  using P = TKeywordMemoPrinter;
  static const std::vector<std::string> alignments = {"taLeftJustify", "taRightJustify", "taCenter"};
  static const ClassInfo info =
      ClassTable<P>("TKeywordMemoPrinter", TComponent::Info())
          .Add(Reference<P, TKeywordMemo>("MemoToPrint", &P::GetMemoToPrint, &P::SetMemoToPrint))
          .Field("MarginLeft", &P::MarginLeft)
          .Field("MarginRight", &P::MarginRight)
          .Field("MarginTop", &P::MarginTop)
          .Field("MarginBottom", &P::MarginBottom)
          .Field("LineSpacing", &P::LineSpacing)
          .Field("HeaderYPos", &P::HeaderYPos)
          .Field("FooterYPos", &P::FooterYPos)
          .Field("Header", &P::Header)
          .Field("Footer", &P::Footer)
          .Enumeration("HeaderAlign", alignments, &P::HeaderAlign, taLeftJustify)
          .Enumeration("FooterAlign", alignments, &P::FooterAlign, taLeftJustify)
          .Object("HeaderFont", &P::HeaderFont)
          .Object("FooterFont", &P::FooterFont)
          .Field("LineNumbers", &P::LineNumbers, false)
          .Field("PlainText", &P::PlainText, false)
          .Field("WordWrap", &P::WordWrap, true)
          .Field("PreviewTitle", &P::PreviewTitle);
  return info;
}

PagePlan::PagePlan(int line_count, int lines_per_page, const std::vector<int>& form_feed_lines) {
  int first = 0;
  const auto add_pages_up_to = [&](int end) {
    for (; end - first >= lines_per_page; first += lines_per_page) pages_.push_back({first, lines_per_page});
    pages_.push_back({first, end - first});
    first = end;
  };
  for (const int line : form_feed_lines) add_pages_up_to(line);
  add_pages_up_to(line_count);
}

// One run of the printer, with a copy of the text laid out for its paper.
class TKeywordMemoPrinter::Job {
 public:
  Job(TKeywordMemoPrinter& settings, TPrinter& printer)
      : settings_(settings), printer_(printer), canvas_(printer.Canvas()), paper_(printer.PaperRect()) {
    body_ = {paper_.left + Across(settings.MarginLeft), paper_.top + Down(settings.MarginTop),
             paper_.right - Across(settings.MarginRight), paper_.bottom - Down(settings.MarginBottom)};
    copy_.AssignLook(*settings.memo_);
    copy_.SetLeftMargin(0);
    copy_.SetRightMargin(0);
    copy_.SetColumnWrap(0);
    copy_.SetWordWrap(settings.WordWrap);
    copy_.AssignMarkedText(*settings.memo_, settings.PlainText);
    if (settings.OnFormatPrint) settings.OnFormatPrint(&copy_);
    copy_.OnProgress = settings.OnFormatPrint;
    copy_.LayoutForCanvas(&canvas_, body_.Width());
    const double unit =
        settings.LineSpacing >= 0 ? printer.PixelsPerInchY() : -copy_.Layout().Measure().Plain().height;
    pitch_ = std::max(1.0, settings.LineSpacing * unit);
  }

  PagePlan Plan() {
    std::vector<int> form_feeds;
    for (int i = 0; i < copy_.GetParagraphCount(); ++i)
      if (copy_.GetParagraph(i).starts_with('\f')) form_feeds.push_back(copy_.Store().FirstLine(i));
    return {copy_.LineCount(), std::max(1, body_.Height() / Nearest(pitch_)), form_feeds};
  }

  void PrintPage(int page, PagePlan::Lines lines) {
    PrintBorderText(settings_.Header, page, settings_.HeaderFont, settings_.HeaderAlign,
                    {body_.left, paper_.top + Down(settings_.HeaderYPos), body_.right, body_.top});
    PrintBorderText(settings_.Footer, page, settings_.FooterFont, settings_.FooterAlign,
                    {body_.left, paper_.bottom - Down(settings_.FooterYPos), body_.right, paper_.bottom});
    copy_.PaintLines(canvas_, lines.first, lines.first + lines.count - 1, body_.TopLeft(), pitch_);
    if (settings_.LineNumbers) PrintLineNumbers(lines);
  }

 private:
  int Across(float inches) const { return Nearest(printer_.PixelsPerInchX() * double{inches}); }
  int Down(float inches) const { return Nearest(printer_.PixelsPerInchY() * double{inches}); }

  void PrintBorderText(std::string text, int page, const TFont& font, TAlignment alignment, TRect rect) {
    constexpr std::string_view kPageNumber = "{p}";
    if (text.empty()) return;
    if (const size_t at = text.find(kPageNumber); at != text.npos)
      text.replace(at, kPageNumber.size(), std::to_string(page + 1));
    canvas_.Font().Assign(font);
    canvas_.Font().SetHeight(MulDiv(font.GetHeight(), printer_.PixelsPerInchY(), font.GetPixelsPerInch()));
    const unsigned side = alignment == taCenter ? dtCenter : alignment == taRightJustify ? dtRight : dtLeft;
    canvas_.DrawText(text, rect, side | dtWordBreak | dtNoPrefix);
  }

  void PrintLineNumbers(PagePlan::Lines lines) {
    const TextMeasure& measure = copy_.Layout().Measure();
    LinePainter painter(canvas_, copy_, measure, copy_.GetLineHeight());
    for (int i = 0; i < lines.count; ++i) {
      const std::string number = std::to_string(lines.first + i + 1) + ": ";
      painter.PaintPlain(body_.left - measure.Plain().Width(number), body_.top + Nearest(i * pitch_), number);
    }
  }

  TKeywordMemoPrinter& settings_;
  TPrinter& printer_;
  TCanvas& canvas_;
  TRect paper_, body_;
  TKeywordMemo copy_{nullptr};
  double pitch_ = 1;
};

void TKeywordMemoPrinter::Print(const PrintRange& range) {
  if (!memo_) throw EInvalidOperation("There is no text to print");
  const auto report = [this](int page) {
    current_page_ = page;
    if (OnProgress) OnProgress(this);
  };
  Aborted = false;
  try {
    PrintJob print_job(Printer(), PreviewTitle);
    Job job(*this, Printer());
    const PagePlan plan = job.Plan();
    page_count_ = plan.PageCount();
    const int end = range.LastOf(page_count_), first = range.from - 1;
    for (int page = first; page < end; ++page) {
      report(page);
      if (Aborted) break;
      if (page > first) Printer().NewPage();
      job.PrintPage(page, plan.Page(page));
    }
    if (!Aborted) print_job.Finish();
  } catch (...) {
    report(-1);
    throw;
  }
  report(-1);
}

}  // namespace quillbox::memo
