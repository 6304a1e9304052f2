#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/progress.h"
#include "platform/ui/controls.h"

namespace quillbox {

class TMainMenu;

// A dialog has no buttons to minimise or maximise; only bsFixed and bsNoBorder keep their size.
enum TFormBorderStyle { bsSizeable, bsDialog, bsToolWindow, bsNoBorder, bsFixed };
enum TPosition { poDesigned, poScreenCenter, poOwnerFormCenter, poDefault };
enum TWindowState { wsNormal, wsMinimized, wsMaximized };
enum TCloseAction { caNone, caHide, caFree };

// A window of the desktop. Subclasses build their controls in the constructor; the
// window takes the size of its content unless SetClientSize was called.
class TForm : public TWinControl {
 public:
  explicit TForm(TComponent* owner = nullptr);
  ~TForm() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  void Show();  // once more: to the front
  void Hide();
  int ShowModal();  // runs until ModalResult is set; the title bar's close gives mrCancel
  void Close();     // asks OnCloseQuery, then OnClose
  void Release();   // frees the form after the current event
  bool IsModal() const { return modal_; }
  int GetModalResult() const { return modal_result_; }
  void SetModalResult(int result);

  void SetClientSize(int width, int height);
  TRect NormalBounds() const;                 // outer frame, as it is when neither minimised nor maximised
  void SetNormalBounds(const TRect& bounds);  // moved onto a visible screen
  TWindowState GetWindowState() const;
  void SetWindowState(TWindowState state);
  void SetBorderStyle(TFormBorderStyle style);
  void SetPosition(TPosition position) { position_ = position; }
  void SetStayOnTop(bool on);
  // While the left button is down on one of its controls: the window follows the pointer
  // as if its title bar had been grasped.
  void BeginMove();
  // The form's key events come before those of the control with the focus. Neither
  // sees what the dialog takes for itself: Tab, and Enter or Escape when they press a button.
  bool KeyPreview = false;
  // Of a window that asks one thing after another, which it tells by NewQuestion: keys wait in between.
  virtual bool IsAsking() const { return true; }

  TWinControl* GetActiveControl() const;
  void SetActiveControl(TWinControl* control);
  bool IsActive() const;
  void SetMenu(TMainMenu* menu);

  // Once for each showing, before the window is seen and with Showing() still false. A form
  // that stands inside another one has it once in its life, when its place is first seen.
  TNotifyEvent OnShow;
  TNotifyEvent OnHide, OnActivate, OnDeactivate;
  TEvent<TCloseAction&> OnClose;
  TEvent<bool&> OnCloseQuery;

  void SetText(const std::string& text) override;
  void SetBounds(int left, int top, int width, int height) override;
  TRect ClientRect() const override;  // without the menu bar
  TSize PreferredSize() override;
  bool CMDialogKey(int key, TShiftState shift) override;
  void CMVisibleChanged() override;

 protected:
  virtual void DoShow();
  virtual void DoHide();
  virtual void Activate();
  virtual void Deactivate();
  virtual void DoClose(TCloseAction& action);
  virtual bool CloseQuery();
  void NewQuestion();
  NativeWidget* CreateNative(NativeWidget* parent) override;
  void CreateWnd() override;

 private:
  friend struct ControlAccess;
  friend class TApplication;
  void ShowWindow();
  void HideWindow();
  void FitToContent();
  bool CloseModal();
  bool AskClose(TCloseAction& action);
  TRef<TWinControl> active_control_;  // has the focus, or gets it with the first showing
  TRef<TWinControl> focused_;         // who has been told that it was entered
  TMainMenu* menu_ = nullptr;
  TFormBorderStyle border_style_ = bsSizeable;
  TPosition position_ = poDefault;
  TWindowState window_state_ = wsNormal;
  int modal_result_ = 0;
  bool modal_ = false;
  bool shown_ = false;
  bool revealing_ = false;  // inside another window: OnShow has begun
  bool sized_ = false;
  bool stay_on_top_ = false;
  bool placed_ = false;  // by the program
  bool fitting_ = false;
  TRect outer_;                 // wanted for the whole frame once its width is known
  std::function<void()> wake_;  // ends the modal loop's sleep
};

// The program. main() makes it first:
//   TApplication app(argc, argv);  TForm1 form;  return app.Run(form);
class TApplication : public TComponent {
 public:
  TApplication(int& argc, char** argv);
  ~TApplication() override;

