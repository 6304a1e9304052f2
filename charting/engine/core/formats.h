#pragma once

#include <array>
#include <string>

#include "platform/ui/controls.h"

namespace quillbox::chart {

// Number formats are stored with "," and "." and shown with the user's own characters.
std::string LocalizeNumberText(const std::string& stored);
std::string DelocalizeNumberText(const std::string& shown);

// Never raises. Numbers too long to read are written with an exponent.
std::string ValueText(const std::string& format, double value);
std::string DateText(const std::string& format, double value);
bool IsValidDate(double value);

// The standard steps of a date axis, in days: from one millisecond to one year.
inline constexpr int kDateTimeStepCount = 26;
const std::array<double, kDateTimeStepCount>& DateTimeSteps();
int FindDateTimeStep(double days);  // kDateTimeStepCount when it is none of them
std::string DefaultDateTimeFormatForRange(double days);

inline constexpr TCursor crPlotHand = 2020;
std::vector<std::string> ChartCursorNames();  // "crDefault", ..., "crPlotHand"
bool IdentToChartCursor(const std::string& ident, TCursor& cursor);
bool ChartCursorToIdent(TCursor cursor, std::string& ident);

// The base and the first number that no component of the owner has taken.
std::string MakeUniqueComponentName(const TComponent* owner, const std::string& base);

}  // namespace quillbox::chart
