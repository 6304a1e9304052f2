#pragma once

#include <string>
#include <vector>

#include "platform/data/engine/api/handles.h"

namespace quillbox {

// A folder that tables are opened in.
class Connection : public HandleObject {
 public:
  static constexpr HandleKind kKind = HandleKind::Connection;
  explicit Connection(std::string folder) : HandleObject(kKind), folder(std::move(folder)) {}

  std::string folder;
  bool in_transaction = false;
};

// The files that a search has found and not given yet.
class FileSearch : public HandleObject {
 public:
  static constexpr HandleKind kKind = HandleKind::Search;
  explicit FileSearch(std::vector<std::string> names) : HandleObject(kKind), names(std::move(names)) {}

  std::vector<std::string> names;
  std::size_t next = 0;
};

}  // namespace quillbox
