#include "platform/ui/src/events/focus.h"

#include "platform/base/ansi.h"
#include "platform/ui/menus.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

// A focus change begun inside SetFocus hands its refusal to the caller; one that
// the toolkit began shows it.
bool g_called = false;
std::exception_ptr g_refusal;

int g_moves = 0;  // tells whether a handler has moved the focus itself

}  // namespace

void TWinControl::SetFocus() {
  if (!CanFocus()) throw EInvalidOperation("Cannot focus a disabled or invisible window");
  TForm* form = ParentForm();
  HandleNeeded();
  QWidget* widget = ControlAccess::Widget(*this);
  if (widget->hasFocus() && ControlAccess::FocusedOf(*form) == this) return;
  const auto life = Life();
  const bool outer = std::exchange(g_called, true);
  g_refusal = nullptr;
  const int moves = g_moves;
  widget->setFocus(Qt::OtherFocusReason);
  // In a window that is not the active one the toolkit tells nobody yet.
  if (moves == g_moves && !life.expired()) {
    try {
      ControlAccess::MoveFocus(*form, this);
    } catch (...) {
      g_refusal = std::current_exception();
    }
  }
  g_called = outer;
  if (g_refusal) std::rethrow_exception(std::exchange(g_refusal, nullptr));
}

bool TWinControl::FocusIfPossible() {
  if (!CanFocus()) return false;
  const auto life = Life();
  SetFocus();
  if (life.expired()) return false;
  const TForm* form = ParentForm();
  return form && ControlAccess::FocusedOf(*form) == this;
}

bool EnterByKey(TWinControl& control) {
  if (!control.FocusIfPossible()) return false;
  if (auto* edit = dynamic_cast<TEdit*>(&control)) edit->SelectAll();
  return true;
}

bool ControlAccess::FocusByClick(TWinControl& control) {
  if (!control.tab_stop_ && !(control.control_style_ & csClickFocus)) return true;
  const TForm* form = control.ParentForm();
  if (!form || !control.CanFocus()) return true;
  if (form->focused_ == &control && Widget(control) && Widget(control)->hasFocus()) return true;
  const auto life = control.Life();
  control.FocusIfPossible();
  return !life.expired() && form->focused_ == &control;
}

// Tells who is left and who is entered, with the holders in between. A holder of both
// notices nothing.
bool ControlAccess::MoveFocus(TForm& form, TWinControl* to) {
  if (form.focused_ == to) return true;
  const TRef<TForm> alive(&form);
  const TRef<TWinControl> target(to);
  const int move = ++g_moves;
  const auto overtaken = [&] { return !alive || move != g_moves || (to && !target); };

  for (TWinControl* left = form.focused_.Get(); left && left != &form && !left->ContainsControl(to);) {
    const TRef<TWinControl> next(left->GetParent());
    Hooked(*left, {EventKind::Exit}, [left] { left->CMExit(); });  // raising keeps the focus there
    if (overtaken()) return false;
    left = next.Get();
  }
  const TRef<TWinControl> from = form.focused_;
  form.focused_ = to;
  form.active_control_ = to;
  std::vector<TRef<TWinControl>> entered;
  for (TWinControl* c = to; c && c != &form && !(from && c->ContainsControl(from.Get())); c = c->GetParent())
    entered.push_back(TRef<TWinControl>(c));
  while (!entered.empty()) {
    if (TWinControl* next = entered.back().Get()) Hooked(*next, {EventKind::Enter}, [next] { next->CMEnter(); });
    if (overtaken()) return false;
    entered.pop_back();
  }
  const std::function<void(TWinControl&)> tell = [&](TWinControl& parent) {
    const auto children = parent.tab_list_;
    const auto life = parent.Life();
    parent.CMFocusChanged(to);
    for (TWinControl* child : children)
      if (!life.expired() && !overtaken()) tell(*child);
  };
  tell(form);
  return !overtaken();
}

// The toolkit has given the focus to a control's widget.
void ControlAccess::FocusArrived(TWinControl& control) {
  TForm* form = control.ParentForm();
  if (!form || &control == form) return;
  const TRef<TWinControl> alive(&control);
  const TRef<TWinControl> before = form->focused_;
  try {
    MoveFocus(*form, &control);
  } catch (...) {
    if (before && before != &control)
      if (QWidget* widget = Widget(*before)) widget->setFocus(Qt::OtherFocusReason);
    if (!g_called) throw;
    g_refusal = std::current_exception();
    return;
  }
  if (alive) control.WMSetFocus(before.Get());
}

