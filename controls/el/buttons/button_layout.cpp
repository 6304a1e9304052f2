#include "controls/el/buttons/button_layout.h"

#include "platform/base/numbers.h"

namespace quillbox::el {
namespace {

TSize Fitted(TSize glyph, const TRect& area) {
  const int width = std::max(area.Width() - 2, 0), height = std::max(area.Height() - 2, 0);
  if (glyph.cy > std::max(area.Height(), 0)) glyph = {MulDiv(glyph.cx, height, glyph.cy), height};
  if (glyph.cx > std::max(area.Width(), 0)) glyph = {width, MulDiv(glyph.cy, width, glyph.cx)};
  return glyph;
}

}  // namespace

ContentPlaces CalcButtonLayout(const TRect& area, TSize glyph, TSize text, ContentArrangement arrangement) {
  glyph = Fitted(glyph, area);
  const TButtonLayout layout = arrangement.layout;
  const bool beside = layout == blGlyphLeft || layout == blGlyphRight;
  const auto along = [beside](TSize size) { return beside ? size.cx : size.cy; };
  const int room = along({area.Width(), area.Height()});
  const int free_room = room - along(glyph) - along(text);

  int margin = arrangement.margin;
  int spacing = glyph.cx == 0 || text.cx == 0 ? 0 : arrangement.spacing;
  if (margin == -1 && spacing == -1)
    margin = spacing = free_room / 3;
  else if (margin == -1)
    margin = (free_room - spacing) / 2;
  else if (spacing == -1)
    spacing = (free_room - margin) / 2;

  const auto place = [&](TSize size, int from_edge) {
    const int at = layout == blGlyphLeft || layout == blGlyphTop ? from_edge : room - from_edge - along(size);
    return TRect::Sized(area.left + (beside ? at : (area.Width() - size.cx) / 2),
                        area.top + (beside ? (area.Height() - size.cy) / 2 : at), size.cx, size.cy);
  };
  return {place(glyph, margin), place(text, margin + along(glyph) + spacing)};
}

}  // namespace quillbox::el
