#include "platform/base/dates.h"

#include <chrono>
#include <cmath>
#include <ctime>

#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

constexpr int kDayMs = 24 * 60 * 60 * 1000;
constexpr std::chrono::sys_days kFirstDay = std::chrono::year{1899} / 12 / 30;

constexpr const char* kMonths[] = {"January", "February", "March",     "April",   "May",      "June",
                                   "July",    "August",   "September", "October", "November", "December"};
constexpr const char* kDays[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

// Day and milliseconds; before the first day the fraction still counts forward.
void Split(TDateTime value, std::int64_t& day, int& ms) {
  const double whole = std::trunc(value);
  day = static_cast<std::int64_t>(whole);
  ms = static_cast<int>(std::lround(std::fabs(value - whole) * kDayMs));
  if (ms >= kDayMs) {
    ms -= kDayMs;
    ++day;
  }
}

TDateTime Join(TDateTime date, TDateTime time) { return date < 0 ? date - time : date + time; }

}  // namespace

bool IsLeapYear(int year) { return std::chrono::year(year).is_leap(); }

int DaysInMonth(int year, int month) {
  constexpr int kDaysOf[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
  return month == 2 && IsLeapYear(year) ? 29 : kDaysOf[month - 1];
}

bool TryEncodeDate(int year, int month, int day, TDateTime& value) {
  if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > DaysInMonth(year, month)) return false;
  const std::chrono::sys_days days = std::chrono::year{year} / month / day;
  value = static_cast<double>((days - kFirstDay).count());
  return true;
}

TDateTime EncodeDate(int year, int month, int day) {
  TDateTime value = 0;
  if (!TryEncodeDate(year, month, day, value)) throw EConvertError("Invalid argument to date encode");
  return value;
}

TDateTime EncodeTime(int hour, int minute, int second, int ms) {
  if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59 || ms < 0 || ms > 999)
    throw EConvertError("Invalid argument to time encode");
  return (((hour * 60 + minute) * 60 + second) * 1000.0 + ms) / kDayMs;
}

void DecodeDate(TDateTime value, int& year, int& month, int& day) {
  std::int64_t days = 0;
  int ms = 0;
  Split(value, days, ms);
  const std::chrono::year_month_day date{kFirstDay + std::chrono::days{days}};
  year = static_cast<int>(date.year());
  month = static_cast<int>(static_cast<unsigned>(date.month()));
  day = static_cast<int>(static_cast<unsigned>(date.day()));
}

void DecodeTime(TDateTime value, int& hour, int& minute, int& second, int& ms) {
  std::int64_t days = 0;
  int left = 0;
  Split(value, days, left);
  ms = left % 1000;
  second = left / 1000 % 60;
  minute = left / 60000 % 60;
  hour = left / 3600000;
}

int DayOfWeek(TDateTime value) {
  std::int64_t days = 0;
  int ms = 0;
  Split(value, days, ms);
  return static_cast<int>(((days + 6) % 7 + 7) % 7) + 1;
}

TDateTime IncMonth(TDateTime value, int months) {
  int year, month, day;
  DecodeDate(value, year, month, day);
  const int count = year * 12 + month - 1 + months;
  year = count / 12;
  month = count % 12 + 1;
  const TDateTime date = EncodeDate(year, month, std::min(day, DaysInMonth(year, month)));
  return Join(date, std::fabs(value - std::trunc(value)));
}

TDateTime Now() {
  const auto now = std::chrono::system_clock::now();
  const time_t seconds = std::chrono::system_clock::to_time_t(now);
  const auto ms = std::chrono::duration_cast<std::chrono::milliseconds>(now.time_since_epoch()).count() % 1000;
  tm local{};
  localtime_r(&seconds, &local);
  return EncodeDate(local.tm_year + 1900, local.tm_mon + 1, local.tm_mday) +
         EncodeTime(local.tm_hour, local.tm_min, std::min(local.tm_sec, 59), static_cast<int>(ms));
}

