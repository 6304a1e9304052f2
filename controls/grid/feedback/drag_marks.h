#pragma once

#include "platform/ui/controls.h"

// What shows a column or row on its way to another place.
namespace quillbox {

// A green arrow that points at the place.
class TArrowWindow : public TCustomControl {
 public:
  enum class Direction { Up, Down, Right, Left };
  static constexpr int kSize = 11;
  TArrowWindow(TWinControl* grid, Direction direction);
  void ShowAt(TPoint middle);  // as near as the grid has room
  bool HitTest(TPoint) const override { return false; }
};

// The heading that follows the pointer.
class TPopupButton : public TCustomControl {
 public:
  explicit TPopupButton(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  bool Flat = false;
  void Paint() override;
  bool HitTest(TPoint) const override { return false; }
};

// The two arrows and the heading of one grid, made for the first move.
class DragMarks {
 public:
  explicit DragMarks(TWinControl& grid) : grid_(grid) {}
  void ShowHeading(const std::string& caption, const TRect& rect);
  // At both ends of an edge of the headings: an upright one for columns.
  void ShowArrows(TPoint from, TPoint to);
  void HideArrows();
  void Hide();

 private:
  TArrowWindow& Arrow(TArrowWindow::Direction direction);
  TWinControl& grid_;
  TRef<TPopupButton> heading_;
  TRef<TArrowWindow> arrows_[4];
};

}  // namespace quillbox
