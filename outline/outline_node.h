#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "platform/base/errors.h"
#include "platform/base/object.h"

namespace quillbox::outline {

class TOutlineTree;

QUILLBOX_ERROR(EOutlineError, Exception);

// Where a node goes that is moved to another one.
enum TAttachMode { oaAdd, oaAddChild, oaInsert };  // its last sibling, its last child, before it

// One entry of an outline. The tree makes and frees it; everything that changes a
// node goes through the tree.
class TOutlineNodePlus : public TPersistent {
 public:
  const std::string& GetText() const { return text_; }
  void SetText(const std::string& text, const std::string& written = {});
  // Its own bytes in the file that it came from, when the text lacks some of its letters; else empty.
  const std::string& GetWritten() const { return written_; }
  TObject* Data = nullptr;                 // the caller's, borrowed
  std::weak_ptr<const void> Life() const;  // ends when it leaves the tree; for a TRef

  TOutlineNodePlus* Parent() const { return parent_; }  // of top-level nodes: the root
  int Index() const;                                    // from 1, reading from top to bottom; the root has 0
  int GetLevel() const { return level_; }               // 1 at the top
  std::string GetFullPath() const;                      // the texts from the top, joined by ItemSeparator

  bool HasChildren() const { return first_child_ != nullptr; }
  int ChildCount() const { return child_count_; }
  TOutlineNodePlus* FirstChild() const { return first_child_; }
  TOutlineNodePlus* LastChild() const { return last_child_; }
  TOutlineNodePlus* NextSibling() const { return next_; }
  TOutlineNodePlus* PrevSibling() const { return prev_; }

  // Only a node whose parents are all expanded can be: "Parent must be expanded".
  // Collapsing takes everything below along.
  bool GetExpanded() const { return expanded_; }
  void SetExpanded(bool expanded);
  void Expand() { SetExpanded(true); }
  void FullExpand();
  bool IsParentExpanded() const { return parent_ && parent_->expanded_; }  // it is shown

  bool GetChecked() const { return checked_; }
  void SetChecked(bool checked);  // with CheckChildren also what lies below
  void MoveTo(int destination, TAttachMode mode);

 private:
  friend class TOutlineTree;
  friend class TOutlineOrder;
  explicit TOutlineNodePlus(TOutlineTree& tree) : tree_(tree) {}

  TOutlineTree& tree_;
  std::string text_, written_;
  mutable std::shared_ptr<const void> life_;  // made when it is asked for
  TOutlineNodePlus* parent_ = nullptr;
  TOutlineNodePlus* first_child_ = nullptr;
  TOutlineNodePlus* last_child_ = nullptr;
  TOutlineNodePlus* next_ = nullptr;
  TOutlineNodePlus* prev_ = nullptr;
  int child_count_ = 0;
  int level_ = 0;
  int text_width_ = -1;  // pixels; -1: to be measured
  bool expanded_ = false;
  bool checked_ = false;

  // Place in the order of all nodes (outline_order.h).
  struct Place {
    TOutlineNodePlus* up = nullptr;
    TOutlineNodePlus* left = nullptr;
    TOutlineNodePlus* right = nullptr;
    std::uint32_t priority = 0;
    int nodes = 0, rows = 0, extent = 0;  // of itself and what hangs below it here
    bool stale = true;
  } place_;
};

}  // namespace quillbox::outline
