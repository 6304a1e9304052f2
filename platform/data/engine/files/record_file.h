#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/data/engine/files/disk_file.h"
#include "platform/data/engine/files/table_layout.h"

namespace quillbox {

// Records that were read out of turn, a block of neighbours at a time. A pass in the
// order of an index comes back to each block many times.
class RecordBlocks {
 public:
  RecordBlocks(const DiskFile& file, const TableLayout& layout) : file_(file), layout_(layout) {}
  const char* Find(std::uint32_t number) const;  // null when its block was not read
  const char* Read(std::uint32_t number);        // null when there is no room for more
  void Written(std::uint32_t number, std::string_view record);
  void Forget();

 private:
  static constexpr std::size_t kBlock = 32 * 1024, kMost = 128 * 1024 * 1024;
  std::uint32_t PerBlock() const;
  const DiskFile& file_;
  const TableLayout& layout_;
  std::vector<std::unique_ptr<char[]>> blocks_;
  std::size_t used_ = 0;
};

// The records of a .DBF as bytes.
class RecordFile {
 public:
  explicit RecordFile(const std::string& name)
      : file_(name, DiskFile::Mode::Write), window_(file_), blocks_(file_, layout_) {}
  void ReadHeader();

  DiskFile& File() { return file_; }
  TableLayout& Layout() { return layout_; }
  std::uint32_t Count() const { return layout_.record_count; }

  // Borrowed until the next call.
  const char* Record(std::uint32_t number) {
    const char* const bytes = window_.Find(Place(number), static_cast<std::size_t>(layout_.record_length));
    const std::uint32_t last = std::exchange(last_read_, number);
    return bytes ? bytes : Fetch(number, last);
  }
  void Overwrite(std::uint32_t number, const char* record);
  void Append(const char* record);  // a failure leaves the file as it was
  void DropLast();
  void Refresh() {
    window_.Forget();
    blocks_.Forget();
  }
  std::uint32_t TakeAutoNumber(const FieldInfo& field);
  void WriteHeader(std::uint64_t offset, std::string_view bytes);

  // Reads the file anew, and visits every record that has room in it. True when header and records are as
  // this program last read or left them; the first call takes the records as it finds them for that.
  bool IsAsLeft(const std::function<void(const char* record)>& visit = {});

 private:
  std::uint64_t Place(std::uint32_t number) const {
    return static_cast<std::uint64_t>(layout_.header_length) +
           std::uint64_t{number - 1} * static_cast<std::uint64_t>(layout_.record_length);
  }
  const char* Fetch(std::uint32_t number, std::uint32_t last);
  void WriteCount(std::uint32_t count);
  std::uint64_t SumOf(std::uint32_t number, const char* record) const;

  DiskFile file_;
  ReadWindow window_;
  TableLayout layout_;
  std::string header_;                // as it is on the disk
  std::optional<std::uint64_t> sum_;  // of all records there, once it was asked for
  RecordBlocks blocks_;
  std::uint32_t last_read_ = 0;
  std::uint64_t size_ = 0;  // of the file
  bool dated_ = false;
};

}  // namespace quillbox
