#include "wordproc/engine/layout/lines.h"

#include <algorithm>

namespace quillbox::wp {

int ParLayout::FullHeight() const {
  int height = 0;
  for (const TWPLineRecord& line : lines) height = AddHeights(height, line.full_height);
  return height;
}

int ParLayout::LineIndexAt(int offset) const {
  const auto ends_before = [offset](const TWPLineRecord& line) { return line.end <= offset; };
  return static_cast<int>(std::partition_point(lines.begin(), lines.end() - 1, ends_before) - lines.begin());
}

TextLine TextLine::Next() const { return IsLast() ? TextLine{par->Next(), 0} : TextLine{par, index + 1}; }

TextLine TextLine::Prev() const {
  if (index > 0) return {par, index - 1};
  TWPParRecord* before = par->Prev();
  return {before, before ? static_cast<int>(LayoutOf(*before).lines.size()) - 1 : 0};
}

}  // namespace quillbox::wp
