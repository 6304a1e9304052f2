#include "engine/paged_array.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <new>

#include "platform/base/errors.h"
#include "platform/base/files.h"

namespace quillbox {

namespace {

int OpenWorkFile() {
  std::string name = NameToSystem(ProgramFolder()) + "/WORDREC.XXXXXX";
  const int fd = mkostemp(name.data(), O_CLOEXEC);
  if (fd < 0)
    throw EFCreateError("Cannot create the work file \"" + NameFromSystem(name) + "\". " + std::strerror(errno));
  unlink(name.c_str());  // lives as long as it is open
  return fd;
}

}  // namespace

void PagedMemory::Resize(std::size_t bytes) {
  if (bytes == bytes_) return;
  if (bytes == 0) return Release();
  if (on_disk_) {
    if (fd_ < 0) fd_ = OpenWorkFile();
    // Room on the disk is taken now: a page that cannot be written later would
    // end the program.
    const int error = bytes > bytes_ ? posix_fallocate(fd_, 0, static_cast<off_t>(bytes)) : 0;
    if (error)
      throw EFileError("The disk has no room for the work file of the count. Free some space in \"" +
                       ProgramFolder() + "\", or choose \"Memory (faster)\". " + std::strerror(error));
  }
  void* data = bytes_ ? mremap(data_, bytes_, bytes, MREMAP_MAYMOVE)
                      : mmap(nullptr, bytes, PROT_READ | PROT_WRITE,
                             on_disk_ ? MAP_SHARED : MAP_PRIVATE | MAP_ANONYMOUS, fd_, 0);
  if (data == MAP_FAILED) throw std::bad_alloc();
  data_ = data;
  bytes_ = bytes;
  if (!on_disk_) madvise(data_, bytes_, MADV_HUGEPAGE);  // page by page, the first touch costs more than the use
  if (on_disk_ && ftruncate(fd_, static_cast<off_t>(bytes)) != 0) return;  // only shrinks: no harm done
}

void PagedMemory::Release() {
  if (bytes_) munmap(data_, bytes_);
  if (fd_ >= 0) close(fd_);
  data_ = nullptr;
  bytes_ = 0;
  fd_ = -1;
}

void PagedMemory::UseDisk(bool on) {
  Release();
  on_disk_ = on;
}

}  // namespace quillbox
