#include "wordproc/document/defs/characters.h"

#include <algorithm>
#include <array>
#include <map>
#include <numeric>

#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/utf16_decoder.h"

namespace quillbox::wp {
namespace {

using ByteTable = std::array<char16_t, 256>;

constexpr int kWesternCodePage = 1252, kUtf8CodePage = 65001;

// The name under which the system knows a page. Documents may give any number: an unknown one is western.
std::string SystemName(int code_page) {
  constexpr std::pair<int, const char*> kNamed[] = {
      {10000, "MACINTOSH"}, {10007, "MAC-CYRILLIC"}, {10029, "MAC-CENTRALEUROPE"}, {kUtf8CodePage, "UTF-8"}};
  constexpr int kNumbered[] = {437, 737, 775, 850, 852,  855,  857,  860,  861,  862,  863,  865,  866,  869, 874,
                               932, 936, 949, 950, 1250, 1251, 1252, 1253, 1254, 1255, 1256, 1257, 1258, 1361};
  for (const auto& [number, name] : kNamed)
    if (number == code_page) return name;
  return "CP" + std::to_string(std::count(std::begin(kNumbered), std::end(kNumbered), code_page)
                                   ? code_page
                                   : kWesternCodePage);
}

bool HasLongCharacters(int code_page) {
  return code_page == 932 || code_page == 936 || code_page == 949 || code_page == 950 || code_page == 1361 ||
         code_page == kUtf8CodePage;
}

// Nothing unless the byte is exactly one character.
std::optional<char16_t> DecodeByte(Utf16Decoder& decoder, char byte) {
  if (!decoder.Exists()) return std::nullopt;
  std::string_view rest(&byte, 1);
  std::u16string text;
  decoder.Decode(rest, text);
  decoder.Finish(text);
  if (!rest.empty() || text.size() != 1) return std::nullopt;
  return text[0];
}

// A byte that begins no character stands for itself.
std::u16string DecodeText(Utf16Decoder& decoder, std::string_view bytes) {
  std::u16string text;
  while (decoder.Decode(bytes, text) != Utf16Decoder::End::Done && !bytes.empty()) {
    text += static_cast<unsigned char>(bytes.front());
    bytes.remove_prefix(1);
  }
  return text;
}

const ByteTable& TableOf(int code_page) {
  static std::map<std::string, ByteTable> tables;
  static std::pair<int, const ByteTable*> last;  // a text asks for the same page again and again
  if (last.second && last.first == code_page) return *last.second;
  const auto [place, is_new] = tables.try_emplace(SystemName(code_page));
  ByteTable& table = place->second;
  last = {code_page, &table};
  if (!is_new) return table;
  std::iota(table.begin(), table.end(), u'\0');
  Utf16Decoder decoder(SystemName(code_page));
  for (size_t byte = 128; byte < table.size(); ++byte)
    table[byte] = DecodeByte(decoder, static_cast<char>(byte)).value_or(table[byte]);
  return table;
}

}  // namespace

int HexToByte(std::string_view text) {
  if (text.empty() || !WPIsHexDigit(text[0])) return 0;
  const int low = text.size() > 1 ? std::max(HexDigitValue(text[1]), 0) : 0;
  return HexDigitValue(text[0]) * 16 + low;
}

bool HasSymbolCharset(std::string_view name) {
  return SameText(name, "wingdings") || SameText(name, "webdings") || SameText(name, "symbol");
}

int CharsetToCodePage(int charset) {
  switch (charset) {
    case 0: return 1252;
    case 77: return 10000;
    case 88: return 10029;
    case 89: return 10007;
    case 128: return 932;
    case 129: return 949;
    case 130: return 1361;
    case 134: return 936;
    case 136: return 950;
    case 161: return 1253;
    case 162: return 1254;
    case 163: return 1258;
    case 177: return 1255;
    case 178: return 1256;
    case 186: return 1257;
    case 204: return 1251;
    case 222: return 874;
    case 238: return 1250;
    case 254: return 437;
    case 255: return 850;
    default: return static_cast<int>(ProcessCodePage());
  }
}

char16_t ByteToUnicode(unsigned char byte, int code_page) { return byte < 128 ? byte : TableOf(code_page)[byte]; }

std::optional<unsigned char> UnicodeToByte(char16_t c, int code_page) {
  if (c < 128) return static_cast<unsigned char>(c);
  const ByteTable& table = TableOf(code_page);
  const auto found = std::find(table.begin(), table.end(), c);
  if (found == table.end()) return std::nullopt;
  return static_cast<unsigned char>(found - table.begin());
}

std::u16string DecodeCodePage(std::string_view bytes, int code_page) {
  if (HasLongCharacters(code_page)) {
    static std::map<int, Utf16Decoder> decoders;
    Utf16Decoder& decoder = decoders.try_emplace(code_page, SystemName(code_page)).first->second;
    if (decoder.Exists()) return DecodeText(decoder, bytes);
  }
  const ByteTable& table = TableOf(code_page);
  std::u16string text(bytes.size(), u'\0');
  std::transform(bytes.begin(), bytes.end(), text.begin(), [&table](unsigned char byte) { return table[byte]; });
  return text;
}

char16_t KeyCharToUnicode(char typed) { return AnsiToUnicodeChar(typed); }

}  // namespace quillbox::wp
