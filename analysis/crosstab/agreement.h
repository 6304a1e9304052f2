#pragma once

#include <span>

#include "analysis/crosstab/options.h"

namespace quillbox {

// What a coder gave to a case, when it is not 0.
struct Code {
  int case_number;  // from 0
  int coder;        // from 0
  double value;
};

// Agreement of all pairs of coders on the codes of `cases` cases; `codes` are in the
// order of the cases, each coder once. MissingValue when it cannot be computed.
double AgreementCoefficient(Agreement kind, std::span<const Code> codes, int cases, int coders);

// From a two-way analysis of variance.
double IntraclassR(std::span<const Code> codes, int cases, int coders);

}  // namespace quillbox
