#pragma once

#include <functional>
#include <string>

#include "platform/ui/list_controls.h"

namespace quillbox::spelling {

// A list box, with or without ticks, that shows a second text in the right half of each row.
template <class List>
class TwoColumnList : public List {
 public:
  using List::List;
  std::function<std::string(int row)> SecondText;

 protected:
  void DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) override {
    TRect first = rect, second = rect;
    first.right = second.left = (rect.left + rect.right) / 2 + kGap;
    List::DrawItem(canvas, index, first, selected);
    canvas.DrawText(SecondText(index), second, dtSingleLine | dtVCenter | dtNoPrefix | dtEndEllipsis);
  }

 private:
  static constexpr int kGap = 4;
};

}  // namespace quillbox::spelling
