#pragma once

#include "platform/ui/std_controls.h"

namespace quillbox {

class TOvcLabelInfo;

// A control that can have a label of its own.
class TOvcLabelledControl {
 public:
  virtual ~TOvcLabelledControl() = default;
  virtual TOvcLabelInfo& LabelInfo() = 0;
};

// A label that keeps its place beside a control, and the control its place beside it.
class TOvcAttachedLabel : public TLabel {
 public:
  explicit TOvcAttachedLabel(TComponent* owner, TControl* control = nullptr);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  TControl* GetControl() const { return control_.Get(); }
  void SetControl(TControl* control);
  void SetBounds(int left, int top, int width, int height) override;
  void Loaded() override;

 private:
  void TellControl();
  TRef<TControl> control_;
};

// The label of one control: whether it has one, and how far its lower left corner
// lies from the control's upper left. The control passes on what happens to it.
class TOvcLabelInfo : public TPersistent {
 public:
  explicit TOvcLabelInfo(TControl& control) : control_(control) {}
  ~TOvcLabelInfo() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  bool GetVisible() const { return visible_; }
  void SetVisible(bool visible);  // makes or frees the label
  int GetOffsetX() const { return offset_x_; }
  void SetOffsetX(int offset);
  int GetOffsetY() const { return offset_y_; }
  void SetOffsetY(int offset);
  TOvcAttachedLabel& Label() const;  // raises "Label not attached"

  // For the control.
  void ControlMoved();          // from SetBounds
  void ControlShownOrHidden();  // from CMVisibleChanged
  void ComponentRemoved(const TComponent* component);

 private:
  friend class TOvcAttachedLabel;
  void Attach(TOvcAttachedLabel* label);  // a label that names this control
  void TakeOffsets();
  void RepositionAttachedLabel();
  TControl& control_;
  TOvcAttachedLabel* label_ = nullptr;
  int offset_x_ = 0, offset_y_ = 0;
  bool visible_ = false;
  bool placing_ = false;
};

}  // namespace quillbox
