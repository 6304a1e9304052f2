#pragma once

#include "controls/entry/entry_control.h"
#include "platform/ui/pictures.h"

namespace quillbox {

enum TMeterOrientation { moHorizontal, moVertical };

// A progress bar. A new percentage is seen at once, also in the midst of a long pass.
class TOvcCustomMeter : public TOvcGraphicControl {
 public:
  explicit TOvcCustomMeter(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  int GetPercent() const { return percent_; }  // as it was set; drawn within 0 to 100
  void SetPercent(int percent);
  TMeterOrientation GetOrientation() const { return orientation_; }
  void SetOrientation(TMeterOrientation orientation);  // without a picture width and height change places
  TBorderStyle GetBorderStyle() const { return border_style_; }
  void SetBorderStyle(TBorderStyle style);
  bool GetCtl3D() const { return ctl_3d_; }  // a border of two pixels
  void SetCtl3D(bool on);
  TColor GetUsedColor() const { return used_color_; }
  void SetUsedColor(TColor color);
  TColor GetUnusedColor() const { return unused_color_; }
  void SetUnusedColor(TColor color);
  TBitmap& UsedImage() { return used_image_; }  // in place of the colour, when not empty
  void SetUsedImage(const TBitmap& image);
  TBitmap& UnusedImage() { return unused_image_; }
  void SetUnusedImage(const TBitmap& image);
  bool GetShowPercent() const { return show_percent_; }
  void SetShowPercent(bool on);
  bool GetInvertPercent() const { return invert_percent_; }  // the text stands out from what is below it
  void SetInvertPercent(bool on);

  TSize PreferredSize() override;
  void Paint() override;

  // How much of a bar of this length is used. A part of less than three pixels is not
  // worth showing.
  static int UsedLength(int percent, int length);

 private:
  template <class T>
  void Set(T& field, T value);
  static void PaintPart(TCanvas& canvas, const TRect& part, TColor color, const TBitmap& image, const TRect& bar);
  void PaintText(TCanvas& canvas, const TRect& rect, const TRect& used);

  int percent_ = 33;
  TMeterOrientation orientation_ = moHorizontal;
  TBorderStyle border_style_ = bsSingle;
  bool ctl_3d_ = true;
  TColor used_color_ = clLime;
  TColor unused_color_ = clWindow;
  TBitmap used_image_, unused_image_;
  bool show_percent_ = false;
  bool invert_percent_ = true;
};

class TOvcMeter : public TOvcCustomMeter {
 public:
  using TOvcCustomMeter::TOvcCustomMeter;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
};

}  // namespace quillbox
