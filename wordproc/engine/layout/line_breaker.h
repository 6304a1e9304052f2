#pragma once

#include "wordproc/engine/layout/measuring.h"

namespace quillbox::wp {

// Breaks a measured paragraph into the lines of `layout`, whose `received` is given, and fills in
// the rest but for the places on pages. It takes the advances out of `measured`. With `kept_ends`
// the lines end there, whether they fit or not.
void WrapParagraph(LayoutContext& context, const TWPParRecord& par, MeasuredPar& measured,
                   const std::vector<StoredLine>& kept_ends, ParLayout& layout);

}  // namespace quillbox::wp
