#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/base/component.h"
#include "wordproc/document/objects/object.h"
#include "wordproc/engine/editing/part.h"

namespace quillbox::wp {

class TWPFrameObject;

// What may be said about an object that is inserted. Sizes are twips; -1 keeps the proportions.
struct ObjectInsertion {
  std::string name;  // an object of that name that is in the text is inserted again, with the new picture
  std::string stream_name;
  int tag = 0;
  int width = 0;  // 0: its own
  int height = 0;
};

// Inserting, finding and deleting the objects of one engine, and the frame around the selected
// one. The editor owns it, and lets it die before the engine.
class TWPObjectEnv : public EditingPart {
 public:
  explicit TWPObjectEnv(TWPRTFTextInput& engine);
  ~TWPObjectEnv();
  TWPRTFTextInput& Engine() const { return engine_; }

  // ---- The editor's hooks. New objects are offered to the document's OnTextObjectCheck. ----
  std::function<bool()> CanEdit;
  TNotifyEvent OnChanged;      // the frame has resized an object
  bool ChangePending = false;  // set instead while there is no handler
  // The frame was dragged: a floating object to a point of the text, in pixels at 100 %; another to
  // a place in it. The handlers do the moving.
  TEvent<TTextObj&, TPoint> OnObjectMove;
  TEvent<TTextObj&, TextPos> OnObjectDrop;
  TEvent<TTextObj&, bool /*it is being edited*/> OnTextObjectEdit;  // a double click on the frame

  // ---- Inserting at the cursor, one undo step. The number of the new entry; 0 when nothing came. ----
  int InsertObject(const ObjectPtr& object) { return InsertObjectEx(object, {}); }
  int InsertObjectEx(const ObjectPtr& object, const ObjectInsertion& how);
  int InsertObjectEx(const Picture& picture, const ObjectInsertion& how);
  // A TBitmap or TMetafile, or a TPicture or TImage with one. Anything else raises.
  int InsertObject(const TPersistent& graphic) { return InsertObjectEx(graphic, {}); }
  int InsertObjectEx(const TPersistent& graphic, const ObjectInsertion& how);
  RefType Placement = RefType::InLine;  // of the objects that are inserted from now on
  int RelX = 0;
  int RelY = 0;

  // ---- Their characters. The two that change record undo steps; the caller has the text shown. ----
  int FindObjectPos(const TWPParRecord& par, int reference) const;  // the offset, or -1
  int DeleteObjectChar(TWPParRecord& par, int reference);           // where it was, or -1
  void InsertObjectChar(TextPos place, int reference, bool ranged = false, bool is_end = false);
  // The cursor goes to the first object or opening mark, or closing mark, of that entry; for 0 to
  // that of any entry, or of any that is `among` these.
  bool GotoObjectMark(int reference, bool end_mark, const std::vector<int>* among = nullptr);

  TTextObj* FindReference(const TWPObject* object) const;
  TTextObj* ObjectAtPoint(TPoint point) const;  // layout units
  void DeleteObject(const TWPObject* object);
  void DeleteFramedObject();

  // ---- The frame ----
  void SetFramedObject(TTextObj* entry);  // selects it; null: none
  TTextObj* FramedEntry() const { return framed_; }
  TWPObject* GetFramedObject() const { return framed_ ? framed_->Object.get() : nullptr; }
  void HideFrame();     // and the object is no longer selected
  void RefreshFrame();  // after the zoom or an option has changed; it follows edits and scrolling by itself
  TWPFrameObject* Frame() const;  // null until it was needed

  // ---- For the engine and the frame ----
  bool MayEdit() const;
  void ShowFrame(TTextObj* entry);
  void ScrollFrame(int dx, int dy);

 private:
  ObjectPtr SharedObject(const std::string& name, const Picture& picture) const;
  int Insert(ObjectPtr object, const ObjectInsertion& how);
  void DeleteEntry(TTextObj* entry);

  TTextObj* framed_ = nullptr;
  TRef<TComponent> frame_;
};

}  // namespace quillbox::wp
