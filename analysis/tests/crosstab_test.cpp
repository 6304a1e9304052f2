#include <gtest/gtest.h>

#include "analysis/crosstab/statistics.h"
#include "analysis/tests/count_fixture.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

using Case = CountFixture::Case;

// Each row as "heading|heading" or "cell|cell", blanks cut.
std::string RowText(const CrosstabTable& table, int row, Display display = Display::Count) {
  std::string line;
  for (int c = 0; c < table.cells.ColCount(); ++c) {
    std::string cell = row < 0 ? table.headings[static_cast<size_t>(c)] : table.CellText(row, c, display, 1);
    cell.erase(0, cell.find_first_not_of(' '));
    line += (c ? "|" : "") + cell;
  }
  return line;
}

CrosstabTable Build(CountFixture& count, Tabulate tabulate, CrossWith with) {
  CrosstabOptions options;
  options.tabulate = tabulate;
  options.with = with;
  return BuildCrosstab(count.store, count.keywords, options, count.progress);
}

TEST(Crosstab, GroupsAreNumbersThenTextsAndCasesWithoutValueStandNowhere) {
  CountFixture count({{"10", {{{"A"}}}},
                      {"1.10", {{{"A"}}}},
                      {"1.1", {{{"A"}}}},
                      {"10000000000000000000002", {{{"A"}}}},
                      {"10000000000000000000001", {{{"A"}}}},
                      {"", {{{"A"}}}},
                      {"b", {{{"A"}}}},
                      {"1", {{{"A"}}}},
                      {"B", {{{"A"}}}},
                      {" 9", {{{"A"}}}},
                      {"7", {{}}, 5},
                      {"-200000", {{{"A"}}}},
                      {"01", {{}}, 5}});
  const CrosstabTable table = Build(count, Tabulate::KeywordFrequency, CrossWith::Variable);
  EXPECT_EQ(RowText(table, -1), "-200000|1|1.1|1.10|9|10|10000000000000000000001|10000000000000000000002|b|B")
      << "a group without any word has no column";
  EXPECT_EQ(table.groups_without_words, (std::vector<std::string>{"01", "7"}));
  EXPECT_EQ(RowText(table, 0), "1|1|1|1|1|1|1|1|1|1");
  EXPECT_EQ(table.case_count, 13);
}

TEST(Crosstab, CellsAndPercentages) {
  CountFixture count({{"1", {{{"A", 3}, {"B", 1.4}}}, 10},
                      {"1", {{{"A", 1}, {"RARE", 0.4}}}, 10},
                      {"2", {{{"A", 4}, {"B", 1.4}}}, 40}});
  CrosstabTable table = Build(count, Tabulate::KeywordFrequency, CrossWith::Variable);
  struct Expected {
    Display display;
    const char *a, *b, *rare;
  };
  for (const Expected& e : {Expected{Display::Count, "4|4", "1.40|1.40", "0.40|"},
                            {Display::RowPercent, "50.0%|50.0%", "50.0%|50.0%", "100.0%|"},
                            {Display::ColumnPercent, "69.0%|74.1%", "24.1%|25.9%", "6.9%|"},
                            {Display::TotalPercent, "35.7%|35.7%", "12.5%|12.5%", "3.6%|"},
                            {Display::WordPercent, "20.0%|10.0%", "7.0%|3.5%", "2.0%|"}}) {
    EXPECT_EQ(RowText(table, 0, e.display), e.a);
    EXPECT_EQ(RowText(table, 1, e.display), e.b);
    EXPECT_EQ(RowText(table, 2, e.display), e.rare);
  }
  table = Build(count, Tabulate::CaseOccurrence, CrossWith::Variable);
  EXPECT_EQ(RowText(table, 0), "2|1");
  EXPECT_EQ(RowText(table, 0, Display::CasePercent), "66.7%|33.3%");
  EXPECT_EQ(RowText(table, 1, Display::CategoryPercent), "50.0%|100.0%");
}

