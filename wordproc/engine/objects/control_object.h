#pragma once

#include "platform/ui/controls.h"
#include "wordproc/document/objects/object.h"

namespace quillbox::wp {

// An object that owns a window control. On the screen the control itself lies over the
// object's place; on paper and in pictures the object paints what the control holds.
class ControlObject : public TWPObject {
 public:
  TComponent* GetControl() const override { return control_.Get(); }
  void SetControl(TComponent* control) override;  // takes it; anything but a window control leaves none
  void PaintObject() override;
  void HideObject() override;
  void Paint() override;

  // The control's own events, for the editor. The control's TagObject is this object.
  TMouseEvent OnMouseDown, OnMouseUp;
  TMouseMoveEvent OnMouseMove;
  TNotifyEvent OnClick, OnDblClick;

 protected:
  ControlObject() { NoSharing = true; }
  // The control, if it is of that class.
  template <class T>
  T* ControlAs() const {
    return dynamic_cast<T*>(control_.Get());
  }
  void MoveControlTo(TComponent* window) override;
  void ControlChanged();  // by the user or the program

  virtual void WatchControl() = 0;  // has a new control call ControlChanged
  virtual void PlaceControl(TWinControl& control);
  virtual void PaintContent(TCanvas& canvas) = 0;  // into ScreenRect, in the object's font
  void PaintOneLine(TCanvas& canvas, int indent);

  // ---- HTML ----
  void ReadNameAndText(const TWPCustomTextReader& reader);  // and makes it one line high
  std::string NameAttribute() const;

 private:
  TRef<TWinControl> control_;
  bool showing_ = false;
};

}  // namespace quillbox::wp
