#pragma once

#include <array>
#include <string>
#include <string_view>

// The encodings that documents come in. Documents hold UTF-16; bytes are decoded as they are read.
namespace quillbox::wp {

inline constexpr int kUtf8CodePage = 65001;
inline constexpr std::string_view kUtf8ByteOrderMark = "\xEF\xBB\xBF";

// A Windows or Macintosh code page, by its number. One that the system lacks reads as page 1252.
class ByteDecoder {
 public:
  static const ByteDecoder& Of(int code_page);
  static const ByteDecoder& OfProcess();

  // True for a byte that is no character without those that follow it.
  bool IsLeadByte(unsigned char byte) const { return characters_[byte] == kLeadByte; }
  // Appends the characters of `bytes`. Gives the number of bytes at the end that lack their rest.
  size_t Append(std::string_view bytes, std::u16string& text) const;
  std::u16string Decode(std::string_view bytes) const;
  // The byte of a character, or -1.
  int Encode(char16_t character) const;

 private:
  static constexpr char16_t kLeadByte = 0xFFFF;
  explicit ByteDecoder(int code_page);

  int code_page_;
  std::array<char16_t, 256> characters_{};
};

// The code page of a font's character set; 0 when the set names none (default, symbol, unknown).
int CodePageOfCharset(int charset);

void AppendCodePoint(char32_t code_point, std::u16string& text);
// The character at `at`, which moves behind it; half a surrogate pair gives U+FFFD.
char32_t NextCodePoint(std::u16string_view text, size_t& at);
void AppendUtf8(std::u16string_view text, std::string& bytes);

// What a reader makes of a stream: UTF-8 behind a byte order mark, else the process code page.
std::u16string DecodeDocumentBytes(std::string_view bytes);

// Files and clipboard texts of other programs go through these before a reader sees them. UTF-8,
// UTF-16 and a page's declared character set become marked UTF-8; lone LFs become CR LF.
std::string PrepareForeignText(std::string_view bytes);
std::string PrepareForeignHtml(std::string_view bytes);

}  // namespace quillbox::wp
