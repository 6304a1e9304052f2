#include "outline/outline_order.h"

#include <algorithm>

// A node with a higher priority stands above one with a lower; as priorities are
// drawn at random, the depth stays near log n. Above a stale node all are stale.
namespace quillbox::outline {

std::uint32_t TOutlineOrder::Random() {
  random_ ^= random_ << 13;
  random_ ^= random_ >> 17;
  random_ ^= random_ << 5;
  return random_;
}

void TOutlineOrder::Touch(Node* node) {
  for (; node && !node->place_.stale; node = node->place_.up) node->place_.stale = true;
}

void TOutlineOrder::RotateUp(Node* node) {
  Node* below = node->place_.up;
  Node* above = below->place_.up;
  const bool was_left = below->place_.left == node;
  Node*& gap = was_left ? below->place_.left : below->place_.right;
  Node*& inner = was_left ? node->place_.right : node->place_.left;
  gap = inner;
  if (gap) gap->place_.up = below;
  inner = below;
  below->place_.up = node;
  node->place_.up = above;
  if (!above)
    root_ = node;
  else if (above->place_.left == below)
    above->place_.left = node;
  else
    above->place_.right = node;
}

void TOutlineOrder::InsertAfter(Node* place, Node* node) {
  node->place_ = {};
  node->place_.priority = Random();
  Node* up = place;
  bool left = false;
  if (!place || place->place_.right) {
    up = place ? place->place_.right : root_;
    while (up && up->place_.left) up = up->place_.left;
    left = true;
  }
  node->place_.up = up;
  if (!up)
    root_ = node;
  else if (left)
    up->place_.left = node;
  else
    up->place_.right = node;
  Touch(up);
  while (node->place_.up && node->place_.up->place_.priority < node->place_.priority) RotateUp(node);
}

void TOutlineOrder::Remove(Node* node) {
  Touch(node);
  while (node->place_.left || node->place_.right) {
    Node* left = node->place_.left;
    Node* right = node->place_.right;
    Node* next = !left || (right && right->place_.priority > left->place_.priority) ? right : left;
    next->place_.stale = true;
    RotateUp(next);
  }
  Node* up = node->place_.up;
  if (!up)
    root_ = nullptr;
  else if (up->place_.left == node)
    up->place_.left = nullptr;
  else
    up->place_.right = nullptr;
  node->place_ = {};
}

// ---- Sums ----

void TOutlineOrder::Refresh(Node* node) {
  Node::Place& p = node->place_;
  const bool shown = node->IsParentExpanded();
  p.nodes = 1;
  p.rows = shown;
  p.extent = 0;
  if (shown && Measure) {
    if (node->text_width_ < 0) node->text_width_ = Measure(node->text_);
    p.extent = node->text_width_ + node->level_ * indent;
  }
  for (Node* below : {p.left, p.right}) {
    if (!below) continue;
    if (below->place_.stale) Refresh(below);
    p.nodes += below->place_.nodes;
    p.rows += below->place_.rows;
    p.extent = std::max(p.extent, below->place_.extent);
  }
  p.stale = false;
}

const TOutlineOrder::Node::Place& TOutlineOrder::Sums() {
  static const Node::Place none;
  if (!root_) return none;
  if (root_->place_.stale) Refresh(root_);
  return root_->place_;
}

void TOutlineOrder::MeasureAgain() {
  const std::function<void(Node*)> forget = [&](Node* node) {
    if (!node) return;
    node->text_width_ = -1;
    node->place_.stale = true;
    forget(node->place_.left);
    forget(node->place_.right);
  };
  forget(root_);
}

// ---- Finding ----

int TOutlineOrder::IndexOf(const Node* node) {
  Sums();
  const auto nodes = [](const Node* n) { return n ? n->place_.nodes : 0; };
  int index = nodes(node->place_.left) + 1;
  for (const Node* up = node->place_.up; up; node = up, up = up->place_.up) {
    if (up->place_.right == node) index += nodes(up->place_.left) + 1;
  }
  return index;
}

int TOutlineOrder::RowOf(const Node* node) {
  Sums();
  const auto rows = [](const Node* n) { return n ? n->place_.rows : 0; };
  int row = rows(node->place_.left);
  for (const Node* up = node->place_.up; up; node = up, up = up->place_.up) {
    if (up->place_.right == node) row += rows(up->place_.left) + up->IsParentExpanded();
  }
  return row;
}

TOutlineOrder::Node* TOutlineOrder::At(int index) {
  if (index < 1 || index > Count()) return nullptr;
  Node* node = root_;
  while (true) {
    const int before = node->place_.left ? node->place_.left->place_.nodes : 0;
    if (index <= before) {
      node = node->place_.left;
    } else if (index == before + 1) {
      return node;
    } else {
      index -= before + 1;
      node = node->place_.right;
    }
  }
}

TOutlineOrder::Node* TOutlineOrder::AtRow(int row) {
  if (row < 0 || row >= RowCount()) return nullptr;
  Node* node = root_;
  while (true) {
    const int before = node->place_.left ? node->place_.left->place_.rows : 0;
    const int here = node->IsParentExpanded();
    if (row < before) {
      node = node->place_.left;
    } else if (row < before + here) {
      return node;
    } else {
      row -= before + here;
      node = node->place_.right;
    }
  }
}

TOutlineOrder::Node* TOutlineOrder::Last() const {
  Node* node = root_;
  while (node && node->place_.right) node = node->place_.right;
  return node;
}

}  // namespace quillbox::outline
