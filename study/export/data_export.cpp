#include "study/export/data_export.h"

#include <cmath>
#include <unordered_map>

#include "platform/base/ansi.h"
#include "platform/base/dates.h"
#include "platform/base/numbers.h"

namespace quillbox::study {
namespace {

constexpr size_t kWidestNumber = 20;
constexpr double kInexact = 1e15;  // from here on numbers lose their last digits
const ExportColumn kRecordColumn{"RECNO", 'N', 9, 0, true};

char TypeOf(DataFile& data, const std::string& variable) {
  const TAdsFieldKind kind = data.Table1().GetFieldType(variable);
  if (kind == TAdsFieldKind::Date || kind == TAdsFieldKind::CompactDate) return 'D';
  return HoldsText(kind) ? 'C' : 'N';
}

// A field with so many decimals holds every sum of the dictionary's weights.
int DecimalsOfWeights(const TS_StringList& entries) {
  constexpr int kFewest = 2, kMost = 8;
  constexpr double kRoundingError = 1e-6;
  int decimals = kFewest;
  for (int i = 0; i < entries.GetCount(); ++i) {
    const auto fits = [&] {
      return std::abs(std::remainder(entries.GetValue(i, kEntryWeight) * std::pow(10, decimals), 1)) <
             kRoundingError;
    };
    while (decimals < kMost && !fits()) ++decimals;
  }
  return decimals;
}

class CaseRows : public ExportRows {
 public:
  CaseRows(CountPtr count, DataFile& data) : count_(std::move(count)), store_(count_->Records()) {
    columns_.push_back(kRecordColumn);
    for (int v = 0; v < store_.OtherVariableCount(); ++v) {
      const std::string& name = count_->OtherVariables()[static_cast<size_t>(v)];
      ColumnFitter column(name, TypeOf(data, name));
      for (const std::string& value : store_.DistinctValues(v)) column.Add(value);
      columns_.push_back(column.Column());
    }
    const TS_StringList& keywords = count_->IncludedWords();
    constexpr int kDigitsAndPoint = 10;
    const int decimals = DecimalsOfWeights(count_->WordCategoryList());
    for (int i = 0; i < keywords.GetCount(); ++i) {
      words_.push_back(store_.WordOf(keywords.Text(i)));
      columns_.push_back({keywords.Text(i), 'N', kDigitsAndPoint + decimals, decimals, true});
    }
  }
  int Count() const override { return store_.CaseCount(); }
  std::string Cell(int row, int col) const override {
    if (col == 0) return IntToStr(store_.RecordNumber(row));
    if (col <= store_.OtherVariableCount()) return store_.Value(row, col - 1);
    if (row != summed_row_) SumRow(row);
    const auto sum = sums_.find(words_[static_cast<size_t>(col - 1 - store_.OtherVariableCount())]);
    return sum == sums_.end() ? "0" : FloatToStr(sum->second);
  }

 private:
  void SumRow(int row) const {
    summed_row_ = row;
    sums_.clear();
    for (const RecordStore::CaseRecord& record : store_.Records(row)) sums_[record.word] += store_.Weight(record);
  }

  const CountPtr count_;
  const RecordStore& store_;
  std::vector<RecordStore::WordId> words_;  // of the columns behind the variables
  mutable int summed_row_ = -1;
  mutable std::unordered_map<RecordStore::WordId, double> sums_;
};

class KwicRows : public ExportRows {
 public:
  KwicRows(const std::vector<KwicRow>& rows, DataFile& data) : rows_(rows), text_variables_(data.TextVariables()) {
    ColumnFitter before("BEFORE", 'C'), keyword("KEYWORD", 'C'), after("AFTER", 'C');
    std::vector<ColumnFitter> values;  // a variable that shows labels ends up as text
    for (const std::string& name : data.OtherVariables()) values.emplace_back(name, TypeOf(data, name));
    for (const KwicRow& row : rows) {
      before.Add(row.Left);
      keyword.Add(row.Keyword);
      after.Add(row.Right);
      for (size_t i = 0; i < row.Values.size(); ++i) values[i].Add(row.Values[i]);
    }
    columns_ = {kRecordColumn, before.Column(), keyword.Column(), after.Column()};
    columns_[1].to_the_right = true;
    for (const ColumnFitter& value : values) columns_.push_back(value.Column());
    if (text_variables_.size() > 1) {
      ColumnFitter variable("VARIABLE", 'C');
      for (const std::string& name : text_variables_) variable.Add(name);
      columns_.push_back(variable.Column());
    }
  }
  int Count() const override { return static_cast<int>(rows_.size()); }
  std::string Cell(int index, int col) const override {
    enum { kRecord, kBefore, kKeyword, kAfter, kFirstValue };
    const KwicRow& row = rows_[static_cast<size_t>(index)];
    switch (col) {
      case kRecord: return IntToStr(row.RecordNumber);
      case kBefore: return row.Left;
      case kKeyword: return row.Keyword;
      case kAfter: return row.Right;
    }
    const auto value = static_cast<size_t>(col - kFirstValue);
    return value < row.Values.size() ? row.Values[value] : text_variables_[static_cast<size_t>(row.TextVariable)];
  }

 private:
  const std::vector<KwicRow>& rows_;
  const std::vector<std::string> text_variables_;
};

}  // namespace

void ColumnFitter::Add(const std::string& text) {
  longest_ = std::max(longest_, text.size());
  longest_in_utf8_ = std::max(longest_in_utf8_, AnsiToUtf8(text).size());
  if (text.empty() || type_ == 'C') return;
  const size_t end = std::min(text.find_first_of("Ee"), text.size());
  const int exponent = end == text.size() ? 0 : static_cast<int>(StrToIntDef(text.substr(end + 1), 0));
  double number;
  TDateTime date;
  if (type_ == 'D' ? !TryStrToDate(text, date)
                   : !TryStrToFloat(text, number) || exponent > 0 || std::abs(number) >= kInexact) {
    type_ = 'C';
    return;
  }
  const size_t point = std::min(text.find(Formats().decimal_separator), end);
  digits_ = std::max(digits_, point);
  decimals_ = std::max(decimals_, end - std::min(point + 1, end) + static_cast<size_t>(-exponent));  // "-3.1E-5"
}

ExportColumn ColumnFitter::Column() const {
  const size_t width = digits_ + (decimals_ > 0 ? decimals_ + 1 : 0);
  if (type_ == 'D') return {title_, 'D', 8, 0};
  if (type_ == 'N' && width <= kWidestNumber)
    return {title_, 'N', static_cast<int>(width), static_cast<int>(decimals_), true};
  if (longest_ > kWidestText) return {title_, 'M', 10, 0};
  return {title_, 'C', static_cast<int>(longest_), 0, false, static_cast<int>(longest_in_utf8_)};
}

std::unique_ptr<ExportRows> CaseCountRows(CountPtr count, DataFile& data) {
  return std::make_unique<CaseRows>(std::move(count), data);
}

std::unique_ptr<ExportRows> KwicListRows(const std::vector<KwicRow>& rows, DataFile& data) {
  return std::make_unique<KwicRows>(rows, data);
}

}  // namespace quillbox::study
