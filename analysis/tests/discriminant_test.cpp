#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <numeric>

#include "analysis/discriminant/listing.h"
#include "analysis/tests/count_fixture.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsSupersetOf;

// A case of 100 words: its value, and how often the keywords A, B, ... stand in it.
struct Row {
  std::string value;
  std::vector<double> counts;
};

DiscriminantCases Load(const std::vector<Row>& rows) {
  std::vector<CountFixture::Case> cases;
  for (const Row& row : rows) {
    CountFixture::Text text;
    for (size_t k = row.counts.size(); k-- > 0;) {  // backwards, and in two units
      const std::string word(1, static_cast<char>('A' + k));
      if (row.counts[k] > 0) text.insert(text.end(), {{word, 1, 1}, {word, row.counts[k] - 1, 2}});
    }
    cases.push_back({row.value, {text}, 100});
  }
  const CountFixture count(cases);
  return LoadDiscriminantCases(count.store, count.keywords, 0);
}

DiscriminantOptions WithAllKeywords(const DiscriminantCases& data) {
  DiscriminantOptions options;
  options.predictors.resize(data.keywords.size());
  std::iota(options.predictors.begin(), options.predictors.end(), 0);
  return options;
}

struct Analysis {
  explicit Analysis(const std::vector<Row>& rows)
      : data(Load(rows)),
        moments(ComputeMoments(data, WithAllKeywords(data).predictors, progress)),
        functions(ComputeFunctions(moments)) {}
  Classification Classify(Priors priors) {
    return ClassifyCases(data, moments, ClassificationFunctions(moments, functions), priors, progress);
  }

  TProgress progress;
  DiscriminantCases data;
  GroupMoments moments;
  DiscriminantFunctions functions;
};

std::vector<std::string> Listing(const std::vector<Row>& rows) {
  const DiscriminantCases data = Load(rows);
  DiscriminantOptions options = WithAllKeywords(data);
  options.cases = options.raw_coefficients = options.univariate_tests = true;
  TProgress progress;
  return RunDiscriminantAnalysis(data, options, progress).lines;
}

const std::vector<Row> kThreeGroups{{"3", {10, 2, 5}}, {"3", {12, 5, 4}}, {"3", {8, 3, 7}}, {"3", {11, 6, 2}},
                                    {"3", {6, 6, 6}},  {"4", {4, 7, 5}},  {"4", {5, 9, 0}}, {"4", {2, 5, 3}},
                                    {"4", {9, 4, 4}},  {"5", {3, 2, 9}},  {"5", {6, 0, 8}}, {"5", {5, 5, 5}}};

// The figures are those of R: lda, manova and aov.
TEST(Discriminant, FunctionsAndTestsAgreeWithR) {
  const DiscriminantFunctions found = Analysis(kThreeGroups).functions;
  ASSERT_EQ(found.Count(), 2);
  EXPECT_NEAR(found.functions[0].root, 1.58193787, 1e-5);
  EXPECT_NEAR(found.functions[1].root, 0.926594688, 1e-5);
  EXPECT_EQ(found.functions[1].df, 2);
  EXPECT_NEAR(found.wilks.lambda, 0.20103138, 1e-6);
  EXPECT_NEAR(found.wilks.probability, 0.0487461439, 1e-6);
  EXPECT_NEAR(found.univariate[0].f, 5.0444, 1e-4);
  EXPECT_NEAR(found.univariate[0].probability, 0.03393, 1e-5);

  const double raw[3][2] = {{48.9188501, 9.08800783}, {27.4434984, 23.311869}, {43.8577333, -27.76532559}};
  const double r[3][2] = {{0.89047135, 0.297930144}, {-0.228486746, 0.867323992}, {0.185120476, -0.957789535}};
  for (int k = 0; k < 2; ++k) {
    const double sign = found.raw(0, k) > 0 ? 1 : -1;
    for (int i = 0; i < 3; ++i) {
      EXPECT_NEAR(sign * found.raw(i, k), raw[i][k], 1e-3);
      EXPECT_NEAR(sign * found.correlations(i, k), r[i][k], 1e-5);
    }
  }
}

TEST(Discriminant, ClassificationAgreesWithR) {
  Analysis analysis(kThreeGroups);
  const Classification equal = analysis.Classify(Priors::Equal);
  EXPECT_EQ(equal.table, (std::vector<std::vector<int>>{{5, 0, 0, 5}, {1, 3, 0, 4}, {0, 1, 2, 3}, {6, 4, 2, 12}}));
  const ClassifiedCase& last = equal.cases[11];
  EXPECT_EQ((std::vector{last.actual, last.predicted, last.second}), (std::vector{2, 1, 2}));
  EXPECT_NEAR(last.probability, 0.509785230, 1e-8);
  EXPECT_NEAR(last.second_probability, 0.358557701, 1e-8);
  EXPECT_NEAR(analysis.Classify(Priors::AsData).cases[11].probability, 0.540441881, 1e-8);
}

