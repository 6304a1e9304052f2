#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/lists.h"
#include "platform/base/properties.h"

namespace quillbox {

const ClassInfo& TCollectionItem::Info() {
  static const ClassInfo info("TCollectionItem", &TPersistent::Info());
  return info;
}

const ClassInfo& TCollectionItem::Class() const { return Info(); }

TCollectionItem::TCollectionItem(TCollection* collection) : collection_(collection) {
  if (collection_) collection_->items_.push_back(this);
}

TCollectionItem::~TCollectionItem() {
  if (collection_) std::erase(collection_->items_, this);
}

int TCollectionItem::GetIndex() const {
  if (!collection_) return -1;
  const auto& items = collection_->items_;
  return static_cast<int>(std::find(items.begin(), items.end(), this) - items.begin());
}

const ClassInfo& TCollection::Info() {
  static const ClassInfo info("TCollection", &TPersistent::Info());
  return info;
}

const ClassInfo& TCollection::Class() const { return Info(); }

TCollection::TCollection(Factory factory, TPersistent* owner) : factory_(std::move(factory)), owner_(owner) {}

TCollection::~TCollection() { Clear(); }

TCollectionItem* TCollection::Items(int index) const {
  if (index < 0 || index >= Count()) throw EListError("List index out of bounds (" + std::to_string(index) + ")");
  return items_[static_cast<size_t>(index)];
}

TCollectionItem* TCollection::Add() { return factory_(this); }

void TCollection::Delete(int index) { delete Items(index); }

void TCollection::Clear() {
  while (!items_.empty()) delete items_.back();
}

void TCollection::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TCollection*>(&source);
  if (!other) return TPersistent::Assign(source);
  if (other == this) return;
  Clear();
  for (TCollectionItem* item : other->items_) Add()->Assign(*item);
}

}  // namespace quillbox
