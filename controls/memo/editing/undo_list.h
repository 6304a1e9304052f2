#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "controls/memo/editing/text_pieces.h"

namespace quillbox::memo {

// The text between `start` and `end` took the place of `removed`. Exchanging the two undoes the
// change and makes this the record for redoing it.
struct UndoRecord {
  int start = 0;
  int end = 0;
  bool linked = false;  // it is undone and redone together with the record before it
  std::string removed;
  std::vector<TextPiece> removed_pieces;
};

class UndoList {
 public:
  static constexpr int kDefaultMaxLevel = 256;
  static constexpr int kDefaultMaxSpace = 65536;

  bool CanUndo() const { return done_ > 0; }
  bool CanRedo() const { return done_ < records_.size(); }
  const UndoRecord& Last() const { return records_[done_ - 1]; }
  const UndoRecord& Next() const { return records_[done_]; }

  // Both drop what could be redone. The newest change is kept however large it is.
  void Add(UndoRecord record);
  bool Extend(int at, int length);  // false unless the last change inserted text that ends at `at`
  void Undone(UndoRecord opposite);
  void Redone(UndoRecord opposite);
  void Clear();

  int GetMaxLevel() const { return max_level_; }
  void SetMaxLevel(int level);  // cuts the list now; later changes keep to the space alone
  int GetMaxSpace() const { return max_space_; }
  void SetMaxSpace(int bytes);

 private:
  void Exchange(size_t index, UndoRecord opposite);
  void DropLast();
  void DropFirstChange();

  std::deque<UndoRecord> records_;
  size_t done_ = 0;
  size_t newest_change_ = 0;  // how many records it has
  std::int64_t bytes_ = 0;
  int max_level_ = kDefaultMaxLevel;
  int max_space_ = kDefaultMaxSpace;
};

}  // namespace quillbox::memo
