#pragma once

#include <cstddef>
#include <vector>

namespace quillbox::memo {

// Of the text that was loaded, or written since.
struct TextPiece {
  static constexpr int kWritten = -1;
  int from = kWritten;  // its place in the loaded text
  int length = 0;
};

// What an edited text is made of. A piece that is moved, copied or brought back by Undo is known again,
// also where another one reads the same.
class PieceList {
 public:
  void Loaded(int length) { pieces_.assign(1, {0, length}); }
  const std::vector<TextPiece>& All() const { return pieces_; }
  std::vector<TextPiece> Range(int from, int to) const;
  // `length` characters take the place of a range. They are written anew when `pieces` has another length.
  void Replace(int from, int to, int length, const std::vector<TextPiece>& pieces);

 private:
  size_t PieceAt(int place);

  std::vector<TextPiece> pieces_;
};

}  // namespace quillbox::memo
