#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/ui/src/bridge.h"

namespace quillbox {

using EventKind = TControlEvent::Kind;

// The toolkit's own handling of an event; runs in the middle of ours.
using NativeHandler = std::function<bool(QEvent&)>;

// Ties a widget of the toolkit to its control. Every widget that stands for a
// control has this as a second base.
class NativeLink {
 public:
  explicit NativeLink(TWinControl& control) : control(&control) {}
  virtual ~NativeLink() = default;
  virtual QPoint ClientOffset() const { return {}; }  // where the control's (0, 0) lies in the widget
  virtual void Invalidated(const QRect& area) {}      // in the widget's coordinates
  virtual void NativeContextMenu(QPoint screen) {}
  TWinControl* control;  // null once the control has died
  quint64 came = 0;      // into its place, or to be used there, by the clock of events
};

// The private side of controls, for the sources of this folder.
struct ControlAccess {
  // ---- Widgets ----
  static QWidget* Widget(const TWinControl& control) { return ToWidget(control.native_); }
  static NativeLink* Link(const TWinControl& control) { return dynamic_cast<NativeLink*>(Widget(control)); }
  static TWinControl* ControlOf(QWidget* widget);  // of the widget or the nearest around it
  static QPoint ClientOffset(const TWinControl& control);
  static void PlaceNative(TWinControl& control);
  static void DressNative(TWinControl& control);  // font, colours, enabled, cursor
  static void DropNative(TWinControl& control);
  static void AdoptBounds(TWinControl& control, const TRect& bounds);  // moved or sized from outside

  // ---- Layout (layout_rules.cpp) ----
  static TSize WantedSize(TControl& control);
  static TSize LeastSize(TControl& control);
  static int HeightIn(TControl& control, int width);  // wanted in this width
  static int Borders(const TWinControl& control);     // left and right, or top and bottom, together
  static void SetLeastWidth(TControl& control, int width) { control.min_size_.cx = width; }  // by its own parent
  static std::vector<TControl*> InOrder(const TWinControl& parent);  // visible ones, as they were added
  static std::vector<TControl*> AllInOrder(const TWinControl& parent);
  static void ContentChanged(TWinControl& parent);
  static void FlushLayout(TWinControl& control);
  // While controls are being placed nobody's handlers run, which might change or free
  // what is being placed; they hear of their new size when all is in its place.
  struct LayoutScope {
    LayoutScope();
    ~LayoutScope() noexcept(false);
  };
  static void Sized(TControl& control);
  static unsigned Style(const TControl& control) { return control.control_style_; }

  // ---- Painting (painting.cpp) ----
  static void PaintAll(TWinControl& control, TCanvas& canvas);  // ground, itself, graphic children
  static bool HasGraphicChildren(const TWinControl& control);
  static TCanvas& CanvasOf(TControl& control);
  static void ForgetCanvas(const TControl& control);  // its font has changed
  static void PaintNow(TWinControl& control);

  // ---- Events (event_bridge.cpp) ----
  static bool Dispatch(NativeLink& link, QWidget& widget, QEvent& event, const NativeHandler& native);
  static bool DragMoved();                                       // true: the move belongs to a drag
  static bool DragEnded(bool drop);                              // true: there was one
  static void WatchInner(TWinControl& control, QWidget& inner);  // an edit inside a composed widget
  // Called by the inherited functions of controls: the toolkit's part of the event
  // that is on its way to this control. Runs once.
  static bool RunNative(TControl& control);  // true: the toolkit made use of it
  static void ContextMenu(TControl& control, TPoint client);
  static TRef<TControl> capture;
  static TRef<TControl> hot;  // under the pointer
  // A window that has been shown or brought to the front and will be told by the
  // window system soon that it is the active one.
  static TRef<TForm> coming;
  static TRef<TForm> last_active;
  static TRef<TWinControl> clicked;
  static bool FilesDragged(TWinControl& control, QWidget& widget, QDropEvent& event);  // true: they are wanted

  // ---- Hooks (hooks.cpp) ----
  static void RunHooks(TControl& control, TControlEvent& event, bool before);
  // The control's own part of an event, between its hooks.
  template <class F>
  static void Hooked(TControl& control, TControlEvent event, F&& own_part) {
    if (control.hooks_.empty()) return own_part();
    const auto life = control.Life();
    RunHooks(control, event, true);
    const bool certain = event.kind >= EventKind::Enter && event.kind <= EventKind::VisibleChanged;
    if (!life.expired() && (certain || !event.handled)) own_part();
    if (!life.expired()) RunHooks(control, event, false);
  }

  // ---- Focus (focus.cpp) ----
  static bool MoveFocus(TForm& form, TWinControl* to);  // false: refused or overtaken
  static void FocusArrived(TWinControl& control);
  static bool FocusByClick(TWinControl& control);
  static void FocusGone(TWinControl& control);  // it can no longer have it
  static void FocusOpen(TWinControl& control);  // it can have it again
  static void KeyboardBack(TControl& clicked);  // from a button to where she was working
  static void WorksIn(TWinControl& control);    // she uses it by mouse or keys
  static void KeyComes(TWinControl& control);   // what she types in is seen
  static void FocusNone(TForm& form);           // keys go to the window alone
  static bool DialogKey(TWinControl& control, int key, TShiftState shift);
  static bool DialogChar(TWinControl& root, char character);
  static bool MenuKey(TForm& form, int key, TShiftState shift);
  static void ShowMenuBar(TForm& form);
  static TWinControl* FocusedOf(const TForm& form) { return form.focused_.Get(); }

  // ---- Forms ----
  static void FormActivated(TForm& form, bool active);
  static void FormStateChanged(TForm& form, TWindowState state) { form.window_state_ = state; }
  static void FormSized(TForm& form) { form.sized_ = true; }
  static void SettleFrame(TForm& form);
  static void Reveal(TForm& form);  // the place of a form inside another one is about to be seen
  static void FitForm(TForm& form) { form.FitToContent(); }
  static bool FormShown(const TForm& form) { return form.shown_; }
  static void ShowHint(THintInfo& info, QWidget& widget, TControl& control);
};

// A widget of the toolkit that passes its events through its control first.
template <class W>
class Wrapped : public W, public NativeLink {
 public:
  template <class... Args>
  Wrapped(TWinControl& control, Args&&... args) : W(std::forward<Args>(args)...), NativeLink(control) {
    W::setFocusPolicy(Qt::NoFocus);  // the focus goes where the controls say, also after a click
    W::setMouseTracking(true);
  }

 protected:
  bool event(QEvent* event) override {
    return ControlAccess::Dispatch(*this, *this, *event, [this](QEvent& e) { return W::event(&e); });
  }
};

inline bool ButtonHeld(const TShiftState& s) { return s.left || s.right || s.middle; }

}  // namespace quillbox
