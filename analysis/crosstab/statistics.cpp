#include "analysis/crosstab/statistics.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "analysis/crosstab/agreement.h"
#include "analysis/crosstab/association.h"
#include "analysis/crosstab/rows.h"
#include "engine/frequencies.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"

namespace quillbox {
namespace {

constexpr double kNoProbability = 10'000'000;  // sorts last
constexpr double kNoAgreement = -99;

constexpr const char* kStatisticHeadings[] = {"",  "Chi2", "G2",  "F",     "Tau-a", "Tau-b", "Tau-c",
                                              "D", "Dxy",  "Dyx", "Gamma", "Rho",   "r"};
constexpr const char* kAgreementHeadings[] = {"",  "% Agree", "Kappa",        "Scott's Pi",  "Free nominal",
                                              "R", "r-bar",   "Free ordinal", "Intraclass r"};

std::string NumberText(double value) { return std::string(TrimmedLeft(FormatNumberField(9, 3, value))); }

constexpr double kNoWeight = 1e-14;  // also of a weight that was divided by the words of its case

class StatisticsPass {
 public:
  StatisticsPass(const RecordStore& store, const TS_StringList& keywords, const CrosstabTable& table,
                 const CrosstabOptions& options, TProgress& progress)
      : store_(store), keywords_(keywords), table_(table), options_(options), progress_(progress) {
    const auto count = static_cast<size_t>(keywords.GetCount());
    result_.statistic_texts.resize(count);
    result_.probability_texts.resize(count);
    result_.stored_statistics.assign(count, 0);
    result_.stored_probabilities.assign(count, kNoProbability);
  }

  CrosstabStatistics Agree() {
    result_.heading = kAgreementHeadings[static_cast<int>(options_.agreement)];
    ForEachKeyword([this] {
      return [this, codes = std::vector<Code>()](size_t row,
                                                 std::span<const RecordStore::WordRecord> records) mutable {
        codes.clear();
        for (const RecordStore::WordRecord& record : records)
          codes.push_back({store_.CaseOfText(record.text), store_.TextVariableOfText(record.text),
                           ByCase() ? 1 : Settled(store_.Weight(record))});
        KeepAgreement(row, codes);
      };
    });
    return std::move(result_);
  }

  CrosstabStatistics Associate() {
    const bool directed = NeedsNumbers(options_.statistic);
    result_.heading = kStatisticHeadings[static_cast<int>(options_.statistic)];
    result_.probability_heading = directed && !options_.two_tails ? "P (1-tail)" : "P (2-tails)";
    if (options_.statistic <= Statistic::LikelihoodRatio)
      FromRows();
    else
      FromCases(directed && options_.two_tails ? 2 : 1);
    return std::move(result_);
  }

 private:
  bool ByCase() const { return options_.tabulate == Tabulate::CaseOccurrence; }

  // A keyword whose words weigh nothing has nothing to show.
  bool Occurs(std::span<const RecordStore::WordRecord> records) const {
    return std::any_of(records.begin(), records.end(), [this](const RecordStore::WordRecord& record) {
      return ByCase() || Settled(store_.Weight(record)) != 0;
    });
  }

  // `make_worker` gives a function that takes a keyword's row and records.
  template <class MakeWorker>
  void ForEachKeyword(const MakeWorker& make_worker) {
    store_.WordRecords(0);  // puts the records in order, before the threads start
    ForEachRow(keywords_.GetCount(), Threads::Several, progress_, [&] {
      return [&, worker = make_worker()](int row) mutable {
        const auto records = store_.WordRecords(store_.WordOf(keywords_.Text(row)));
        if (Occurs(records)) worker(static_cast<size_t>(row), records);
      };
    });
  }

  void KeepAgreement(size_t row, std::span<const Code> codes) {
    const int cases = store_.CaseCount(), coders = store_.TextVariableCount();
    const double value = options_.agreement == Agreement::IntraclassR
                             ? IntraclassR(codes, cases, coders)
                             : AgreementCoefficient(options_.agreement, codes, cases, coders);
    result_.stored_statistics[row] = std::nearbyint((value == MissingValue ? kNoAgreement : value) * 10000);
    if (value == MissingValue) return;
    result_.statistic_texts[row] = options_.agreement == Agreement::PctAgreement
                                       ? FormatNumberField(8, options_.decimals, value) + "%"
                                       : FormatNumberField(9, 3, value);
  }

  void Keep(size_t row, const Association& found, int tails) {
    if (found.statistic == MissingValue) return;
    result_.statistic_texts[row] = NumberText(found.statistic);
    result_.stored_statistics[row] = std::nearbyint(found.statistic * 10000);
    if (found.probability == MissingValue) return;
    result_.probability_texts[row] = NumberText(tails * found.probability);
    result_.stored_probabilities[row] = std::nearbyint(found.probability * kNoProbability);
  }

