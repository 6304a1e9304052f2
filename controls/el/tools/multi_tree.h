#pragma once

#include <any>
#include <memory>
#include <vector>

#include "platform/base/object.h"
#include "platform/base/streams.h"

namespace quillbox::el {

struct TElMTreeItem {
  TElMTreeItem* parent = nullptr;
  std::any data;
  std::vector<std::unique_ptr<TElMTreeItem>> children;
};

// A tree that streams itself: for each item the count of its children, its data, the children.
// The root has no data. A null item means the root.
class TElMTree : public TObject {
 public:
  ~TElMTree() override { Clear(); }
  const TElMTreeItem& Root() const { return root_; }
  int Count() const { return count_; }
  TElMTreeItem* AddItem(TElMTreeItem* parent, std::any data);
  void DeleteItem(TElMTreeItem* item);  // null: nothing
  void Clear();

  virtual void SaveToStream(TStream& stream) { SaveSubTreeToStream(nullptr, stream); }
  virtual void LoadFromStream(TStream& stream) { LoadSubTreeFromStream(nullptr, stream); }
  virtual void SaveSubTreeToStream(TElMTreeItem* item, TStream& stream);
  // Appends. A damaged stream raises EReadError; what was read until then stays.
  virtual void LoadSubTreeFromStream(TElMTreeItem* item, TStream& stream);

  TEvent<TElMTreeItem&, TStream&> OnSaveData, OnLoadData;
  TEvent<TElMTreeItem&, std::any&> OnDeleteData;

 protected:
  virtual void DoSaveData(TElMTreeItem& item, TStream& stream);
  virtual void DoLoadData(TElMTreeItem& item, TStream& stream);
  virtual void DoDeleteData(TElMTreeItem& item, std::any& data);

 private:
  void DeleteChildren(TElMTreeItem& item);
  TElMTreeItem root_;
  int count_ = 0;
  int loading_depth_ = 0;
};

}  // namespace quillbox::el
