#include <algorithm>
#include <utility>

#include "platform/base/collation.h"
#include "platform/base/text_tools.h"
#include "tableaccess/data_set.h"
#include "tableaccess/filter_text.h"

namespace quillbox {

// ---- The filter of the data set ----

void TAdsDataSet::SetFilterText(const std::string& text) {
  StoreFilterText(text);
  if (GetActive() && GetFiltered()) SetFiltered(true);
}

void TAdsDataSet::SetFiltered(bool filtered) {
  if (GetActive()) CheckBrowseMode();
  if (table_) filtered ? ActivateFilter() : DeactivateFilter();
  StoreFiltered(filtered);
  if (GetActive()) First();
}

int TAdsDataSet::AOFOptions() const {
  static constexpr int kTypes[] = {0, 4, 8};
  return kTypes[options_.AdsAOFType] + (options_.AdsAOFResolveImmediate ? 1 : 2);
}

void TAdsDataSet::ActivateFilter() {
  if (GetFilter().empty()) return DeactivateFilter();
  const FilterText filter = PrepareFilterText(GetFilter());
  Check(AdsSetExact22(table_, filter.exact));
  Check(options_.GetAdsOptimizedFilters() ? AdsSetAOF(table_, filter.text, AOFOptions())
                                          : AdsSetFilter(table_, filter.text));
}

void TAdsDataSet::DeactivateFilter() {
  const std::uint32_t code = options_.GetAdsOptimizedFilters() ? AdsClearAOF(table_) : AdsClearFilter(table_);
  if (code != kAdsNoFilter) Check(code);
}

// ---- Finding a record by values ----

namespace {

// Orders that leave records out cannot tell that there is none.
bool HoldsEveryRecord(TAdsHandle order) {
  std::string text;
  bool limited = false;
  if (AdsGetScope(order, kAdsTop, text) == kAdsOk || AdsGetScope(order, kAdsBottom, text) == kAdsOk) return false;
  if (AdsGetIndexCondition(order, text) != kAdsOk || !text.empty()) return false;
  if (AdsIsIndexUnique(order, limited) != kAdsOk || limited) return false;
  const std::uint32_t code = AdsIsIndexCustom(order, limited);
  return code == kAdsCustomUnknown || (code == kAdsOk && !limited);
}

}  // namespace

TAdsHandle TAdsDataSet::SeekableIndex(std::string_view key_fields, std::string& last_segment) {
  const TAdsHandle active = ActiveIndexHandle();
  if (active && !HoldsEveryRecord(active)) {
    const auto match = KeyFieldsMatchIndex(ActiveIndexFields(), key_fields);
    if (!match) return 0;
    last_segment = *match;
    return active;
  }
  for (const TIndexDef& def : IndexDefs()) {
    const auto match = KeyFieldsMatchIndex(def.fields, key_fields);
    TAdsHandle order = 0;
    if (!match || AdsGetIndexHandle(table_, def.name, order) != kAdsOk || !HoldsEveryRecord(order)) continue;
    last_segment = *match;
    return order;
  }
  return 0;
}

// `partial_field`: the text field that need only begin with its value.
bool TAdsDataSet::SeekRecord(TAdsHandle index, const std::vector<TField*>& fields,
                             const std::string& partial_field) {
  Check(AdsInitRawKey(index));
  for (const TField* field : fields) {
    const TACEFieldDef& def = ace_fields_[field->FieldNo() - 1];
    std::string_view place(filter_buffer_->image.data() + def.offset, def.length);
    if (def.type != kAdsString) {
      Check(AdsSetFieldRaw(index, def.number, place));
      continue;
    }
    if (AnsiSameText(def.name, partial_field)) place = TrimmedRight(place);
    Check(AdsSetField(index, def.number, place));
  }
  std::string key;
  bool found = false;
  Check(AdsBuildRawKey(index, key));
  Check(AdsSeek(index, key, kAdsRawKey, true, found));
  return found;
}

bool TAdsDataSet::FilterForRecord(const std::vector<TField*>& fields, unsigned options) {
  std::string condition;
  for (const TField* field : fields) {
    const TACEFieldDef& def = ace_fields_[field->FieldNo() - 1];
    FieldData data;
    const bool present = GetFieldData(*field, &data);
    condition +=
        (condition.empty() ? "" : " AND ") +
        FieldCondition(def, present ? &data : nullptr, !(options & loPartialKey), options & loCaseInsensitive);
  }
  std::string current;
  const std::uint32_t code = AdsGetAOF(table_, current);
  if (code != kAdsNoFilter) Check(code);
  const auto restore = [&] { current.empty() ? AdsClearAOF(table_) : AdsSetAOF(table_, current, AOFOptions()); };
  const auto record = AllocRecordBuffer();
  bool found = false;
  try {
    Check(AdsSetAOF(table_, current.empty() ? condition : condition + " AND (" + current + ")", 2));
    Check(AdsGotoTop(order_));
    // The first of them that the program's own handler accepts.
    found = GetRecord(*record, TGetMode::Current, true) == TGetResult::Ok;
  } catch (...) {
    restore();
    throw;
  }
  restore();
  return found;
}

bool TAdsDataSet::LocateRecord(std::string_view key_fields, const std::vector<Variant>& values, unsigned options) {
  CheckBrowseMode();
  TAdsBookmark before = 0;
  const bool had_record = AdsGetBookmark(table_, before) == kAdsOk;
  const std::vector<TField*> fields = FieldList(key_fields);
  for (const TField* field : fields) {
    if (field->FieldNo() <= 0 || field->IsBlob()) Raise("Cannot search in field '" + field->GetFieldName() + "'");
  }

  TempState state(*this, TDataSetState::Filter);
  const auto wanted = AllocRecordBuffer();
  InternalInitRecord(*wanted);
  TAdsRecordBuffer* const outer = std::exchange(filter_buffer_, static_cast<TAdsRecordBuffer*>(wanted.get()));
  bool found = false;
  try {
    for (size_t i = 0; i < fields.size(); ++i) fields[i]->SetValue(i < values.size() ? values[i] : Variant());
    std::string last_segment;
    const TAdsHandle index = (options & loCaseInsensitive) || (GetFiltered() && GetOnFilterRecord())
                                 ? 0
                                 : SeekableIndex(key_fields, last_segment);
    if (index) {
      found = SeekRecord(index, fields, options & loPartialKey ? last_segment : std::string());
      // The index may know a record that the filter or the active order hides.
      if (found && !IsVisible()) found = FilterForRecord(fields, options);
    } else {
      found = FilterForRecord(fields, options);
    }
  } catch (...) {
    filter_buffer_ = outer;
    CursorMoved();
    throw;
  }
  filter_buffer_ = outer;
  if (!found && had_record) Check(AdsGotoBookmark(table_, before));
  return found;
}

bool TAdsDataSet::Locate(std::string_view key_fields, const std::vector<Variant>& values, unsigned options) {
  Fire(BeforeScroll);
  if (!LocateRecord(key_fields, values, options)) return false;
  Resync(true);
  Fire(AfterScroll);
  return true;
}

std::vector<Variant> TAdsDataSet::Lookup(std::string_view key_fields, const std::vector<Variant>& values,
                                         std::string_view result_fields) {
  std::vector<Variant> results;
  if (std::all_of(values.begin(), values.end(), [](const Variant& value) { return IsNull(value); })) return results;
  if (LocateRecord(key_fields, values, loNone)) {
    const auto record = AllocRecordBuffer();
    if (GetRecord(*record, TGetMode::Current, true) == TGetResult::Ok) {
      TempState state(*this, TDataSetState::Filter);
      TAdsRecordBuffer* const outer = std::exchange(filter_buffer_, static_cast<TAdsRecordBuffer*>(record.get()));
      for (const TField* field : FieldList(result_fields)) results.push_back(field->GetValue());
      filter_buffer_ = outer;
    }
  }
  CursorMoved();
  return results;
}

}  // namespace quillbox
