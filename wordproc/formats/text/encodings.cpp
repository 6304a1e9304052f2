#include "wordproc/formats/text/encodings.h"

#include <iconv.h>

#include <cerrno>
#include <map>
#include <memory>
#include <mutex>
#include <optional>

#include "platform/base/ansi.h"

namespace quillbox::wp {
namespace {

constexpr char16_t kReplacement = 0xFFFD;
constexpr int kWestern = 1252;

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

// The name under which the system knows a page; empty for a number that is no page of documents.
std::string SystemName(int code_page) {
  switch (code_page) {
    case 10000: return "MACINTOSH";
    case 10007: return "MAC-CYRILLIC";
    case 10029: return "MAC-CENTRALEUROPE";
    case kUtf8CodePage: return "UTF-8";
    default: break;
  }
  constexpr int kOthers[] = {437, 737, 775, 850, 852, 855, 857, 860, 861, 862,
                             863, 865, 866, 869, 874, 932, 936, 949, 950, 1361};
  const bool known = (code_page >= 1250 && code_page <= 1258) ||
                     std::find(std::begin(kOthers), std::end(kOthers), code_page) != std::end(kOthers);
  return known ? "CP" + std::to_string(code_page) : "";
}

Converter& ConverterOf(int code_page) {
  thread_local std::map<int, Converter> converters;
  if (const auto found = converters.find(code_page); found != converters.end()) return found->second;
  return converters.try_emplace(code_page, SystemName(code_page)).first->second;
}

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

ByteDecoder::ByteDecoder(int code_page) : code_page_(code_page) {
  for (size_t byte = 0; byte < characters_.size(); ++byte) {
    characters_[byte] = static_cast<char16_t>(byte);  // also for a byte that the page leaves open
    if (byte < 128 || !ConverterOf(code_page).Exists()) continue;
    std::u16string text;
    if (ConverterOf(code_page).Append(std::string(1, static_cast<char>(byte)), text) > 0)
      characters_[byte] = kLeadByte;
    else if (!text.empty() && text[0] != kReplacement)
      characters_[byte] = text[0];
  }
}

const ByteDecoder& ByteDecoder::Of(int code_page) {
  static std::mutex lock;
  static std::map<int, ByteDecoder> decoders;
  const std::lock_guard guard(lock);
  if (const auto found = decoders.find(code_page); found != decoders.end()) return found->second;
  if (SystemName(code_page).empty() || !ConverterOf(code_page).Exists()) code_page = kWestern;
  if (const auto found = decoders.find(code_page); found != decoders.end()) return found->second;
  return decoders.emplace(code_page, ByteDecoder(code_page)).first->second;
}

const ByteDecoder& ByteDecoder::OfProcess() { return Of(static_cast<int>(ProcessCodePage())); }

size_t ByteDecoder::Append(std::string_view bytes, std::u16string& text) const {
  const size_t start = text.size();
  text.resize(start + bytes.size());
  char16_t* out = text.data() + start;
  for (size_t i = 0; i < bytes.size(); ++i) {
    out[i] = characters_[static_cast<unsigned char>(bytes[i])];
    if (out[i] != kLeadByte) continue;
    text.resize(start + i);
    return ConverterOf(code_page_).Append(bytes.substr(i), text);
  }
  return 0;
}

std::u16string ByteDecoder::Decode(std::string_view bytes) const {
  std::u16string text;
  if (Append(bytes, text) > 0) text += kReplacement;
  return text;
}

int ByteDecoder::Encode(char16_t character) const {
  if (character < characters_.size() && characters_[character] == character) return character;
  const auto found = std::find(characters_.begin(), characters_.end(), character);
  return found == characters_.end() || character == kLeadByte ? -1 : static_cast<int>(found - characters_.begin());
}

int CodePageOfCharset(int charset) {
  constexpr std::pair<int, int> kPages[] = {{0, 1252},   {77, 10000}, {88, 10029}, {89, 10007}, {128, 932},
                                            {129, 949},  {130, 1361}, {134, 936},  {136, 950},  {161, 1253},
                                            {162, 1254}, {163, 1258}, {177, 1255}, {178, 1256}, {186, 1257},
                                            {204, 1251}, {222, 874},  {238, 1250}, {254, 437},  {255, 850}};
  for (const auto& [set, page] : kPages)
    if (set == charset) return page;
  return 0;
}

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
  if (!bytes.starts_with(kUtf8ByteOrderMark)) return ByteDecoder::OfProcess().Decode(bytes);
  return ByteDecoder::Of(kUtf8CodePage).Decode(bytes.substr(kUtf8ByteOrderMark.size()));
}

std::string PrepareForeignText(std::string_view bytes) {
  const std::optional<std::u16string> text = DecodeUnicode(bytes);
  return MarkedUtf8WithCrLf(text ? *text : ByteDecoder::OfProcess().Decode(bytes));
}

std::string PrepareForeignHtml(std::string_view bytes) {
  std::optional<std::u16string> text = DecodeUnicode(bytes);
  if (const std::string declared = DeclaredEncoding(bytes); !text && !declared.empty())
    text = DecodeAs(declared, bytes);
  return MarkedUtf8WithCrLf(text ? *text : ByteDecoder::OfProcess().Decode(bytes));
}

}  // namespace quillbox::wp
