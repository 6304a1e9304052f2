#include "tableaccess/table_options.h"

#include "platform/base/properties.h"
#include "tableaccess/data_set.h"

namespace quillbox {

const ClassInfo& TAdsTableOptions::Info() {
  using T = TAdsTableOptions;
  static const ClassInfo info =
      ClassTable<T>("TAdsTableOptions", TPersistent::Info())
          .Enumeration("AdsLockType", {"Proprietary", "Compatible"}, &T::GetAdsLockType, &T::SetAdsLockType, 0)
          .Enumeration("AdsCharType", {"ANSI", "OEM"}, &T::GetAdsCharType, &T::SetAdsCharType, 0)
          .Property("AdsRightsCheck", &T::GetAdsRightsCheck, &T::SetAdsRightsCheck, true)
          .Property("AdsOptimizedFilters", &T::GetAdsOptimizedFilters, &T::SetAdsOptimizedFilters, true)
          .Enumeration("AdsRecordCache", {"rcNone", "rcStandard", "rcAggressive"}, &T::GetAdsRecordCache,
                       &T::SetAdsRecordCache, rcStandard)
          .Enumeration("AdsFilterOptions", {"IGNORE_WHEN_COUNTING", "RESPECT_WHEN_COUNTING"}, &T::AdsFilterOptions,
                       IGNORE_WHEN_COUNTING)
          .Enumeration("AdsScopeOptions", {"IGNORE_SCOPES_WHEN_COUNTING", "RESPECT_SCOPES_WHEN_COUNTING"},
                       &T::AdsScopeOptions, IGNORE_SCOPES_WHEN_COUNTING)
          .Enumeration("AdsAOFType", {"atDynamic", "atKeySet", "atFixed"}, &T::AdsAOFType, atDynamic)
          .Field("AdsIndexPageSize", &T::AdsIndexPageSize, std::int64_t{512})
          .Field("AdsFreshRecordCount", &T::AdsFreshRecordCount, false)
          .Field("AdsAOFResolveImmediate", &T::AdsAOFResolveImmediate, false)
          .Field("AdsAutoKeyFieldCount", &T::AdsAutoKeyFieldCount, false)
          .Field("AdsCalcFieldsBeforeFilter", &T::AdsCalcFieldsBeforeFilter, false);
  return info;
}
const ClassInfo& TAdsTableOptions::Class() const { return Info(); }

void TAdsTableOptions::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TAdsTableOptions*>(&source);
  if (!other) return TPersistent::Assign(source);
  SetAdsLockType(other->lock_type_);
  SetAdsCharType(other->char_type_);
  SetAdsRightsCheck(other->rights_check_);
  SetAdsOptimizedFilters(other->optimized_filters_);
  SetAdsRecordCache(other->record_cache_);
  AdsFilterOptions = other->AdsFilterOptions;
  AdsScopeOptions = other->AdsScopeOptions;
  AdsAOFType = other->AdsAOFType;
  AdsIndexPageSize = other->AdsIndexPageSize;
  AdsFreshRecordCount = other->AdsFreshRecordCount;
  AdsAOFResolveImmediate = other->AdsAOFResolveImmediate;
  AdsAutoKeyFieldCount = other->AdsAutoKeyFieldCount;
  AdsCalcFieldsBeforeFilter = other->AdsCalcFieldsBeforeFilter;
}

void TAdsTableOptions::CheckClosed() const {
  if (owner_.Handle()) RaiseLayerError(&owner_, "Table must not be Active.");
}

void TAdsTableOptions::SetAdsLockType(TAdsLockTypes value) {
  if (value == lock_type_) return;
  CheckClosed();
  lock_type_ = value;
}

void TAdsTableOptions::SetAdsCharType(TAdsCharTypes value) {
  if (value == char_type_) return;
  CheckClosed();
  char_type_ = value;
}

void TAdsTableOptions::SetAdsRightsCheck(bool value) {
  if (value == rights_check_) return;
  CheckClosed();
  rights_check_ = value;
}

void TAdsTableOptions::SetAdsRecordCache(TAdsRecordCacheTypes value) {
  record_cache_ = value;
  const int records = value == rcNone ? 0 : value == rcAggressive ? 100 : 10;
  if (owner_.Handle()) CheckAceError(&owner_, AdsCacheRecords(owner_.Handle(), records));
}

void TAdsTableOptions::SetAdsOptimizedFilters(bool value) {
  if (value == optimized_filters_) return;
  if (!owner_.GetActive() || !owner_.GetFiltered() || owner_.Loading()) {
    optimized_filters_ = value;
    return;
  }
  owner_.DeactivateFilter();
  optimized_filters_ = value;
  try {
    owner_.ActivateFilter();
    owner_.First();
  } catch (...) {
    optimized_filters_ = !value;
    throw;
  }
}

}  // namespace quillbox
