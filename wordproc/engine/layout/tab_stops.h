#pragma once

#include "wordproc/engine/layout/measuring.h"

namespace quillbox::wp {

// A tab character in a line that is being filled. Positions count from the paragraph's left text edge.
struct TabQuery {
  int offset = 0;
  int position = 0;            // where it starts
  int limit = 0;               // the line's right end
  bool may_hang = false;       // the first tab of the first line: it stops at a hanging indent
  bool beyond_margin = false;  // stops behind the limit count too
};

// Where the text behind the tab starts; never before `position`.
int NextTabStop(const LayoutContext& context, const TWPParRecord& par, const MeasuredPar& measured,
                const TabQuery& tab);

}  // namespace quillbox::wp
