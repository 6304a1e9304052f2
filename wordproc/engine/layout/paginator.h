#pragma once

#include "wordproc/engine/layout/chain_layout.h"
#include "wordproc/engine/layout/context.h"

namespace quillbox::wp {

inline constexpr int kNoLastPage = -1;

// Gives the lines of a wrapped chain their tops and pages, from the last checkpoint before its
// stale page on. A header or footer is one endless page. `last_page` is the index that the choice
// of headers takes for the last one. Returns the y from which things may have moved.
// With `stop`, the text is taken to end before that paragraph.
int Paginate(const LayoutContext& context, ParChain& chain, int last_page, const TWPParRecord* stop = nullptr);

}  // namespace quillbox::wp