TDateTime Date() { return std::trunc(Now()); }

TDateTime Time() {
  const TDateTime now = Now();
  return now - std::trunc(now);
}

std::string DateToStr(TDateTime value) { return FormatDateTime(Formats().short_date_format, value); }
std::string TimeToStr(TDateTime value) { return FormatDateTime(Formats().long_time_format, value); }

std::string DateTimeToStr(TDateTime value) {
  const bool midnight = value == std::trunc(value);
  return midnight ? DateToStr(value) : DateToStr(value) + " " + TimeToStr(value);
}

namespace {

struct Scanner {
  std::string_view text;

  void SkipBlanks() {
    while (!text.empty() && text[0] == ' ') text.remove_prefix(1);
  }
  bool Number(int& value, int& digits) {
    SkipBlanks();
    value = digits = 0;
    while (!text.empty() && IsDigit(text[0]) && digits < 5) {
      value = value * 10 + (text[0] - '0');
      ++digits;
      text.remove_prefix(1);
    }
    return digits > 0;
  }
  bool Take(char c) {
    SkipBlanks();
    if (text.empty() || text[0] != c) return false;
    text.remove_prefix(1);
    return true;
  }
  bool TakeWord(std::string_view word) {
    SkipBlanks();
    if (text.size() < word.size() || LowerCase(text.substr(0, word.size())) != word) return false;
    text.remove_prefix(word.size());
    return true;
  }
  bool AtEnd() {
    SkipBlanks();
    return text.empty();
  }
};

// The order of day, month and year is that of the short date format; without a
// year it is the current one. Two digits lie in the century around today.
bool ScanDate(Scanner& in, TDateTime& value) {
  int parts[3], digits[3], count = 0;
  do {
    if (!in.Number(parts[count], digits[count])) return false;
    ++count;
  } while (count < 3 && in.Take(Formats().date_separator));
  if (count < 2) return false;
  std::string order;
  for (const char c : LowerCase(Formats().short_date_format))
    if ((c == 'd' || c == 'm' || c == 'y') && order.find(c) == std::string::npos) order += c;
  if (count == 2) std::erase(order, 'y');
  if (order.size() < static_cast<size_t>(count)) return false;
  int this_year, month, day;
  DecodeDate(Now(), this_year, month, day);
  int year = this_year;
  for (int i = 0; i < count; ++i) {
    const char c = order[static_cast<size_t>(i)];
    if (c == 'd') day = parts[i];
    if (c == 'm') month = parts[i];
    if (c != 'y') continue;
    year = parts[i];
    if (digits[i] <= 2) {
      year += this_year / 100 * 100;
      if (year > this_year + 50) year -= 100;
      if (year <= this_year - 50) year += 100;
    }
  }
  return TryEncodeDate(year, month, day, value);
}

bool ScanTime(Scanner& in, TDateTime& value) {
  int hour = 0, minute = 0, second = 0, ms = 0, digits = 0;
  if (!in.Number(hour, digits)) return false;
  const char separator = Formats().time_separator;
  if (in.Take(separator)) {
    if (!in.Number(minute, digits)) return false;
    if (in.Take(separator)) {
      if (!in.Number(second, digits)) return false;
      if (in.Take(Formats().decimal_separator) && !in.Number(ms, digits)) return false;
    }
  }
  const bool am = in.TakeWord("am"), pm = !am && in.TakeWord("pm");
  if ((am || pm) && (hour < 1 || hour > 12)) return false;
  if (am || pm) hour = hour % 12 + (pm ? 12 : 0);
  if (hour > 23 || minute > 59 || second > 59 || ms > 999) return false;
  value = EncodeTime(hour, minute, second, ms);
  return true;
}

}  // namespace

bool TryStrToDate(std::string_view text, TDateTime& value) {
  Scanner in{text};
  TDateTime date = 0;
  if (!ScanDate(in, date) || !in.AtEnd()) return false;
  value = date;
  return true;
}

