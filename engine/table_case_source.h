#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/case_source.h"
#include "engine/memo_reader.h"
#include "tableaccess/extended_data_set.h"

namespace quillbox {

// The cases of an open table, in its active order. Raises when a field is missing.
class TableCaseSource : public CaseSource {
 public:
  TableCaseSource(TAdsExtendedDataSet& table, const std::vector<std::string>& text_fields,
                  const std::vector<std::string>& other_fields);

  // ---- What the owner knows about the variables; all may stay empty ----
  std::function<std::string(const std::string& value, const std::string& variable)> OnValueLabel;
  std::function<bool(const std::string& value, const std::string& variable)> OnIsMissing;  // a missing-value code

  CodedSegments Segments;           // the parts of formatted memos that count
  std::set<int> DamagedRecords;     // of whose formatted memos Text could not give all
  std::set<int> UnreadableRecords;  // that name a text which the memo file does not hold; it counts as empty

  void First() override { table_.First(); }
  void Next() override { table_.Next(); }
  void Skip(int count) override {
    if (count > 0) table_.SkipRecords(count);
  }
  bool Eof() override { return table_.Eof(); }
  int CaseCount() override { return table_.GetAdsRecordCount(); }
  int Position() override { return table_.ActiveIndexHandle() ? table_.GetKeyNum() : table_.GetRecordNum(); }
  int RecordNumber() override { return table_.GetRecordNum(); }

  Passages Text(int text_variable) override;
  std::string_view StoredText(int text_variable);  // with its formatting
  std::string Value(int variable) override;
  std::optional<double> Moment(int variable) override;
  int VariableWithoutValue() override;

  int TextVariableCount() const override { return static_cast<int>(texts_.size()); }
  int OtherVariableCount() const override { return static_cast<int>(others_.size()); }
  std::string TextVariableName(int text_variable) const override { return texts_[text_variable]->GetFieldName(); }
  std::string VariableName(int variable) const override { return others_[variable]->GetFieldName(); }
  bool IsMemo(int text_variable) const override { return texts_[text_variable]->IsBlob(); }
  std::string ValueLabel(int variable, const std::string& value) const override {
    return OnValueLabel ? OnValueLabel(value, VariableName(variable)) : value;
  }

 private:
  TAdsExtendedDataSet& table_;
  std::vector<TField*> texts_, others_;
  MemoReader memos_, values_;  // a text stays valid while values are read
};

}  // namespace quillbox
