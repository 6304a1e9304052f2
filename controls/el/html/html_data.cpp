#include "controls/el/html/html_data.h"

#include <algorithm>
#include <cstdlib>

#include "controls/el/tools/tools.h"
#include "platform/base/numbers.h"

namespace quillbox::el {
namespace {

constexpr int kLargest = 1 << 24;  // sums of sizes stop here, however long the caption

int Sum(int a, int b) { return std::min(a + b, kLargest); }

// Returns the descent.
int MeasureText(const TElHTMLData& caption, TElHTMLItem& run) {
  const FontMetrics& metrics = caption.MetricsOf(run.format);
  const int height = metrics.height;
  int descent = metrics.descent;
  run.width = metrics.Width(run.text) + 1;
  run.height = height;
  if (run.format.subscript) {
    descent += height / 4;
    run.height += height / 4;
  }
  if (run.format.superscript) {
    descent -= height / 2;
    run.height += 2 * height / 3;
  }
  return descent;
}

void BeginLine(const TElHTMLData& caption, TElHTMLItem& start) {
  const int height = std::abs(caption.BaseFontHeight);
  const bool later_paragraph = start.Kind == rkParagraph && &start != &caption.Runs.front();
  start.height = later_paragraph ? MulDiv(height, 3, 2) : height;
  start.width = start.format.indent + (start.Kind == rkBullet ? caption.MetricsOf(start.format).average_width : 0);
  start.line.LineDescent = 0;
}

}  // namespace

void TElHTMLData::SetBaseFont(const TFont& font) {
  BaseFontName = font.GetName();
  BaseFontHeight = font.GetHeight();
  BaseFontStyle = font.GetStyle();
  BaseTextColor = font.GetColor();
  FontCharset = font.GetCharset();
}

void TElHTMLData::DressFont(TFont& font, const RunFormat& format) const {
  const int height = format.font.height;
  font.SetName(format.font.name);
  font.SetHeight(format.subscript || format.superscript ? height - 2 * Sign(height) : height);
  font.SetStyle(format.link ? LinkFontStyle : format.style);
  font.SetCharset(FontCharset);
}

const FontMetrics& TElHTMLData::MetricsOf(const RunFormat& format) const {
  TFont font;
  DressFont(font, format);
  return font.Metrics();
}

void TElHTMLData::LayOut() {
  ExtentWidth = ExtentHeight = 0;
  if (Runs.empty()) return;
  if (Runs.front().Kind != rkParagraph) Runs.insert(Runs.begin(), TElHTMLItem{rkParagraph, {}});
  TElHTMLItem* start = &Runs.front();
  for (TElHTMLItem& run : Runs) {
    if (run.StartsLine()) {
      start = &run;
      BeginLine(*this, run);
      continue;
    }
    if (run.Kind == rkText) start->line.LineDescent = std::max(start->line.LineDescent, MeasureText(*this, run));
    start->width = Sum(start->width, run.width);
    start->height = std::max(start->height, run.height);
  }
  for (const TElHTMLItem& run : Runs) {
    if (!run.StartsLine()) continue;
    ExtentWidth = std::max(ExtentWidth, run.width);
    ExtentHeight = Sum(ExtentHeight, run.height);
  }
}

}  // namespace quillbox::el
