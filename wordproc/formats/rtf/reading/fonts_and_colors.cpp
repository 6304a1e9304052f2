#include "wordproc/formats/rtf/reading/fonts_and_colors.h"

#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/colors.h"

namespace quillbox::wp::rtf {
namespace {

constexpr size_t kLongestFontName = 255;
constexpr int kWesternCodePage = 1252, kUtf8CodePage = 65001;

}  // namespace

void FontTable::Begin() {
  reading_.Enter(Destination::FontTable, [this](std::u16string_view) {
    Complete();
    UseName(0);
    SelectDefault();
  });
}

void FontTable::Apply(const Command& command) {
  if (command.word == Word::Font) {
    Complete();  // some writers leave out the semicolon
    number_ = command.value;
  }
  if (command.word == Word::FontCharset) font_.charset = std::clamp(command.value, 0, 255);
  if (command.word == Word::FontCodePage) font_.code_page = command.value;
  reading_.group.code_page = font_.charset > kSymbolCharset ? CodePageOf(font_) : 0;  // for the name
}

void FontTable::TakeChars(std::u16string_view chars) {
  for (const char16_t c : chars) {
    if (c == u';')
      Complete();
    else if (font_.name.size() < kLongestFontName)
      font_.name += c;
  }
}

void FontTable::Complete() {
  if (number_ >= 0) {
    if (HasSymbolCharset(NameOf(font_.name))) font_.charset = kSymbolCharset;
    font_.code_page = CodePageOf(font_);
    fonts_[number_] = std::move(font_);
  }
  font_ = {};
  number_ = -1;
}

int FontTable::CodePageOf(const Font& font) const {
  if (font.charset == kSymbolCharset) return kSymbolCodePage;
  if (font.code_page > 0) return font.code_page;
  if (font.charset > kSymbolCharset) return CharsetToCodePage(font.charset);
  // Writers that name no code page give the western set to the fonts of any country.
  const bool western = font.charset == 0 && code_page_declared_ && reading_.code_page != kUtf8CodePage;
  return western ? kWesternCodePage : 0;
}

int FontTable::SlotOf(Font& font) {
  if (font.slot >= 0) return font.slot;
  const std::string name = NameOf(font.name);
  if (name.empty() || reading_.Loads(loIgnoreFonts)) return font.slot = 0;
  auto& slots = reading_.text.Header.Fonts;
  int free_slot = -1;
  for (int slot = 0; slot < kFontSlots; ++slot) {
    if (slots[slot].Name.empty()) {
      if (free_slot < 0) free_slot = slot;
    } else if (ascii::Same(slots[slot].Name, name) &&
               std::max(slots[slot].Charset, 0) == std::max(font.charset, 0)) {
      return font.slot = slot;
    }
  }
  if (free_slot >= 0) slots[free_slot] = {name, 0, font.charset};
  return font.slot = std::max(free_slot, 0);
}

void FontTable::Select(int number) {
  const auto found = fonts_.find(number);
  const bool known = found != fonts_.end();
  AssignClamped(reading_.group.attr.Font, known ? SlotOf(found->second) : 0);
  reading_.group.code_page = known ? found->second.code_page : 0;
}

std::string FontTable::UseName(int number) {
  const auto found = fonts_.find(number);
  return found == fonts_.end() ? "" : reading_.text.Header.Fonts[SlotOf(found->second)].Name;
}

void ColorTable::Begin() {
  count_ = 0;
  reading_.Enter(Destination::ColorTable);
}

void ColorTable::Apply(const Command& command) {
  if (command.word == Word::Red) red_ = command.value;
  if (command.word == Word::Green) green_ = command.value;
  if (command.word == Word::Blue) blue_ = command.value;
}

void ColorTable::TakeChars(std::string_view chars) {
  for (const char c : chars) {
    if (c != ';' || count_ == static_cast<int>(indexes_.size())) continue;
    const int index = Enter(RGB(red_, green_, blue_));
    AssignClamped(indexes_[count_++], index);
    red_ = green_ = blue_ = 0;
  }
}

int ColorTable::Enter(TColor color) {
  auto& colors = reading_.text.Header.Colors;
  if (color == clBlack) return 0;
  int index = count_;  // where this program's own files have the fixed colours
  if (index >= kFixedColors || colors[index].Color != color) {
    const auto known = std::find_if(colors.begin(), colors.end(),
                                    [color](const ColorEntry& entry) { return entry.Color == color; });
    if (known == colors.end() && reading_.Loads(loIgnoreColorTable)) return 0;
    index = EnterColor(reading_.text, color);
  }
  colors[index].Used = true;
  return index;
}

}  // namespace quillbox::wp::rtf
