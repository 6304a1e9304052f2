#pragma once

#include <optional>

#include "controls/memo/layout/placed_line.h"
#include "platform/ui/graphics.h"

namespace quillbox::memo {

class TKeywordMemo;

// Draws the text of display lines in a memo's fonts and colours, on any canvas.
class LinePainter {
 public:
  // `measure` has the sizes of the fonts on that canvas.
  LinePainter(TCanvas& canvas, TKeywordMemo& memo, const TextMeasure& measure, int line_height);

  // With `only_color` all text has that colour and no ground.
  void Paint(const PlacedLine& line, int top, std::optional<TColor> only_color = {});
  void PaintPlain(int x, int top, std::string_view text);
  void Fill(const TRect& rect, TColor color);

 private:
  void UseFont(unsigned style, TColor color);
  void PaintText(const PlacedLine& line, int from, int to, int top, unsigned style);
  void PaintZigzag(int left, int right, int top);

  TCanvas& canvas_;
  TKeywordMemo& memo_;
  const TextMeasure& measure_;
  int line_height_;
  int baseline_;
};

}  // namespace quillbox::memo
