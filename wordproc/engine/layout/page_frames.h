#pragma once

#include "wordproc/engine/layout/context.h"

namespace quillbox::wp {

// Null for none, for an empty one, and where PrintHeaderFooter forbids it.
TWPSpecialTextProperty* HeaderFooterOf(const TWPRTFText& text, const PageQuery& page);

// The heights of headers and footers must be known.
PageFrame PageFrameOf(const LayoutContext& context, TextPos first, int page, bool is_last);

// From the top of the paper to the top of a header or footer of that height.
int HeaderFooterTop(const LayoutContext& context, const PageFrame& frame, TWPPagePropertyKind kind, int height);

// Whether a page's frame may depend on how many pages there are.
bool LastPageMatters(const TWPRTFText& text);

}  // namespace quillbox::wp
