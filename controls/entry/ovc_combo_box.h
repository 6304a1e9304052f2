#pragma once

#include "controls/entry/borders.h"
#include "controls/entry/controller.h"
#include "controls/entry/entry_labels.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

enum TOvcComboStyle { ocsDropDown, ocsDropDownList };

// Colours of the frame around a combo box that lights up.
class TOvcHTColors : public TPersistent {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;
  TColor Highlight = clBtnHighlight;
  TColor Shadow = clBtnShadow;
};

// The last items chosen, the newest first.
class TOvcMRUList {
 public:
  int MaxItems = 3;
  // A text that is there already, whatever its letter case, moves to the top.
  void Add(const std::string& text, TObject* object);
  void Shrink();  // to MaxItems
  void Clear() { items_.Clear(); }
  int Count() const { return items_.GetCount(); }
  const TStringList& Items() const { return items_; }

 private:
  TStringList items_;
};

// A combo box that repeats the items chosen last at the top of its list and, after a
// pause, completes what is typed. Its form has a TOvcController.
class TOvcBaseComboBox : public TCustomComboBox, public TOvcLabelledControl {
 public:
  explicit TOvcBaseComboBox(TComponent* owner, TOvcComboStyle style = ocsDropDown);
  ~TOvcBaseComboBox() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  std::string About() const { return kEntryControlsVersion; }
  TOvcLabelInfo& LabelInfo() override { return label_info_; }

  TOvcController* GetController() const;  // the form's own, unless another was set
  void SetController(TOvcController* controller);
  TOvcComboStyle GetStyle() const { return style_; }
  void SetStyle(TOvcComboStyle style);
  int GetDroppedWidth() const { return dropped_width_; }
  void SetDroppedWidth(int pixels);  // -1: as wide as the box

  // ---- Recent items ----
  int GetMRUListCount() const { return mru_list_count_; }  // 0: none
  void SetMRUListCount(int count);
  TColor GetMRUListColor() const { return mru_list_color_; }
  void SetMRUListColor(TColor color);
  int RecentCount() const;  // so many items stand above the ordinary ones
  // The ordinary items are in order. While recent ones stand above them the list itself is not
  // sorted, and what is added finds its place before the user sees it.
  bool GetSorted() const { return sorted_below_recent_ || TCustomComboBox::GetSorted(); }
  void SetSorted(bool sorted);

  // ---- Typing ----
  int MaxLength = 0;  // 0: no limit
  bool AutoSearch = true;
  int GetKeyDelay() const { return key_delay_; }  // milliseconds
  void SetKeyDelay(int milliseconds);             // negative ones are ignored

  // ---- Look ----
  int GetItemHeight() const { return item_height_; }  // of the text
  void SetItemHeight(int pixels);
  bool GetHotTrack() const { return hot_track_; }  // flat until the mouse or the focus is there
  void SetHotTrack(bool on);
  bool GetHotTrackBorder() const { return hot_track_border_; }
  void SetHotTrackBorder(bool on);
  TOvcHTColors& HotTrackColors() { return hot_track_colors_; }
  bool GetCtl3D() const { return ctl_3d_; }  // is only kept
  void SetCtl3D(bool on) { ctl_3d_ = on; }
  TOvcBorders& Borders() { return borders_; }

  TNotifyEvent OnSelectionChange;
  TNotifyEvent AfterEnter, AfterExit;  // once the focus change is complete

  void SetBounds(int left, int top, int width, int height) override;
  void Click() override;
  void WMSetFocus(TWinControl* previous) override;
  void WMKillFocus(TWinControl* next) override;
  void CMMouseEnter() override;
  void CMMouseLeave() override;
  void CMFontChanged() override;
  void CMVisibleChanged() override;

 protected:
  virtual void SelectionChanged();
  void Notification(TComponent* component, TOperation operation) override;
  void CreateWnd() override;
  void DropDown() override;
  void CloseUp() override;
  void KeyDown(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;
  bool DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) override;
  int ItemHeight() const override { return item_height_ + 3; }
  void PaintWindow(TCanvas& canvas) override;

 private:
  void TakeOver(int index);  // among the recent items
  void RemoveRecent();
  void SortOrdinaryItems();
  bool Complete();  // what is typed, to the first item that begins so
  void CompleteLater();
  void StopCompleting();
  void BordersChanged();
  void PaintHot(TCanvas& canvas);

  TOvcLabelInfo label_info_;
  TRef<TOvcController> controller_;
  TOvcComboStyle style_;
  TOvcMRUList mru_;
  std::vector<std::string> recent_;  // the top of the list, as it was put there
  bool sorted_below_recent_ = false;
  int mru_list_count_ = 3;
  TColor mru_list_color_ = clWindow;
  int dropped_width_ = -1;
  int key_delay_ = 500;
  int completing_ = -1;  // a trigger of the timer there; -1: none
  TRef<TOvcController> completing_at_;
  bool last_was_backspace_ = false;
  bool dropped_ = false;
  bool chosen_in_list_ = false;
  int item_height_ = 0;
  bool hot_track_ = false;
  bool hot_track_border_ = true;
  bool ctl_3d_ = true;
  bool mouse_inside_ = false;
  TOvcHTColors hot_track_colors_;
  TOvcBorders borders_;
};

class TOvcComboBox : public TOvcBaseComboBox {
 public:
  using TOvcBaseComboBox::TOvcBaseComboBox;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
};

}  // namespace quillbox
