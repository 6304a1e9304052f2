#include "tableaccess/data_set.h"

namespace quillbox {

// ---- Scopes: a part of the order, given as texts ----

namespace {

constexpr size_t kMaxScopeText = 257;

}  // namespace

void TAdsDataSet::SetScopeBegin(const std::string& text) {
  if (text.size() > kMaxScopeText) Raise("Scope text length exceeded 256");
  scope_begin_ = text;
}

void TAdsDataSet::SetScopeEnd(const std::string& text) {
  if (text.size() > kMaxScopeText) Raise("Scope text length exceeded 256");
  scope_end_ = text;
}

bool TAdsDataSet::HasActiveScope() const {
  if (!ActiveIndexHandle()) return false;
  std::string key;
  for (const int which : {kAdsTop, kAdsBottom}) {
    const std::uint32_t code = AdsGetScope(order_, which, key);
    if (code == kAdsOk) return true;
    if (code != kAdsNoScope) Check(code);
  }
  return false;
}

void TAdsDataSet::ActivateScope() {
  if (!ActiveIndexHandle()) Raise("Cannot activate scope when there is no active index.");
  if (HasActiveScope()) Raise("Cannot activate scope when there is an active range.");
  if (!scope_begin_.empty()) Check(AdsSetScope(order_, kAdsTop, scope_begin_, kAdsStringKey));
  if (!scope_end_.empty()) Check(AdsSetScope(order_, kAdsBottom, scope_end_, kAdsStringKey));
}

void TAdsDataSet::DeactivateScope() {
  if (!ActiveIndexHandle()) return;
  for (const int which : {kAdsTop, kAdsBottom}) {
    const std::uint32_t code = AdsClearScope(order_, which);
    if (code != kAdsNoScope) Check(code);
  }
}

void TAdsDataSet::SetScoped(bool scoped) {
  if (scoped == scoped_) return;
  if (!GetActive()) {
    scoped_ = scoped;
    return;
  }
  CheckBrowseMode();
  UpdateCursorPos();
  if (scoped) {
    ActivateScope();
    scoped_ = true;
    IsVisible() ? Resync() : First();
    return;
  }
  DeactivateScope();
  scoped_ = false;
  IsEmpty() ? First() : Resync();
}

// ---- Ranges: a part of the order, given as values of its fields ----

void TAdsDataSet::InitKeyBuffer(TAdsKeyBuffer& buffer) {
  buffer = {};
  buffer.record.image.resize(record_length_);
  Check(AdsGetNullRecord(table_, buffer.record.image));
  buffer.lengths.assign(ace_fields_.size(), -1);
}

std::string TAdsDataSet::BuildKey(const TAdsKeyBuffer& buffer) {
  Check(AdsInitRawKey(order_));
  for (int i = 0; i < GetSegmentCount(); ++i) {
    const TACEFieldDef& def = ace_fields_[GetSegmentFieldNum(i) - 1];
    const std::string_view place(buffer.record.image.data() + def.offset, def.length);
    if (buffer.lengths[def.number - 1] < 0) {
      if (!options_.AdsAutoKeyFieldCount && buffer.field_count == 0) Check(AdsSetEmpty(order_, def.number));
    } else if (def.type == kAdsString) {
      Check(AdsSetField(order_, def.number, place));
    } else {
      Check(AdsSetFieldRaw(order_, def.number, place));
    }
  }
  std::string key;
  Check(AdsBuildRawKey(order_, key));
  return key;
}

bool TAdsDataSet::SetCursorRange() {
  if (scoped_) Raise("Cannot set range on table when there is an active scope.");
  const auto same = [](const TAdsKeyBuffer& a, const TAdsKeyBuffer& b) {
    return a.modified == b.modified && a.exclusive == b.exclusive && a.field_count == b.field_count &&
           a.lengths == b.lengths && a.record.image == b.record.image;
  };
  if (same(keys_[kRangeStart], keys_[kCurrentStart]) && same(keys_[kRangeEnd], keys_[kCurrentEnd])) return false;
  const auto set_end = [&](KeyBuffer wanted, KeyBuffer current, int which, int step) {
    if (keys_[wanted].modified) {
      std::string key = BuildKey(keys_[wanted]);
      if (keys_[wanted].exclusive) Check(AdsStepIndexKey(order_, key, step));
      Check(AdsSetScope(order_, which, key, kAdsRawKey));
    } else if (keys_[current].modified) {
      Check(AdsClearScope(order_, which));
    }
    keys_[current] = keys_[wanted];
  };
  set_end(kRangeStart, kCurrentStart, kAdsTop, 1);
  set_end(kRangeEnd, kCurrentEnd, kAdsBottom, -1);
  return true;
}

void TAdsDataSet::ApplyRange() {
  CheckBrowseMode();
  if (SetCursorRange()) First();
}

bool TAdsDataSet::ResetCursorRange() {
  if (scoped_) return true;
  if (!keys_[kCurrentStart].modified && !keys_[kCurrentEnd].modified) return false;
  Check(AdsClearAllScopes(table_));
  bool at_bof = false, at_eof = false;
  Check(AdsAtBOF(table_, at_bof));
  Check(AdsAtEOF(table_, at_eof));
  if (at_bof && at_eof) Check(AdsGotoTop(table_));
  InitKeyBuffer(keys_[kCurrentStart]);
  InitKeyBuffer(keys_[kCurrentEnd]);
  return true;
}

void TAdsDataSet::CancelRange() {
  CheckBrowseMode();
  UpdateCursorPos();
  if (ResetCursorRange()) Resync();
}

void TAdsDataSet::EditRange(KeyBuffer which, bool exclusive) {
  CheckBrowseMode();
  keys_[kSaved] = keys_[which];
  key_ = &keys_[which];
  InitKeyBuffer(*key_);
  key_->exclusive = exclusive;
  SetState(TDataSetState::SetKey);
  DataEvent(TDataEvent::DataSetChange);
}

void TAdsDataSet::EndKeyEdit(bool commit) {
  if (commit)
    key_->modified = Modified();
  else
    *key_ = keys_[kSaved];
  key_ = nullptr;
  SetState(TDataSetState::Browse);
  DataEvent(TDataEvent::DataSetChange);
}

void TAdsDataSet::Post() {
  if (State() != TDataSetState::SetKey) return TDataSet::Post();
  UpdateRecord();
  EndKeyEdit(true);
}

void TAdsDataSet::Cancel() {
  if (State() != TDataSetState::SetKey) return TDataSet::Cancel();
  EndKeyEdit(false);
}

// ---- Master and detail ----

void TAdsDataSet::SetMasterSource(TDataSource* source) {
  if (source && source->IsLinkedTo(this)) Raise("Circular Data Link");
  master_.SetDataSource(source);
  if (!source) master_.SetFieldNames({});
}

// The detail shows the records whose index fields equal the master's fields.
void TAdsDataSet::MasterChanged() {
  CheckBrowseMode();
  {
    TempState state(*this, TDataSetState::SetKey);
    key_ = &keys_[kRangeStart];
    InitKeyBuffer(*key_);
    key_->modified = true;
    const std::vector<TField*>& masters = master_.Fields();
    for (size_t i = 0; i < masters.size(); ++i) {
      if (TField* const own = GetSegmentField(static_cast<int>(i))) own->SetValue(masters[i]->GetValue());
    }
    key_->field_count = static_cast<int>(masters.size());
    keys_[kRangeEnd] = keys_[kRangeStart];
    key_ = nullptr;
  }
  ApplyRange();
}

}  // namespace quillbox
