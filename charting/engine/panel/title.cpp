#include "charting/engine/panel/title.h"

#include "charting/engine/panel/custom_place.h"

namespace quillbox::chart {

CHART_TABLE(TChartTitle, TPlotCustomShape, PUBLISH_PART(Text), PUBLISH(AdjustFrame),
            PUBLISH_ENUM(Alignment, "taLeftJustify", "taRightJustify", "taCenter"))

TChartTitle::TChartTitle(ChangeSink* owner, int font_height, TFontStyles style) : TPlotCustomShape(owner) {
  SetTransparent(true);
  Font().SetHeight(font_height);
  Font().SetStyle(style);
}

Rect TChartTitle::LayOut(const TCustomAxisPanel& chart, const Rect& room, bool at_top) {
  const TextStyle style = Font().ToStyle();
  shown_.clear();
  for (int i = 0; GetVisible() && i < Text().GetCount(); ++i)
    shown_ += (i > 0 ? "\r" : "") + style.Wrapped(Text().Text(i), room.Width() - 2 * Padding().width);
  if (shown_.empty()) return room;
  Size size = SizeAround(style.Measure(shown_));
  if (!GetAdjustFrame()) size.width = room.Width();
  const double spare = room.Width() - size.width;
  const double indent = GetAlignment() == taLeftJustify ? 0 : GetAlignment() == taCenter ? spare / 2 : spare;
  const Point corner(room.left + indent, at_top ? room.top : room.bottom - size.height);
  rect_ = Place(Rect::At(corner, size)).Moved(CustomPlaceShift(*this, chart));
  if (GetCustomPosition()) return room;
  const double taken = size.height + style.LineHeight() * 0.4 + std::abs(GetShadowSize());
  return room.Without({0, at_top ? taken : 0, 0, at_top ? 0 : taken});
}

void TChartTitle::Draw(Painter& painter) const {
  if (!shown_.empty()) DrawWithText(painter, rect_, shown_, GetAlignment());
}

}  // namespace quillbox::chart
