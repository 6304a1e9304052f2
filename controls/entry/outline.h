#pragma once

#include "controls/entry/custom_outline.h"

namespace quillbox {

// A tree of texts, such as the exclusion list.
class TOutlinePlus : public TCustomOutline {
 public:
  using TCustomOutline::TCustomOutline;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
};

// One whose nodes have check marks, such as the category dictionary. What they mean
// is up to the program; they are never written to files.
class TOutlineCPlus : public TCustomOutline {
 public:
  using TCustomOutline::TCustomOutline;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  bool GetShowCheckBox() const { return show_check_box_; }
  void SetShowCheckBox(bool on);
  bool GetCheckChildren() const { return Tree().CheckChildren; }
  void SetCheckChildren(bool on) { Tree().CheckChildren = on; }  // a mark goes down to all below
  EOutlineChange OnChecked;                                      // the user has changed a mark

  void FullCollapse() { Tree().FullCollapse(); }
  void BeginUpdate() { Tree().BeginUpdate(); }  // until its end adding returns -1
  void EndUpdate() { Tree().EndUpdate(); }
  void MoveTo(int destination, int source, outline::TAttachMode mode) { Tree().MoveTo(destination, source, mode); }
  // Leaves out the unchecked entries with a weight, "DOG (1)".
  void SaveCheckedToFile(const std::string& name) { Tree().SaveToFile(name, true); }

  // The user can drag nodes: between two others, or onto one to become its last child.
  bool DragNodes = false;
  // A node was dropped at a place, and the program moves it or not. Nobody asked: it moves.
  TEvent<outline::TOutlineNodePlus&, outline::TOutlineNodePlus&, outline::TAttachMode> OnMove;

  void WMTimer(int id) override;

 protected:
  int CheckWidth() const override { return show_check_box_ ? kBoxSize + 3 : 0; }
  void DrawCheck(const outline::TOutlineNodePlus& node, const TRect& cell) override;
  void NodePressed(outline::TOutlineNodePlus& node, Part part) override;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  void DragOver(TObject* source, int x, int y, bool& accept) override;
  void DragDrop(TObject* source, int x, int y) override;
  void PaintOverlay(TCanvas& canvas) override;

 private:
  static constexpr int kBoxSize = 15;
  struct Target {
    outline::TOutlineNodePlus* node = nullptr;  // null: the dragged node cannot go there
    outline::TAttachMode mode = outline::oaAddChild;
    TRect mark;  // a line between two rows, or the row
    friend bool operator==(const Target&, const Target&) = default;
  };
  Target TargetAt(int x, int y);
  void ShowTarget(const Target& target);
  bool show_check_box_ = false;
  bool can_drag_ = false;                    // the button is down on a node
  TRef<outline::TOutlineNodePlus> dragged_;  // that one, whatever is selected meanwhile
  TPoint pressed_at_;
  unsigned pressed_when_ = 0;
  Target target_;
};

}  // namespace quillbox
