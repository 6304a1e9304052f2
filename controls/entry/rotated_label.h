#pragma once

#include "controls/entry/entry_control.h"

namespace quillbox {

// A line of text at any angle.
class TOvcCustomRotatedLabel : public TOvcGraphicControl {
 public:
  explicit TOvcCustomRotatedLabel(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  // Degrees, anticlockwise, within -359 to 359. A font that cannot be turned gives way to Arial; one that is set
  // later ends the turning.
  int GetFontAngle() const { return font_angle_; }
  void SetFontAngle(int degrees);
  // Where a turned text begins. AutoSize places it and fits the control around it.
  int GetOriginX() const { return origin_x_; }
  void SetOriginX(int x) { Set(origin_x_, x); }
  int GetOriginY() const { return origin_y_; }
  void SetOriginY(int y) { Set(origin_y_, y); }
  bool GetAutoSize() const { return auto_size_; }
  void SetAutoSize(bool on);
  TAlignment GetAlignment() const { return alignment_; }  // of a text that is not turned
  void SetAlignment(TAlignment alignment) { Set(alignment_, alignment); }
  bool GetTransparent() const { return transparent_; }
  void SetTransparent(bool on) { Set(transparent_, on); }
  bool GetShadowedText() const { return shadowed_text_; }
  void SetShadowedText(bool on) { Set(shadowed_text_, on); }
  TColor GetShadowColor() const { return shadow_color_; }
  void SetShadowColor(TColor color) { Set(shadow_color_, color); }

  TSize PreferredSize() override;
  void Paint() override;
  void CMTextChanged() override;
  void CMFontChanged() override;
  void Loaded() override;

 protected:
  virtual bool CanTurn(const TFont& font) const;

 private:
  struct Extent {
    TSize size;
    TPoint origin;
  };
  Extent Measure() const;
  void AdjustSize();
  template <class T>
  void Set(T& field, T value) {
    if (field == value) return;
    field = value;
    Invalidate();
  }

  int font_angle_ = 0;
  int origin_x_ = 0, origin_y_ = 0;
  bool auto_size_ = false;
  TAlignment alignment_ = taLeftJustify;
  bool transparent_ = false;
  bool shadowed_text_ = false;
  TColor shadow_color_ = clBtnShadow;
};

class TOvcRotatedLabel : public TOvcCustomRotatedLabel {
 public:
  using TOvcCustomRotatedLabel::TOvcCustomRotatedLabel;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
};

}  // namespace quillbox
