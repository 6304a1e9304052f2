#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/component.h"
#include "platform/ui/cursors.h"
#include "platform/ui/graphics.h"
#include "platform/ui/input.h"

namespace quillbox {

class TWinControl;
class TForm;
class TPopupMenu;
struct NativeWidget;  // the toolkit's widget behind a window control; never seen above this layer

enum TAlign { alNone, alTop, alBottom, alLeft, alRight, alClient };
enum TAlignment { taLeftJustify, taRightJustify, taCenter };
enum TBorderStyle { bsNone, bsSingle };

enum TDragMode { dmManual, dmAutomatic };  // automatic: the left button begins a drag

using TMouseEvent = TEvent<TMouseButton, TShiftState, int, int>;
using TMouseMoveEvent = TEvent<TShiftState, int, int>;
using TKeyEvent = TEvent<int&, TShiftState>;  // 0 consumes the key
using TKeyPressEvent = TEvent<char&>;         // '\0' consumes the character
using TWheelEvent = TEvent<TShiftState, int, TPoint, bool&>;
using TDragOverEvent = TEvent<TObject*, int, int, bool&>;  // source, place, accept
using TDragDropEvent = TEvent<TObject*, int, int>;
using TContextEvent = TEvent<TPoint, bool&>;

struct THintInfo {
  class TControl* control = nullptr;
  std::string text;
  TRect cursor_rect;  // the hint stays while the pointer is in it
  TPoint pos;         // on the screen
  TColor color = clInfoBk;
  bool can_show = true;
  bool html = false;
};

// What a control does by itself with the mouse, and how it takes its place.
enum : unsigned {
  csClickEvents = 1,   // press and release inside is a Click
  csDoubleClicks = 2,  // otherwise the second press is one more single press
  csCaptureMouse = 4,
  csTransparent = 8,  // its ground is that of its parent
  csClickFocus = 32,  // a click gives it the focus although the Tab key passes it by
  csGrows = 16,       // takes the whole height of a row in place of standing in its middle
};

// Anything with a place in a window. Properties that children take over from their
// parent (font, colour, hints) do so until they are set.
class TControl : public TComponent {
 public:
  explicit TControl(TComponent* owner);
  ~TControl() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  TWinControl* GetParent() const { return parent_; }
  virtual void SetParent(TWinControl* parent);
  TForm* ParentForm() const;

  int GetLeft() const { return bounds_.left; }
  int GetTop() const { return bounds_.top; }
  int GetWidth() const { return bounds_.Width(); }
  int GetHeight() const { return bounds_.Height(); }
  void SetLeft(int v) { SetBounds(v, GetTop(), GetWidth(), GetHeight()); }
  void SetTop(int v) { SetBounds(GetLeft(), v, GetWidth(), GetHeight()); }
  void SetWidth(int v) { SetBounds(GetLeft(), GetTop(), v, GetHeight()); }
  void SetHeight(int v) { SetBounds(GetLeft(), GetTop(), GetWidth(), v); }
  const TRect& BoundsRect() const { return bounds_; }
  virtual void SetBounds(int left, int top, int width, int height);
  virtual TRect ClientRect() const { return {0, 0, GetWidth(), GetHeight()}; }
  int ClientWidth() const { return ClientRect().Width(); }
  int ClientHeight() const { return ClientRect().Height(); }

  // ---- Layout: by alignment inside any parent, or by the boxes of layout.h. ----
  TAlign GetAlign() const { return align_; }
  void SetAlign(TAlign align);
  // The size that shows the content well, from font and text; boxes and aligned
  // parents ask for it. The minimum is never gone below.
  virtual TSize PreferredSize();
  virtual int HeightFor(int width) { return PreferredSize().cy; }  // wrapped texts need more in less width
  virtual TSize MinimumSize();                                     // down to this a window may be made smaller
  // A width or height that the program sets itself counts as preferred from then on.
  void SetMinSize(int width, int height);
  TSize MinSize() const { return min_size_; }
  void SetMaxSize(int width, int height);  // 0: no limit
  TSize MaxSize() const { return max_size_; }
  int GetStretch() const { return stretch_; }
  void SetStretch(int share);   // of the room left over in a row or column; 0: keeps its preferred size
  void SizeChangedByContent();  // call when PreferredSize() would answer something else

  bool GetVisible() const { return visible_; }
  void SetVisible(bool visible);
  void Show() { SetVisible(true); }
  void Hide() { SetVisible(false); }
  bool Showing() const;  // with all its parents
  bool GetEnabled() const { return enabled_; }
  virtual void SetEnabled(bool enabled);
  bool IsEnabledWithParents() const;
  void BringToFront();

