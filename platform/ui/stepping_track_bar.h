#pragma once

#include "platform/ui/std_controls.h"

namespace quillbox {

// A track bar over a long range, which an arrow key moves by more than 1.
class TSteppingTrackBar : public TTrackBar {
 public:
  using TTrackBar::TTrackBar;
  int LineSize = 1;

 protected:
  NativeWidget* CreateNative(NativeWidget* parent) override;
};

}  // namespace quillbox
