#include "platform/ui/src/control_access.h"

namespace quillbox {
namespace {

struct Painting {
  const TControl* control;
  TCanvas* canvas;
};
std::vector<Painting> g_painting;  // innermost last

// While it lives, Canvas() of `control` draws.
class PaintScope {
 public:
  PaintScope(const TControl& control, TCanvas& canvas) {
    g_painting.push_back({&control, &canvas});
    canvas.Font().Assign(control.Font());
    canvas.Pen().Assign(TPen());
    canvas.Brush().SetBitmap(nullptr);
    canvas.Brush().SetColor(control.GetColor());
  }
  ~PaintScope() { g_painting.pop_back(); }
};

}  // namespace

TCanvas& ControlAccess::CanvasOf(TControl& control) {
  if (!g_painting.empty() && g_painting.back().control == &control) return *g_painting.back().canvas;
  TCanvas& canvas = MeasuringCanvas();
  static const TControl* last = nullptr;
  if (last != &control) canvas.Font().Assign(control.Font());
  last = &control;
  return canvas;
}

bool ControlAccess::HasGraphicChildren(const TWinControl& control) {
  for (const TControl* child : control.controls_)
    if (child->visible_ && dynamic_cast<const TGraphicControl*>(child)) return true;
  return false;
}

void ControlAccess::PaintAll(TWinControl& control, TCanvas& canvas) {
  {
    SavedCanvas saved(canvas);
    PaintScope scope(control, canvas);
    control.PaintBackground(canvas);
  }
  {
    SavedCanvas saved(canvas);
    PaintScope scope(control, canvas);
    control.PaintWindow(canvas);
  }
  const TRect clip = canvas.ClipRect();
  const auto children = control.controls_;
  for (TControl* child : children) {
    auto* graphic = dynamic_cast<TGraphicControl*>(child);
    if (!graphic || !graphic->visible_ || graphic->bounds_.Intersected(clip).Empty()) continue;
    SavedCanvas saved(canvas);
    canvas.IntersectClipRect(graphic->bounds_);
    const TPoint origin = canvas.GetOrigin();
    canvas.SetOrigin(origin.x + graphic->GetLeft(), origin.y + graphic->GetTop());
    PaintScope scope(*graphic, canvas);
    graphic->Paint();
  }
}

void ControlAccess::PaintNow(TWinControl& control) {
  QWidget* widget = Widget(control);
  if (!widget || !widget->isVisible() || !g_painting.empty()) return;
  // Only regions that were marked are drawn.
  Guarded([&] { QCoreApplication::sendPostedEvents(widget->window(), QEvent::UpdateRequest); });
}

}  // namespace quillbox
