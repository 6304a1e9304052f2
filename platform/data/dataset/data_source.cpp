#include "platform/data/dataset/data_source.h"

#include <algorithm>
#include <utility>

#include "platform/base/reference_property.h"

namespace quillbox {

// ---- TDataSource ----

TDataSource::~TDataSource() {
  while (!links_.empty()) links_.back()->SetDataSource(nullptr);
  SetDataSet(nullptr);
}

const ClassInfo& TDataSource::Info() {
  using T = TDataSource;
  static const ClassInfo info = ClassTable<T>("TDataSource", TComponent::Info())
                                    .Field("AutoEdit", &T::AutoEdit, true)
                                    .Add(Reference<T, TDataSet>("DataSet", &T::GetDataSet, &T::SetDataSet));
  return info;
}
const ClassInfo& TDataSource::Class() const { return Info(); }

void TDataSource::SetDataSet(TDataSet* data_set) {
  if (data_set == data_set_) return;
  if (data_set && data_set->IsLinkedTo(this)) DatabaseError("Circular datalinks are not allowed", this);
  if (data_set_) {
    std::erase(data_set_->sources_, this);
    // The controls let go of the old fields before they learn of new ones.
    data_set_ = nullptr;
    DataEvent(TDataEvent::UpdateState, nullptr);
  }
  data_set_ = data_set;
  if (!data_set) return;
  data_set->sources_.push_back(this);
  DataEvent(TDataEvent::UpdateState, nullptr);
}

void TDataSource::Edit() {
  if (AutoEdit && State() == TDataSetState::Browse) data_set_->Edit();
}

bool TDataSource::IsLinkedTo(const TDataSet* data_set) const {
  return data_set_ && (data_set_ == data_set ||
                       (data_set_->GetDataSource() && data_set_->GetDataSource()->IsLinkedTo(data_set)));
}

void TDataSource::DataEvent(TDataEvent event, TField* field) {
  for (size_t i = 0; i < links_.size(); ++i) links_[i]->DataEvent(event, field);
}

// ---- TDataLink ----

TDataLink::~TDataLink() {
  if (source_) std::erase(source_->links_, this);
}

void TDataLink::SetDataSource(TDataSource* source) {
  if (source == source_) return;
  if (source_) {
    std::erase(source_->links_, this);
    source_ = nullptr;
    UpdateState();
  }
  source_ = source;
  if (source) source->links_.push_back(this);
  UpdateState();
}

void TDataLink::SetReadOnly(bool read_only) {
  read_only_ = read_only;
  UpdateState();
}

bool TDataLink::Edit() {
  if (!read_only_ && source_) source_->Edit();
  return editing_;
}

void TDataLink::UpdateRecord() {
  if (updating_) return;
  updating_ = true;
  try {
    UpdateData();
  } catch (...) {
    updating_ = false;
    throw;
  }
  updating_ = false;
}

void TDataLink::UpdateState() {
  const TDataSetState state = source_ ? source_->State() : TDataSetState::Inactive;
  const bool active = state != TDataSetState::Inactive;
  const bool editing = !read_only_ && (state == TDataSetState::Edit || state == TDataSetState::Insert ||
                                       state == TDataSetState::SetKey);
  if (std::exchange(active_, active) != active) ActiveChanged();
  if (std::exchange(editing_, editing) != editing) EditingChanged();
}

void TDataLink::DataEvent(TDataEvent event, TField* field) {
  if (event == TDataEvent::UpdateState) return UpdateState();
  if (!active_) return;
  switch (event) {
    case TDataEvent::FieldChange:
    case TDataEvent::RecordChange:
      if (!updating_) RecordChanged(field);
      break;
    case TDataEvent::DataSetChange: DataSetChanged(); break;
    case TDataEvent::DataSetScroll: DataSetScrolled(); break;
    case TDataEvent::LayoutChange: LayoutChanged(); break;
    case TDataEvent::UpdateRecord: UpdateRecord(); break;
    case TDataEvent::CheckBrowseMode: CheckBrowseMode(); break;
    default: break;
  }
}

// ---- TFieldDataLink ----

void TFieldDataLink::SetFieldName(const std::string& name) {
  if (name == field_name_) return;
  field_name_ = name;
  BindField();
}

void TFieldDataLink::BindField() {
  TField* const field = Active() && !field_name_.empty() ? &DataSet()->FieldByName(field_name_) : nullptr;
  if (std::exchange(field_, field) == field) return;
  modified_ = false;
  Fire(OnEditingChange);
  Fire(OnDataChange);
}

bool TFieldDataLink::Edit() {
  if (CanModify()) TDataLink::Edit();
  return Editing();
}

void TFieldDataLink::Reset() { RecordChanged(nullptr); }

void TFieldDataLink::ActiveChanged() {
  BindField();
  Fire(OnActiveChange);
}

void TFieldDataLink::EditingChanged() {
  modified_ = false;
  Fire(OnEditingChange);
}

void TFieldDataLink::LayoutChanged() { BindField(); }

void TFieldDataLink::RecordChanged(TField* field) {
  if (field && field != field_) return;
  Fire(OnDataChange);
  modified_ = false;
}

void TFieldDataLink::UpdateData() {
  if (!modified_) return;
  if (field_) Fire(OnUpdateData);
  modified_ = false;
}

// ---- TMasterDataLink ----

void TMasterDataLink::SetFieldNames(const std::string& names) {
  if (names == field_names_) return;
  field_names_ = names;
  ActiveChanged();
}

void TMasterDataLink::ActiveChanged() {
  fields_.clear();
  if (Active()) fields_ = DataSet()->FieldList(field_names_);
  if (!detail_->GetActive() || detail_->BeingDestroyed()) return;
  const TNotifyEvent& event = fields_.empty() ? OnMasterDisable : OnMasterChange;
  if (event) event(detail_);
}

void TMasterDataLink::RecordChanged(TField* field) {
  if (!detail_->GetActive() || fields_.empty() || DataSet()->State() == TDataSetState::SetKey) return;
  if (field && std::find(fields_.begin(), fields_.end(), field) == fields_.end()) return;
  if (OnMasterChange) OnMasterChange(detail_);
}

void TMasterDataLink::CheckBrowseMode() {
  if (detail_->GetActive()) detail_->CheckBrowseMode();
}

}  // namespace quillbox
