#include "analysis/crosstab/table.h"

#include <algorithm>
#include <cmath>

#include "analysis/numeric/number_fields.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {

double CrosstabMatrix::Get(int row, int col) const {
  const RowCells cells = Row(row);
  const auto at = std::lower_bound(cells.columns.begin(), cells.columns.end(), static_cast<std::uint32_t>(col));
  return at != cells.columns.end() && *at == static_cast<std::uint32_t>(col)
             ? cells.values[static_cast<size_t>(at - cells.columns.begin())]
             : 0;
}

CrosstabMatrix::RowCells CrosstabMatrix::Row(int row) const {
  const auto r = static_cast<size_t>(row);
  const size_t start = r > 0 ? row_end_[r - 1] : 0, count = row_end_[r] - start;
  return {{columns_.data() + start, count}, {values_.data() + start, count}};
}

// Fills one row at a time into a plain array and keeps what is not 0.
class CrosstabBuilder {
 public:
  CrosstabBuilder(const RecordStore& store, const TS_StringList& keywords, CrosstabTable& table)
      : store_(store), table_(table), sums_(table.groups.size() + 1, 0), by_case_(table.tabulate == Tabulate::CaseOccurrence) {
    table_.cells.col_count_ = static_cast<int>(table.groups.size());
    table_.column_totals.assign(table.groups.size(), 0);
    for (int i = 0; i < keywords.GetCount(); ++i) words_.push_back(store.WordOf(keywords.Text(i)));
  }

  void AgainstGroups(const std::vector<int>& column_of_text, bool text_is_column, TProgress& progress) {
    const bool once_per_case = by_case_ && !text_is_column && store_.TextVariableCount() > 1;
    const int* const column = column_of_text.data();
    Rows(progress, [&](RecordStore::WordId word) {
      double* const sums = sums_.data() + 1;  // [-1] takes what belongs to no column
      const auto records = store_.WordRecords(word);
      if (!by_case_) {
        for (const RecordStore::WordRecord& record : records) sums[column[record.text]] += store_.Weight(record);
      } else if (!once_per_case) {
        for (const RecordStore::WordRecord& record : records) sums[column[record.text]] += 1;
      } else {
        int last = -1;
        for (const RecordStore::WordRecord& record : records) {
          const int c = store_.CaseOfText(record.text);
          if (c != last) sums[column[record.text]] += 1;
          last = c;
        }
      }
    });
  }

  void AgainstKeywords(TProgress& progress) {
    CollectCases();
    Rows(progress, [&](RecordStore::WordId word) {
      int last = -1;
      for (const RecordStore::WordRecord& record : store_.WordRecords(word)) {
        const int c = store_.CaseOfText(record.text);
        if (by_case_ && c == last) continue;
        last = c;
        const double weight = by_case_ ? 1 : store_.Weight(record);
        const size_t start = c > 0 ? case_end_[static_cast<size_t>(c) - 1] : 0;
        for (size_t i = start; i < case_end_[static_cast<size_t>(c)]; ++i)
          sums_[case_rows_[i] + 1] += by_case_ ? 1 : weight * case_weights_[i];
      }
    });
  }

 private:
  // Of keywords against each other: 12 bytes for each cell.
  static constexpr double kMostCells = 150e6;

  template <class Fill>
  void Rows(TProgress& progress, const Fill& fill) {
    CrosstabMatrix& cells = table_.cells;
    const size_t most = words_.size() * table_.groups.size();
    if (most <= static_cast<size_t>(store_.RecordCount())) {
      cells.columns_.reserve(most);
      cells.values_.reserve(most);
    }
    for (size_t row = 0; row < words_.size(); ++row) {
      if (!progress.Stopped()) {
        fill(words_[row]);
        KeepRow();
        if (row % 64 == 0) progress.Percent(100.0 * static_cast<double>(row) / static_cast<double>(words_.size()));
      } else {
        table_.row_bases.push_back(0);
      }
      cells.row_end_.push_back(cells.columns_.size());
    }
  }

