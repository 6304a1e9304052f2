#include "tableaccess/blob_cache.h"

#include <algorithm>
#include <cstring>

#include "tableaccess/data_set.h"

namespace quillbox {

void TAdsBlobCache::Reset() {
  data_.clear();
  table_ = record_ = 0;
  field_ = 0;
  modified_ = false;
}

void TAdsBlobCache::Truncate() {
  data_.clear();
  modified_ = true;
}

void TAdsBlobCache::Write(std::int64_t position, std::string_view bytes) {
  data_.resize(std::max<size_t>(data_.size(), position + bytes.size()));
  std::memcpy(data_.data() + position, bytes.data(), bytes.size());
  modified_ = true;
}

bool TAdsBlobCache::Load(TAdsHandle table, int field, bool force, std::uint32_t record) {
  if (modified_ || (!force && table == table_ && field == field_ && record == record_)) return false;
  Reset();
  if (record == 0) return false;
  bool moved = false;
  const auto failed = [&](std::uint32_t code) {
    if (code == kAdsNoCurrentRecord || code == kAdsRecordUnreachable) return true;
    CheckAceError(nullptr, code);
    return false;
  };
  std::uint32_t current = 0;
  if (AdsGetRecordNum(table, kAdsIgnoreFilters, current) != kAdsOk || current != record) {
    moved = true;
    if (failed(AdsGotoRecord(table, record))) return moved;
  }
  if (failed(AdsGetField(table, field, data_))) return moved;
  table_ = table;
  field_ = field;
  record_ = record;
  return moved;
}

void TAdsBlobCache::Flush(TAdsHandle table, int field) {
  if (!modified_) return;
  CheckAceError(nullptr, AdsSetField(table, field, data_));
  modified_ = false;
}

TAdsBlobStream::TAdsBlobStream(TAdsDataSet& data_set, TBlobField& field, FileMode mode)
    : data_set_(data_set),
      field_(field),
      mode_(mode),
      cache_(data_set.BlobCache(field, mode == FileMode::ReadWrite)) {
  if (mode != FileMode::Create || !cache_) return;
  cache_->Truncate();
  modified_ = true;
}

TAdsBlobStream::~TAdsBlobStream() {
  if (!modified_) return;
  field_.Modified = true;
  try {
    data_set_.DataEvent(TDataEvent::FieldChange, &field_);
  } catch (...) {
    data_set_.InternalHandleException();
  }
}

std::int64_t TAdsBlobStream::GetSize() const {
  return cache_ ? static_cast<std::int64_t>(cache_->Data().size()) : 0;
}

std::int64_t TAdsBlobStream::Read(void* buffer, std::int64_t count) {
  count = std::clamp<std::int64_t>(GetSize() - position_, 0, count);
  if (count > 0) std::memcpy(buffer, cache_->Data().data() + position_, count);
  position_ += count;
  return count;
}

std::int64_t TAdsBlobStream::Write(const void* buffer, std::int64_t count) {
  if (mode_ == FileMode::Read) RaiseLayerError(nullptr, "Error modifying read only blob.");
  if (!cache_) RaiseLayerError(nullptr, "Cannot write to blob in current state.");
  cache_->Write(position_, {static_cast<const char*>(buffer), static_cast<size_t>(count)});
  modified_ = true;
  position_ += count;
  return count;
}

std::int64_t TAdsBlobStream::Seek(std::int64_t offset, SeekFrom from) {
  if (!cache_) return 0;
  const std::int64_t base = from == SeekFrom::Beginning ? 0 : from == SeekFrom::Current ? position_ : GetSize();
  return position_ = std::max<std::int64_t>(0, base + offset);
}

}  // namespace quillbox
