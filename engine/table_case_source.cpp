#include "engine/table_case_source.h"

namespace quillbox {

TableCaseSource::TableCaseSource(TAdsExtendedDataSet& table, const std::vector<std::string>& text_fields,
                                 const std::vector<std::string>& other_fields)
    : table_(table) {
  for (const std::string& name : text_fields) texts_.push_back(&table.FieldByName(name));
  for (const std::string& name : other_fields) others_.push_back(&table.FieldByName(name));
}

std::string_view TableCaseSource::StoredText(int text_variable) try {
  return texts_[text_variable]->AsText();
} catch (const EADSDatabaseError& error) {
  if (error.ErrorCode != kAdsFileDamaged) throw;
  UnreadableRecords.insert(RecordNumber());
  return {};
}

Passages TableCaseSource::Text(int text_variable) {
  const Passages text = memos_.Read(StoredText(text_variable), Segments);
  if (memos_.Damaged()) DamagedRecords.insert(RecordNumber());
  return text;
}

std::string TableCaseSource::Value(int variable) {
  return values_.ShownValue(others_[variable]->GetAsString(), Segments);
}

std::optional<double> TableCaseSource::Moment(int variable) {
  const TField& field = *others_[variable];
  const TFieldType type = field.DataType();
  if (type != ftDate && type != ftTime && type != ftDateTime) return std::nullopt;
  return field.GetAsFloat();
}

int TableCaseSource::VariableWithoutValue() {
  for (size_t i = 0; i < others_.size(); ++i) {
    const std::string value(others_[i]->AsText());
    if (value.empty() || (OnIsMissing && OnIsMissing(value, others_[i]->GetFieldName())))
      return static_cast<int>(i);
  }
  return -1;
}

}  // namespace quillbox
