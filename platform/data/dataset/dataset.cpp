#include "platform/data/dataset/dataset.h"

#include <utility>

#include "platform/base/numbers.h"
#include "platform/base/properties.h"
#include "platform/base/text_tools.h"
#include "platform/data/dataset/data_source.h"

namespace quillbox {

void DatabaseError(const std::string& message, const TComponent* component) {
  if (component && !component->GetName().empty()) throw EDatabaseError(component->GetName() + ": " + message);
  throw EDatabaseError(message);
}

std::function<void(std::exception_ptr)> TDataSet::OnException;

TDataSet::TDataSet(TComponent* owner) : TComponent(owner) {}

TDataSet::~TDataSet() {
  while (!sources_.empty()) sources_.back()->SetDataSet(nullptr);
  for (TField* field : fields_) field->data_set_ = nullptr;
}

const ClassInfo& TDataSet::Info() {
  static const ClassInfo info = ClassTable<TDataSet>("TDataSet", TComponent::Info())
                                    .Field("AutoCalcFields", &TDataSet::AutoCalcFields, true)
                                    .Property("Filter", &TDataSet::GetFilter, &TDataSet::SetFilter, std::string())
                                    .Property("Filtered", &TDataSet::GetFiltered, &TDataSet::SetFiltered, false);
  return info;
}
const ClassInfo& TDataSet::Class() const { return Info(); }

void TDataSet::Loaded() {
  TComponent::Loaded();
  if (std::exchange(open_when_loaded_, false)) Open();
}

void TDataSet::SetActive(bool active) {
  if (Loading()) {
    open_when_loaded_ = active;
    return;
  }
  if (active == GetActive()) return;
  if (!active) {
    Fire(BeforeClose);
    SetState(TDataSetState::Inactive);
    ReleaseBuffers();
    InternalClose();
    Fire(AfterClose);
    return;
  }
  Fire(BeforeOpen);
  try {
    InternalOpen();
    state_ = TDataSetState::Browse;
    bof_ = true;
    eof_ = !Fetch(TGetMode::Next);
    DataEvent(TDataEvent::UpdateState);
  } catch (...) {
    SetState(TDataSetState::Inactive);
    ReleaseBuffers();
    if (IsCursorOpen()) InternalClose();
    throw;
  }
  DoAfterOpen();
  Fire(AfterScroll);
}

void TDataSet::CheckActive() const {
  if (!GetActive()) DatabaseError("Cannot perform this operation on a closed dataset", this);
}

void TDataSet::CheckInactive() const {
  if (GetActive()) DatabaseError("Cannot perform this operation on an open dataset", this);
}

void TDataSet::SetState(TDataSetState state) {
  if (state_ == state) return;
  state_ = state;
  modified_ = false;
  DataEvent(TDataEvent::UpdateState);
}

// ---- Fields ----

TField& TDataSet::Fields(int index) const {
  if (index < 0 || index >= FieldCount()) {
    DatabaseError(Format("Field number %d does not exist", {index}), this);
  }
  return *fields_[index];
}

TField* TDataSet::FindField(std::string_view name) const {
  for (TField* field : fields_) {
    if (SameLetters(field->field_name_, name)) return field;
  }
  return nullptr;
}

TField& TDataSet::FieldByName(std::string_view name) const {
  if (TField* field = FindField(name)) return *field;
  DatabaseError(Format("Field '%s' not found", {name}), this);
}

std::vector<TField*> TDataSet::FieldList(std::string_view names) const {
  std::vector<TField*> fields;
  ForEachFieldName(names, [&](std::string_view name) { fields.push_back(&FieldByName(name)); });
  return fields;
}

const TFieldDefs& TDataSet::FieldDefs() {
  if (field_defs_.Count() == 0) InitFieldDefs();
  return field_defs_;
}

const TIndexDefs& TDataSet::IndexDefs() {
  UpdateIndexDefs();
  return index_defs_;
}

void TDataSet::AddField(TField* field) { fields_.push_back(field); }

void TDataSet::RemoveField(TField* field) { std::erase(fields_, field); }

void TDataSet::CreateFields() {
  if (!fields_.empty()) return;
  for (const TFieldDef& def : field_defs_) {
    std::unique_ptr<TField> field = NewField(def.type);
    if (!field) continue;
    field->SetFieldName(def.name);
    field->SetSize(def.size);
    field->SetDataSet(this);
    own_fields_.push_back(std::move(field));
  }
}

void TDataSet::BindFields(bool bind) {
  calculated_count_ = 0;
  for (TField* field : fields_) {
    field->field_no_ = 0;
    field->calculated_index_ = -1;
    if (!bind) continue;
    if (field->FieldKind != fkData) {
      field->field_no_ = -1;
      field->calculated_index_ = calculated_count_++;
      continue;
    }
    const int index = field_defs_.IndexOf(field->field_name_);
    if (index < 0) DatabaseError(Format("Field '%s' not found", {field->field_name_}), this);
    field->field_no_ = field_defs_[index].field_no;
    field->size_ = field_defs_[index].size;
  }
  if (bind) return;
  for (auto& field : own_fields_) field->data_set_ = nullptr;
  std::erase_if(fields_, [](TField* f) { return !f->data_set_; });
  own_fields_.clear();
}

// ---- Calculated fields ----

void TDataSet::CalculateFields(TRecordBuffer& buffer) {
  if (calculated_count_ == 0) return;
  TempState state(*this, TDataSetState::CalcFields);
  TRecordBuffer* const outer = std::exchange(calc_buffer_, &buffer);
  buffer.calculated.assign(calculated_count_, {});
  try {
    for (TField* field : fields_) {
      if (field->FieldKind != fkLookup || !field->LookupDataSet || !field->LookupDataSet->GetActive()) continue;
      std::vector<Variant> keys;
      for (TField* key : FieldList(field->KeyFields)) keys.push_back(key->GetValue());
      const auto found = field->LookupDataSet->Lookup(field->LookupKeyFields, keys, field->LookupResultField);
      if (!found.empty()) field->SetValue(found[0]);
    }
    Fire(OnCalcFields);
  } catch (...) {
    calc_buffer_ = outer;
    throw;
  }
  calc_buffer_ = outer;
}

bool TDataSet::GetCalculated(const TRecordBuffer& buffer, const TField& field, FieldData* data) const {
  const size_t index = static_cast<size_t>(field.calculated_index_);
  if (index >= buffer.calculated.size() || !buffer.calculated[index].present) return false;
  if (data) {
    *data = buffer.calculated[index].data;
    data->text = buffer.calculated[index].text;
  }
  return true;
}

void TDataSet::SetCalculated(TRecordBuffer& buffer, const TField& field, const FieldData* data) {
  if (buffer.calculated.empty()) buffer.calculated.resize(calculated_count_);
  TRecordBuffer::Calculated& value = buffer.calculated.at(field.calculated_index_);
  value.present = data != nullptr;
  if (!data) return;
  value.data = *data;
  value.text = data->text;
}

// ---- News for the controls ----

void TDataSet::DataEvent(TDataEvent event, TField* field) {
  switch (event) {
    case TDataEvent::FieldChange:
      if (field && field->FieldKind == fkData) {
        modified_ = true;
        if (AutoCalcFields && record_ && state_ != TDataSetState::SetKey) CalculateFields(*record_);
      }
      if (field && field->OnChange) field->OnChange(field);
      break;
    case TDataEvent::PropertyChange:
      index_defs_.Updated = false;
      if (!GetActive()) field_defs_.Clear();
      return;
    default: break;
  }
  const bool shows_data = event <= TDataEvent::LayoutChange || event == TDataEvent::UpdateState;
  if (ControlsDisabled() && shows_data) {
    changed_while_disabled_ = true;
    return;
  }
  for (size_t i = 0; i < sources_.size(); ++i) sources_[i]->DataEvent(event, field);
}

void TDataSet::EnableControls() {
  if (disable_count_ == 0 || --disable_count_ > 0) return;
  if (!std::exchange(changed_while_disabled_, false)) return;
  DataEvent(TDataEvent::UpdateState);
  if (GetActive()) DataEvent(TDataEvent::DataSetChange);
}

bool TDataSet::IsLinkedTo(const TDataSource* source) const {
  for (const TDataSet* data_set = this; data_set;) {
    const TDataSource* const master = data_set->GetDataSource();
    if (!master) return false;
    if (master == source) return true;
    data_set = master->GetDataSet();
  }
  return false;
}

void TDataSet::InternalHandleException() {
  if (OnException) OnException(std::current_exception());
}

}  // namespace quillbox
