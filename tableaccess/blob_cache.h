#pragma once

#include <cstdint>
#include <string>

#include "platform/base/streams.h"
#include "platform/data/engine/engine_api.h"

namespace quillbox {

class TAdsDataSet;
class TBlobField;

// The content of one memo or picture of one record: read from the engine when it is
// first asked for, kept with its changes until the record is posted.
class TAdsBlobCache {
 public:
  const std::string& Data() const { return data_; }
  bool GetModified() const { return modified_; }
  void Reset();
  void Truncate();  // empty, and to be written
  void Write(std::int64_t position, std::string_view bytes);
  // True when the engine had to go to another record for it. `force` reads again
  // what is already here. A record that is gone leaves the cache empty.
  bool Load(TAdsHandle table, int field, bool force, std::uint32_t record);
  void Flush(TAdsHandle table, int field);  // hands changes to the engine

 private:
  std::string data_;
  TAdsHandle table_ = 0;
  std::uint32_t record_ = 0;  // 0: nothing loaded
  int field_ = 0;
  bool modified_ = false;
};

// What a field hands out to read and write it; without a cache (no record) it is
// empty and refuses to be written.
class TAdsBlobStream : public TStream {
 public:
  TAdsBlobStream(TAdsDataSet& data_set, TBlobField& field, FileMode mode);
  ~TAdsBlobStream() override;  // tells the controls of a change
  std::int64_t Read(void* buffer, std::int64_t count) override;
  std::int64_t Write(const void* buffer, std::int64_t count) override;
  std::int64_t Seek(std::int64_t offset, SeekFrom from) override;
  std::int64_t GetSize() const override;

 private:
  TAdsDataSet& data_set_;
  TBlobField& field_;
  FileMode mode_;
  TAdsBlobCache* cache_ = nullptr;
  std::int64_t position_ = 0;
  bool modified_ = false;
};

}  // namespace quillbox