// Percentages refer to the magnitudes: they keep the sign of the cell, and none is above 100.
TEST(Crosstab, WeightsMayBeNegativeOrCancelEachOther) {
  CountFixture count({{"1", {{{"TONE", 3}, {"HEDGE", 0.5}}}, 10},
                      {"2", {{{"TONE", -5}, {"HEDGE", 1.5}}}, 10},
                      {"3", {{{"TONE", 0.1, 1}, {"TONE", 0.2, 2}, {"TONE", -0.3, 3}}}, 10},
                      {"4", {{{"TONE", -1}, {"HEDGE", 3}}}, 10}});
  const CrosstabTable table = Build(count, Tabulate::KeywordFrequency, CrossWith::Variable);
  EXPECT_EQ(RowText(table, 0), "0.50|1.50||3");
  EXPECT_EQ(RowText(table, 0, Display::RowPercent), "10.0%|30.0%||60.0%");
  EXPECT_EQ(RowText(table, 1), "3|-5||-1");
  EXPECT_EQ(RowText(table, 1, Display::RowPercent), "33.3%|-55.6%||-11.1%");
  EXPECT_EQ(RowText(table, 0, Display::ColumnPercent), "14.3%|23.1%||75.0%");
  EXPECT_EQ(RowText(table, 1, Display::TotalPercent), "21.4%|-35.7%||-7.1%");
}

TEST(Crosstab, OnceForEachCaseAndColumn) {
  // Two text variables, and paragraphs as units.
  CountFixture count({{"1", {{{"A", 1, 1}, {"A", 2, 2}}, {{"A"}}}}, {"1", {{{"B"}}, {{"A"}}}}});
  EXPECT_EQ(RowText(Build(count, Tabulate::KeywordFrequency, CrossWith::Variable), 0), "5");
  EXPECT_EQ(RowText(Build(count, Tabulate::CaseOccurrence, CrossWith::Variable), 0), "2");
  EXPECT_EQ(RowText(Build(count, Tabulate::CaseOccurrence, CrossWith::CasesNumber), 0), "1|1");
  const CrosstabTable table = Build(count, Tabulate::CaseOccurrence, CrossWith::TextVariables);
  EXPECT_EQ(RowText(table, -1), "1|2");
  EXPECT_EQ(RowText(table, 0), "1|2");
  EXPECT_EQ(table.groups[0].words, 4);
  EXPECT_EQ(table.groups[1].words, 2);
}

TEST(Crosstab, KeywordsAgainstEachOther) {
  CountFixture count({{"1", {{{"A", 2}, {"B", 3}}}}, {"1", {{{"B", 1, 1}, {"B", 1, 2}, {"C"}}}}});
  CrosstabTable table = Build(count, Tabulate::KeywordFrequency, CrossWith::OtherKeywords);
  EXPECT_EQ(RowText(table, -1), "A|B|C");
  EXPECT_EQ(RowText(table, 0), "4|6|");
  EXPECT_EQ(RowText(table, 1), "6|13|2");
  EXPECT_EQ(RowText(table, 2), "|2|1");
  table = Build(count, Tabulate::CaseOccurrence, CrossWith::OtherKeywords);
  EXPECT_EQ(RowText(table, 1), "1|2|1") << "units do not multiply a case";
  EXPECT_EQ(table.groups[1].cases, 2);
}

TEST(Crosstab, RefusesATableBeyondAllMemory) {
  CountFixture count;
  CountFixture::Text text;
  for (int i = 0; i < 13000; ++i) text.push_back({IntToStr(i)});
  count.Fill({{"1", {text}}});
  EXPECT_THROW(Build(count, Tabulate::KeywordFrequency, CrossWith::OtherKeywords), Exception);
  EXPECT_EQ(Build(count, Tabulate::KeywordFrequency, CrossWith::CasesNumber).total_base, 13000);
}

TEST(Crosstab, StoppedBuildKeepsWhatItHas) {
  CountFixture count({{"1", {{{"A"}, {"B"}}}}});
  count.progress.Stop();
  const CrosstabTable table = Build(count, Tabulate::KeywordFrequency, CrossWith::Variable);
  EXPECT_EQ(RowText(table, 1, Display::RowPercent), "");
}

// Keyword A stands `y` times in cases of group `x`, each with `words` words. The
// expected texts were computed with another statistics library; probabilities of the
// rank measures are the program's own.
struct Sample {
  std::vector<const char*> x;
  std::vector<int> y, words;

  std::vector<Case> Cases() const {
    std::vector<Case> cases;
    for (size_t i = 0; i < x.size(); ++i) {
      CountFixture::Text text = {{"OTHER"}};
      if (y[i] > 0) text.push_back({"A", static_cast<double>(y[i])});
      cases.push_back({x[i], {text}, words.empty() ? 0 : words[i]});
    }
    return cases;
  }
};

