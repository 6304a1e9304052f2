#include "wordproc/formats/text/encodings.h"

#include <optional>

#include "platform/base/ansi.h"
#include "platform/base/utf16_decoder.h"

namespace quillbox::wp {
namespace {

std::optional<std::u16string> DecodeAs(const std::string& encoding, std::string_view bytes) {
  Utf16Decoder decoder(encoding);
  if (!decoder.Exists()) return std::nullopt;
  std::u16string text;
  while (decoder.Decode(bytes, text) == Utf16Decoder::End::Invalid) {
    text += kReplacementCharacter;
    if (!bytes.empty()) bytes.remove_prefix(1);
  }
  decoder.Finish(text);
  if (!bytes.empty()) text += kReplacementCharacter;  // they lack their rest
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
