#pragma once

#include <vector>

#include "controls/memo/layout/text_measure.h"

namespace quillbox::memo {

// The room of a line, and how the line stands in it.
struct LineRoom {
  enum class Place { Left, Right, Centre };
  int left = 0;
  int right = 0;
  Place place = Place::Left;
  bool justified = false;
};

// One display line with the x of each of its characters. Screen, printer, caret and mouse all ask here.
class PlacedLine {
 public:
  PlacedLine(const ParagraphRecord& paragraph, int line, const TextMeasure& measure, const LineRoom& room);

  const ParagraphRecord& Paragraph() const { return paragraph_; }
  int Start() const { return line_.start; }
  int End() const { return line_.end; }
  bool EndsParagraph() const { return line_.end == paragraph_.Length(); }
  int DrawnEnd() const;  // without the spaces at which it was wrapped
  const std::vector<TextRun>& Runs() const { return runs_; }

  int X(int column) const;       // of its left edge; the line's ends for columns outside
  int ColumnAt(int x) const;     // the nearest gap between characters
  int ColumnUnder(int x) const;  // the character itself; the line's end beyond it

 private:
  const ParagraphRecord& paragraph_;
  DisplayLineRecord line_;
  std::vector<TextRun> runs_;
  std::vector<int> edges_;  // one more than characters
};

}  // namespace quillbox::memo
