#include "platform/base/collation.h"

#include <algorithm>

#include "platform/base/code_pages.h"

namespace quillbox {
namespace {

// No two bytes of a page have the same three weights, so texts with equal keys
// are equal.
struct Weights {
  unsigned char primary[256];      // from 2 on
  unsigned char accent[256];       // 2: none
  unsigned char letter_case[256];  // 2: lower, 3: upper
};
constexpr unsigned char kSeparator = 1;

constexpr Weights Build(const code_pages::Page& page) {
  Weights w{};
  int letters[256] = {};  // places in the table of letters
  bool used[128] = {};
  for (int i = 0; i < 256; ++i) {
    w.accent[i] = w.letter_case[i] = 2;
    letters[i] = code_pages::FindLetter(code_pages::ToUnicode(page, static_cast<unsigned char>(i)));
    if (letters[i] >= 0) used[code_pages::kLetters[letters[i]].order] = true;
  }
  unsigned char next = 2;
  const auto is_digit = [](int i) { return i >= '0' && i <= '9'; };
  w.primary[static_cast<int>('!')] = next++;
  for (int i = 0; i < 256; ++i)
    if (letters[i] < 0 && !is_digit(i) && i != '!') w.primary[i] = next++;
  for (int i = '0'; i <= '9'; ++i) w.primary[i] = next++;
  unsigned char of_order[128] = {};
  for (int order = 0; order < 128; ++order)
    if (used[order]) of_order[order] = next++;
  for (int i = 0; i < 256; ++i) {
    if (letters[i] < 0) continue;
    const code_pages::Letter& letter = code_pages::kLetters[letters[i]];
    w.primary[i] = of_order[letter.order];
    w.accent[i] = static_cast<unsigned char>(2 + letter.accent);
    if (letter.code != letter.lower) w.letter_case[i] = 3;
  }
  return w;
}

constinit Weights g_weights = Build(code_pages::FindPage(CodePage::Windows1252));

template <bool kCase>
int Compare(std::string_view a, std::string_view b) {
  const Weights& w = g_weights;
  const size_t common = std::min(a.size(), b.size());
  int accent = 0, letter_case = 0;
  for (size_t i = 0; i < common; ++i) {
    const auto x = static_cast<unsigned char>(a[i]), y = static_cast<unsigned char>(b[i]);
    if (x == y) continue;
    if (const int d = w.primary[x] - w.primary[y]) return d;
    if (accent == 0) accent = w.accent[x] - w.accent[y];
    if (kCase && letter_case == 0) letter_case = w.letter_case[x] - w.letter_case[y];
  }
  if (a.size() != b.size()) return a.size() < b.size() ? -1 : 1;
  return accent ? accent : letter_case;
}

void AppendWeights(std::string& key, std::string_view text, const unsigned char (&weights)[256]) {
  size_t length = text.size();
  while (length > 0 && weights[static_cast<unsigned char>(text[length - 1])] == 2) --length;
  for (const char c : text.substr(0, length)) key += static_cast<char>(weights[static_cast<unsigned char>(c)]);
}

char FoldAscii(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }

}  // namespace

void code_pages::BuildCollation(const Page& page) { g_weights = Build(page); }

int AnsiCompareStr(std::string_view a, std::string_view b) { return Compare<true>(a, b); }
int AnsiCompareText(std::string_view a, std::string_view b) { return Compare<false>(a, b); }

std::string CollationKey(std::string_view text, bool case_sensitive) {
  std::string key;
  key.reserve(text.size() + 2);
  for (const char c : text) key += static_cast<char>(g_weights.primary[static_cast<unsigned char>(c)]);
  // Levels without a difference from the least weight add nothing: most keys are as long as their text.
  const size_t primary = key.size();
  key += static_cast<char>(kSeparator);
  AppendWeights(key, text, g_weights.accent);
  size_t used = key.size() > primary + 1 ? key.size() : primary;
  if (case_sensitive) {
    const size_t before = key.size() + 1;
    key += static_cast<char>(kSeparator);
    AppendWeights(key, text, g_weights.letter_case);
    if (key.size() > before) used = key.size();
  }
  key.resize(used);
  return key;
}

int CompareText(std::string_view a, std::string_view b) {
  const size_t common = std::min(a.size(), b.size());
  for (size_t i = 0; i < common; ++i) {
    const auto x = static_cast<unsigned char>(FoldAscii(a[i])), y = static_cast<unsigned char>(FoldAscii(b[i]));
    if (x != y) return x - y;
  }
  return a.size() == b.size() ? 0 : a.size() < b.size() ? -1 : 1;
}

}  // namespace quillbox
