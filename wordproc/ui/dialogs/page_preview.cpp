#include "wordproc/ui/dialogs/page_preview.h"

#include <algorithm>

#include "platform/base/numbers.h"

namespace quillbox::wp {
namespace {

constexpr int kFreePixels = 20;
constexpr int kLineTwips = 288;
constexpr int kLinesInCycle = 5;  // three full ones, a short one and none

void DrawDotted(TCanvas& canvas, const TRect& rect, TColor color) {
  if (rect.Empty()) return;
  canvas.Pen().SetStyle(psSmallDots);
  canvas.Pen().SetColor(color);
  canvas.Brush().SetStyle(bsClear);
  canvas.Rectangle(rect);
}

void DrawTextLines(TCanvas& canvas, const TRect& text, int distance) {
  if (text.Empty()) return;
  canvas.Pen().SetStyle(psSolid);
  canvas.Pen().SetColor(clBlack);
  for (int y = text.top + 1, line = 1; y < text.bottom; y += distance, line = line % kLinesInCycle + 1) {
    if (line == kLinesInCycle) continue;
    canvas.MoveTo(text.left + 1, y);
    canvas.LineTo(text.right - (line == kLinesInCycle - 1 ? text.Width() / 4 : 1), y);
  }
}

}  // namespace

void DrawPagePreview(TCanvas& canvas, const TRect& area, const PageBlock& page, bool with_bands) {
  const double scale = static_cast<double>(area.Height() - kFreePixels) / std::max({page.Width, page.Height, 1});
  const auto pixels = [&](int twips) {
    return static_cast<int>(Round(std::min<double>(twips * scale, area.Height())));
  };
  const int width = pixels(page.Width), height = std::max(1, pixels(page.Height));
  TRect sheet =
      TRect::Sized(area.left + (area.Width() - width) / 2, area.top + (area.Height() - height) / 2, width, height);
  canvas.Pen().SetStyle(psSolid);
  canvas.Pen().SetWidth(1);
  canvas.Pen().SetColor(clBlack);
  canvas.Brush().SetStyle(bsClear);
  canvas.Rectangle(sheet.Offset(1, 1));
  canvas.Brush().SetColor(clWhite);
  canvas.Rectangle(sheet);

  sheet = sheet.Inflated(-1, -1);
  const TRect text{sheet.left + pixels(page.LeftMargin), sheet.top + pixels(page.TopMargin),
                   sheet.right - pixels(page.RightMargin), sheet.bottom - pixels(page.BottomMargin)};
  if (with_bands) {
    DrawDotted(canvas, {text.left, sheet.top + pixels(page.MarginHeader), text.right, text.top - 1}, clGreen);
    DrawDotted(canvas, {text.left, text.bottom + 1, text.right, sheet.bottom - pixels(page.MarginFooter) - 1},
               clGreen);
  }
  DrawTextLines(canvas, text, std::max(1, pixels(kLineTwips)));
  if (!with_bands) DrawDotted(canvas, text, clGray);
}

}  // namespace quillbox::wp
