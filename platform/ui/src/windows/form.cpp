#include "platform/ui/forms.h"

#include <algorithm>

#include "platform/base/properties.h"
#include "platform/ui/src/dialogs/dialog_place.h"
#include "platform/ui/src/events/arrivals.h"
#include "platform/ui/src/windows/form_host.h"

namespace quillbox {

const ClassInfo& TForm::Info() {
  static const ClassInfo info = ClassTable<TForm>("TForm", TWinControl::Info());
  return info;
}
const ClassInfo& TForm::Class() const { return Info(); }

TForm::TForm(TComponent* owner) : TWinControl(owner) {
  SetVisible(false);
  Font().SetSize(9);
  Screen().forms_.push_back(this);
}

TForm::~TForm() {
  std::erase(Screen().forms_, this);
  if (wake_) wake_();
}

NativeWidget* TForm::CreateNative(NativeWidget* parent) {
  Qt::WindowFlags flags;
  if (!parent) {
    const Qt::WindowFlags title =
        Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowSystemMenuHint | Qt::WindowCloseButtonHint;
    switch (border_style_) {
      case bsSizeable: flags = Qt::Window; break;
      case bsDialog:
      case bsFixed: flags = Qt::Dialog | title; break;
      case bsToolWindow: flags = Qt::Tool | title; break;
      case bsNoBorder: flags = Qt::Dialog | Qt::FramelessWindowHint; break;
    }
    if (stay_on_top_) flags |= Qt::WindowStaysOnTopHint;
  }
  auto* host = new FormHost(*this, ToWidget(parent), flags);
  host->setWindowTitle(ToQString(text_));
  return ToNative(host);
}

void TForm::CreateWnd() {
  TWinControl::CreateWnd();
  if (menu_) SetMenu(menu_);
  if (GetParent()) return;
  if (GetWidth() > 0) ControlAccess::Widget(*this)->resize(GetWidth(), GetHeight());
  if (placed_) ControlAccess::Widget(*this)->move(GetLeft(), GetTop());
}

void TForm::SetText(const std::string& text) {
  TWinControl::SetText(text);
  if (HandleAllocated()) ControlAccess::Widget(*this)->setWindowTitle(ToQString(text));
}

// ---- Size ----

namespace {

int MenuHeight(const TForm& form) {
  const auto* host = static_cast<FormHost*>(ControlAccess::Widget(form));
  return host ? host->MenuHeight() : 0;
}

}  // namespace

TRect TForm::ClientRect() const { return {0, 0, GetWidth(), std::max(0, GetHeight() - MenuHeight(*this))}; }

void TForm::SetBounds(int left, int top, int width, int height) {
  if (!GetParent() && !fitting_) {
    if (left != GetLeft() || top != GetTop()) placed_ = true;
    if (width != GetWidth() || height != GetHeight()) sized_ = true;
  }
  const auto life = Life();
  TWinControl::SetBounds(left, top, width, height);
  if (life.expired() || GetParent()) return;
  if (QWidget* widget = ControlAccess::Widget(*this)) {
    if (widget->size() != QSize(GetWidth(), GetHeight())) widget->resize(GetWidth(), GetHeight());
    if (placed_) widget->move(left, top);
  }
}

void TForm::SetClientSize(int width, int height) {
  sized_ = true;
  SetBounds(GetLeft(), GetTop(), width, height + MenuHeight(*this));
}

TSize TForm::PreferredSize() {
  TSize size = TWinControl::PreferredSize();
  return {std::max(size.cx, 120), std::max(size.cy, 40)};
}

// A window that nobody has sized follows its content, but never shrinks under the
// user's eyes. None is larger than the screen when it is first seen.
void TForm::FitToContent() {
  QWidget* widget = ControlAccess::Widget(*this);
  if (GetParent() || !widget || fitting_) return;
  fitting_ = true;
  const TRect area = Screen().WorkArea();
  const auto within = [&](TSize s) {
    return TSize{std::min(s.cx, area.Width()), std::min(s.cy, area.Height() - kTitleBar)};
  };
  const int menu = MenuHeight(*this);
  const TSize least = within(MinimumSize());
  const bool fixed = border_style_ == bsFixed || border_style_ == bsNoBorder;
  if (!fixed) widget->setMinimumSize(least.cx, least.cy + menu);
  TSize size = shown_ || sized_ ? TSize{GetWidth(), GetHeight()} : TSize();
  if (!shown_) size = within(size);
  if (!sized_) {
    const TSize wanted = within(ControlAccess::WantedSize(*this));
    size = {std::max(size.cx, wanted.cx), std::max(size.cy, wanted.cy + menu)};
  }
  if (fixed) widget->setFixedSize(size.cx, size.cy);
  SetBounds(GetLeft(), GetTop(), size.cx, size.cy);
  fitting_ = false;
}

TRect TForm::NormalBounds() const {
  if (!outer_.Empty()) return outer_;
  const auto* host = static_cast<FormHost*>(ControlAccess::Widget(*this));
  return host ? FromQRect(host->NormalFrame()) : BoundsRect();
}

void TForm::SetNormalBounds(const TRect& bounds) {
  const QScreen* screen = QGuiApplication::screenAt(ToQPoint(bounds.TopLeft()));
  if (!screen) screen = QGuiApplication::primaryScreen();
  const QRect area = screen->availableGeometry();
  const int width = std::min(bounds.Width(), area.width());
  const int height = std::min(bounds.Height(), area.height());
  const int left = std::clamp(bounds.left, area.left(), area.left() + area.width() - width);
  const int top = std::clamp(bounds.top, area.top(), area.top() + area.height() - height);
  outer_ = TRect::Sized(left, top, width, height);
  placed_ = sized_ = true;
  if (shown_ && window_state_ == wsNormal)
    ControlAccess::SettleFrame(*this);
  else if (window_state_ == wsNormal)
    SetBounds(left, top, width, height);  // nearly; the border comes with the showing
}

// Gives the window the wanted outer size, once it stands there with its border.
void ControlAccess::SettleFrame(TForm& form) {
  QWidget* widget = Widget(form);
  if (form.outer_.Empty() || !widget || !widget->isVisible() || form.window_state_ != wsNormal) return;
  const TRect outer = std::exchange(form.outer_, {});
  const QSize border = widget->frameGeometry().size() - widget->size();
  form.SetBounds(outer.left, outer.top, outer.Width() - border.width(), outer.Height() - border.height());
}

TWindowState TForm::GetWindowState() const { return window_state_; }

void TForm::SetWindowState(TWindowState state) {
  window_state_ = state;
  QWidget* widget = ControlAccess::Widget(*this);
  if (!widget || !GetVisible()) return;
  if (state == wsMaximized)
    widget->showMaximized();
  else if (state == wsMinimized)
    widget->showMinimized();
  else
    widget->showNormal();
}

void TForm::SetBorderStyle(TFormBorderStyle style) {
  if (style == border_style_) return;
  border_style_ = style;
  RecreateWnd();
}

void TForm::SetStayOnTop(bool on) {
  if (on == stay_on_top_) return;
  stay_on_top_ = on;
  if (!HandleAllocated()) return;
  QWidget* widget = ControlAccess::Widget(*this);
  const bool visible = widget->isVisible();
  widget->setWindowFlag(Qt::WindowStaysOnTopHint, on);  // hides the window
  if (visible) widget->show();
}

// The window system keeps the release of the button for itself.
void TForm::BeginMove() {
  if (!Showing()) return;
  ControlAccess::capture = nullptr;
  ControlAccess::Widget(*this)->window()->windowHandle()->startSystemMove();
}

void TForm::NewQuestion() {
  if (Showing()) QuestionComes(*ControlAccess::Widget(*this)->window()->windowHandle());
}

// ---- Focus ----

TWinControl* TForm::GetActiveControl() const { return active_control_.Get(); }

void TForm::SetActiveControl(TWinControl* control) {
  if (control && !ContainsControl(control)) throw EInvalidOperation("The control does not stand in this window");
  if (control && shown_ && control->CanFocus())
    control->SetFocus();
  else
    active_control_ = control;
}

bool TForm::IsActive() const {
  if (ControlAccess::coming && ControlAccess::coming->GetVisible()) return ControlAccess::coming == this;
  const QWidget* widget = ControlAccess::Widget(*this);
  return widget && widget->isActiveWindow();
}

void ControlAccess::FormActivated(TForm& form, bool active) {
  if (!active) return form.Deactivate();
  coming = nullptr;
  last_active = &form;
  form.Activate();
}

void TForm::Activate() {
  if (OnActivate) OnActivate(this);
}
void TForm::Deactivate() {
  if (OnDeactivate) OnDeactivate(this);
}

}  // namespace quillbox
