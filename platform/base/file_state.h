#pragma once

#include <cstdint>
#include <string_view>

namespace quillbox {

// Becomes another one when the file is written, or another file takes its name.
struct FileState {
  std::uint64_t node = 0;
  std::int64_t size = -1;  // of a missing file
  std::int64_t seconds = 0, nanoseconds = 0;

  friend bool operator==(const FileState&, const FileState&) = default;
};
FileState StateOfFile(std::string_view name);

}  // namespace quillbox
