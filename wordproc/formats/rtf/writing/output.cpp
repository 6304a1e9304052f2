#include "wordproc/formats/rtf/writing/output.h"

#include <charconv>

#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp::rtf {
namespace {

constexpr int kWrittenCodePage = 1252;

bool IsSyntax(char16_t c) { return c == u'\\' || c == u'{' || c == u'}'; }
bool IsPlain(char16_t c) { return c >= u' ' && c <= u'~' && !IsSyntax(c); }

// Words that older programs know, and that say more than the "?" behind a \u.
std::string_view WordOf(char16_t c) {
  switch (c) {
    case u'\u2002': return "\\enspace ";
    case u'\u2003': return "\\emspace ";
    case u'\u2005': return "\\qmspace ";
    case u'\u2011': return "\\_";
    default: return {};
  }
}

void AppendByte(int byte, std::string& bytes) {
  bytes += "\\'";
  TWPCustomTextWriter::PutHexByte(bytes, static_cast<unsigned char>(byte));
}

void AppendNameChar(char16_t c, std::string& bytes) {
  if (c >= 128) {
    bytes += "\\u" + std::to_string(c);
    return AppendByte(UnicodeToByte(c, static_cast<int>(ProcessCodePage())).value_or('?'), bytes);
  }
  if (c < u' ') return AppendByte(c, bytes);
  if (IsSyntax(c)) bytes += '\\';
  bytes += static_cast<char>(c);
}

}  // namespace

void Output::Put(std::string_view word, std::int64_t value) {
  char digits[24];
  bytes_ += word;
  bytes_.append(digits, std::to_chars(std::begin(digits), std::end(digits), value).ptr - digits);
}

void Output::PutIf(bool condition, std::string_view word) {
  if (condition) Put(word);
}

void Output::PutUnlessZero(std::string_view word, int value) {
  if (value != 0) Put(word, value);
}

void Output::PutByte(int byte) { AppendByte(byte, bytes_); }

void Output::PutHex(std::string_view data) {
  for (const char byte : data) TWPCustomTextWriter::PutHexByte(bytes_, static_cast<unsigned char>(byte));
}

void Output::PutText(std::u16string_view chars, int font) {
  while (!chars.empty()) {
    const auto plain_end = std::find_if_not(chars.begin(), chars.end(), IsPlain);
    const size_t start = bytes_.size(), plain = plain_end - chars.begin();
    bytes_.resize(start + plain);
    std::transform(chars.begin(), plain_end, bytes_.data() + start,
                   [](char16_t c) { return static_cast<char>(c); });
    if (plain == chars.size()) return;
    const char16_t c = chars[plain];
    chars.remove_prefix(plain + 1);
    if (c < 128) {
      PutAscii(static_cast<char>(c));
    } else if (const int byte = ByteInFont(c, font); byte >= 0) {
      PutByte(byte);
    } else if (const std::string_view word = WordOf(c); !word.empty()) {
      Put(word);
    } else {
      Put("\\u", c);
      Put(" ?");
    }
  }
}

void Output::PutAscii(char c) {
  if (IsSyntax(c)) {
    bytes_ += '\\';
    bytes_ += c;
  } else if (c == kTab) {
    Put("\\tab ");
  } else if (c == kLineBreak) {
    Put("\\line ");
  } else if (c > kRangeEnd) {
    PutByte(c);
  }
}

int Output::ByteInFont(char16_t c, int font) const {
  const int charset = text.Header.Fonts[font].Charset;
  if (charset == kSymbolCharset) return c < 256 ? c : -1;
  // In these sets a byte above 127 would be read together with the next one.
  for (const int double_byte : {128, 129, 130, 134, 136})
    if (charset == double_byte) return -1;
  // Only a file in Unicode names its code page, and only then is a font without a set a western one.
  const int usual =
      text.GetMemoryFormat() == fmRichTextUnicode ? kWrittenCodePage : static_cast<int>(ProcessCodePage());
  const std::optional<unsigned char> byte = UnicodeToByte(c, charset > 0 ? CharsetToCodePage(charset) : usual);
  return byte ? *byte : -1;
}

void Output::PutName(std::u16string_view name) { bytes_ += EscapeRtfText(name); }

void Output::PutBookmarkName(std::string_view name) {
  for (const char16_t c : DecodeName(name)) {
    const auto byte = c < 128 ? std::nullopt : UnicodeToByte(c, static_cast<int>(ProcessCodePage()));
    byte ? AppendByte(*byte, bytes_) : AppendNameChar(c, bytes_);
  }
}

std::string Output::TakeFrom(size_t size) {
  std::string taken = bytes_.substr(size);
  bytes_.resize(size);
  return taken;
}

int Output::FontSlot(std::string_view name) const {
  for (int slot = 0; slot < kFontSlots; ++slot)
    if (ascii::Same(text.Header.Fonts[slot].Name, name)) return slot;
  return 0;
}

std::string EscapeRtfText(std::u16string_view text) {
  std::string bytes;
  for (const char16_t c : text) AppendNameChar(c, bytes);
  return bytes;
}

std::string EscapeRtfString(std::u16string_view text) {
  std::string bytes;
  for (const char16_t c : text) {
    if (c == u' ' || c == 0)
      AppendByte(' ', bytes);
    else
      AppendNameChar(c, bytes);
  }
  return bytes;
}

}  // namespace quillbox::wp::rtf
