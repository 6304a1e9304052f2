#include "platform/base/ansi.h"

#include <algorithm>
#include <array>
#include <utility>

#include "platform/base/ansi_losses.h"
#include "platform/base/code_pages.h"
#include "platform/base/plain_letters.h"
#include "platform/base/unicode.h"

namespace quillbox {
namespace {

using code_pages::FindPage;
using code_pages::Page;

constexpr AnsiTables BuildTables(const Page& page) {
  AnsiTables t{};
  for (int i = 0; i < 256; ++i) {
    const auto byte = static_cast<unsigned char>(i);
    t.upper[i] = t.lower[i] = byte;
    const int place = code_pages::FindLetter(code_pages::ToUnicode(page, byte));
    if (place < 0) continue;
    const code_pages::Letter& letter = code_pages::kLetters[place];
    t.alpha[i] = true;
    const int upper = code_pages::FromUnicode(page, letter.upper);
    const int lower = code_pages::FromUnicode(page, letter.lower);
    if (upper >= 0) t.upper[i] = static_cast<unsigned char>(upper);
    if (lower >= 0) t.lower[i] = static_cast<unsigned char>(lower);
  }
  return t;
}

// The upper half of a page, sorted by Unicode for the way back.
struct ReversePage {
  std::array<std::pair<char16_t, unsigned char>, 128> codes{};
  constexpr explicit ReversePage(const Page& page) {
    for (int i = 0; i < 128; ++i) codes[i] = {page.high[i], static_cast<unsigned char>(128 + i)};
    std::sort(codes.begin(), codes.end());
  }
  int Find(char16_t code) const {
    if (code < 128) return code;
    const auto at = std::lower_bound(codes.begin(), codes.end(), std::pair<char16_t, unsigned char>(code, 0));
    return at != codes.end() && at->first == code ? at->second : -1;
  }
};

constexpr const Page& kDefaultPage = FindPage(CodePage::Windows1252);
constinit CodePage g_code_page = CodePage::Windows1252;
constinit const Page* g_page = &kDefaultPage;
constinit ReversePage g_reverse(kDefaultPage);

struct Substitute {
  char16_t code;
  const char* text;
};
constexpr Substitute kSubstitutes[] = {
    {0x00A0, " "},   {0x00A6, "|"},    {0x00A9, "(c)"}, {0x00AB, "\""},  {0x00AD, "-"},    {0x00AE, "(r)"},
    {0x00B4, "'"},   {0x00B7, "."},    {0x00BB, "\""},  {0x00D7, "x"},   {0x02BB, "'"},    {0x02BC, "'"},
    {0x2010, "-"},   {0x2011, "-"},    {0x2012, "-"},   {0x2013, "-"},   {0x2014, "-"},    {0x2015, "-"},
    {0x2018, "'"},   {0x2019, "'"},    {0x201A, "'"},   {0x201B, "'"},   {0x201C, "\""},   {0x201D, "\""},
    {0x201E, "\""},  {0x201F, "\""},   {0x2022, "*"},   {0x2026, "..."}, {0x2028, "\r\n"}, {0x2029, "\r\n"},
    {0x202F, " "},   {0x2032, "'"},    {0x2033, "\""},  {0x2039, "'"},   {0x203A, "'"},    {0x205F, " "},
    {0x20AC, "EUR"}, {0x2122, "(tm)"}, {0x2212, "-"},   {0x3000, " "},   {0xFB00, "ff"},   {0xFB01, "fi"},
    {0xFB02, "fl"},  {0xFB03, "ffi"},  {0xFB04, "ffl"}, {0xFB05, "st"},  {0xFB06, "st"},   {0x1E9E, "SS"},
};

// The letter without its accents; 0 for what is no Latin letter.
char BaseLetter(char16_t code) {
  if (const int place = code_pages::FindLetter(code); place >= 0) {
    const code_pages::Letter& letter = code_pages::kLetters[place];
    if (letter.order > 26) return 0;
    const char base = static_cast<char>('a' + letter.order - 1);
    return code == letter.lower ? base : UpperChar(base);
  }
  for (const code_pages::LatinRange& range : code_pages::kLatinRanges)
    if (code >= range.first && code < range.first + range.bases.size())
      return range.bases[code - range.first] == '.' ? '\0' : range.bases[code - range.first];
  return 0;
}

const Substitute* FindSubstitute(char16_t code) {
  constexpr char16_t kFirstSpace = 0x2000, kLastSpace = 0x200A, kAnotherSpace = 0x205F;
  if (code >= kFirstSpace && code <= kLastSpace) code = kAnotherSpace;
  const Substitute* const found = std::ranges::find(kSubstitutes, code, &Substitute::code);
  return found == std::end(kSubstitutes) ? nullptr : found;
}

void AppendClosest(std::string& out, char16_t code, char stand_in) {
  if (const char base = BaseLetter(code))
    out += base;
  else if (const Substitute* const substitute = FindSubstitute(code))
    out += substitute->text;
  else
    out += stand_in;
}

// Puts an accent on the last letter. One that the page has not with this accent stays without.
void AddAccent(std::string& out, char32_t accent) {
  if (out.empty()) return;
  const int byte = g_reverse.Find(code_pages::Compose(AnsiToUnicodeChar(out.back()), accent));
  if (byte > 0) out.back() = static_cast<char>(byte);
}

// Romanian texts have either; the pages have the cedilla.
char32_t WithCedillaForComma(char32_t code) {
  constexpr char32_t kFirst = 0x218, kWithCedilla[] = {0x15E, 0x15F, 0x162, 0x163};
  return code >= kFirst && code < kFirst + std::size(kWithCedilla) ? kWithCedilla[code - kFirst] : code;
}

template <class Map>
std::string MapBytes(std::string_view text, const Map& map) {
  std::string out(text);
  for (char& c : out) c = map(c);
  return out;
}

}  // namespace

constinit AnsiTables g_ansi = BuildTables(kDefaultPage);

char WithoutAccents(char letter) {
  const char base = BaseLetter(AnsiToUnicodeChar(letter));
  return base != 0 ? base : letter;
}

CodePage ProcessCodePage() { return g_code_page; }

void SetProcessCodePage(CodePage page) {
  g_page = &FindPage(page);
  g_code_page = static_cast<CodePage>(g_page->number);
  g_reverse = ReversePage(*g_page);
  g_ansi = BuildTables(*g_page);
  code_pages::BuildCollation(*g_page);
}

std::string AnsiUpperCase(std::string_view text) { return MapBytes(text, UpperChar); }
std::string AnsiLowerCase(std::string_view text) { return MapBytes(text, LowerChar); }
std::string UpperCase(std::string_view text) {
  return MapBytes(text, [](char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c; });
}
std::string LowerCase(std::string_view text) {
  return MapBytes(text, [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
}

char16_t AnsiToUnicodeChar(char c) { return code_pages::ToUnicode(*g_page, static_cast<unsigned char>(c)); }

std::u16string AnsiToUtf16(std::string_view text) {
  std::u16string out(text.size(), u'\0');
  for (size_t i = 0; i < text.size(); ++i) out[i] = AnsiToUnicodeChar(text[i]);
  return out;
}

void AppendToAnsi(char32_t code, std::string& out, char stand_in) {
  code = WithCedillaForComma(code);
  const int byte = code > 0xFFFF ? -1 : g_reverse.Find(static_cast<char16_t>(code));
  if (byte >= 0)
    out += static_cast<char>(byte);
  else if (IsAccent(code))
    AddAccent(out, code);
  else if (code > 0xFFFF && !HasNoWidth(code))
    out += stand_in;
  else if (!HasNoWidth(code))
    AppendClosest(out, static_cast<char16_t>(code), stand_in);
}

std::string Utf16ToAnsi(std::u16string_view text, char stand_in) {
  std::string out;
  out.reserve(text.size());
  for (size_t i = 0; i < text.size();) AppendToAnsi(NextCodePoint(text, i), out, stand_in);
  return out;
}

size_t FirstLostInAnsi(std::u16string_view text) {
  char32_t before = 0;
  for (size_t at = 0; at < text.size();) {
    const size_t start = at;
    char32_t code = WithCedillaForComma(NextCodePoint(text, at));
    const bool accent = IsAccent(code);
    if (accent) code = code_pages::Compose(before, code);
    if (HasNoWidth(code)) continue;
    const auto narrow = static_cast<char16_t>(code);
    if (code == 0 && accent) return start;
    if (code != narrow || (g_reverse.Find(narrow) < 0 && (accent || !FindSubstitute(narrow)))) return start;
    before = code;
  }
  return text.npos;
}

std::string AnsiToUtf8(std::string_view text) {
  std::string out;
  out.reserve(text.size() + text.size() / 8);
  for (const char c : text) AppendUtf8(AnsiToUnicodeChar(c), out);
  return out;
}

std::string Utf8ToAnsi(std::string_view text, char stand_in) {
  std::string out;
  out.reserve(text.size());
  while (!text.empty()) {
    char32_t code = 0;
    const size_t length = DecodeUtf8(text, code);
    if (length == 0)
      out += stand_in;
    else
      AppendToAnsi(code, out, stand_in);
    text.remove_prefix(std::max<size_t>(length, 1));
  }
  return out;
}

bool IsValidUtf8(std::string_view text) {
  while (!text.empty()) {
    char32_t code = 0;
    const size_t length = DecodeUtf8(text, code);
    if (length == 0) return false;
    text.remove_prefix(length);
  }
  return true;
}

std::string FromCodePage(std::string_view text, CodePage page) {
  if (page == g_code_page) return std::string(text);
  const Page& source = FindPage(page);
  std::string out;
  out.reserve(text.size());
  for (const char c : text) AppendToAnsi(code_pages::ToUnicode(source, static_cast<unsigned char>(c)), out, '?');
  return out;
}

std::string ToCodePage(std::string_view text, CodePage page) {
  if (page == g_code_page) return std::string(text);
  const ReversePage target(FindPage(page));
  std::string out;
  out.reserve(text.size());
  for (const char c : text) {
    const char16_t code = AnsiToUnicodeChar(c);
    const int byte = target.Find(code);
    if (byte >= 0)
      out += static_cast<char>(byte);
    else
      AppendClosest(out, code, '?');
  }
  return out;
}

namespace {
CodePage OemPage() {
  switch (g_code_page) {
    case CodePage::Windows1250: return CodePage::Oem852;
    case CodePage::Windows1251: return CodePage::Oem866;
    default: return CodePage::Oem850;
  }
}
}  // namespace

std::string OemToAnsi(std::string_view text) { return FromCodePage(text, OemPage()); }
std::string AnsiToOem(std::string_view text) { return ToCodePage(text, OemPage()); }

}  // namespace quillbox
