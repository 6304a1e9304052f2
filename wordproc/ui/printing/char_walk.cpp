#include "wordproc/ui/printing/char_walk.h"

#include <algorithm>

namespace quillbox::wp {

bool WPNextCharPos(TextLine& line, int& index) {
  if (index + 1 < line->Length()) {
    ++index;
    return true;
  }
  if (!line.IsLast()) {
    line = line.Next();
    index = -1;
    return WPNextCharPos(line, index);
  }
  if (index < line->Length()) {
    index = line->Length();
    return true;
  }
  if (!line.Next()) return false;
  line = line.Next();
  index = 0;
  return true;
}

bool WPPrevCharPos(TextLine& line, int& index) {
  if (index > 0) {
    --index;
    return true;
  }
  const TextLine before = line.Prev();
  if (!before) return false;
  const bool same_paragraph = !line.IsFirst();
  line = before;
  index = line->Length();
  return !same_paragraph || WPPrevCharPos(line, index);
}

char16_t WPCharAtPos(TextLine line, int index) {
  return index >= 0 && index < line->Length() ? line.par->CharAt(line->start + index) : u'\r';
}

TWPCharAttrRecord WPAttrAtPos(TextLine line, int index) {
  return line.par->AttrAt(line->start + std::clamp(index, 0, std::max(0, line->Length() - 1)));
}

}  // namespace quillbox::wp
