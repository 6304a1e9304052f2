#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "platform/data/engine/files/disk_file.h"
#include "platform/data/engine/text/stored_text.h"

namespace quillbox {

// The texts of a table's memo fields, each in blocks of its own. A record names
// its text by the number of the first block.
class MemoFile {
 public:
  enum class Format {
    Fpt,     // .FPT: kind and length before the text
    DbtOld,  // .DBT: the text ends with a 0x1A byte
    Dbt,     // .DBT: length before the text
  };
  enum class Kind { Picture = 0, Text = 1, Binary = 2 };

  // Finds the file beside the table. Null when there is none.
  static std::unique_ptr<MemoFile> Open(const std::string& table_name, std::uint8_t version);
  static void Create(const std::string& table_name, std::uint8_t version, int block_size);
  static std::string NameFor(const std::string& table_name, std::uint8_t version);

  MemoFile(const std::string& name, Format format);

  bool Writable() const { return file_.Writable(); }
  std::uint32_t Length(std::uint32_t block);
  void Read(std::uint32_t block, std::string& data);
  Kind KindOf(std::uint32_t block);
  StoredText Texts(const TextEncoding& encoding) const { return StoredText(encoding, format_ != Format::Fpt); }

  // Always into new blocks: the old text stays until the record names the new one.
  std::uint32_t Append(std::string_view data, Kind kind);
  void Flush() { file_.Flush(); }
  std::uint64_t Size() { return size_ = file_.Size(); }  // another program may have written, too
  void CutTo(std::uint64_t size) noexcept;               // takes back what was appended since it had that size
  std::uint64_t BlockBehindText(std::uint32_t block);
  void Erase(std::uint32_t block);  // leaves an empty text there that tells of it
  // Whether a text that a record names can begin there, be it lost since the file was cut off.
  bool MayBegin(std::uint32_t block);
  std::uint64_t FreeBlock() const;  // the first behind all texts, as the file says itself
  bool IsOfSpreadsheet() const;     // written at once, and by no other program since
  const std::string& Name() const { return file_.Name(); }
  void Refresh() { window_.Forget(); }

 private:
  struct Place {
    std::uint64_t offset;
    std::uint32_t length;
  };
  Place Find(std::uint32_t block);
  Place FindOldText(std::uint32_t block);
  std::string Framed(std::string_view data, Kind kind) const;  // as it lies in the file
  std::uint64_t BlockBehind(std::uint64_t size) const;
  bool IsFreeBefore(std::uint64_t block);
  bool WasErased(std::uint64_t offset);
  void NoteFreeBlock(std::uint64_t block);
  [[noreturn]] void Damaged(std::uint32_t block) const;

  DiskFile file_;
  ReadWindow window_;
  Format format_;
  std::uint64_t size_ = 0;  // of the file
  std::uint32_t block_size_ = 512;
};

}  // namespace quillbox
