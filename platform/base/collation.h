#pragma once

#include <string>
#include <string_view>

namespace quillbox {

// One deterministic order of words, the same on every machine: "!" before every
// other sign, signs before digits, digits before letters; letters by their base
// letter, accents next, lower case before upper case last; equal keys by bytes.
// Results are negative, 0 or positive. "Str" respects case, "Text" ignores it.
int AnsiCompareStr(std::string_view a, std::string_view b);
int AnsiCompareText(std::string_view a, std::string_view b);
inline bool AnsiSameText(std::string_view a, std::string_view b) { return AnsiCompareText(a, b) == 0; }

// A key whose plain byte order is the order of AnsiCompareStr: compute it once
// for each text when many are sorted.
std::string CollationKey(std::string_view text, bool case_sensitive = true);

int CompareText(std::string_view a, std::string_view b);  // byte values after folding A-Z
inline bool SameText(std::string_view a, std::string_view b) { return CompareText(a, b) == 0; }

}  // namespace quillbox
