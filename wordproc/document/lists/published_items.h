#pragma once

#include <iterator>

#include "platform/base/lists.h"

// Collections that can be published, of items that are also plain values.
namespace quillbox::wp {

// `Values` is a struct with all that an item holds. A copy of an item belongs to no collection, and
// assigning to an item leaves it where it is.
template <class Values>
class ValueItem : public TCollectionItem, public Values {
 public:
  ValueItem() : TCollectionItem(nullptr) {}
  explicit ValueItem(TCollection* collection) : TCollectionItem(collection) {}
  ValueItem(const ValueItem& source) : TCollectionItem(nullptr), Values(source) {}
  ValueItem& operator=(const ValueItem& source) {
    Values::operator=(source);
    return *this;
  }
  void Assign(const TPersistent& source) override {
    if (const auto* other = dynamic_cast<const ValueItem*>(&source))
      *this = *other;
    else
      TCollectionItem::Assign(source);
  }
};

// Adding leaves the other items where they are.
template <class Item>
class ItemCollection : public TCollection {
 public:
  ItemCollection() : TCollection([](TCollection* collection) { return new Item(collection); }) {}

  Item& GetItem(int index) const { return static_cast<Item&>(*Items(index)); }
  Item& AddItem() { return static_cast<Item&>(*Add()); }
  template <class Condition>
  void RemoveIf(Condition condition) {
    for (int i = Count() - 1; i >= 0; --i)
      if (condition(GetItem(i))) Delete(i);
  }
  void Assign(const TPersistent& source) override {  // all values, whatever Assign of an item copies
    const auto* other = dynamic_cast<const ItemCollection*>(&source);
    if (!other) return TCollection::Assign(source);
    if (other == this) return;
    Clear();
    for (const Item& item : *other) AddItem() = item;
  }

  class Iterator {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = Item;
    using difference_type = std::ptrdiff_t;
    using pointer = Item*;
    using reference = Item&;
    explicit Iterator(TCollectionItem* const* place) : place_(place) {}
    Item& operator*() const { return static_cast<Item&>(**place_); }
    Iterator& operator++() { return ++place_, *this; }
    Iterator operator++(int) { return Iterator(place_++); }
    friend bool operator==(const Iterator&, const Iterator&) = default;

   private:
    TCollectionItem* const* place_;
  };
  Iterator begin() const { return Iterator(TCollection::begin()); }
  Iterator end() const { return Iterator(TCollection::end()); }
};

}  // namespace quillbox::wp
