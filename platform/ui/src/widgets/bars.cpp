#include "platform/ui/src/control_access.h"
#include "platform/ui/src/look/look.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

// ---- Scroll bar ----

TScrollBar::TScrollBar(TComponent* owner, bool vertical) : TWinControl(owner), vertical_(vertical) {}

NativeWidget* TScrollBar::CreateNative(NativeWidget* parent) {
  auto* bar = new Wrapped<QScrollBar>(*this, vertical_ ? Qt::Vertical : Qt::Horizontal, ToWidget(parent));
  bar->setRange(min_, std::max(min_, max_ - page_ + 1));
  bar->setPageStep(page_);
  bar->setSingleStep(LineSize);
  bar->setValue(position_);
  QObject::connect(bar, &QScrollBar::valueChanged, bar, [this](int value) {
    if (value == position_) return;
    position_ = value;
    Guarded([this] {
      if (OnChange) OnChange(this);
    });
  });
  return ToNative(bar);
}

void TScrollBar::SetParams(int position, int min, int max, int page) {
  min_ = min;
  max_ = max;
  page_ = std::max(1, page);
  if (HandleAllocated()) {
    auto* bar = static_cast<QScrollBar*>(ToWidget(Native()));
    const QSignalBlocker quiet(bar);
    bar->setRange(min_, std::max(min_, max_ - page_ + 1));
    bar->setPageStep(page_);
    bar->setSingleStep(LineSize);
  }
  SetPosition(position);
}

void TScrollBar::SetPosition(int position) {
  position = std::clamp(position, min_, std::max(min_, max_));
  const bool changed = position != position_;
  position_ = position;
  if (HandleAllocated()) {
    auto* bar = static_cast<QScrollBar*>(ToWidget(Native()));
    const QSignalBlocker quiet(bar);
    bar->setValue(position);
  }
  if (changed && OnChange) OnChange(this);
}

TSize TScrollBar::PreferredSize() {
  const int width = SystemMetrics::scroll_bar_width;
  return vertical_ ? TSize{width, 100} : TSize{100, width};
}

// ---- Track bar ----

TTrackBar::TTrackBar(TComponent* owner, int min, int max)
    : TWinControl(owner), min_(min), max_(max), position_(min) {
  SetTabStop(true);
}

NativeWidget* TTrackBar::CreateNative(NativeWidget* parent) {
  auto* bar = new Wrapped<QSlider>(*this, Qt::Horizontal, ToWidget(parent));
  bar->setRange(min_, max_);
  bar->setSingleStep(LineSize);
  bar->setPageStep(std::max(1, (max_ - min_) / 5));
  bar->setTickInterval(Frequency);
  bar->setTickPosition(Frequency > 0 ? QSlider::TicksBelow : QSlider::NoTicks);
  bar->setValue(position_);
  QObject::connect(bar, &QSlider::valueChanged, bar, [this](int value) {
    if (value == position_) return;
    position_ = value;
    Guarded([this] {
      if (OnChange) OnChange(this);
    });
  });
  return ToNative(bar);
}

void TTrackBar::SetPosition(int position) {
  position = std::clamp(position, min_, max_);
  if (position == position_) return;
  position_ = position;
  if (HandleAllocated()) static_cast<QSlider*>(ToWidget(Native()))->setValue(position);
  if (OnChange && !Loading()) OnChange(this);
}

TSize TTrackBar::PreferredSize() { return {150, ControlHeight(Font()) + 4}; }

}  // namespace quillbox
