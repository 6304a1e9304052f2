#include "spell/reading/string_parser.h"

#include <algorithm>

namespace quillbox::spelling {

void TStringParser::Initialize(TObject*) {
  x_ = 1;
  limit_.reset();
}

bool TStringParser::MoveNext() {
  const bool inside = x_++ <= Length();
  return inside && (!limit_ || x_ <= *limit_);
}

bool TStringParser::MovePrevious() {
  if (x_ <= 1) return false;
  --x_;
  return true;
}

void TStringParser::SetPosition(int x, int, PositionKind kind) {
  x = std::min(x, Length() + 1);
  if (kind == PositionKind::Current) x_ = std::max(1, x);
  if (kind == PositionKind::EndLimit) limit_ = x;
}

void TStringParser::StartWord(int length) {
  word_length_ = length;
  x_ = std::max(1, x_ - length);
}

void TStringParser::ReplaceWord(const std::string& text, std::int32_t) {
  const int length = static_cast<int>(text.size());
  if (limit_) *limit_ += length - word_length_;
  text_.replace(std::min(x_ - 1, Length()), word_length_, text);
  x_ += length;
}

}  // namespace quillbox::spelling
