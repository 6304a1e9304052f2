#include "controls/memo/editing/undo_list.h"

#include <algorithm>

#include "platform/base/errors.h"

namespace quillbox::memo {
namespace {

std::int64_t BytesOf(const UndoRecord& record) {
  constexpr int kOverhead = 13;
  return std::ssize(record.removed) + kOverhead;
}

}  // namespace

void UndoList::Add(UndoRecord record) {
  while (CanRedo()) DropLast();
  record.linked &= CanUndo();
  newest_change_ = record.linked ? newest_change_ + 1 : 1;
  bytes_ += BytesOf(record);
  records_.push_back(std::move(record));
  ++done_;
  while (bytes_ > max_space_ && done_ > newest_change_) DropFirstChange();
}

bool UndoList::Extend(int at, int length) {
  if (!CanUndo() || Last().end != at || Last().start == at) return false;
  while (CanRedo()) DropLast();
  records_.back().end += length;
  return true;
}

void UndoList::Undone(UndoRecord opposite) { Exchange(--done_, std::move(opposite)); }

void UndoList::Redone(UndoRecord opposite) { Exchange(done_++, std::move(opposite)); }

void UndoList::Exchange(size_t index, UndoRecord opposite) {
  opposite.linked = records_[index].linked;
  bytes_ += BytesOf(opposite) - BytesOf(records_[index]);
  records_[index] = std::move(opposite);
}

void UndoList::Clear() {
  records_.clear();
  done_ = 0;
  bytes_ = 0;
}

void UndoList::SetMaxLevel(int level) {
  constexpr int kHighestLevel = 134217727;
  if (level > kHighestLevel) throw EListError("Undo set too high");
  max_level_ = std::max(level, 0);
  while (CanRedo() && std::ssize(records_) > max_level_) DropLast();
  while (done_ > static_cast<size_t>(max_level_)) DropFirstChange();
}

void UndoList::SetMaxSpace(int bytes) {
  max_space_ = bytes;
  while (CanRedo() && bytes_ > max_space_) DropLast();
  while (CanUndo() && bytes_ > max_space_) DropFirstChange();
}

// Records that are linked go together: half a change is of no use.
void UndoList::DropLast() {
  for (bool linked = true; linked && CanRedo();) {
    linked = records_.back().linked;
    bytes_ -= BytesOf(records_.back());
    records_.pop_back();
  }
}

void UndoList::DropFirstChange() {
  do {
    bytes_ -= BytesOf(records_.front());
    records_.pop_front();
    --done_;
  } while (CanUndo() && records_.front().linked);
}

}  // namespace quillbox::memo
