#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/dates.h"
#include "platform/base/lists.h"
#include "platform/ui/controls.h"
#include "platform/ui/pictures.h"

// The standard controls. What a program sets fires an event when the value changes:
// check boxes, radio buttons, spin and number boxes, track bars, the text of edits
// and memos. It fires nothing for the index of combo and list boxes, the ticks of a
// check list, a speed button's Down and a page control's active page.

namespace quillbox {

class TLabel : public TGraphicControl {
 public:
  explicit TLabel(TComponent* owner, const std::string& caption = {});
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  TWinControl* FocusControl = nullptr;  // takes the focus for Alt + the letter after "&"
  TAlignment Alignment = taLeftJustify;
  bool WordWrap = false;
  bool EndEllipsis = false;
  bool Transparent = true;
  TSize PreferredSize() override;
  int HeightFor(int width) override;
  void Paint() override;
  bool CMDialogChar(char character) override;

 protected:
  void Notification(TComponent* component, TOperation operation) override;

 private:
  unsigned TextFlags() const;
};

class TPanel : public TCustomControl {
 public:
  explicit TPanel(TComponent* owner, const std::string& caption = {});
  TEdgeStyle BevelInner = esNone;
  TEdgeStyle BevelOuter = esNone;
  int BorderWidth = 0;
  TAlignment Alignment = taCenter;
  TSize PreferredSize() override;
  TSize MinimumSize() override;
  void Paint() override;

 protected:
  void AlignControls(TRect& rect) override;

 private:
  int Edge() const;  // bevels and border on one side
};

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

// ---- Buttons ----
class TButton : public TWinControl {
 public:
  explicit TButton(TComponent* owner, const std::string& caption = {});
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  int ModalResult = mrNone;  // given to the form before OnClick runs
  bool GetDefault() const { return default_; }
  void SetDefault(bool on);
  bool Cancel = false;
  void SetGlyph(const TBitmap& glyph);
  TSize PreferredSize() override;
  void Click() override;
  void CMTextChanged() override;
  void CMFocusChanged(TWinControl* now) override;
  bool CMDialogKey(int key, TShiftState shift) override;
  bool CMDialogChar(char character) override;

 protected:
  NativeWidget* CreateNative(NativeWidget* parent) override;

 private:
  bool default_ = false;
  bool active_ = false;  // Enter presses it
  TBitmap glyph_;
};

enum TCheckBoxState { cbUnchecked, cbChecked, cbGrayed };

class TCheckBox : public TWinControl {
 public:
  explicit TCheckBox(TComponent* owner, const std::string& caption = {});
  bool GetChecked() const { return state_ == cbChecked; }
  void SetChecked(bool on) { SetState(on ? cbChecked : cbUnchecked); }
  TCheckBoxState GetState() const { return state_; }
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
  int GetColumns() const { return columns_; }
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

// ---- Text ----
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
  void SetCharCase(TEditCharCase char_case);
  void SetPasswordChar(char c);
  void SetAlignment(TAlignment alignment);
  void SetPlaceholder(const std::string& text);
  void SetWidthInChars(int chars);  // the preferred width
  void SetBorderStyle(TBorderStyle style);
  void SetTextMargins(int left, int right);  // room for a button inside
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
  void SetWordWrap(bool on);
  // A stretch of the text in its own colour and weight, for read-only views.
  void Highlight(int start, int length, TColor color, bool bold, TColor background = clNone);
  void ClearHighlights();
  void ScrollToSelection();
  TSize PreferredSize() override;
  bool CMWantSpecialKey(int key) override;  // Enter, while it can be written in

 protected:
  void KeyPress(char& key) override;
  NativeWidget* CreateNative(NativeWidget* parent) override;

 private:
  struct State;
  std::unique_ptr<State> state_;
};

// A whole number with arrows. Empty text reads as the minimum.
class TSpinEdit : public TWinControl {
 public:
  explicit TSpinEdit(TComponent* owner, int min = 0, int max = 0, int value = 0);  // min == max: no limits
  int GetValue() const { return value_; }
  void SetValue(int value);  // clamped
  int GetMinValue() const { return min_; }
  int GetMaxValue() const { return max_; }
  void SetRange(int min, int max);
  int Increment = 1;
  TNotifyEvent OnChange;
  std::string GetText() const override;
  void SetText(const std::string& text) override;
  TSize PreferredSize() override;
  unsigned WantedKeys() const override { return kWantArrows | kWantChars; }

 protected:
  NativeWidget* CreateNative(NativeWidget* parent) override;

