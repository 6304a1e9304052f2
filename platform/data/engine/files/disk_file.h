#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace quillbox {

// A file read and written by position. Every failure raises an EngineError that
// names the file. One that has a second name elsewhere (a hard link), perhaps as a backup,
// is parted from it before it is written: what has the other name stays as it is.
class DiskFile {
 public:
  enum class Mode {
    Write,  // where the system allows it, else for reading
    Read,
  };
  DiskFile(const std::string& name, Mode mode);
  ~DiskFile();
  DiskFile(const DiskFile&) = delete;
  DiskFile& operator=(const DiskFile&) = delete;

  const std::string& Name() const { return name_; }
  bool Writable() const { return writable_; }
  std::uint64_t Size() const;
  // Is nearly all of a large part a hole, that is, nothing? So a few bytes can claim to be gigabytes.
  bool IsHollow(std::uint64_t offset, std::uint64_t count) const;

  std::size_t ReadSome(std::uint64_t offset, void* buffer,
                       std::size_t count) const;                           // less at the end of the file
  void Read(std::uint64_t offset, void* buffer, std::size_t count) const;  // all or "damaged"
  void Write(std::uint64_t offset, const void* bytes, std::size_t count);
  // Over bytes that are there. A program that is killed meanwhile leaves the old ones or the new ones.
  void Replace(std::uint64_t offset, std::string_view bytes);
  void Resize(std::uint64_t size);
  void Flush();  // returns when what was written is on the disk

  // Shares the file with other readers, or keeps everybody else out. False when
  // somebody is in the way. File systems without locks always say true.
  bool Lock(bool exclusive);
  std::string LockHolder() const;  // "anna (corvane, process 4711)", or "another program"

  // Two opened files with the same identity are the same file, by whatever name.
  struct Identity {
    std::uint64_t device = 0, node = 0;
    bool operator==(const Identity&) const = default;
  };
  Identity Id() const;

 private:
  void PartFromOtherNames();

  std::string name_;
  int fd_ = -1;
  bool writable_ = false;
  int lock_;
};

// The part of a file that was read last. Reading on from its end, or backwards
// from its start, takes ever larger pieces; a jump takes a small one.
class ReadWindow {
 public:
  explicit ReadWindow(const DiskFile& file) : file_(&file) {}

  // `count` bytes, fewer at the end of the file. They are borrowed until the next call.
  std::string_view At(std::uint64_t offset, std::size_t count) {
    const char* const bytes = Find(offset, count);
    return bytes ? std::string_view(bytes, count) : Load(offset, count);
  }
  const char* Find(std::uint64_t offset, std::size_t count) const {  // null when it was not read
    return offset >= start_ && offset + count <= start_ + length_ ? buffer_.data() + (offset - start_) : nullptr;
  }
  void Written(std::uint64_t offset, std::string_view bytes);  // keeps the window true
  void Forget() { length_ = 0; }

 private:
  std::string_view Load(std::uint64_t offset, std::size_t count);
  const DiskFile* file_;
  std::vector<char> buffer_;
  std::uint64_t start_ = 0;
  std::size_t length_ = 0;
  std::size_t reach_ = 0;
};

}  // namespace quillbox
