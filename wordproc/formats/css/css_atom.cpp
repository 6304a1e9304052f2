#include <cmath>

#include "platform/base/errors.h"
#include "wordproc/document/defs/characters.h"
#include "wordproc/document/defs/units.h"
#include "wordproc/formats/css/css_parser.h"
#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp {
namespace {

int Nearest(double value) {
  constexpr double kLimit = 2e9;
  return static_cast<int>(std::nearbyint(std::clamp(value, -kLimit, kLimit)));
}

// What stands between the quotes that `text` begins with; a doubled quote stands for one.
std::string Unquoted(std::string_view text) {
  const char quote = text.front();
  std::string content;
  for (size_t i = 1; i < text.size(); ++i) {
    if (text[i] == quote && (++i == text.size() || text[i] != quote)) break;
    content += text[i];
  }
  return content;
}

TColor ColorOfWord(const std::string& word) {
  constexpr size_t kWebLength = 7, kPlatformLength = 9;  // #RRGGBB, $00BBGGRR
  if (TColor color; word.starts_with("cl")) return IdentToColor(word, color) ? color : clNone;
  if (word.size() == kWebLength && word[0] == '#')
    return RGB(WPCSSHexByte(word, 1), WPCSSHexByte(word, 3), WPCSSHexByte(word, 5));
  if (word.size() == kPlatformLength && (word[0] == '#' || word[0] == '$'))
    return RGB(WPCSSHexByte(word, 7), WPCSSHexByte(word, 5), WPCSSHexByte(word, 3));
  return NamedWebColor(word);
}

}  // namespace

TColor NamedWebColor(std::string_view name) {
  for (const TWPXMLStyleColors& named : CSSColorNames)
    if (ascii::Same(named.name, name)) return named.color;
  return clNone;
}

unsigned WPCSSHexByte(std::string_view text, size_t position) {
  if (position + 1 >= text.size()) return 0;
  const int high = HexDigitValue(text[position]), low = HexDigitValue(text[position + 1]);
  if (high < 0) return 0;
  return low < 0 ? high : high * 16 + low;
}

void TWPCSSParserAtom::SetText(std::string_view text) {
  *this = {};
  const std::string_view value = ascii::TrimLeft(text);
  if (value.empty()) return;
  if (value[0] == '"' || value[0] == '\'') {
    kind_ = Kind::String;
    text_ = Unquoted(value);
    if (text_.empty()) text_ = text;
  } else if (ascii::StartsWith(value, "url(")) {
    kind_ = Kind::Url;
    text_ = value.substr(4, value.find(')') - 4);
  } else if (ascii::IsLetter(value[0]) || value[0] == '#' || value[0] == '$') {
    kind_ = Kind::Name;
    text_ = text;
  } else {
    ReadNumber(value);
  }
}

void TWPCSSParserAtom::ReadNumber(std::string_view text) {
  bool negative = false, fraction = false;
  for (double scale = 1; !text.empty(); text.remove_prefix(1)) {
    const char c = text.front();
    if (c == '-')
      negative = !negative;
    else if (c == '.' || c == ',')
      fraction = true;
    else if (!ascii::IsDigit(c))
      break;
    else if (fraction)
      number_ += (c - '0') / (scale *= 10);
    else
      number_ = number_ * 10 + (c - '0');
  }
  if (negative) number_ = -number_;

  constexpr std::pair<std::string_view, Kind> kUnits[] = {{"%", Kind::Percentage},   {"in", Kind::Inches},
                                                          {"pt", Kind::Points},      {"px", Kind::Pixels},
                                                          {"mm", Kind::Millimetres}, {"cm", Kind::Centimetres}};
  if (text.empty()) kind_ = fraction ? Kind::Decimal : Kind::Integer;
  for (const auto& [unit, kind] : kUnits)
    if (ascii::StartsWith(text, unit)) kind_ = kind;
}

int TWPCSSParserAtom::AsTwips() const {
  switch (kind_) {
    case Kind::Points: return Nearest(number_ * kTwipsPerInch / 72);
    case Kind::Pixels: return Nearest(number_ * kTwipsPerInch / 96);
    case Kind::Millimetres: return Nearest(number_ * kTwipsPerInch / 25.4);
    case Kind::Centimetres: return Nearest(number_ * kTwipsPerInch / 2.54);
    case Kind::Inches:
    case Kind::Integer:
    case Kind::Decimal: return Nearest(number_ * kTwipsPerInch);
    default: return 0;
  }
}

int TWPCSSParserAtom::AsInteger() const {
  if (!IsLength() || kind_ == Kind::Millimetres || kind_ == Kind::Centimetres)
    throw EConvertError("Wrong value type " + std::to_string(static_cast<int>(kind_)));
  return Nearest(number_);
}

TColor TWPCSSParserAtom::AsColor() const {
  if (kind_ == Kind::Integer || kind_ == Kind::Decimal) return static_cast<TColor>(AsInteger());
  return IsWord() ? ColorOfWord(text_) : clNone;
}

}  // namespace quillbox::wp
