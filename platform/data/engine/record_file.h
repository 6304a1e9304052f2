#pragma once

#include <cstdint>
#include <string>

#include "platform/data/engine/disk_file.h"
#include "platform/data/engine/table_layout.h"

namespace quillbox {

// The records of a .DBF as bytes.
class RecordFile {
 public:
  explicit RecordFile(const std::string& name) : file_(name, DiskFile::Mode::Write), window_(file_) {}
  void ReadHeader() {
    layout_ = ReadLayout(file_);
    size_ = file_.Size();
  }

  DiskFile& File() { return file_; }
  TableLayout& Layout() { return layout_; }
  std::uint32_t Count() const { return layout_.record_count; }

  // Borrowed until the next call.
  const char* Record(std::uint32_t number) {
    const std::string_view bytes = window_.At(Place(number), static_cast<std::size_t>(layout_.record_length));
    return bytes.size() == static_cast<std::size_t>(layout_.record_length) ? bytes.data() : Missing(number);
  }
  void Overwrite(std::uint32_t number, const char* record);
  void Append(const char* record);  // a failure leaves the file as it was
  void DropLast();
  void Refresh() { window_.Forget(); }
  std::uint32_t TakeAutoNumber(const FieldInfo& field);

 private:
  std::uint64_t Place(std::uint32_t number) const {
    return static_cast<std::uint64_t>(layout_.header_length) +
           std::uint64_t{number - 1} * static_cast<std::uint64_t>(layout_.record_length);
  }
  [[noreturn]] const char* Missing(std::uint32_t number) const;
  void WriteCount(std::uint32_t count);

  DiskFile file_;
  ReadWindow window_;
  TableLayout layout_;
  std::uint64_t size_ = 0;  // of the file
  bool dated_ = false;
};

}  // namespace quillbox
