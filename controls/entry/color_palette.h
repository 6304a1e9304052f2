#pragma once

#include "controls/entry/color_array.h"
#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

// Colour, column and row of the cell, its hint.
using TDFSColorHintTextEvent = TEvent<TColor, int, int, std::string&>;

// The small window that a colour button drops down: 4 x 5 colours, one more of the
// user's own and a button for any other. It closes as soon as it is left.
class TDFSColorButtonPalette : public TForm {
 public:
  explicit TDFSColorButtonPalette(TComponent* owner);
  static constexpr int kWidth = 72, kHeight = 121;

  TColorArrayClass& PaletteColors() { return palette_colors_; }
  TColorArrayClass& CustomColors() { return custom_colors_; }  // 16, of the colour dialog
  TColor CustomColor = clBtnFace;
  void SetSelectedColor(TColor color);  // one that is not there becomes the custom colour
  void SetOtherCaption(const std::string& caption) { other_->SetCaption(caption); }
  bool KeyClosed() const { return key_closed_; }

  TEvent<bool, TColor> OnColorSelected;  // whether it is the custom colour
  TNotifyEvent OnPaletteClose;
  TDFSColorHintTextEvent OnGetColorHintText;

  void MouseMove(TShiftState shift, int x, int y) override;
  void Click() override;
  void CMHintShow(THintInfo& info) override;

 protected:
  void PaintWindow(TCanvas& canvas) override;
  void KeyDown(int& key, TShiftState shift) override;
  void Deactivate() override;
  bool CloseQuery() override { return !in_dialog_; }
  void DoClose(TCloseAction& action) override;
  virtual void GetColorHintText(TColor color, int x, int y, std::string& hint);

 private:
  // (0, 0) is the custom colour, (-1, -1) no cell.
  static bool ValidCell(TPoint cell);
  static TPoint CellAt(TPoint p);
  TRect CellRect(TPoint cell) const;
  TColor CellColor(TPoint cell) const;
  void HighlightCell(TPoint cell);
  void Choose(TPoint cell);
  void ChooseOther();

  TColorArrayClass palette_colors_, custom_colors_;
  TButton* other_;
  TPoint highlight_{-1, -1};
  bool key_closed_ = false;
  bool in_dialog_ = false;
};

}  // namespace quillbox
