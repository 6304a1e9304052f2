#pragma once

#include <string>
#include <string_view>

#include "controls/grid/grid_types.h"
#include "platform/base/dates.h"
#include "platform/base/geometry.h"

// Text, number, date and colour routines that the parts of the grid share. They keep no
// state; separators and date order are the user's formats. A line break is CR LF.
namespace quillbox {

// ---- Kinds of text ----
TextKind CellTextKind(std::string_view text, bool html_allowed);
enum class NumberType { Integer = 0, Float = 1, Other = 2 };
NumberType NumberTypeOf(std::string_view text);
// As KeepFromComputing, but numbers and percentages stay as they are.
void KeepTextFromComputing(std::string& text);
// Thousand separators stand before three digits each: "1,234", not "1,5".
bool ThousandsGrouped(std::string_view number);
bool IsURL(std::string_view text);  // "://" or "mailto:" in it
void StripURLPrefix(std::string& text);
bool ParseCellRef(std::string_view text, TPoint& cell);  // R5C2 -> (2, 5)

// ---- Numbers and dates ----
int LimitValue(int value, int min, int max);           // 0: no limit; equal limits: none
std::string ExtractNumberText(std::string_view text);  // "$ (1,234.50)" -> "-1234.50", always with "."
TDateTime ParseDateMDY(std::string_view text);         // 0 for what is no date
TDateTime ParseDateDMY(std::string_view text);
bool ParseLocaleDate(std::string_view text, TDateTime& date);
TDateTime NextDateInSeries(int years, int months, int days, double step, TDateTime current);

// ---- Lines, quotes, case ----
int LineCount(std::string_view text, bool multi_line);
std::string TakeFirstLine(std::string& text, bool multi_line);  // cuts it off
std::string EscapedNewlines(std::string_view text);             // \n written out -> CR
std::string CRToBreak(std::string_view text);                   // CR -> <br>
std::string CRToTilde(std::string_view text);
std::string RemoveCR(std::string_view text);
std::string LFToCRLF(std::string_view text);
std::string WithLineBreaks(std::string_view text, std::string_view by);  // for each CR LF, CR and LF
std::string QuoteForCSV(std::string_view text);                          // inner quotes are doubled
std::string ProperCase(std::string_view text);

// ---- Row filter ----
// ">5 & <10", "a*", "!a?c", joined from left to right by & (and) and ; ^ | (or).
bool MatchFilter(std::string_view condition, std::string_view value, bool case_sensitive);
bool MatchPattern(std::string_view pattern, std::string_view value);  // one term, in linear time for each "*"

// ---- Colours and drawing ----
std::string ColorToHexText(TColor color);  // RRGGBB
// The red zigzag under a wrong part of a text.
void DrawErrorUnderline(TCanvas& canvas, const std::string& text, int from, int length, const TRect& rect,
                        int vertical_offset);

}  // namespace quillbox
