#include "analysis_windows/map_options/font_strings.h"

#include <array>
#include <limits>

#include "platform/base/numbers.h"

namespace quillbox::maps {

namespace {

constexpr std::array<TFontStyle, 4> kStyles = {fsBold, fsItalic, fsUnderline, fsStrikeOut};
constexpr int kLargest = 1200;  // of heights, sizes and resolutions

std::string_view TakeField(std::string_view& text) {
  const std::string_view field = text.substr(0, text.find('\t'));
  text.remove_prefix(std::min(text.size(), field.size() + 1));
  return field;
}

bool TakeNumber(std::string_view& text, int least, int most, int& number) {
  std::int64_t value = 0;
  if (!TryStrToInt(TakeField(text), value) || value < least || value > most) return false;
  number = static_cast<int>(value);
  return true;
}

}  // namespace

std::string FontToString(const TFont& font) {
  std::string text = Format("%d\t%d\t%s\t%d\t%d\t%d\t",
                            {static_cast<std::int32_t>(font.GetColor()), font.GetHeight(), font.GetName(),
                             static_cast<int>(font.GetPitch()), font.GetPixelsPerInch(), font.GetSize()});
  for (const TFontStyle style : kStyles) text += font.GetStyle() & style ? 'y' : 'n';
  return text;
}

void StringToFont(std::string_view text, TFont& font) {
  int number = 0;
  if (!TakeNumber(text, std::numeric_limits<int>::min(), std::numeric_limits<int>::max(), number)) return;
  font.SetColor(static_cast<TColor>(number));
  if (!TakeNumber(text, -kLargest, kLargest, number)) return;
  font.SetHeight(number);
  font.SetName(std::string(TakeField(text)));
  if (!TakeNumber(text, fpDefault, fpFixed, number)) return;
  font.SetPitch(static_cast<TFontPitch>(number));
  if (!TakeNumber(text, 1, kLargest, number)) return;
  font.SetPixelsPerInch(number);
  if (!TakeNumber(text, -kLargest, kLargest, number)) return;
  if (number != font.GetSize()) font.SetSize(number);  // a height between two sizes stays

  TFontStyles styles = 0;
  for (std::size_t i = 0; i < kStyles.size() && i < text.size(); ++i)
    if (text[i] == 'y') styles |= kStyles[i];
  font.SetStyle(styles);
}

}  // namespace quillbox::maps
