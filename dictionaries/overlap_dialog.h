#pragma once

#include "engine/engine.h"

namespace quillbox {

// Whether words may count for several categories. Who aborts gets to see them.
OverlapAnswer AskAboutOverlaps(const OverlapQuestion& question);

}  // namespace quillbox
