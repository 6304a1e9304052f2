#include "analysis/clustering/similarities.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "analysis/clustering/occurrences.h"
#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/numbers.h"

namespace quillbox::clustering {

namespace {

constexpr int kNoItem = -1;
constexpr double kPercentForReading = 30;
using Stretch = std::vector<Occurrences::Occurrence>;

void CheckItemCount(int count, const std::string& kind, const std::string& more, const std::string& fewer) {
  if (count < 2)
    throw ECannotCluster("A cluster analysis needs at least two " + kind + ", but the last count found " +
                         (count == 1 ? "only one. " : "none. ") + more);
  if (count > kMostItems)
    throw ECannotCluster(Format("At most %d %s can be clustered, but the last count found %d. %s",
                                {kMostItems, kind, count, fewer}));
}

void CheckRecords(const RecordStore& store) {
  if (store.RecordCount() > 0) return;
  throw ECannotCluster(
      "The last count kept no keywords for its cases. Check the dictionary and the options, make sure that "
      "\"Disable crosstab and cluster (faster)\" is not checked, and count again.");
}

std::string OnOneLine(std::string label) {
  std::replace_if(
      label.begin(), label.end(), [](char c) { return c == '\t' || c == '\r' || c == '\n'; }, ' ');
  return label;
}

// Shows how far a loop is that fills the gauge from `from` to `to`; false when it should end.
bool GoOn(TProgress& progress, int done, int total, double from, double to) {
  constexpr int kStepsBetweenReports = 10;  // a row of long documents takes milliseconds
  if (done % kStepsBetweenReports == 0) progress.Percent(std::max(1.0, from + (to - from) * done / total));
  return !progress.Stopped();
}

// ---- Keywords ----

std::vector<std::string> KeywordItems(const TS_StringList& keywords, CoefficientType coefficient) {
  std::vector<std::pair<std::string, std::string>> keyed;
  for (int k = 0; k < keywords.GetCount(); ++k) {
    const WordCountRec& record = keywords.Record(k);
    if ((coefficient == CoefficientType::Cosine ? record.Frequency : record.CaseCount) > 0)
      keyed.emplace_back(CollationKey(keywords.Text(k), false), keywords.Text(k));
  }
  std::sort(keyed.begin(), keyed.end());
  std::vector<std::string> items;
  for (auto& entry : keyed) items.push_back(std::move(entry.second));
  return items;
}

bool ReadKeywords(const RecordStore& store, const std::vector<std::string>& items, OccurrenceUnit unit,
                  Occurrences& occurrences, TProgress& progress) {
  std::vector<int> item_of(store.WordCount(), kNoItem);
  for (std::size_t item = 0; item < items.size(); ++item) {
    const RecordStore::WordId word = store.WordOf(items[item]);
    if (word != WordTable::kNone) item_of[word] = static_cast<int>(item);
  }
  const bool by_case = unit == OccurrenceUnit::ByCase;
  Stretch stretch;
  const auto add = [&](std::span<const RecordStore::CaseRecord> records) {
    stretch.clear();
    for (const RecordStore::CaseRecord& record : records) {
      if (progress.Stopped()) return;
      if (item_of[record.word] != kNoItem)
        stretch.push_back({by_case ? 1 : record.unit, item_of[record.word], store.Weight(record)});
    }
    occurrences.AddStretch(stretch);
  };
  for (int c = 0; c < store.CaseCount(); ++c) {
    if (!GoOn(progress, c, store.CaseCount(), 0, kPercentForReading)) return false;
    if (by_case) {
      add(store.Records(c));
      continue;
    }
    // No paragraph, sentence or window reaches from one text variable into the next.
    for (int t = 0; t < store.TextVariableCount(); ++t) add(store.Records(c, t));
  }
  return true;
}

// The places from `first` on where a row is not 0, without a decision for each.
template <class T>
std::span<const int> FilledPlaces(const std::vector<T>& row, int first, std::vector<int>& places) {
  std::size_t filled = 0;
  for (int place = first; place < static_cast<int>(row.size()); ++place) {
    places[filled] = place;
    filled += row[place] != 0;
  }
  return {places.data(), filled};
}

// The items from `item` on that it meets, with itself; `row` gets their counts.
std::span<const int> CountMeetings(const Occurrences& occurrences, int item, std::vector<std::uint32_t>& row,
                                   std::vector<int>& places, Similarities& result) {
  std::fill(row.begin() + item, row.end(), 0);
  occurrences.CountMeetings(item, row);
  const std::span<const int> met = FilledPlaces(row, item, places);
  result.meetings[item].reserve(met.size());
  for (const int other : met) result.meetings[item].push_back({other, row[other]});
  return met;
}

// From the last row up: a coefficient needs the later item's own count.
bool FillCoefficients(const Occurrences& occurrences, Similarities& result, TProgress& progress) {
  const int count = result.ItemCount();
  std::vector<std::uint32_t> row(count), own(count);
  std::vector<int> places(count);
  for (int i = count - 1; i >= 0; --i) {
    if (!GoOn(progress, count - 1 - i, count, kPercentForReading, 100)) return false;
    const std::span<const int> met = CountMeetings(occurrences, i, row, places, result);
    own[i] = row[i];
    float* const values = result.values.Row(i);
    for (const int j : met)
      values[j] = static_cast<float>(OccurrenceCoefficient(result.options.coefficient, row[j], own[i], own[j]));
    values[i] = 1;
  }
  return true;
}

bool FillCosines(const Occurrences& occurrences, Similarities& result, TProgress& progress) {
  const int count = result.ItemCount();
  std::vector<double> row(count), squares(count);
  std::vector<std::uint32_t> meetings(count);
  std::vector<int> places(count);
  for (int i = 0; i < count; ++i) squares[i] = occurrences.SumOfSquares(i);
  for (int i = 0; i < count; ++i) {
    if (!GoOn(progress, i, count, kPercentForReading, 100)) return false;
    std::fill(row.begin() + i, row.end(), 0);
    occurrences.SumProducts(i, row);
    float* const values = result.values.Row(i);
    for (const int j : FilledPlaces(row, i, places)) {
      const double cosine = row[j] / std::sqrt(squares[i] * squares[j]);
      if (std::isfinite(cosine))
        values[j] = static_cast<float>(std::min(cosine, 1.0));  // else weights beyond measure
    }
    if (!result.of_cases) CountMeetings(occurrences, i, meetings, places, result);
    values[i] = 1;
  }
  return true;
}

// ---- Cases ----

// Cases of the same name are told apart by their numbers.
std::vector<std::string> CaseLabels(const RecordStore& store, const std::vector<std::string>& names) {
  std::vector<std::string> labels(store.CaseCount());
  std::unordered_map<std::string, int> bearers;
  for (std::size_t c = 0; c < names.size(); ++c) {
    labels[c] = OnOneLine(names[c]);
    ++bearers[AnsiUpperCase(labels[c])];
  }
  for (int c = 0; c < store.CaseCount(); ++c) {
    const std::string number = "#" + IntToStr(store.RecordNumber(c));
    if (labels[c].empty())
      labels[c] = number;
    else if (bearers[AnsiUpperCase(labels[c])] > 1)
      labels[c] += " " + number;
  }
  return labels;
}

bool ReadCases(const RecordStore& store, const TS_StringList& keywords, Occurrences& occurrences,
               TProgress& progress) {
  Stretch stretch;
  for (int k = 0; k < keywords.GetCount(); ++k) {
    if (!GoOn(progress, k, keywords.GetCount(), 0, kPercentForReading)) return false;
    stretch.clear();
    for (const RecordStore::WordRecord& record : store.WordRecords(store.WordOf(keywords.Text(k))))
      stretch.push_back({1, store.CaseOfText(record.text), store.Weight(record)});
    occurrences.AddStretch(stretch);
  }
  return true;
}

}  // namespace

double OccurrenceCoefficient(CoefficientType type, double both, double first, double second) {
  if (both <= 0) return 0;
  double whole = 0;
  switch (type) {
    case CoefficientType::Jaccard: whole = first + second - both; break;
    case CoefficientType::Sorensen: whole = (first + second) / 2; break;
    case CoefficientType::Ochiai:
    case CoefficientType::Cosine: whole = std::sqrt(first * second); break;
    case CoefficientType::Inclusion: whole = std::min(first, second); break;
  }
  return whole > both ? both / whole : 1;
}

double Similarities::Count(int i, int j) const {
  if (of_cases) return values.Get(i, j) != 0;
  const std::vector<Meeting>& row = meetings[std::min(i, j)];
  const int later = std::max(i, j);
  const auto found = std::partition_point(row.begin(), row.end(), [=](const Meeting& m) { return m.item < later; });
  return found != row.end() && found->item == later ? found->count : 0;
}

double Similarities::Exact(int i, int j) const {
  const float value = values.Get(i, j);
  if (value == 0 || i == j || options.coefficient == CoefficientType::Cosine) return value;
  return OccurrenceCoefficient(options.coefficient, Count(i, j), Count(i, i), Count(j, j));
}

std::optional<Similarities> KeywordSimilarities(const RecordStore& store, const TS_StringList& keywords,
                                                const CooccurrenceOptions& options, TProgress& progress) {
  const std::vector<std::string> items = KeywordItems(keywords, options.coefficient);
  const int count = static_cast<int>(items.size());
  CheckItemCount(count, "keywords", "Choose a dictionary with more categories, or let the options add more words.",
                 "Use a dictionary, or let the options remove the rare words.");
  CheckRecords(store);

  const int window = options.unit == OccurrenceUnit::WindowOfWords ? options.window_words - 1 : 0;
  Occurrences occurrences(count, window, store.RecordCount());
  if (!ReadKeywords(store, items, options.unit, occurrences, progress)) return std::nullopt;

  Similarities result;
  result.options = options;
  for (const std::string& item : items) result.labels.push_back(OnOneLine(item));
  result.values = SymmetricMatrix(count);
  result.meetings.resize(count);
  const auto fill = options.coefficient == CoefficientType::Cosine ? FillCosines : FillCoefficients;
  if (!fill(occurrences, result, progress)) return std::nullopt;
  return result;
}

std::optional<Similarities> CaseSimilarities(const RecordStore& store, const TS_StringList& keywords,
                                             const std::vector<std::string>& names, TProgress& progress) {
  CheckRecords(store);
  CheckItemCount(store.CaseCount(), "cases with keywords", "Widen the filter, or count more words.",
                 "Filter the cases, or count a random sample.");
  Occurrences occurrences(store.CaseCount(), 0, store.RecordCount());
  if (!ReadCases(store, keywords, occurrences, progress)) return std::nullopt;

  Similarities result;
  result.of_cases = true;
  result.options.coefficient = CoefficientType::Cosine;
  result.labels = CaseLabels(store, names);
  result.values = SymmetricMatrix(store.CaseCount());
  if (!FillCosines(occurrences, result, progress)) return std::nullopt;
  return result;
}

}  // namespace quillbox::clustering
