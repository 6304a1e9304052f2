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

// The piece that begins there; one that reaches across is cut.
size_t PieceList::PieceAt(int place) {
  size_t index = 0;
  while (index < pieces_.size() && place >= pieces_[index].length) place -= pieces_[index++].length;
  if (place <= 0 || index == pieces_.size()) return index;
  TextPiece& cut = pieces_[index];
  const TextPiece rest{cut.from == TextPiece::kWritten ? cut.from : cut.from + place, cut.length - place};
  cut.length = place;
  pieces_.insert(pieces_.begin() + index + 1, rest);
  return index + 1;
}

void PieceList::Replace(int from, int to, int length, const std::vector<TextPiece>& pieces) {
  const int known = std::accumulate(pieces.begin(), pieces.end(), 0,
                                    [](int sum, const TextPiece& piece) { return sum + piece.length; });
  const size_t first = PieceAt(from), last = PieceAt(to);
  // With a neighbour on either side, which the new ones may continue. A text can have a great many pieces.
  const auto begin = pieces_.begin() + (first == 0 ? 0 : first - 1), old = pieces_.begin() + first;
  const auto behind = pieces_.begin() + last, end = behind + (behind == pieces_.end() ? 0 : 1);
  std::vector<TextPiece> fresh;
  for (auto piece = begin; piece != old; ++piece) Append(fresh, *piece);
  if (known == length)
    for (const TextPiece& piece : pieces) Append(fresh, piece);
  else
    Append(fresh, {TextPiece::kWritten, length});
  for (auto piece = behind; piece != end; ++piece) Append(fresh, *piece);
  pieces_.insert(pieces_.erase(begin, end), fresh.begin(), fresh.end());
}

}  // namespace quillbox::memo
