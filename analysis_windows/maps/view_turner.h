#pragma once

#include "platform/base/geometry.h"
#include "platform/base/numbers.h"

namespace quillbox::maps {

struct ViewAngles {
  int rotation = 0;
  int elevation = 0;
  friend bool operator==(const ViewAngles&, const ViewAngles&) = default;
};

// The arithmetic of turning a 3-D view with the mouse and of letting it rock. Each call
// is told the view's angles, or answers with the new ones. MapTurner puts it on a chart.
class ViewTurner {
 public:
  ViewTurner() { random_.Randomize(); }

  // A drag across the whole chart turns by 100 degrees.
  void BeginDrag(TPoint pointer, ViewAngles view);
  ViewAngles DragTo(TPoint pointer, TSize chart) const;
  void EndDrag(ViewAngles view);  // rocking goes on around this view
  bool Dragging() const { return dragging_; }

  // Each step turns by one degree in both directions, up to 25 from the view at the
  // start; passing that view, the direction is drawn anew.
  void StartRocking(ViewAngles view);
  ViewAngles Rock();

 private:
  struct Swing {
    int offset = 0;
    bool up = false;
  };
  void Step(Swing& swing, int amplitude);

  RandomGenerator random_;
  ViewAngles base_;
  TPoint drag_start_;
  bool dragging_ = false;
  Swing rotation_, elevation_;
  bool first_swing_ = true;
};

}  // namespace quillbox::maps
