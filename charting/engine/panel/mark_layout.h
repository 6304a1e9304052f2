#pragma once

#include "charting/engine/drawing/stage.h"

namespace quillbox::chart {

// Places and draws the marks of all series of a chart. Each mark takes the first free one of several
// places around its point, or else the one that covers least; none is left out unless its series says so.
class MarkLayout {
 public:
  struct Options {
    bool hold_places = false;     // those of the last drawing, as long as the points are as many
    bool note_positions = false;  // in the series' marks, for the mouse
  };
  void Draw(Stage& stage, const std::vector<TChartSeries*>& all, const Rect& whole, Options options);

 private:
  std::vector<unsigned char> places_;  // for every point of every series with marks
};

}  // namespace quillbox::chart
