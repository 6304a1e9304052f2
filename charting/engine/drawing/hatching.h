#pragma once

#include "platform/ui/graphics.h"

namespace quillbox::chart {

// The lines of a hatch within a closed shape. A device's own hatches have lines one of its dots wide, which are a
// flat tint on paper, and other programs show those of a metafile each in its own way.
TPath HatchLines(const TPath& shape, TBrushStyle hatch, const TRectF& visible);

}  // namespace quillbox::chart
