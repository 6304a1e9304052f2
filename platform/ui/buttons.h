#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/lists.h"
#include "platform/ui/controls.h"
#include "platform/ui/pictures.h"

namespace quillbox {

class TGroupBox : public TWinControl {
 public:
  explicit TGroupBox(TComponent* owner, const std::string& caption = {});
  TSize PreferredSize() override;
  TSize MinimumSize() override;
  TRect ClientRect() const override;  // inside frame and caption

 protected:
  NativeWidget* CreateNative(NativeWidget* parent) override;
  void PaintWindow(TCanvas& canvas) override;
};

class TButton : public TWinControl {
 public:
  explicit TButton(TComponent* owner, const std::string& caption = {});
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  int ModalResult = mrNone;  // given to the form before OnClick runs
  bool GetDefault() const { return default_; }
  void SetDefault(bool on);
  bool Cancel = false;
  // A double click is one command, unless each press takes a step, as those of "Next" and "Zoom in" do.
  void SetStepping(bool on);
  virtual void SetGlyph(const TBitmap& glyph);
  TSize PreferredSize() override;
  void Click() override;
  void CMTextChanged() override;
  void CMFocusChanged(TWinControl* now) override;
  bool CMDialogKey(int key, TShiftState shift) override;
  bool CMDialogChar(char character) override;

 protected:
  NativeWidget* CreateNative(NativeWidget* parent) override;
  bool TakesEnter() const { return active_; }

 private:
  bool default_ = false;
  bool active_ = false;  // Enter presses it
  TBitmap glyph_;
};

// A button to its dialog (Default, Cancel, ModalResult, accelerator) whose look, mouse and
// space bar are its descendant's. Its parent shows where it paints nothing.
class TCustomButton : public TButton {
 public:
  using TButton::TButton;
  TCanvas& Canvas();  // measures at any time; drawing outside Paint raises in tests
  virtual void Paint() {}

 protected:
  NativeWidget* CreateNative(NativeWidget* parent) override;
  void PaintWindow(TCanvas& canvas) override { Paint(); }
};

// More states of TFrameControl::PushButton.
enum : unsigned { fcDefault = 64, fcFocused = 128 };

enum TCheckBoxState { cbUnchecked, cbChecked, cbGrayed };

class TCheckBox : public TWinControl {
 public:
  explicit TCheckBox(TComponent* owner, const std::string& caption = {});
  bool GetChecked() const { return state_ == cbChecked; }
  void SetChecked(bool on) { SetState(on ? cbChecked : cbUnchecked); }
  void SetState(TCheckBoxState state);
  bool AllowGrayed = false;
  virtual void Toggle();  // as a click does
  TSize PreferredSize() override;
  void CMTextChanged() override;
  bool CMDialogChar(char character) override;

 protected:
  NativeWidget* CreateNative(NativeWidget* parent) override;

 private:
  TCheckBoxState state_ = cbUnchecked;
};

class TRadioButton : public TWinControl {  // one of those on the same parent is on
 public:
  explicit TRadioButton(TComponent* owner, const std::string& caption = {});
  bool GetChecked() const { return checked_; }
  void SetChecked(bool on);
  TSize PreferredSize() override;
  void CMTextChanged() override;
  bool CMDialogChar(char character) override;
  unsigned WantedKeys() const override { return kWantArrows; }

 protected:
  void KeyDown(int& key, TShiftState shift) override;
  NativeWidget* CreateNative(NativeWidget* parent) override;

 private:
  bool checked_ = false;
};

class TRadioGroup : public TGroupBox {
 public:
  explicit TRadioGroup(TComponent* owner, const std::string& caption = {});
  TStringList& Items() { return items_; }
  int GetItemIndex() const { return index_; }
  void SetItemIndex(int index);  // runs OnClick when it changes, as a click does
  void SetColumns(int columns);

 private:
  void Rebuild();
  TStringList items_;
  TWinControl* table_ = nullptr;
  std::vector<TRadioButton*> buttons_;
  int index_ = -1;
  int columns_ = 1;
};

class TSpeedButton : public TGraphicControl {  // never takes the focus
 public:
  explicit TSpeedButton(TComponent* owner, const std::string& caption = {});
  void SetGlyph(const TBitmap& glyph, int images = 1);  // side by side: normal, disabled
  int GroupIndex = 0;
  bool AllowAllUp = false;
  bool Flat = true;
  bool GetDown() const { return down_; }
  void SetDown(bool down);
  TSize PreferredSize() override;
  void Paint() override;
  void Click() override;  // in a group it goes down, or up again with AllowAllUp
  bool CMDialogChar(char character) override;

 protected:
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
  void CMMouseEnter() override;
  void CMMouseLeave() override;

  bool pressed_ = false, hot_ = false, down_ = false;
  TBitmap glyph_;
  int images_ = 1;
};

}  // namespace quillbox
