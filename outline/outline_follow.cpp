#include <algorithm>
#include <unordered_map>
#include <vector>

#include "outline/outline_tree.h"

// How a tree takes over another one and keeps its nodes.
namespace quillbox::outline {
namespace {

void AppendBranch(const TOutlineNodePlus& node, std::string& text) {
  text.append(node.GetText()).append(1, '\r').append(node.GetWritten()).append(1, '\r');
  for (const TOutlineNodePlus* child = node.FirstChild(); child; child = child->NextSibling())
    AppendBranch(*child, text);
  text += '\n';
}

std::string BranchText(const TOutlineNodePlus& node) {
  std::string text;
  AppendBranch(node, text);
  return text;
}

// Which children of one node are those of another one.
class Counterparts {
 public:
  using Node = TOutlineNodePlus;
  Counterparts(const Node& own, const Node& other) : own_(own), other_(other) {}

  // Pairs those that are alike with all below them, then those of one name, if both sides have as many.
  void PairWhole() { PairBy(BranchText, true); }
  void PairByName(const TOutlineTree::NameOf& name) { PairBy(name, false); }

  Node* Of(const Node* node) const {
    const auto found = paired_.find(node);
    return found == paired_.end() ? nullptr : found->second.node;
  }
  bool Differ(const Node* node) const { return !paired_.at(node).alike; }

 private:
  struct Pair {
    Node* node;
    bool alike;
  };
  void PairBy(const TOutlineTree::NameOf& key, bool alike) {
    struct Namesakes {
      std::vector<Node*> own, other;
    };
    std::unordered_map<std::string, Namesakes> groups;
    for (Node* node = own_.FirstChild(); node; node = node->NextSibling())
      if (!paired_.contains(node)) groups[key(*node)].own.push_back(node);
    for (Node* node = other_.FirstChild(); node; node = node->NextSibling())
      if (!paired_.contains(node)) groups[key(*node)].other.push_back(node);
    for (const auto& [text, group] : groups) {
      if (!alike && group.own.size() != group.other.size()) continue;
      for (size_t i = 0; i < std::min(group.own.size(), group.other.size()); ++i) {
        paired_[group.own[i]] = {group.other[i], alike};
        paired_[group.other[i]] = {group.own[i], alike};
      }
    }
  }

  const Node &own_, &other_;
  std::unordered_map<const Node*, Pair> paired_;  // both ways
};

}  // namespace

void TOutlineTree::Follow(const TOutlineTree& other, const NameOf& name) {
  ++quiet_;
  FollowBelow(root_, other.root_, name);
  --quiet_;
  RowsChanged();
}

void TOutlineTree::FollowBelow(TOutlineNodePlus& parent, const TOutlineNodePlus& other, const NameOf& name) {
  Counterparts counterparts(parent, other);
  if (parent.HasChildren()) {
    counterparts.PairWhole();
    counterparts.PairByName(name);
  }
  for (TOutlineNodePlus *child = parent.first_child_, *next; child; child = next) {
    next = child->next_;
    if (counterparts.Of(child)) continue;
    listener_->Removing(*child);
    Unlink(*child);
    Free(*child);
  }
  TOutlineNodePlus* place = parent.first_child_;
  for (const TOutlineNodePlus* node = other.first_child_; node; node = node->next_) {
    TOutlineNodePlus* own = counterparts.Of(node);
    const bool differs = !own || counterparts.Differ(node);
    if (own && own == place) {
      place = own->next_;
    } else {
      if (own)
        Unlink(*own);
      else
        own = NewNode({});
      Attach(*own, parent, place);
    }
    if (!differs) continue;
    own->text_ = node->text_;
    own->written_ = node->written_;
    own->text_width_ = -1;
    order_.Touch(own);
    FollowBelow(*own, *node, name);
  }
  if (!parent.HasChildren() && &parent != &root_) SetExpanded(parent, false);
}

}  // namespace quillbox::outline
