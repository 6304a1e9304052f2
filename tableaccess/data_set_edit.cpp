#include <cmath>
#include <cstring>

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"
#include "tableaccess/data_set.h"

namespace quillbox {

// ---- New records ----

void TAdsDataSet::InternalInitRecord(TRecordBuffer& target) {
  auto& buffer = static_cast<TAdsRecordBuffer&>(target);
  Check(AdsClearRecordBuffer(table_, buffer.image));
  buffer.record = 0;
  buffer.rec_no = -1;
  buffer.appended = false;
  ResetBlobs(buffer);
  for (TACEFieldDef& def : ace_fields_) {
    def.modified = false;
    if (def.type == kAdsAutoInc) std::memset(buffer.image.data() + def.offset, 0xFF, def.length);
  }
  for (int i = 0; i < FieldCount(); ++i) {
    const TField& field = Fields(i);
    if (field.FieldNo() > 0 && !field.DefaultExpression.empty()) {
      ApplyDefault(ace_fields_[field.FieldNo() - 1], field, buffer);
    }
  }
}

void TAdsDataSet::ApplyDefault(TACEFieldDef& def, const TField& field, TAdsRecordBuffer& buffer) {
  if (IsBlobKind(def.type) || def.type == kAdsAutoInc) return;
  const std::string text(Trimmed(field.DefaultExpression));
  if (text.empty()) return;
  FieldData data;
  switch (def.type) {
    case kAdsLogical: {
      const std::string upper = UpperCase(text);
      data.integer = upper == "TRUE" || upper == "T" || upper == ".T." || upper == "1";
      break;
    }
    case kAdsNumeric:
    case kAdsDouble:
    case kAdsCurrency:
      data.real = StrToFloat(text);
      data.integer = Round(data.real);
      break;
    case kAdsDate:
    case kAdsCompactDate: data.integer = static_cast<std::int64_t>(StrToDate(text)) + kDayOffset; break;
    case kAdsString:
      def.modified = true;
      if (text.size() < 2 || text.front() != '\'' || text.back() != '\'') return;
      data.text = std::string_view(text).substr(1, text.size() - 2);
      break;
    case kAdsInteger:
    case kAdsShortInt: {
      data.integer = StrToInt(text);
      const std::int64_t limit = def.type == kAdsShortInt ? INT16_MAX : INT32_MAX;
      if (std::abs(data.integer) > limit) RaiseLayerError(this, "Numeric out of range:" + text, 0);
      break;
    }
    case kAdsTime: data.integer = std::llround((StrToTime(text)) * kMillisecondsPerDay); break;
    case kAdsTimeStamp: data.real = (StrToDateTime(text) + kDayOffset) * kMillisecondsPerDay; break;
    default: return;
  }
  EncodeFieldValue(def, &data, image_type_, buffer.image.data(), this);
  def.modified = true;
}

void TAdsDataSet::DoOnNewRecord() {
  if ((open_options_ & kAdsMayInsert) == 0) {
    Check(AdsSetLastError(kAdsPermission, "Insert permission not granted on this table."));
  }
  old_values_ = {};
  if (master_.Active()) {
    for (size_t i = 0; i < master_.Fields().size(); ++i) {
      if (TField* const own = GetSegmentField(static_cast<int>(i))) own->SetValue(master_.Fields()[i]->GetValue());
    }
  }
  TDataSet::DoOnNewRecord();
}

// ---- Changing the current one. An exclusive user needs no locks. ----

void TAdsDataSet::LockRecord(std::uint32_t record) {
  if (exclusive_) return;
  const std::uint32_t code = AdsLockRecord(table_, record);
  if (code == kAdsStaticView) {
    RaiseLayerError(this, "This table is based on a static VIEW. Static VIEWs can not be updated.", code);
  }
  Check(code);
}

void TAdsDataSet::UnlockRecord(std::uint32_t record) {
  if (!exclusive_) Check(AdsUnlockRecord(table_, record));
}

void TAdsDataSet::InternalEdit() {
  if ((open_options_ & kAdsMayUpdate) == 0) {
    Check(AdsSetLastError(kAdsPermission, "Update permission not granted on this table."));
  }
  auto& buffer = static_cast<TAdsRecordBuffer&>(ActiveBuffer());
  const std::uint32_t record = buffer.record;
  LockRecord(record);
  if (GetRecord(buffer, TGetMode::Current, true) != TGetResult::Ok || buffer.record != record) {
    UnlockRecord(record);
    CursorMoved();
    DatabaseError("Record not found", this);
  }
  old_values_.image = buffer.image;
  for (TACEFieldDef& def : ace_fields_) def.modified = false;
}

void TAdsDataSet::InternalPost() {
  const bool editing = State() == TDataSetState::Edit;
  if (!editing && State() != TDataSetState::Insert) return;
  auto& buffer = static_cast<TAdsRecordBuffer&>(ActiveBuffer());
  if (editing || buffer.appended) {
    Check(AdsGotoRecord(table_, buffer.record));
  } else {
    Check(AdsAppendRecord(table_));
    buffer.appended = true;
    Check(AdsGetRecordNum(table_, kAdsIgnoreFilters, buffer.record));
  }
  for (auto def = ace_fields_.rbegin(); def != ace_fields_.rend(); ++def) {
    char* const place = buffer.image.data() + def->offset;
    if (def->blob >= 0) {
      TAdsBlobCache& blob = buffer.blobs[def->blob];
      if (!blob.GetModified()) continue;
      std::memset(place, blob.Data().empty() ? 0 : 0xFF, 4);
      blob.Flush(table_, def->number);
    } else if (def->modified && def->type != kAdsAutoInc) {
      const std::string_view bytes(place, def->length);
      if (def->type != kAdsString)
        Check(AdsSetFieldRaw(table_, def->number, bytes));
      else if (bytes.find_first_not_of(' ') == std::string_view::npos)
        Check(AdsSetEmpty(table_, def->number));
      else
        Check(AdsSetField(table_, def->number, bytes));
    }
  }
  Check(AdsWriteRecord(table_));
  if (editing) UnlockRecord(buffer.record);
}

void TAdsDataSet::InternalAddRecord(TRecordBuffer& buffer, bool) {
  if (&buffer != &ActiveBuffer()) Raise("Unexpected error in InternalAddRecord.");
  InternalPost();
}

void TAdsDataSet::InternalDelete() {
  try {
    Check(AdsDeleteRecord(table_));
    Check(AdsWriteRecord(table_));
  } catch (...) {
    AdsCancelUpdate(table_);
    throw;
  }
  bool shown = false;
  Check(AdsGetDeleted(shown));
  if (!shown) Check(AdsSkip(order_, 1));
}

void TAdsDataSet::InternalCancel() {
  const std::uint32_t code = AdsCancelUpdate(table_);
  if (code != kAdsNoCurrentRecord && code != kAdsNothingToCancel) Check(code);
  if (State() == TDataSetState::Edit) return UnlockRecord(static_cast<TAdsRecordBuffer&>(ActiveBuffer()).record);
  if (State() != TDataSetState::Insert) return;
  // Back to the record that the new one had pushed aside.
  if (Eof()) return InternalLast();
  const std::uint32_t moved = AdsGotoBookmark(table_, static_cast<TAdsRecordBuffer&>(SpareBuffer()).record);
  if (moved != kAdsRecordUnreachable) Check(moved);
}

}  // namespace quillbox
