// Half a million answers, counted: how long the crosstab and its statistics take
// beside one plain pass over the records of the count.
#include <cmath>
#include <cstdio>

#include "analysis/crosstab/statistics.h"
#include "benchmark/bench.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

constexpr int kCases = 50000, kKeywords = 5000, kRecordsOfCase = 200, kGroups = 12;

// Frequent words are far more frequent than rare ones, as in real texts.
void Fill(RecordStore& store, TS_StringList& keywords) {
  RandomGenerator random(1);
  store.Start(1, 1, false);
  for (int i = 0; i < kKeywords; ++i) {
    const std::string word = "WORD" + IntToStr(i);
    store.Words().Add(word);
    keywords.AddWithWeight(word, 0, 0);
  }
  std::vector<int> last(kKeywords, -1);
  for (int c = 0; c < kCases; ++c) {
    store.AddCase(c + 1, {IntToStr(1 + random.Next(kGroups))});
    for (int n = 0; n < kRecordsOfCase;) {
      const int word = static_cast<int>(kKeywords * std::pow(random.Next(), 2));
      if (last[static_cast<size_t>(word)] == c) continue;
      last[static_cast<size_t>(word)] = c;
      const double weight = random.Next(4) == 0 ? 2 + random.Next(4) : 1;
      store.Add(static_cast<RecordStore::WordId>(word), 1, weight);
      keywords.AccumulateAt(word, c + 1, weight);
      ++n;
    }
    store.EndText(250 + random.Next(400));
  }
}

int Run() {
  RecordStore store;
  TS_StringList keywords;
  Fill(store, keywords);
  TProgress progress;
  bench::Group group("crosstab");

  const auto pass = [&] {
    double total = 0;
    for (int c = 0; c < store.CaseCount(); ++c)
      for (const RecordStore::CaseRecord& record : store.Records(c)) total += store.Weight(record);
    bench::Keep(total);
  };
  CrosstabOptions options;
  CrosstabTable table;  // as the page does, the next one is built while the last is still shown
  for (const Tabulate tabulate : {Tabulate::KeywordFrequency, Tabulate::CaseOccurrence}) {
    options.tabulate = tabulate;
    group.Ratio(tabulate == Tabulate::KeywordFrequency ? "table of frequencies / one pass over the records"
                                                       : "table of cases / one pass over the records",
                2, pass, [&] { table = BuildCrosstab(store, keywords, options, progress); });
  }

  options.tabulate = Tabulate::KeywordFrequency;
  table = BuildCrosstab(store, keywords, options, progress);
  struct Case {
    const char* name;
    Statistic statistic;
    bool relative;
  };
  for (const Case& c : {Case{"chi-square", Statistic::ChiSquare, false},
                        {"F", Statistic::StudentsF, false},
                        {"tau-b", Statistic::TauB, false},
                        {"rho", Statistic::SpearmansRho, false},
                        {"r", Statistic::PearsonsR, false},
                        {"F, relative", Statistic::StudentsF, true},
                        {"tau-b, relative", Statistic::TauB, true},
                        {"rho, relative", Statistic::SpearmansRho, true},
                        {"r, relative", Statistic::PearsonsR, true}}) {
    options.statistic = c.statistic;
    options.relative = c.relative;
    group.Ratio(std::string(c.name) + " / one pass over the records", 10, pass,
                [&] { bench::Keep(ComputeCrosstabStatistics(store, keywords, table, options, progress)); });
  }
  return group.Finish();
}

}  // namespace
}  // namespace quillbox

int main() { return quillbox::Run(); }
