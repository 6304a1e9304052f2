#include "platform/data/engine/files/disk_file.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/sysmacros.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <sstream>
#include <system_error>

#include "platform/base/files.h"
#include "platform/base/links.h"
#include "platform/base/scope_guards.h"
#include "platform/data/engine/engine_api.h"
#include "platform/data/engine/engine_error.h"

namespace quillbox {

namespace {

[[noreturn]] void FailSystem(const std::string& action, const std::string& name) {
  const int error = errno;
  const std::uint32_t code = error == ENOENT ? kAdsFileNotFound : error == EACCES ? kAdsPermission : kAdsFileError;
  throw EngineError(code,
                    "Cannot " + action + " \"" + name + "\". " + std::generic_category().message(error) + ".");
}

std::string ProcessText(pid_t process) {
  if (process == ::getpid()) return "this program";
  const std::string folder = "/proc/" + std::to_string(process);
  std::string program;
  std::getline(std::ifstream(folder + "/comm"), program);
  struct stat info {};
  const passwd* user = ::stat(folder.c_str(), &info) == 0 ? ::getpwuid(info.st_uid) : nullptr;
  if (program.empty() || !user) return "another program";
  return std::string(user->pw_name) + " (" + program + ", process " + std::to_string(process) + ")";
}

// The system ends the write of a killed program between two pages of the file, but not a read from a
// pipe into pages that are mapped and ready. False where the file system or the pipe cannot do that.
bool PutAcrossPages(int file, std::uint64_t offset, std::string_view bytes, std::size_t page) {
  const std::size_t lead = offset % page, length = lead + bytes.size();
  void* const pages =
      ::mmap(nullptr, length, PROT_READ | PROT_WRITE, MAP_SHARED, file, static_cast<off_t>(offset - lead));
  if (pages == MAP_FAILED) return false;
  const ScopeExit unmap([&] { ::munmap(pages, length); });
  int ends[2];
  if (::madvise(pages, length, MADV_POPULATE_WRITE) != 0 || ::pipe2(ends, O_CLOEXEC | O_NONBLOCK) != 0)
    return false;
  const ScopeExit close([&] {
    for (const int end : ends) ::close(end);
  });
  return ::write(ends[1], bytes.data(), bytes.size()) == std::ssize(bytes) &&
         ::read(ends[0], static_cast<char*>(pages) + lead, bytes.size()) == std::ssize(bytes);
}

}  // namespace

DiskFile::DiskFile(const std::string& name, Mode mode) : name_(name), lock_(LOCK_UN) {
  const std::string path = NameToSystem(name);
  if (mode == Mode::Write) fd_ = ::open(path.c_str(), O_RDWR | O_CLOEXEC);
  writable_ = fd_ >= 0;
  if (fd_ < 0) fd_ = ::open(path.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);  // a pipe keeps nobody waiting
  if (fd_ < 0) FailSystem("open", name_);
  struct stat info {};
  if (::fstat(fd_, &info) != 0 || !S_ISREG(info.st_mode)) {
    ::close(fd_);
    throw EngineError(kAdsFileError, "Cannot open \"" + name_ + "\". It is no file.");
  }
  JudgeOpened(name_, fd_);
}

DiskFile::~DiskFile() { ::close(fd_); }

std::uint64_t DiskFile::Size() const {
  struct stat info {};
  if (::fstat(fd_, &info) != 0) FailSystem("read", name_);
  return static_cast<std::uint64_t>(info.st_size);
}

bool DiskFile::IsHollow(std::uint64_t offset, std::uint64_t count) const {
  constexpr std::uint64_t kLarge = 4 << 20, kShare = 64;
  const std::uint64_t end = offset + count;
  std::uint64_t held = 0;
  while (count >= kLarge && held < count / kShare) {
    const off_t data = ::lseek(fd_, static_cast<off_t>(offset), SEEK_DATA);
    if (data < 0) return errno == ENXIO;  // else the file system knows of no holes
    if (static_cast<std::uint64_t>(data) >= end) return true;
    const off_t hole = ::lseek(fd_, data, SEEK_HOLE);
    if (hole <= data) return false;
    offset = std::min(static_cast<std::uint64_t>(hole), end);
    held += offset - static_cast<std::uint64_t>(data);
  }
  return false;
}

std::size_t DiskFile::ReadSome(std::uint64_t offset, void* buffer, std::size_t count) const {
  std::size_t done = 0;
  while (done < count) {
    const ssize_t got =
        ::pread(fd_, static_cast<char*>(buffer) + done, count - done, static_cast<off_t>(offset + done));
    if (got == 0) break;
    if (got < 0 && errno == EINTR) continue;
    if (got < 0) FailSystem("read", name_);
    done += static_cast<std::size_t>(got);
  }
  return done;
}

void DiskFile::Read(std::uint64_t offset, void* buffer, std::size_t count) const {
  if (ReadSome(offset, buffer, count) < count)
    throw EngineError(kAdsFileDamaged, "The file \"" + name_ + "\" is damaged: it ends too early.");
}

void DiskFile::PartFromOtherNames() {
  struct stat info {};
  if (!writable_ || ::fstat(fd_, &info) != 0 || info.st_nlink < 2) return;
  ::flock(fd_, LOCK_UN);  // SaveFile replaces no file that is in use
  const ScopeExit lock_again([this] { ::flock(fd_, lock_ | LOCK_NB); });
  SaveFile(
      name_,
      [this](TStream& copy) {
        std::string piece(1 << 20, '\0');
        std::uint64_t done = 0;
        while (const std::size_t read = ReadSome(done, piece.data(), piece.size())) {
          copy.WriteBuffer(piece.data(), static_cast<std::int64_t>(read));
          done += read;
        }
      },
      Links::Follow);
  const int copy = ::open(NameToSystem(name_).c_str(), O_RDWR | O_CLOEXEC);
  if (copy >= 0) JudgeOpened(name_, copy);
  if (copy < 0 || ::dup3(copy, fd_, O_CLOEXEC) < 0) FailSystem("write", name_);
  ::close(copy);
  if (lock_ != LOCK_UN && !Lock(lock_ == LOCK_EX))
    throw EngineError(kAdsFileInUse, "The file \"" + name_ + "\" is in use by " + LockHolder() + ".");
}

void DiskFile::Write(std::uint64_t offset, const void* bytes, std::size_t count) {
  PartFromOtherNames();
  std::size_t done = 0;
  while (done < count) {
    const ssize_t put =
        ::pwrite(fd_, static_cast<const char*>(bytes) + done, count - done, static_cast<off_t>(offset + done));
    if (put < 0 && errno == EINTR) continue;
    if (put <= 0) FailSystem("write", name_);
    done += static_cast<std::size_t>(put);
  }
}

void DiskFile::Replace(std::uint64_t offset, std::string_view bytes) {
  static const auto page = static_cast<std::size_t>(::sysconf(_SC_PAGESIZE));
  PartFromOtherNames();
  if (offset % page + bytes.size() > page) PutAcrossPages(fd_, offset, bytes, page);
  Write(offset, bytes.data(), bytes.size());  // in any case: it dates the file and reports a failure
}

void DiskFile::Resize(std::uint64_t size) {
  PartFromOtherNames();
  if (::ftruncate(fd_, static_cast<off_t>(size)) != 0) FailSystem("write", name_);
}

void DiskFile::Flush() {
  if (::fdatasync(fd_) != 0 && errno != EINVAL) FailSystem("write", name_);
}

bool DiskFile::Lock(bool exclusive) {
  const int lock = exclusive ? LOCK_EX : LOCK_SH;
  if (::flock(fd_, lock | LOCK_NB) != 0) return errno != EWOULDBLOCK;
  lock_ = lock;
  return true;
}

std::string DiskFile::LockHolder() const {
  // Lines such as "3: FLOCK ADVISORY WRITE 4711 fd:00:1234567 0 EOF".
  std::ifstream locks("/proc/locks");
  const Identity own = Id();
  for (std::string line; std::getline(locks, line);) {
    std::istringstream words(line);
    std::string number, kind, advisory, access, place;
    pid_t process = 0;
    words >> number >> kind >> advisory >> access >> process >> place;
    unsigned major = 0, minor = 0;
    unsigned long long node = 0;
    if (kind == "FLOCK" && process > 0 && std::sscanf(place.c_str(), "%x:%x:%llu", &major, &minor, &node) == 3 &&
        node == own.node && makedev(major, minor) == own.device)
      return ProcessText(process);
  }
  return "another program";
}

DiskFile::Identity DiskFile::Id() const {
  struct stat info {};
  if (::fstat(fd_, &info) != 0) FailSystem("read", name_);
  return {static_cast<std::uint64_t>(info.st_dev), static_cast<std::uint64_t>(info.st_ino)};
}

std::string_view ReadWindow::Load(std::uint64_t offset, std::size_t count) {
  constexpr std::size_t kSmall = 4 * 1024, kLarge = 256 * 1024, kGap = 1024;
  const std::uint64_t end = start_ + length_;
  const bool onward = length_ > 0 && offset >= start_ && offset <= end + kGap;
  const bool back = length_ > 0 && offset < start_ && offset + count + kGap >= start_;
  reach_ = onward || back ? std::min(reach_ * 4, kLarge) : kSmall;
  const std::size_t size = std::max(reach_, count);
  start_ = back && !onward ? offset + count - std::min<std::uint64_t>(offset + count, size) : offset;
  length_ = 0;
  if (buffer_.size() < size) buffer_.resize(size);
  length_ = file_->ReadSome(start_, buffer_.data(), size);
  const std::size_t skip = static_cast<std::size_t>(offset - start_);
  if (skip >= length_) return {};
  return {buffer_.data() + skip, std::min(count, length_ - skip)};
}

void ReadWindow::Written(std::uint64_t offset, std::string_view bytes) {
  const std::uint64_t from = std::max(offset, start_), to = std::min(offset + bytes.size(), start_ + length_);
  if (from < to) std::memcpy(buffer_.data() + (from - start_), bytes.data() + (from - offset), to - from);
}

}  // namespace quillbox
