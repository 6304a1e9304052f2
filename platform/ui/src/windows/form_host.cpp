#include "platform/ui/src/windows/form_host.h"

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

bool FormHost::event(QEvent* event) {
  const bool last = event->type() == QEvent::DeferredDelete;
  const bool result = HostWidget::event(event);
  if (last) return result;  // this is gone
  if (!control || !isWindow()) return result;
  switch (event->type()) {
    case QEvent::WindowActivate:
    case QEvent::WindowDeactivate:
      MeasureBorder();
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
    const auto life = form.Life();
    ControlAccess::AdoptBounds(form, now);
    if (!life.expired()) ControlAccess::TellForm(form, TForm::Change::Resize);
  });
}

void FormHost::moveEvent(QMoveEvent* event) {
  if (!control || !isWindow() || !isVisible()) return;
  MeasureBorder();
  Guarded([&] {
    TForm& form = *this->form();
    const TRect now = TRect::Sized(x(), y(), form.GetWidth(), form.GetHeight());
    if (now == form.BoundsRect()) return;
    ControlAccess::AdoptBounds(form, now);
    ControlAccess::TellForm(form, TForm::Change::Move);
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
