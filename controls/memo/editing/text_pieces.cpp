#include "controls/memo/editing/text_pieces.h"

#include <algorithm>
#include <limits>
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

}  // namespace

std::vector<TextPiece> PieceList::Range(int from, int to) const {
  std::vector<TextPiece> range;
  int start = 0;
  for (const TextPiece& piece : pieces_) {
    if (start >= to) break;
    const int first = std::max(from - start, 0), end = std::min(to - start, piece.length);
    Append(range, {piece.from == TextPiece::kWritten ? piece.from : piece.from + first, end - first});
    start += piece.length;
  }
  return range;
}

void PieceList::Replace(int from, int to, int length, const std::vector<TextPiece>& pieces) {
  const int known = std::accumulate(pieces.begin(), pieces.end(), 0,
                                    [](int sum, const TextPiece& piece) { return sum + piece.length; });
  std::vector<TextPiece> all = Range(0, from);
  if (known == length)
    for (const TextPiece& piece : pieces) Append(all, piece);
  else
    Append(all, {TextPiece::kWritten, length});
  for (const TextPiece& piece : Range(to, std::numeric_limits<int>::max())) Append(all, piece);
  pieces_ = std::move(all);
}

}  // namespace quillbox::memo
