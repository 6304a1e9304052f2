#pragma once

#include <optional>

#include "platform/ui/input.h"
#include "wordproc/ui/base/part.h"

namespace quillbox::wp {

// Dragging the border between two cells. Points are pixels of the client area.
class ColumnResizing : public EditorPart {
 public:
  using PartOf::PartOf;

  TWPParRecord* CellAtBorder(TPoint at) const;  // the one on its left; null anywhere else
  bool Begin(TPoint at);                        // false: no border, or the text may not change
  bool Active() const { return drag_.has_value(); }
  void Drag(TShiftState shift, TPoint at);
  void End();

 private:
  struct State {
    int cell_index = 0;
    int x = 0;  // layout units
    bool resized = false;
  };
  std::optional<State> drag_;
};

}  // namespace quillbox::wp
