#pragma once

#include <map>

#include "charting/engine/drawing/stage.h"
#include "charting/engine/panel/label_search.h"

namespace quillbox::chart {

struct KeptPlace {
  std::string text;
  LabelPlace place;
};

// Places and draws the marks of all series of a chart. Marks that stand on their points do so as long as there is
// room for all of them; else every point gets a dot and its mark stands beside it.
class MarkLayout {
 public:
  struct Options {
    bool hold_places = false;     // those of the last drawing, as long as the points are the same
    bool note_positions = false;  // in the series' marks, for the mouse
    std::vector<Rect> taken;      // by other texts
  };
  void Draw(Stage& stage, const std::vector<TChartSeries*>& all, const Rect& whole, const Options& options);
  // How many marks of each series found no room in the last drawing.
  using LeftOutOfSeries = std::map<const TChartSeries*, int>;
  const LeftOutOfSeries& LeftOut() const { return left_out_; }

 private:
  std::vector<KeptPlace> kept_;  // for every point of every series with marks
  bool dotted_ = false;
  LeftOutOfSeries left_out_;
  LabelSearch search_;
};

}  // namespace quillbox::chart
