#pragma once

#include "platform/ui/graphics.h"

namespace quillbox {

enum TOvcBorderStyle { bpsSolid };

// One side of a control's own border.
class TOvcBorder : public TPersistent {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;

  TOvcBorderStyle GetBorderStyle() const { return border_style_; }
  void SetBorderStyle(TOvcBorderStyle style) { Set(border_style_, style); }
  bool GetEnabled() const { return enabled_; }
  void SetEnabled(bool on) { Set(enabled_, on); }
  TColor GetPenColor() const { return pen_color_; }
  void SetPenColor(TColor color) { Set(pen_color_, color); }
  TPenStyle GetPenStyle() const { return pen_style_; }
  void SetPenStyle(TPenStyle style) { Set(pen_style_, style); }
  int GetPenWidth() const { return pen_width_; }
  void SetPenWidth(int width) {
    if (width > 0) Set(pen_width_, width);
  }
  TNotifyEvent OnChange;

 private:
  template <class T>
  void Set(T& field, T value) {
    if (field == value) return;
    field = value;
    if (OnChange) OnChange(this);
  }
  TOvcBorderStyle border_style_ = bpsSolid;
  bool enabled_ = false;
  TColor pen_color_ = clBlack;
  TPenStyle pen_style_ = psSolid;
  int pen_width_ = 2;
};

class TOvcBorders : public TPersistent {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;
  TOvcBorder& LeftBorder() { return left_; }
  TOvcBorder& RightBorder() { return right_; }
  TOvcBorder& TopBorder() { return top_; }
  TOvcBorder& BottomBorder() { return bottom_; }

 private:
  TOvcBorder left_, right_, top_, bottom_;
};

}  // namespace quillbox
