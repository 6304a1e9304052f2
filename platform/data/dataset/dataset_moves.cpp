#include <utility>

#include "platform/data/dataset/dataset.h"

namespace quillbox {

bool TDataSet::Fetch(TGetMode mode) {
  if (!record_) {
    record_ = AllocRecordBuffer();
    spare_ = AllocRecordBuffer();
  }
  if (GetRecord(*spare_, mode, true) != TGetResult::Ok) {
    cursor_at_record_ = false;
    return false;
  }
  std::swap(record_, spare_);
  has_record_ = cursor_at_record_ = true;
  return true;
}

void TDataSet::ReleaseBuffers() {
  record_.reset();
  spare_.reset();
  has_record_ = cursor_at_record_ = false;
  bof_ = eof_ = true;
}

void TDataSet::ClearRecord() {
  has_record_ = cursor_at_record_ = false;
  bof_ = eof_ = true;
}

void TDataSet::UpdateCursorPos() {
  if (cursor_at_record_ || !has_record_ || state_ == TDataSetState::Insert) return;
  InternalSetToRecord(*record_);
  cursor_at_record_ = true;
}

void TDataSet::Resync(bool exact) {
  if (!GetActive()) return;
  bof_ = eof_ = false;
  if (!Fetch(TGetMode::Current)) {
    if (exact) DatabaseError("Record not found", this);
    if (!Fetch(TGetMode::Next) && !Fetch(TGetMode::Prior)) ClearRecord();
  }
  DataEvent(TDataEvent::DataSetChange);
}

void TDataSet::First() {
  CheckBrowseMode();
  Fire(BeforeScroll);
  InternalFirst();
  has_record_ = false;
  eof_ = !Fetch(TGetMode::Next);
  bof_ = true;
  DataEvent(TDataEvent::DataSetChange);
  Fire(AfterScroll);
}

void TDataSet::Last() {
  CheckBrowseMode();
  Fire(BeforeScroll);
  InternalLast();
  has_record_ = false;
  bof_ = !Fetch(TGetMode::Prior);
  eof_ = true;
  DataEvent(TDataEvent::DataSetChange);
  Fire(AfterScroll);
}

int TDataSet::MoveBy(int distance) {
  CheckBrowseMode();
  if (distance == 0 || (distance > 0 ? eof_ : bof_)) return 0;
  Fire(BeforeScroll);
  const int step = distance > 0 ? 1 : -1;
  const TGetMode mode = distance > 0 ? TGetMode::Next : TGetMode::Prior;
  bof_ = eof_ = false;
  int moved = 0;
  while (moved != distance) {
    UpdateCursorPos();
    if (!Fetch(mode)) {
      (distance > 0 ? eof_ : bof_) = true;
      break;
    }
    moved += step;
  }
  DataEvent(TDataEvent::DataSetScroll);
  Fire(AfterScroll);
  return moved;
}

int TDataSet::RecordCount() {
  CheckActive();
  return GetRecordCount();
}

int TDataSet::GetRecNo() {
  CheckActive();
  return GetRecordNumber();
}

void TDataSet::SetRecNo(int number) {
  CheckBrowseMode();
  Fire(BeforeScroll);
  SetRecordNumber(number);
  Resync();
  Fire(AfterScroll);
}

void TDataSet::Refresh() {
  CheckBrowseMode();
  UpdateCursorPos();
  InternalRefresh();
  Resync();
}

TBookmark TDataSet::GetBookmark() const {
  return has_record_ && state_ != TDataSetState::Insert ? GetBookmarkData(*record_) : TBookmark();
}

void TDataSet::GotoBookmark(const TBookmark& bookmark) {
  if (bookmark.empty()) return;
  CheckBrowseMode();
  Fire(BeforeScroll);
  InternalGotoBookmark(bookmark);
  Resync(true);
  Fire(AfterScroll);
}

bool TDataSet::Locate(std::string_view, const std::vector<Variant>&, unsigned) { return false; }

std::vector<Variant> TDataSet::Lookup(std::string_view, const std::vector<Variant>&, std::string_view) {
  return {};
}

}  // namespace quillbox