// A control with the focus is disabled, hidden or taken away. Unless that is undone at
// once, the keyboard goes on with the next control.
void ControlAccess::FocusGone(TWinControl& control) {
  TForm* form = control.ParentForm();
  TWinControl* from = form ? form->active_control_.Get() : nullptr;
  if (!from || !form->shown_ || form->BeingDestroyed() || !control.ContainsControl(from)) return;
  const TRef<TWinControl> next(form->FindNextControl(from, true));  // while its place is still known
  Application().Post(form, [form, next] {
    const TWinControl* now = form->active_control_.Get();
    if (!form->shown_ || (now && now->CanFocus())) return;
    TWinControl* to = next && next->CanFocus() ? next.Get() : form->FindNextControl(nullptr, true);
    if (to && to->CanFocus()) to->SetFocus();
  });
}

// ---- Tab order ----

namespace {

struct Stops {
  const TWinControl* from;
  bool tab_stops_only;
  std::vector<TWinControl*> list;
  int place = -1;  // of `from`: itself, or the first behind it when it is no stop

  template <class Children>
  void Collect(const std::vector<TWinControl*>& order, bool reachable, const Children& children) {
    for (TWinControl* c : order) {
      const bool open = reachable && c->GetVisible() && c->GetEnabled();
      const bool stop = open && (c->GetTabStop() || !tab_stops_only);
      if (c == from) place = static_cast<int>(list.size());
      if (stop) list.push_back(c);
      Collect(children(c), open, children);
    }
  }
};

}  // namespace

TWinControl* TWinControl::FindNextControl(TWinControl* from, bool forward, bool tab_stops_only) const {
  Stops stops{from, tab_stops_only, {}};
  stops.Collect(tab_list_, true, [](TWinControl* c) -> const std::vector<TWinControl*>& { return c->tab_list_; });
  const int count = static_cast<int>(stops.list.size());
  if (count == 0) return nullptr;
  if (stops.place < 0) return forward ? stops.list.front() : stops.list.back();
  const bool is_stop = stops.place < count && stops.list[stops.place] == from;
  const int next = forward ? stops.place + (is_stop ? 1 : 0) : stops.place - 1;
  return stops.list[(next + count) % count];
}

// ---- Keys of the dialog ----

bool ControlAccess::DialogKey(TWinControl& control, int key, TShiftState shift) {
  unsigned bit = 0;
  switch (key) {
    case vkTab: bit = kWantTab; break;
    case vkLeft:
    case vkRight:
    case vkUp:
    case vkDown: bit = kWantArrows; break;
    case vkReturn:
    case vkEscape: bit = kWantAllKeys; break;
    default: return false;
  }
  const bool turns_page = key == vkTab && shift.ctrl;
  if (shift.alt || (!turns_page && (control.WantedKeys() & bit)) || control.CMWantSpecialKey(key)) return false;
  TForm* form = control.ParentForm();
  return form && form->CMDialogKey(key, shift);
}

bool ControlAccess::DialogChar(TWinControl& root, char character) { return root.CMDialogChar(character); }

bool TForm::CMDialogKey(int key, TShiftState shift) {
  const auto life = Life();
  if (TWinControl::CMDialogKey(key, shift)) return true;
  if (life.expired()) return true;
  TWinControl* from = focused_.Get();
  const bool arrows = key >= vkLeft && key <= vkDown;
  if ((key != vkTab && !arrows) || shift.ctrl || (arrows && !from)) return false;
  const bool forward = arrows ? key == vkRight || key == vkDown : !shift.shift;
  const TWinControl* group = arrows ? from->GetParent() : this;
  TWinControl* next = group->FindNextControl(from, forward);
  if (next && next != from) EnterByKey(*next);
  return true;
}

bool IsAccelerator(char letter, const std::string& text) {
  for (size_t i = 0; i + 1 < text.size(); ++i) {
    if (text[i] != '&') continue;
    if (text[i + 1] != '&') return UpperChar(text[i + 1]) == UpperChar(letter);
    ++i;
  }
  return false;
}

}  // namespace quillbox
