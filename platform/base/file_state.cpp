#include "platform/base/file_state.h"

#include <sys/stat.h>

#include "platform/base/files.h"

namespace quillbox {

FileState StateOfFile(std::string_view name) {
  struct stat info {};
  if (::stat(NameToSystem(name).c_str(), &info) != 0) return {};
  return {info.st_ino, info.st_size, info.st_mtim.tv_sec, info.st_mtim.tv_nsec};
}

}  // namespace quillbox
