#pragma once

#include "platform/base/geometry.h"

namespace quillbox {
class TCustomControl;
}

namespace quillbox::wp {

class TextView;

// The blinking caret of one editor.
class TCaret {
 public:
  TCaret(TCustomControl& control, const TextView& view) : control_(control), view_(view) {}

  bool IsShown() const { return shown_; }
  const TRect& Rect() const { return rect_; }
  void SetFocused(bool focused);
  void SetDisabled(bool disabled);  // it goes at once, and stays away
  void SetShowing(bool show);       // only while it is focused
  void UpdatePosition();            // from the view

 private:
  void Apply();

  TCustomControl& control_;
  const TextView& view_;
  TRect rect_{0, 0, 3, 16};
  bool shown_ = false;
  bool focused_ = false;
  bool disabled_ = false;
};

}  // namespace quillbox::wp
