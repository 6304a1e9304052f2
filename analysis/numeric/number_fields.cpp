#include "analysis/numeric/number_fields.h"

#include <algorithm>
#include <cmath>

#include "platform/base/numbers.h"

namespace quillbox {

namespace {

std::string PadLeft(std::string text, size_t width) {
  if (text.size() < width) text.insert(0, width - text.size(), ' ');
  return text;
}

// "1.235E+0008", with as many decimals as a field of this width leaves beside the
// sign, the first digit, the point and an exponent of six characters.
std::string Scientific(double value, int field) {
  return FloatToStrF(value, FloatFormat::Exponent, std::clamp(field - 9, 1, 17) + 1, 4);
}

std::string FixedNotation(double value, int decimals) {
  return std::fabs(value) < 1e17 ? FloatToStrF(value, FloatFormat::Fixed, 18, decimals) : Scientific(value, 24);
}

// "E+0008" becomes "E8".
void ShortenExponent(std::string& text, size_t e) {
  const size_t sign = e + 1;
  while (sign + 2 < text.size() && text[sign + 1] == '0') text.erase(sign + 1, 1);
  if (text[sign] == '+') text.erase(sign, 1);
}

}  // namespace

std::string FormatNumberField(int width, int decimals, double value, LeadingZero zero) {
  const auto full = static_cast<size_t>(std::max(width, 1));
  if (value == MissingValue) return std::string(full, ' ');
  const size_t room = full - 1;
  const char separator = Formats().decimal_separator;

  std::string text = PadLeft(FixedNotation(value, decimals), room);
  if (const size_t e = text.find('E'); e != std::string::npos) {
    ShortenExponent(text, e);
    if (text.size() > room) {
      const std::string exponent = text.substr(e);
      const int space = static_cast<int>(room) - 1 - static_cast<int>(exponent.size());
      const double mantissa = StrToFloatDef(text.substr(0, e), 0);
      text = FixedNotation(mantissa, std::max(space - (mantissa < 0 ? 2 : 1), 0)) + exponent;
    }
  }
  if (std::fabs(value) > 1 && text.size() > room) {
    while (text.size() > room && text.find(separator) != std::string::npos) {
      const size_t end = std::min(text.find('E'), text.size());
      text.erase(end - 1, 1);
      if (text.back() == separator) {
        text.pop_back();
        text = PadLeft(text, room);
      }
    }
    if (text.size() > room) {
      text = Scientific(value, width + 3);
      for (int i = 0; i < 3; ++i) {
        const size_t e = text.find('E');
        if (e == std::string::npos) break;  // an infinite value
        if (text[e + 2] == '0')
          text.erase(e + 2, 1);
        else
          text.erase(e - 1, 1);
      }
    }
  }
  if (zero == LeadingZero::Drop && std::fabs(value) < 1) {
    const size_t place = text.find(std::string("0") + separator);
    if (place != std::string::npos) text.erase(place, 1);
  }
  if (!text.empty() && text.back() == separator) text.pop_back();
  return PadLeft(text, full);
}

std::string LeftJustify(std::string_view text, int n) {
  std::string field(text.substr(0, static_cast<size_t>(n)));
  field.resize(static_cast<size_t>(n), ' ');
  return field;
}

std::string CenterJustify(std::string_view text, int n) {
  const auto width = static_cast<size_t>(n);
  if (text.size() > width) return std::string(text.substr((text.size() - width) / 2, width));
  std::string field(width, ' ');
  field.replace((width - text.size()) / 2, text.size(), text);
  return field;
}

std::string RightJustify(std::string_view text, int n) {
  return PadLeft(std::string(text.substr(0, static_cast<size_t>(n))), static_cast<size_t>(n));
}

std::string RightJustifyName(std::string_view name, int n) {
  constexpr std::string_view kGap = "...";
  const auto width = static_cast<size_t>(n);
  if (name.size() <= width || width <= kGap.size()) return RightJustify(name, n);
  const size_t end = (width - kGap.size() + 1) / 2, start = width - kGap.size() - end;
  return std::string(name.substr(0, start)).append(kGap).append(name.substr(name.size() - end));
}

}  // namespace quillbox