  TFont& Font() { return font_; }
  const TFont& Font() const { return font_; }
  bool GetParentFont() const { return parent_font_; }
  void SetParentFont(bool on);
  TColor GetColor() const { return color_; }
  virtual void SetColor(TColor color);
  bool GetParentColor() const { return parent_color_; }
  void SetParentColor(bool on);

  // Caption of a label or button, content of an edit.
  virtual std::string GetText() const { return text_; }
  virtual void SetText(const std::string& text);
  std::string GetCaption() const { return GetText(); }
  void SetCaption(const std::string& text) { SetText(text); }

  const std::string& GetHint() const { return hint_; }
  void SetHint(const std::string& hint) { hint_ = hint; }
  bool ShowHint = true;
  TCursor GetCursor() const { return cursor_; }
  virtual void SetCursor(TCursor cursor);
  TPopupMenu* PopupMenu = nullptr;  // borrowed; shown by the right button and the menu key

  // ---- Drawing: in the paint pass only. These mark what is to be drawn; Update
  // and Repaint run the pass at once for what is marked. ----
  virtual void Invalidate();
  virtual void InvalidateRect(const TRect& rect);
  virtual void Update();
  virtual void Repaint();

  TPoint ClientToScreen(TPoint p) const;
  TPoint ScreenToClient(TPoint p) const;
  TPoint ClientOrigin() const { return ClientToScreen({0, 0}); }
  bool GetMouseCapture() const;
  void SetMouseCapture(bool on);

  // Dragging between any two controls of the program.
  void BeginDrag(bool immediate);  // false: after the pointer has moved some pixels
  static TObject* Dragging();      // the control being dragged, or null
  TDragMode DragMode = dmManual;
  TCursor DragCursor = crDrag;  // over a control that accepts it

  // For those who watch a control that is not theirs; a hook ends with its listener. The
  // last one added runs first. Setting `handled` before keeps the event from the other
  // hooks and from the control; setting it afterwards, from the other hooks.
  using THook = std::function<void(TControlEvent&)>;
  void AddHook(TComponent* listener, THook before, THook after = {});
  void RemoveHook(TComponent* listener);

  TNotifyEvent OnClick, OnDblClick, OnResize;
  TMouseEvent OnMouseDown, OnMouseUp;
  TMouseMoveEvent OnMouseMove;
  TWheelEvent OnMouseWheel;
  TContextEvent OnContextPopup;
  TDragOverEvent OnDragOver;
  TDragDropEvent OnDragDrop;
  TNotifyEvent OnStartDrag, OnEndDrag;

  // ---- What happens to a control. Each function's own body is the standard
  // behaviour: run it in the middle of your own, or not at all. ----
  virtual void WMLButtonDown(TMouseMessage& m);  // -> MouseDown, capture
  virtual void WMRButtonDown(TMouseMessage& m);
  virtual void WMMButtonDown(TMouseMessage& m);
  virtual void WMLButtonDblClk(TMouseMessage& m);  // -> MouseDown with double_click, DblClick
  virtual void WMMouseMove(TMouseMessage& m);      // -> MouseMove
  virtual void WMLButtonUp(TMouseMessage& m);      // -> Click when inside, MouseUp
  virtual void WMRButtonUp(TMouseMessage& m);      // -> popup menu
  virtual void WMMButtonUp(TMouseMessage& m);
  virtual void WMMouseWheel(TWheelMessage& m);  // unhandled ones go to the parent
  virtual void CMMouseEnter() {}
  virtual void CMMouseLeave() {}
  virtual TCursor CursorAt(TPoint p) { return cursor_; }
  virtual void CMHintShow(THintInfo& info) {}
  virtual bool CMDialogChar(char character) { return false; }  // Alt + letter; true: taken
  virtual void CMFontChanged();
  virtual void CMColorChanged();
  virtual void CMEnabledChanged();
  virtual void CMVisibleChanged();
  virtual void CMTextChanged();
  virtual void CMSysColorChange() { Invalidate(); }
  // False lets the mouse through to what lies behind.
  virtual bool HitTest(TPoint p) const { return true; }

  virtual void Click();
  virtual void DblClick();
  virtual void Resize();

 protected:
  virtual void MouseDown(TMouseButton button, TShiftState shift, int x, int y);
  virtual void MouseMove(TShiftState shift, int x, int y);
  virtual void MouseUp(TMouseButton button, TShiftState shift, int x, int y);
  virtual void DragOver(TObject* source, int x, int y, bool& accept);
  virtual void DragDrop(TObject* source, int x, int y);
  void Notification(TComponent* component, TOperation operation) override;
  void SetParentComponent(TComponent* parent) override;
  std::string text_;
  unsigned control_style_ = csClickEvents | csDoubleClicks | csCaptureMouse;

