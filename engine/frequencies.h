#pragma once

#include <string>

namespace quillbox {

// A frequency is a sum of weights, which may be fractions. Sums that should be equal differ in
// their last bits; settled ones are equal, and 0 is 0.
double Settled(double frequency);

// Whole numbers as such, others with two decimals.
std::string FrequencyText(double frequency);

}  // namespace quillbox
