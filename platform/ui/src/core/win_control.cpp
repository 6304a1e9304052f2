#include <algorithm>

#include "platform/base/properties.h"
#include "platform/ui/forms.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/src/windows/form_host.h"

namespace quillbox {

const ClassInfo& TWinControl::Info() {
  static const ClassInfo info =
      ClassTable<TWinControl>("TWinControl", TControl::Info())
          .Property("TabStop", &TWinControl::GetTabStop, &TWinControl::SetTabStop)
          .Property("TabOrder", &TWinControl::GetTabOrder, &TWinControl::SetTabOrder, std::int64_t{-1})
          .StoredIf([](const TWinControl& control) { return control.tab_order_ >= 0; });
  return info;
}
const ClassInfo& TWinControl::Class() const { return Info(); }

TComponent* OwnerFor(TWinControl* parent) {
  TForm* form = parent->ParentForm();
  return form ? static_cast<TComponent*>(form) : parent;
}

TWinControl::TWinControl(TComponent* owner) : TControl(owner) {}

TWinControl::~TWinControl() {
  ControlAccess::FocusGone(*this);
  // Frees what still stands here; each takes itself out of the list.
  while (!controls_.empty()) controls_.back()->Free();
  ControlAccess::DropNative(*this);
}

void TWinControl::InsertControl(TControl* control) {
  controls_.push_back(control);
  control->parent_ = this;
  control->order_ = next_order_++;
  if (auto* window = dynamic_cast<TWinControl*>(control)) {
    tab_list_.push_back(window);
    window->SetTabOrder(window->tab_order_);
  }
  control->TakeParentLook();
  ControlAdded(control);
  if (auto* window = dynamic_cast<TWinControl*>(control); window && HandleAllocated() && control->visible_)
    window->HandleNeeded();
  control->Invalidate();
  control->SizeChangedByContent();
}

void TWinControl::RemoveControl(TControl* control) {
  const auto at = std::find(controls_.begin(), controls_.end(), control);
  if (at == controls_.end()) return;
  controls_.erase(at);
  std::erase_if(tab_list_, [&](TWinControl* c) { return c == control; });
  if (!control->BeingDestroyed()) {
    if (auto* window = dynamic_cast<TWinControl*>(control); window && window->native_) window->DestroyWnd();
  }
  if (auto* window = dynamic_cast<TWinControl*>(control); window && !window->BeingDestroyed())
    ControlAccess::FocusGone(*window);
  control->parent_ = nullptr;
  ControlRemoved(control);
  if (BeingDestroyed()) return;
  InvalidateRect(control->bounds_);
  ControlAccess::ContentChanged(*this);
}

TControl* TWinControl::ControlAt(TPoint p) const {
  for (auto it = controls_.rbegin(); it != controls_.rend(); ++it) {
    const TControl* c = *it;
    if (!c->visible_ || !c->enabled_ || !c->bounds_.Contains(p)) continue;
    if (c->HitTest(p - c->bounds_.TopLeft())) return *it;
  }
  return nullptr;
}

bool TWinControl::ContainsControl(const TControl* control) const {
  while (control && control != this) control = control->parent_;
  return control != nullptr;
}

void TWinControl::GetChildren(const std::function<void(TComponent*)>& visit) {
  for (TControl* control : controls_)
    if (control->Owner() == this || control->Owner() == OwnerFor(this)) visit(control);
}

// ---- The window ----

void TWinControl::HandleNeeded() {
  if (native_) return;
  if (GetParent()) {
    GetParent()->HandleNeeded();
    if (native_) return;  // made together with its parent
  }
  CreateWnd();
}

void TWinControl::CreateWnd() {
  QWidget* parent = GetParent() ? ControlAccess::Widget(*GetParent()) : nullptr;
  native_ = CreateNative(ToNative(parent));
  ControlAccess::DressNative(*this);
  ControlAccess::PlaceNative(*this);
  const auto children = controls_;
  for (TControl* child : children)
    if (auto* window = dynamic_cast<TWinControl*>(child); window && window->GetVisible()) window->HandleNeeded();
  if (parent && GetVisible()) ControlAccess::Widget(*this)->show();
}

void TWinControl::DestroyWnd() {
  for (TControl* child : controls_)
    if (auto* window = dynamic_cast<TWinControl*>(child); window && window->native_) window->DestroyWnd();
  ControlAccess::DropNative(*this);
}

void TWinControl::RecreateWnd() {
  if (!native_) return;
  const QWidget* old = ControlAccess::Widget(*this);
  const bool seen = old->isVisible();
  const QPoint place = old->pos();
  const TForm* form = ParentForm();
  TWinControl* focused = form ? ControlAccess::FocusedOf(*form) : nullptr;
  DestroyWnd();
  HandleNeeded();
  QWidget* widget = ControlAccess::Widget(*this);
  if (widget->isWindow() && seen) {
    widget->move(place);
    widget->show();
    ControlAccess::coming = ParentForm();
  }
  // It never left the control, so nobody is told.
  if (focused && ContainsControl(focused) && focused->HandleAllocated())
    ControlAccess::Widget(*focused)->setFocus();
}

NativeWidget* TWinControl::CreateNative(NativeWidget* parent) {
  return ToNative(new HostWidget(*this, ToWidget(parent)));
}

void TWinControl::SetRegion(std::vector<TRect> parts) {
  region_ = std::move(parts);
  ControlAccess::DressNative(*this);
}

// ---- Focus and tab order ----

bool TWinControl::CanFocus() const {
  const TControl* c = this;
  while (c->visible_ && c->enabled_ && c->parent_) c = c->parent_;
  return c->visible_ && c->enabled_ && dynamic_cast<const TForm*>(c) != nullptr;
}

bool TWinControl::Focused() const {
  const TForm* form = ParentForm();
  return native_ && form && ControlAccess::FocusedOf(*form) == this && form->IsActive();
}

void TWinControl::SetTabStop(bool on) { tab_stop_ = on; }

int TWinControl::GetTabOrder() const {
  if (!GetParent()) return tab_order_;
  const auto& all = GetParent()->tab_list_;
  return static_cast<int>(std::find(all.begin(), all.end(), this) - all.begin());
}

void TWinControl::SetTabOrder(int place) {
  tab_order_ = std::max(place, -1);
  if (tab_order_ < 0 || !GetParent()) return;
  auto& all = GetParent()->tab_list_;
  std::erase(all, this);
  all.insert(all.begin() + std::min<std::ptrdiff_t>(tab_order_, std::ssize(all)), this);
}

// A control is read before those that come behind it, so its place may not have been there yet.
void TWinControl::Loaded() {
  TControl::Loaded();
  auto placed = tab_list_;
  std::erase_if(placed, [](const TWinControl* control) { return control->tab_order_ < 0 || !control->Loading(); });
  std::stable_sort(placed.begin(), placed.end(),
                   [](const TWinControl* a, const TWinControl* b) { return a->tab_order_ < b->tab_order_; });
  for (TWinControl* control : placed) std::erase(tab_list_, control);
  for (TWinControl* control : placed) control->SetTabOrder(control->tab_order_);
}

// ---- Layout ----

void TWinControl::EnableAlign() {
  if (--align_disabled_ == 0 && layout_stale_) ControlAccess::ContentChanged(*this);
}

void TWinControl::Realign() {
  if (align_disabled_ > 0 || aligning_) {
    layout_stale_ = true;
    return;
  }
  layout_stale_ = false;
  const ControlAccess::LayoutScope scope;
  aligning_ = true;
  const QScopeGuard done([this] { aligning_ = false; });
  TRect rect = ClientRect();
  if (auto* window = GetParent() ? nullptr : dynamic_cast<FormHost*>(ControlAccess::Widget(*this)))
    window->PlaceContent(rect);
  AlignControls(rect);
}

// ---- Drawing ----

void TWinControl::PaintTo(TCanvas& canvas) {
  HandleNeeded();
  QWidget* widget = ControlAccess::Widget(*this);
  if (!dynamic_cast<HostWidget*>(widget)) {  // the toolkit's own look
    TBitmap picture;
    SetQImage(picture, widget->grab().toImage());
    canvas.StretchDraw(TRect::Sized(0, 0, GetWidth(), GetHeight()), picture);
    return;
  }
  {
    SavedCanvas saved(canvas);
    ControlAccess::PaintAll(*this, canvas);
  }
  const auto children = controls_;
  for (TControl* child : children) {
    auto* window = dynamic_cast<TWinControl*>(child);
    if (!window || !window->GetVisible()) continue;
    SavedCanvas saved(canvas);
    const TPoint origin = canvas.GetOrigin();
    canvas.SetOrigin(origin.x + window->GetLeft(), origin.y + window->GetTop());
    window->PaintTo(canvas);
  }
}

void TWinControl::PaintBackground(TCanvas& canvas) {
  if ((control_style_ & csTransparent) && GetParent()) {
    SavedCanvas saved(canvas);
    const TPoint origin = canvas.GetOrigin();
    canvas.IntersectClipRect(TRect::Sized(0, 0, GetWidth(), GetHeight()));
    canvas.SetOrigin(origin.x - GetLeft(), origin.y - GetTop());
    ControlAccess::Hooked(*GetParent(), {.kind = TControlEvent::Kind::PaintBackground, .canvas = &canvas},
                          [&] { GetParent()->PaintBackground(canvas); });
    return;
  }
  canvas.Brush().SetColor(GetColor());
  canvas.FillRect(TRect::Sized(0, 0, GetWidth(), GetHeight()));
}

void TWinControl::Invalidate() {
  if (QWidget* widget = ControlAccess::Widget(*this)) {
    ControlAccess::Link(*this)->Invalidated(widget->rect());
    widget->update();
  }
}

void TWinControl::InvalidateRect(const TRect& rect) {
  QWidget* widget = ControlAccess::Widget(*this);
  if (!widget || rect.Empty()) return;
  const QRect area = ToQRect(rect).translated(ControlAccess::ClientOffset(*this));
  ControlAccess::Link(*this)->Invalidated(area);
  widget->update(area);
}

void TWinControl::Update() { ControlAccess::PaintNow(*this); }

void TWinControl::CMFontChanged() {
  if (native_) ControlAccess::DressNative(*this);
  const auto children = controls_;
  for (TControl* child : children)
    if (child->parent_font_) child->TakeParentLook();
  TControl::CMFontChanged();
}

void TWinControl::CMColorChanged() {
  if (native_) ControlAccess::DressNative(*this);
  const auto children = controls_;
  for (TControl* child : children)
    if (child->parent_color_) child->TakeParentLook();
  Invalidate();
}

void TWinControl::CMEnabledChanged() {
  if (native_) ControlAccess::DressNative(*this);
  // Controls at any depth are drawn grey with it.
  for (std::vector<TControl*> waiting{this}; !waiting.empty();) {
    TControl* control = waiting.back();
    waiting.pop_back();
    control->Invalidate();
    if (const auto* window = dynamic_cast<TWinControl*>(control))
      waiting.insert(waiting.end(), window->controls_.begin(), window->controls_.end());
  }
  GetEnabled() ? ControlAccess::FocusOpen(*this) : ControlAccess::FocusGone(*this);
}

void TWinControl::CMVisibleChanged() {
  if (!GetParent()) return;
  if (GetVisible() && GetParent()->HandleAllocated()) HandleNeeded();
  if (QWidget* widget = ControlAccess::Widget(*this)) widget->setVisible(GetVisible());
  GetVisible() ? ControlAccess::FocusOpen(*this) : ControlAccess::FocusGone(*this);
}

void TWinControl::CMSysColorChange() {
  if (native_) ControlAccess::DressNative(*this);
  const auto children = controls_;
  for (TControl* child : children) child->CMSysColorChange();
  Invalidate();
}

// ---- Keys ----

void TWinControl::WMKeyDown(TKeyMessage& m) {
  const auto life = Life();
  TForm* form = ParentForm();
  if (form && form != this && form->KeyPreview) {
    static_cast<TWinControl*>(form)->KeyDown(m.key, m.shift);
    if (life.expired()) return;
  }
  if (m.key) KeyDown(m.key, m.shift);
  if (life.expired()) return;
  if (!m.key) m.handled = true;
  if (!m.handled) ControlAccess::RunNative(*this);
}

void TWinControl::WMKeyUp(TKeyMessage& m) {
  const auto life = Life();
  TForm* form = ParentForm();
  if (form && form != this && form->KeyPreview) {
    static_cast<TWinControl*>(form)->KeyUp(m.key, m.shift);
    if (life.expired()) return;
  }
  if (m.key) KeyUp(m.key, m.shift);
  if (!life.expired() && m.key) ControlAccess::RunNative(*this);
}

void TWinControl::WMChar(TKeyMessage& m) {
  const auto life = Life();
  char character = static_cast<char>(m.key);
  TForm* form = ParentForm();
  if (form && form != this && form->KeyPreview) {
    static_cast<TWinControl*>(form)->KeyPress(character);
    if (life.expired()) return;
  }
  if (character) KeyPress(character);
  if (life.expired()) return;
  m.key = static_cast<unsigned char>(character);
  if (!character) m.handled = true;
  if (!m.handled) ControlAccess::RunNative(*this);
}

void TWinControl::KeyDown(int& key, TShiftState shift) {
  if (OnKeyDown) OnKeyDown(this, key, shift);
}
void TWinControl::KeyUp(int& key, TShiftState shift) {
  if (OnKeyUp) OnKeyUp(this, key, shift);
}
void TWinControl::KeyPress(char& key) {
  if (OnKeyPress) OnKeyPress(this, key);
}

void TWinControl::CMEnter() { DoEnter(); }
void TWinControl::CMExit() { DoExit(); }
void TWinControl::DoEnter() {
  if (OnEnter) OnEnter(this);
}
void TWinControl::DoExit() {
  if (OnExit) OnExit(this);
}

bool TWinControl::CMDialogKey(int key, TShiftState shift) {
  const auto children = tab_list_;
  const auto life = Life();
  for (TWinControl* child : children) {
    if (child->GetVisible() && child->GetEnabled() && child->CMDialogKey(key, shift)) return true;
    if (life.expired()) return true;
  }
  return false;
}

bool TWinControl::CMDialogChar(char character) {
  const auto children = controls_;
  const auto life = Life();
  for (TControl* child : children) {
    if (child->GetVisible() && child->GetEnabled() && child->CMDialogChar(character)) return true;
    if (life.expired()) return true;
  }
  return false;
}

}  // namespace quillbox
