// Correspondence and discriminant analysis of a large study, each beside the plain triple loop
// that makes the cross product of its table.
#include <cmath>
#include <numeric>

#include "analysis/correspondence/correspondence.h"
#include "analysis/discriminant/listing.h"
#include "benchmark/bench.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

constexpr int kCases = 30000, kKeywords = 5000, kPredictors = 150, kGroups = 66, kWordsOfCase = 25;

// Words are as frequent as the inverse of their rank, and each group has its favourites.
void Fill(RecordStore& store, TS_StringList& keywords) {
  RandomGenerator random(1);
  store.Start(1, 1, false);
  for (int i = 0; i < kKeywords; ++i) {
    store.Words().Add("WORD" + IntToStr(i));
    keywords.AddWithWeight("WORD" + IntToStr(i), 0, 0);
  }
  for (int c = 0; c < kCases; ++c) {
    const int group = c % kGroups;
    store.AddCase(c + 1, {IntToStr(group + 1)});
    for (int n = 0; n < kWordsOfCase; ++n) {
      const int rank = static_cast<int>(std::pow(kKeywords + 1, random.Next())) - 1;
      const int word = random.Next(5) == 0 ? (rank + 2 * group) % kKeywords : rank;
      store.Add(static_cast<RecordStore::WordId>(word), 1, 1);
    }
    store.EndText(kWordsOfCase);
  }
}

void PlainCrossProduct(const TFixedMatrix& table) {
  TFixedMatrix product(table.ColCount(), table.ColCount());
  for (int r = 0; r < table.RowCount(); ++r)
    for (int i = 0; i < table.ColCount(); ++i)
      for (int j = 0; j < table.ColCount(); ++j) product(i, j) += table(r, i) * table(r, j);
  bench::Keep(product);
}

int Run() {
  RecordStore store;
  TS_StringList keywords;
  Fill(store, keywords);
  TProgress progress;
  bench::Group group("multivariate");

  const CrosstabTable table = BuildCrosstab(store, keywords, {}, progress);
  TFixedMatrix counts(kKeywords, kGroups);
  for (int r = 0; r < kKeywords; ++r)
    for (int c = 0; c < kGroups; ++c) counts(r, c) = table.cells.Get(r, c);
  group.Ratio(
      "correspondence of 5,000 x 66 / cross product", 3, [&] { PlainCrossProduct(counts); },
      [&] { bench::Keep(CorrespondenceRun(table.cells, progress)); });

  keywords.RemoveIf([](int index) { return index >= kPredictors; });
  const DiscriminantCases data = LoadDiscriminantCases(store, keywords, 0);
  TFixedMatrix shares(kCases, kPredictors);
  for (int c = 0; c < kCases; ++c)
    for (const DiscriminantCases::Share& share : data.SharesOf(data.cases[c]))
      shares(c, share.keyword) = share.value;
  DiscriminantOptions options;
  options.predictors.resize(kPredictors);
  std::iota(options.predictors.begin(), options.predictors.end(), 0);
  group.Ratio(
      "discriminant of 30,000 x 150 / cross product", 0.8, [&] { PlainCrossProduct(shares); },
      [&] { bench::Keep(RunDiscriminantAnalysis(LoadDiscriminantCases(store, keywords, 0), options, progress)); });
  return group.Finish();
}

}  // namespace
}  // namespace quillbox

int main() { return quillbox::Run(); }
