#include <gtest/gtest.h>

#include "analysis/heat_map/heat_scale.h"
#include "analysis/heat_map/hits.h"
#include "analysis/heat_map/two_way.h"
#include "analysis/tests/count_fixture.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

using Rows = std::vector<std::vector<double>>;

// A case for each column, with so many words; the keywords in the order given.
HeatTable TableOf(const Rows& rows, const std::vector<std::string>& keywords, const std::vector<int>& words) {
  std::vector<CountFixture::Case> cases;
  for (size_t c = 0; c < words.size(); ++c) {
    CountFixture::Text text;
    for (size_t r = 0; r < rows.size(); ++r)
      if (rows[r][c] != 0) text.push_back({keywords[r], rows[r][c]});
    cases.push_back({IntToStr(static_cast<int>(c)), {text}, words[c]});
  }
  CountFixture count(cases);
  TS_StringList list;
  for (const std::string& keyword : keywords)
    list.AddWithWeight(keyword, 0, count.keywords.GetValue(count.keywords.IndexOf(keyword), 1));
  return MakeHeatTable(BuildCrosstab(count.store, list, {}, count.progress), list);
}

HeatMap SixByFive() {
  const Rows rows{{12, 3, 0, 7, 1}, {2, 15, 4, 0, 6}, {0, 1, 9, 3, 3},
                  {8, 8, 2, 11, 0}, {1, 0, 5, 2, 14}, {6, 2, 7, 1, 4}};
  TProgress progress;
  return *ClusterHeatMap(TableOf(rows, {"F", "CAT", "CATTLE", "E", "B", "D"}, {100, 200, 50, 100, 400}), progress);
}

void ExpectMerges(const clustering::ClusterTree& tree, const std::vector<clustering::Merge>& wanted) {
  ASSERT_EQ(tree.merges.size(), wanted.size());
  for (size_t i = 0; i < wanted.size(); ++i) {
    EXPECT_EQ(std::pair(tree.merges[i].left, tree.merges[i].right), std::pair(wanted[i].left, wanted[i].right));
    EXPECT_NEAR(tree.merges[i].level, wanted[i].level, 1e-6);
  }
}

// The merges are those of scipy: average linkage of the cosine.
TEST(HeatMap, ClustersTheSharesBothWaysAsScipyDoes) {
  const HeatMap map = SixByFive();
  ExpectMerges(map.rows.tree,
               {{2, 4, 0.953436f}, {2, 5, 0.9137992f}, {0, 3, 0.8694771f}, {1, 2, 0.7374262f}, {0, 1, 0.3376527f}});
  ExpectMerges(map.columns.tree, {{0, 3, 0.8409379f}, {2, 4, 0.701225f}, {0, 1, 0.4998903f}, {0, 2, 0.3291234f}});
  EXPECT_EQ(map.rows.similarities.Between(4, 2), map.rows.tree.merges[0].level);
  EXPECT_EQ(map.table.Percent(1, 1), 7.5);
  EXPECT_DOUBLE_EQ(map.table.LargestPercent(), 18);
}

TEST(HeatMap, ClustersAreNumberedAndRowsSortedByTheirLabels) {
  const HeatMap map = SixByFive();
  EXPECT_EQ(map.rows.ClusterNumbers(1), (std::vector{1, 1, 1, 1, 1, 1}));
  EXPECT_EQ(map.rows.ClusterNumbers(3), (std::vector{5, 2, 1, 5, 1, 1}));
  EXPECT_EQ(map.rows.ClusterNumbers(6), (std::vector{6, 2, 3, 5, 1, 4}));
  EXPECT_EQ(map.table.RowsInOrder(CrosstabOrder::Keyword), (std::vector{4, 1, 2, 5, 3, 0}));
  EXPECT_EQ(map.table.RowsInOrder(CrosstabOrder::KeywordFrequency), (std::vector{3, 1, 0, 4, 5, 2}));

  const ClusteringStatistics statistics(map);
  ASSERT_EQ(statistics.lines.size(), 5u + 4 + 8);
  EXPECT_EQ(statistics.lines[7].cells, (std::array<std::string, 4>{"4", " CAT", " Node 2", "0.737"}));
  EXPECT_EQ(statistics.lines[10].cells[0], "Clustering progress of columns");
}

TEST(HeatMap, WeightsBelowZeroGiveSharesBelowZero) {
  const HeatTable table = TableOf({{3, -5, 0}, {1, 1, 1}}, {"TONE", "A"}, {100, 50, 10});
  EXPECT_EQ(table.SmallestPercent(), -10);
  EXPECT_EQ(table.LargestPercent(), 10);
}