TEST(Association, AgreesWithAnotherLibrary) {
  const Sample small = {{"1", "1", "2", "2", "3", "3"}, {0, 1, 1, 2, 2, 3}, {}};
  const Sample large = {{"2", "5", "5", "1", "2", "10", "1", "5", "2", "10", "1", "1"},
                        {3, 0, 1, 4, 4, 0, 2, 1, 0, 0, 2, 5},
                        {30, 10, 25, 50, 21, 7, 40, 11, 9, 12, 33, 45}};
  enum Kind { kFrequency, kRelative, kCases };
  struct Expected {
    Statistic statistic;
    const char *small, *large, *relative, *cases;
  };
  const Expected table[] = {{Statistic::StudentsF, "4.000", "3.247", "1.419", "2.667"},
                            {Statistic::TauA, "0.667", "-0.530", "-0.364", "-0.364"},
                            {Statistic::TauB, "0.801", "-0.637", "-0.426", "-0.583"},
                            {Statistic::TauC, "0.833", "-0.648", "-0.444", "-0.667"},
                            {Statistic::SomersD, "0.800", "-0.636", "-0.425", "-0.565"},
                            {Statistic::SomersDxy, "0.769", "-0.614", "-0.400", "-0.750"},
                            {Statistic::SomersDyx, "0.833", "-0.660", "-0.453", "-0.453"},
                            {Statistic::Gamma, "1.000", "-0.745", "-0.500", "-0.857"},
                            {Statistic::SpearmansRho, "0.862", "-0.757", "-0.545", "-0.636"},
                            {Statistic::PearsonsR, "0.853", "-0.689", "-0.549", "-0.665"},
                            {Statistic::ChiSquare, "", "10.682", "10.682", "2.000"},
                            {Statistic::LikelihoodRatio, "", "14.215", "14.215", "3.244"}};
  const auto text = [](const Sample& sample, Statistic statistic, Kind kind, bool probability = false) {
    CountFixture count(sample.Cases());
    CrosstabOptions options;
    options.tabulate = kind == kCases ? Tabulate::CaseOccurrence : Tabulate::KeywordFrequency;
    options.relative = kind == kRelative;
    options.statistic = statistic;
    const CrosstabTable table = BuildCrosstab(count.store, count.keywords, options, count.progress);
    const CrosstabStatistics found =
        ComputeCrosstabStatistics(count.store, count.keywords, table, options, count.progress);
    return probability ? found.probability_texts[0] : found.statistic_texts[0];
  };
  for (const Expected& e : table) {
    if (*e.small) {
      EXPECT_EQ(text(small, e.statistic, kFrequency), e.small) << static_cast<int>(e.statistic);
    }
    EXPECT_EQ(text(large, e.statistic, kFrequency), e.large) << static_cast<int>(e.statistic);
    EXPECT_EQ(text(large, e.statistic, kRelative), e.relative) << static_cast<int>(e.statistic);
    EXPECT_EQ(text(large, e.statistic, kCases), e.cases) << static_cast<int>(e.statistic);
  }
  EXPECT_EQ(text(large, Statistic::StudentsF, kFrequency, true), "0.081");
  EXPECT_EQ(text(large, Statistic::SpearmansRho, kRelative, true), "0.033");
  EXPECT_EQ(text(large, Statistic::PearsonsR, kCases, true), "0.009");
  EXPECT_EQ(text(small, Statistic::TauB, kFrequency, true), "0.020");
  EXPECT_EQ(text(large, Statistic::ChiSquare, kFrequency, true), "0.014")
      << "one degree of freedom less than columns";
  EXPECT_EQ(text({{"1", "1"}, {1, 2}, {}}, Statistic::ChiSquare, kFrequency, true), "");
}

TEST(Association, AGroupWithoutAnyKeywordTakesPartInTheTest) {
  CountFixture count({{"1", {{{"B"}}}}, {"2", {{{"A", 3}}}}, {"3", {{}}, 5}});
  CrosstabOptions options;
  options.statistic = Statistic::ChiSquare;
  const CrosstabTable table = BuildCrosstab(count.store, count.keywords, options, count.progress);
  const CrosstabStatistics found =
      ComputeCrosstabStatistics(count.store, count.keywords, table, options, count.progress);
  EXPECT_EQ(found.statistic_texts[0] + " " + found.probability_texts[0], "6.000 0.050");  // 0, 3, 0 against 1, 1, 1
}

