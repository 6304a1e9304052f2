#pragma once

#include <cstdint>
#include <vector>

#include "platform/data/engine/files/memo_file.h"

namespace quillbox {

// The texts of a memo file as the records of a table name them, from the first record to the last. They tell
// whether the two files belong together: texts lie behind one another, and each record names the begin of one.
class NamedTexts {
 public:
  void Add(std::uint32_t block);  // 0: the record has none

  // How many are missing since the file was cut off. Raises when the file is another table's.
  std::uint32_t CountLost(MemoFile& memos, bool table_of_spreadsheet);

 private:
  bool AreAll(MemoFile& memos, std::uint64_t behind) const;

  std::vector<std::uint32_t> blocks_;
  std::uint32_t empty_at_end_ = 0;  // records behind the last one with a text
};

}  // namespace quillbox
