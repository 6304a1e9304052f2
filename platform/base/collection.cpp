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
  if (!collection_) return;
  id_ = collection_->next_id_++;
  collection_->items_.push_back(this);
  collection_->Changed(nullptr);
}

TCollectionItem::~TCollectionItem() {
  if (!collection_) return;
  std::erase(collection_->items_, this);
  collection_->Changed(nullptr);
}

int TCollectionItem::GetIndex() const {
  if (!collection_) return -1;
  const auto& items = collection_->items_;
  return static_cast<int>(std::find(items.begin(), items.end(), this) - items.begin());
}

void TCollectionItem::SetIndex(int index) {
  const int old = GetIndex();
  if (old < 0 || old == index) return;
  if (index < 0 || index >= collection_->Count())
    throw EListError("List index out of bounds (" + std::to_string(index) + ")");
  auto& items = collection_->items_;
  items.erase(items.begin() + old);
  items.insert(items.begin() + index, this);
  collection_->Changed(nullptr);
}

void TCollectionItem::Changed(bool all_items) {
  if (collection_) collection_->Changed(all_items ? nullptr : this);
}

const ClassInfo& TCollection::Info() {
  static const ClassInfo info("TCollection", &TPersistent::Info());
  return info;
}

const ClassInfo& TCollection::Class() const { return Info(); }

TCollection::TCollection(Factory factory, TPersistent* owner) : factory_(std::move(factory)), owner_(owner) {}

TCollection::~TCollection() {
  update_count_ = 1;  // nobody is left to hear of it
  while (!items_.empty()) delete items_.back();
}

TCollectionItem* TCollection::Items(int index) const {
  if (index < 0 || index >= Count()) throw EListError("List index out of bounds (" + std::to_string(index) + ")");
  return items_[static_cast<size_t>(index)];
}

TCollectionItem* TCollection::Add() { return factory_(this); }

TCollectionItem* TCollection::Insert(int index) {
  if (index < 0 || index > Count()) throw EListError("List index out of bounds (" + std::to_string(index) + ")");
  BeginUpdate();
  TCollectionItem* item = Add();
  item->SetIndex(index);
  EndUpdate();
  return item;
}

void TCollection::Delete(int index) { delete Items(index); }

void TCollection::Clear() {
  if (items_.empty()) return;
  BeginUpdate();
  while (!items_.empty()) delete items_.back();
  EndUpdate();
}

void TCollection::EndUpdate() {
  if (--update_count_ == 0) Update(nullptr);
}

void TCollection::Changed(TCollectionItem* item) {
  if (update_count_ == 0) Update(item);
}

void TCollection::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TCollection*>(&source);
  if (!other) return TPersistent::Assign(source);
  if (other == this) return;
  BeginUpdate();
  Clear();
  for (TCollectionItem* item : other->items_) Add()->Assign(*item);
  EndUpdate();
}

}  // namespace quillbox
