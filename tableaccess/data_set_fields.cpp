#include "platform/base/numbers.h"
#include "tableaccess/data_set.h"

namespace quillbox {
namespace {

bool IsEditState(TDataSetState state) { return state == TDataSetState::Edit || state == TDataSetState::Insert; }

}  // namespace

TAdsRecordBuffer* TAdsDataSet::StateBuffer() const {
  switch (State()) {
    case TDataSetState::Browse:
      if (IsEmpty()) return nullptr;
      [[fallthrough]];
    case TDataSetState::Edit:
    case TDataSetState::Insert:
    case TDataSetState::NewValue: return static_cast<TAdsRecordBuffer*>(&ActiveBuffer());
    case TDataSetState::SetKey: return key_ ? &key_->record : nullptr;
    case TDataSetState::CalcFields: return static_cast<TAdsRecordBuffer*>(CalcBuffer());
    case TDataSetState::Filter: return filter_buffer_;
    case TDataSetState::OldValue:
      return old_values_.image.empty() ? nullptr : const_cast<TAdsRecordBuffer*>(&old_values_);
    default: return nullptr;
  }
}

void TAdsDataSet::ResetBlobs(TAdsRecordBuffer& buffer) const {
  for (TAdsBlobCache& blob : buffer.blobs) blob.Reset();
}

TAdsBlobCache* TAdsDataSet::BlobCache(const TField& field, bool force) {
  TAdsRecordBuffer* const buffer = StateBuffer();
  const int place = field.FieldNo() > 0 ? ace_fields_[field.FieldNo() - 1].blob : -1;
  if (place < 0) Raise("Invalid blob open on non-blob field.");
  if (!buffer || buffer->blobs.empty()) return nullptr;
  TAdsBlobCache& cache = buffer->blobs[place];
  if (cache.Load(table_, field.FieldNo(), force && !cache.GetModified(), buffer->record)) CursorMoved();
  return &cache;
}

std::unique_ptr<TStream> TAdsDataSet::CreateBlobStream(TBlobField& field, FileMode mode) {
  if (mode != FileMode::Read && !IsEditState(State())) {
    Raise("Table must be in Edit or Insert state to open blob stream in Write Mode.");
  }
  return std::make_unique<TAdsBlobStream>(*this, field, mode);
}

bool TAdsDataSet::GetFieldData(const TField& field, FieldData* data) {
  TAdsRecordBuffer* const buffer = StateBuffer();
  if (!buffer) return false;
  if (field.FieldNo() < 0) return GetCalculated(*buffer, field, data);
  if (field.FieldNo() == 0) return false;
  const TACEFieldDef& def = ace_fields_[field.FieldNo() - 1];
  if (def.blob < 0) return DecodeFieldValue(def, buffer->image.data(), image_type_, data);

  const bool changed = !buffer->blobs.empty() && buffer->blobs[def.blob].GetModified();
  if (changed ? buffer->blobs[def.blob].Data().empty() : IsFieldEmptyRaw(def, buffer->image.data(), image_type_)) {
    return false;
  }
  if (!data) return true;
  const TAdsBlobCache* const cache = BlobCache(field, false);
  if (cache) data->text = cache->Data();
  return true;
}

void TAdsDataSet::SetFieldData(TField& field, const FieldData* data) {
  const TDataSetState state = State();
  TAdsRecordBuffer* const buffer = StateBuffer();
  if (!buffer || state == TDataSetState::Browse || state == TDataSetState::OldValue)
    Raise("Dataset not in edit mode");
  const bool quiet =
      state == TDataSetState::CalcFields || state == TDataSetState::Filter || state == TDataSetState::NewValue;
  if (field.FieldNo() <= 0) {
    if (state == TDataSetState::SetKey) {
      DatabaseError(Format("Field '%s' is not indexed and cannot be modified", {field.GetDisplayLabel()}), this);
    }
    SetCalculated(*buffer, field, data);
  } else {
    if (state == TDataSetState::CalcFields) Raise("Dataset not in edit mode");
    if (field.ReadOnly && state != TDataSetState::SetKey && state != TDataSetState::Filter) {
      DatabaseError(Format("Field '%s' cannot be modified", {field.GetDisplayLabel()}), this);
    }
    TACEFieldDef& def = ace_fields_[field.FieldNo() - 1];
    if (IsEditState(state)) {
      field.Validate(data);
      const bool editing = state == TDataSetState::Edit;
      if ((def.permissions & (editing ? 2 : 4)) == 0) {
        Check(AdsSetLastError(kAdsPermission, (editing ? "Update" : "Insert") +
                                                  (" permission not granted on this field: " + def.name + ".")));
      }
    }
    EncodeFieldValue(def, data, image_type_, buffer->image.data(), this);
    def.modified = true;
    if (state == TDataSetState::SetKey) {
      key_->lengths[def.number - 1] =
          data && field.DataType() == ftString ? static_cast<int>(data->text.size()) : 1;
    }
  }
  if (!quiet) DataEvent(TDataEvent::FieldChange, &field);
}

}  // namespace quillbox
