#include "outline/outline_tree.h"

#include <memory>

namespace quillbox::outline {
namespace {
TOutlineListener g_nobody;
}

// Rows that change one by one inside are reported together.
class TOutlineTree::QuietScope {
 public:
  explicit QuietScope(TOutlineTree& tree) : tree_(tree) { ++tree_.quiet_; }
  ~QuietScope() {
    if (--tree_.quiet_ == 0) tree_.RowsChanged();
  }

 private:
  TOutlineTree& tree_;
};

std::string OutlineText(std::string_view text) {
  std::string result;
  result.reserve(text.size());
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '\r' && i + 1 < text.size() && text[i + 1] == '\n') ++i;
    result += text[i] == '\r' || text[i] == '\n' || text[i] == '\x1A' ? ' ' : text[i];
  }
  // Last, since what was replaced at the start would count as indentation too.
  result.erase(0, result.find_first_not_of(" \t"));
  return result;
}

TOutlineTree::TOutlineTree(TOutlineListener* listener) : listener_(listener ? listener : &g_nobody), root_(*this) {
  root_.expanded_ = true;
}

void TOutlineTree::SetListener(TOutlineListener* listener) { listener_ = listener ? listener : &g_nobody; }

TOutlineTree::~TOutlineTree() {
  while (root_.first_child_) {
    TOutlineNodePlus* node = root_.first_child_;
    root_.first_child_ = node->next_;
    Free(*node);
  }
}

// ---- By index ----

TOutlineNodePlus* TOutlineTree::Find(int index) {
  TOutlineNodePlus* node = index == 0 ? &root_ : order_.At(index);
  if (!node) throw EOutlineError("Outline index not found");
  return node;
}

TOutlineNodePlus* TOutlineTree::GetItem(int index) {
  if (index == 0) throw EOutlineError("Invalid outline index");
  return Find(index);
}

int TOutlineTree::IndexOfNew(const TOutlineNodePlus& node) { return Updating() ? -1 : node.Index(); }

int TOutlineTree::AddObject(int parent, const std::string& text, TObject* data) {
  if (parent < 0) throw EOutlineError("Invalid outline index");
  TOutlineNodePlus* to = Find(parent);
  try {
    TOutlineNodePlus* node = AddChild(*to, text);
    node->Data = data;
    return IndexOfNew(*node);
  } catch (const EOutlineError& error) {
    if (!listener_->ShowError(error)) throw;
    return 0;
  }
}

int TOutlineTree::InsertObject(int before, const std::string& text, TObject* data) {
  if (before == 0) return AddObject(0, text, data);
  if (before < 0) throw EOutlineError("Invalid outline index");
  TOutlineNodePlus* node = InsertBefore(*Find(before), text);
  node->Data = data;
  return IndexOfNew(*node);
}

void TOutlineTree::Delete(int index) {
  if (index < 1) throw EOutlineError("Invalid outline index");
  Delete(*Find(index));
}

void TOutlineTree::MoveTo(int destination, int source, TAttachMode mode) {
  if (mode != oaAddChild && destination < 1) throw EOutlineError("Invalid outline index");
  if (destination == source) return;
  MoveTo(*Find(destination), *GetItem(source), mode);
}

// ---- Adding ----

TOutlineNodePlus* TOutlineTree::NewNode(const std::string& text) {
  auto* node = new TOutlineNodePlus(*this);
  node->text_ = text;
  node->checked_ = NewNodeChecked;
  return node;
}

TOutlineNodePlus* TOutlineTree::AddChild(TOutlineNodePlus& parent, const std::string& text) {
  if (parent.level_ >= kMaxLevel) throw EOutlineError("Maximum outline depth exceeded");
  TOutlineNodePlus* node = NewNode(OutlineText(text));
  Attach(*node, parent, nullptr);
  RowsChanged();
  return node;
}

TOutlineNodePlus* TOutlineTree::InsertBefore(TOutlineNodePlus& before, const std::string& text) {
  TOutlineNodePlus* node = NewNode(OutlineText(text));
  Attach(*node, *before.parent_, &before);
  RowsChanged();
  return node;
}

namespace {
TOutlineNodePlus* LastBelow(TOutlineNodePlus* node) {
  while (node->LastChild()) node = node->LastChild();
  return node;
}
}  // namespace

// Makes `node` a child, in front of `before` or the last one.
void TOutlineTree::Attach(TOutlineNodePlus& node, TOutlineNodePlus& parent, TOutlineNodePlus* before) {
  node.parent_ = &parent;
  node.next_ = before;
  node.prev_ = before ? before->prev_ : parent.last_child_;
  (node.prev_ ? node.prev_->next_ : parent.first_child_) = &node;
  (before ? before->prev_ : parent.last_child_) = &node;
  ++parent.child_count_;
  TOutlineNodePlus* above = node.prev_ ? LastBelow(node.prev_) : &parent;
  Place(node, above == &root_ ? nullptr : above);
}

// Puts a node and what lies below it into the order of all nodes.
void TOutlineTree::Place(TOutlineNodePlus& node, TOutlineNodePlus* after) {
  node.level_ = node.parent_->level_ + 1;
  order_.InsertAfter(after, &node);
  after = &node;
  for (TOutlineNodePlus* child = node.first_child_; child; child = child->next_) {
    Place(*child, after);
    after = LastBelow(child);
  }
}

// ---- Removing and moving ----

void TOutlineTree::Unlink(TOutlineNodePlus& node) {
  TOutlineNodePlus& parent = *node.parent_;
  (node.prev_ ? node.prev_->next_ : parent.first_child_) = node.next_;
  (node.next_ ? node.next_->prev_ : parent.last_child_) = node.prev_;
  --parent.child_count_;
  node.next_ = node.prev_ = nullptr;
  TakeOut(node);
}

