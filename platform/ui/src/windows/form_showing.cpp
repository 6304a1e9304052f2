// Showing, running and closing windows.
#include "platform/ui/src/dialogs/dialog_place.h"
#include "platform/ui/src/events/focus.h"
#include "platform/ui/src/windows/form_host.h"

namespace quillbox {

void TForm::Show() {
  const auto life = Life();
  SetVisible(true);
  if (life.expired() || GetParent()) return;
  QWidget* widget = ControlAccess::Widget(*this);
  if (widget->isMinimized()) widget->showNormal();
  widget->raise();
  widget->activateWindow();
  if (!widget->isActiveWindow()) ControlAccess::coming = this;
}

void TForm::Hide() { SetVisible(false); }

void TForm::CMVisibleChanged() {
  if (GetVisible())
    ShowWindow();
  else
    HideWindow();
}

void TForm::ShowWindow() {
  const auto life = Life();
  if (GetParent()) {  // inside another window: seen when its place is
    if (GetParent()->HandleAllocated()) HandleNeeded();
    if (!life.expired()) TWinControl::CMVisibleChanged();
    return;
  }
  HandleNeeded();
  ControlAccess::FlushLayout(*this);
  FitToContent();
  try {
    DoShow();
  } catch (...) {
    if (!life.expired()) SetVisible(false);
    throw;
  }
  if (life.expired() || !GetVisible()) return;  // closed by its own handler
  ControlAccess::FlushLayout(*this);
  FitToContent();

  QWidget* widget = ControlAccess::Widget(*this);
  const QWidget* below = DialogOwner();
  if (!placed_ && (modal_ || position_ != poDefault)) {
    const TForm* owner = dynamic_cast<TForm*>(Owner());
    const QRect screen = widget->screen()->availableGeometry();
    QRect area = screen;
    const bool over_screen = position_ == poScreenCenter;
    if (!over_screen && owner && owner->HandleAllocated())
      area = ControlAccess::Widget(*owner)->frameGeometry();
    else if (!over_screen && below && below != widget)
      area = below->frameGeometry();
    const QPoint corner = area.center() - widget->rect().center();
    if (position_ != poDesigned) widget->move(WithinScreen(corner, widget->size(), screen));
  }
  // Modal windows and dialogs stay above the window that they belong to; others stand beside it.
  const bool belongs = below && below != widget && (modal_ || border_style_ != bsSizeable);
  widget->winId();
  widget->windowHandle()->setTransientParent(belongs ? below->windowHandle() : nullptr);
  shown_ = true;
  if (!widget->testAttribute(Qt::WA_ShowWithoutActivating)) ControlAccess::coming = this;
  if (window_state_ == wsMaximized)
    widget->showMaximized();
  else if (window_state_ == wsMinimized)
    widget->showMinimized();
  else
    widget->show();
  TWinControl* first = active_control_.Get();
  if (!first || !first->CanFocus()) first = FindNextControl(nullptr, true);
  if (first && first->CanFocus()) first->SetFocus();
}

// The toolkit shows the innermost first; forms hear of it from the outside in.
void ControlAccess::Reveal(TForm& form) {
  if (!form.GetParent() || std::exchange(form.revealing_, true)) return;
  const auto life = form.Life();
  for (TWinControl* holder = form.GetParent(); holder; holder = holder->GetParent()) {
    if (auto* outer = dynamic_cast<TForm*>(holder)) {
      Reveal(*outer);
      break;
    }
  }
  if (life.expired()) return;
  const QScopeGuard shown([&] {
    if (!life.expired()) form.shown_ = true;
  });
  form.DoShow();
}

void TForm::HideWindow() {
  if (!HandleAllocated()) return;
  const auto life = Life();
  if (shown_) DoHide();
  if (life.expired()) return;
  // Seen again, it must not wait for a key with the button that has closed it.
  const TRef<TWinControl>& worked_in = static_cast<FormHost*>(ControlAccess::Widget(*this))->worked_in;
  if (worked_in && active_control_ && IsButton(*active_control_)) active_control_ = worked_in;
  if (!GetParent()) shown_ = false;  // inside another window the first showing counts alone
  // Once it is gone, the desktop has given the keyboard to the program that she has looked at before. One that she
  // works in now keeps it.
  const QWindow* window = ControlAccess::Widget(*this)->windowHandle();
  QWindow* owner = window ? window->transientParent() : nullptr;
  const bool in_use = QGuiApplication::applicationState() == Qt::ApplicationActive;
  if (in_use && owner && owner->isVisible()) owner->requestActivate();
  ControlAccess::Widget(*this)->hide();
}

void TForm::DoShow() {
  if (OnShow) OnShow(this);
}
void TForm::DoHide() {
  if (OnHide) OnHide(this);
}

// ---- Modal ----

void TForm::SetModalResult(int result) {
  modal_result_ = result;
  if (result != mrNone && wake_) wake_();
}

int TForm::ShowModal() {
  if (GetVisible() || modal_) throw EInvalidOperation("A visible window cannot be made modal");
  if (Application().Terminated()) return mrCancel;
  const auto life = Life();
  const TCursor cursor = Screen().GetCursor();
  Screen().SetCursor(crDefault);
  ControlAccess::capture = nullptr;
  const QPointer<QWidget> before = DialogOwner();
  HandleNeeded();
  ControlAccess::Widget(*this)->setWindowModality(Qt::ApplicationModal);
  QEventLoop loop;
  modal_ = true;
  modal_result_ = mrNone;
  wake_ = [&loop] { loop.quit(); };
  const auto leave = [&] {
    if (!life.expired()) {
      wake_ = nullptr;
      modal_ = false;
    }
    Screen().SetCursor(cursor);
  };
  int result = mrCancel;
  try {
    Show();
    while (!life.expired() && !Application().Terminated()) {
      if (modal_result_ == mrNone) loop.exec(QEventLoop::DialogExec);
      if (life.expired() || Application().Terminated()) break;
      if (modal_result_ != mrNone && CloseModal()) {
        result = modal_result_;
        break;
      }
    }
  } catch (...) {
    leave();
    throw;
  }
  leave();
  if (!life.expired()) {
    Hide();
    if (!life.expired() && HandleAllocated()) ControlAccess::Widget(*this)->setWindowModality(Qt::NonModal);
  }
  if (before && before->isVisible()) {
    before->activateWindow();
    // The window system takes its time, and the next dialog may come at once.
    if (auto* form = dynamic_cast<TForm*>(ControlAccess::ControlOf(before))) ControlAccess::last_active = form;
  }
  return result;
}

// False when a handler keeps the window open.
bool TForm::CloseModal() {
  bool close = false;
  TCloseAction action = caHide;
  const auto life = Life();
  Guarded([&] { close = AskClose(action) && action != caNone; });
  if (life.expired()) return true;
  if (!close)
    modal_result_ = mrNone;
  else if (action == caFree)
    Release();
  return close;
}

// ---- Closing ----

bool TForm::AskClose(TCloseAction& action) {
  const auto life = Life();
  if (!CloseQuery() || life.expired()) return false;
  DoClose(action);
  return !life.expired();
}

void TForm::Close() {
  if (modal_) return SetModalResult(mrCancel);
  const bool main = Application().MainForm() == this;
  TCloseAction action = caHide;
  if (!AskClose(action) || action == caNone) return;
  if (main) {
    Hide();
    return Application().Terminate();
  }
  const auto life = Life();
  Hide();
  if (action == caFree && !life.expired()) Release();
}

bool TForm::CloseQuery() {
  bool close = true;
  if (OnCloseQuery) OnCloseQuery(this, close);
  return close;
}

void TForm::DoClose(TCloseAction& action) {
  if (OnClose) OnClose(this, action);
}

void TForm::Release() {
  Application().Post(this, [this] { Free(); });
}

}  // namespace quillbox
