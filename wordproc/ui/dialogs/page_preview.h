#pragma once

#include "platform/ui/graphics.h"
#include "wordproc/document/text/header.h"

namespace quillbox::wp {

// A small sheet with lines for text, in the middle of `area`; with the bands of header and
// footer, or else a frame around the text.
void DrawPagePreview(TCanvas& canvas, const TRect& area, const PageBlock& page, bool with_bands);

}  // namespace quillbox::wp
