#pragma once

#include <chrono>
#include <optional>

#include "controls/memo/layout/line_breaker.h"
#include "controls/memo/marks/marker.h"
#include "controls/memo/text/text_streams.h"

namespace quillbox::memo {

// Marks paragraphs and breaks them into lines, always from the top down and only as far as
// somebody asks. So the numbers of all lines above those asked for are final.
class MemoLayout {
 public:
  MemoLayout(MemoText& text, Marker& marker) : text_(text), marker_(marker) {}

  // Until the first call nothing is measured, and each paragraph is one line. True when the
  // lines must be made again.
  bool SetMeasures(const MemoFonts& fonts, int width);
  const TextMeasure& Measure() const { return measure_; }

  void Through(int paragraph);
  void ThroughOffset(int offset) { Through(text_.PlaceOf(offset).paragraph); }
  void ThroughLine(int line);
  void All() { Through(text_.ParagraphCount() - 1); }
  void WorkFor(std::chrono::milliseconds time);

  int LongestLine();  // of those laid out, in pixels
  int PercentDone() const;
  bool Working() const { return working_; }
  PercentReport OnProgress;  // now and then during long work

 private:
  template <class Condition>
  void WorkWhile(const Condition& more);
  void FormatParagraph(int index);

  MemoText& text_;
  Marker& marker_;
  TextMeasure measure_;
  std::optional<int> width_;
  bool working_ = false;  // a highlighter that asks for lines gets them as they are
  std::optional<int> longest_;
  int shrinkings_seen_ = 0;
};

}  // namespace quillbox::memo
