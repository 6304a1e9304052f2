#include "platform/ui/controls.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/properties.h"
#include "platform/base/reference_property.h"
#include "platform/ui/menus.h"
#include "platform/ui/src/control_access.h"

namespace quillbox {
namespace {

PropertyInfo PopupMenuProperty() {
  return Reference<TControl, TPopupMenu>("PopupMenu", &TControl::PopupMenu,
                                         [](TControl& control, TPopupMenu* menu) {
                                           control.PopupMenu = menu;
                                           control.FreeNotification(menu);
                                         });
}

}  // namespace

const ClassInfo& TControl::Info() {
  static const ClassInfo info =
      ClassTable<TControl>("TControl", TComponent::Info())
          .Property("Left", &TControl::GetLeft, &TControl::SetLeft)
          .Property("Top", &TControl::GetTop, &TControl::SetTop)
          .Property("Width", &TControl::GetWidth, &TControl::SetWidth)
          .Property("Height", &TControl::GetHeight, &TControl::SetHeight)
          .Enumeration("Align", {"alNone", "alTop", "alBottom", "alLeft", "alRight", "alClient"},
                       &TControl::GetAlign, &TControl::SetAlign, alNone)
          .Property("Caption", &TControl::GetCaption, &TControl::SetCaption, std::string())
          // Before colour and font: whoever copies all of them ends with the ones that were set.
          .Property("ParentColor", &TControl::GetParentColor, &TControl::SetParentColor)
          .NeverStored()
          .Property("ParentFont", &TControl::GetParentFont, &TControl::SetParentFont)
          .NeverStored()
          .Property("Color", &TControl::GetColor, &TControl::SetColor)
          .StoredIf([](const TControl& c) { return !c.GetParentColor(); })
          .Field("DragCursor", &TControl::DragCursor, std::int64_t{crDrag})
          .Enumeration("DragMode", {"dmManual", "dmAutomatic"}, &TControl::DragMode, dmManual)
          .Property("Enabled", &TControl::GetEnabled, &TControl::SetEnabled, true)
          .Object<TFont>("Font", &TControl::Font)
          .StoredIf([](const TControl& c) { return !c.GetParentFont(); })
          .Property("Hint", &TControl::GetHint, &TControl::SetHint, std::string())
          .Add(PopupMenuProperty())
          .Field("ShowHint", &TControl::ShowHint, true)
          .Property("Cursor", &TControl::GetCursor, &TControl::SetCursor, std::int64_t{crDefault})
          .Property("Visible", &TControl::GetVisible, &TControl::SetVisible, true);
  return info;
}
const ClassInfo& TControl::Class() const { return Info(); }

TControl::TControl(TComponent* owner) : TComponent(owner) {
  font_.OnChange = [this](TObject*) { FontChanged(); };
}

TControl::~TControl() {
  if (parent_) parent_->RemoveControl(this);
}

void TControl::SetParent(TWinControl* parent) {
  if (parent == parent_) return;
  auto* window = dynamic_cast<TWinControl*>(this);
  if (window && parent && (window == parent || window->ContainsControl(parent)))
    throw EInvalidOperation("A control cannot stand on itself");
  if (parent_) parent_->RemoveControl(this);
  if (parent) parent->InsertControl(this);
}

// As with Make, the form owns it, unless it has another of that name. Some stand on their owner from the
// beginning, such as pages.
void TControl::SetParentComponent(TComponent* parent) {
  auto* window = dynamic_cast<TWinControl*>(parent);
  if (!window || window == GetParent()) return;
  SetParent(window);
  TComponent* const owner = OwnerFor(window);
  if (!owner->FindComponent(GetName())) owner->InsertComponent(this);
}

TForm* TControl::ParentForm() const {
  const TControl* top = this;
  while (top->parent_) top = top->parent_;
  return dynamic_cast<TForm*>(const_cast<TControl*>(top));
}

void TControl::Notification(TComponent* component, TOperation operation) {
  if (operation == TOperation::Removed && component == PopupMenu) PopupMenu = nullptr;
  TComponent::Notification(component, operation);
}

// ---- Place and size ----

void TControl::SetBounds(int left, int top, int width, int height) {
  constexpr int kFarthest = (1 << 24) - 1;  // no window is larger, and sums of places stay in range
  left = std::clamp(left, -kFarthest, kFarthest);
  top = std::clamp(top, -kFarthest, kFarthest);
  width = std::min(std::max({width, min_size_.cx, 0}), kFarthest);
  height = std::min(std::max({height, min_size_.cy, 0}), kFarthest);
  const TRect to = TRect::Sized(left, top, width, height);
  const bool placed_by_parent = parent_ && parent_->aligning_;
  if (!placed_by_parent) {
    if (width != GetWidth()) set_size_.cx = width;
    if (height != GetHeight()) set_size_.cy = height;
  }
  if (to == bounds_) return;
  const TRect old = bounds_;
  bounds_ = to;
  const bool sized = old.Width() != width || old.Height() != height;
  if (auto* window = dynamic_cast<TWinControl*>(this))
    ControlAccess::PlaceNative(*window);
  else if (parent_ && visible_)
    parent_->InvalidateRect(old.United(to));
  const auto life = Life();
  if (sized) ControlAccess::Sized(*this);
  if (!life.expired() && old.TopLeft() != to.TopLeft()) ControlAccess::Hooked(*this, {EventKind::Move}, [] {});
  if (!placed_by_parent && !life.expired()) SizeChangedByContent();
}

void TControl::SetAlign(TAlign align) {
  if (align == align_) return;
  align_ = align;
  SizeChangedByContent();
}

TSize TControl::PreferredSize() { return set_size_; }

TSize TControl::MinimumSize() {
  const TSize wanted = ControlAccess::WantedSize(*this);
  const bool flexible = stretch_ > 0 || align_ == alClient || (control_style_ & csGrows);
  if (!flexible) return wanted;
  return {std::max(min_size_.cx, std::min(wanted.cx, 60)), std::max(min_size_.cy, std::min(wanted.cy, 40))};
}

void TControl::SetMinSize(int width, int height) {
  min_size_ = {width, height};
  SizeChangedByContent();
}

void TControl::SetMaxSize(int width, int height) {
  max_size_ = {width, height};
  SizeChangedByContent();
}

void TControl::SetStretch(int share) {
  stretch_ = share;
  SizeChangedByContent();
}

void TControl::SizeChangedByContent() {
  if (parent_ && !BeingDestroyed()) ControlAccess::ContentChanged(*parent_);
}

// ---- Look ----

void TControl::SetVisible(bool visible) {
  if (visible == visible_) return;
  visible_ = visible;
  const auto life = Life();
  ControlAccess::Hooked(*this, {EventKind::VisibleChanged}, [this] { CMVisibleChanged(); });
  if (!life.expired()) SizeChangedByContent();
}

bool TControl::Showing() const {
  for (const TControl* c = this; c->visible_; c = c->parent_) {
    const auto* form = dynamic_cast<const TForm*>(c);
    if (form && !ControlAccess::FormShown(*form)) return false;
    if (!c->parent_) return form != nullptr;
  }
  return false;
}

void TControl::SetEnabled(bool enabled) {
  if (enabled == enabled_) return;
  enabled_ = enabled;
  CMEnabledChanged();
}

bool TControl::IsEnabledWithParents() const {
  for (const TControl* c = this; c; c = c->parent_)
    if (!c->enabled_) return false;
  return true;
}

void TControl::BringToFront() {
  if (auto* window = dynamic_cast<TWinControl*>(this))
    if (QWidget* widget = ControlAccess::Widget(*window)) widget->raise();
  if (!parent_) return;
  auto& all = parent_->controls_;
  std::erase(all, this);
  all.push_back(this);
  Invalidate();
}

void TControl::FontChanged() {
  if (!taking_look_) parent_font_ = false;
  ControlAccess::ForgetCanvas(*this);
  CMFontChanged();
}

void TControl::TakeParentLook() {
  if (!parent_) return;
  if (parent_font_) {
    taking_look_ = true;
    font_.Assign(parent_->font_);
    taking_look_ = false;
  }
  if (parent_color_ && color_ != parent_->color_) {
    color_ = parent_->color_;
    CMColorChanged();
  }
}

void TControl::SetParentFont(bool on) {
  parent_font_ = on;
  if (on) TakeParentLook();
}

void TControl::SetColor(TColor color) {
  parent_color_ = false;
  if (color == color_) return;
  color_ = color;
  CMColorChanged();
}

void TControl::SetParentColor(bool on) {
  parent_color_ = on;
  if (on) TakeParentLook();
}

void TControl::SetText(const std::string& text) {
  if (text == text_) return;
  text_ = text;
  CMTextChanged();
}

void TControl::SetCursor(TCursor cursor) {
  cursor_ = cursor;
  if (auto* window = dynamic_cast<TWinControl*>(this); window && window->HandleAllocated())
    ControlAccess::DressNative(*window);
}

void TControl::CMFontChanged() {
  Invalidate();
  SizeChangedByContent();
}
void TControl::CMColorChanged() { Invalidate(); }
void TControl::CMEnabledChanged() { Invalidate(); }
void TControl::CMVisibleChanged() {
  if (parent_) parent_->InvalidateRect(bounds_);
}
void TControl::CMTextChanged() {
  Invalidate();
  SizeChangedByContent();
}

// ---- Drawing ----

void TControl::Invalidate() {
  if (parent_ && visible_) parent_->InvalidateRect(bounds_);
}

void TControl::InvalidateRect(const TRect& rect) {
  if (parent_ && visible_) parent_->InvalidateRect(rect.Offset(bounds_.left, bounds_.top).Intersected(bounds_));
}

void TControl::Update() {
  if (parent_) parent_->Update();
}

void TControl::Repaint() {
  const auto life = Life();
  Invalidate();
  if (!life.expired()) Update();
}

// ---- Places on the screen ----

TPoint TControl::ClientToScreen(TPoint p) const {
  if (const auto* window = dynamic_cast<const TWinControl*>(this)) {
    if (QWidget* widget = ControlAccess::Widget(*window))
      return FromQPoint(widget->mapToGlobal(ToQPoint(p) + ControlAccess::ClientOffset(*window)));
    if (!parent_) return p + bounds_.TopLeft();
  }
  return parent_ ? parent_->ClientToScreen(p + bounds_.TopLeft()) : p;
}

TPoint TControl::ScreenToClient(TPoint p) const { return p - ClientToScreen({0, 0}); }

bool TControl::GetMouseCapture() const { return ControlAccess::capture == this; }

void TControl::SetMouseCapture(bool on) {
  if (on == GetMouseCapture()) return;
  ControlAccess::capture = on ? this : nullptr;
  // While a button is held the toolkit sends everything to the pressed widget anyway.
  const TWinControl* window = dynamic_cast<TWinControl*>(this);
  if (!window) window = parent_;
  QWidget* widget = window ? ControlAccess::Widget(*window) : nullptr;
  if (!widget) return;
  if (on && !ButtonHeld(CurrentShift()) && widget->isVisible()) widget->grabMouse();
  if (!on && QWidget::mouseGrabber() == widget) widget->releaseMouse();
}

// ---- What happens to a control ----

void TControl::Click() {
  if (OnClick) OnClick(this);
}
void TControl::DblClick() {
  if (OnDblClick) OnDblClick(this);
}
void TControl::Resize() {
  if (OnResize) OnResize(this);
}
void TControl::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  if (OnMouseDown) OnMouseDown(this, button, shift, x, y);
}
void TControl::MouseMove(TShiftState shift, int x, int y) {
  if (OnMouseMove) OnMouseMove(this, shift, x, y);
}
void TControl::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  if (OnMouseUp) OnMouseUp(this, button, shift, x, y);
}
void TControl::DragOver(TObject* source, int x, int y, bool& accept) {
  if (!OnDragOver) return;
  accept = true;
  OnDragOver(this, source, x, y, accept);
}
void TControl::DragDrop(TObject* source, int x, int y) {
  if (OnDragDrop) OnDragDrop(this, source, x, y);
}