TEST(Association, StoredValuesTailsAndBlanks) {
  std::vector<Case> cases;
  for (int i = 0; i < 50; ++i) {
    CountFixture::Text text = {{"EVERYWHERE"}};
    if (i < 10) text.push_back({"A"});
    if (i >= 30) text.push_back({"A"});
    if (i == 0) text.push_back({"WEIGHTLESS", 0});
    cases.push_back({i < 25 ? "1" : "2", {text}});
  }
  CountFixture count(cases);
  CrosstabOptions options;
  options.statistic = Statistic::ChiSquare;
  const CrosstabTable table = BuildCrosstab(count.store, count.keywords, options, count.progress);
  const auto compute = [&] {
    return ComputeCrosstabStatistics(count.store, count.keywords, table, options, count.progress);
  };
  CrosstabStatistics found = compute();
  EXPECT_EQ(found.heading + "," + found.probability_heading, "Chi2,P (2-tails)");
  EXPECT_EQ(found.statistic_texts, (std::vector<std::string>{"3.333", "0.000", ""}));
  EXPECT_EQ(found.stored_statistics, (std::vector<double>{33333, 0, 0}));
  EXPECT_EQ(found.stored_probabilities, (std::vector<double>{678892, 10000000, 10000000}));

  options.statistic = Statistic::TauB;
  found = compute();
  EXPECT_EQ(found.probability_heading, "P (1-tail)");
  EXPECT_EQ(found.statistic_texts[1], "") << "the same value everywhere";
  const double one_tail = found.stored_probabilities[0];
  EXPECT_EQ(found.probability_texts[0], FixedText(one_tail / 1e7, 3));
  options.two_tails = true;
  found = compute();
  EXPECT_EQ(found.probability_texts[0], FixedText(2 * one_tail / 1e7, 3));
  EXPECT_EQ(found.stored_probabilities[0], one_tail);

  KeepStatistics(found, count.keywords);
  SortKeywords(count.keywords, CrosstabOrder::Probability);
  EXPECT_EQ(count.keywords.Text(0), "A");
  SortKeywords(count.keywords, CrosstabOrder::KeywordFrequency);
  EXPECT_EQ(count.keywords.Text(0), "EVERYWHERE");
}

// Many keywords are shared out among threads; a few are not.
TEST(Association, ManyKeywordsGetWhatEachGetsAlone) {
  RandomGenerator random(9);
  std::vector<Case> cases;
  for (int c = 0; c < 300; ++c) {
    CountFixture::Text text;
    for (int word = 0; word < 400; ++word)
      if (random.Next(word % 7 + 2) == 0) text.push_back({"W" + IntToStr(word), 1.0 + random.Next(3)});
    cases.push_back({IntToStr(random.Next(6)), {text}, 1000 + random.Next(50)});
  }
  CountFixture count(cases);
  CrosstabOptions options;
  options.relative = true;
  options.statistic = Statistic::Gamma;
  const CrosstabTable table = BuildCrosstab(count.store, count.keywords, options, count.progress);
  const CrosstabStatistics all =
      ComputeCrosstabStatistics(count.store, count.keywords, table, options, count.progress);
  for (int i = 0; i < count.keywords.GetCount(); i += 50) {
    TS_StringList one;
    one.Add(count.keywords.Text(i));
    const CrosstabStatistics alone = ComputeCrosstabStatistics(count.store, one, table, options, count.progress);
    EXPECT_EQ(all.statistic_texts[static_cast<size_t>(i)], alone.statistic_texts[0]);
    EXPECT_EQ(all.stored_probabilities[static_cast<size_t>(i)], alone.stored_probabilities[0]);
  }
}

TEST(Association, WordsWithoutWeightChangeNothing) {
  using Text = CountFixture::Text;
  const auto texts = [](const Text& weightless, Statistic statistic) {
    CountFixture count({{"1", {weightless}, 9},
                        {"2", {{{"A", 1}}}, 9},
                        {"3", {weightless}, 9},
                        {"1", {{}}, 9},
                        {"2", {{{"A", 1.5}}}, 9},
                        {"3", {{}}, 9},
                        {"1", {{{"A", 0.5}}}, 9},
                        {"2", {{}}, 9}});
    CrosstabOptions options;
    options.statistic = statistic;
    const CrosstabTable table = BuildCrosstab(count.store, count.keywords, options, count.progress);
    const CrosstabStatistics found =
        ComputeCrosstabStatistics(count.store, count.keywords, table, options, count.progress);
    return found.statistic_texts[0] + " " + found.probability_texts[0];
  };
  for (const Statistic statistic : {Statistic::TauB, Statistic::Gamma, Statistic::SpearmansRho})
    EXPECT_EQ(texts({{"A", 0}}, statistic), texts({}, statistic)) << static_cast<int>(statistic);
}

