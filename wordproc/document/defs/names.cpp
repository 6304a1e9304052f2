#include "wordproc/document/defs/names.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "wordproc/document/defs/characters.h"

namespace quillbox::wp {
namespace {

constexpr size_t kFirstDigit = 3, kDigits = 4, kSpellingLength = kFirstDigit + kDigits + 1;

// In either case, as names are compared without regard to it.
bool StartsWithSpelling(std::u16string_view text) {
  if (!text.starts_with(u"<U+") && !text.starts_with(u"<u+")) return false;
  if (text.size() < kSpellingLength || text[kSpellingLength - 1] != u'>') return false;
  const std::u16string_view digits = text.substr(kFirstDigit, kDigits);
  return std::all_of(digits.begin(), digits.end(), WPIsHexDigit);
}

}  // namespace

std::string EncodeName(std::u16string_view text) {
  std::string name;
  for (; !text.empty(); text.remove_prefix(1)) {
    const char16_t c = text.front();
    const std::string bytes = c < 128 ? std::string(1, static_cast<char>(c)) : Utf16ToAnsi({&c, 1});
    const bool is_exact = c < 128 || (bytes.size() == 1 && AnsiToUnicodeChar(bytes[0]) == c);
    name += is_exact && !StartsWithSpelling(text) ? bytes : "<U+" + IntToHex(c, kDigits) + ">";
  }
  return name;
}

std::u16string DecodeName(std::string_view name) {
  const std::u16string wide = AnsiToUtf16(name);
  std::u16string text;
  for (std::u16string_view rest = wide; !rest.empty();) {
    if (!StartsWithSpelling(rest)) {
      text += rest.front();
      rest.remove_prefix(1);
      continue;
    }
    int code = 0;
    for (const char16_t digit : rest.substr(kFirstDigit, kDigits)) code = code * 16 + HexDigitValue(digit);
    text += static_cast<char16_t>(code);
    rest.remove_prefix(kSpellingLength);
  }
  return text;
}

}  // namespace quillbox::wp
