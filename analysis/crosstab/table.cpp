#include "analysis/crosstab/table.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "analysis/crosstab/rows.h"
#include "engine/frequencies.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {

double CrosstabMatrix::Get(int row, int col) const {
  const std::vector<Cell>& cells = Row(row);
  const auto column = static_cast<std::uint32_t>(col);
  const auto at = std::lower_bound(cells.begin(), cells.end(), column,
                                   [](const Cell& cell, std::uint32_t c) { return cell.column < c; });
  return at != cells.end() && at->column == column ? at->value : 0;
}

namespace {

// The sums of one row, column by column. Place -1 takes what belongs to no column.
class RowSums {
 public:
  explicit RowSums(int columns) : sums_(static_cast<size_t>(columns) + 1, 0) {}
  double* Data() { return sums_.data() + 1; }

  std::vector<CrosstabMatrix::Cell> Take() {
    std::vector<CrosstabMatrix::Cell> cells;
    cells.reserve(sums_.size() - 1 - static_cast<size_t>(std::count(sums_.begin() + 1, sums_.end(), 0.0)));
    for (size_t i = 1; i < sums_.size(); ++i)
      if (sums_[i] != 0)
        if (const double value = Settled(sums_[i]); value != 0)
          cells.push_back({static_cast<std::uint32_t>(i - 1), value});
    std::fill(sums_.begin(), sums_.end(), 0);
    return cells;
  }

 private:
  std::vector<double> sums_;
};

// Which keywords stand in each case, each once, with their weight in the whole case.
class KeywordsOfCases {
 public:
  struct Entry {
    std::uint32_t row;
    double weight = 0;
  };

  KeywordsOfCases(const RecordStore& store, const std::vector<RecordStore::WordId>& words) {
    std::vector<int> row_of_word(static_cast<size_t>(store.WordCount()), -1);
    for (size_t row = 0; row < words.size(); ++row)
      if (words[row] != WordTable::kNone) row_of_word[words[row]] = static_cast<int>(row);
    std::vector<size_t> place(words.size(), 0);  // of the last entry of each keyword
    for (int c = 0; c < store.CaseCount(); ++c) {
      const size_t start = entries_.size();
      for (const RecordStore::CaseRecord& record : store.Records(c)) {
        const int row = row_of_word[record.word];
        if (row < 0) continue;
        size_t& at = place[static_cast<size_t>(row)];
        if (at < start || at >= entries_.size() || entries_[at].row != static_cast<std::uint32_t>(row)) {
          at = entries_.size();
          entries_.push_back({static_cast<std::uint32_t>(row)});
        }
        entries_[at].weight += store.Weight(record);
      }
      end_.push_back(entries_.size());
      pairs_ += std::pow(static_cast<double>(entries_.size() - start), 2);
    }
  }
  std::span<const Entry> operator[](int c) const {
    const auto i = static_cast<size_t>(c);
    const size_t start = i > 0 ? end_[i - 1] : 0;
    return {entries_.data() + start, end_[i] - start};
  }
  double Pairs() const { return pairs_; }

 private:
  std::vector<Entry> entries_;
  std::vector<size_t> end_;
  double pairs_ = 0;
};

class CrosstabBuilder {
 public:
  CrosstabBuilder(const RecordStore& store, const TS_StringList& keywords, CrosstabTable& table,
                  TProgress& progress)
      : store_(store), table_(table), progress_(progress), by_case_(table.tabulate == Tabulate::CaseOccurrence) {
    for (int i = 0; i < keywords.GetCount(); ++i) words_.push_back(store.WordOf(keywords.Text(i)));
  }