TEST(Discriminant, WilksDegreesOfFreedomCountAllGroupsThoughThereAreFewerFunctions) {
  std::vector<Row> rows;
  for (const auto& [group, values] : kThreeGroups) rows.push_back({group, {values[0]}});
  const DiscriminantFunctions found = Analysis(rows).functions;
  ASSERT_EQ(found.Count(), 1);
  EXPECT_EQ(found.wilks.df, 2);
}

TEST(Discriminant, ListsItsBlocksInFixedColumns) {
  const std::vector<std::string> lines = Listing({{"1", {10, 2}},
                                                  {"1", {12, 5}},
                                                  {"1", {8, 3}},
                                                  {"1", {11, 6}},
                                                  {"2", {4, 7}},
                                                  {"2", {5, 9}},
                                                  {"2", {2, 5}},
                                                  {"2", {6, 8}}});
  EXPECT_EQ(lines[2], "   Wilks's Lambda    Chi-Square    df        Sig.");
  EXPECT_EQ(lines[4], "         .047          15.241       2        .000");
  EXPECT_EQ(lines[10], "      1     20.079      100.0%        .976         15.241      2     .000");
  EXPECT_THAT(lines, Contains("     TOTAL      100.0%           4           4           8"));
  EXPECT_THAT(lines, Contains("      1         1        1       1.000        2      .000      5.212"));
  EXPECT_THAT(lines, Contains("                  A      87.384"));
  EXPECT_THAT(lines, Contains("                  B     -77.482"));
}

// The figures are those of R.
TEST(Discriminant, ListsTheSmallVariancesOfSharesOfWords) {
  const DiscriminantCases data = Load(kThreeGroups);
  DiscriminantOptions options = WithAllKeywords(data);
  options.within_covariance = options.total_covariance = true;
  TProgress progress;
  const std::vector<std::string> lines = RunDiscriminantAnalysis(data, options, progress).lines;
  EXPECT_THAT(lines, Contains(HasSubstr(" A   .00059852  -.00009407")));
  EXPECT_THAT(lines, Contains(HasSubstr(" A   .00103864  -.00007727")));
}

TEST(Discriminant, LongNamesOfOneBeginningDoNotLookAlike) {
  DiscriminantCases data = Load(kThreeGroups);
  data.keywords = {"QUALITY OF THE BEACHES", "QUALITY OF THE SCHOOLS", "QUALITY OF THE STREETS"};
  DiscriminantOptions options = WithAllKeywords(data);
  options.classification_coefficients = options.within_covariance = true;
  TProgress progress;
  const std::vector<std::string> lines = RunDiscriminantAnalysis(data, options, progress).lines;
  EXPECT_THAT(lines, Contains(::testing::StartsWith("QUALITY ...E BEACHES")));
  EXPECT_THAT(lines, Contains(::testing::StartsWith("QUALITY ... SCHOOLS")));
  EXPECT_THAT(lines, Contains(::testing::HasSubstr(" QUAL...CHES QUAL...OOLS QUAL...EETS")));
}

TEST(Discriminant, LeavesOutWhatCannotPredictAndSaysSo) {
  std::vector<Row> rows = kThreeGroups;
  for (Row& row : rows) {
    row.counts.insert(row.counts.end(), {7, row.counts[0] + row.counts[1], row.value == "4" ? 3.0 : 0.0});
    row.value = "town " + row.value;
  }
  rows.push_back({"", {50, 1, 1}});  // no group
  const std::vector<std::string> lines = Listing(rows);
  EXPECT_EQ(lines[4], Listing(kThreeGroups)[4]);
  EXPECT_THAT(lines, Contains("Left out for want of variance within the groups: D, F"));
  EXPECT_THAT(lines, Contains("Left out because they follow from the other predictors: E"));
  EXPECT_THAT(lines, Contains("Groups: 1 = town 3, 2 = town 4, 3 = town 5"));
  EXPECT_THAT(Listing(kThreeGroups), Contains("Groups: 1 = 3, 2 = 4, 3 = 5"));
}

TEST(Discriminant, EveryValueIsAGroup) {
  using Values = std::array<std::string, 3>;
  for (const Values& values : {Values{"1.1", "1.10", "2"}, {"0", "0.167", "0.333"}, {"-0.5", "0.5", "1"}}) {
    std::vector<Row> rows = kThreeGroups;
    for (Row& row : rows) row.value = values[StrToInt(row.value) - 3];
    const std::vector<std::string> lines = Listing(rows);
    EXPECT_EQ(lines[4], Listing(kThreeGroups)[4]);
    EXPECT_THAT(lines, Contains("Groups: 1 = " + values[0] + ", 2 = " + values[1] + ", 3 = " + values[2]));
  }
}

