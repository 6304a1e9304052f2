#include "platform/ui/src/bridge.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

struct TTimer::Impl {
  QTimer timer;
};

TTimer::TTimer(TComponent* owner, int interval)
    : TComponent(owner), impl_(std::make_unique<Impl>()), interval_(interval) {
  QObject::connect(&impl_->timer, &QTimer::timeout, [this] {
    Guarded([this] {
      if (OnTimer) OnTimer(this);
    });
  });
}

TTimer::~TTimer() = default;

void TTimer::SetEnabled(bool on) {
  enabled_ = on;
  Restart();
}

void TTimer::SetInterval(int milliseconds) {
  interval_ = milliseconds;
  Restart();
}

void TTimer::Restart() {
  if (enabled_ && interval_ > 0)
    impl_->timer.start(interval_);
  else
    impl_->timer.stop();
}

}  // namespace quillbox
