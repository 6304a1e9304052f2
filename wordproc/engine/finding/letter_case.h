#pragma once

namespace quillbox::wp {

char16_t LowerCaseBeyondAscii(char16_t c);

// For the Latin, Greek and Cyrillic alphabets, whatever the code page and the locale.
inline char16_t LowerCaseOf(char16_t c) {
  if (c >= 0x80) return LowerCaseBeyondAscii(c);
  return c >= u'A' && c <= u'Z' ? static_cast<char16_t>(c - u'A' + u'a') : c;
}

}  // namespace quillbox::wp
