#include "platform/ui/typed_start.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/ui/forms.h"

namespace quillbox {

bool TypedStart::GoesOn() const { return !letters_.empty() && GetTickCount() - last_ <= 1000; }

int TypedStart::Find(char letter, int count, int current, const std::function<std::string(int)>& text) {
  if (!GoesOn()) letters_.clear();
  last_ = GetTickCount();
  letters_ += UpperChar(letter);
  const int start = std::max(0, current) + (letters_.size() == 1 ? 1 : 0);
  for (int i = 0; i < count; ++i) {
    const int index = (start + i) % count;
    if (AnsiUpperCase(text(index).substr(0, letters_.size())).starts_with(letters_)) return index;
  }
  return -1;
}

}  // namespace quillbox
