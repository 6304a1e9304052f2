#include "controls/entry/collections.h"

#include <algorithm>

#include "controls/entry/string_resources.h"
#include "platform/base/errors.h"

namespace quillbox {

// ---- The owner's side ----

TOvcCollection& TOvcCollectionStreamer::CollectionFor(const ClassInfo& item_class) const {
  if (collections_.empty()) throw Exception(LibraryString(30241));
  for (TOvcCollection* collection : collections_) {
    if (item_class.InheritsFrom(collection->ItemClass())) return *collection;
  }
  throw Exception(LibraryString(30246));
}

void TOvcCollectionStreamer::VisitStoredItems(const std::function<void(TComponent*)>& visit) const {
  for (const TOvcCollection* collection : collections_) {
    if (!collection->Stored) continue;
    for (int i = 0; i < collection->Count(); ++i) visit(collection->Item(i));
  }
}

void TOvcCollectionStreamer::CollectionsLoaded() {
  const auto collections = collections_;
  for (TOvcCollection* collection : collections) collection->Changed();
}

bool TOvcCollectionStreamer::HasItem(const TComponent* item) const {
  return std::any_of(collections_.begin(), collections_.end(),
                     [&](const TOvcCollection* c) { return c->IndexOf(item) >= 0; });
}

// ---- The collection ----

TOvcCollection::TOvcCollection(TOvcCollectionStreamer& owner, const ClassInfo& item_class)
    : owner_(owner), item_class_(item_class) {
  owner_.collections_.push_back(this);
}

TOvcCollection::~TOvcCollection() {
  OnChanged = nullptr;
  Clear();
  std::erase(owner_.collections_, this);
}

int TOvcCollection::IndexOf(const TComponent* item) const {
  const auto at = std::find(items_.begin(), items_.end(), item);
  return at == items_.end() ? -1 : static_cast<int>(at - items_.begin());
}

TComponent* TOvcCollection::ItemByName(const std::string& name) const {
  const auto at = std::find_if(items_.begin(), items_.end(), [&](TComponent* c) { return c->GetName() == name; });
  return at == items_.end() ? nullptr : *at;
}

void TOvcCollection::Clear() {
  while (!items_.empty()) {
    TComponent* item = items_.back();
    items_.pop_back();
    item->Free();
  }
  Changed();
}

void TOvcCollection::Changed() {
  if (changing_ || !OnChanged) return;
  changing_ = true;
  try {
    OnChanged(this);
  } catch (...) {
    changing_ = false;
    throw;
  }
  changing_ = false;
}

void TOvcCollection::Insert(TComponent* item) {
  if (!item->Class().InheritsFrom(item_class_)) throw Exception(LibraryString(30243));
  items_.push_back(item);
  Changed();
}

void TOvcCollection::Remove(const TComponent* item) {
  if (std::erase(items_, item)) Changed();
}

void TOvcCollection::Move(int from, int to) {
  TComponent* item = items_.at(from);
  items_.erase(items_.begin() + from);
  items_.insert(items_.begin() + std::clamp(to, 0, Count()), item);
  Changed();
}

}  // namespace quillbox