 private:
  friend class TWinControl;
  friend struct ControlAccess;  // the event bridge
  void TakeParentLook();
  void FontChanged();
  struct Hook {
    TRef<TComponent> listener;
    THook before, after;
  };
  std::vector<Hook> hooks_;
  TWinControl* parent_ = nullptr;
  TRect bounds_{0, 0, 0, 0};
  TSize min_size_, max_size_;
  TAlign align_ = alNone;
  int stretch_ = 0;
  bool visible_ = true, enabled_ = true;
  bool parent_font_ = true, parent_color_ = true;
  TFont font_;
  TColor color_ = clBtnFace;
  std::string hint_;
  TCursor cursor_ = crDefault;
  TSize set_size_;             // what the program asked for itself; 0: nothing
  int order_ = 0;              // among its siblings, as they were added
  bool pressed_here_ = false;  // a release inside will be a click
  bool taking_look_ = false;
};

// Drawn by its parent, without a window of its own; never has the focus.
class TGraphicControl : public TControl {
 public:
  using TControl::TControl;
  TCanvas& Canvas();  // measures at any time; drawing outside Paint raises in tests
  virtual void Paint() {}
};

enum TModalResult : int {
  mrNone = 0,
  mrOk = 1,
  mrCancel = 2,
  mrAbort = 3,
  mrRetry = 4,
  mrIgnore = 5,
  mrYes = 6,
  mrNo = 7,
  mrAll = 8
};

// A control with a window: it can have the focus and hold other controls. The
// window comes into being with the first showing of its form, or when something
// asks for it (HandleNeeded); before that, setters only store.
class TWinControl : public TControl {
 public:
  explicit TWinControl(TComponent* owner);
  ~TWinControl() override;  // frees the controls that still stand on it
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  int ControlCount() const { return static_cast<int>(controls_.size()); }
  TControl* Controls(int index) const { return controls_.at(index); }
  TControl* ControlAt(TPoint p) const;  // an enabled one
  bool ContainsControl(const TControl* control) const;

  bool HandleAllocated() const { return native_ != nullptr; }
  void HandleNeeded();
  void RecreateWnd();  // text, state and children survive
  NativeWidget* Native() const { return native_; }

  bool CanFocus() const;
  bool Focused() const;
  void SetFocus();  // raises EInvalidOperation "Cannot focus a disabled or invisible window"
  bool FocusIfPossible();
  bool GetTabStop() const { return tab_stop_; }
  void SetTabStop(bool on);
  int GetTabOrder() const;      // its place among the controls of its parent; -1: it has none
  void SetTabOrder(int place);  // -1: where it is
  // The next control that the Tab key reaches from `from`; null when there is none.
  TWinControl* FindNextControl(TWinControl* from, bool forward) const;

  void DisableAlign() { ++align_disabled_; }
  void EnableAlign();
  void Realign();
  TSize PreferredSize() override;  // of its children
  TSize MinimumSize() override;
  // Draws itself and its children at the canvas's origin.
  void PaintTo(TCanvas& canvas);
  // Draws only its own ground, for a child that lets it shine through.
  virtual void PaintBackground(TCanvas& canvas);

  void Invalidate() override;
  void InvalidateRect(const TRect& rect) override;
  void Update() override;
  void CMFontChanged() override;  // children that take the font over follow
  void CMColorChanged() override;
  void CMEnabledChanged() override;
  void CMVisibleChanged() override;
  void CMSysColorChange() override;
  void Loaded() override;

  TNotifyEvent OnEnter, OnExit;
  TKeyEvent OnKeyDown, OnKeyUp;
  TKeyPressEvent OnKeyPress;

  virtual void WMKeyDown(TKeyMessage& m);  // -> the form's preview, KeyDown
  virtual void WMKeyUp(TKeyMessage& m);
  virtual void WMChar(TKeyMessage& m);  // -> KeyPress
  virtual void WMSetFocus(TWinControl* previous) {}
  virtual void WMKillFocus(TWinControl* next) {}
  virtual void CMEnter();                           // -> DoEnter; only when the focus comes from another control
  virtual void CMExit();                            // -> DoExit; raising keeps the focus here
  virtual void CMFocusChanged(TWinControl* now) {}  // told to every control of the form
  virtual void WMHScroll(TScrollMessage& m) {}
  virtual void WMVScroll(TScrollMessage& m) {}
  virtual void WMSize() {}
  virtual bool CMDialogKey(int key, TShiftState shift);  // Enter, Escape, Tab, arrows that nobody wanted
  bool CMDialogChar(char character) override;
  virtual unsigned WantedKeys() const { return 0; }
  virtual bool CMWantSpecialKey(int key) { return false; }  // one key more that it wants for itself

