#include "platform/data/engine/text/misread_text.h"

#include <algorithm>
#include <initializer_list>
#include <utility>

#include "platform/base/code_pages.h"
#include "platform/base/unicode.h"
#include "platform/data/engine/text/text_encoding.h"

namespace quillbox {

namespace {

bool IsPlain(std::string_view text) {
  return std::ranges::none_of(text, [](char c) { return c & 0x80; });
}

bool IsPlainLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

// The two bytes of an accented letter, each taken for a character.
bool IsTakenApart(char16_t first, char16_t second) {
  constexpr int kFirstByte = 0xC3, kLeast = 0x80, kMost = 0xBF;
  return std::ranges::any_of(std::initializer_list{CodePage::Oem850, CodePage::Windows1252}, [&](CodePage number) {
    const code_pages::Page& page = code_pages::FindPage(number);
    const int byte = code_pages::FromUnicode(page, second);
    return code_pages::FromUnicode(page, first) == kFirstByte && byte >= kLeast && byte <= kMost;
  });
}

}  // namespace

bool IsMisread(std::string_view stored) {
  if (IsPlain(stored)) return false;
  if (WeighUtf8(stored) == Utf8Evidence::Against) return true;
  const std::u16string text = Utf8ToUtf16(stored);
  return std::ranges::adjacent_find(text, IsTakenApart) != text.end();
}

void AddMendedWords(std::string_view stored, std::uint32_t record, std::map<std::string, std::uint32_t>& words) {
  constexpr std::size_t kEnough = 50;
  constexpr std::pair<std::string_view, std::string_view> kMarks[] = {{"„", "ä"}, {"”", "ö"}};
  if (IsPlain(stored)) return;
  for (const auto& [mark, letter] : kMarks) {
    for (std::size_t at = 0; (at = stored.find(mark, at)) != stored.npos; at += mark.size()) {
      std::size_t begin = at, end = at + mark.size();
      while (begin > 0 && IsPlainLetter(stored[begin - 1])) --begin;
      while (end < stored.size() && IsPlainLetter(stored[end])) ++end;
      if (begin == at || end == at + mark.size() || words.size() >= kEnough) continue;
      std::string word(stored.substr(begin, end - begin));
      words.emplace(word.replace(at - begin, mark.size(), letter), record);
    }
  }
}

}  // namespace quillbox
