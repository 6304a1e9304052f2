#include "analysis/clustering/cluster_tree.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>

#include "platform/base/numbers.h"

namespace quillbox::clustering {

namespace {

std::string LevelText(const Merge& merge) {
  return FloatToStrF(std::min(merge.level, 1.0f), FloatFormat::Fixed, 10, 3);
}

}  // namespace

std::vector<int> OrderLeaves(int item_count, const std::vector<Merge>& merges) {
  // Each cluster is a chain of its items; a merge hangs the right chain on the left one.
  constexpr int kEnd = -1;
  std::vector<int> next(item_count, kEnd);
  std::vector<int> last(item_count);
  std::iota(last.begin(), last.end(), 0);
  std::vector<bool> heads_a_chain(item_count, true);
  for (const Merge& merge : merges) {
    next[last[merge.left]] = merge.right;
    last[merge.left] = last[merge.right];
    heads_a_chain[merge.right] = false;
  }
  std::vector<int> order;
  order.reserve(item_count);
  for (int head = 0; head < item_count; ++head) {
    if (!heads_a_chain[head]) continue;
    for (int item = head; item != kEnd; item = next[item]) order.push_back(item);
  }
  return order;
}

int DefaultClusterCount(const ClusterTree& tree) {
  constexpr double kWeakShareOfRange = 0.4;
  constexpr int kLeastMeanSize = 4;
  if (tree.merges.empty()) return 1;
  const double range = std::abs(double{tree.merges.front().level} - tree.merges.back().level);
  const auto weak = std::count_if(tree.merges.begin(), tree.merges.end(),
                                  [&](const Merge& merge) { return merge.level < kWeakShareOfRange * range; });
  return std::max(1, std::min(static_cast<int>(weak), tree.ItemCount() / kLeastMeanSize));
}

std::vector<int> ClusterHeads(const ClusterTree& tree, int cluster_count) {
  std::vector<int> heads(tree.ItemCount());
  std::iota(heads.begin(), heads.end(), 0);
  const int made = tree.ItemCount() - std::max(cluster_count, 1);
  for (int s = 0; s < made; ++s) heads[tree.merges[s].right] = tree.merges[s].left;
  for (int& head : heads) head = heads[head];  // a smaller item, so its own head is final
  return heads;
}

std::vector<int> ClusterNumbers(const ClusterTree& tree, int cluster_count) {
  const std::vector<int> heads = ClusterHeads(tree, cluster_count);
  std::vector<int> numbers(heads.size());
  int number = 0;
  for (const int item : tree.leaf_order) {
    if (heads[item] == item) ++number;
    numbers[item] = number;
  }
  return numbers;
}

TColor ClusterColor(double value) {
  static constexpr std::array<TColor, 20> kPalette = {
      RGB(0, 183, 183), RGB(255, 0, 0),    RGB(0, 0, 255),     RGB(0, 128, 0),     RGB(255, 0, 255),
      RGB(0, 255, 0),   RGB(128, 0, 0),    RGB(249, 210, 0),   RGB(128, 0, 128),   RGB(0, 0, 128),
      RGB(128, 128, 0), RGB(0, 128, 128),  RGB(128, 128, 128), RGB(0, 255, 255),   RGB(245, 105, 75),
      RGB(189, 2, 72),  RGB(159, 88, 180), RGB(255, 179, 102), RGB(255, 128, 255), RGB(0, 0, 0)};
  const double index = std::fmod(value, kPalette.size());
  return kPalette[index > 0 ? static_cast<std::size_t>(index) : 0];
}

std::vector<MergeStep> MergeSteps(const ClusterTree& tree, const std::vector<std::string>& labels) {
  std::vector<int> made_by(tree.ItemCount(), 0);  // the merge, from 1; 0 while the item is alone
  const auto group = [&](int item) {
    return made_by[item] > 0 ? " Node " + IntToStr(made_by[item]) : " " + labels[item];
  };
  std::vector<MergeStep> steps;
  for (const Merge& merge : tree.merges) {
    steps.push_back({group(merge.left), group(merge.right), LevelText(merge)});
    made_by[merge.left] = static_cast<int>(steps.size());
  }
  return steps;
}

std::vector<std::string> MergeLines(const ClusterTree& tree, const std::vector<std::string>& labels) {
  std::vector<std::string> lines;
  for (const Merge& merge : tree.merges)
    lines.push_back(labels[merge.left] + '\t' + labels[merge.right] + '\t' + LevelText(merge));
  return lines;
}

}  // namespace quillbox::clustering
