#pragma once

#include <limits>
#include <vector>

namespace quillbox::memo {

// Of the text that was loaded, or written since.
struct TextPiece {
  static constexpr int kWritten = -1;
  int from = kWritten;  // its place in the loaded text
  int length = 0;
};

// What an edited text is made of. A piece that is moved, copied or brought back by Undo is known again,
// also where another one reads the same. The list is parted where it was last changed: a replacement of
// many words goes through a text from its start to its end, and a text can have a great many pieces.
class PieceList {
 public:
  void Loaded(int length);
  std::vector<TextPiece> All() const { return Range(0, std::numeric_limits<int>::max()); }
  std::vector<TextPiece> Range(int from, int to) const;
  // `length` characters take the place of a range. They are written anew when `pieces` has another length.
  void Replace(int from, int to, int length, const std::vector<TextPiece>& pieces);

 private:
  void PartAt(int place);

  std::vector<TextPiece> before_, behind_;  // the nearest piece is the last of both
  int place_ = 0;                           // where they meet
};

}  // namespace quillbox::memo