// Two of three parties, which the filter leaves.
TEST(Discriminant, ANumberThatNoCaseHasIsNoGroup) {
  std::vector<Row> rows = kThreeGroups;
  std::erase_if(rows, [](const Row& row) { return row.value == "4"; });
  const std::vector<std::string> apart = Listing(rows);
  for (Row& row : rows) row.value = row.value == "3" ? "1" : "2";
  std::vector<std::string> side_by_side = Listing(rows);
  EXPECT_THAT(apart, Contains("Groups: 1 = 3, 2 = 5"));
  EXPECT_THAT(apart, IsSupersetOf(side_by_side));
}

// As after a filter, which leaves gaps.
TEST(Discriminant, CasesKeepTheNumbersOfTheirRecords) {
  CountFixture count;
  count.store.Start(1, 1, false);
  for (const int record : {3, 8}) {
    count.store.AddCase(record, {"1"});
    count.store.Add(count.store.Words().Add("A"), 1, 1);
    count.store.EndText(9);
  }
  const DiscriminantCases data = LoadDiscriminantCases(count.store, count.keywords, 0);
  ASSERT_EQ(data.cases.size(), 2u);
  EXPECT_EQ(std::pair(data.cases[0].number, data.cases[1].number), std::pair(3, 8));
}

TEST(Discriminant, NamesWhatIsMissing) {
  std::vector<Row> many_groups;
  for (int i = 0; i < 200; ++i) many_groups.push_back({IntToStr(10 * i), {1.0 + i}});
  const std::vector<std::pair<std::vector<Row>, std::string>> cases{
      {{{"1", {1}}, {"1", {2}}}, "at least two groups"},
      {{{"1", {1}}, {"1", {2}}, {"2", {3}}}, "Only one case has the value 2"},
      {many_groups, "no more than 199 groups"},
      {{{"", {1}}}, "No case has a value"},
      {{{"1", {}}, {"2", {}}}, "No predictor"},
      {{{"1", {1}}, {"1", {1}}, {"2", {3}}, {"2", {3}}}, "None of the predictors varies"},
      {{{"1", {1}}, {"1", {3}}, {"2", {3}}, {"2", {1}}}, "do not differ"}};
  for (const auto& [rows, reason] : cases) {
    try {
      Listing(rows);
      ADD_FAILURE() << reason;
    } catch (const ECannotClassify& error) {
      EXPECT_THAT(error.Message(), HasSubstr(reason));
    }
  }
}

TEST(Discriminant, ACaseFarFromEveryGroupIsStillClassified) {
  std::vector<Row> rows;
  for (int i = 0; i < 4000; ++i) rows.push_back({IntToStr(1 + i % 2), {1.0 + i % 2}});
  rows.push_back({"2", {99}});
  const ClassifiedCase outlier = Analysis(rows).Classify(Priors::Equal).cases.back();
  EXPECT_EQ(outlier.predicted, 1);
  EXPECT_EQ(outlier.second, 0);
  EXPECT_NEAR(outlier.probability, 1, 1e-9);
}

TEST(Discriminant, FindsAFunctionForEachOfManyGroups) {
  constexpr int kGroups = 24, kKeywords = 26;
  RandomGenerator random(5);
  std::vector<Row> rows;
  for (int i = 0; i < 1200; ++i) {
    rows.push_back({IntToStr(i % kGroups), {}});
    for (int k = 0; k < kKeywords; ++k)
      rows.back().counts.push_back(1 + random.Next(2 + k * k) + (k > 0 ? rows.back().counts[k - 1] : 0));
  }
  const DiscriminantFunctions found = Analysis(rows).functions;
  EXPECT_EQ(found.Count(), kGroups - 1);
  double percent = 0;
  for (const DiscriminantFunction& function : found.functions) percent += function.percent;
  EXPECT_NEAR(percent, 100, 1e-6);
}

// Three groups at the corners of a nearly regular triangle: the sums between them are 200 and 216,
// those within them 48 and 48.
TEST(Discriminant, RootsAreExactHoweverCloseTheyLie) {
  std::vector<Row> rows;
  for (const Row& centre : {Row{"1", {10, 10}}, Row{"2", {20, 10}}, Row{"3", {15, 19}}})
    for (const double x : {-2, 2})
      for (const double y : {-2, 2}) rows.push_back({centre.value, {centre.counts[0] + x, centre.counts[1] + y}});
  const DiscriminantFunctions found = Analysis(rows).functions;
  ASSERT_EQ(found.Count(), 2);
  EXPECT_NEAR(found.functions[0].root, 216.0 / 48, 1e-9);
  EXPECT_NEAR(found.functions[1].root, 200.0 / 48, 1e-9);
}

TEST(Discriminant, AStoppedRunHasNoResult) {
  const DiscriminantCases data = Load(kThreeGroups);
  TProgress progress;
  progress.Stop();
  EXPECT_THROW(RunDiscriminantAnalysis(data, WithAllKeywords(data), progress), EAbort);
}

}  // namespace
}  // namespace quillbox
