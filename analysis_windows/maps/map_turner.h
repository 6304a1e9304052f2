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

  bool GetRotateMode() const { return rotate_mode_; }
  void SetRotateMode(bool on);  // on at first; also sets the chart's cursor
  void SetRocking(bool on);     // a step every 100 ms, except during a drag
  void Tick();                  // one such step

 private:
  ViewAngles View() const;
  void SetView(ViewAngles view);

  chart::TChart& chart_;
  TTimer* timer_;
  ViewTurner turner_;
  bool rotate_mode_ = false;
};

}  // namespace quillbox::maps
