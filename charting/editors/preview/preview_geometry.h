#pragma once

#include "platform/base/geometry.h"

// Where paper and margins lie in the preview, and what dragging does to them. Margins are in percent.
namespace quillbox::chart {

enum class TPreviewPart { None, Left, Top, Right, Bottom, Inside, TopLeft, TopRight, BottomLeft, BottomRight };

TRect PaperRectIn(TSize client, TSize page);
TRect AreaWithin(const TRect& paper, const TRect& margins);
TRect MarginsOf(const TRect& paper, const TRect& area);
TPreviewPart PreviewPartAt(const TRect& area, TPoint p);

TRect WithEdgeDragged(const TRect& paper, const TRect& area, TPreviewPart part, TPoint to);
// The area as it was at the press, moved by `offset`; `area` where that would leave the paper.
TRect WithAreaMoved(const TRect& paper, const TRect& area, const TRect& at_press, TPoint offset);

}  // namespace quillbox::chart
