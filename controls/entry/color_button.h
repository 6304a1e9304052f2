#pragma once

#include "controls/entry/color_palette.h"

namespace quillbox {

enum TButtonStyle { bsAutoDetect, bsWin31, bsNew };

// A button that shows a colour and drops down a palette to choose another.
class TdfsColorButton : public TCustomControl {
 public:
  explicit TdfsColorButton(TComponent* owner);
  ~TdfsColorButton() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  static std::string Version() { return "TdfsColorButton v2.60"; }

  TColor GetColor() const { return color_; }
  void SetColor(TColor color) override;
  // Its place in the palette; 0 stands for OtherColor.
  int GetColorIndex() const { return color_index_; }
  void SetColorIndex(int index);
  TColor GetOtherColor() const { return other_color_; }
  void SetOtherColor(TColor color) { other_color_ = color; }
  TColorArrayClass& PaletteColors() { return palette_colors_; }
  TColorArrayClass& CustomColors() { return custom_colors_; }  // the 16 of the colour dialog

  bool ShowColorHints = true;
  bool CycleColors = false;  // a click beside the arrow goes on to the next colour
  bool GetFlat() const { return flat_; }
  void SetFlat(bool flat);
  TButtonStyle GetStyle() const { return style_; }  // is only kept
  void SetStyle(TButtonStyle style);
  std::string OtherBtnCaption = "&Other";
  std::string CustomColorsKey;  // where the program's settings keep CustomColors; empty: nowhere

  TNotifyEvent OnColorChange;
  TDFSColorHintTextEvent OnGetColorHintText;
  TDFSColorButtonPalette* Palette() const { return palette_; }  // null while it is closed

  TSize PreferredSize() override { return {45, 22}; }
  bool CMWantSpecialKey(int key) override { return key == vkReturn; }
  void Paint() override;
  void Click() override;
  void CMMouseEnter() override;
  void CMMouseLeave() override;
  void WMSetFocus(TWinControl* previous) override;
  void WMKillFocus(TWinControl* next) override;
  void Loaded() override;

 protected:
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
  void KeyDown(int& key, TShiftState shift) override;
  void KeyUp(int& key, TShiftState shift) override;
  void CreateWnd() override;
  virtual void InitDefaultColors();
  virtual std::string GetRegistryValueName() const;
  virtual void SaveCustomColors();
  virtual void LoadCustomColors();
  virtual void ColorChanged();

 private:
  void OpenPalette();
  void PaletteClosed();
  void Press(bool pressed);
  bool MouseInside() const;

  TColor color_ = clBlack;
  TColor other_color_ = clBtnFace;
  int color_index_ = 0;
  TColorArrayClass palette_colors_, custom_colors_;
  TDFSColorButtonPalette* palette_ = nullptr;
  TButtonStyle style_ = bsAutoDetect;
  bool flat_ = false;
  bool pressed_ = false;
  unsigned left_when_ = 0;   // the last time that a press on the button has closed the palette
  bool skip_click_ = false;  // that press has arrived here, too
  bool custom_colors_loaded_ = false;
  std::string registry_value_name_;
};

// "$00FF8000,$00FFFFFF,...": column by column.
std::string CustomColorsToText(const TColorArrayClass& colors);
void TextToCustomColors(const std::string& text, TColorArrayClass& colors);

}  // namespace quillbox
