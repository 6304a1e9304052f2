#pragma once

#include "controls/el/drawing/frames.h"
#include "controls/el/drawing/theme.h"
#include "controls/el/forms/image_form.h"
#include "controls/el/forms/messages.h"
#include "platform/ui/list_bars.h"

namespace quillbox::el {

// A combo box that completes what is typed, whose list may be wider than it is and scroll sideways, and
// which without the theme has a flat border that follows the focus and the pointer.
class TCustomElAdvancedComboBox : public Themed<TCustomComboBox>,
                                  public TElMessageReceiver,
                                  public TListBarPainter {
 public:
  explicit TCustomElAdvancedComboBox(TComponent* owner, TComboBoxStyle style = csDropDown);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  bool AutoCompletion = false;
  bool HandleDialogKeys = false;  // Enter and Escape are its own
  bool HorizontalScroll = false;
  int DropDownWidth = 0;  // counts when it is not below the box's own
  int MaxLength = 0;      // of what is typed or pasted; 0: any
  int GetItemHeight() const { return item_height_; }
  void SetItemHeight(int height) { item_height_ = std::max(height, 0); }  // 0: as the font needs
  TEvent<TControlEvent&> OnListMessage, OnEditMessage;
  TEvent<TCanvas&, int, const TRect&, bool> OnDrawItem;  // index, place, selected
  TEvent<int&> OnMeasureItem;                            // the height of all items

  bool GetFlat() const { return flat_; }
  void SetFlat(bool on) { Restyle(flat_, on); }
  TElFlatBorderType GetActiveBorderType() const { return active_border_; }
  void SetActiveBorderType(TElFlatBorderType type) { Restyle(active_border_, type); }
  TElFlatBorderType GetInactiveBorderType() const { return inactive_border_; }
  void SetInactiveBorderType(TElFlatBorderType type) { Restyle(inactive_border_, type); }
  TColor GetLineBorderActiveColor() const { return active_line_; }
  void SetLineBorderActiveColor(TColor color) { Restyle(active_line_, color); }
  TColor GetLineBorderInactiveColor() const { return inactive_line_; }
  void SetLineBorderInactiveColor(TColor color) { Restyle(inactive_line_, color); }
  bool GetBtnFlat() const { return button_flat_; }
  void SetBtnFlat(bool on) { Restyle(button_flat_, on); }
  bool GetBtnThinFrame() const { return button_thin_; }
  void SetBtnThinFrame(bool on) { Restyle(button_thin_, on); }
  bool GetBtnTransparent() const { return button_transparent_; }
  void SetBtnTransparent(bool on) { Restyle(button_transparent_, on); }
  TCustomElImageForm* GetImageForm() const { return image_form_.LinkedForm(); }
  void SetImageForm(TCustomElImageForm* form) { image_form_.Follow(form); }

  unsigned WantedKeys() const override;
  void WMChar(TKeyMessage& m) override;
  bool Receive(const TElMessage& message) override { return RepaintForMessage(*this, message, false); }
  bool DrawListBar(TCanvas& canvas, const TRect& rect, const Bar& bar) override;

 protected:
  virtual int GetItemWidth(int index);
  virtual std::string GetItemText(int index) { return Items().Text(index); }
  std::string_view GetThemedClassName() const override { return "EDIT"; }
  void Change() override;
  void DropDown() override;
  void CloseUp() override;
  bool DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) override;
  int ItemHeight() const override;
  void ListEvent(TControlEvent& event) override;
  void PaintWindow(TCanvas& canvas) override;

 private:
  void Follow(TControlEvent& event);
  void Complete();
  TRect ButtonRect() const;
  void PaintFrame(TCanvas& canvas);
  void PaintButton(TCanvas& canvas, TElFlatBorderType border, TColor line);

  TImgFormChangeLink image_form_;
  TElFlatBorderType active_border_ = fbtSunken, inactive_border_ = fbtSunkenOuter;
  TColor active_line_ = clBlack, inactive_line_ = clBlack;
  bool flat_ = false, button_flat_ = false, button_thin_ = true, button_transparent_ = false;
  int item_height_ = 0;
  bool mouse_over_ = false;
};

class TElAdvancedComboBox : public TCustomElAdvancedComboBox {
 public:
  using TCustomElAdvancedComboBox::TCustomElAdvancedComboBox;
};

}  // namespace quillbox::el
