#include "platform/data/engine/text/misread_text.h"

#include <algorithm>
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

// An accented letter inside a word that was read as the two characters of its bytes. The first is always the same.
bool HoldsLetterTakenApart(std::string_view stored, std::string_view first, CodePage page) {
  constexpr int kLeast = 0x80, kMost = 0xBF;
  for (std::size_t at = 0; (at = stored.find(first, at)) != stored.npos;) {
    char32_t second = 0;
    const std::size_t length = DecodeUtf8(stored.substr(at += first.size()), second), behind = at + length;
    if (length == 0 || second > 0xFFFF || behind >= stored.size() || !IsPlainLetter(stored[behind])) continue;
    const int byte = code_pages::FromUnicode(code_pages::FindPage(page), static_cast<char16_t>(second));
    if (byte >= kLeast && byte <= kMost) return true;
  }
  return false;
}

}  // namespace

bool IsMisread(std::string_view stored) {
  if (IsPlain(stored)) return false;
  return WeighUtf8(stored) == Utf8Evidence::Against || HoldsLetterTakenApart(stored, "├", CodePage::Oem850) ||
         HoldsLetterTakenApart(stored, "Ã", CodePage::Windows1252);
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
