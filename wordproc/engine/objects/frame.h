#pragma once

#include <array>
#include <optional>

#include "platform/ui/controls.h"
#include "wordproc/document/lists/references.h"
#include "wordproc/document/text/paragraph.h"

namespace quillbox::wp {

class TWPFrameObject;
class TWPObjectEnv;
class TWPRTFTextInput;

// One of the eight handles of the frame, numbered clockwise from the top left.
class TWPFrameObjectIcon : public TGraphicControl {
 public:
  static constexpr int kSize = 7;
  TWPFrameObjectIcon(TWPFrameObject& frame, int number);
  void Paint() override;

  // Which edges it moves: -1 the left or top one, 1 the right or bottom one, 0 neither.
  TPoint Edges() const;
  bool IsCorner() const { return number_ % 2 == 0; }

 protected:
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;

 private:
  TWPFrameObject& frame_;
  int number_;
};

// A child window of the editor over the selected object. Its handles resize the object, its body
// moves it, and a double click has it edited.
class TWPFrameObject : public TCustomControl {
 public:
  static constexpr int kBorder = 4;
  TWPFrameObject(TWPObjectEnv& env, TWinControl& editor);

  void ShowEntry(TTextObj* entry);  // null hides it. During a drag it stays where the mouse has it.
  void Follow(int dx, int dy);      // the text has scrolled by these pixels
  TWPFrameObjectIcon& Handle(int number) const { return *handles_.at(number); }

  // ---- Resizing; points of the screen ----
  void HandleMouseDown(TWPFrameObjectIcon& handle, TPoint point);
  void HandleMouseMove(TWPFrameObjectIcon& handle, TPoint point);
  void HandleMouseUp();

  void SetBounds(int left, int top, int width, int height) override;
  void Paint() override;
  void DblClick() override;

 protected:
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;

 private:
  struct Drag {
    TPoint start;  // on the screen
    TRect bounds;  // at the start
    bool resizes = false;
    bool keeps_ratio = false;
  };
  void ShowHandles();
  void PlaceHandles();
  void Place(const TRect& bounds) { SetBounds(bounds.left, bounds.top, bounds.Width(), bounds.Height()); }
  TRect Resized(const TWPFrameObjectIcon& handle, TPoint distance) const;
  void TakeSize(TTextObj& entry, const Drag& drag);
  void MoveBody(TPoint point);
  void Drop();
  TextPos DropTarget() const;
  TPoint PlaceInText() const;
  TMouseMessage ForEditor(TMouseButton button, TShiftState shift, int x, int y) const;

  TWPObjectEnv& env_;
  TWPRTFTextInput& engine_;
  std::array<TWPFrameObjectIcon*, 8> handles_{};  // it owns them as a component
  TTextObj* entry_ = nullptr;
  std::optional<Drag> drag_;
  std::optional<unsigned> double_clicked_;  // the tick count
};

}  // namespace quillbox::wp