bool TryStrToTime(std::string_view text, TDateTime& value) {
  Scanner in{text};
  TDateTime time = 0;
  if (!ScanTime(in, time) || !in.AtEnd()) return false;
  value = time;
  return true;
}

bool TryStrToDateTime(std::string_view text, TDateTime& value) {
  Scanner in{text};
  TDateTime date = 0, time = 0;
  if (!ScanDate(in, date)) return TryStrToTime(text, value);
  if (!in.AtEnd() && (!ScanTime(in, time) || !in.AtEnd())) return false;
  value = Join(date, time);
  return true;
}

TDateTime StrToDate(std::string_view text) {
  TDateTime value = 0;
  if (!TryStrToDate(text, value)) throw EConvertError("'" + std::string(text) + "' is not a valid date");
  return value;
}

TDateTime StrToTime(std::string_view text) {
  TDateTime value = 0;
  if (!TryStrToTime(text, value)) throw EConvertError("'" + std::string(text) + "' is not a valid time");
  return value;
}

TDateTime StrToDateTime(std::string_view text) {
  TDateTime value = 0;
  if (!TryStrToDateTime(text, value))
    throw EConvertError("'" + std::string(text) + "' is not a valid date and time");
  return value;
}

std::string FormatDateTime(const std::string& picture, TDateTime value) {
  int year, month, day, hour, minute, second, ms;
  DecodeDate(value, year, month, day);
  DecodeTime(value, hour, minute, second, ms);
  const std::string lower = LowerCase(picture);
  const bool half_day = lower.find("am/pm") != std::string::npos || lower.find("a/p") != std::string::npos;
  const auto padded = [](int number, size_t width) {
    std::string text = std::to_string(number);
    return text.size() < width ? std::string(width - text.size(), '0') + text : text;
  };
  std::string out;
  char before = 0;  // the last letter group: "m" after "h" is minutes
  for (size_t i = 0; i < picture.size();) {
    const char c = lower[i];
    if (c == '"' || c == '\'') {
      const size_t end = std::min(picture.find(c, i + 1), picture.size());
      out += picture.substr(i + 1, end - i - 1);
      i = end + 1;
      continue;
    }
    if (lower.compare(i, 5, "am/pm") == 0) {
      const std::string both = picture.substr(i, 5);
      out += hour < 12 ? both.substr(0, 2) : both.substr(3, 2);
      i += 5;
      continue;
    }
    if (lower.compare(i, 3, "a/p") == 0) {
      out += picture[hour < 12 ? i : i + 2];
      i += 3;
      continue;
    }
    const size_t count = std::min(lower.find_first_not_of(c, i), lower.size()) - i;
    const size_t width = std::min<size_t>(count, 2);
    switch (c) {
      case 'y': out += count <= 2 ? padded(year % 100, 2) : padded(year, 4); break;
      case 'm':
        if (before == 'h')
          out += padded(minute, width);
        else if (count <= 2)
          out += padded(month, width);
        else
          out += count == 3 ? std::string(kMonths[month - 1]).substr(0, 3) : kMonths[month - 1];
        break;
      case 'd':
        if (count <= 2)
          out += padded(day, width);
        else if (count <= 4)
          out += std::string(kDays[DayOfWeek(value) - 1]).substr(0, count == 3 ? 3 : std::string::npos);
        else
          out += DateToStr(value);
        break;
      case 'h': out += padded(half_day ? (hour + 11) % 12 + 1 : hour, width); break;
      case 'n': out += padded(minute, width); break;
      case 's': out += padded(second, width); break;
      case 'z': out += padded(ms, count >= 3 ? 3 : 1); break;
      case '/': out.append(count, Formats().date_separator); break;
      case ':': out.append(count, Formats().time_separator); break;
      default: out += picture.substr(i, count); break;
    }
    if (c >= 'a' && c <= 'z') before = c;
    i += count;
  }
  return out;
}

}  // namespace quillbox