 private:
  int min_, max_, value_;
};

// ---- Lists ----
enum TComboBoxStyle { csDropDown, csDropDownList, csSimple };

class TCustomComboBox : public TWinControl {
 public:
  explicit TCustomComboBox(TComponent* owner, TComboBoxStyle style = csDropDownList);
  ~TCustomComboBox() override;
  TStringList& Items() { return items_; }  // also before the window exists; 200,000 items open at once
  int GetItemIndex() const;
  void SetItemIndex(int index);  // fires nothing; -1: none
  std::string GetText() const override;
  void SetText(const std::string& text) override;
  TComboBoxStyle GetStyle() const { return style_; }
  void SetStyle(TComboBoxStyle style);
  bool GetSorted() const { return items_.GetSorted(); }
  void SetSorted(bool on) { items_.SetSorted(on); }
  int GetDropDownCount() const { return drop_down_count_; }
  void SetDropDownCount(int lines) { drop_down_count_ = lines; }
  void SetDroppedWidth(int pixels) { dropped_width_ = pixels; }
  void SetWidthInChars(int chars);
  bool GetDroppedDown() const;
  void SetDroppedDown(bool open);
  int GetSelStart() const;
  int GetSelLength() const;
  void Select(int start, int length);
  TNotifyEvent OnChange;  // the user chose an item or changed the text
  TNotifyEvent OnDropDown, OnCloseUp, OnSelect;
  TSize PreferredSize() override;
  unsigned WantedKeys() const override { return kWantArrows | kWantChars; }

 protected:
  virtual void Change();
  virtual void DropDown();
  virtual void CloseUp();
  // Draws an item of the open list; false: the standard look does.
  virtual bool DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) { return false; }
  virtual int ItemHeight() const { return 0; }  // in the open list; 0: as the font needs
  // PaintWindow draws over the closed box.
  NativeWidget* CreateNative(NativeWidget* parent) override;

 private:
  // Keeps the index right while items come and go.
  class ComboItems : public TStringList {
   public:
    explicit ComboItems(TCustomComboBox& combo) : combo_(combo) {}
    int AddObject(const std::string& text, TObject* object) override;
    void Insert(int index, const std::string& text) override;
    void Delete(int index) override;
    void Clear() override;

   protected:
    void Changed() override;

   private:
    TCustomComboBox& combo_;
  };
  struct State;
  void ItemsChanged();
  std::unique_ptr<State> state_;
  TComboBoxStyle style_;
  ComboItems items_;
  int item_index_ = -1;
  int drop_down_count_ = 12;
  int dropped_width_ = 0;
};

class TComboBox : public TCustomComboBox {
 public:
  using TCustomComboBox::TCustomComboBox;
};

// The items of a list box. Selection and ticks belong to an item and move with it.
class TListBoxItems : public TStringList {
 public:
  enum Mark : unsigned char { Selected = 1, Checked = 2 };
  bool Has(int index, Mark mark) const;
  void Set(int index, Mark mark, bool on);
  void ClearMarks(Mark mark);
  int current = -1;

  int AddObject(const std::string& text, TObject* object) override;
  void Insert(int index, const std::string& text) override;
  void Delete(int index) override;
  void Clear() override;
  void Exchange(int a, int b) override;
  void Sort() override;

 private:
  void Inserted(int index);
  std::vector<unsigned char> marks_;  // as far as there are any
};

class TListBox : public TCustomControl {
 public:
  explicit TListBox(TComponent* owner);
  TStringList& Items() { return items_; }
  int GetItemIndex() const { return items_.current; }
  void SetItemIndex(int index);  // fires nothing; scrolls it into view
  bool MultiSelect = false;
  bool GetSelected(int index) const;
  void SetSelected(int index, bool on);
  int SelCount() const;
  int GetTopIndex() const { return top_index_; }
  void SetTopIndex(int index);
  int ItemAtPos(TPoint p) const;  // -1 below the last
  TRect ItemRect(int index) const;
  int ItemHeight() const;
  // Draws an item in place of the standard look.
  TEvent<TCanvas&, int, const TRect&, bool> OnDrawItem;
  TSize PreferredSize() override;
  void Paint() override;
  unsigned WantedKeys() const override { return kWantArrows; }
  void WMVScroll(TScrollMessage& m) override;
  void WMMouseWheel(TWheelMessage& m) override;
  void WMSize() override;
  void WMSetFocus(TWinControl* previous) override { Invalidate(); }
  void WMKillFocus(TWinControl* next) override { Invalidate(); }
  void CMFontChanged() override;

 protected:
  void KeyDown(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  virtual void ItemClicked(int index, TPoint p) {}
  virtual void DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected);
  virtual int ItemIndent() const { return 0; }  // what stands before the text
  bool Searching() const;                       // letters are being typed to find an item
  void ItemsChanged();

  TListBoxItems items_;

 private:
  void MoveTo(int index, TShiftState shift);  // by the user
  int VisibleItems() const;
  void UpdateScrollBar();
  void ShowCurrent();
  int top_index_ = 0;
  bool hidden_ = true;        // no room yet to show the current item in
  int anchor_ = -1;           // where a selection with Shift begins
  std::string typed_;         // letters typed to find an item
  unsigned last_typed_ = 0;
};

class TCheckListBox : public TListBox {
 public:
  explicit TCheckListBox(TComponent* owner);
  bool GetChecked(int index) const;
  void SetChecked(int index, bool on);  // fires nothing
  TNotifyEvent OnClickCheck;

 protected:
  void ItemClicked(int index, TPoint p) override;
  void KeyPress(char& key) override;
  void DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) override;
  int ItemIndent() const override;

 private:
  void Toggle(int index);
};

