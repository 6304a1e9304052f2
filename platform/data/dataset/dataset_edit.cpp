#include <utility>

#include "platform/data/dataset/dataset.h"

namespace quillbox {

void TDataSet::CheckBrowseMode() {
  CheckActive();
  DataEvent(TDataEvent::CheckBrowseMode);
  if (state_ == TDataSetState::Edit || state_ == TDataSetState::Insert) {
    UpdateRecord();
    modified_ ? Post() : Cancel();
  } else if (state_ == TDataSetState::SetKey) {
    Post();
  }
}

void TDataSet::CheckCanModify() const {
  if (!GetCanModify()) DatabaseError("Cannot modify a read-only dataset", this);
}

void TDataSet::UpdateRecord() {
  if (state_ != TDataSetState::Edit && state_ != TDataSetState::Insert && state_ != TDataSetState::SetKey) {
    DatabaseError("Dataset not in edit or insert mode", this);
  }
  DataEvent(TDataEvent::UpdateRecord);
}

void TDataSet::InitRecord(TRecordBuffer& buffer) {
  InternalInitRecord(buffer);
  buffer.calculated.assign(calculated_count_, {});
}

void TDataSet::Edit() {
  if (state_ == TDataSetState::Edit || state_ == TDataSetState::Insert) return;
  CheckBrowseMode();
  if (!has_record_) return Insert();
  CheckCanModify();
  Fire(BeforeEdit);
  UpdateCursorPos();
  InternalEdit();
  SetState(TDataSetState::Edit);
  DataEvent(TDataEvent::RecordChange);
  Fire(AfterEdit);
}

void TDataSet::Insert() { BeginInsert(false); }
void TDataSet::Append() { BeginInsert(true); }

void TDataSet::BeginInsert(bool append) {
  CheckBrowseMode();
  CheckCanModify();
  Fire(BeforeInsert);
  Fire(BeforeScroll);
  if (!record_) {
    record_ = AllocRecordBuffer();
    spare_ = AllocRecordBuffer();
  }
  InitRecord(*spare_);
  std::swap(record_, spare_);
  const bool had_record = std::exchange(has_record_, true);
  const bool old_bof = bof_, old_eof = eof_;
  cursor_at_record_ = false;
  bof_ = !had_record;
  eof_ = append || !had_record;
  state_ = TDataSetState::Insert;
  try {
    DoOnNewRecord();
  } catch (...) {
    std::swap(record_, spare_);
    has_record_ = had_record;
    bof_ = old_bof;
    eof_ = old_eof;
    state_ = TDataSetState::Browse;
    throw;
  }
  modified_ = false;
  DataEvent(TDataEvent::UpdateState);
  DataEvent(TDataEvent::DataSetChange);
  Fire(AfterInsert);
  Fire(AfterScroll);
}

void TDataSet::AppendRecord(const std::vector<Variant>& values) {
  Append();
  for (size_t i = 0; i < values.size(); ++i) Fields(static_cast<int>(i)).SetValue(values[i]);
  FinishPost([this] { InternalAddRecord(*record_, true); });
}

void TDataSet::Post() {
  UpdateRecord();
  if (state_ != TDataSetState::SetKey) FinishPost([this] { InternalPost(); });
}

// A write that fails leaves the state as it is: the values can be mended and
// posted again, or dropped.
void TDataSet::FinishPost(const std::function<void()>& write) {
  Fire(BeforePost);
  write();
  CursorMoved();
  SetState(TDataSetState::Browse);
  Resync();
  Fire(AfterPost);
}

void TDataSet::Cancel() {
  if (state_ != TDataSetState::Edit && state_ != TDataSetState::Insert) return;
  const bool inserting = state_ == TDataSetState::Insert;
  DataEvent(TDataEvent::CheckBrowseMode);
  DoBeforeCancel();
  if (inserting) Fire(BeforeScroll);
  UpdateCursorPos();
  InternalCancel();
  SetState(TDataSetState::Browse);
  Resync();
  Fire(AfterCancel);
  if (inserting) Fire(AfterScroll);
}

void TDataSet::Delete() {
  CheckActive();
  if (state_ == TDataSetState::Insert) return Cancel();
  if (!has_record_) DatabaseError("Cannot perform this operation on an empty dataset", this);
  CheckBrowseMode();
  CheckCanModify();
  Fire(BeforeDelete);
  Fire(BeforeScroll);
  UpdateCursorPos();
  InternalDelete();
  CursorMoved();
  Resync();
  Fire(AfterDelete);
  Fire(AfterScroll);
}

}  // namespace quillbox
