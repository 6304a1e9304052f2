#pragma once

#include <cstddef>
#include <string_view>

namespace quillbox {

// The first character that the user would not get as she wrote it, when the text is put into the code page: a
// letter would lose its accent, or anything become "?". Typographic signs may take their closest form. npos: there
// is none.
std::size_t FirstLostInAnsi(std::u16string_view text);
inline bool KeepsInAnsi(std::u16string_view text) { return FirstLostInAnsi(text) == text.npos; }

// Raises, and says where, when a copied text holds such a character.
void RefuseLossOfPasted(std::u16string_view text);

}  // namespace quillbox
