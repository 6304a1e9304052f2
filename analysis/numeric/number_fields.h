#pragma once

#include <string>
#include <string_view>

namespace quillbox {

inline constexpr double MissingValue = -1.66e308;

enum class LeadingZero { Keep, Drop };  // "0.25" or ".25"

// A number in a field of `width` characters, the last for the number's end: decimals
// go first, then the exponent form comes, when it does not fit. A missing value is blank.
std::string FormatNumberField(int width, int decimals, double value, LeadingZero zero = LeadingZero::Keep);

// A text in a field of n characters; what is too long is cut.
std::string LeftJustify(std::string_view text, int n);
std::string CenterJustify(std::string_view text, int n);  // cut on both sides
std::string RightJustify(std::string_view text, int n);   // cut on the right
// The same for a name. Of one that is too long both ends stay: many differ in the one or the other only.
std::string RightJustifyName(std::string_view name, int n);

}  // namespace quillbox
