// The popup button under mouse and keyboard. Any handler may free it.
#include <chrono>
#include <thread>
#include <utility>

#include "controls/el/boxes/url_label.h"
#include "controls/el/buttons/popup_button.h"
#include "controls/el/menus/menus.h"
#include "platform/ui/forms.h"

namespace quillbox::el {
namespace {

constexpr unsigned kSamePress = 100;  // milliseconds

}  // namespace

// ---- Clicks ----

void TCustomElPopupButton::Click() {
  if (!down_ && Showing()) {
    const Part before = std::exchange(pressed_, Part::Body);
    Repaint();
    std::this_thread::sleep_for(std::chrono::milliseconds(25));
    Restyle(pressed_, before);
  }
  Activate();
}

// What a press on the body comes to, by whatever means.
void TCustomElPopupButton::Activate() {
  if (group_index_ != 0 || IsSwitch) SetDown(!down_);
  if (pressed_ != Part::None && group_index_ == 0 && !IsSwitch) Play(UpSound);
  Restyle(pressed_, Part::None);
  DoClick(false);
}

void TCustomElPopupButton::DoClick(bool on_arrow) {
  const auto life = Life();
  Play(on_arrow ? ArrowClickSound : ClickSound);
  if (!on_arrow) {
    TElButtonControl::Click();
  } else {
    if (TForm* form = ParentForm(); form && ModalResult != mrNone) form->SetModalResult(ModalResult);
    if (OnArrowClick) OnArrowClick(this);
  }
  if (!life.expired() && pull_down_menu_ && !DisableAutoPopup && (on_arrow || !use_arrow_)) PullDown();
}

TPoint TCustomElPopupButton::PullDownPoint() const {
  constexpr int kAroundMenuLine = 6;
  const TPoint corner = ClientOrigin();
  if (PopupPlace == ppRight) return corner + TPoint{GetWidth(), -1};
  if (PopupPlace == ppDown || !pull_down_menu_) return corner + TPoint{-1, GetHeight()};
  const int lines = pull_down_menu_->Items().Count() * (Font().Metrics().height + kAroundMenuLine);
  return corner - TPoint{1, lines + SystemMetrics::edge};
}

void TCustomElPopupButton::PullDown() {
  const auto life = Life();
  Restyle(pressed_, use_arrow_ ? Part::Arrow : Part::Body);
  SetMouseCapture(false);
  pull_down_menu_->PopupComponent = this;
  pull_down_menu_->AutoPopup = true;
  const TRef<TElPopupMenu> own_kind(dynamic_cast<TElPopupMenu*>(pull_down_menu_.Get()));
  if (own_kind) own_kind->PulledDown = true;
  try {
    pull_down_menu_->Popup(PullDownPoint());
  } catch (const std::exception& error) {
    Application().HandleException(error);
  }
  if (own_kind) own_kind->PulledDown = false;
  if (life.expired()) return;
  Restyle(pressed_, Part::None);
  Restyle(hot_, PartAt(ScreenToClient(GetCursorPos())));
  if (CurrentShift().left && hot_ == (use_arrow_ ? Part::Arrow : Part::Body)) left_when_ = GetTickCount();
}

// ---- Links ----

bool TCustomElPopupButton::LinkAt(TPoint point, std::string& reference) const {
  return render_ && text_rect_.Contains(point) &&
         render_->LinkAt(point - text_rect_.TopLeft(), {}, text_rect_, reference);
}

void TCustomElPopupButton::DoLinkClick(const std::string& reference) {
  if (OnLinkClick) OnLinkClick(this, reference);
}

TCursor TCustomElPopupButton::CursorAt(TPoint p) {
  std::string reference;
  return LinkAt(p, reference) ? LinkCursor() : GetCursor() == crDefault ? crArrow : GetCursor();
}

void TCustomElPopupButton::ShowLinkPopup(TPoint screen) {
  if (!LinkPopupMenu || !LinkPopupMenu->AutoPopup) return;
  SetMouseCapture(false);
  LinkPopupMenu->PopupComponent = this;
  LinkPopupMenu->Popup(screen.x < 0 ? ClientOrigin() : screen);
}

void TCustomElPopupButton::WMRButtonUp(TMouseMessage& m) {
  std::string reference;
  if (!LinkPopupMenu || !LinkAt(m.Pos(), reference)) return TElButtonControl::WMRButtonUp(m);
  const auto life = Life();
  MouseUp(mbRight, m.shift, m.x, m.y);
  if (!life.expired() && !m.handled) ShowLinkPopup(ClientToScreen(m.Pos()));
}

// ---- Mouse ----

TCustomElPopupButton::Part TCustomElPopupButton::PartAt(TPoint point) const {
  if (!ClientRect().Contains(point)) return Part::None;
  return use_arrow_ && point.x >= ClientWidth() - GetArrowWidth() ? Part::Arrow : Part::Body;
}

void TCustomElPopupButton::Press(Part part) {
  if (!Changes(pressed_, part)) return;
  if (!down_ || part == Part::Arrow) Play(part == Part::None ? UpSound : DownSound);
  Invalidate();
}

void TCustomElPopupButton::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  if (std::string reference; LinkAt({x, y}, reference)) return;
  const auto life = Life();
  const bool skipped = GetTickCount() - left_when_ < kSamePress;  // which must not open the menu again
  TElButtonControl::MouseDown(button, shift, x, y);
  if (life.expired() || button != mbLeft || skipped || !IsEnabledWithParents()) return;
  Press(PartAt({x, y}));
  dragging_ = pressed_ == Part::Body;
  if (pressed_ == Part::Arrow) DoClick(true);
}

