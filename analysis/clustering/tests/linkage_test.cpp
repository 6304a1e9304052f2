#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <numeric>

#include "analysis/clustering/average_linkage.h"
#include "analysis/clustering/tests/sample_similarities.h"
#include "platform/base/numbers.h"

namespace quillbox::clustering {
namespace {

using ::testing::ElementsAre;

ClusterTree TreeOf(SymmetricMatrix matrix, SearchMode mode = SearchMode::MostSimilar) {
  TProgress progress;
  return AverageLinkage(std::move(matrix), progress, mode).value();
}

// The whole matrix searched for every merge, and the blocks of leaves moved one by one.
ClusterTree PlainTree(SymmetricMatrix matrix, SearchMode mode) {
  const float sign = mode == SearchMode::MostSimilar ? 1 : -1;
  std::vector<int> ids(matrix.Size()), sizes(matrix.Size(), 1);
  std::iota(ids.begin(), ids.end(), 0);
  ClusterTree tree{{}, ids};
  while (ids.size() > 1) {
    Merge best{0, 0, sign * -10000};
    for (const int a : ids)
      for (const int b : ids)
        if (a < b && sign * matrix.Get(a, b) >= sign * best.level) best = {a, b, matrix.Get(a, b)};
    const double left = sizes[best.left], right = sizes[best.right];
    std::erase(ids, best.right);
    for (const int i : ids)
      matrix.Put(i, best.left,
                 static_cast<float>((matrix.Get(i, best.left) * left + matrix.Get(i, best.right) * right) /
                                    (left + right)));
    const auto place = [&](int id) { return std::find(tree.leaf_order.begin(), tree.leaf_order.end(), id); };
    std::rotate(place(best.left) + sizes[best.left], place(best.right), place(best.right) + sizes[best.right]);
    sizes[best.left] += sizes[best.right];
    tree.merges.push_back(best);
  }
  return tree;
}

TEST(AverageLinkage, EqualsThePlainSearchWhateverTheTies) {
  RandomGenerator random(7);
  for (int round = 0; round < 300; ++round) {
    const int size = 2 + random.Next(40), grades = 1 + random.Next(round % 3 == 0 ? 1000 : 4);
    const double share_of_zeros = random.Next();
    SymmetricMatrix matrix(size);
    for (int i = 0; i < size; ++i)
      for (int j = i + 1; j < size; ++j)
        if (random.Next() > share_of_zeros) matrix.Put(i, j, (1.0f + random.Next(grades)) / (grades + 2));
    for (const SearchMode mode : {SearchMode::MostSimilar, SearchMode::Nearest}) {
      const ClusterTree fast = TreeOf(matrix, mode), plain = PlainTree(matrix, mode);
      ASSERT_EQ(fast.merges, plain.merges) << round;
      ASSERT_EQ(fast.leaf_order, plain.leaf_order) << round;
    }
  }
}

TEST(AverageLinkage, AgreesWithRAndScipy) {
  const ClusterTree tree = TreeOf(SevenItems());
  const std::vector<Merge> expected = {{0, 1, .62f},  {4, 6, .58f},   {2, 3, .55f},
                                       {2, 5, .385f}, {0, 4, .3275f}, {0, 2, .12333333f}};
  ASSERT_EQ(tree.merges.size(), expected.size());
  for (std::size_t s = 0; s < expected.size(); ++s) {
    EXPECT_EQ(std::pair(tree.merges[s].left, tree.merges[s].right), std::pair(expected[s].left, expected[s].right));
    EXPECT_NEAR(tree.merges[s].level, expected[s].level, 1e-6);
  }
}

TEST(AverageLinkage, EqualPairsJoinFromTheEndAndFewItemsDoNotFail) {
  EXPECT_THAT(TreeOf(SymmetricMatrix(4)).merges, ElementsAre(Merge{2, 3, 0}, Merge{1, 2, 0}, Merge{0, 1, 0}));
  EXPECT_THAT(TreeOf(SymmetricMatrix(1)).leaf_order, ElementsAre(0));
  EXPECT_EQ(TreeOf(SymmetricMatrix(0)).ItemCount(), 0);
}

TEST(AverageLinkage, GivesNothingWhenStopped) {
  struct StopHalfway : TProgress {
    void Percent(double percent) override {
      if (percent >= 50) Stop();
    }
  } progress;
  EXPECT_FALSE(AverageLinkage(SevenItems(), progress));
}

TEST(ClusterTree, NumbersTheClustersFromTheTop) {
  const ClusterTree tree = TreeOf(SevenItems());
  EXPECT_THAT(tree.leaf_order, ElementsAre(0, 1, 4, 6, 2, 3, 5));
  EXPECT_THAT(ClusterNumbers(tree, 1), ElementsAre(1, 1, 1, 1, 1, 1, 1));
  EXPECT_THAT(ClusterNumbers(tree, 3), ElementsAre(1, 1, 3, 3, 2, 3, 2));
  EXPECT_THAT(ClusterHeads(tree, 3), ElementsAre(0, 0, 2, 2, 4, 2, 4));
  EXPECT_THAT(ClusterNumbers(tree, 7), ElementsAre(1, 2, 5, 6, 3, 7, 4));
}

TEST(ClusterTree, FirstClusterCountIsThatOfTheWeakMergesWithinLimits) {
  const auto count = [](int weak) {
    ClusterTree tree;
    tree.leaf_order.resize(20);
    tree.merges.assign(19, {0, 1, 0.35f});
    tree.merges.front().level = 0.9f;
    for (int s = 19 - weak; s < 19; ++s) tree.merges[s].level = s == 18 ? 0.05f : 0.33f;
    return DefaultClusterCount(tree);
  };
  EXPECT_EQ(count(3), 3);
  EXPECT_EQ(count(9), 5);
  EXPECT_EQ(count(0), 1);
}

TEST(ClusterTree, NamesNodesByNumberNotByText) {
  const ClusterTree tree{{{1, 2, 0.5f}, {0, 1, 0.25f}}, {0, 1, 2}};
  const std::vector<MergeStep> steps = MergeSteps(tree, {"CAT", "CATTLE", "0"});
  EXPECT_EQ(steps[1].group1 + steps[1].group2 + " " + steps[1].level, " CAT Node 1 0.250");
}

TEST(ClusterColor, RepeatsAfterTwenty) {
  EXPECT_EQ(ClusterColor(21), clRed);
  EXPECT_EQ(ClusterColor(19.9), clBlack);
  EXPECT_EQ(ClusterColor(20), RGB(0, 183, 183));
  EXPECT_EQ(ClusterColor(-3), RGB(0, 183, 183));
}

}  // namespace
}  // namespace quillbox::clustering
