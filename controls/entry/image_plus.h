#pragma once

#include "platform/ui/controls.h"
#include "platform/ui/pictures.h"

namespace quillbox {

// A picture at any size, with scroll bars when it is larger than its window.
class TImagePlus : public TCustomControl {
 public:
  explicit TImagePlus(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  TPicture& Picture() { return picture_; }
  int GetZoom() const { return zoom_; }  // percent, at least 1
  void SetZoom(int zoom);
  bool GetScrollBar() const { return scroll_bar_; }
  void SetScrollBar(bool on);
  bool GetAutoFit() const { return auto_fit_; }  // chooses the zoom once, when it is set
  void SetAutoFit(bool on);
  bool GetTransparent() const { return transparent_; }
  void SetTransparent(bool on);
  TPoint GetOffset() const { return offset_; }  // the visible part's corner, in pixels of the picture
  TNotifyEvent OnPaint;
  bool IncrementalDisplay = false;  // what has been loaded is painted at once
  TProgressEvent OnProgress;        // of the picture, while it is loaded

  TSize PreferredSize() override { return {105, 105}; }
  void Paint() override;
  void WMSize() override;
  void WMHScroll(TScrollMessage& m) override { Scroll(m, false); }
  void WMVScroll(TScrollMessage& m) override { Scroll(m, true); }
  void WMMouseWheel(TWheelMessage& m) override;

 protected:
  virtual void Progress(TProgressStage stage, int percent, bool redraw);

 private:
  // What is seen: a part of the picture and where it is drawn.
  struct View {
    TRect source;
    TSize target;
  };
  View ComputeView() const;
  void PictureChanged();
  void UpdateScrollBars();
  void Scroll(const TScrollMessage& m, bool vertical);
  void MoveTo(int position, bool vertical);

  TPicture picture_;
  int zoom_ = 100;
  bool scroll_bar_ = false;
  bool auto_fit_ = false;
  bool transparent_ = false;
  TPoint offset_;
};

}  // namespace quillbox
