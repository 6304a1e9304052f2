#include "controls/memo/view/line_painter.h"

#include "controls/memo/keyword_memo.h"
#include "platform/base/numbers.h"

namespace quillbox::memo {
namespace {

// The text stands in the middle of its line; in a line too low for it the descenders go first.
int BaselineOf(const FontMetrics& font, int line_height) {
  const int least = font.height - font.internal_leading - font.descent;
  const int centred = line_height - font.descent - (line_height - font.height + 1) / 2;
  if (centred >= least) return centred;
  return line_height - font.internal_leading >= least ? line_height - font.internal_leading : line_height;
}

struct RunColors {
  TColor text, ground;
};

RunColors ColorsOf(const TextRun& run, const ParagraphRecord& paragraph, TKeywordMemo& memo) {
  if (run.style & kHighlight) return {memo.GetHighlightColor(), memo.GetHighlightBackgnd()};
  RunColors colors{paragraph.text_color != kNoColor ? paragraph.text_color : memo.Font().GetColor(), kNoColor};
  const DynFormatEntry& span = *run.entry;
  // Black on black is a rule without colours.
  if (!span.Formats() || (span.text_color == clBlack && span.background == clBlack)) return colors;
  if (paragraph.text_color == kNoColor && span.text_color != kNoColor) colors.text = span.text_color;
  if (paragraph.background == kNoColor) colors.ground = span.background;
  return colors;
}

}  // namespace

LinePainter::LinePainter(TCanvas& canvas, TKeywordMemo& memo, const TextMeasure& measure, int line_height)
    : canvas_(canvas),
      memo_(memo),
      measure_(measure),
      line_height_(line_height),
      baseline_(BaselineOf(measure.Plain(), line_height)) {}

void LinePainter::Paint(const PlacedLine& line, int top, std::optional<TColor> only_color) {
  // Of a very long line only what can be seen is drawn, and the characters that lean into it.
  const TRect clip = canvas_.ClipRect().Inflated(2 * measure_.Plain().max_width, 0);
  const int first = line.ColumnUnder(clip.left), last = std::min(line.DrawnEnd(), line.ColumnUnder(clip.right) + 1);
  for (const TextRun& run : line.Runs()) {
    const int from = std::max(run.from, first), to = std::min(run.to, last);
    if (from >= to || run.kind == TextRun::Kind::Code) continue;
    const RunColors colors = only_color ? RunColors{*only_color, kNoColor} : ColorsOf(run, line.Paragraph(), memo_);
    if (colors.ground != kNoColor) Fill({line.X(from), top, line.X(to), top + line_height_}, colors.ground);
    UseFont(run.style, colors.text);
    if (run.kind == TextRun::Kind::Text) PaintText(line, from, to, top, run.style);
    if (run.style & kZigzag) PaintZigzag(line.X(from), line.X(to), top);
  }
}

void LinePainter::PaintText(const PlacedLine& line, int from, int to, int top, unsigned style) {
  std::string text = line.Paragraph().text.substr(from, to - from);
  std::vector<int> advances;
  for (int column = from; column < to; ++column) advances.push_back(line.X(column + 1) - line.X(column));
  std::replace_if(
      text.begin(), text.end(), [](unsigned char c) { return c < ' '; }, ' ');  // they have no picture
  canvas_.TextOutSpaced(line.X(from), top + baseline_ - measure_.MetricsOf(style).ascent, text, advances);
}

void LinePainter::PaintPlain(int x, int top, std::string_view text) {
  UseFont(measure_.Fonts().font_style, memo_.Font().GetColor());
  canvas_.TextOut(x, top + baseline_ - measure_.Plain().ascent, text);
}

void LinePainter::Fill(const TRect& rect, TColor color) {
  canvas_.Brush().SetColor(color);
  canvas_.Brush().SetStyle(bsSolid);
  canvas_.FillRect(rect);
}

void LinePainter::UseFont(unsigned style, TColor color) {
  TFont& font = canvas_.Font();
  font.Assign(style & kAltFont ? memo_.AltFont() : memo_.Font());
  font.SetHeight(measure_.SpecOf(style).height);
  font.SetStyle(style & kFontStyleBits);
  font.SetColor(color);
  canvas_.Brush().SetStyle(bsClear);
}

void LinePainter::PaintZigzag(int left, int right, int top) {
  canvas_.Pen().Assign(memo_.SpecUnderline());
  const int pen_width = MulDiv(std::max(1, memo_.SpecUnderline().GetWidth()), canvas_.PixelsPerInchY(),
                               memo_.Font().GetPixelsPerInch());
  canvas_.Pen().SetWidth(pen_width);
  const int amplitude = pen_width * 3 / 2 + 1;
  const int y = top + std::min(baseline_ + measure_.Plain().descent, line_height_ - amplitude - 1);
  std::vector<TPoint> points;
  for (int x = left; x <= right; x += amplitude) points.push_back({x, points.size() % 2 ? y : y + amplitude});
  canvas_.Polyline(points);
}

}  // namespace quillbox::memo
