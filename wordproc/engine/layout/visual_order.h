#pragma once

#include <vector>

#include "wordproc/engine/layout/text_layout.h"

namespace quillbox::wp {

// The characters of a line as they stand from left to right; an index counts them in that order.
//
// A line that the view or its paragraph declares right-to-left is turned round as a whole. In any
// other, Hebrew and Arabic letters take their places by Unicode's rules for mixed directions.
class VisualOrder {
 public:
  VisualOrder(const TWPRTFText& text, TextLine line);

  int OffsetAt(int index) const { return offsets_.empty() ? line_->start + index : offsets_[index]; }
  char16_t ShownAt(int index) const;  // a bracket faces the way its text runs

  // Between the caret's offset and the number of characters to the left of it.
  int CountLeftOf(int offset) const;
  int OffsetBehind(int count) const;

 private:
  void TurnRound(const TWPRTFText& text);
  void OrderByLetters();
  bool RunsBackwards(int index) const { return index < std::ssize(backwards_) && backwards_[index]; }

  TextLine line_;
  bool turned_round_;
  std::vector<int> offsets_;     // empty when all runs from left to right
  std::vector<bool> backwards_;  // of OrderByLetters
};

inline VisualOrder GetVisualOrder(const TWPRTFText& text, TextLine line) { return {text, line}; }

}  // namespace quillbox::wp
