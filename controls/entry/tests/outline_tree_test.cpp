#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

#include "controls/entry/outline_lines.h"
#include "platform/base/component.h"
#include "platform/base/numbers.h"

namespace quillbox {

using namespace outline;

namespace {

using ::testing::ElementsAre;

std::string Message(const std::function<void()>& call) {
  try {
    call();
  } catch (const EOutlineError& error) {
    return error.Message();
  }
  return "";
}

std::string Text(TOutlineTree& tree) { return TOutlineStrings(tree).GetTextStr(); }

// Hears what the tree tells, as "expand 3", "collapse 3".
class Recorder : public TOutlineListener {
 public:
  void Expanding(TOutlineNodePlus& n) override { Note("expand", n, !n.GetExpanded()); }
  void Collapsed(TOutlineNodePlus& n) override { Note("collapse", n, !n.GetExpanded()); }
  std::vector<std::string> heard;

 private:
  void Note(const std::string& what, const TOutlineNodePlus& n, bool collapsed_now) {
    EXPECT_TRUE(collapsed_now);
    heard.push_back(what + " " + std::to_string(n.Index()));
  }
};

void Fill(TOutlineTree& tree, std::initializer_list<const char*> lines) {
  TOutlineStrings strings(tree);
  for (const char* line : lines) strings.Add(line);
}

TEST(OutlineTree, RefusesWrongIndexes) {
  TOutlineTree tree;
  Fill(tree, {"A", "\tB", "\t\tC"});
  const struct {
    std::function<void()> call;
    const char* message;
  } cases[] = {
      {[&] { tree.GetItem(0); }, "Invalid outline index"},
      {[&] { tree.GetItem(4); }, "Outline index not found"},
      {[&] { tree.AddObject(-1, "x", nullptr); }, "Invalid outline index"},
      {[&] { tree.AddObject(4, "x", nullptr); }, "Outline index not found"},
      {[&] { tree.InsertObject(4, "x", nullptr); }, "Outline index not found"},
      {[&] { tree.Delete(0); }, "Invalid outline index"},
      {[&] { tree.MoveTo(0, 2, oaInsert); }, "Invalid outline index"},
      {[&] { tree.MoveTo(9, 2, oaAddChild); }, "Outline index not found"},
      {[&] { tree.GetItem(3)->Expand(); }, "Parent must be expanded"},
  };
  for (const auto& c : cases) EXPECT_EQ(Message(c.call), c.message);
  EXPECT_EQ(Text(tree), "A\r\n\tB\r\n\t\tC\r\n");
}

TEST(OutlineTree, TellsOfExpandingAndCollapsing) {
  Recorder recorder;
  TOutlineTree tree(&recorder);
  Fill(tree, {"A", "\tB", "\t\tC", "D"});
  EXPECT_EQ(tree.RowCount(), 2);
  tree.FullExpand();
  EXPECT_EQ(tree.RowCount(), 4);
  tree.GetItem(1)->SetExpanded(false);  // B goes along in silence
  EXPECT_FALSE(tree.GetItem(2)->GetExpanded());
  tree.GetItem(1)->Expand();
  tree.Delete(2);  // the last child: its parent collapses
  EXPECT_FALSE(tree.GetItem(1)->GetExpanded());
  EXPECT_THAT(recorder.heard, ElementsAre("expand 1", "expand 2", "collapse 1", "expand 1", "collapse 1"));
}

TEST(OutlineTree, KnowsThePathAndTheDeepestLevel) {
  TOutlineTree tree;
  Fill(tree, {"A", "\tB", "\t\tC"});
  EXPECT_EQ(tree.GetItem(3)->GetFullPath(), "A\\B\\C");
  EXPECT_EQ(tree.Root().GetFullPath(), "");
  for (int level = 4; level <= TOutlineTree::kMaxLevel; ++level)
    EXPECT_EQ(tree.AddObject(level - 1, "x", nullptr), level);
  EXPECT_EQ(Message([&] { tree.AddObject(256, "x", nullptr); }), "Maximum outline depth exceeded");
  EXPECT_EQ(tree.GetItemCount(), 256);
}

TEST(OutlineTree, MovesNodesWithAllBelow) {
  const struct {
    int to, from;
    TAttachMode mode;
    const char* result;
  } cases[] = {
      {4, 1, oaAddChild, "D\r\n\tE\r\n\tA\r\n\t\tB\r\n\t\t\tC\r\n"},
      {4, 1, oaAdd, "D\r\n\tE\r\nA\r\n\tB\r\n\t\tC\r\n"},
      {2, 4, oaInsert, "A\r\n\tD\r\n\t\tE\r\n\tB\r\n\t\tC\r\n"},
      {0, 3, oaAddChild, "A\r\n\tB\r\nD\r\n\tE\r\nC\r\n"},
      {3, 1, oaAddChild, "A\r\n\tB\r\n\t\tC\r\nD\r\n\tE\r\n"},  // into itself: nothing
      {2, 2, oaInsert, "A\r\n\tB\r\n\t\tC\r\nD\r\n\tE\r\n"},
  };
  for (const auto& c : cases) {
    TOutlineTree tree;
    Fill(tree, {"A", "\tB", "\t\tC", "D", "\tE"});
    tree.FullExpand();
    tree.MoveTo(c.to, c.from, c.mode);
    EXPECT_EQ(Text(tree), c.result) << c.to << " " << c.from;
    EXPECT_EQ(tree.GetItemCount(), 5);
  }
}

TEST(OutlineTree, MarksNodes) {
  TOutlineTree tree;
  Fill(tree, {"A", "\tB", "\t\tC"});
  EXPECT_TRUE(tree.GetItem(3)->GetChecked());
  tree.GetItem(1)->SetChecked(false);
  EXPECT_TRUE(tree.GetItem(2)->GetChecked());
  tree.CheckChildren = true;
  tree.GetItem(1)->SetChecked(false);
  EXPECT_FALSE(tree.GetItem(3)->GetChecked());
  tree.GetItem(2)->SetChecked(true);
  tree.GetItem(3)->SetChecked(false);
  tree.MoveTo(0, 2, oaAddChild);  // each keeps its mark
  EXPECT_FALSE(tree.GetItem(1)->GetChecked());
  EXPECT_TRUE(tree.GetItem(2)->GetChecked());
  EXPECT_FALSE(tree.GetItem(3)->GetChecked());
  NewNodeChecked = false;
  TMemoryStream stream("A\r\n");
  tree.LoadFromStream(stream);
  NewNodeChecked = true;
  EXPECT_FALSE(tree.GetItem(1)->GetChecked());
  EXPECT_TRUE(tree.GetItem(tree.AddObject(0, "B", nullptr))->GetChecked());
}

// Index, row and extent of every node as they follow from the tree's shape alone.
void CheckAgainstShape(TOutlineTree& tree) {
  int index = 0, row = 0, extent = 0;
  const std::function<void(const TOutlineNodePlus&)> visit = [&](const TOutlineNodePlus& parent) {
    int children = 0;
    for (TOutlineNodePlus* n = parent.FirstChild(); n; n = n->NextSibling(), ++children) {
      ASSERT_EQ(n->Parent(), &parent);
      ASSERT_EQ(n->GetLevel(), parent.GetLevel() + 1);
      ASSERT_EQ(n->Index(), ++index);
      ASSERT_EQ(tree.GetItem(index), n);
      ASSERT_EQ(tree.RowOf(*n), row);
      if (parent.GetExpanded()) {
        ASSERT_EQ(tree.NodeAtRow(row++), n);
        extent = std::max(extent, static_cast<int>(n->GetText().size()) + 10 * n->GetLevel());
      } else {
        ASSERT_FALSE(n->GetExpanded());
      }
      visit(*n);
    }
    ASSERT_EQ(parent.ChildCount(), children);
  };
  visit(tree.Root());
  ASSERT_EQ(tree.GetItemCount(), index);
  ASSERT_EQ(tree.RowCount(), row);
  ASSERT_EQ(tree.Order().Extent(), extent);
}

TEST(OutlineTree, StaysInOrderWhateverHappens) {
  TOutlineTree tree;
  tree.Order().Measure = [](const std::string& text) { return static_cast<int>(text.size()); };
  tree.Order().indent = 10;
  RandomGenerator random(7);
  for (int step = 0; step < 4000; ++step) {
    const int count = tree.GetItemCount();
    const int any = random.Next(count + 1), node = count ? random.Next(count) + 1 : 0;
    const std::string text(random.Next(30), 'x');
    const int what = random.Next(10);
    if (what < 4 || node == 0)
      tree.AddObject(any, text, nullptr);
    else if (what == 4)
      tree.InsertObject(node, text, nullptr);
    else if (what == 5)
      tree.MoveTo(node, random.Next(count) + 1, static_cast<TAttachMode>(random.Next(3)));
    else if (what == 6)
      tree.GetItem(node)->SetText(text);
    else if (what == 7 && tree.GetItem(node)->ChildCount() < 3)
      tree.Delete(node);
    else
      tree.ShownAncestor(*tree.GetItem(node))->SetExpanded(what != 9);
    if (step % 50 == 0) CheckAgainstShape(tree);
    if (HasFatalFailure()) return;
  }
  EXPECT_GT(tree.GetItemCount(), 300);
  tree.Clear();
  CheckAgainstShape(tree);
}

TEST(OutlineTree, FollowsAnotherTreeAndKeepsItsNodes) {
  const auto name = [](const TOutlineNodePlus& node) { return node.GetText().substr(0, node.GetText().find(' ')); };
  const std::function<std::string(const TOutlineNodePlus&)> path = [&](const TOutlineNodePlus& node) {
    return node.Parent() ? path(*node.Parent()) + "/" + name(node) : "";
  };
  TOutlineTree tree, other;
  tree.Order().Measure = [](const std::string& text) { return static_cast<int>(text.size()); };
  tree.Order().indent = 10;
  RandomGenerator random(11);
  for (int step = 0; step < 300; ++step) {
    std::map<std::string, TRef<TOutlineNodePlus>> held;
    ForEachNode(tree, [&](TOutlineNodePlus& node) { held[path(node)] = &node; });
    for (int i = random.Next(6); i >= 0; --i) {
      const int count = other.GetItemCount(), node = count ? random.Next(count) + 1 : 0;
      const int what = random.Next(count > 60 ? 4 : 8);
      if (what == 0 && node)
        other.Delete(node);
      else if (what == 1 && node)
        other.GetItem(node)->SetText(name(*other.GetItem(node)) + " " + std::to_string(step));
      else if (what < 4 && node)
        other.MoveTo(node, random.Next(count) + 1, static_cast<TAttachMode>(random.Next(3)));
      else
        other.AddObject(random.Next(count + 1), std::to_string(1000 * step + i), nullptr);
    }
    tree.Follow(other, name);
    ASSERT_EQ(Text(tree), Text(other));
    CheckAgainstShape(tree);
    if (HasFatalFailure()) return;
    ForEachNode(tree, [&](TOutlineNodePlus& node) {
      const auto before = held.find(path(node));
      EXPECT_TRUE(before == held.end() || before->second == &node) << step;
    });
    if (HasFailure()) return;
    if (const int count = tree.GetItemCount()) tree.ShownAncestor(*tree.GetItem(random.Next(count) + 1))->Expand();
  }
}

TEST(OutlineTree, TellsTwinsApartByWhatLiesBelow) {
  const auto name = [](const TOutlineNodePlus& node) { return node.GetText(); };
  const struct {
    const char *before, *after;
    std::vector<int> kept;  // the old index of each new node; 0: it is new
  } cases[] = {
      {"A\r\n\tB\r\nA\r\n\tC\r\n", "A\r\n\tC\r\nA\r\n\tB\r\n", {3, 4, 1, 2}},
      {"A\r\n\tB\r\nA\r\n\tC\r\n", "A\r\n\tC\r\n", {3, 4}},
      {"A\r\n\tB\r\nA\r\n\tC\r\n", "A\r\n\tB\r\n\tD\r\nA\r\n\tC\r\n", {1, 2, 0, 3, 4}},
      {"A\r\n\tB\r\nA\r\n\tC\r\n", "A\r\n\tB\r\n\tC\r\n", {0, 0, 0}},  // either of them
  };
  for (const auto& c : cases) {
    TOutlineTree tree, other;
    TMemoryStream before(c.before), after(c.after);
    tree.LoadFromStream(before);
    other.LoadFromStream(after);
    std::vector<TRef<TOutlineNodePlus>> nodes = {nullptr};
    ForEachNode(tree, [&](TOutlineNodePlus& node) { nodes.emplace_back(&node); });
    tree.Follow(other, name);
    std::vector<int> kept;
    ForEachNode(tree, [&](TOutlineNodePlus& node) {
      const auto found = std::find_if(nodes.begin() + 1, nodes.end(), [&](const auto& n) { return n == &node; });
      kept.push_back(found == nodes.end() ? 0 : static_cast<int>(found - nodes.begin()));
    });
    EXPECT_EQ(kept, c.kept) << c.after;
  }
}

}  // namespace
}  // namespace quillbox
