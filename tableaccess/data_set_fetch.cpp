#include <algorithm>
#include <cstring>
#include <utility>

#include "tableaccess/data_set.h"

namespace quillbox {

TGetResult TAdsDataSet::GetRecord(TRecordBuffer& target, TGetMode mode, bool) {
  if (!table_ || State() == TDataSetState::Insert) return TGetResult::Error;
  auto& buffer = static_cast<TAdsRecordBuffer&>(target);
  const int step = mode == TGetMode::Prior ? -1 : 1;
  if (mode != TGetMode::Current) Check(AdsSkip(order_, step));
  for (;; Check(AdsSkip(order_, step))) {
    bool outside = false;
    if (mode != TGetMode::Prior) {
      Check(AdsAtEOF(table_, outside));
      if (outside) return TGetResult::End;
    }
    if (mode != TGetMode::Next) {
      Check(AdsAtBOF(table_, outside));
      if (outside) return TGetResult::Begin;
    }
    // A skip has passed over hidden records already.
    if (mode == TGetMode::Current && !IsVisible()) return TGetResult::Error;
    Check(AdsGetRecord(table_, buffer.image));
    Check(AdsGetBookmark60(order_, buffer.record));
    for (const int place : blob_fields_) {
      bool empty = true;
      Check(AdsIsEmpty(table_, ace_fields_[place].number, empty));
      std::memset(buffer.image.data() + ace_fields_[place].offset, empty ? 0 : 0xFF, 4);
    }
    ResetBlobs(buffer);
    const bool filtering = GetFiltered() && GetOnFilterRecord();
    if (!filtering || options_.AdsCalcFieldsBeforeFilter) CalculateFields(buffer);
    if (!filtering) break;
    if (AcceptRecord(buffer)) {
      if (!options_.AdsCalcFieldsBeforeFilter) CalculateFields(buffer);
      break;
    }
  }
  buffer.appended = false;
  buffer.rec_no = static_cast<int>(Sequenced && ActiveIndexHandle() ? GetCurrentRecNo() : buffer.record);
  return TGetResult::Ok;
}

bool TAdsDataSet::IsVisible() const {
  bool visible = false;
  const std::uint32_t code = AdsIsRecordVisible(order_, visible);
  if (code != kAdsNoCurrentRecord) Check(code);
  return code == kAdsOk && visible;
}

bool TAdsDataSet::AcceptRecord(TAdsRecordBuffer& buffer) {
  TempState state(*this, TDataSetState::Filter);
  TAdsRecordBuffer* const outer = std::exchange(filter_buffer_, &buffer);
  bool accept = true;
  try {
    GetOnFilterRecord()(this, accept);
  } catch (...) {
    filter_buffer_ = outer;
    if (!OnException) throw;
    InternalHandleException();
  }
  filter_buffer_ = outer;
  return accept;
}

// ---- Numbers and counts ----

std::uint32_t TAdsDataSet::GetCurrentRecNo() {
  std::uint32_t number = 0;
  if (SequencedLevel == slExact) {
    Check(AdsGetKeyNum(order_, kAdsRespectFilters, number));
    return number;
  }
  double position = 0;
  Check(AdsGetRecordCount(table_, kAdsIgnoreFilters, number));
  const std::uint32_t code = AdsGetRelKeyPos(order_, position);
  if (code != kAdsNoRelativePosition) Check(code);
  return static_cast<std::uint32_t>(number * position);
}

int TAdsDataSet::GetRecordNumber() {
  if (State() == TDataSetState::CalcFields)
    return static_cast<int>(static_cast<TAdsRecordBuffer*>(CalcBuffer())->record);
  return IsEmpty() ? -1 : static_cast<TAdsRecordBuffer&>(ActiveBuffer()).rec_no;
}

void TAdsDataSet::SetRecordNumber(int number) {
  if (ActiveIndexHandle()) {
    std::uint32_t count = 0;
    Check(AdsGetRecordCount(table_, kAdsIgnoreFilters, count));
    Check(AdsSetRelKeyPos(order_, count == 0 ? 0 : std::min(1.0, static_cast<double>(number) / count)));
  } else if (GetFiltered()) {
    Check(AdsGotoTop(table_));
    Check(AdsSkip(table_, number - 1));
  } else {
    Check(AdsGotoRecord(table_, number));
  }
}

int TAdsDataSet::CountingMode() const {
  if (options_.AdsFilterOptions == RESPECT_WHEN_COUNTING) return kAdsRespectFilters;
  return options_.AdsScopeOptions == RESPECT_SCOPES_WHEN_COUNTING ? kAdsRespectScopes : kAdsIgnoreFilters;
}

TAdsHandle TAdsDataSet::CountingHandle(int mode) const {
  if (mode != kAdsRespectFilters || !ActiveIndexHandle()) return order_;
  std::string condition;
  std::uint32_t flags = 0;
  Check(AdsGetIndexCondition(order_, condition));
  if (image_type_ != kAdsAdt) Check(AdsGetIndexFlags(order_, flags));
  return condition.empty() && !HasActiveScope() && (flags & kAdsUnique) == 0 ? table_ : order_;
}

int TAdsDataSet::GetRecordCount() {
  const int mode = CountingMode();
  std::uint32_t count = 0;
  Check(AdsGetRecordCount(CountingHandle(mode), mode + (options_.AdsFreshRecordCount ? kAdsFreshCount : 0), count));
  return static_cast<int>(count);
}

// ---- Positions ----

void TAdsDataSet::InternalLast() {
  Check(AdsGotoBottom(order_));
  Check(AdsSkip(order_, 1));
}

void TAdsDataSet::InternalRefresh() {
  const std::uint32_t code = AdsRefreshRecord(table_);
  if (code != kAdsNoCurrentRecord) Check(code);
}

namespace {

TAdsBookmark RecordOf(const TBookmark& bookmark) {
  TAdsBookmark record = 0;
  if (bookmark.size() >= sizeof record) std::memcpy(&record, bookmark.data(), sizeof record);
  return record;
}

}  // namespace

TBookmark TAdsDataSet::GetBookmarkData(const TRecordBuffer& buffer) const {
  const TAdsBookmark record = static_cast<const TAdsRecordBuffer&>(buffer).record;
  return {reinterpret_cast<const char*>(&record), sizeof record};
}

void TAdsDataSet::InternalGotoBookmark(const TBookmark& bookmark) {
  if (State() == TDataSetState::Insert) return;
  const std::uint32_t code = AdsGotoBookmark(table_, RecordOf(bookmark));
  if (code != kAdsRecordUnreachable) Check(code);
}

void TAdsDataSet::InternalSetToRecord(TRecordBuffer& buffer) { InternalGotoBookmark(GetBookmarkData(buffer)); }

bool TAdsDataSet::BookmarkValid(const TBookmark& bookmark) {
  if (!table_ || bookmark.empty()) return false;
  CursorMoved();
  bool at_end = false, deleted = false, shown = true;
  if (AdsGotoBookmark(table_, RecordOf(bookmark)) != kAdsOk) return false;
  Check(AdsAtEOF(table_, at_end));
  if (at_end) return false;
  if (image_type_ != kAdsAdt) Check(AdsIsRecordDeleted(table_, deleted));
  if (deleted) Check(AdsGetDeleted(shown));
  return shown;
}

int TAdsDataSet::CompareBookmarks(const TBookmark& a, const TBookmark& b) {
  if (a.empty() || b.empty()) return static_cast<int>(a.empty()) - static_cast<int>(b.empty());
  int result = 0;
  Check(AdsCompareBookmarks(order_, RecordOf(a), RecordOf(b), result));
  return result;
}

bool TAdsDataSet::GetCurrentRecord(std::string& image) {
  if (IsEmpty() || State() == TDataSetState::Insert) return false;
  UpdateCursorPos();
  const auto& buffer = static_cast<TAdsRecordBuffer&>(ActiveBuffer());
  image.assign(buffer.image.begin(), buffer.image.end());
  return true;
}

TAdsBookmark TAdsDataSet::SyncCursor() {
  CheckActive();
  if (State() == TDataSetState::CalcFields) return 0;
  TAdsBookmark before = 0;
  const std::uint32_t asked = AdsGetBookmark(table_, before);
  if (asked != kAdsNoCurrentRecord) Check(asked);
  const TAdsBookmark wanted = IsEmpty() ? 0 : static_cast<TAdsRecordBuffer&>(ActiveBuffer()).record;
  if (asked == kAdsOk && before == wanted) return before;
  const std::uint32_t code = AdsGotoRecord(table_, wanted);
  CursorMoved();
  if (code == kAdsRecordUnreachable) {
    bool at_bof = false, at_eof = false;
    AdsAtBOF(table_, at_bof);
    AdsAtEOF(table_, at_eof);
    if (at_bof && at_eof) return before;
  }
  Check(code);
  return before;
}

bool TAdsDataSet::FindRecord(bool restart, bool forward) {
  CheckBrowseMode();
  Fire(BeforeScroll);
  SetFound(false);
  UpdateCursorPos();
  CursorMoved();
  const bool filter_for_this = !GetFiltered();
  if (filter_for_this) ActivateFilter();
  try {
    if (restart)
      Check(forward ? AdsGotoTop(order_) : AdsGotoBottom(order_));
    else
      Check(AdsSkip(order_, forward ? 1 : -1));
    bool outside = false;
    Check(forward ? AdsAtEOF(table_, outside) : AdsAtBOF(table_, outside));
    if (!outside) {
      Resync(true);
      SetFound(true);
    }
  } catch (...) {
    if (filter_for_this) DeactivateFilter();
    throw;
  }
  if (filter_for_this) DeactivateFilter();
  if (Found()) Fire(AfterScroll);
  return Found();
}

}  // namespace quillbox
