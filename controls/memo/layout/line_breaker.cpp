#include "controls/memo/layout/line_breaker.h"

#include <algorithm>
#include <utility>

namespace quillbox::memo {
namespace {

class LineBreaker {
 public:
  LineBreaker(ParagraphRecord& paragraph, const TextMeasure& measure, int width)
      : paragraph_(paragraph), text_(paragraph.text), measure_(measure), width_(std::clamp(width, 1, kWidestLine)) {
    const int first = FirstLineToMake();
    line_.start = line_.justify_from = origin_ = paragraph.lines[first].start;
    line_.static_style = first > 0 ? paragraph.lines[first].static_style : paragraph.static_style;
    paragraph.lines.resize(first);
    MeasureCharacters();
  }

  void Run() {
    for (int column = origin_; column < paragraph_.Length();)
      column = EndsWord(column) ? AddBlank(column) : AddWord(column);
    line_.expandable_spaces = 0;
    line_.justify_from = paragraph_.Length();
    EndLine(paragraph_.Length());
  }

 private:
  bool EndsWord(int column) const {
    return IsBlank(text_[column]) || (measure_.Fonts().static_format && IsStaticCode(text_[column]));
  }

  // The line before the one in which the changed word begins: a word made shorter may move up.
  int FirstLineToMake() const {
    int column = std::min(paragraph_.unchanged_columns, paragraph_.Length());
    while (column > 0 && !EndsWord(column - 1)) --column;
    int line = std::max(0, paragraph_.LineOf(column) - 1);
    while (line > 0 && !EndsWord(paragraph_.lines[line].start - 1)) --line;
    return line;
  }

  void MeasureCharacters() {
    widths_.resize(paragraph_.Length() - origin_);
    for (const TextRun& run :
         RunsOf(paragraph_, origin_, paragraph_.Length(), line_.static_style, measure_.Fonts())) {
      if (run.kind != TextRun::Kind::Text) continue;
      const FontMetrics& metrics = measure_.MetricsOf(run.style);
      for (int i = run.from; i < run.to; ++i)
        widths_[i - origin_] = metrics.widths[static_cast<unsigned char>(text_[i])];
    }
  }

  int AddBlank(int column) {
    if (text_[column] == '\t') {
      line_.full_width = measure_.BehindTab(line_.full_width);
      line_.expandable_spaces = waiting_spaces_ = 0;
      line_.justify_from = column + 1;
    } else if (text_[column] == ' ') {
      line_.full_width += widths_[column - origin_];
      ++waiting_spaces_;
    }
    line_.full_width = std::min(line_.full_width, kWidestLine);
    return column + 1;
  }

  int AddWord(int from) {
    int to = from;
    std::int64_t width = 0;
    for (; to < paragraph_.Length() && !EndsWord(to); ++to) width += widths_[to - origin_];
    if (line_.full_width + width > width_ && line_.full_width > 0) EndLine(from);
    line_.expandable_spaces += std::exchange(waiting_spaces_, 0);
    if (width <= width_) {
      line_.width = line_.full_width += static_cast<int>(width);
      return to;
    }
    for (int column = from; column < to; ++column) {
      const int more = widths_[column - origin_];
      if (line_.full_width + more > width_ && line_.full_width > 0) EndLine(column);
      line_.width = line_.full_width += more;
    }
    return to;
  }

  void EndLine(int end) {
    line_.end = end;
    paragraph_.lines.push_back(line_);
    unsigned style = line_.static_style;
    if (measure_.Fonts().static_format) style ^= StylesToggledBy(text_.substr(line_.start, end - line_.start));
    line_ = {.start = end, .justify_from = end, .static_style = style};
    waiting_spaces_ = 0;
  }

  ParagraphRecord& paragraph_;
  std::string_view text_;
  const TextMeasure& measure_;
  int width_;
  int origin_ = 0;
  std::vector<short> widths_;  // from origin_ on
  DisplayLineRecord line_;
  int waiting_spaces_ = 0;  // they can be widened once a word follows them on the line
};

}  // namespace

void BreakIntoLines(ParagraphRecord& paragraph, const TextMeasure& measure, int width) {
  LineBreaker(paragraph, measure, width).Run();
}

}  // namespace quillbox::memo
