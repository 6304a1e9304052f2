#pragma once

#include "platform/ui/list_controls.h"

namespace quillbox {

// A combo box that draws a flat frame and button of its own.
class TASGCustomCombo : public TCustomComboBox {
 public:
  explicit TASGCustomCombo(TComponent* owner);
  int GetButtonWidth() const { return button_width_; }
  void SetButtonWidth(int width);  // from 14 to 32; others are ignored
  bool GetFlat() const { return flat_; }
  void SetFlat(bool on);
  bool GetEtched() const { return etched_; }
  void SetEtched(bool on);
  int GetDropWidth() const { return drop_width_; }
  void SetDropWidth(int pixels);
  bool FocusBorder = false;                              // a sunken frame under the pointer and with the focus
  bool AutoFocus = false;                                // the pointer gives it the focus
  int MaxLength = 0;                                     // of what is typed; 0: no limit
  TEvent<TCanvas&, int, const TRect&, bool> OnDrawItem;  // of the open list: index, place, selected
  TEvent<int&> OnMeasureItem;                            // the height of all its items
  int GetItemHeight() const { return item_height_; }
  void SetItemHeight(int pixels) { item_height_ = pixels; }  // in the open list; 0: as the font needs

  void CMMouseEnter() override;
  void CMMouseLeave() override;
  void CMEnabledChanged() override;

 protected:
  void PaintWindow(TCanvas& canvas) override;
  bool DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) override;
  int ItemHeight() const override;
  void KeyPress(char& key) override;
  void DoEnter() override;
  void DoExit() override;
  void DropDown() override;
  void CloseUp() override;

 private:
  void PaintButton(TCanvas& canvas, bool active);

  int button_width_;
  int drop_width_ = 0;
  int item_height_ = 0;
  bool flat_ = true, etched_ = false, hot_ = false;
  TColor enabled_color_ = clNone;  // kept while it is disabled
  bool enabled_parent_color_ = false;
};

class TASGComboBox : public TASGCustomCombo {
 public:
  using TASGCustomCombo::TASGCustomCombo;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
};

}  // namespace quillbox
