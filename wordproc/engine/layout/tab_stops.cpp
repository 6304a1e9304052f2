#include "wordproc/engine/layout/tab_stops.h"

namespace quillbox::wp {
namespace {

// Headers of other programs often have their right stop a little outside the margin.
constexpr int kRightStopTolerance = 360;

const TabStop* NearestStop(const LayoutContext& context, const TWPParRecord& par, int position) {
  const TabStop* nearest = nullptr;
  for (int slot = 0; par.Tabs.any() && slot < kTabSlots; ++slot) {
    const TabStop& stop = context.Text.Header.TabStops[slot];
    if (par.Tabs[slot] && context.ToUnits(stop.Pos) > position && stop.Pos > 0 &&
        (!nearest || stop.Pos < nearest->Pos))
      nearest = &stop;
  }
  return nearest;
}

// Of the characters behind the tab that the stop aligns.
int AlignedWidth(const TTextHeader& header, const MeasuredPar& measured, int offset, TabKind kind) {
  const char separator = header.DecimalTabChar ? header.DecimalTabChar : WPDecimalSeparator();
  std::u16string enders{kTab, kLineBreak};
  if (kind == TabKind::Decimal) enders.append(u")]}>").push_back(static_cast<unsigned char>(separator));
  const size_t end = std::min(measured.seen.find_first_of(enders, offset + 1), measured.seen.size());
  std::int64_t width = 0;
  for (size_t i = offset + 1; i < end && width < INT32_MAX / 2; ++i) width += measured.advances[i];
  return static_cast<int>(width);
}

int NextDefaultStop(const LayoutContext& context, int position) {
  const int distance = context.ToUnits(context.Text.Header.Page.DefaultTabstop);
  if (distance <= 0) return position;
  return position < 0 ? 0 : (position / distance + 1) * distance;
}

}  // namespace

int NextTabStop(const LayoutContext& context, const TWPParRecord& par, const MeasuredPar& measured,
                const TabQuery& tab) {
  const TabStop* stop = NearestStop(context, par, tab.position);
  int place = stop ? context.ToUnits(stop->Pos) : 0;
  const int hanging = context.GetLineIndent(par, false);
  if (tab.may_hang && par.IndentFirst < 0 && hanging > tab.position && (!stop || hanging <= place)) return hanging;
  if (!stop) return NextDefaultStop(context, tab.position);

  const bool aligns_right = stop->Kind == TabKind::Right || stop->Kind == TabKind::Decimal;
  const int limit = tab.limit + (aligns_right ? context.ToUnits(kRightStopTolerance) : 0);
  if (place > limit && !tab.beyond_margin)
    return context.Text.ViewOptions.Has(wpDontIgnoreTabsInRightMargin) ? NextDefaultStop(context, tab.position)
                                                                       : tab.position;
  if (!aligns_right && stop->Kind != TabKind::Center) return place;
  if (aligns_right && !tab.beyond_margin) place = std::min(place, tab.limit - 1);
  const int width = AlignedWidth(context.Text.Header, measured, tab.offset, stop->Kind);
  return std::max(place - (aligns_right ? width : width / 2), tab.position);
}

}  // namespace quillbox::wp