// ---- Pages, bars, pictures ----
class TPageControl;
class TTabSheet : public TWinControl {
 public:
  explicit TTabSheet(TComponent* owner, const std::string& caption = {});
  bool GetTabVisible() const { return tab_visible_; }
  void SetTabVisible(bool on);
  void CMTextChanged() override;
  TNotifyEvent OnShow;

 private:
  friend class TPageControl;
  bool tab_visible_ = true;
};

class TPageControl : public TWinControl {
 public:
  explicit TPageControl(TComponent* owner);
  TTabSheet* AddPage(const std::string& caption);
  int PageCount() const { return static_cast<int>(pages_.size()); }
  TTabSheet* Pages(int index) const { return pages_.at(index); }
  int GetActivePageIndex() const { return active_; }
  void SetActivePageIndex(int index);  // fires nothing
  TEvent<bool&> OnChanging;  // the user wants another page; false refuses
  TNotifyEvent OnChange;
  TSize PreferredSize() override;
  TSize MinimumSize() override;
  TRect ClientRect() const override;
  unsigned WantedKeys() const override { return kWantArrows; }
  bool CMDialogKey(int key, TShiftState shift) override;
  bool CMDialogChar(char character) override;

 protected:
  NativeWidget* CreateNative(NativeWidget* parent) override;
  void AlignControls(TRect& rect) override;
  void PaintWindow(TCanvas& canvas) override;
  void KeyDown(int& key, TShiftState shift) override;
  void ControlAdded(TControl* control) override;
  void ControlRemoved(TControl* control) override;

 private:
  friend class TTabSheet;
  void TabsChanged();
  void TabChosen(int index);
  TSize Measure(bool least);
  std::vector<TTabSheet*> pages_;
  int active_ = -1;
};

class TSplitter : public TCustomControl {  // resizes the aligned neighbour on its side
 public:
  explicit TSplitter(TComponent* owner);
  int MinSize = 30;
  TNotifyEvent OnMoved;
  TSize PreferredSize() override;
  TCursor CursorAt(TPoint p) override;
  void Paint() override;

 protected:
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;

 private:
  TControl* Neighbour() const;
  bool Upright() const { return GetAlign() == alLeft || GetAlign() == alRight; }
  TPoint start_;  // on the screen
  int start_size_ = 0;
  bool dragging_ = false;
};

class TScrollBar : public TWinControl {
 public:
  explicit TScrollBar(TComponent* owner, bool vertical = true);
  void SetParams(int position, int min, int max, int page);
  int GetPosition() const { return position_; }
  void SetPosition(int position);
  TNotifyEvent OnChange;
  TSize PreferredSize() override;

 protected:
  NativeWidget* CreateNative(NativeWidget* parent) override;

 private:
  bool vertical_;
  int position_ = 0, min_ = 0, max_ = 100, page_ = 1;
};

class TTrackBar : public TWinControl {
 public:
  explicit TTrackBar(TComponent* owner, int min = 0, int max = 10);
  int GetPosition() const { return position_; }
  void SetPosition(int position);
  void SetRange(int min, int max);
  int Frequency = 1;  // of the ticks
  TNotifyEvent OnChange;
  TSize PreferredSize() override;

 protected:
  NativeWidget* CreateNative(NativeWidget* parent) override;

 private:
  int min_, max_, position_;
};

class TImage : public TGraphicControl {
 public:
  explicit TImage(TComponent* owner);
  TPicture& Picture() { return picture_; }
  bool Stretch = false;
  bool Center = false;
  bool Proportional = false;
  TSize PreferredSize() override;
  void Paint() override;

 private:
  TPicture picture_;
};

class TPaintBox : public TGraphicControl {
 public:
  using TGraphicControl::TGraphicControl;
  TNotifyEvent OnPaint;
  void Paint() override { if (OnPaint) OnPaint(this); }
};

class TShape : public TGraphicControl {  // a rectangle in pen and brush; also a swatch or a rule
 public:
  explicit TShape(TComponent* owner);
  TPen Pen;
  TBrush Brush;
  void Paint() override;
};

enum TDateTimeKind { dtkDate, dtkTime };
class TDateTimePicker : public TWinControl {
 public:
  explicit TDateTimePicker(TComponent* owner, TDateTimeKind kind = dtkDate);
  TDateTime GetDateTime() const { return value_; }
  void SetDateTime(TDateTime value);
  TNotifyEvent OnChange;
  TSize PreferredSize() override;

 protected:
  NativeWidget* CreateNative(NativeWidget* parent) override;

 private:
  TDateTimeKind kind_;
  TDateTime value_;
};

class TTimer : public TComponent {
 public:
  explicit TTimer(TComponent* owner, int interval = 1000);
  ~TTimer() override;
  bool GetEnabled() const { return enabled_; }
  void SetEnabled(bool on);
  int GetInterval() const { return interval_; }
  void SetInterval(int milliseconds);
  TNotifyEvent OnTimer;

 private:
  void Restart();
  struct Impl;
  std::unique_ptr<Impl> impl_;
  int interval_;
  bool enabled_ = false;
};

}  // namespace quillbox
