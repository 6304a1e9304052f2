#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/base/text_tools.h"

// The text of a document is UTF-16. Bytes are decoded where they come in.
namespace quillbox::wp {

// These three carry afsIsObject and the number of a reference entry.
inline constexpr char16_t kObjectChar = 1;  // a picture, field or control
inline constexpr char16_t kRangeStart = 2;  // opens a bookmark or another code range
inline constexpr char16_t kRangeEnd = 3;    // closes it
constexpr bool IsRangeMark(char16_t c) { return c == kRangeStart || c == kRangeEnd; }

inline constexpr char16_t kTab = 9;
inline constexpr char16_t kLineBreak = 10;     // a new line inside the paragraph
inline constexpr char16_t kPageBreak = 12;     // only in input and in character streams
inline constexpr char16_t kParagraphEnd = 13;  // likewise
inline constexpr char16_t kHardBlank = 160;
inline constexpr char16_t WPFieldStartChar = 171;
inline constexpr char16_t WPFieldEndChar = 187;

constexpr bool WPIsDelimiter(char16_t c) { return c < u'0' || (c > u'9' && c < u'A'); }

constexpr bool WPIsHexDigit(int c) { return HexDigitValue(c) >= 0; }
int HexToByte(std::string_view text);  // "ff" 255, "7" 112, "g1" 0

// ---- Character sets of fonts, and code pages by their Windows numbers ----
inline constexpr int kNoCharset = -1;
inline constexpr int kSymbolCharset = 2;  // its bytes are glyph numbers and are stored as they are

bool HasSymbolCharset(std::string_view name);  // the fonts that are known for it
inline bool RunsRightToLeft(int charset) { return charset == 177 || charset == 178; }  // Hebrew, Arabic
int CharsetToCodePage(int charset);  // the process code page for unknown ones
// One byte of a code page; the byte itself where the page has no such character.
char16_t ByteToUnicode(unsigned char byte, int code_page);
std::optional<unsigned char> UnicodeToByte(char16_t c, int code_page);
// Also for the pages with two bytes to a character.
std::u16string DecodeCodePage(std::string_view bytes, int code_page);
char16_t KeyCharToUnicode(char typed);

}  // namespace quillbox::wp
