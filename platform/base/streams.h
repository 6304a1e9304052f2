#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/object.h"

namespace quillbox {

enum class SeekFrom { Beginning, Current, End };

class TStream : public TObject {
 public:
  virtual std::int64_t Read(void* buffer, std::int64_t count) = 0;         // bytes really read
  virtual std::int64_t Write(const void* buffer, std::int64_t count) = 0;  // bytes really written
  virtual std::int64_t Seek(std::int64_t offset, SeekFrom from) = 0;       // the new position
  virtual std::int64_t GetSize() const = 0;
  virtual void SetSize(std::int64_t size);  // raises when the stream's size is fixed

  std::int64_t GetPosition() const { return const_cast<TStream*>(this)->Seek(0, SeekFrom::Current); }
  void SetPosition(std::int64_t position) { Seek(position, SeekFrom::Beginning); }
  void ReadBuffer(void* buffer, std::int64_t count);         // "Stream read error" when short
  void WriteBuffer(const void* buffer, std::int64_t count);  // "Stream write error"
  void WriteText(std::string_view text) { WriteBuffer(text.data(), static_cast<std::int64_t>(text.size())); }
  std::string ReadToEnd();
  std::int64_t CopyFrom(TStream& source, std::int64_t count);  // 0: the whole source from its start
};

class TMemoryStream : public TStream {
 public:
  TMemoryStream() = default;
  explicit TMemoryStream(std::string_view data) : data_(data.begin(), data.end()) {}
  std::int64_t Read(void* buffer, std::int64_t count) override;
  std::int64_t Write(const void* buffer, std::int64_t count) override;
  std::int64_t Seek(std::int64_t offset, SeekFrom from) override;
  std::int64_t GetSize() const override { return static_cast<std::int64_t>(data_.size()); }
  void SetSize(std::int64_t size) override { data_.resize(static_cast<size_t>(size)); }
  void Clear() {
    data_.clear();
    position_ = 0;
  }
  char* Memory() { return data_.data(); }
  const char* Memory() const { return data_.data(); }
  std::string_view Text() const { return {data_.data(), data_.size()}; }

 protected:
  std::vector<char> data_;
  std::int64_t position_ = 0;
};

enum class FileMode {
  Read,  // "Cannot open file \"%s\". %s"
  ReadWrite,
  Create,  // replaces an existing file at once; files of users go through SaveFile
};

class TFileStream : public TStream {
 public:
  TFileStream(const std::string& name, FileMode mode);
  explicit TFileStream(int fd) : fd_(fd) {}  // takes over an open file
  ~TFileStream() override;
  std::int64_t Read(void* buffer, std::int64_t count) override;
  std::int64_t Write(const void* buffer, std::int64_t count) override;
  std::int64_t Seek(std::int64_t offset, SeekFrom from) override;
  std::int64_t GetSize() const override;
  void SetSize(std::int64_t size) override;

 private:
  int fd_ = -1;
};

}  // namespace quillbox
