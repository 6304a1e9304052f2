#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "outline/outline_node.h"

namespace quillbox::outline {

// All nodes of a tree from top to bottom, in a balanced search tree of their own.
// It finds a node by its index or by its row on the screen, and both for a node, in
// O(log n), whatever was added, deleted or expanded before. The sums that it needs
// for this are renewed when somebody asks, and only where something has changed.
class TOutlineOrder {
 public:
  using Node = TOutlineNodePlus;

  void InsertAfter(Node* place, Node* node);  // null: in front of all
  void Remove(Node* node);
  void Forget() { root_ = nullptr; }  // all at once; the nodes are freed by the caller
  void Touch(Node* node);             // it was shown or hidden, or its width has changed
  void MeasureAgain();                // every width has changed

  int Count() { return Sums().nodes; }
  int RowCount() { return Sums().rows; }
  int Extent() { return Sums().extent; }  // widest text of the shown nodes with its indent

  int IndexOf(const Node* node);  // from 1
  int RowOf(const Node* node);    // shown nodes above it
  Node* At(int index);            // null outside
  Node* AtRow(int row);
  Node* Last() const;

  std::function<int(const std::string&)> Measure;  // none: widths are not asked for
  int indent = 0;                                  // pixels for each level

 private:
  const Node::Place& Sums();
  void Refresh(Node* node);
  void RotateUp(Node* node);
  std::uint32_t Random();
  Node* root_ = nullptr;
  std::uint32_t random_ = 2463534242u;
};

}  // namespace quillbox::outline
