#pragma once

#include <string>
#include <string_view>

namespace quillbox {

// Days since 30 December 1899; the fraction is the time of day.
using TDateTime = double;

TDateTime EncodeDate(int year, int month, int day);  // raises EConvertError
bool TryEncodeDate(int year, int month, int day, TDateTime& value);
TDateTime EncodeTime(int hour, int minute, int second, int ms);
void DecodeDate(TDateTime value, int& year, int& month, int& day);
void DecodeTime(TDateTime value, int& hour, int& minute, int& second, int& ms);
bool IsLeapYear(int year);
int DaysInMonth(int year, int month);
int DayOfWeek(TDateTime value);                   // 1 = Sunday
TDateTime IncMonth(TDateTime value, int months);  // the day is cut to the new month's last
TDateTime Now();
TDateTime Date();
TDateTime Time();

// By the user's format settings.
std::string DateToStr(TDateTime value);
std::string TimeToStr(TDateTime value);
std::string DateTimeToStr(TDateTime value);  // the time is left out at midnight
bool TryStrToDate(std::string_view text, TDateTime& value);
bool TryStrToTime(std::string_view text, TDateTime& value);
bool TryStrToDateTime(std::string_view text, TDateTime& value);
TDateTime StrToDate(std::string_view text);  // "'x' is not a valid date"
TDateTime StrToTime(std::string_view text);
TDateTime StrToDateTime(std::string_view text);

// Pictures: d dd ddd dddd m mm mmm mmmm yy yyyy h hh n nn s ss z zzz am/pm a/p
// "/" ":" and quoted text; "m" after "h" means minutes; letters of either case.
std::string FormatDateTime(const std::string& picture, TDateTime value);

}  // namespace quillbox