void TControl::WMLButtonDown(TMouseMessage& m) {
  const auto life = Life();
  ControlAccess::RunNative(*this);
  if (life.expired()) return;
  // A descendant may have worked for so long that the button is up again.
  if ((control_style_ & csCaptureMouse) && ButtonHeld(CurrentShift())) SetMouseCapture(true);
  pressed_here_ = (control_style_ & csClickEvents) != 0;
  MouseDown(mbLeft, m.shift, m.x, m.y);
  if (life.expired() || DragMode != dmAutomatic || !CurrentShift().left) return;
  const bool clicks = pressed_here_;
  BeginDrag(false);
  pressed_here_ = clicks;  // unless the pointer moves away
}

void TControl::WMLButtonDblClk(TMouseMessage& m) {
  const auto life = Life();
  ControlAccess::RunNative(*this);
  if (life.expired()) return;
  if (control_style_ & csCaptureMouse) SetMouseCapture(true);
  if (control_style_ & csClickEvents) DblClick();
  if (!life.expired()) MouseDown(mbLeft, m.shift, m.x, m.y);
}

void TControl::WMLButtonUp(TMouseMessage& m) {
  const auto life = Life();
  if (control_style_ & csCaptureMouse) SetMouseCapture(false);
  ControlAccess::RunNative(*this);
  if (life.expired()) return;
  if (std::exchange(pressed_here_, false) && ClientRect().Contains(m.Pos())) Click();
  if (!life.expired()) MouseUp(mbLeft, m.shift, m.x, m.y);
}