  void KeepRow() {
    double base = 0;
    for (size_t column = 0; column < table_.groups.size(); ++column) {
      const double value = sums_[column + 1];
      if (value == 0) continue;
      sums_[column + 1] = 0;
      table_.cells.columns_.push_back(static_cast<std::uint32_t>(column));
      table_.cells.values_.push_back(value);
      table_.column_totals[column] += value;
      table_.total += value;
      base += std::nearbyint(value);
    }
    table_.row_bases.push_back(base);
  }

  // The keywords of each case, each once, with their weight in the whole case.
  void CollectCases() {
    std::vector<int> row_of_word(static_cast<size_t>(store_.WordCount()), -1);
    for (size_t row = 0; row < words_.size(); ++row)
      if (words_[row] != WordTable::kNone) row_of_word[words_[row]] = static_cast<int>(row);
    std::vector<size_t> place(words_.size(), 0);  // in case_rows_, when not before the case
    double pairs = 0;
    for (int c = 0; c < store_.CaseCount(); ++c) {
      const size_t start = case_rows_.size();
      for (const RecordStore::CaseRecord& record : store_.Records(c)) {
        const int row = row_of_word[record.word];
        if (row < 0) continue;
        size_t& at = place[static_cast<size_t>(row)];
        if (at < start || at >= case_rows_.size() || case_rows_[at] != static_cast<std::uint32_t>(row)) {
          at = case_rows_.size();
          case_rows_.push_back(static_cast<std::uint32_t>(row));
          case_weights_.push_back(0);
        }
        case_weights_[at] += store_.Weight(record);
      }
      case_end_.push_back(case_rows_.size());
      pairs += std::pow(static_cast<double>(case_rows_.size() - start), 2);
    }
    const double all = std::pow(static_cast<double>(words_.size()), 2);
    if (std::min(pairs, all) > kMostCells)
      throw Exception("The table of " + IntToStr(static_cast<std::int64_t>(words_.size())) +
                      " keywords with each other is too large. Remove rare words from the count, or choose "
                      "another variable under \"With:\".");
  }

  const RecordStore& store_;
  CrosstabTable& table_;
  std::vector<double> sums_;  // of the row at hand, from place 1 on
  const bool by_case_;
  std::vector<RecordStore::WordId> words_;
  std::vector<size_t> case_end_;
  std::vector<std::uint32_t> case_rows_;
  std::vector<double> case_weights_;
};

CrosstabTable BuildCrosstab(const RecordStore& store, const TS_StringList& keywords, const CrosstabOptions& options,
                            TProgress& progress) {
  DropLeadingZero = false;
  GroupValues groups = GetTempValue(store, keywords, options);
  CrosstabTable table;
  table.tabulate = options.tabulate;
  table.groups = std::move(groups.values);
  table.case_count = store.CaseCount();
  for (size_t i = 0; i < table.groups.size(); ++i) {
    const std::string& text = table.groups[i].text;
    if (options.with == CrossWith::TextVariables && i < options.text_variable_names.size())
      table.headings.push_back(options.text_variable_names[i]);
    else if (options.with == CrossWith::Variable && options.value_label)
      table.headings.push_back(options.value_label(text));
    else
      table.headings.push_back(text);
  }
  CrosstabBuilder builder(store, keywords, table);
  if (options.with == CrossWith::OtherKeywords) builder.AgainstKeywords(progress);
  else builder.AgainstGroups(groups.column_of_text, options.with == CrossWith::TextVariables, progress);
  progress.Percent(0);
  return table;
}

std::string CrosstabTable::CellText(int row, int col, Display display, int decimals) const {
  const double value = cells.Get(row, col);
  if (std::nearbyint(value) == 0) return {};
  const GroupValue& group = groups[static_cast<size_t>(col)];
  double base = 0;
  switch (display) {
    case Display::Count: break;
    case Display::RowPercent: base = row_bases[static_cast<size_t>(row)]; break;
    case Display::ColumnPercent: base = column_totals[static_cast<size_t>(col)]; break;
    case Display::TotalPercent: base = total; break;
    case Display::WordPercent: base = group.words; break;
    case Display::CasePercent: base = case_count; break;
    case Display::CategoryPercent: base = group.cases; break;
  }
  if (base == 0) return Format("%3.0f", {value});
  return Format("%3.*f%%", {decimals, 100 * value / base});
}

}  // namespace quillbox
