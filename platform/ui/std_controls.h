#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/dates.h"
#include "platform/base/lists.h"
#include "platform/ui/buttons.h"
#include "platform/ui/controls.h"
#include "platform/ui/list_controls.h"
#include "platform/ui/pictures.h"
#include "platform/ui/text_controls.h"
#include "platform/ui/up_down.h"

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

class TPageControl;
class TTabSheet : public TWinControl {
 public:
  explicit TTabSheet(TComponent* owner, const std::string& caption = {});
  bool GetTabVisible() const { return tab_visible_; }
  void SetTabVisible(bool on);
  void CMTextChanged() override;

 private:
  friend class TPageControl;
  bool tab_visible_ = true;
};

class TPageControl : public TWinControl {
 public:
  explicit TPageControl(TComponent* owner);
  TTabSheet* AddPage(const std::string& caption);
  TTabSheet* InsertPage(int index, const std::string& caption);
  void MovePage(int from, int to);               // the page in front stays in front
  int IndexOfPage(const TTabSheet* page) const;  // -1: not one of its own
  int PageCount() const { return static_cast<int>(pages_.size()); }
  TTabSheet* Pages(int index) const { return pages_.at(index); }
  int GetActivePageIndex() const { return active_; }
  void SetActivePageIndex(int index);  // fires nothing
  TEvent<bool&> OnChanging;            // the user wants another page; false refuses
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
  int LineSize = 1;  // the step of an arrow; SetParams passes it on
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
  int Frequency = 1;  // of the ticks
  int LineSize = 1;   // the step of an arrow key
  TNotifyEvent OnChange;
  unsigned WantedKeys() const override { return kWantArrows; }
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
  TSize PreferredSize() override;
  void Paint() override;

 private:
  TPicture picture_;
};

class TPaintBox : public TGraphicControl {
 public:
  using TGraphicControl::TGraphicControl;
  TNotifyEvent OnPaint;
  void Paint() override {
    if (OnPaint) OnPaint(this);
  }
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
  void SetEnabled(bool on);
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