void TCustomElPopupButton::MouseMove(TShiftState shift, int x, int y) {
  const auto life = Life();
  TElButtonControl::MouseMove(shift, x, y);
  if (life.expired()) return;
  Restyle(hot_, PartAt({x, y}));
  if (dragging_) Press(hot_);
}

void TCustomElPopupButton::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  const auto life = Life();
  TElButtonControl::MouseUp(button, shift, x, y);
  if (life.expired() || button != mbLeft) return;
  const bool dragged = std::exchange(dragging_, false);
  const Part part = PartAt({x, y});
  if (part == Part::None) Restyle(hot_, part);
  if (dragged && part == Part::Body && IsEnabledWithParents()) return Activate();
  Press(Part::None);
  if (dragged && part == Part::Arrow) return DoClick(true);
  if (std::string reference; LinkAt({x, y}, reference)) DoLinkClick(reference);
}

void TCustomElPopupButton::WMLButtonDblClk(TMouseMessage& m) {
  const auto life = Life();
  TElButtonControl::WMLButtonDblClk(m);
  if (!life.expired() && down_) DblClick();
}

void TCustomElPopupButton::CMMouseEnter() {
  Restyle(hot_, PartAt(ScreenToClient(GetCursorPos())) == Part::Arrow ? Part::Arrow : Part::Body);
  TElButtonControl::CMMouseEnter();
}

void TCustomElPopupButton::CMMouseLeave() {
  Restyle(hot_, Part::None);
  TElButtonControl::CMMouseLeave();
}

void TCustomElPopupButton::CMEnabledChanged() {
  pressed_ = hot_ = Part::None;
  dragging_ = space_held_ = false;
  TElButtonControl::CMEnabledChanged();
}

// ---- Keyboard ----

void TCustomElPopupButton::KeyDown(int& key, TShiftState shift) {
  const auto life = Life();
  TElButtonControl::KeyDown(key, shift);
  if (life.expired() || !CanFocus()) return;
  if (key == vkDown && shift.alt && use_arrow_ && pull_down_menu_ && pull_down_menu_->AutoPopup) {
    key = 0;
    return DoClick(true);
  }
  if (!shift.NoKeys() || (key != vkSpace && key != vkReturn && key != vkEscape)) return;
  const int pressed_key = std::exchange(key, 0);
  if (pressed_key == vkReturn) return Activate();
  if (pressed_key == vkSpace) {
    space_held_ = true;
    Press(Part::Body);
  } else if (TForm* form = ParentForm()) {
    form->CMDialogKey(vkEscape, shift);
  }
}

void TCustomElPopupButton::KeyUp(int& key, TShiftState shift) {
  const auto life = Life();
  TElButtonControl::KeyUp(key, shift);
  if (!life.expired() && key == vkSpace && std::exchange(space_held_, false)) Activate();
}

void TCustomElPopupButton::WMKillFocus(TWinControl* next) {
  if (std::exchange(space_held_, false)) Press(Part::None);
  Invalidate();
}

void TCustomElPopupButton::CMFocusChanged(TWinControl* now) {
  const bool took_enter = TakesEnter();
  TElButtonControl::CMFocusChanged(now);
  if (took_enter != TakesEnter()) Invalidate();
}

}  // namespace quillbox::el
