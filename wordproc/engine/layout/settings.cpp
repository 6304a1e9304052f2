#include "wordproc/engine/layout/settings.h"

namespace quillbox::wp {

PageViewFlags PageViewOf(TWPLayoutMode mode) {
  using enum PageViewFlag;
  constexpr PageViewFlags kSheets{TopMargin, BottomMargin, LeftMargin, RightMargin, Frame};
  switch (mode) {
    case wplayPageGap: return {Gap};
    case wplayLayout: return kSheets;
    case wplayFullLayout: return kSheets | PageViewFlags{Headers, Footers};
    case wplayShowManualPageBreaks: return {Gap, OnlyForcedBreaks};
    default: return {};
  }
}

}  // namespace quillbox::wp
