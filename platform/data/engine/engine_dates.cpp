#include "platform/data/engine/engine_dates.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

#include "platform/base/ansi.h"
#include "platform/base/dates.h"

namespace quillbox {

namespace {

double JulianOf(int year, int month, int day) {
  TDateTime value = 0;
  return TryEncodeDate(year, month, day, value) ? value + kJulianOfDayZero : 0;
}

}  // namespace

double JulianFromYmd(std::string_view text) {
  if (text.size() < 8 || !std::all_of(text.begin(), text.begin() + 8, IsDigit)) return 0;
  const auto digits = [text](int from, int count) {
    int value = 0;
    for (int i = from; i < from + count; ++i) value = value * 10 + (text[static_cast<std::size_t>(i)] - '0');
    return value;
  };
  return JulianOf(digits(0, 4), digits(4, 2), digits(6, 2));
}

bool SplitJulian(double julian, int& year, int& month, int& day) {
  constexpr double kFirst = 1721426, kLast = 5373484;  // the years 1 to 9999
  if (!(julian >= kFirst && julian < kLast + 1)) return false;
  DecodeDate(std::floor(julian) - kJulianOfDayZero, year, month, day);
  return true;
}

std::string YmdFromJulian(double julian) {
  int year = 0, month = 0, day = 0;
  if (!SplitJulian(julian, year, month, day)) return "        ";
  char text[16];
  std::snprintf(text, sizeof text, "%04d%02d%02d", year % 10000, month % 100, day % 100);
  return text;
}

DatePicture& EngineDatePicture() {
  static DatePicture picture;
  return picture;
}

bool DatePicture::Set(std::string_view picture) {
  std::string order;
  for (const char c : UpperCase(picture)) {
    const char part = c == 'C' ? 'Y' : c;
    if ((part == 'D' || part == 'M' || part == 'Y') && (order.empty() || order.back() != part)) order += part;
  }
  std::string sorted = order;
  std::sort(sorted.begin(), sorted.end());
  if (sorted != "DMY") return false;
  picture_ = picture;
  order_ = order;
  return true;
}

std::string DatePicture::Format(double julian) const {
  int year = 0, month = 0, day = 0;
  const bool known = SplitJulian(julian, year, month, day);
  std::string text;
  for (std::size_t i = 0; i < picture_.size();) {
    const auto part_of = [this](std::size_t at) {
      const char c = UpperCase(picture_.substr(at, 1))[0];
      return c == 'C' ? 'Y' : c;
    };
    const char part = part_of(i);
    std::size_t width = 1;
    if (part != 'D' && part != 'M' && part != 'Y') {
      text += picture_[i++];
      continue;
    }
    while (i + width < picture_.size() && part_of(i + width) == part) ++width;
    i += width;
    if (!known) {
      text.append(width, ' ');
      continue;
    }
    char digits[16];
    const int value = part == 'D' ? day : part == 'M' ? month : width <= 2 ? year % 100 : year;
    std::snprintf(digits, sizeof digits, "%0*d", static_cast<int>(width), value);
    text += digits;
  }
  return text;
}

double DatePicture::Parse(std::string_view text) const {
  int numbers[3] = {}, digits[3] = {}, count = 0;
  for (std::size_t i = 0; i < text.size() && count < 3;) {
    if (!IsDigit(text[i])) {
      ++i;
      continue;
    }
    for (; i < text.size() && IsDigit(text[i]) && digits[count] < 4; ++i, ++digits[count])
      numbers[count] = numbers[count] * 10 + (text[i] - '0');
    ++count;
  }
  if (count < 3) return 0;
  int year = 0, month = 0, day = 0;
  for (int i = 0; i < 3; ++i) {
    const char part = order_[static_cast<std::size_t>(i)];
    if (part == 'D') day = numbers[i];
    if (part == 'M') month = numbers[i];
    // Two digits mean the century around today: 50 to 99 are the last one.
    if (part == 'Y') year = numbers[i] + (digits[i] > 2 ? 0 : numbers[i] < 50 ? 2000 : 1900);
  }
  return JulianOf(year, month, day);
}

double ParseTimeOfDay(std::string_view text) {
  const char* at = text.data();
  const char* const end = at + text.size();
  double parts[3] = {};
  for (double& part : parts) {
    while (at < end && !IsDigit(*at)) ++at;
    at = std::from_chars(at, end, part, std::chars_format::fixed).ptr;
    if (at >= end || *at != ':') break;
  }
  if (!(parts[0] < 24 && parts[1] < 60 && parts[2] < 60)) return 0;
  const std::string upper = UpperCase(text);
  if (upper.find("PM") != std::string::npos && parts[0] < 12) parts[0] += 12;
  if (upper.find("AM") != std::string::npos && parts[0] == 12) parts[0] = 0;
  return std::round(((parts[0] * 60 + parts[1]) * 60 + parts[2]) * 1000);
}

}  // namespace quillbox
