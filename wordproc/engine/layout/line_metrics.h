#pragma once

#include "wordproc/engine/layout/measuring.h"

namespace quillbox::wp {

// Sets the line's height, baseline and spaces from its characters and the paragraph's spacings.
void LineMetrics(LayoutContext& context, const TWPParRecord& par, const MeasuredPar& measured, bool first,
                 bool last, TWPLineRecord& line);

void ApplyLineSpacing(const LayoutContext& context, const TWPParRecord& par, int& height, int& base);

// Whether one frame runs around both; either may be null.
bool SharesBorder(const TWPParRecord* upper, const TWPParRecord* lower);
bool HasBorderSide(const ParBorders& borders, Border side);

// A height that a file gave in twips. `carry` hands the fraction on, so that many lines add up exactly.
int StoredLineHeight(const LayoutContext& context, int twips, int& carry);

}  // namespace quillbox::wp
