#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace quillbox {

// All text inside the program is bytes of one ANSI code page. The page is a
// setting of the process: Windows-1252 unless the data file names another one.
// Everything that must know a letter from a sign, or upper from lower case, asks
// these tables, never the C library's locale.
enum class CodePage {
  Windows1250 = 1250,
  Windows1251 = 1251,
  Windows1252 = 1252,
  Windows1253 = 1253,
  Windows1254 = 1254,
  Windows1257 = 1257,
  Oem437 = 437,
  Oem850 = 850,
  Oem852 = 852,
  Oem866 = 866,
};

CodePage ProcessCodePage();
void SetProcessCodePage(CodePage page);  // rebuilds the tables below; call it before any text is read

// Tables of the process code page, indexed by byte; refilled by SetProcessCodePage.
struct AnsiTables {
  unsigned char upper[256];
  unsigned char lower[256];
  bool alpha[256];  // a letter, with or without case
};
extern AnsiTables g_ansi;

inline bool IsCharAlpha(char c) { return g_ansi.alpha[static_cast<unsigned char>(c)]; }
// The same in every Windows page.
inline constexpr char kCurlyApostrophe = '\x92', kNoBreakSpace = '\xA0', kSoftHyphen = '\xAD';
// For characters of a text that the page lacks: a bullet, as a "?" would end a sentence.
inline constexpr char kStandInOfTexts = '\x95';

inline bool IsBlankChar(char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n' || c == kNoBreakSpace; }
inline bool IsDigit(char c) { return c >= '0' && c <= '9'; }
inline bool IsCharUpper(char c) {
  return g_ansi.lower[static_cast<unsigned char>(c)] != static_cast<unsigned char>(c);
}
inline bool IsCharLower(char c) {
  return g_ansi.upper[static_cast<unsigned char>(c)] != static_cast<unsigned char>(c);
}
inline char UpperChar(char c) { return static_cast<char>(g_ansi.upper[static_cast<unsigned char>(c)]); }
inline char LowerChar(char c) { return static_cast<char>(g_ansi.lower[static_cast<unsigned char>(c)]); }

std::string AnsiUpperCase(std::string_view text);
std::string AnsiLowerCase(std::string_view text);
std::string UpperCase(std::string_view text);  // a-z only
std::string LowerCase(std::string_view text);  // A-Z only

// Between the process code page and Unicode. An accent joins the letter before it. A character that
// the page lacks becomes its closest form (letters without accents, the letters of a ligature, plain
// quotes and dashes), nothing when it has no width, or the stand-in.
std::u16string AnsiToUtf16(std::string_view text);
std::string Utf16ToAnsi(std::u16string_view text, char stand_in = '?');
std::string AnsiToUtf8(std::string_view text);
std::string Utf8ToAnsi(std::string_view text, char stand_in = '?');
void AppendToAnsi(char32_t code_point, std::string& text, char stand_in = '?');
bool IsValidUtf8(std::string_view text);
char16_t AnsiToUnicodeChar(char c);

// From one named page to the process code page and back (data files carry their
// own page; old ones are in an OEM page).
std::string FromCodePage(std::string_view text, CodePage page);
std::string ToCodePage(std::string_view text, CodePage page);
std::string OemToAnsi(std::string_view text);  // page 850 for western pages
std::string AnsiToOem(std::string_view text);

}  // namespace quillbox
