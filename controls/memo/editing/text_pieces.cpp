#include "controls/memo/editing/text_pieces.h"

#include <algorithm>
#include <numeric>

namespace quillbox::memo {
namespace {

void Append(std::vector<TextPiece>& pieces, const TextPiece& piece) {
  if (piece.length <= 0) return;
  if (!pieces.empty()) {
    TextPiece& last = pieces.back();
    const bool written = last.from == TextPiece::kWritten;
    if (piece.from == (written ? TextPiece::kWritten : last.from + last.length)) {
      last.length += piece.length;
      return;
    }
  }
  pieces.push_back(piece);
}

// Takes the last piece, or as much as is wanted of the end that lies nearer.
TextPiece TakeLast(std::vector<TextPiece>& pieces, int wanted, bool its_start) {
  TextPiece& last = pieces.back();
  TextPiece taken = last;
  if (last.length <= wanted) {
    pieces.pop_back();
    return taken;
  }
  taken.length = wanted;
  last.length -= wanted;
  TextPiece& later = its_start ? last : taken;
  if (later.from != TextPiece::kWritten) later.from += its_start ? wanted : last.length;
  return taken;
}

}  // namespace

void PieceList::Loaded(int length) {
  before_.clear();
  behind_.assign(1, {0, length});
  place_ = 0;
}

void PieceList::PartAt(int place) {
  while (place_ > place && !before_.empty()) {
    behind_.push_back(TakeLast(before_, place_ - place, false));
    place_ -= behind_.back().length;
  }
  while (place_ < place && !behind_.empty()) {
    const TextPiece passed = TakeLast(behind_, place - place_, true);
    Append(before_, passed);
    place_ += passed.length;
  }
}

std::vector<TextPiece> PieceList::Range(int from, int to) const {
  const size_t count = before_.size() + behind_.size();
  size_t index = before_.size();
  int start = place_;
  while (start > from && index > 0) start -= before_[--index].length;
  std::vector<TextPiece> range;
  for (; index < count && start < to; ++index) {
    const TextPiece& piece = index < before_.size() ? before_[index] : behind_[count - 1 - index];
    const int first = std::max(from - start, 0), end = std::min(to - start, piece.length);
    Append(range, {piece.from == TextPiece::kWritten ? piece.from : piece.from + first, end - first});
    start += piece.length;
  }
  return range;
}

void PieceList::Replace(int from, int to, int length, const std::vector<TextPiece>& pieces) {
  const int known = std::accumulate(pieces.begin(), pieces.end(), 0,
                                    [](int sum, const TextPiece& piece) { return sum + piece.length; });
  PartAt(from);
  for (int left = to - from; left > 0 && !behind_.empty();) left -= TakeLast(behind_, left, true).length;
  if (known == length)
    for (const TextPiece& piece : pieces) Append(before_, piece);
  else
    Append(before_, {TextPiece::kWritten, length});
  place_ = from + length;
}

}  // namespace quillbox::memo
