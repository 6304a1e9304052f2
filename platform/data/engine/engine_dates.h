#pragma once

#include <string>
#include <string_view>

namespace quillbox {

// Days are counted as Julian day numbers, as in the files; 0 is no date.
inline constexpr double kMsPerDay = 86400000.0;
inline constexpr double kJulianOfDayZero = 2415019;  // 30 December 1899

double JulianFromYmd(std::string_view yyyymmdd);  // 0 for blanks and for what is no date
std::string YmdFromJulian(double julian);         // 8 blanks for 0
bool SplitJulian(double julian, int& year, int& month, int& day);

// How dates are written in expressions and texts: "MM/DD/YY", "dd.mm.ccyy".
class DatePicture {
 public:
  // False when day, month or year is missing or twice there; nothing changes then.
  bool Set(std::string_view picture);
  const std::string& Text() const { return picture_; }
  std::string Format(double julian) const;  // blanks for 0
  double Parse(std::string_view text) const;

 private:
  std::string picture_ = "MM/DD/YY";
  std::string order_ = "MDY";
};
DatePicture& EngineDatePicture();

double ParseTimeOfDay(std::string_view text);  // "10:20:30.250" in milliseconds; "PM" counts

}  // namespace quillbox
