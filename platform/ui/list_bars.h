#pragma once

#include "platform/ui/controls.h"

namespace quillbox {

// A combo box that also descends from this may draw the scroll bars of its open list.
class TListBarPainter {
 public:
  struct Bar {
    TCustomControl::ScrollInfo info;
    bool vertical = true;
    bool thumb_held = false;
  };
  virtual bool DrawListBar(TCanvas& canvas, const TRect& rect,
                           const Bar& bar) = 0;  // false: the standard look does

 protected:
  ~TListBarPainter() = default;
};

}  // namespace quillbox
