#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "outline/outline_node.h"
#include "outline/outline_order.h"
#include "platform/base/streams.h"

namespace quillbox::outline {

// The check mark of every node that is loaded, added or inserted, in all trees. To load
// a tree unchecked, set it to false, load, and set it back.
inline bool NewNodeChecked = true;

// Whoever shows a tree hears of its changes.
class TOutlineListener {
 public:
  virtual ~TOutlineListener() = default;
  virtual void Expanding(TOutlineNodePlus& node) {}    // still collapsed
  virtual void Collapsed(TOutlineNodePlus& node) {}    // already collapsed
  virtual void NodeChanged(TOutlineNodePlus& node) {}  // text or mark
  virtual void RowsChanged() {}                        // nodes came, went, moved, were shown or hidden
  virtual void Removing(TOutlineNodePlus& node) {}     // with all below it
  virtual void TreeLoaded() {}                         // everything is new
  // A node would stand too deep. True: the user has been told, and adding returns 0.
  virtual bool ShowError(const EOutlineError& error) { return false; }
};

// A tree of texts: categories and their words, or a plain list. It needs no window.
// Its file is indented text: a line for each node, with a TAB for each level below
// the first. Finding, adding and deleting take the same time in a large tree as in a
// small one.
class TOutlineTree {
 public:
  static constexpr int kMaxLevel = 256;  // when adding; files may go deeper

  explicit TOutlineTree(TOutlineListener* listener = nullptr);
  ~TOutlineTree();
  TOutlineTree(const TOutlineTree&) = delete;
  TOutlineTree& operator=(const TOutlineTree&) = delete;
  void SetListener(TOutlineListener* listener);  // one at a time; null: nobody

  // ---- By index, from 1. Raise "Invalid outline index", "Outline index not found". ----
  int GetItemCount() { return order_.Count(); }
  TOutlineNodePlus* GetItem(int index);
  int AddObject(int parent, const std::string& text, TObject* data);  // as its last child; 0: at the top
  int InsertObject(int before, const std::string& text, TObject* data);
  void Delete(int index);
  void MoveTo(int destination, int source, TAttachMode mode);

  // ---- By node ----
  TOutlineNodePlus& Root() { return root_; }
  TOutlineNodePlus* LastNode() const { return order_.Last(); }
  TOutlineNodePlus* AddChild(TOutlineNodePlus& parent, const std::string& text);
  TOutlineNodePlus* InsertBefore(TOutlineNodePlus& node, const std::string& text);
  void Delete(TOutlineNodePlus& node);
  void MoveTo(TOutlineNodePlus& destination, TOutlineNodePlus& node, TAttachMode mode);
  void Clear();
  // Takes over what another tree says. Nodes that have a counterpart of this name in the same place
  // stay, with their marks and open branches. Twins are told apart by all that lies below them; those
  // that cannot be are new.
  using NameOf = std::function<std::string(const TOutlineNodePlus&)>;
  void Follow(const TOutlineTree& other, const NameOf& name);
  void FullExpand() { FullExpand(root_); }
  void FullCollapse();

  // ---- Rows: the nodes whose parents are all expanded ----
  int RowCount() { return order_.RowCount(); }
  TOutlineNodePlus* NodeAtRow(int row) { return order_.AtRow(row); }  // null outside
  int RowOf(const TOutlineNodePlus& node) { return order_.RowOf(&node); }
  TOutlineNodePlus* ShownAncestor(TOutlineNodePlus& node);  // itself when it is shown
  TOutlineOrder& Order() { return order_; }

  // Listeners hear of new rows at the end only. Until then new nodes have no index:
  // adding returns -1.
  void BeginUpdate() { ++update_count_; }
  void EndUpdate();
  bool Updating() const { return update_count_ > 0; }

  std::string ItemSeparator = "\\";
  bool CheckChildren = false;  // marks go down to all below

  // ---- Files ----
  // Loading replaces the tree. "File load error" and "Line too long" leave what stands
  // before the bad line; such a tree is incomplete and never written over its file.
  void LoadFromStream(TStream& stream);
  void LoadFromFile(const std::string& name);
  bool Incomplete() const { return incomplete_; }
  // `checked_only` leaves out the unchecked entries with a weight, "DOG (1)".
  void SaveToStream(TStream& stream, bool checked_only = false);
  void SaveToFile(const std::string& name, bool checked_only = false);

 private:
  friend class TOutlineNodePlus;
  class QuietScope;
  TOutlineNodePlus* Find(int index);  // 0: the root
  TOutlineNodePlus* NewNode(const std::string& text);
  void Attach(TOutlineNodePlus& node, TOutlineNodePlus& parent, TOutlineNodePlus* before);
  void Place(TOutlineNodePlus& node, TOutlineNodePlus* after);
  void Unlink(TOutlineNodePlus& node);
  void TakeOut(TOutlineNodePlus& node);
  void FollowBelow(TOutlineNodePlus& parent, const TOutlineNodePlus& other, const NameOf& name);
  static void Free(TOutlineNodePlus& node);
  void SetExpanded(TOutlineNodePlus& node, bool expanded);
  void FullExpand(TOutlineNodePlus& node);
  void CollapseQuietly(TOutlineNodePlus& node);
  void SetChecked(TOutlineNodePlus& node, bool checked);
  void TextChanged(TOutlineNodePlus& node);
  void RowsChanged();
  int IndexOfNew(const TOutlineNodePlus& node);
  void Parse(std::string_view data);
  void Load(std::string_view data, const std::string& source);
  std::string FileText(bool checked_only);

  TOutlineListener* listener_;
  TOutlineOrder order_;
  TOutlineNodePlus root_;
  int update_count_ = 0;
  int quiet_ = 0;  // a change of many rows is reported once, at its end
  bool incomplete_ = false;
  std::string incomplete_source_;  // the file that could not be read whole
};

// From top to bottom.
template <class Visit>
void ForEachNode(TOutlineTree& tree, const Visit& visit) {
  for (int index = 1; index <= tree.GetItemCount(); ++index) visit(*tree.GetItem(index));
}

// A text as a node can keep it: files cannot hold blanks at its start nor line ends
// and the end mark inside.
std::string OutlineText(std::string_view text);

}  // namespace quillbox::outline
