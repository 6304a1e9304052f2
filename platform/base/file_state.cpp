#include "platform/base/file_state.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

#include "platform/base/errors.h"
#include "platform/base/files.h"

namespace quillbox {

FileState StateOfFile(std::string_view name) {
  struct stat info {};
  if (::stat(NameToSystem(name).c_str(), &info) != 0) return {};
  return {info.st_ino, info.st_size, info.st_mtim.tv_sec, info.st_mtim.tv_nsec};
}

void FlushFile(std::string_view name) {
  const int file = ::open(NameToSystem(name).c_str(), O_RDONLY | O_CLOEXEC);
  const int error = file < 0 || ::fdatasync(file) != 0 ? errno : 0;
  if (file >= 0) ::close(file);
  if (error != 0 && error != EINVAL)
    throw EFileError("Cannot write \"" + std::string(name) + "\". " + std::generic_category().message(error) + ".");
}

}  // namespace quillbox
