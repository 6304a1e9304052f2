#include "platform/ui/src/events/focus.h"

#include "platform/base/ansi.h"
#include "platform/ui/menus.h"
#include "platform/ui/src/windows/form_host.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

// A focus change begun inside SetFocus hands its refusal to the caller; one that
// the toolkit began shows it.
bool g_called = false;
std::exception_ptr g_refusal;

int g_moves = 0;  // tells whether a handler has moved the focus itself

FormHost* HostOf(const TForm* form) {
  return form ? static_cast<FormHost*>(ControlAccess::Widget(*form)) : nullptr;
}

// The next one that the Tab key reaches and that is no button.
TWinControl* NextToWorkIn(const TForm& form, TWinControl* from) {
  TWinControl* const first = form.FindNextControl(from, true);
  TWinControl* next = first;
  while (next && IsButton(*next)) {
    next = form.FindNextControl(next, true);
    if (next == first) return nullptr;
  }
  return next;
}

}  // namespace

bool IsButton(const TControl& control) {
  return dynamic_cast<const TButton*>(&control) || dynamic_cast<const TSpeedButton*>(&control);
}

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
  HostOf(control.ParentForm())->ScrollTo(control);
  if (auto* edit = dynamic_cast<TEdit*>(&control)) edit->SelectAll();
  return true;
}

bool ControlAccess::FocusByClick(TWinControl& control) {
  clicked = &control;
  if (!control.tab_stop_ && !(control.control_style_ & csClickFocus)) return true;
  const TForm* form = control.ParentForm();
  if (!form || !control.CanFocus()) return true;
  WorksIn(control);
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
  if (to) WorksIn(*to);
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

// ---- Where she was working ----

void ControlAccess::KeyComes(TWinControl& control) {
  WorksIn(control);
  if (FormHost* host = HostOf(control.ParentForm())) host->ScrollTo(control);
}

void ControlAccess::WorksIn(TWinControl& control) {
  const TForm* form = control.ParentForm();
  FormHost* host = HostOf(form);
  if (!host || &control == form || IsButton(control)) return;
  host->worked_in = &control;
  host->strayed = false;
}

void ControlAccess::FocusNone(TForm& form) {
  const auto life = form.Life();
  Widget(form)->setFocus(Qt::OtherFocusReason);
  if (!life.expired()) MoveFocus(form, nullptr);
}

// A mouse click on a button takes the keyboard only for the click.
void ControlAccess::KeyboardBack(TControl& clicked) {
  TForm* form = clicked.ParentForm();
  if (!form || !form->shown_ || form->focused_ != dynamic_cast<TWinControl*>(&clicked) || !IsButton(clicked))
    return;
  TWinControl* to = HostOf(form)->worked_in.Get();
  if (!to || !to->CanFocus()) to = NextToWorkIn(*form, form->focused_.Get());
  to ? to->SetFocus() : FocusNone(*form);
}

// A control with the focus is disabled, hidden or taken away. Unless that is undone at once, the
// keyboard goes back to where she was working, or on to the next control that is no button.
void ControlAccess::FocusGone(TWinControl& control) {
  TForm* form = control.ParentForm();
  TWinControl* from = form ? form->active_control_.Get() : nullptr;
  if (!from || !form->shown_ || form->BeingDestroyed() || !control.ContainsControl(from)) return;
  const TRef<TWinControl> next(NextToWorkIn(*form, from));  // while its place is still known
  Application().Post(form, [form, next] {
    TWinControl* now = form->active_control_.Get();
    if (!form->shown_) return;
    if (now && now->CanFocus()) return now->SetFocus();  // the toolkit has taken it all the same
    const TRef<TWinControl> back = HostOf(form)->worked_in;
    if (back && back->CanFocus()) return back->SetFocus();
    TWinControl* to = next && next->CanFocus() ? next.Get() : NextToWorkIn(*form, nullptr);
    if (to)
      to->SetFocus();
    else
      FocusNone(*form);
    FormHost* host = back ? HostOf(form) : nullptr;
    if (!host) return;
    host->worked_in = back;
    host->strayed = true;
  });
}

void ControlAccess::FocusOpen(TWinControl& control) {
  TForm* form = control.ParentForm();
  const FormHost* host = HostOf(form);
  if (!host || !host->strayed || !control.ContainsControl(host->worked_in.Get())) return;
  Application().Post(form, [form] {
    const FormHost* now = HostOf(form);
    TWinControl* back = now && now->strayed ? now->worked_in.Get() : nullptr;
    if (form->shown_ && back && back->CanFocus()) back->SetFocus();
  });
}

// ---- Tab order ----

namespace {

struct Stops {
  const TWinControl* from;
  std::vector<TWinControl*> list;
  int place = -1;  // of `from`: itself, or the first behind it when it is no stop

  template <class Children>
  void Collect(const std::vector<TWinControl*>& order, bool reachable, const Children& children) {
    for (TWinControl* c : order) {
      const bool open = reachable && c->GetVisible() && c->GetEnabled();
      if (c == from) place = static_cast<int>(list.size());
      if (open && c->GetTabStop()) list.push_back(c);
      Collect(children(c), open, children);
    }
  }
};

}  // namespace

TWinControl* TWinControl::FindNextControl(TWinControl* from, bool forward) const {
  Stops stops{from, {}};
  stops.Collect(tab_list_, true, [](TWinControl* c) -> const std::vector<TWinControl*>& { return c->tab_list_; });
  const int count = static_cast<int>(stops.list.size());
  if (count == 0) return nullptr;
  if (stops.place < 0 && !forward) return stops.list.back();
  if (stops.place < 0) {  // a window or page is entered, and no button is to wait for a key there
    const auto field = std::ranges::find_if_not(stops.list, [](const TWinControl* c) { return IsButton(*c); });
    return field == stops.list.end() ? stops.list.front() : *field;
  }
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