  int Run(TForm& main_form);  // until the main form is closed
  void Terminate();
  bool Terminated() const;
  TForm* MainForm() const { return main_form_.Get(); }
  std::string Title = "Quillbox";
  // False without a display; `why` says what to do. Ask before making the application.
  static bool DisplayAvailable(std::string& why);

  void ProcessMessages();
  // After the current event; dropped when `receiver` has died by then.
  void Post(TComponent* receiver, std::function<void()> call);

  // Everything that the toolkit calls in our code passes through here: what escapes
  // is shown, and the program goes on.
  void HandleException(const std::exception& error);
  TEvent<const std::exception&> OnException;  // in place of the message box; tests use it

  TEvent<THintInfo&> OnShowHint;
  void CancelHint();
  // What the program says about the part that she is at, for a status bar: the hint of the highlighted menu item.
  const std::string& GetHint() const { return hint_; }
  void SetHint(const std::string& hint);
  TNotifyEvent OnHint;

 private:
  friend struct ControlAccess;
  struct Impl;
  std::unique_ptr<Impl> impl_;
  TRef<TForm> main_form_;
  std::string hint_;
};
TApplication& Application();

class TScreen {
 public:
  TCursor GetCursor() const { return cursor_; }
  void SetCursor(TCursor cursor);  // for all windows; crDefault: each control's own
  TRect WorkArea() const;
  static constexpr int PixelsPerInch() { return 96; }
  TWinControl* ActiveControl() const;
  TForm* ActiveForm() const;
  TControl* ControlAt(TPoint screen) const;  // the one in front there; null outside the program
  const std::vector<TForm*>& Forms() const { return forms_; }
  // Sorted: the installed ones and the common names that have a stand-in. All can be printed.
  std::vector<std::string> Fonts() const;

 private:
  friend class TForm;
  TCursor cursor_ = crDefault;
  std::vector<TForm*> forms_;
};
TScreen& Screen();

// The hourglass while it lives.
class WaitCursor {
 public:
  WaitCursor() : old_(Screen().GetCursor()) { Screen().SetCursor(crHourGlass); }
  ~WaitCursor() { Screen().SetCursor(old_); }
  WaitCursor(const WaitCursor&) = delete;
  WaitCursor& operator=(const WaitCursor&) = delete;

 private:
  TCursor old_;
};

// One long pass at a time in the whole program. Whoever wants to start one, or to
// close or change what a pass works on, asks first.
//   RunningPass pass;  if (!pass) return;  // refused: another one runs
class RunningPass {
 public:
  RunningPass();
  ~RunningPass();
  explicit operator bool() const { return granted_; }
  static bool Active();
  RunningPass(const RunningPass&) = delete;
  RunningPass& operator=(const RunningPass&) = delete;

 private:
  bool granted_;
};

// The progress interface of engines in a window program: lets the windows live.
class WindowProgress : public TProgress {
 protected:
  void Pump() override { Application().ProcessMessages(); }
};

// Fixed classic sizes, so that what depends on them is the same everywhere.
struct SystemMetrics {
  static constexpr int scroll_bar_width = 16;
  static constexpr int edge = 2;
  static constexpr int border = 1;
  static constexpr int menu_check = 13;
  static constexpr int small_icon = 16;
  static constexpr int icon = 32;
  static constexpr int wheel_lines = 3;
  static constexpr int drag_distance = 4;
};
void Beep();
unsigned GetTickCount();                          // milliseconds
bool OpenAddress(const std::string& address);     // http, https, ftp; of mailto the address alone
bool OpenDocument(const std::string& file_name);  // with the desktop's program for it

}  // namespace quillbox
