#include "wordproc/document/lists/references.h"

#include "platform/base/collation.h"
#include "wordproc/document/document.h"
#include "wordproc/document/objects/object.h"

namespace quillbox::wp {

TTextObj& TWPObjReferenceList::AddObject(ObjectPtr object) {
  Add();
  TTextObj& entry = *Current();
  entry.Object = std::move(object);
  if (entry.Object) {
    entry.Object->Text = &text_;
    entry.Object->Reference = &entry;
  }
  return entry;
}

int TWPObjReferenceList::AddNamedReference(std::string_view name, int kind) {
  if (const TTextObj* found = FindField(name, kind)) return found->Number;
  TTextObj entry;
  entry.Type = RefType::Code;
  entry.Kind = kind;
  entry.FieldName = name;
  return InsertItem(std::move(entry));
}

int TWPObjReferenceList::NumberOfEntry(const TTextObj* entry) const {
  return entry && ItemByNumber(entry->Number) == entry ? entry->Number : 0;
}

int TWPObjReferenceList::NumberOfEntry(const TWPObject* object) const {
  if (!object) return 0;
  for (const TTextObj& entry : *this)
    if (entry.Object.get() == object) return entry.Number;
  return 0;
}

int TWPObjReferenceList::FindEntry(const TTextObj* entry) {
  SetCurrent(NumberOfEntry(entry));
  return CurrentNumber();
}

TTextObj* TWPObjReferenceList::FindEntryOfObject(const TWPObject* object) {
  return SetCurrent(NumberOfEntry(object));
}

TTextObj* TWPObjReferenceList::FindObjectByName(std::string_view name) {
  for (const TTextObj& entry : *this)
    if (entry.Object && AnsiSameText(entry.Object->ObjName, name)) return SetCurrent(entry.Number);
  return nullptr;
}

TTextObj* TWPObjReferenceList::FindField(std::string_view name, int kind) {
  const TTextObj* found = FindNamed(name, [kind](const TTextObj& entry) { return entry.IsCode(kind); });
  return found ? SetCurrent(found->Number) : nullptr;
}

int TWPObjReferenceList::ObjectAtPoint(TPoint point) {
  const auto is_hit = [&](const TTextObj& entry) {
    return PassesFilter(entry) && entry.Object && entry.Placed && entry.Rect.Contains(point);
  };
  if (Current() && is_hit(*Current())) return CurrentNumber();
  const auto found = std::find_if(begin(), end(), is_hit);
  return found == end() ? 0 : SetCurrent(found->Number)->Number;
}

std::vector<int> TWPObjReferenceList::FindNamedFields(std::string_view name, int kind) {
  std::vector<int> numbers;
  FindNamed(name, [&](const TTextObj& entry) {
    if (entry.IsCode(kind)) numbers.push_back(entry.Number);
    return false;
  });
  return numbers;
}

std::vector<TTextObj*> TWPObjReferenceList::CollectByType(RefType type) {
  std::vector<TTextObj*> entries;
  for (TTextObj& entry : *this)
    if (entry.Type == type) entries.push_back(&entry);
  return entries;
}

std::vector<std::string> TWPObjReferenceList::GetFieldNames(int kind, bool only_marked) const {
  std::vector<std::string> names;
  for (const TTextObj& entry : *this)
    if (entry.IsCode(kind) && (entry.Marked || !only_marked)) names.push_back(entry.FieldName);
  return names;
}

int TWPObjReferenceList::Release(int number) {
  if (TTextObj* entry = ItemByNumber(number); entry && !SnapshotMode) entry->Placed = false;
  return TWPCustomList::Release(number);
}

void TWPObjReferenceList::ItemLeaving(TTextObj& entry) {
  text_.Host().EntryLeaving(entry);
  if (text_.SelectedObject == &entry) text_.SelectedObject = nullptr;
  const ObjectPtr object = std::move(entry.Object);
  if (!object) return;
  object->Reference = object.use_count() > 1 ? ItemByNumber(NumberOfEntry(object.get())) : nullptr;
  if (object->Reference) return;

  IgnoringErrors([&] {
    bool free = true;
    if (object->OnReleaseObject) object->OnReleaseObject(object, free);
    if (free && text_.Events.OnTextObjectDestroying) text_.Events.OnTextObjectDestroying(text_.Sender(), *object);
  });
  object->Text = nullptr;
}

}  // namespace quillbox::wp
