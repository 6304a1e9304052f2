#pragma once

#include <cstdint>
#include <vector>

#include "platform/data/engine/files/memo_file.h"

namespace quillbox {

// Texts in a memo file whose records have got others. What was taken out of an answer must not stay in
// the file, but a text that any record still names must.
class ReplacedTexts {
 public:
  void Add(std::uint32_t block) { texts_.push_back({block}); }
  bool IsEmpty() const { return texts_.empty(); }
  // To be told of every text that a record names before the others are erased.
  void BeginLook(MemoFile& memos);
  void Named(std::uint32_t block);
  void Erase(MemoFile& memos);  // and forgets them

 private:
  struct Text {
    std::uint32_t block;
    std::uint64_t behind = 0;     // the first block that it does not reach
    std::uint32_t neighbour = 0;  // the last named text that begins before it
    bool kept = false;
  };
  std::vector<Text> texts_;  // by place, from BeginLook on
};

}  // namespace quillbox
