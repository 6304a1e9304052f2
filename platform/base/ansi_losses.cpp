#include "platform/base/ansi_losses.h"

#include <algorithm>
#include <string>

#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/text_tools.h"

namespace quillbox {

// The message is in the code page itself, so it names what stands before the character.
void RefuseLossOfPasted(std::u16string_view text) {
  constexpr size_t kEnoughToFind = 30;
  const size_t lost = FirstLostInAnsi(text);
  if (lost == text.npos) return;
  const size_t from = lost - std::min(lost, kEnoughToFind);
  std::string before = Utf16ToAnsi(text.substr(from, lost - from));
  std::replace_if(
      before.begin(), before.end(), [](char c) { return c == '\r' || c == '\n' || c == '\t'; }, ' ');
  before = TrimmedLeft(before);
  throw Exception("The copied text holds a character that cannot be kept here: " +
                  (before.empty() ? "its first one" : "the one behind \"" + before + "\"") +
                  ". Copy the text without it.");
}

}  // namespace quillbox
