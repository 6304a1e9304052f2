#include "platform/data/engine/expression/expression.h"

#include <algorithm>

namespace quillbox {

char* TextArena::Take(std::size_t size) {
  while (block_ < blocks_.size() && used_ + size > sizes_[block_]) {
    ++block_;
    used_ = 0;
  }
  if (block_ == blocks_.size()) {
    sizes_.push_back(std::max<std::size_t>(size, 4096));
    blocks_.push_back(std::make_unique<char[]>(sizes_.back()));
  }
  char* const place = blocks_[block_].get() + used_;
  used_ += size;
  return place;
}

std::string_view TextArena::Keep(std::string_view text) {
  char* const place = Take(text.size());
  std::copy(text.begin(), text.end(), place);
  return {place, text.size()};
}

void TextArena::Reset() { block_ = used_ = 0; }

int CompareValues(TAdsFieldType kind, const ExprValue& a, const ExprValue& b, bool exact) {
  if (kind != kAdsString) {
    const bool digits_decide = kind == kAdsNumeric && a.number == b.number && !a.text.empty() && !b.text.empty();
    if (!digits_decide) return a.number < b.number ? -1 : a.number > b.number;
    if (a.text.size() != b.text.size()) return a.text.size() < b.text.size() ? -1 : 1;
    return a.text.compare(b.text);
  }
  const std::size_t common = std::min(a.text.size(), b.text.size());
  if (const int order = a.text.substr(0, common).compare(b.text.substr(0, common))) return order;
  if (!exact && a.text.size() >= b.text.size()) return 0;
  // The shorter text counts as filled up with blanks, or with zeros as some programs write them.
  const bool a_longer = a.text.size() > b.text.size();
  for (const char c : (a_longer ? a : b).text.substr(common))
    if (c != ' ' && c != '\0') return (static_cast<unsigned char>(c) > ' ') == a_longer ? 1 : -1;
  return 0;
}

}  // namespace quillbox
