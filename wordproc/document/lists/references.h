#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/geometry.h"
#include "wordproc/document/lists/custom_list.h"

namespace quillbox::wp {

class TWPObject;
class TWPParRecord;
class TWPRTFText;
using ObjectPtr = std::shared_ptr<TWPObject>;  // made by MakeObject or by class name

enum class RefType : std::uint8_t {
  InLine,
  ParRelative,   // placed at RelX, RelY from its paragraph
  PageRelative,  // from the page
  Code,          // a bookmark or another code; it has no object
};
enum WrapSide : std::uint8_t { kAutomaticSide, kObjectAtLeft, kObjectAtRight, kNoWrapping, kNothingBeside };
inline constexpr int kBookmarkKind = 1;
inline constexpr int kPageReferenceKind = 3;

// What a character with afsIsObject stands for. The marks 2 and 3 of a range share one
// entry, and so do all bookmarks of one name.
struct TTextObj : ListItem {
  RefType Type = RefType::InLine;
  int Kind = 0;  // of a code
  ObjectPtr Object;
  std::string FieldName;  // of a bookmark, or the bookmark to which a page reference refers; see defs/names.h
  std::string Name;       // a code's command, a page reference's format, a picture's description
  std::string Text2;
  int Value = 0;
  bool IsStart = false;  // which of its marks a reader wrote last
  bool IsEnd = false;
  int Width = 0;  // twips
  int Height = 0;
  int RelX = 0;
  int RelY = 0;
  std::uint8_t Anchor = 0;             // flags of a positioned object
  std::uint8_t Wrap = kAutomaticSide;  // how the text flows around it

  // The layout's. `Placed` and `Par` are reset when the character or its paragraph goes.
  bool Placed = false;
  bool LayerFlag = false;  // reset when another text becomes the edited one
  TRect Rect;
  TWPParRecord* Par = nullptr;

  bool IsCode(int kind) const { return Type == RefType::Code && Kind == kind; }
  std::string& Key() { return FieldName; }
  const std::string& ItemText() const { return Name; }
  void SetItemText(std::string_view text) { Name = text; }
};

// Entries stay when their characters go, so that undo finds them again: whether a
// bookmark exists is a matter of its marks in the text.
class TWPObjReferenceList : public TWPCustomList<TTextObj> {
 public:
  explicit TWPObjReferenceList(TWPRTFText& text) : text_(text) {}

  TTextObj& AddObject(ObjectPtr object);  // may be null; ties the object to this text
  // The code of that name and kind, or a new one; it becomes current.
  int AddNamedReference(std::string_view name, int kind);

  TTextObj* FindReference(int number) const { return ItemByNumber(number); }
  int NumberOfEntry(const TTextObj* entry) const;  // 0 when it is not ours
  int NumberOfEntry(const TWPObject* object) const;
  // These make what they find the current entry.
  int FindEntry(const TTextObj* entry);
  TTextObj* FindEntryOfObject(const TWPObject* object);
  TTextObj* FindObjectByName(std::string_view name);
  TTextObj* FindField(std::string_view name, int kind);
  int ObjectAtPoint(TPoint point);  // in layout units

  std::vector<int> FindNamedFields(std::string_view name, int kind);
  std::vector<TTextObj*> CollectByType(RefType type);
  std::vector<std::string> GetFieldNames(int kind, bool only_marked) const;

  int Release(int number) override;
  bool SnapshotMode = false;  // an undo step gives back its uses: the entries stay placed

 private:
  void ItemLeaving(TTextObj& entry) override;
  TWPRTFText& text_;
};

}  // namespace quillbox::wp
