#pragma once

#include "analysis_windows/maps/view_turner.h"
#include "platform/ui/std_controls.h"

namespace quillbox::chart {
class TChart;
}

namespace quillbox::maps {

// Lets the user turn a 3-D chart with the mouse, and lets the chart rock while it is seen.
// Takes the chart's OnMouseDown, OnMouseMove and OnMouseUp; the chart owns it:
//   turner_ = new MapTurner(*chart);
class MapTurner : public TComponent {
 public:
  explicit MapTurner(chart::TChart& chart);

  void SetRotateMode(bool on);  // on at first; also sets the chart's cursor
  void UseMouse(bool to_turn, bool to_zoom);
  void SetRocking(bool on);  // a step every 100 ms, except during a drag
  void Tick();               // one such step
  // Without them the chart lies on white; with them it has its own ground again, or the one chosen meanwhile.
  void ShowWalls(bool shown);

 private:
  ViewAngles View() const;
  void SetView(ViewAngles view);

  chart::TChart& chart_;
  TTimer* timer_;
  ViewTurner turner_;
  bool rotate_mode_ = false;
  TColor ground_;  // with walls
};

}  // namespace quillbox::maps
