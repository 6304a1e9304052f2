#include "controls/el/tools/strings.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox::el {
namespace {

std::string_view TakeToken(std::string_view& text) {
  const std::string_view token = text.substr(0, text.find(' '));
  text.remove_prefix(std::min(text.size(), token.size() + 1));
  return token;
}

}  // namespace

bool ReplaceOnce(std::string& text, std::string_view find, std::string_view replacement) {
  const size_t at = find.empty() ? std::string::npos : text.find(find);
  if (at == std::string::npos) return false;
  text.replace(at, find.size(), replacement);
  return true;
}

int LastPos(std::string_view sub, std::string_view text) {
  const size_t at = sub.empty() ? std::string_view::npos : text.rfind(sub);
  return at == std::string_view::npos ? 0 : static_cast<int>(at) + 1;
}

void ExtractText(std::string& text, int from, int count, std::string& extracted) {
  extracted.clear();
  if (from < 1 || from > std::ssize(text) || count < 1) return;
  extracted = text.substr(from - 1, count);
  text.erase(from - 1, count);
}

bool StartsWithAt(std::string_view text, int index, std::string_view sub) {
  return index >= 1 && index <= std::ssize(text) && text.substr(index - 1).starts_with(sub);
}

std::string_view TrimBlanks(std::string_view text) { return Trimmed(text, " \t"); }

bool TryHexToInt(std::string_view text, int& value) {
  if (text.starts_with('$')) text.remove_prefix(1);
  text = TrimBlanks(text);
  const bool negative = text.starts_with('-');
  if (negative || text.starts_with('+')) text.remove_prefix(1);
  if (text.empty()) return false;
  std::uint32_t sum = 0;
  for (const char c : text) {
    const int digit = HexDigitValue(c);
    if (digit < 0) return false;
    sum = sum * 16 + static_cast<std::uint32_t>(digit);
  }
  value = static_cast<int>(negative ? 0 - sum : sum);
  return true;
}

int HexToInt(std::string_view text) {
  int value = 0;
  if (!TryHexToInt(text, value)) throw EConvertError(Format("'%s' is not a valid integer value", {text}));
  return value;
}

int HexToIntDef(std::string_view text, int fallback) {
  TryHexToInt(text, fallback);
  return fallback;
}

bool TryTextToInt(std::string_view text, int& value) {
  std::int64_t wide = 0;
  if (!TryStrToInt(text, wide) || wide != static_cast<int>(wide)) return false;
  value = static_cast<int>(wide);
  return true;
}

int TextToIntDef(std::string_view text, int fallback) {
  TryTextToInt(text, fallback);
  return fallback;
}

std::string Int64ToText(std::int64_t value) {
  return IntToStr(static_cast<std::int32_t>(value)) + '.' + IntToStr(value >> 32);
}

std::string BinaryToText(std::string_view data) {
  std::string text = std::string(kBinaryMark) + ' ' + IntToHex(data.size(), 1) + ' ';
  for (const char byte : data) text.append(IntToHex(static_cast<unsigned char>(byte), 2)).append(" ");
  return text;
}

bool TextToBinary(std::string_view text, std::string& data) {
  data.clear();
  if (!text.starts_with(kBinaryMark)) return false;
  text.remove_prefix(std::min(text.size(), kBinaryMark.size() + 1));
  int count = 0;
  if (!TryHexToInt(TakeToken(text), count) || count < 0) return false;
  for (int byte = 0; std::ssize(data) < count; data += static_cast<char>(byte))
    if (!TryHexToInt(TakeToken(text), byte)) return false;
  return true;
}

}  // namespace quillbox::el
