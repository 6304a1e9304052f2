#include "analysis/crosstab/page_rules.h"

#include <gtest/gtest.h>

#include "analysis/tests/count_fixture.h"

namespace quillbox {
namespace {

// AGE and SEX as further variables, two text variables.
CrosstabChoices Page(int with, int tabulate = 0) {
  CrosstabChoices page;
  page.other_variables = {"AGE", "SEX"};
  page.text_variables = {"LIKES", "DISLIKES"};
  page.keyword_count = 199;
  page.with = with;
  page.tabulate = tabulate;
  return page;
}

TEST(CrosstabChoices, ListsFollowTheChoices) {
  EXPECT_EQ(Page(0).WithItems(),
            (std::vector<std::string>{"<other keywords>", "<cases number>", "AGE", "SEX", "<variables>"}));
  EXPECT_EQ(Page(2, 0).DisplayItems().back(), "Percent of total words");
  EXPECT_EQ(Page(2, 1).DisplayItems().back(), "Category percent");
  EXPECT_EQ(Page(1, 1).DisplayItems().back(), "Percent of cases");

  CrosstabChoices page = Page(2, 1);
  page.display = 5;
  EXPECT_EQ(page.DisplayKind(), Display::CategoryPercent);
  page.tabulate = 0;
  page.TabulateChanged();
  EXPECT_EQ(page.display, 0);

  page.statistic = static_cast<int>(Statistic::TauB);
  EXPECT_EQ(page.SortItems().size(), 6u);
  page.sort = 5;
  page.with = 1;
  page.WithChanged();
  EXPECT_EQ(page.sort, 0);
  page.with = 4;
  page.agreement = 2;
  EXPECT_EQ(page.SortItems().back(), "Statistics");
}

TEST(CrosstabChoices, ControlsAndOptionsOfEachKindOfColumn) {
  struct Expected {
    int with;
    CrossWith kind;
    bool statistic, agreement, tails, frequency_kind, chart;
  };
  for (const Expected& e : {Expected{0, CrossWith::OtherKeywords, false, false, false, false, false},
                            {1, CrossWith::CasesNumber, false, false, false, false, false},
                            {3, CrossWith::Variable, true, false, true, true, true},
                            {4, CrossWith::TextVariables, false, true, false, false, true}}) {
    CrosstabChoices page = Page(e.with);
    page.statistic = static_cast<int>(Statistic::Gamma);
    page.agreement = static_cast<int>(Agreement::ScottsPi);
    page.relative = true;
    const CrosstabOptions options = page.Options();
    EXPECT_EQ(options.with, e.kind);
    EXPECT_EQ(options.variable, e.with == 3 ? 1 : 0);
    EXPECT_EQ(page.ShowsStatistic(), e.statistic);
    EXPECT_EQ(options.statistic != Statistic::None, e.statistic);
    EXPECT_EQ(options.agreement != Agreement::None, e.agreement);
    EXPECT_EQ(page.ShowsTails(), e.tails);
    EXPECT_EQ(options.relative, e.frequency_kind);
    EXPECT_EQ(page.CanChart(), e.chart);
    EXPECT_EQ(page.CanClassify(), e.kind == CrossWith::Variable);
    page.keyword_count = 200;
    EXPECT_FALSE(page.CanClassify());
  }
  CrosstabChoices page = Page(2);
  page.statistic = static_cast<int>(Statistic::StudentsF);
  EXPECT_TRUE(page.ShowsFrequencyKind() && !page.ShowsTails());
}

TEST(CrosstabChoices, TextVariablesAgreeAsCoders) {
  CountFixture count({{"", {{{"A"}, {"C"}}, {{"A", 3}, {"C"}}}},
                      {"", {{{"B"}, {"C"}}, {{"B"}, {"C"}}}},
                      {"", {{{"A"}, {"C"}}, {{"B"}, {"C"}}}},
                      {"", {{{"A"}, {"C"}}, {{"A"}, {"C"}}}}});
  CrosstabChoices page = Page(4, 1);
  const auto texts = [&](int agreement, size_t keyword = 0) {
    page.agreement = agreement;
    const CrosstabOptions options = page.Options();
    const CrosstabTable table = BuildCrosstab(count.store, count.keywords, options, count.progress);
    EXPECT_EQ(table.headings, page.text_variables);
    const CrosstabStatistics found =
        ComputeCrosstabStatistics(count.store, count.keywords, table, options, count.progress);
    EXPECT_EQ(found.probability_heading, "");
    return found.heading + ":" + found.statistic_texts[keyword] + ":" +
           std::to_string(static_cast<int>(found.stored_statistics[keyword]));
  };
  EXPECT_EQ(texts(1), "% Agree:    75.0%:750000");
  EXPECT_EQ(texts(2), "Kappa:    0.500:5000");
  EXPECT_EQ(texts(5), "R:    0.467:4667");
  EXPECT_EQ(texts(5, 2), "R::-990000") << "C stands in every text";
}

}  // namespace
}  // namespace quillbox