  // The columns, and behind them the groups that have none since no keyword occurs in them.
  // Something was to be expected there too.
  std::vector<GroupValue> AllGroups() const {
    const std::vector<int> column_of_text = GetTempValue(store_, keywords_, options_).column_of_text;
    const CaseGroups by_value = GroupCases(store_, options_.variable);
    std::set<int> unseen;
    for (int c = 0; c < store_.CaseCount(); ++c)
      if (column_of_text[static_cast<size_t>(c) * store_.TextVariableCount()] < 0)
        unseen.insert(by_value.of_case[c]);
    std::vector<GroupValue> groups = table_.groups;
    for (const int group : unseen) groups.push_back({"", static_cast<double>(by_value.sizes[group])});
    return groups;
  }

  void FromRows() {
    const std::vector<GroupValue> groups = AllGroups();
    const auto measure = options_.statistic == Statistic::ChiSquare ? ChiSquare : LikelihoodRatio;
    ForEachKeyword([&] {
      return [&, observed = std::vector<double>()](size_t row, std::span<const RecordStore::WordRecord>) mutable {
        const double total = keywords_.GetValue(static_cast<int>(row), ByCase() ? kWordCases : kWordFrequency);
        if (Settled(total) <= 0) return;
        observed.assign(groups.size(), 0);
        for (const CrosstabMatrix::Cell& cell : table_.cells.Row(static_cast<int>(row)))
          observed[cell.column] = cell.value;
        // Sums below 0 are no frequencies.
        if (std::any_of(observed.begin(), observed.end(), [](double value) { return value < 0; })) return;
        Keep(row, measure(observed, groups, table_.case_count, total), 1);
      };
    });
  }

  void FromCases(int tails) {
    const CaseGroups groups = GroupCases(store_, options_.variable);
    if (groups.numbers.empty() && NeedsNumbers(options_.statistic)) return;
    std::vector<double> words;  // of each case, when frequencies are relative
    if (options_.relative && !ByCase())
      for (int c = 0; c < store_.CaseCount(); ++c) words.push_back(std::max(store_.WordTotal(c), 1));
    ForEachKeyword([&] {
      return [&, association = CaseAssociation(options_.statistic, groups), values = std::vector<CaseValue>()](
                 size_t row, std::span<const RecordStore::WordRecord> records) mutable {
        Gather(records, groups.of_case, words, values);
        Keep(row, association.Compute(values), tails);
      };
    });
  }

  // How often, how densely or whether a keyword stands in its cases.
  void Gather(std::span<const RecordStore::WordRecord> records, const std::vector<int>& group_of_case,
              const std::vector<double>& words, std::vector<CaseValue>& values) const {
    const bool by_case = ByCase(), one_text = store_.TextVariableCount() == 1, relative = !words.empty();
    values.resize(records.size());
    size_t count = 0, last = static_cast<size_t>(-1);
    double sum = 0;
    for (const RecordStore::WordRecord& record : records) {
      const size_t c = one_text ? record.text : static_cast<size_t>(store_.CaseOfText(record.text));
      sum = (c == last ? sum : 0) + store_.Weight(record);
      count += c != last;
      last = c;
      values[count - 1] = {group_of_case[c], by_case ? 1 : relative ? sum / words[c] : sum};
    }
    values.resize(count);
    // Words may weigh nothing: such a case is no different from one without the keyword.
    std::erase_if(values, [](const CaseValue& value) { return std::abs(value.y) < kNoWeight; });
  }

  const RecordStore& store_;
  const TS_StringList& keywords_;
  const CrosstabTable& table_;
  const CrosstabOptions& options_;
  TProgress& progress_;
  CrosstabStatistics result_;
};

}  // namespace

CrosstabStatistics ComputeCrosstabStatistics(const RecordStore& store, const TS_StringList& keywords,
                                             const CrosstabTable& table, const CrosstabOptions& options,
                                             TProgress& progress) {
  StatisticsPass pass(store, keywords, table, options, progress);
  if (options.with == CrossWith::TextVariables && options.agreement != Agreement::None) return pass.Agree();
  if (options.with == CrossWith::Variable && options.statistic != Statistic::None) return pass.Associate();
  return {};
}

void KeepStatistics(const CrosstabStatistics& statistics, TS_StringList& keywords) {
  for (size_t i = 0; i < statistics.stored_statistics.size(); ++i) {
    keywords.SetValue(static_cast<int>(i), kCrosstabStatistic, statistics.stored_statistics[i]);
    keywords.SetValue(static_cast<int>(i), kCrosstabProbability, statistics.stored_probabilities[i]);
  }
}

void SortKeywords(TS_StringList& keywords, CrosstabOrder order) {
  switch (order) {
    case CrosstabOrder::Keyword: keywords.SetSorted(true); break;
    case CrosstabOrder::KeywordFrequency: keywords.SortByValue(kWordFrequency, false); break;
    case CrosstabOrder::CaseOccurrence: keywords.SortByValue(kWordCases, false); break;
    case CrosstabOrder::DictionaryOrder: keywords.SortByValue(kCategoryOrder, true); break;
    case CrosstabOrder::Statistic: keywords.SortByValue(kCrosstabStatistic, true); break;
    case CrosstabOrder::Probability: keywords.SortByValue(kCrosstabProbability, true); break;
  }
}

}  // namespace quillbox
