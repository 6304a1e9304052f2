#pragma once

#include "outline/outline_tree.h"
#include "platform/base/lists.h"

namespace quillbox {

// An outline as lines of text, each as in its file: a TAB for every level below the
// first, then the text. Line i is node i + 1.
class TOutlineStrings : public TStrings {
 public:
  explicit TOutlineStrings(outline::TOutlineTree& tree) : tree_(&tree) {}
  void SetTree(outline::TOutlineTree& tree) { tree_ = &tree; }
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  int GetCount() const override { return tree_->GetItemCount(); }
  std::string Get(int index) const override;
  void Put(int index, const std::string& text) override;  // replaces the node with all below it
  TObject* GetObject(int index) const override;
  void PutObject(int index, TObject* object) override;
  // TABs and blanks at the start say how deep the new last node stands. Raises
  // "File load error" when that is two levels or more below the last one.
  int Add(const std::string& text) override;
  int AddObject(const std::string& text, TObject* object) override;
  void Insert(int index, const std::string& text) override;  // before an existing node, on its level
  void Delete(int index) override { tree_->Delete(index + 1); }
  void Clear() override { tree_->Clear(); }
  void DefineProperties(TFiler& filer) override;  // "Nodes"

 private:
  outline::TOutlineTree* tree_;
};

}  // namespace quillbox