void TOutlineTree::TakeOut(TOutlineNodePlus& node) {
  for (TOutlineNodePlus* child = node.first_child_; child; child = child->next_) TakeOut(*child);
  order_.Remove(&node);
}

void TOutlineTree::Free(TOutlineNodePlus& node) {
  while (node.first_child_) {
    TOutlineNodePlus* child = node.first_child_;
    node.first_child_ = child->next_;
    Free(*child);
  }
  delete &node;
}

void TOutlineTree::Delete(TOutlineNodePlus& node) {
  listener_->Removing(node);
  TOutlineNodePlus& parent = *node.parent_;
  Unlink(node);
  Free(node);
  if (!parent.HasChildren() && &parent != &root_) SetExpanded(parent, false);
  RowsChanged();
}

void TOutlineTree::Clear() {
  while (root_.first_child_) {
    TOutlineNodePlus* node = root_.first_child_;
    listener_->Removing(*node);
    root_.first_child_ = node->next_;
    if (node->next_) node->next_->prev_ = nullptr;
    Free(*node);
  }
  root_.last_child_ = nullptr;
  root_.child_count_ = 0;
  order_.Forget();
  RowsChanged();
}

void TOutlineTree::MoveTo(TOutlineNodePlus& destination, TOutlineNodePlus& node, TAttachMode mode) {
  for (const TOutlineNodePlus* up = &destination; up; up = up->parent_) {
    if (up == &node) return;  // never into itself
  }
  if (destination.level_ >= kMaxLevel) throw EOutlineError("Maximum outline depth exceeded");
  TOutlineNodePlus& old_parent = *node.parent_;
  Unlink(node);
  if (!destination.expanded_) CollapseQuietly(node);
  if (mode == oaAddChild)
    Attach(node, destination, nullptr);
  else
    Attach(node, *destination.parent_, mode == oaInsert ? &destination : nullptr);
  if (!old_parent.HasChildren() && &old_parent != &root_) SetExpanded(old_parent, false);
  RowsChanged();
}

// ---- Expanding ----

void TOutlineTree::SetExpanded(TOutlineNodePlus& node, bool expanded) {
  if (node.expanded_ == expanded || &node == &root_) return;
  if (expanded) {
    if (!node.IsParentExpanded()) throw EOutlineError("Parent must be expanded");
    listener_->Expanding(node);
    node.expanded_ = true;
    for (TOutlineNodePlus* child = node.first_child_; child; child = child->next_) order_.Touch(child);
    RowsChanged();
  } else {
    CollapseQuietly(node);
    RowsChanged();
    listener_->Collapsed(node);
  }
}

void TOutlineTree::CollapseQuietly(TOutlineNodePlus& node) {
  if (!node.expanded_) return;  // then nothing below is expanded either
  node.expanded_ = false;
  for (TOutlineNodePlus* child = node.first_child_; child; child = child->next_) {
    order_.Touch(child);
    CollapseQuietly(*child);
  }
}

void TOutlineTree::FullExpand(TOutlineNodePlus& node) {
  if (!node.HasChildren()) return;
  const QuietScope scope(*this);
  SetExpanded(node, true);
  for (TOutlineNodePlus* child = node.first_child_; child; child = child->next_) FullExpand(*child);
}

void TOutlineTree::FullCollapse() {
  const QuietScope scope(*this);
  for (TOutlineNodePlus* node = root_.first_child_; node; node = node->next_) SetExpanded(*node, false);
}

TOutlineNodePlus* TOutlineTree::ShownAncestor(TOutlineNodePlus& node) {
  TOutlineNodePlus* shown = &node;
  while (!shown->IsParentExpanded()) shown = shown->parent_;
  return shown;
}

// ---- Changes inside a node ----

void TOutlineTree::SetChecked(TOutlineNodePlus& node, bool checked) {
  node.checked_ = checked;
  if (CheckChildren) {
    for (TOutlineNodePlus* child = node.first_child_; child; child = child->next_) SetChecked(*child, checked);
  }
  if (node.IsParentExpanded()) listener_->NodeChanged(node);
}

void TOutlineTree::TextChanged(TOutlineNodePlus& node) {
  node.text_width_ = -1;
  order_.Touch(&node);
  if (node.IsParentExpanded()) listener_->NodeChanged(node);
}

void TOutlineTree::RowsChanged() {
  if (!Updating() && quiet_ == 0) listener_->RowsChanged();
}

void TOutlineTree::EndUpdate() {
  if (update_count_ > 0 && --update_count_ == 0) RowsChanged();
}

// ---- The node's own operations ----

void TOutlineNodePlus::SetText(const std::string& text, const std::string& written) {
  text_ = OutlineText(text);
  written_ = OutlineText(written);
  tree_.TextChanged(*this);
}

std::weak_ptr<const void> TOutlineNodePlus::Life() const {
  if (!life_) life_ = std::make_shared<char>();
  return life_;
}

int TOutlineNodePlus::Index() const { return parent_ ? tree_.order_.IndexOf(this) : 0; }

std::string TOutlineNodePlus::GetFullPath() const {
  if (!parent_) return {};
  return parent_->parent_ ? parent_->GetFullPath() + tree_.ItemSeparator + text_ : text_;
}

void TOutlineNodePlus::SetExpanded(bool expanded) { tree_.SetExpanded(*this, expanded); }

void TOutlineNodePlus::FullExpand() { tree_.FullExpand(*this); }

void TOutlineNodePlus::SetChecked(bool checked) { tree_.SetChecked(*this, checked); }

void TOutlineNodePlus::MoveTo(int destination, TAttachMode mode) { tree_.MoveTo(destination, Index(), mode); }

}  // namespace quillbox::outline
