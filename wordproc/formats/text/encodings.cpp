#include "wordproc/formats/text/encodings.h"

#include <iconv.h>

#include <array>
#include <cerrno>
#include <optional>

#include "platform/base/ansi.h"

namespace quillbox::wp {
namespace {

constexpr char16_t kReplacement = 0xFFFD;

// One of the system's converters into UTF-16.
class Converter {
 public:
  explicit Converter(const std::string& encoding) : handle_(iconv_open("UTF-16LE", encoding.c_str())) {}
  Converter(const Converter&) = delete;
  Converter& operator=(const Converter&) = delete;
  ~Converter() {
    if (Exists()) iconv_close(handle_);
  }
  bool Exists() const { return reinterpret_cast<std::intptr_t>(handle_) != -1; }

  // Gives the number of bytes at the end that lack their rest.
  size_t Append(std::string_view bytes, std::u16string& text) {
    char* in = const_cast<char*>(bytes.data());
    size_t left = bytes.size();
    for (int error = 0; left > 0 && error != EINVAL;) {
      error = Step(&in, &left, text);
      if (error != EILSEQ) continue;
      text += kReplacement;
      if (left > 0) ++in, --left;
    }
    Step(nullptr, nullptr, text);  // some converters hold a letter back in case an accent follows
    return left;
  }

 private:
  int Step(char** in, size_t* left, std::u16string& text) {
    std::array<char16_t, 512> buffer;
    char* out = reinterpret_cast<char*>(buffer.data());
    size_t room = sizeof buffer;
    const int error = iconv(handle_, in, left, &out, &room) == static_cast<size_t>(-1) ? errno : 0;
    text.append(buffer.data(), buffer.size() - room / sizeof(char16_t));
    return error;
  }

  iconv_t handle_;
};

std::optional<std::u16string> DecodeAs(const std::string& encoding, std::string_view bytes) {
  Converter converter(encoding);
  if (!converter.Exists()) return std::nullopt;
  std::u16string text;
  if (converter.Append(bytes, text) > 0) text += kReplacement;
  return text;
}

// The text of bytes that say by themselves that they are Unicode.
std::optional<std::u16string> DecodeUnicode(std::string_view bytes) {
  if (bytes.starts_with("\xFF\xFE")) return DecodeAs("UTF-16LE", bytes.substr(2));
  if (bytes.starts_with("\xFE\xFF")) return DecodeAs("UTF-16BE", bytes.substr(2));
  if (bytes.starts_with(kUtf8ByteOrderMark)) return DecodeAs("UTF-8", bytes.substr(kUtf8ByteOrderMark.size()));
  if (IsValidUtf8(bytes)) return DecodeAs("UTF-8", bytes);
  return std::nullopt;
}

// What "charset=" or "encoding=" says near the top of a page.
std::string DeclaredEncoding(std::string_view html) {
  constexpr size_t kTopOfPage = 4096;
  const std::string top = LowerCase(html.substr(0, kTopOfPage));
  for (const std::string_view key : {"charset=", "encoding="}) {
    const size_t found = top.find(key);
    const size_t start = found == top.npos ? found : top.find_first_not_of("\"' ", found + key.size());
    if (start == top.npos) continue;
    const size_t end = top.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789-_", start);
    const std::string name = top.substr(start, end - start);
    // Pages that claim these mean Windows' superset, or are not what they claim.
    if (name == "iso-8859-1" || name == "us-ascii" || name == "latin1") return "CP1252";
    return name.starts_with("utf") || name == "unicode" ? "" : name;
  }
  return "";
}

std::string MarkedUtf8WithCrLf(std::u16string_view text) {
  std::string bytes(kUtf8ByteOrderMark);
  for (size_t start = 0; start < text.size();) {
    const size_t end = std::min(text.find(u'\n', start), text.size());
    AppendUtf8(text.substr(start, end - start), bytes);
    if (end < text.size()) bytes += bytes.ends_with('\r') ? "\n" : "\r\n";
    start = end + 1;
  }
  return bytes;
}

}  // namespace

void AppendCodePoint(char32_t code_point, std::u16string& text) {
  if (code_point > 0x10FFFF) code_point = kReplacement;
  if (code_point <= 0xFFFF) return text.push_back(static_cast<char16_t>(code_point));
  text += static_cast<char16_t>(0xD800 + ((code_point - 0x10000) >> 10));
  text += static_cast<char16_t>(0xDC00 + (code_point & 0x3FF));
}

char32_t NextCodePoint(std::u16string_view text, size_t& at) {
  const char32_t first = text[at++];
  if ((first & 0xF800) != 0xD800) return first;
  if (first >= 0xDC00 || at == text.size() || (text[at] & 0xFC00) != 0xDC00) return kReplacement;
  return 0x10000 + ((first & 0x3FF) << 10) + (text[at++] & 0x3FF);
}

void AppendUtf8(std::u16string_view text, std::string& bytes) {
  for (size_t at = 0; at < text.size();) {
    const char32_t code = NextCodePoint(text, at);
    const int trailing = (code >= 0x80) + (code >= 0x800) + (code >= 0x10000);
    constexpr unsigned kFirstByte[] = {0, 0xC0, 0xE0, 0xF0};
    bytes += static_cast<char>(kFirstByte[trailing] | code >> 6 * trailing);
    for (int i = trailing - 1; i >= 0; --i) bytes += static_cast<char>(0x80 | (code >> 6 * i & 0x3F));
  }
}

std::u16string DecodeDocumentBytes(std::string_view bytes) {
  if (!bytes.starts_with(kUtf8ByteOrderMark)) return AnsiToUtf16(bytes);
  return DecodeUnicode(bytes).value_or(u"");
}

std::string PrepareForeignText(std::string_view bytes) {
  const std::optional<std::u16string> text = DecodeUnicode(bytes);
  return MarkedUtf8WithCrLf(text ? *text : AnsiToUtf16(bytes));
}

std::string PrepareForeignHtml(std::string_view bytes) {
  std::optional<std::u16string> text = DecodeUnicode(bytes);
  if (const std::string declared = DeclaredEncoding(bytes); !text && !declared.empty())
    text = DecodeAs(declared, bytes);
  return MarkedUtf8WithCrLf(text ? *text : AnsiToUtf16(bytes));
}

}  // namespace quillbox::wp
