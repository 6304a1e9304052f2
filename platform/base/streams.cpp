#include "platform/base/streams.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <utility>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/links.h"

namespace quillbox {

void TStream::SetSize(std::int64_t size) { throw EStreamError("The size of this stream cannot be changed"); }

void TStream::ReadBuffer(void* buffer, std::int64_t count) {
  if (Read(buffer, count) != count) throw EReadError("Stream read error");
}

void TStream::WriteBuffer(const void* buffer, std::int64_t count) {
  if (Write(buffer, count) != count) throw EWriteError("Stream write error");
}

std::string TStream::ReadToEnd() {
  std::string text(static_cast<size_t>(std::max<std::int64_t>(GetSize() - GetPosition(), 0)), '\0');
  text.resize(static_cast<size_t>(Read(text.data(), static_cast<std::int64_t>(text.size()))));
  return text;
}

std::int64_t TStream::CopyFrom(TStream& source, std::int64_t count) {
  if (count == 0) {
    source.SetPosition(0);
    count = source.GetSize();
  }
  std::vector<char> buffer(static_cast<size_t>(std::min<std::int64_t>(count, 1 << 16)));
  for (std::int64_t left = count; left > 0;) {
    const auto part = std::min(left, static_cast<std::int64_t>(buffer.size()));
    source.ReadBuffer(buffer.data(), part);
    WriteBuffer(buffer.data(), part);
    left -= part;
  }
  return count;
}

namespace {
std::int64_t Target(std::int64_t offset, SeekFrom from, std::int64_t position, std::int64_t size) {
  const std::int64_t base = from == SeekFrom::Beginning ? 0 : from == SeekFrom::Current ? position : size;
  return std::max<std::int64_t>(base + offset, 0);
}
}  // namespace

std::int64_t TMemoryStream::Read(void* buffer, std::int64_t count) {
  count = std::clamp<std::int64_t>(GetSize() - position_, 0, std::max<std::int64_t>(count, 0));
  if (count > 0) std::memcpy(buffer, data_.data() + position_, static_cast<size_t>(count));
  position_ += count;
  return count;
}

std::int64_t TMemoryStream::Write(const void* buffer, std::int64_t count) {
  if (count <= 0) return 0;
  if (position_ + count > GetSize()) data_.resize(static_cast<size_t>(position_ + count));
  std::memcpy(data_.data() + position_, buffer, static_cast<size_t>(count));
  position_ += count;
  return count;
}

std::int64_t TMemoryStream::Seek(std::int64_t offset, SeekFrom from) {
  return position_ = Target(offset, from, position_, GetSize());
}

TFileStream::TFileStream(const std::string& name, FileMode mode) {
  const int flags = mode == FileMode::Read        ? O_RDONLY | O_NONBLOCK  // a pipe keeps nobody waiting
                    : mode == FileMode::ReadWrite ? O_RDWR
                                                  : O_RDWR | O_CREAT | O_TRUNC;
  fd_ = open(NameToSystem(name).c_str(), flags | O_CLOEXEC, 0666);
  std::string reason = fd_ < 0 ? std::strerror(errno) : "";
  struct stat info;
  if (fd_ >= 0 && fstat(fd_, &info) == 0 && !S_ISREG(info.st_mode) &&
      (mode != FileMode::Create || S_ISDIR(info.st_mode))) {
    close(std::exchange(fd_, -1));
    reason = S_ISDIR(info.st_mode) ? std::strerror(EISDIR) : "It is no ordinary file.";
  }
  if (fd_ >= 0) {
    JudgeOpened(name, fd_);
    return;
  }
  if (mode == FileMode::Create) throw EFCreateError("Cannot create file \"" + name + "\". " + reason);
  throw EFOpenError("Cannot open file \"" + name + "\". " + reason);
}

TFileStream::~TFileStream() {
  if (fd_ >= 0) close(fd_);
}

std::int64_t TFileStream::Read(void* buffer, std::int64_t count) {
  std::int64_t done = 0;
  while (done < count) {
    const ssize_t n = read(fd_, static_cast<char*>(buffer) + done, static_cast<size_t>(count - done));
    if (n < 0 && errno == EINTR) continue;
    if (n <= 0) break;
    done += n;
  }
  return done;
}

std::int64_t TFileStream::Write(const void* buffer, std::int64_t count) {
  std::int64_t done = 0;
  while (done < count) {
    const ssize_t n = write(fd_, static_cast<const char*>(buffer) + done, static_cast<size_t>(count - done));
    if (n < 0 && errno == EINTR) continue;
    if (n <= 0) break;
    done += n;
  }
  return done;
}

std::int64_t TFileStream::Seek(std::int64_t offset, SeekFrom from) {
  const std::int64_t position = lseek(fd_, 0, SEEK_CUR);
  return lseek(fd_, Target(offset, from, position, from == SeekFrom::End ? GetSize() : 0), SEEK_SET);
}

std::int64_t TFileStream::GetSize() const {
  struct stat info;
  return fstat(fd_, &info) == 0 ? info.st_size : 0;
}

void TFileStream::SetSize(std::int64_t size) {
  if (ftruncate(fd_, size) != 0) throw EWriteError(std::string("Stream write error. ") + std::strerror(errno));
}

}  // namespace quillbox
