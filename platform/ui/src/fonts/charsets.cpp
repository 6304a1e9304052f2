#include "platform/ui/charsets.h"

#include <iconv.h>

#include "platform/base/ansi.h"
#include "platform/ui/src/fonts/fonts.h"

namespace quillbox {
namespace {

const char* EncodingOf(int charset) {
  static constexpr std::pair<int, const char*> kEncodings[] = {
      {77, "MACINTOSH"}, {128, "CP932"},  {129, "CP949"},  {134, "CP936"},  {136, "CP950"},
      {161, "CP1253"},   {162, "CP1254"}, {163, "CP1258"}, {177, "CP1255"}, {178, "CP1256"},
      {186, "CP1257"},   {204, "CP1251"}, {222, "CP874"},  {238, "CP1250"}, {255, "CP850"}};
  for (const auto& [number, name] : kEncodings)
    if (number == charset) return name;
  return nullptr;
}

// Bytes that stand for nothing become "?".
std::u16string Convert(iconv_t converter, std::string bytes) {
  std::u16string result(2 * bytes.size() + 1, u'\0');
  char* in = bytes.data();
  char* out = reinterpret_cast<char*>(result.data());
  size_t in_left = bytes.size(), out_left = result.size() * sizeof(char16_t);
  const auto written = [&] { return result.size() - out_left / sizeof(char16_t); };
  while (in_left > 0) {
    iconv(converter, &in, &in_left, &out, &out_left);
    iconv(converter, nullptr, nullptr, &out, &out_left);  // a letter that waited for its accent
    if (in_left == 0 || out_left == 0) break;
    result[written()] = u'?';
    out += sizeof(char16_t);
    out_left -= sizeof(char16_t);
    ++in;
    --in_left;
  }
  result.resize(written());
  return result;
}

}  // namespace

std::u16string CharsetTextToUnicode(std::string_view text, int charset) {
  const char* encoding = EncodingOf(charset);
  if (!encoding) return AnsiToUtf16(text);
  iconv_t converter = iconv_open("UTF-16LE", encoding);
  if (reinterpret_cast<std::intptr_t>(converter) == -1) return AnsiToUtf16(text);
  const QScopeGuard close([converter] { iconv_close(converter); });
  return Convert(converter, std::string(text));
}

std::u16string FontTextToUnicode(std::string_view text, const std::string& font_name, int charset) {
  if (!IsSymbolFont(font_name)) return CharsetTextToUnicode(text, charset);
  std::u16string result;
  for (const char byte : text) result += SymbolToUnicode(font_name, static_cast<unsigned char>(byte));
  return result;
}

char16_t FontByteToUnicode(char byte, const std::string& font_name, int charset) {
  const std::u16string text = FontTextToUnicode({&byte, 1}, font_name, charset);
  return text.empty() ? u'?' : text.front();
}

}  // namespace quillbox
