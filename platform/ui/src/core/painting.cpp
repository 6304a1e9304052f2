#include <algorithm>
#include <list>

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
    canvas.FixClip();
    canvas.Brush().Assign(TBrush());
    canvas.Brush().SetColor(control.GetColor());
  }
  ~PaintScope() { g_painting.pop_back(); }
};

}  // namespace

// Outside the pass a control measures on a canvas of its own, whose font stays as it was
// set there. The last few are kept.
namespace {

struct Measuring {
  TRef<TControl> control;
  std::unique_ptr<TBitmap> pixel;  // too small to show anything
};
std::list<Measuring> g_measuring;  // last used first
constexpr size_t kMeasuringKept = 16;

// Such strokes reach nothing. Without a display, which is how tests run, that is a fault;
// a user at least gets the control painted again.
void DrawnOutsidePaint(TControl* control) {
  if (!control) return;
  if (QGuiApplication::platformName() == QLatin1String("offscreen"))
    throw EInvalidOperation(control->ClassName() +
                            std::string(" draws outside Paint; call Invalidate in its place"));
  control->Invalidate();
}

std::list<Measuring>::iterator FindMeasuring(const TControl& control) {
  return std::find_if(g_measuring.begin(), g_measuring.end(),
                      [&](const Measuring& m) { return m.control == &control; });
}

}  // namespace

TCanvas& ControlAccess::CanvasOf(TControl& control) {
  if (!g_painting.empty() && g_painting.back().control == &control) return *g_painting.back().canvas;
  const auto known = FindMeasuring(control);
  if (known != g_measuring.end()) {
    g_measuring.splice(g_measuring.begin(), g_measuring, known);
  } else {
    g_measuring.push_front({TRef<TControl>(&control), std::make_unique<TBitmap>(1, 1)});
    TBitmap& pixel = *g_measuring.front().pixel;
    pixel.Canvas().Font().Assign(control.Font());
    pixel.OnChange = [owner = TRef<TControl>(&control)](TObject*) { DrawnOutsidePaint(owner.Get()); };
    if (g_measuring.size() > kMeasuringKept) g_measuring.pop_back();
  }
  return g_measuring.front().pixel->Canvas();
}

void ControlAccess::ForgetCanvas(const TControl& control) {
  const auto known = FindMeasuring(control);
  if (known != g_measuring.end()) g_measuring.erase(known);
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
    Hooked(control, {.kind = EventKind::PaintBackground, .canvas = &canvas},
           [&] { control.PaintBackground(canvas); });
  }
  {
    SavedCanvas saved(canvas);
    PaintScope scope(control, canvas);
    Hooked(control, {.kind = EventKind::Paint, .canvas = &canvas}, [&] { control.PaintWindow(canvas); });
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
    Hooked(*graphic, {.kind = EventKind::Paint, .canvas = &canvas}, [&] { graphic->Paint(); });
  }
}

void ControlAccess::PaintNow(TWinControl& control) {
  QWidget* widget = Widget(control);
  if (!widget || !widget->isVisible() || !g_painting.empty()) return;
  // Only regions that were marked are drawn.
  Guarded([&] { QCoreApplication::sendPostedEvents(widget->window(), QEvent::UpdateRequest); });
}

}  // namespace quillbox