void TControl::WMRButtonDown(TMouseMessage& m) {
  const auto life = Life();
  ControlAccess::RunNative(*this);
  if (!life.expired()) MouseDown(mbRight, m.shift, m.x, m.y);
}

void TControl::WMRButtonUp(TMouseMessage& m) {
  const auto life = Life();
  ControlAccess::RunNative(*this);
  if (!life.expired()) MouseUp(mbRight, m.shift, m.x, m.y);
  if (!life.expired() && !m.handled) ControlAccess::ContextMenu(*this, m.Pos());
}

void TControl::WMMButtonDown(TMouseMessage& m) {
  const auto life = Life();
  ControlAccess::RunNative(*this);
  if (!life.expired()) MouseDown(mbMiddle, m.shift, m.x, m.y);
}

void TControl::WMMButtonUp(TMouseMessage& m) {
  const auto life = Life();
  ControlAccess::RunNative(*this);
  if (!life.expired()) MouseUp(mbMiddle, m.shift, m.x, m.y);
}

void TControl::WMMouseMove(TMouseMessage& m) {
  const auto life = Life();
  ControlAccess::RunNative(*this);
  if (!life.expired()) MouseMove(m.shift, m.x, m.y);
}

void TControl::WMMouseWheel(TWheelMessage& m) {
  const auto life = Life();
  if (OnMouseWheel) OnMouseWheel(this, m.shift, m.delta, m.screen, m.handled);
  if (!life.expired() && !m.handled) m.handled = ControlAccess::RunNative(*this);
}

// ---- Controls without a window ----

TCanvas& TGraphicControl::Canvas() { return ControlAccess::CanvasOf(*this); }

}  // namespace quillbox
