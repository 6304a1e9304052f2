#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/base/component.h"
#include "platform/base/properties.h"

namespace quillbox {

class TOvcCollection;

// What an owner of collections is made with: it knows them in the order in which
// they were made, and writes their items as the owner's children.
class TOvcCollectionStreamer {
 public:
  virtual ~TOvcCollectionStreamer() = default;
  const std::vector<TOvcCollection*>& Collections() const { return collections_; }
  // The collection that takes items of this class. Raises when there is none.
  TOvcCollection& CollectionFor(const ClassInfo& item_class) const;
  // The collections that take part in streams, item by item.
  void VisitStoredItems(const std::function<void(TComponent*)>& visit) const;
  void CollectionsLoaded();  // each reports one change
  bool HasItem(const TComponent* item) const;

 private:
  friend class TOvcCollection;
  std::vector<TOvcCollection*> collections_;
};

// Components of one kind in an order of their own, such as the pages of a notebook.
// They belong to the collection, which frees them.
class TOvcCollection : public TPersistent {
 public:
  TOvcCollection(TOvcCollectionStreamer& owner, const ClassInfo& item_class);
  ~TOvcCollection() override;

  int Count() const { return static_cast<int>(items_.size()); }
  TComponent* Item(int index) const { return items_.at(index); }
  TComponent* ItemByName(const std::string& name) const;  // null when there is none
  int IndexOf(const TComponent* item) const;
  void Clear();
  void Changed();  // calls OnChanged, never from within it
  const ClassInfo& ItemClass() const { return item_class_; }

  // An item joins when it has been made and leaves when it dies.
  void Insert(TComponent* item);  // raises "Item incompatible with collection"
  void Remove(const TComponent* item);
  void Move(int from, int to);

  bool Stored = true;
  TNotifyEvent OnChanged;
  TEvent<int> OnItemSelected;

 private:
  TOvcCollectionStreamer& owner_;
  const ClassInfo& item_class_;
  std::vector<TComponent*> items_;
  bool changing_ = false;
};

}  // namespace quillbox
