#pragma once

#include <functional>
#include <string>

#include "platform/base/component.h"
#include "platform/base/geometry.h"
#include "wordproc/document/lists/references.h"
#include "wordproc/document/objects/object_canvas.h"

namespace quillbox::wp {

// What ties an object to the text in which it stands.
class TWPObjectBase : public TComponent {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  TWPRTFText* Text = nullptr;
  TTextObj* Reference = nullptr;  // its entry; of several, the one at work
  bool Initialised = false;       // InitializeObjects has offered it to the editor
  bool NoSharing = false;         // entries never share it, though it has a name
  int ObjTag = 0;
  std::string ObjName;
  std::string FileName;
  // The last entry gives it up. Who wants to keep it copies the pointer and clears `free`.
  std::function<void(const ObjectPtr& object, bool& free)> OnReleaseObject;

  // ---- Size in twips ----
  bool SizeSet = false;  // by a setter
  virtual int GetNaturalWidth() { return 1001; }
  virtual int GetNaturalHeight() { return 721; }

  // ---- Painting. The host sets the rectangles and the canvas. ----
  TRect ScreenRect;  // where Paint draws
  TRect LayoutRect;
  ObjectCanvas* Canvas = nullptr;
  bool ForeignCanvas = false;  // it is not the text's own
  bool Place();                // has ScreenRect set; whether that lies in the window
  bool IsVisible();            // has LayoutRect set
  virtual void Changed();      // has it painted again
  virtual void PaintBackground(ObjectCanvas& canvas);
  virtual void BeforePaint() {}
  virtual void Paint() {}
  virtual void PaintObject() { Paint(); }  // a control shows its window instead
  virtual void HideObject() {}

  // ---- Editing ----
  virtual void Select(bool on);
  virtual void EditStart() {}
  virtual void EditEnd() {}
  virtual std::string GetTextA() const { return {}; }
  virtual std::string GetTextB() const { return {}; }

 private:
  bool in_change_ = false;
};

}  // namespace quillbox::wp
