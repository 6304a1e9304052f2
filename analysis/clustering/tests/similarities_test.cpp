#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "analysis/clustering/cluster_files.h"
#include "analysis/clustering/proximity.h"
#include "analysis/clustering/statistics_table.h"
#include "analysis/tests/count_fixture.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

namespace quillbox::clustering {
namespace {

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::ThrowsMessage;

// Each letter is a keyword, numbered as the words of its text; "|" begins the next text variable.
std::vector<CountFixture::Case> Cases(const std::vector<std::string>& texts) {
  std::vector<CountFixture::Case> cases;
  for (const std::string& text : texts) {
    CountFixture::Case& added = cases.emplace_back();
    added.texts.emplace_back();
    int position = 0;
    for (const char letter : text) {
      if (letter == '|')
        added.texts.emplace_back();
      else
        added.texts.back().push_back({std::string(1, letter), 1, ++position});
    }
  }
  return cases;
}

Clustering ClusterKeywords(const std::vector<std::string>& texts, CooccurrenceOptions options = {}) {
  CountFixture count(Cases(texts));
  return RunWordClustering(count.store, count.keywords, options, count.progress).value();
}

const std::vector<std::string> kFourCases = {"AB", "ABC", "CD", "AD"};

TEST(KeywordSimilarities, GivesEachCoefficient) {
  const std::pair<CoefficientType, double> expected[] = {{CoefficientType::Jaccard, 2.0 / 6},
                                                         {CoefficientType::Sorensen, 4.0 / 8},
                                                         {CoefficientType::Ochiai, 2 / std::sqrt(15)},
                                                         {CoefficientType::Cosine, 3 / std::sqrt(6 * 5)},
                                                         {CoefficientType::Inclusion, 2.0 / 3}};
  for (const auto& [coefficient, value] : expected)
    EXPECT_NEAR(ClusterKeywords({"AAB", "AB", "A", "B", "B", "B"}, {.coefficient = coefficient}).items.Exact(0, 1),
                value, 1e-7);
}

TEST(KeywordSimilarities, WindowsStayInTheirTextAndCoefficientsAtOne) {
  const CooccurrenceOptions neighbours{OccurrenceUnit::WindowOfWords, 2};
  EXPECT_EQ(ClusterKeywords({"ABAB"}, neighbours).items.values.Get(0, 1), 1);
  const Similarities items = ClusterKeywords({"ABC|D"}, neighbours).items;
  EXPECT_THAT((std::array{items.Count(0, 1), items.Count(0, 2), items.Count(2, 3)}), ElementsAre(1, 0, 0));
  const Similarities by_case = ClusterKeywords({"AB|AC"}).items;
  EXPECT_THAT((std::array{by_case.Count(0, 0), by_case.Count(0, 1), by_case.Count(1, 2)}), ElementsAre(1, 1, 1));
}

TEST(KeywordSimilarities, EqualTheCountOfAllOrderedPairs) {
  constexpr int kKeywords = 9;
  RandomGenerator random(3);
  std::vector<CountFixture::Case> cases(40, {"", {{}, {}}, 0});
  for (CountFixture::Case& c : cases)
    for (CountFixture::Text& text : c.texts)
      for (int unit = 1; unit <= 6; ++unit)
        for (char letter = 'A'; letter < 'A' + kKeywords; ++letter)
          if (random.Next(5) == 0) text.push_back({std::string(1, letter), 0.5 + random.Next(3), unit});
  CountFixture count(cases);

  for (const int window : {0, 2}) {
    double meetings[kKeywords][kKeywords] = {}, products[kKeywords][kKeywords] = {}, squares[kKeywords] = {};
    for (const CountFixture::Case& c : cases)
      for (const CountFixture::Text& text : c.texts)
        for (const CountFixture::Word& a : text) {
          squares[a.text[0] - 'A'] += a.weight * a.weight;
          for (const CountFixture::Word& b : text) {
            if (std::abs(a.unit - b.unit) > window) continue;
            meetings[a.text[0] - 'A'][b.text[0] - 'A'] += 1;
            products[a.text[0] - 'A'][b.text[0] - 'A'] += a.weight * b.weight;
          }
        }
    CooccurrenceOptions options{window ? OccurrenceUnit::WindowOfWords : OccurrenceUnit::SameSentence, 3};
    const Similarities jaccard = *KeywordSimilarities(count.store, count.keywords, options, count.progress);
    options.coefficient = CoefficientType::Cosine;
    const Similarities cosine = *KeywordSimilarities(count.store, count.keywords, options, count.progress);
    for (int i = 0; i < kKeywords; ++i)
      for (int j = 0; j < kKeywords; ++j) {
        ASSERT_EQ(jaccard.Count(i, j), meetings[i][j]);
        ASSERT_EQ(cosine.Count(i, j), meetings[i][j]);
        ASSERT_FLOAT_EQ(jaccard.values.Get(i, j),
                        meetings[i][j] / (meetings[i][i] + meetings[j][j] - meetings[i][j]));
        ASSERT_FLOAT_EQ(cosine.values.Get(i, j),
                        std::min(1.0, products[i][j] / std::sqrt(squares[i] * squares[j])));
      }
  }
}

TEST(CaseSimilarities, AreCosinesWithLabelsThatDiffer) {
  CountFixture count(Cases({"AAB|A", "B|C", "|", "D|"}));
  const Similarities items =
      *CaseSimilarities(count.store, count.keywords, {"Lyon", "LYON", "a\tb", "Lyon"}, count.progress);
  EXPECT_THAT(items.labels, ElementsAre("Lyon #1", "LYON #2", "a b", "Lyon #4"));
  EXPECT_FLOAT_EQ(items.values.Get(0, 1), 1 / std::sqrt(10.0f * 2));
  EXPECT_EQ(items.values.Get(0, 2), 0);
  EXPECT_EQ(items.Count(0, 3), 0);
  EXPECT_EQ(CaseSimilarities(count.store, count.keywords, {}, count.progress)->labels[1], "#2");
}

TEST(Similarities, SayWhatIsMissingOrTooMuch) {
  EXPECT_THAT([] { ClusterKeywords({"A", "A"}); }, ThrowsMessage<ECannotCluster>(HasSubstr("found only one")));
  CountFixture count(Cases(std::vector<std::string>(kMostItems + 1, "AB")));
  EXPECT_THAT([&] { RunCaseClustering(count.store, count.keywords, {}, count.progress); },
              ThrowsMessage<ECannotCluster>(HasSubstr("found 5001")));
}

TEST(Proximity, ListsThoseThatMeetTheItemByTheirSimilarity) {
  const std::vector<Neighbour> rows = NeighboursOf(ClusterKeywords(kFourCases).items, 1);
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_THAT(rows[0], ::testing::FieldsAre(0, 2, 1, 0, 2.0 / 3));
  EXPECT_THAT(rows[1], ::testing::FieldsAre(2, 1, 1, 1, 1.0 / 3));
  EXPECT_EQ(ProximityIndent(120, 0.5), 62);
}

std::string TableText(const StatisticsTable& table) {
  std::string text;
  for (int row = 0; row < table.RowCount(); ++row) {
    for (int col = 0; col < table.ColCount(); ++col) text += table.Cell(col, row) + '|';
    text.erase(text.find_last_not_of('|') + 1);
    text += '\n';
  }
  return text;
}

TEST(StatisticsTable, HasSettingsMatricesAndMerges) {
  const Clustering keywords = ClusterKeywords({"AB", "ABC"}, {OccurrenceUnit::WindowOfWords, 5});
  EXPECT_EQ(TableText(StatisticsTable(keywords, MatrixType::Both)),
            "\nCLUSTER ANALYSIS\n   Cooccurrence : Window of 5 words\n   Jaccard's coefficient \n\n"
            "Cooccurrence matrix\n|A|B|C\nA|2\nB|2|2\nC|1|1|1\n\n"
            "Similarity matrix : Jaccard's coefficient\n|A|B|C\nA|1.000\nB|1.000|1.000\nC|0.500|0.500|1.000\n\n"
            "Clustering progress\n\nNode|Group 1|Group 2|Similarity\n1| A| B|1.000\n2| Node 1| C|0.500\n\n");
  CountFixture count(Cases({"A", "A"}));
  const Clustering cases = *RunCaseClustering(count.store, count.keywords, {}, count.progress);
  EXPECT_EQ(TableText(StatisticsTable(cases, MatrixType::Cooccurrence)),
            "\nCLUSTER ANALYSIS\n\n\n\nSimilarity matrix : \n|#1|#2\n#1|1.000\n#2|1.000|1.000\n\n"
            "Clustering progress\n\nNode|Group 1|Group 2|Similarity\n1| #1| #2|1.000\n\n");
}

TEST(ClusterFiles, HaveTheirFormatsAndLeaveNoOldOnes) {
  const std::string folder = TempFileName("program", "");
  ForceDirectories(folder);
  SetFolders({folder, "", ""});
  TProgress progress;
  WriteClusterFiles(ClusterKeywords({"AB", "B"}), progress);
  EXPECT_EQ(ReadFile(JoinPath(TempFolder(), "CROSS.DAT")), "2\r\nA\r\nB\r\n1\t1\r\n1\t0.5\r\n1\t0.5\r\n2\t1\r\n");
  EXPECT_EQ(ReadFile(JoinPath(folder, "DATA.MAP")), "2\r\nA\r\nB\r\n0.5\r\n");
  EXPECT_EQ(ReadFile(JoinPath(folder, "DATA.CLU")), "2\r\nA\r\nB\r\n1 2\r\n");

  progress.Stop();
  WriteClusterFiles(ClusterKeywords(kFourCases), progress);
  EXPECT_FALSE(FileExists(JoinPath(folder, "DATA.MAP")));
  EXPECT_EQ(ReadFile(JoinPath(TempFolder(), "QUILLBOX.CL3")), "A\tB\t0.667\r\nC\tD\t0.333\r\nA\tC\t0.208\r\n");
  SetFolders({});
}

TEST(ClusterFiles, TheListingOfAnotherProgramIsConverted) {
  const std::string listing = JoinPath(TempFolder(), "QUILLBOX.CL2");
  SaveFile(listing, "caf\x82\n");
  EXPECT_FALSE(ForeignListing(true));
  EXPECT_EQ(ForeignListing(false), "caf\xE9\r\n");
  DeleteFile(listing);
  EXPECT_EQ(GetTabColumn("a\tb\tc", 1), "b");
  EXPECT_EQ(GetTabColumn("a\tb\tc", 5), "c");
}

TEST(ClusterFiles, DictionaryCountsWhatTheClustersHave) {
  TS_StringList entries;
  entries.AddWithWeight("BEE*", 0, 0.5);
  entries.SetCategory(0, "B");
  entries.AddWithWeight("SEA AND COAST", 1, 1);  // a category's name, which no text has as a word
  entries.SetCategory(1, "D");
  const auto text = [&](bool names_are_words) {
    return ClustersAsDictionary(ClusterKeywords(kFourCases), 2, entries, names_are_words);
  };
  EXPECT_EQ(text(false), "CLUSTER1\r\n\tA (1)\r\n\tB\r\n\t\tBEE* (0.5)\r\nCLUSTER2\r\n\tC (1)\r\n\tD\r\n");
  EXPECT_EQ(text(true),
            "CLUSTER1\r\n\tA (1)\r\n\tB\r\n\t\tBEE* (0.5)\r\n\t\tB (1)\r\n"
            "CLUSTER2\r\n\tC (1)\r\n\tD\r\n\t\tD (1)\r\n");
}

}  // namespace
}  // namespace quillbox::clustering
