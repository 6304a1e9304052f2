// Dragging one control of the program over others.
#include "platform/ui/src/control_access.h"

namespace quillbox {
namespace {

struct Drag {
  TRef<TControl> source;
  TPoint start;
  bool moving = false;  // far enough from the start
  TRef<TControl> over;
  bool accepted = false;
};
std::optional<Drag> g_drag;

void ShowDragCursor(TCursor cursor) {
  if (Screen().GetCursor() != cursor) Screen().SetCursor(cursor);
}

}  // namespace

void TControl::BeginDrag(bool immediate) {
  g_drag = Drag{TRef<TControl>(this), GetCursorPos(), immediate, {}, false};
  pressed_here_ = false;
  if (immediate && OnStartDrag) OnStartDrag(this);
}

TObject* TControl::Dragging() { return g_drag && g_drag->moving ? g_drag->source.Get() : nullptr; }

bool ControlAccess::DragMoved() {
  // One that has not begun ends with the button, whose release may have gone to a list that has opened.
  if (g_drag && !g_drag->moving && !ButtonHeld(CurrentShift())) g_drag.reset();
  if (!g_drag) return false;
  const TPoint now = GetCursorPos();
  const TPoint way = now - g_drag->start;
  if (!g_drag->moving && std::max(std::abs(way.x), std::abs(way.y)) > SystemMetrics::drag_distance) {
    g_drag->moving = true;
    if (g_drag->source && g_drag->source->OnStartDrag) g_drag->source->OnStartDrag(g_drag->source.Get());
    if (!g_drag) return true;
  }
  if (!g_drag->moving || !g_drag->source) return g_drag->moving;
  TControl* target = Screen().ControlAt(now);
  bool accept = false;
  g_drag->over = target;
  if (target) {
    const TPoint p = target->ScreenToClient(now);
    target->DragOver(g_drag->source.Get(), p.x, p.y, accept);
  }
  if (!g_drag) return true;
  g_drag->accepted = accept;
  ShowDragCursor(accept && g_drag->source ? g_drag->source->DragCursor : crNoDrop);
  return true;
}

bool ControlAccess::DragEnded(bool drop) {
  if (!g_drag) return false;
  const Drag drag = *std::exchange(g_drag, std::nullopt);
  if (!drag.moving) return false;  // it was a click
  ShowDragCursor(crDefault);
  capture = nullptr;
  if (drag.source) drag.source->pressed_here_ = false;
  if (drop && drag.accepted && drag.over && drag.source) {
    const TPoint p = drag.over->ScreenToClient(GetCursorPos());
    drag.over->DragDrop(drag.source.Get(), p.x, p.y);
  }
  if (drag.source && drag.source->OnEndDrag) drag.source->OnEndDrag(drag.source.Get());
  return true;
}

}  // namespace quillbox