TEST(Association, TextGroupsHaveNoOrder) {
  const Sample numbers = {{"1", "1", "2", "2", "3", "3"}, {0, 1, 1, 2, 2, 3}, {}};
  Sample texts = numbers;
  texts.x = {"high", "high", "low", "low", "mid", "mid"};
  CountFixture count(texts.Cases());
  CrosstabOptions options;
  const CrosstabTable table = BuildCrosstab(count.store, count.keywords, options, count.progress);
  for (const auto& [statistic, text] : {std::pair{Statistic::TauB, ""},
                                        {Statistic::SpearmansRho, ""},
                                        {Statistic::StudentsF, "4.000"},
                                        {Statistic::PearsonsR, ""}}) {
    options.statistic = statistic;
    EXPECT_EQ(
        ComputeCrosstabStatistics(count.store, count.keywords, table, options, count.progress).statistic_texts[0],
        text);
  }
}

std::string FirstStatistic(CountFixture& count, const CrosstabOptions& options) {
  const CrosstabTable table = BuildCrosstab(count.store, count.keywords, options, count.progress);
  return ComputeCrosstabStatistics(count.store, count.keywords, table, options, count.progress).statistic_texts[0];
}

TEST(Association, FalseAndTrueAreInOrder) {
  const auto statistics = [](const char* no, const char* yes) {
    CountFixture count(Sample{{no, no, no, yes, yes, yes}, {0, 1, 1, 2, 2, 3}, {}}.Cases());
    CrosstabOptions options;
    std::vector<std::string> texts;
    for (const Statistic statistic : {Statistic::TauB, Statistic::SpearmansRho, Statistic::PearsonsR}) {
      options.statistic = statistic;
      texts.push_back(FirstStatistic(count, options));
    }
    return texts;
  };
  EXPECT_EQ(statistics("False", "True"), statistics("0", "1"));
  for (const std::string& text : statistics("False", "True")) EXPECT_NE(text, "");
}

TEST(Association, WeightsMayBeNegativeOrFractions) {
  CountFixture tone({{"1", {{{"BAD", -1}}}, 9}, {"2", {{{"BAD", -2}}}, 9}, {"3", {{{"BAD", -3}}}, 9}});
  CrosstabOptions options;
  for (const Statistic statistic : {Statistic::PearsonsR, Statistic::TauB, Statistic::ChiSquare}) {
    options.statistic = statistic;
    EXPECT_EQ(FirstStatistic(tone, options), statistic == Statistic::ChiSquare ? "" : "-1.000");
  }
  CountFixture hedge({{"1", {{{"HEDGE", 0.5}}}, 9}, {"2", {{}}, 9}, {"2", {{{"MORE"}}}, 9}});
  options.statistic = Statistic::PearsonsR;
  EXPECT_EQ(FirstStatistic(hedge, options), "-1.000");
  // In the last case, the words of the first coder cancel each other out. They are there all the same.
  CountFixture coders({{"1", {{{"A", -0.1}, {"A", -0.2}}, {{"A", -0.3}}}, 9},
                       {"1", {{{"A", -1}}, {}}, 9},
                       {"1", {{{"A", 1}, {"A", -1}}, {{"A"}}}, 9}});
  options.with = CrossWith::TextVariables;
  options.agreement = Agreement::PctAgreement;
  for (const Tabulate tabulate : {Tabulate::KeywordFrequency, Tabulate::CaseOccurrence}) {
    options.tabulate = tabulate;
    EXPECT_EQ(FirstStatistic(coders, options), tabulate == Tabulate::KeywordFrequency ? "    33.3%" : "    66.7%");
  }
}

TEST(Association, DatesFollowTime) {
  CountFixture count;
  count.store.Start(1, 1, false);
  int hits = 0;
  for (const auto& [text, day] : {std::pair{"12/31/99", 36525.0}, {"01/15/00", 36540.0}, {"01/10/01", 36901.0}}) {
    const std::optional<double> moment = day;
    count.store.AddCase(++hits, {text}, {&moment, 1});
    count.store.Add(count.store.Words().Add("A"), 1, hits);
    count.store.EndText(9);
  }
  count.keywords.Add("A");
  EXPECT_EQ(RowText(Build(count, Tabulate::KeywordFrequency, CrossWith::Variable), -1),
            "12/31/99|01/15/00|01/10/01");
  CrosstabOptions options;
  options.statistic = Statistic::SpearmansRho;
  EXPECT_EQ(FirstStatistic(count, options), "1.000");
}

}  // namespace
}  // namespace quillbox
