#include "platform/ui/src/windows/form_host.h"

#include <algorithm>

#include "platform/ui/src/dialogs/dialog_place.h"
#include "platform/ui/src/look/look.h"

namespace quillbox {

int FormHost::MenuHeight() const { return bar_ && bar_->isVisibleTo(this) ? bar_->sizeHint().height() : 0; }

void FormHost::SetMenuBar(QMenuBar* bar) {
  delete bar_;
  bar_ = bar;
  if (!bar) return;
  bar->setParent(this);
  bar->setGeometry(0, 0, width(), bar->sizeHint().height());
  bar->show();
}

void FormHost::MeasureBorder() {
  if (!isVisible() || isMaximized() || isMinimized() || isFullScreen()) return;
  const QRect frame = frameGeometry(), inner = geometry();
  border_ = {inner.left() - frame.left(), inner.top() - frame.top(), frame.right() - inner.right(),
             frame.bottom() - inner.bottom()};
}

QRect FormHost::NormalFrame() const {
  const bool normal = !isMaximized() && !isMinimized() && !isFullScreen();
  return normal ? frameGeometry() : normalGeometry() + border_;
}

// ---- Scrolling ----

void FormHost::PlaceContent(TRect& area) {
  constexpr int kBar = SystemMetrics::scroll_bar_width;
  if (windowFlags().testFlag(Qt::FramelessWindowHint) || area.Empty()) return;
  const TSize least = ControlAccess::LeastSize(*form());
  const bool down = least.cy > area.Height() - (least.cx > area.Width() ? kBar : 0);
  const bool across = least.cx > area.Width() - (down ? kBar : 0);
  TRect room = area;
  if (down) room.right -= kBar;
  if (across) room.bottom -= kBar;
  const int left = room.left - PlaceBar(false, across ? least.cx : 0, room);
  const int top = room.top - PlaceBar(true, down ? least.cy : 0, room);
  area = TRect::Sized(left, top, std::max(room.Width(), least.cx), std::max(room.Height(), least.cy));
}

// How far the content is scrolled. No content: all of it is seen.
int FormHost::PlaceBar(bool vertical, int content, const TRect& room) {
  QScrollBar*& bar = bars_[vertical];
  if (!bar && content == 0) return 0;
  if (!bar) {
    bar = new QScrollBar(vertical ? Qt::Vertical : Qt::Horizontal, this);
    bar->setFocusPolicy(Qt::NoFocus);
    bar->setSingleStep(ControlHeight(form()->Font()));
    connect(bar, &QScrollBar::valueChanged, this, [this] {
      if (control) Guarded([this] { control->Realign(); });
    });
  }
  const QSignalBlocker quiet(bar);
  const int seen = vertical ? room.Height() : room.Width();
  bar->setRange(0, std::max(0, content - seen));
  bar->setPageStep(seen);
  const QRect place = ToQRect(room).translated(ClientOffset());
  constexpr int kBar = SystemMetrics::scroll_bar_width;
  bar->setGeometry(vertical ? QRect(place.right() + 1, place.top(), kBar, place.height())
                            : QRect(place.left(), place.bottom() + 1, place.width(), kBar));
  bar->setVisible(content > 0);
  bar->raise();
  return bar->value();
}

void FormHost::ScrollTo(const TWinControl& control) {
  TPoint at;
  for (const TControl* c = &control; c && c != this->control; c = c->GetParent())
    at = at + c->BoundsRect().TopLeft();
  const auto follow = [](QScrollBar* bar, int begin, int size) {
    if (!bar || bar->isHidden()) return;
    const int beyond = begin + std::min(size, bar->pageStep()) - bar->pageStep();
    bar->setValue(bar->value() + (begin < 0 ? begin : std::max(0, beyond)));
  };
  follow(bars_[0], at.x, control.GetWidth());
  follow(bars_[1], at.y, control.GetHeight());
}

void FormHost::ScrollByWheel(int delta) {
  constexpr int kNotch = 120;
  if (bars_[1])
    bars_[1]->setValue(bars_[1]->value() - delta * SystemMetrics::wheel_lines * bars_[1]->singleStep() / kNotch);
}

bool FormHost::HasDialog() const {
  return std::ranges::any_of(QApplication::topLevelWidgets(), [this](const QWidget* window) {
    return window != this && window->isVisible() && BelongsTo(*window, *this);
  });
}

bool FormHost::event(QEvent* event) {
  const bool last = event->type() == QEvent::DeferredDelete;
  const bool result = HostWidget::event(event);
  if (last) return result;  // this is gone
  if (!control || !isWindow()) return result;
  switch (event->type()) {
    case QEvent::WindowActivate:
    case QEvent::WindowDeactivate:
      MeasureBorder();
      // The toolkit gives it the keyboard when a window behind it is clicked, which may then hide it from its own
      // dialog. On the way to another program it may have it for a moment, too: Xfwm would lead her back. A dialog
      // that opens meanwhile is in front, and would lose the keyboard.
      if (event->type() == QEvent::WindowActivate && form()->IsModal() && HasDialog())
        QTimer::singleShot(250, this, [this] {
          if (isActiveWindow()) raise();
        });
      Guarded([&] {
        const auto life = control->Life();
        ControlAccess::SettleFrame(*form());
        if (!life.expired()) ControlAccess::FormActivated(*form(), event->type() == QEvent::WindowActivate);
      });
      break;
    case QEvent::WindowStateChange:
      ControlAccess::FormStateChanged(*form(), isMinimized()   ? wsMinimized
                                               : isMaximized() ? wsMaximized
                                                               : wsNormal);
      // The border of a window that is no longer maximised is known a little later.
      QTimer::singleShot(100, this, [this] {
        if (control) Guarded([this] { ControlAccess::SettleFrame(*form()); });
      });
      break;
    default: break;
  }
  return result;
}

void FormHost::resizeEvent(QResizeEvent* event) {
  if (bar_) bar_->setGeometry(0, 0, width(), bar_->sizeHint().height());
  if (!control || !isWindow()) return;
  MeasureBorder();
  Guarded([&] {
    TForm& form = *this->form();
    const TRect now = TRect::Sized(form.GetLeft(), form.GetTop(), width(), height());
    if (now == form.BoundsRect()) return;
    ControlAccess::FormSized(form);
    ControlAccess::AdoptBounds(form, now);
  });
}

void FormHost::moveEvent(QMoveEvent* event) {
  if (!control || !isWindow() || !isVisible()) return;
  MeasureBorder();
  Guarded([&] {
    TForm& form = *this->form();
    const TRect now = TRect::Sized(x(), y(), form.GetWidth(), form.GetHeight());
    if (now != form.BoundsRect()) ControlAccess::AdoptBounds(form, now);
  });
}

void FormHost::showEvent(QShowEvent*) {
  if (control && !isWindow()) Guarded([this] { ControlAccess::Reveal(*form()); });
}

void FormHost::closeEvent(QCloseEvent* event) {
  event->ignore();  // the form decides what closing means
  if (control) Guarded([&] { form()->Close(); });
}

}  // namespace quillbox
