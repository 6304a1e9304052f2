#include "controls/grid/printing/grid_printer.h"

#include <algorithm>

#include "controls/grid/adv_util.h"
#include "controls/grid/markup/html_renderer.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/printers.h"

namespace quillbox {

int GridPrinter::CountPages() {
  if (rect_.right < rect_.left || rect_.bottom < rect_.top) return 0;
  TPrinter& printer = Printer();
  printer.SetOrientation(settings_.Orientation);
  const TSize page{static_cast<int>(Round(254.0 / printer.PixelsPerInchX() * printer.PageWidth())),
                   static_cast<int>(Round(254.0 / printer.PixelsPerInchY() * printer.PageHeight()))};
  plan_ = MakePrintPlan(grid_, rect_, page, cells_);
  return static_cast<int>(plan_.pages.size());
}

void GridPrinter::Print() {
  const int count = CountPages();
  if (count == 0) return;
  int from = 1, to = count;
  if (grid_.OnPrintStart) grid_.OnPrintStart(&grid_, count, from, to);
  if (from <= 0 || to <= 0 || to < from) return;

  TPrinter& printer = Printer();
  PrintJob job(printer, settings_.JobName);
  for (int i = from - 1; i < std::min(to, count); ++i) {
    if (i >= from) printer.NewPage();
    printer.Canvas().SetMapping(TCanvas::Mapping::TenthMillimetres);
    DrawPage(printer.Canvas(), i);
  }
  job.Finish();
}

void GridPrinter::DrawPage(TCanvas& canvas, int index) {
  const PrintPlan::Page& page = plan_.pages[static_cast<size_t>(index)];
  const PrintPlan::Strip& strip = plan_.strips[static_cast<size_t>(page.strip)];
  canvas.Pen().SetColor(clBlack);
  canvas.Pen().SetStyle(settings_.BorderStyle);
  canvas.Pen().SetWidth(settings_.Borders == pbDouble ? 10 : 2);
  if (grid_.OnPrintPage) grid_.OnPrintPage(&grid_, canvas, index + 1, plan_.page.cx, -plan_.page.cy);
  DrawHeaderAndFooter(canvas, index);

  int y = -plan_.header_height - settings_.TitleSpacing;
  for (int row = page.first_heading; row <= page.last_heading; ++row) y -= DrawRow(canvas, strip, row, y);
  for (int row = page.first_row; row <= page.last_row; ++row) y -= DrawRow(canvas, strip, row, y);
  if (grid_.OnPrintPageDone)
    grid_.OnPrintPageDone(&grid_, canvas, page.last_row + 1, y, index + 1, plan_.page.cx, -plan_.page.cy);
  DrawPageLines(canvas, strip, y);
}

int GridPrinter::DrawRow(TCanvas& canvas, const PrintPlan::Strip& strip, int row, int y) {
  const int height = plan_.heights[static_cast<size_t>(row)];
  const int lowest = -(plan_.page.cy - settings_.FooterSize);
  const int right_end = std::min(strip.Right(), plan_.page.cx - settings_.RightSize);
  const auto draw = [&](int shown, int left) {
    const TGridRect span = grid_.CellSpan(shown, row);  // without hidden columns
    if (span.left != shown || span.top != row) return;
    int width = 0;
    for (int c = shown; c <= std::min(span.right, grid_.GetColCount() - 1); ++c)
      width += plan_.widths[static_cast<size_t>(c)] + plan_.column_gap;
    const TRect box{left, y, left + width, y - (span.bottom - row + 1) * height};
    cells_.Draw(canvas, plan_, shown, row, box, height, right_end, lowest);
  };
  for (int col = 0; col < strip.fixed_columns; ++col) draw(col, strip.fixed_positions[static_cast<size_t>(col)]);
  for (int col = strip.first; col <= strip.last; ++col)
    draw(col, strip.positions[static_cast<size_t>(col - strip.first)]);
  return height;
}

void GridPrinter::DrawPageLines(TCanvas& canvas, const PrintPlan::Strip& strip, int y) {
  const TPrintBorders style = settings_.Borders;
  const int top = -plan_.header_height - settings_.TitleSpacing;
  const int bottom = y + plan_.eighth / 2;
  const int left = strip.Left(), right = strip.Right();
  if (style == pbAround || style == pbAroundVertical || style == pbAroundHorizontal) {
    const TPoint frame[] = {{left, top}, {right, top}, {right, bottom}, {left, bottom}, {left, top}};
    canvas.Polyline(frame);
  }
  if (style == pbDouble || style == pbHorizontal || style == pbAroundHorizontal) {
    canvas.MoveTo(left, bottom);
    canvas.LineTo(right, bottom);
  }
  if (style != pbDouble && style != pbVertical && style != pbAroundVertical) return;
  for (const int x : strip.fixed_positions) {
    canvas.MoveTo(x, top);
    canvas.LineTo(x, bottom);
  }
}

std::string GridPrinter::PageNumberText(int index) const {
  const PrintPlan::Page& page = plan_.pages[static_cast<size_t>(index)];
  if (plan_.strips.size() > 1) return IntToStr(page.number_in_strip + 1) + "-" + IntToStr(page.strip + 1);
  const std::string number = IntToStr(index + 1 + settings_.PageNumberOffset);
  const int count = static_cast<int>(plan_.pages.size());
  if (settings_.PageNumSep.empty() || count <= 1) return number;
  return number + settings_.PageNumSep + IntToStr(count + settings_.MaxPagesOffset);
}

// Time, date, page number and title meet in six places; what shares one stands in a row.
void GridPrinter::DrawHeaderAndFooter(TCanvas& canvas, int index) {
  std::string slots[ppBottomCenter + 1];
  const auto add = [&](TPrintPosition position, const std::string& text) {
    if (position == ppNone) return;
    std::string& slot = slots[position];
    const bool left = position == ppTopLeft || position == ppBottomLeft;
    slot = left ? text + " " + slot : slot + " " + text;
  };
  add(settings_.Time, FormatDateTime("hh:nn", Now()));
  add(settings_.Date, FormatDateTime(settings_.DateFormat, Now()));
  add(settings_.PageNr, settings_.PagePrefix + " " + PageNumberText(index) + " " + settings_.PageSuffix);
  const TStringList& lines = settings_.TitleLines;
  std::string markup;
  if (!settings_.TitleText.empty()) {
    add(settings_.Title, settings_.TitleText);
  } else if (!lines.Empty()) {
    if (CellTextKind(lines.GetTextStr(), grid_.EnableHTML) == TextKind::Html)
      for (int i = 0; i < lines.GetCount(); ++i) markup += lines.Text(i);
    else
      add(settings_.Title, lines.Text(0));
  }

  canvas.Brush().SetStyle(bsClear);
  const auto draw = [&](TPrintPosition position, const std::string& text, int y, bool bold) {
    const TFontStyles style = canvas.Font().GetStyle();
    const ScopeExit restore([&] { canvas.Font().SetStyle(style); });
    if (bold) canvas.Font().SetStyle(style | fsBold);
    const int width = canvas.TextWidth(text);
    int x = settings_.LeftSize;
    if (position == ppTopRight || position == ppBottomRight) x = plan_.page.cx - width - settings_.RightSize - 20;
    if (position == ppTopCenter || position == ppBottomCenter) x = (plan_.page.cx - width) / 2;
    if (!text.empty()) canvas.TextOut(x, y, text);
  };
  const auto draw_half = [&](const TFont& font, std::initializer_list<TPrintPosition> positions, int y) {
    PrintedCells::SetPrintFont(canvas.Font(), font);
    for (const TPrintPosition position : positions) {
      draw(position, slots[position], y, settings_.BoldTitle && position == settings_.Title);
      if (position != settings_.Title || !markup.empty() || !settings_.TitleText.empty()) continue;
      for (int i = 1; i < lines.GetCount(); ++i) draw(position, lines.Text(i), y - i * canvas.TextHeight(), false);
    }
  };
  const int page_bottom = -plan_.page.cy;
  const int footer_text = PrintedCells::LineHeight(settings_.FooterFont);
  draw_half(settings_.HeaderFont, {ppTopLeft, ppTopRight, ppTopCenter}, -settings_.HeaderSize);
  draw_half(settings_.FooterFont, {ppBottomLeft, ppBottomRight, ppBottomCenter},
            page_bottom + footer_text + plan_.eighth + settings_.FooterSize);
  if (markup.empty()) return;

  const bool top = settings_.Title == ppTopLeft || settings_.Title == ppTopRight || settings_.Title == ppTopCenter;
  const TPoint start =
      canvas.ToDevice({settings_.LeftSize, top ? -settings_.HeaderSize : page_bottom + settings_.FooterSize});
  const TPoint end = canvas.ToDevice({plan_.page.cx, page_bottom});
  canvas.SetMapping(TCanvas::Mapping::Pixels);
  canvas.Font().Assign(settings_.HeaderFont);
  canvas.Font().SetPixelsPerInch(canvas.PixelsPerInchY());
  canvas.Font().SetSize(settings_.HeaderFont.GetSize());
  HtmlRequest request;
  request.printing = true;
  request.print_scale = canvas.PixelsPerInchX() / 96.0;
  DrawHtml(canvas, markup, {start.x, start.y, end.x, end.y}, request);
  canvas.SetMapping(TCanvas::Mapping::TenthMillimetres);
}

}  // namespace quillbox
