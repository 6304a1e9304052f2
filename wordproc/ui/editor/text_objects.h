#pragma once

#include "platform/ui/input.h"
#include "wordproc/document/objects/object.h"
#include "wordproc/ui/base/part.h"

namespace quillbox::wp {

class ControlObject;

// The point counts from the corner of the object.
using TTextObjectMouseEvent = TEvent<TTextObj&, TWPObject&, TMouseButton, TShiftState, TPoint>;

// What the editor does for pictures, fields and controls in its text. Points are pixels of the client area.
class EditorObjects : public EditorPart {
 public:
  explicit EditorObjects(TWPCustomRtfEdit& editor);

  // Gives a new object its handlers and, if it is linked, its data.
  void InitTextObject(ObjectPtr& object, bool& call_again);
  TTextObj* ObjectAtPoint(TPoint at) const;

  // ---- From the mouse. The first two answer whether an object took it. ----
  bool MouseDown(TMouseButton button, TShiftState shift, TPoint at);
  bool Click(TPoint at, bool is_double);
  void MouseMove(TMouseButton button, TShiftState shift, TPoint at);
  void MouseUp(TMouseButton button, TShiftState shift, TPoint at);
  void ForgetClicked();  // a click has gone into the text

  // ---- From the frame ----
  void MovePositionedObject(TTextObj& entry, TPoint to);  // pixels of the text at 100 %
  void MoveObjectChar(TTextObj& entry, TextPos to);

  TTextObjectMouseEvent OnTextObjectMouseDown, OnTextObjectMouseMove, OnTextObjectMouseUp;
  TEvent<TTextObj&, TWPObject&, bool& /*ignore*/> OnTextObjectClick;
  TEvent<TTextObj&, TWPObject&> OnTextObjectMove;
  TEvent<TTextObj&, bool /*it is being edited*/> OnTextObjectEdit;
  // These two have the object as their sender.
  TEvent<bool& /*call again*/> OnTextObjectCheckProperties;
  TWPTextObjectLoadStreamEvent OnTextObjectLoadStreamEvent;

 private:
  void RelayEventsOf(ControlObject& object);
  void ControlMouse(const TTextObjectMouseEvent& event, TObject* control, TMouseButton button, TShiftState shift,
                    TPoint at);
  void ControlClick(TObject* control);
  TTextObj* EntryOfControl(TObject* control) const;
  void FetchLinkedData(TWPObject& object);
  void FireMouse(const TTextObjectMouseEvent& event, TMouseButton button, TShiftState shift, TPoint at);
  void PutCursorAt(const TTextObj& entry);
  TextPos FindCharacterOf(const TTextObj& entry) const;

  TRef<TWPObject> clicked_;
  unsigned click_time_ = 0;
};

}  // namespace quillbox::wp