  void AgainstGroups(const std::vector<int>& column_of_text, bool text_is_column) {
    const bool once_per_case = by_case_ && !text_is_column && store_.TextVariableCount() > 1;
    Rows(Threads::One, [&, column = column_of_text.data()](RecordStore::WordId word, double* sums) {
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

  void AgainstKeywords() {
    const KeywordsOfCases cases(store_, words_);
    constexpr double kMostCells = 100e6;  // 16 bytes each
    if (std::min(cases.Pairs(), std::pow(static_cast<double>(words_.size()), 2)) > kMostCells)
      throw Exception("The table of " + IntToStr(static_cast<std::int64_t>(words_.size())) +
                      " keywords with each other is too large. Remove rare words from the count, or choose "
                      "another variable under \"With:\".");
    Rows(Threads::Several, [&](RecordStore::WordId word, double* sums) {
      int last = -1;
      for (const RecordStore::WordRecord& record : store_.WordRecords(word)) {
        const int c = store_.CaseOfText(record.text);
        if (by_case_) {
          for (const KeywordsOfCases::Entry& other : cases[c]) sums[other.row] += c != last;
        } else {
          const double weight = store_.Weight(record);
          for (const KeywordsOfCases::Entry& other : cases[c]) sums[other.row] += weight * other.weight;
        }
        last = c;
      }
    });
  }

 private:
  template <class Fill>
  void Rows(Threads threads, const Fill& fill) {
    CrosstabMatrix& cells = table_.cells;
    const int columns = static_cast<int>(table_.groups.size());
    cells = CrosstabMatrix(static_cast<int>(words_.size()), columns);
    store_.WordRecords(0);  // puts the records in order, before the threads start
    ForEachRow(cells.RowCount(), threads, progress_, [&] {
      return [&, sums = RowSums(columns)](int row) mutable {
        fill(words_[static_cast<size_t>(row)], sums.Data());
        cells.PutRow(row, sums.Take());
      };
    });
    table_.column_bases.assign(table_.groups.size(), 0);
    for (int row = 0; row < cells.RowCount(); ++row) {
      double base = 0;
      for (const CrosstabMatrix::Cell& cell : cells.Row(row)) {
        table_.column_bases[cell.column] += std::abs(cell.value);
        base += std::abs(cell.value);
      }
      table_.row_bases.push_back(base);
      table_.total_base += base;
    }
  }

  const RecordStore& store_;
  CrosstabTable& table_;
  TProgress& progress_;
  const bool by_case_;
  std::vector<RecordStore::WordId> words_;
};

}  // namespace

CrosstabTable BuildCrosstab(const RecordStore& store, const TS_StringList& keywords, const CrosstabOptions& options,
                            TProgress& progress) {
  GroupValues groups = GetTempValue(store, keywords, options);
  CrosstabTable table;
  table.tabulate = options.tabulate;
  table.groups = std::move(groups.values);
  table.case_count = store.CaseCount();
  table.headings.reserve(table.groups.size());
  const auto label = [&options](const std::string& value) {
    return options.value_label ? options.value_label(value) : value;
  };
  for (const std::string& value : groups.without_words) table.groups_without_words.push_back(label(value));
  for (size_t i = 0; i < table.groups.size(); ++i) {
    progress.Stopped();  // the windows live; a stopped table still has all its columns
    const std::string& text = table.groups[i].text;
    if (options.with == CrossWith::TextVariables && i < options.text_variable_names.size())
      table.headings.push_back(options.text_variable_names[i]);
    else
      table.headings.push_back(options.with == CrossWith::Variable ? label(text) : text);
  }
  CrosstabBuilder builder(store, keywords, table, progress);
  if (options.with == CrossWith::OtherKeywords)
    builder.AgainstKeywords();
  else
    builder.AgainstGroups(groups.column_of_text, options.with == CrossWith::TextVariables);
  return table;
}

double CrosstabTable::Base(int row, int col, Display display) const {
  const GroupValue& group = groups[static_cast<size_t>(col)];
  switch (display) {
    case Display::Count: break;
    case Display::RowPercent: return row_bases[static_cast<size_t>(row)];
    case Display::ColumnPercent: return column_bases[static_cast<size_t>(col)];
    case Display::TotalPercent: return total_base;
    case Display::WordPercent: return group.words;
    case Display::CasePercent: return case_count;
    case Display::CategoryPercent: return group.cases;
  }
  return 0;
}

double CrosstabTable::Figure(int row, int col, Display display) const {
  const double base = Base(row, col, display);
  return base == 0 ? cells.Get(row, col) : 100 * cells.Get(row, col) / base;
}

std::string CrosstabTable::CellText(int row, int col, Display display, int decimals) const {
  const double figure = Figure(row, col, display);
  if (figure == 0) return {};
  return Base(row, col, display) == 0 ? Format("%3s", {FrequencyText(figure)})
                                      : Format("%3.*f%%", {decimals, figure});
}

std::string WholeOf(Display display) {
  switch (display) {
    case Display::Count: break;
    case Display::RowPercent: return "100 % = the row's sum";
    case Display::ColumnPercent: return "100 % = the column's sum";
    case Display::TotalPercent: return "100 % = the table's sum";
    case Display::WordPercent: return "100 % = the column's words";
    case Display::CasePercent: return "100 % = all cases";
    case Display::CategoryPercent: return "100 % = the column's cases";
  }
  return {};
}

}  // namespace quillbox