TEST(HeatMap, AnEmptyRowIsLikeNoOtherAndTooLittleIsNamed) {
  TProgress progress;
  const HeatTable table = TableOf({{1}, {0}, {2}}, {"A", "B", "C"}, {10});
  const HeatMap map = *ClusterHeatMap(table, progress);
  ExpectMerges(map.rows.tree, {{0, 2, 1}, {0, 1, 0}});
  EXPECT_EQ(map.columns.tree.leaf_order, std::vector{0});
  EXPECT_THROW(TableOf({}, {}, {10}), Exception);
  progress.Stop();
  EXPECT_FALSE(ClusterHeatMap(table, progress));
}

TEST(HeatScale, SchemesGiveTheirColors) {
  EXPECT_EQ(HeatColor(HeatScheme::Monochrome1, 33.3), RGB(85, 85, 0));
  EXPECT_EQ(HeatColor(HeatScheme::Monochrome2, 70), RGB(255, 255, 102));
  EXPECT_EQ(HeatColor(HeatScheme::Multicolor1, 30), RGB(51, 51, 255));
  EXPECT_EQ(HeatColor(HeatScheme::Multicolor1, 100), RGB(255, 0, 0));
  EXPECT_EQ(HeatColor(HeatScheme::Multicolor2, 49.9), RGB(0, 254, 1));
  EXPECT_EQ(HeatColor(HeatScheme::Multicolor2, 50), RGB(255, 255, 0));
  EXPECT_EQ(HeatColor(HeatScheme::Multicolor3, 20), RGB(0, 153, 0));
}

TEST(HeatScale, LegendAndColorsRunOverTheSameRange) {
  EXPECT_EQ(HeatScale::MaximumFor(4.3), 4.3);
  EXPECT_EQ(HeatScale::MaximumFor(7.2), 8);
  EXPECT_EQ(HeatScale::MaximumFor(0.07 * 100), 7);

  HeatScale scale{HeatScheme::GrayScale, 10, 30, 25, 75, 15, 25};
  EXPECT_EQ(scale.LegendLabel(0), u"15.0%");
  EXPECT_EQ(scale.LegendLabel(10), u"25.0%");
  scale.smallest_percent = 14;
  scale.largest_percent = 26;
  EXPECT_EQ(scale.LegendLabel(0), u"\u226415.0%");
  EXPECT_EQ(scale.LegendLabel(10), u"\u226525.0%");
  EXPECT_EQ(scale.ColorOf(17), scale.LegendColor(2));
  EXPECT_EQ(scale.ColorOf(3), clBlack);
  EXPECT_EQ(scale.ColorOf(25), clWhite);
  scale.maximum = 10;
  EXPECT_EQ(scale.ColorOf(50), clBlack);
  EXPECT_EQ(scale.LegendLabel(4), u"10.00%");
}

TEST(HeatHits, AreTheRecordsOfTheChosenKeywordsAndColumns) {
  const CountFixture count({{"1", {{{"B", 3}, {"C"}}, {{"A"}}}}, {"2", {{{"A"}}, {}}}, {"3", {{{"A"}}, {{"B"}}}}});
  const auto hits = [&](CrossWith with, const std::vector<bool>& columns) {
    CrosstabOptions options;
    options.with = with;
    const GroupValues groups = GetTempValue(count.store, count.keywords, options);
    std::string text;
    for (const HeatHit& hit : FindHeatHits(count.store, groups.column_of_text, {"A", "B"}, columns))
      text += Format("%d%d%d%d ", {hit.keyword, hit.record_number, hit.column, hit.text_variable});
    return text;
  };
  EXPECT_EQ(hits(CrossWith::Variable, {true, false, true}), "0101 0320 1100 1321 ");
  EXPECT_EQ(hits(CrossWith::TextVariables, {false, true}), "0111 1311 ");
}

TEST(HeatHits, ACategoryIsSeenInItsWords) {
  TS_StringList matched;
  for (const char* text : {"BUS_STOP", "TRAMS"}) matched.SetCategory(matched.Add(text), "TRANSPORT");
  matched.SetCategory(matched.Add("TREES"), "NATURE");
  EXPECT_EQ(WordsOfKeywords({"TRANSPORT"}, matched), (std::vector<std::string>{"BUS STOP", "TRAMS", "TRANSPORT"}));
}

}  // namespace
}  // namespace quillbox
