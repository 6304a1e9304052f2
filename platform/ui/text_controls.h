#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/lists.h"
#include "platform/ui/controls.h"

// Setting the text or the value in code fires OnChange when it changes.
namespace quillbox {

class TCustomEdit : public TWinControl {
 public:
  explicit TCustomEdit(TComponent* owner);
  TNotifyEvent OnChange;
  virtual int GetSelStart() const = 0;
  virtual int GetSelLength() const = 0;
  virtual void Select(int start, int length) = 0;
  virtual std::string GetSelText() const = 0;
  virtual void SetSelText(const std::string& text) = 0;  // replaces the selection
  virtual void SelectAll() = 0;
  virtual bool GetReadOnly() const = 0;
  virtual void SetReadOnly(bool on) = 0;
  virtual void SetMaxLength(int length) = 0;  // 0: no limit
  virtual void CutToClipboard();
  virtual void CopyToClipboard();
  virtual void PasteFromClipboard();
  virtual void Undo() = 0;
  void WMCut() override { CutToClipboard(); }
  void WMCopy() override { CopyToClipboard(); }
  void WMPaste() override { PasteFromClipboard(); }
  void WMClear() override;
  void WMUndo() override { Undo(); }

  // Lines end at line breaks, not where they are wrapped; there is always one. Places
  // count as in GetText().
  virtual int LineCount() const { return 1; }
  virtual std::string LineText(int line) const { return line == 0 ? GetText() : std::string(); }
  virtual int LineStart(int line) const { return line == 0 ? 0 : -1; }  // -1: there is no such line
  virtual int LineFromPlace(int place) const { return 0; }
  virtual int FirstVisibleLine() const { return 0; }
  virtual void ScrollLines(int lines) {}
  virtual void ScrollCaretIntoView() {}
  virtual TPoint PointOfPlace(int place) = 0;  // the top left corner of that character, in the control
  virtual int PlaceAt(TPoint point) = 0;

  unsigned WantedKeys() const override { return kWantArrows | kWantChars; }

 protected:
  virtual void Change();
};

enum TEditCharCase { ecNormal, ecUpperCase, ecLowerCase };

class TEdit : public TCustomEdit {
 public:
  explicit TEdit(TComponent* owner, const std::string& text = {});
  std::string GetText() const override;
  void SetText(const std::string& text) override;
  int GetSelStart() const override;
  int GetSelLength() const override;
  void Select(int start, int length) override;
  std::string GetSelText() const override;
  void SetSelText(const std::string& text) override;
  void SelectAll() override;
  void Undo() override;
  bool GetReadOnly() const override;
  void SetReadOnly(bool on) override;
  void SetMaxLength(int length) override;
  TPoint PointOfPlace(int place) override;
  int PlaceAt(TPoint point) override;
  void SetCharCase(TEditCharCase char_case);
  void SetPasswordChar(char c);
  void SetAlignment(TAlignment alignment);
  void SetPlaceholder(const std::string& text);
  void SetWidthInChars(int chars);  // the preferred width
  void SetBorderStyle(TBorderStyle style);
  void SetTextMargin(int right);  // room for a button inside
  TSize PreferredSize() override;
  ~TEdit() override;

 protected:
  NativeWidget* CreateNative(NativeWidget* parent) override;

 private:
  struct State;
  std::unique_ptr<State> state_;
};

class TMemo : public TCustomEdit {
 public:
  explicit TMemo(TComponent* owner);
  ~TMemo() override;
  TStrings& Lines();  // CR LF inside an added text gives several lines
  std::string GetText() const override;
  void SetText(const std::string& text) override;
  int GetSelStart() const override;
  int GetSelLength() const override;
  void Select(int start, int length) override;
  std::string GetSelText() const override;
  void SetSelText(const std::string& text) override;
  void SelectAll() override;
  void Undo() override;
  bool GetReadOnly() const override;
  void SetReadOnly(bool on) override;
  void SetMaxLength(int length) override;
  int LineCount() const override;
  std::string LineText(int line) const override;
  int LineStart(int line) const override;
  int LineFromPlace(int place) const override;
  int FirstVisibleLine() const override;
  void ScrollLines(int lines) override;
  void ScrollCaretIntoView() override;
  TPoint PointOfPlace(int place) override;
  int PlaceAt(TPoint point) override;
  void SetWordWrap(bool on);
  TSize PreferredSize() override;
  bool CMWantSpecialKey(int key) override;  // Enter, while it can be written in

 protected:
  void KeyPress(char& key) override;
  NativeWidget* CreateNative(NativeWidget* parent) override;

 private:
  struct State;
  std::unique_ptr<State> state_;
};

// A whole number with arrows. What is typed counts as soon as it lies within the limits; until then, and
// when it is left so, the number from before the typing does.
class TSpinEdit : public TWinControl {
 public:
  explicit TSpinEdit(TComponent* owner, int min = 0, int max = 0, int value = 0);  // min == max: no limits
  int GetValue() const { return value_; }
  void SetValue(int value);  // clamped
  int GetMinValue() const { return min_; }
  int GetMaxValue() const { return max_; }
  void SetRange(int min, int max);
  int Increment = 1;
  bool Wrap = false;                 // a step beyond one end leads to the other
  bool EmptyIsLeast = false;         // an emptied field counts as the smallest number
  std::function<bool(int)> OnAllow;  // narrower limits for what the user enters
  bool Allows(int value) const { return !OnAllow || OnAllow(value); }
  TNotifyEvent OnChange;
  std::string GetText() const override;
  void SetText(const std::string& text) override;
  TSize PreferredSize() override;
  unsigned WantedKeys() const override { return kWantArrows | kWantChars; }

 protected:
  NativeWidget* CreateNative(NativeWidget* parent) override;
  void DoEnter() override;

 private:
  void Take(int value);
  void Show(int value);
  int min_, max_, value_;
};

}  // namespace quillbox
