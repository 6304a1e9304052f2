#pragma once

#include "platform/base/object.h"

namespace quillbox {

class TAdsDataSet;

enum TAdsTableTypes { ttAdsCDX, ttAdsNTX, ttAdsADT, ttAdsDefault };
enum class TAdsLockTypes { Proprietary, Compatible };
enum class TAdsCharTypes { ANSI, OEM };
enum TAdsRespectFilters { IGNORE_WHEN_COUNTING, RESPECT_WHEN_COUNTING };
enum TAdsRespectScopes { IGNORE_SCOPES_WHEN_COUNTING, RESPECT_SCOPES_WHEN_COUNTING };
enum TAdsRecordCacheTypes { rcNone, rcStandard, rcAggressive };
enum TAdsAOFTypes { atDynamic, atKeySet, atFixed };
enum TSequencedLevels { slStandard, slExact };
enum TAdsIndexCollationMismatch { icmError, icmIgnore, icmReindex };

constexpr int EngineType(TAdsTableTypes type) { return type == ttAdsNTX ? 1 : type == ttAdsCDX ? 2 : 3; }

// How a data set opens its table, counts and filters.
class TAdsTableOptions : public TPersistent {
 public:
  explicit TAdsTableOptions(TAdsDataSet& owner) : owner_(owner) {}
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;

  // These three count when the table opens, and are refused on an open one.
  TAdsLockTypes GetAdsLockType() const { return lock_type_; }
  void SetAdsLockType(TAdsLockTypes value);
  TAdsCharTypes GetAdsCharType() const { return char_type_; }
  void SetAdsCharType(TAdsCharTypes value);
  bool GetAdsRightsCheck() const { return rights_check_; }
  void SetAdsRightsCheck(bool value);

  bool GetAdsOptimizedFilters() const { return optimized_filters_; }
  void SetAdsOptimizedFilters(bool value);
  TAdsRecordCacheTypes GetAdsRecordCache() const { return record_cache_; }
  void SetAdsRecordCache(TAdsRecordCacheTypes value);

  TAdsRespectFilters AdsFilterOptions = IGNORE_WHEN_COUNTING;
  TAdsRespectScopes AdsScopeOptions = IGNORE_SCOPES_WHEN_COUNTING;
  TAdsAOFTypes AdsAOFType = atDynamic;
  int AdsIndexPageSize = 512;  // of new indexes; follows the table's first one when it opens
  bool AdsFreshRecordCount = false;
  bool AdsAOFResolveImmediate = false;
  bool AdsAutoKeyFieldCount = false;
  bool AdsCalcFieldsBeforeFilter = false;  // the filter handler sees calculated fields

 private:
  void CheckClosed() const;  // "Table must not be Active."
  TAdsDataSet& owner_;
  TAdsLockTypes lock_type_ = TAdsLockTypes::Proprietary;
  TAdsCharTypes char_type_ = TAdsCharTypes::ANSI;
  TAdsRecordCacheTypes record_cache_ = rcStandard;
  bool rights_check_ = true;
  bool optimized_filters_ = true;
};

}  // namespace quillbox
