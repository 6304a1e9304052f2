#include "controls/memo/layout/placed_line.h"

#include <algorithm>

#include "controls/memo/layout/line_breaker.h"

namespace quillbox::memo {
namespace {

// Shares the free pixels of a justified line out among its spaces, the odd ones evenly.
class SpaceWidener {
 public:
  SpaceWidener(int free, int spaces) : spaces_(spaces), left_(spaces) {
    if (spaces == 0) return;
    each_ = free / spaces;
    odd_ = free % spaces;
    gathered_ = odd_ / 2;
  }
  int Next() {
    if (left_ == 0) return 0;
    --left_;
    gathered_ += odd_;
    if (gathered_ < spaces_) return each_;
    gathered_ -= spaces_;
    return each_ + 1;
  }

 private:
  int spaces_, left_;
  int each_ = 0, odd_ = 0, gathered_ = 0;
};

}  // namespace

PlacedLine::PlacedLine(const ParagraphRecord& paragraph, int line, const TextMeasure& measure, const LineRoom& room)
    : paragraph_(paragraph),
      line_(paragraph.lines[line]),
      runs_(RunsOf(paragraph, line_.start, line_.end, line_.static_style, measure.Fonts())) {
  const int free = room.right - room.left - line_.width;
  const bool justified = room.justified && line_.justify_from < line_.end;
  SpaceWidener widener(free, justified && free > 0 ? line_.expandable_spaces : 0);
  int origin = room.left;
  if (!justified && room.place == LineRoom::Place::Right) origin += free;
  if (!justified && room.place == LineRoom::Place::Centre) origin += free / 2;

  int x = 0;
  edges_.reserve(line_.end - line_.start + 1);
  for (const TextRun& run : runs_) {
    const FontMetrics& metrics = measure.MetricsOf(run.style);
    for (int column = run.from; column < run.to; ++column) {
      const char c = paragraph.text[column];
      edges_.push_back(origin + x);
      if (run.kind == TextRun::Kind::Tab) x = measure.BehindTab(x);
      if (run.kind == TextRun::Kind::Text) x += metrics.widths[static_cast<unsigned char>(c)];
      if (c == ' ' && column >= line_.justify_from) x += widener.Next();
      x = std::min(x, kWidestLine);
    }
  }
  edges_.push_back(origin + x);
}

int PlacedLine::DrawnEnd() const {
  int end = line_.end;
  while (!EndsParagraph() && end > line_.start && paragraph_.text[end - 1] == ' ') --end;
  return end;
}

int PlacedLine::X(int column) const { return edges_[std::clamp(column, line_.start, line_.end) - line_.start]; }

int PlacedLine::ColumnUnder(int x) const {
  return line_.start + static_cast<int>(std::upper_bound(edges_.begin() + 1, edges_.end(), x) - edges_.begin() - 1);
}

int PlacedLine::ColumnAt(int x) const {
  const int column = ColumnUnder(x);
  return column < line_.end && x - X(column) >= X(column + 1) - x ? column + 1 : column;
}

}  // namespace quillbox::memo