  // The commands of an Edit menu or of the keyboard's own keys for them, sent to the
  // control with the focus. Ctrl+C and the like come as ordinary keys.
  virtual void WMCut() {}
  virtual void WMCopy() {}
  virtual void WMPaste() {}
  virtual void WMClear() {}
  virtual void WMUndo() {}

  // Files dropped from the desktop.
  bool GetAcceptFiles() const { return accept_files_; }
  void SetAcceptFiles(bool on);
  virtual void WMDropFiles(const std::vector<std::string>& names, TPoint at);  // -> OnDropFiles
  TEvent<const std::vector<std::string>&, TPoint> OnDropFiles;

  // Only these parts of it are seen and take the mouse; none: all of it.
  void SetRegion(std::vector<TRect> parts);

  // Send a key as if it had been typed here.
  void SendKeyDown(int key, TShiftState shift);
  void SendChar(char character);
  void SendWideText(std::u16string_view text);

 protected:
  virtual void CreateWnd();  // the window exists afterwards
  virtual void DestroyWnd();
  virtual NativeWidget* CreateNative(NativeWidget* parent);
  virtual void KeyDown(int& key, TShiftState shift);
  virtual void KeyUp(int& key, TShiftState shift);
  virtual void KeyPress(char& key);
  virtual void DoEnter();
  virtual void DoExit();
  virtual void AlignControls(TRect& rect);  // places the aligned children inside `rect`
  virtual void PaintWindow(TCanvas& canvas) {}
  virtual void ControlAdded(TControl* control) {}
  virtual void ControlRemoved(TControl* control) {}
  void GetChildren(const std::function<void(TComponent*)>& visit) override;

 private:
  friend class TControl;
  friend struct ControlAccess;
  void InsertControl(TControl* control);
  void RemoveControl(TControl* control);
  NativeWidget* native_ = nullptr;
  std::vector<TControl*> controls_;     // back to front
  std::vector<TWinControl*> tab_list_;  // in tab order
  int align_disabled_ = 0;
  std::vector<TRect> region_;
  bool accept_files_ = false;
  int next_order_ = 0;
  bool tab_stop_ = false;
  int tab_order_ = -1;  // as the program has set it; -1: it has not
  bool aligning_ = false;
  bool layout_stale_ = true;                // children must be placed again
  std::optional<TSize> preferred_, least_;  // as long as its content stays the same
};

// A window control that draws itself into an image of its own.
class TCustomControl : public TWinControl {
 public:
  explicit TCustomControl(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  TCanvas& Canvas();  // measures at any time; drawing outside Paint raises in tests
  virtual void Paint() {}
  // State that is drawn on top without painting the control again: rubber bands,
  // sizing lines, a pressed look. Called after Paint and after InvalidateOverlay.
  virtual void PaintOverlay(TCanvas& canvas) {}
  void InvalidateOverlay();

  TBorderStyle GetBorderStyle() const { return border_style_; }
  void SetBorderStyle(TBorderStyle style);
  TRect ClientRect() const override;  // without border and scroll bars

  // Built-in scroll bars; hidden when nothing is to be scrolled.
  struct ScrollInfo {
    int min = 0, max = 0;  // positions min .. max - page
    int page = 0;
    int line = 1;
    int position = 0;
    friend bool operator==(const ScrollInfo&, const ScrollInfo&) = default;
  };
  void SetScrollBar(bool vertical, const ScrollInfo& info);
  ScrollInfo GetScrollBar(bool vertical) const;
  void HideScrollBar(bool vertical);
  // Moves what is painted and marks only the uncovered strip.
  void ScrollContents(const TRect& area, int dx, int dy);

  // Timers with a number, as long as the window exists.
  void SetTimer(int id, int milliseconds);
  void KillTimer(int id);
  virtual void WMTimer(int id) {}

  // A caret, drawn blinking on top while the control has the focus.
  void SetCaret(const TRect& rect);
  void HideCaret();

 protected:
  void PaintWindow(TCanvas& canvas) override;
  NativeWidget* CreateNative(NativeWidget* parent) override;

 private:
  friend struct ControlAccess;
  TBorderStyle border_style_ = bsNone;
  ScrollInfo scroll_[2];
  bool scroll_visible_[2] = {false, false};
};

// True when `text` has an "&" before this letter, ignoring case: what bears the text
// is chosen with Alt and the letter.
bool IsAccelerator(char letter, const std::string& text);

// Who owns a control made for `parent`: its form, or the parent itself while it has none.
TComponent* OwnerFor(TWinControl* parent);

// Makes a control that stands on `parent`: auto* ok = Make<TButton>(row, "OK");
template <class T, class... Args>
T* Make(TWinControl* parent, Args&&... args) {
  T* control = new T(OwnerFor(parent), std::forward<Args>(args)...);
  control->SetParent(parent);
  return control;
}

}  // namespace quillbox
