// How sizes are asked for and when controls are placed again.
#include <algorithm>

#include "platform/ui/layout.h"
#include "platform/ui/src/control_access.h"

namespace quillbox {
namespace {

TSize Limited(TSize size, TSize least, TSize most) {
  if (most.cx > 0) size.cx = std::min(size.cx, most.cx);
  if (most.cy > 0) size.cy = std::min(size.cy, most.cy);
  return {std::max(size.cx, least.cx), std::max(size.cy, least.cy)};
}

int g_placing = 0;
std::vector<TRef<TControl>> g_sized;

// A box on anything but a box fills it.
TAlign AlignOf(const TControl& control) {
  const bool box = dynamic_cast<const TBox*>(&control) != nullptr;
  return control.GetAlign() == alNone && box ? alClient : control.GetAlign();
}

}  // namespace

TSize ControlAccess::WantedSize(TControl& control) {
  auto* window = dynamic_cast<TWinControl*>(&control);
  const bool keeps = window && !window->controls_.empty();
  TSize size = keeps && window->preferred_ ? *window->preferred_ : control.PreferredSize();
  if (keeps) window->preferred_ = size;
  if (control.set_size_.cx > 0) size.cx = control.set_size_.cx;
  if (control.set_size_.cy > 0) size.cy = control.set_size_.cy;
  return Limited(size, control.min_size_, control.max_size_);
}

TSize ControlAccess::LeastSize(TControl& control) {
  auto* window = dynamic_cast<TWinControl*>(&control);
  const bool keeps = window && !window->controls_.empty();
  const TSize size = keeps && window->least_ ? *window->least_ : control.MinimumSize();
  if (keeps) window->least_ = size;
  return Limited(size, control.min_size_, control.max_size_);
}

int ControlAccess::HeightIn(TControl& control, int width) {
  if (control.set_size_.cy > 0) return WantedSize(control).cy;
  return Limited({0, control.HeightFor(width)}, control.min_size_, control.max_size_).cy;
}

int ControlAccess::Borders(const TWinControl& control) {
  const auto* custom = dynamic_cast<const TCustomControl*>(&control);
  return custom && custom->GetBorderStyle() == bsSingle ? 2 * SystemMetrics::border : 0;
}

std::vector<TControl*> ControlAccess::AllInOrder(const TWinControl& parent) {
  std::vector<TControl*> all = parent.controls_;
  std::stable_sort(all.begin(), all.end(),
                   [](const TControl* a, const TControl* b) { return a->order_ < b->order_; });
  return all;
}

std::vector<TControl*> ControlAccess::InOrder(const TWinControl& parent) {
  std::vector<TControl*> all = AllInOrder(parent);
  std::erase_if(all, [](const TControl* c) { return !c->visible_; });
  return all;
}

// Something inside `parent` needs another size than before. A window that is seen is
// laid out at once, one that is not when it is shown.
void ControlAccess::ContentChanged(TWinControl& parent) {
  TWinControl* top = &parent;
  bool busy = false;
  for (TWinControl* c = &parent; c; c = c->parent_) {
    c->layout_stale_ = true;
    c->preferred_ = c->least_ = std::nullopt;
    busy |= c->align_disabled_ > 0 || c->aligning_ || c->BeingDestroyed();
    top = c;
  }
  auto* form = dynamic_cast<TForm*>(top);
  if (busy || !form || !FormShown(*form)) return;
  const auto life = form->Life();
  FitForm(*form);
  if (!life.expired()) FlushLayout(*form);
}

void ControlAccess::FlushLayout(TWinControl& control) {
  const auto life = control.Life();
  // Wrapped texts may ask for more height once they know their width.
  for (int round = 0; round < 3 && control.layout_stale_; ++round) {
    control.Realign();
    if (life.expired()) return;
    const auto children = control.controls_;
    for (TControl* child : children) {
      auto* window = dynamic_cast<TWinControl*>(child);
      if (window && window->visible_ && window->layout_stale_) FlushLayout(*window);
      if (life.expired()) return;
    }
  }
}

ControlAccess::LayoutScope::LayoutScope() { ++g_placing; }

ControlAccess::LayoutScope::~LayoutScope() noexcept(false) {
  if (--g_placing > 0) return;
  std::exception_ptr first;
  for (const TRef<TControl>& control : std::exchange(g_sized, {})) {
    try {
      if (!control) continue;
      Hooked(*control, {EventKind::Resize}, [&] {
        if (auto* window = dynamic_cast<TWinControl*>(control.Get())) window->WMSize();
        if (control) control->Resize();
      });
    } catch (...) {
      if (!first) first = std::current_exception();
    }
  }
  if (first && std::uncaught_exceptions() == 0) std::rethrow_exception(first);
}

void ControlAccess::Sized(TControl& control) {
  const LayoutScope scope;
  if (std::find(g_sized.begin(), g_sized.end(), &control) == g_sized.end()) g_sized.push_back(&control);
  auto* window = dynamic_cast<TWinControl*>(&control);
  if (window && !window->controls_.empty()) window->Realign();
}

// ---- Children of anything but a box: by alignment, in the order in which they came ----

void TWinControl::AlignControls(TRect& rect) {
  const std::vector<TControl*> children = ControlAccess::InOrder(*this);
  for (const TAlign side : {alTop, alBottom, alLeft, alRight, alClient}) {
    for (TControl* child : children) {
      if (AlignOf(*child) != side) continue;
      const TSize wanted = ControlAccess::WantedSize(*child);
      TRect place = rect;
      switch (side) {
        case alTop:
        case alBottom: {
          const int height = ControlAccess::HeightIn(*child, rect.Width());
          if (side == alTop)
            place.bottom = rect.top = rect.top + height;
          else
            place.top = rect.bottom = rect.bottom - height;
          break;
        }
        case alLeft: place.right = rect.left = rect.left + wanted.cx; break;
        case alRight: place.left = rect.right = rect.right - wanted.cx; break;
        default: break;
      }
      child->SetBounds(place.left, place.top, std::max(0, place.Width()), std::max(0, place.Height()));
    }
  }
  for (TControl* child : children) {
    if (AlignOf(*child) != alNone) continue;
    const TSize wanted = ControlAccess::WantedSize(*child);
    child->SetBounds(child->GetLeft(), child->GetTop(), wanted.cx, wanted.cy);
  }
}

namespace {

TSize MeasureAligned(TWinControl& parent, bool least) {
  const int borders = ControlAccess::Borders(parent);
  const std::vector<TControl*> children = ControlAccess::InOrder(parent);
  TSize size;
  const auto of = [&](TControl* c) { return least ? ControlAccess::LeastSize(*c) : ControlAccess::WantedSize(*c); };
  for (TControl* child : children) {  // the middle
    const TAlign align = AlignOf(*child);
    if (align != alClient && align != alNone) continue;
    const TSize s = of(child);
    const TPoint at = align == alNone && !least ? child->BoundsRect().TopLeft() : TPoint();
    size = {std::max(size.cx, at.x + s.cx), std::max(size.cy, at.y + s.cy)};
  }
  for (TControl* child : children) {
    if (AlignOf(*child) != alLeft && AlignOf(*child) != alRight) continue;
    const TSize s = of(child);
    size = {size.cx + s.cx, std::max(size.cy, s.cy)};
  }
  for (TControl* child : children) {
    if (AlignOf(*child) != alTop && AlignOf(*child) != alBottom) continue;
    const TSize s = of(child);
    size = {std::max(size.cx, s.cx), size.cy + s.cy};
  }
  return {size.cx + borders, size.cy + borders};
}

}  // namespace

TSize TWinControl::PreferredSize() {
  return controls_.empty() ? TControl::PreferredSize() : MeasureAligned(*this, false);
}

TSize TWinControl::MinimumSize() {
  return controls_.empty() ? TControl::MinimumSize() : MeasureAligned(*this, true);
}

}  // namespace quillbox
