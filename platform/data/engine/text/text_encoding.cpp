#include "platform/data/engine/text/text_encoding.h"

#include <algorithm>
#include <bit>

#include "platform/base/code_pages.h"
#include "platform/base/unicode.h"
#include "platform/base/utf16_decoder.h"

namespace quillbox {

namespace {

constexpr unsigned kAscii = 0x80;
constexpr char32_t kLastOfSixteenBits = 0xFFFF;
// Where several fit equally well, the first is taken.
constexpr CodePage kWindowsPages[] = {CodePage::Windows1252, CodePage::Windows1250, CodePage::Windows1251,
                                      CodePage::Windows1253, CodePage::Windows1254, CodePage::Windows1257};

unsigned Byte(char c) { return static_cast<unsigned char>(c); }
bool IsAscii(char c) { return Byte(c) < kAscii; }

// The accent or the character without width that stands there, and so belongs to the letter before it.
std::size_t DependentAt(std::string_view text, std::size_t at, char32_t& code) {
  constexpr unsigned kFirstLead = 0xCC;
  if (at >= text.size() || Byte(text[at]) < kFirstLead) return 0;
  const std::size_t length = DecodeUtf8(text.substr(at), code);
  return length > 0 && (IsAccent(code) || HasNoWidth(code)) ? length : 0;
}

// In UTF-8, what is the same in every code page.
bool PlainAt(std::string_view text, std::size_t at) {
  char32_t next = 0;
  return IsAscii(text[at]) && DependentAt(text, at + 1, next) == 0;
}

struct Utf8Character {
  enum class State { Whole, Cut, Invalid } state;
  std::size_t length;
  char32_t code;
};

// `text` does not begin with a plain character.
Utf8Character FirstUtf8(std::string_view text) {
  using State = Utf8Character::State;
  const int leading_ones = std::countl_one(static_cast<unsigned char>(text[0]));
  if (leading_ones == 1 || leading_ones > 4) return {State::Invalid, 1, 0};
  auto length = static_cast<std::size_t>(std::max(leading_ones, 1));
  for (std::size_t i = 1; i < length; ++i) {
    if (text.find_first_not_of(' ', i) == std::string_view::npos) return {State::Cut, i, 0};
    if ((Byte(text[i]) & 0xC0) != 0x80) return {State::Invalid, 1, 0};
  }
  char32_t code = 0;
  if (DecodeUtf8(text, code) == 0) return {State::Invalid, 1, 0};
  char32_t next = 0;
  while (const std::size_t more = DependentAt(text, length, next)) {
    if (const char32_t composed = code_pages::Compose(code, next)) code = composed;
    length += more;
  }
  return {State::Whole, length, code};
}

template <class Visit>
void ForEachUtf8(std::string_view text, Visit visit) {
  for (std::size_t i = 0; i < text.size();) {
    if (PlainAt(text, i)) {
      ++i;
      continue;
    }
    const Utf8Character character = FirstUtf8(text.substr(i));
    visit(character);
    i += character.length;
  }
}

// The name by which the C library knows an encoding.
std::string LibraryName(std::string_view name) {
  std::string plain = UpperCase(name);
  std::erase_if(plain, [](char c) { return !IsDigit(c) && (c < 'A' || c > 'Z'); });
  for (const std::string_view prefix : {"WINDOWS", "ANSI", "OEM", "ISO", "CP"})
    if (plain.starts_with(prefix)) plain.erase(0, prefix.size());
  if (plain == "65001") return "UTF8";
  if (plain.starts_with("8859")) return "ISO-8859-" + plain.substr(4);
  return !plain.empty() && IsDigit(plain[0]) ? "CP" + plain : plain;
}

std::optional<std::array<char16_t, 128>> UpperHalfFromLibrary(const std::string& name) {
  Utf16Decoder decoder(name);
  if (!decoder.Exists()) return std::nullopt;
  std::array<char16_t, 128> half{};
  for (unsigned i = 0; i < half.size(); ++i) {
    const auto byte = static_cast<char>(kAscii + i);
    std::string_view bytes(&byte, 1);
    std::u16string character;
    const Utf16Decoder::End end = decoder.Decode(bytes, character);
    if (end == Utf16Decoder::End::Cut) return std::nullopt;  // only the start of a character
    decoder.Finish(character);
    half[i] = end == Utf16Decoder::End::Invalid ? static_cast<char16_t>(kAscii + i) : character[0];
  }
  return half;
}

}  // namespace

TextEncoding::TextEncoding(CodePage page) : kind_(Kind::OneByte), page_(page) {
  std::copy_n(code_pages::FindPage(page).high, upper_half_.size(), upper_half_.begin());
}

TextEncoding TextEncoding::Utf8() {
  TextEncoding encoding;
  encoding.kind_ = Kind::Utf8;
  return encoding;
}

std::optional<TextEncoding> TextEncoding::Named(std::string_view name) {
  const std::string known = LibraryName(name);
  if (known.empty()) return std::nullopt;
  if (known == "UTF8") return Utf8();
  for (const code_pages::Page& page : code_pages::kPages)
    if (known == "CP" + std::to_string(page.number)) return TextEncoding(static_cast<CodePage>(page.number));
  const auto half = UpperHalfFromLibrary(known);
  if (!half) return std::nullopt;
  TextEncoding encoding;
  encoding.kind_ = Kind::OneByte;
  encoding.upper_half_ = *half;
  return encoding;
}

const TextEncoding::Tables& TextEncoding::CurrentTables() const {
  if (tables_.process == ProcessCodePage()) return tables_;
  tables_.process = ProcessCodePage();
  for (unsigned i = 0; i < upper_half_.size(); ++i) {
    const std::string shown = Utf16ToAnsi({&upper_half_[i], 1}, kStandInOfTexts);
    tables_.to_process[i] = shown.size() == 1 ? shown[0] : kStandInOfTexts;
    const char16_t code = AnsiToUnicodeChar(static_cast<char>(kAscii + i));
    const auto found = std::find(upper_half_.begin(), upper_half_.end(), code);
    tables_.to_file[i] = static_cast<char>(found == upper_half_.end() ? 0 : kAscii + (found - upper_half_.begin()));
  }
  return tables_;
}

std::size_t TextEncoding::ShowFirst(std::string_view stored, std::string& shown) const {
  if (Same() || (IsUtf8() ? PlainAt(stored, 0) : IsAscii(stored[0]))) {
    shown += stored[0];
    return 1;
  }
  if (kind_ == Kind::OneByte) {
    shown += CurrentTables().to_process[Byte(stored[0]) - kAscii];
    return 1;
  }
  const Utf8Character character = FirstUtf8(stored);
  if (character.state != Utf8Character::State::Whole) {
    shown += character.state == Utf8Character::State::Cut ? kStandInOfTexts : stored[0];  // most likely ANSI text
  } else {
    const std::string closest = Utf8ToAnsi(stored.substr(0, character.length), kStandInOfTexts);
    shown += closest.size() <= character.length ? closest : std::string(1, kStandInOfTexts);
  }
  return character.length;
}

std::size_t TextEncoding::ToProcess(char* text, std::size_t length) const {
  if (Same()) return length;
  std::size_t out = 0;
  std::string shown;
  for (std::size_t in = 0; in < length;) {
    if (IsUtf8() ? PlainAt({text, length}, in) : IsAscii(text[in])) {
      text[out++] = text[in++];
      continue;
    }
    shown.clear();
    in += ShowFirst({text + in, length - in}, shown);
    out += shown.copy(text + out, shown.size());
  }
  return out;
}

bool TextEncoding::AppendToFile(char shown, std::string& stored) const {
  if (IsAscii(shown) || Same()) {
    stored += shown;
  } else if (kind_ == Kind::Utf8) {
    stored += AnsiToUtf8({&shown, 1});
  } else if (const char byte = CurrentTables().to_file[Byte(shown) - kAscii]) {
    stored += byte;
  } else {
    return false;
  }
  return true;
}

std::string TextEncoding::ToFile(std::string_view text) const {
  std::string stored;
  for (const char c : text)
    if (!AppendToFile(c, stored)) stored += '?';
  return stored;
}

void TextEncoding::Count(std::string_view stored, CharacterCounts& counts) const {
  if (kind_ == Kind::Utf8) {
    ForEachUtf8(stored, [&](const Utf8Character& character) {
      if (character.state == Utf8Character::State::Whole && !HasNoWidth(character.code)) ++counts[character.code];
    });
  } else if (kind_ == Kind::OneByte) {
    for (const char c : stored)
      if (!IsAscii(c)) ++counts[upper_half_[Byte(c) - kAscii]];
  }
}

CharacterCounts TextEncoding::Repertoire() const {
  CharacterCounts counts;
  for (const char16_t code : upper_half_) counts[code] = 1;
  return counts;
}

Utf8Evidence WeighUtf8(std::string_view stored) {
  bool whole = false, invalid = false;
  ForEachUtf8(stored, [&](const Utf8Character& character) {
    whole = whole || character.state == Utf8Character::State::Whole;
    invalid = invalid || character.state == Utf8Character::State::Invalid;
  });
  return invalid ? Utf8Evidence::Against : whole ? Utf8Evidence::For : Utf8Evidence::None;
}

std::uint64_t CountLacking(CodePage page, const CharacterCounts& counts) {
  std::uint64_t lacking = 0;
  for (const auto& [code, count] : counts)
    if (code > kLastOfSixteenBits ||
        code_pages::FromUnicode(code_pages::FindPage(page), static_cast<char16_t>(code)) < 0)
      lacking += count;
  return lacking;
}

CodePage BestWindowsPage(const CharacterCounts& counts) {
  return *std::min_element(std::begin(kWindowsPages), std::end(kWindowsPages), [&](CodePage a, CodePage b) {
    return CountLacking(a, counts) < CountLacking(b, counts);
  });
}

}  // namespace quillbox
