#include <climits>
#include <numeric>

#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/base/text_tools.h"
#include "wordproc/document/defs/characters.h"
#include "wordproc/document/defs/defaults.h"
#include "wordproc/document/text/header.h"

// The header's tables of fonts, colours and tab stops.
namespace quillbox::wp {
namespace {

constexpr int kSameColorDistance = 256;
constexpr int kFirstFreeColor = 17;

int SquaredDistance(TColor a, TColor b) {
  const int red = RedOf(a) - RedOf(b);
  const int green = GreenOf(a) - GreenOf(b);
  const int blue = BlueOf(a) - BlueOf(b);
  return red * red + green * green + blue * blue;
}

int FindStop(const TTextHeader& header, int position, TabKind kind, const TabSet& among) {
  for (int slot = 0; slot < kTabSlots; ++slot) {
    const TabStop& stop = header.TabStops[slot];
    if (stop.Pos == position && stop.Pos != 0 && (kind == TabKind::Any || stop.Kind == kind) && among[slot])
      return slot;
  }
  return -1;
}

int FreeTabSlot(const TTextHeader& header) {
  for (int slot = 0; slot < kTabSlots; ++slot)
    if (header.TabStops[slot].Pos == 0) return slot;
  return -1;
}

}  // namespace

// ---- Fonts ----

int TTextHeader::AddFontCharset(std::string_view name, int charset) {
  if (charset == kNoCharset && HasSymbolCharset(name)) charset = kSymbolCharset;
  int free_slot = -1;
  int namesake = -1;
  for (int slot = 0; slot < kFontSlots; ++slot) {
    const FontEntry& font = Fonts[slot];
    if (font.Name.empty()) {
      if (free_slot < 0) free_slot = slot;
    } else if (SameLetters(font.Name, name)) {
      if (font.Charset == charset) return slot;
      if (namesake < 0) namesake = slot;
    }
  }
  if (free_slot < 0) return std::max(namesake, 0);
  Fonts[free_slot] = {std::string(name), 0, HasSymbolCharset(name) ? kSymbolCharset : charset};
  return free_slot;
}

void TTextHeader::ClearFonts() {
  for (FontEntry& font : Fonts) {
    font.Name.clear();
    font.Charset = kNoCharset;
  }
}

// ---- Colours ----

bool TTextHeader::FindColor(TColor color, bool extended, int& index) {
  index = 0;
  if (color == clBlack || color == WPAutoColor) return true;
  color = ColorToRGB(color) & clWhite;
  const int count = extended ? kColorSlots : kFixedColors;
  int nearest = INT_MAX;
  bool any_free = false;
  for (int i = 0; i < count && nearest > 0; ++i) {
    if (!Colors[i].Used && (!extended || i >= kFixedColors)) {
      any_free = true;
    } else if (const int distance = SquaredDistance(color, Colors[i].Color); distance < nearest) {
      nearest = distance;
      index = i;
    }
  }
  if (!any_free || nearest <= kSameColorDistance) {
    Colors[index].Used = true;
    return true;
  }
  for (int i = extended ? kFirstFreeColor : 1; i < count; ++i) {
    if (Colors[i].Used) continue;
    Colors[i] = {color, true};
    index = i;
    return true;
  }
  return false;
}

int TTextHeader::GetColorIndex(TColor color) {
  int index = 0;
  return FindColor(color, true, index) ? index : 0;
}

TColor TTextHeader::ColorOfIndex(int index) const {
  return index >= 0 && index < kColorSlots ? Colors[index].Color : clBlack;
}

void WPFillColorCombo(const TTextHeader& header, TStrings& items) {
  items.Clear();
  for (int i = 0; i < kColorSlots; ++i)
    if (i < kFixedColors || header.Colors[i].Used) items.Add(IntToStr(i));
}

// ---- Tab stops ----

int TTextHeader::RoundTabPos(int position) const {
  constexpr int kStillZero = 4;
  const int step = UsedUnit == UnitCm ? RoundTabsDivForCm : RoundTabsDivForInch;
  if (!RoundTabs || ResX <= 0 || step <= 0) return position;
  const std::int64_t raised =
      position < step && position > kStillZero ? step + 1 : std::int64_t{position} + step / 2;
  const std::int64_t rounded = std::min<std::int64_t>(raised, INT_MAX) / step * step;
  return std::abs(rounded - Page.TextWidth()) < step ? Page.TextWidth() : static_cast<int>(rounded);
}

int TTextHeader::FindTab(int position, TabKind kind, const TabSet& set) const {
  const int slot = FindStop(*this, position, kind, set);
  return slot >= 0 || ExactTabs ? slot : FindStop(*this, RoundTabPos(position), kind, set);
}

int TTextHeader::FindTabIndex(int& position, TabKind kind) const {
  const TabSet all = TabSet().set();
  const int slot = FindStop(*this, position, kind, all);
  if (slot >= 0 || ExactTabs) return slot;
  position = RoundTabPos(position);
  return FindStop(*this, position, kind, all);
}

int TTextHeader::AddTab(int position, TabKind kind) {
  const ScopeExit only_once([this] { ExactTabs = false; });
  if (position <= 0) return -1;
  int slot = FindTabIndex(position, kind);
  if (slot < 0) {
    if (position <= 0) return -1;  // rounded away
    if (FreeTabSlot(*this) < 0 && OnTabTableFull) OnTabTableFull();
    slot = FreeTabSlot(*this);
    if (slot < 0) return -1;
    TabStops[slot] = {position, MulDiv(position, ResX, kTwipsPerInch),
                      kind == TabKind::Any ? DefaultTabKind : kind};
    SortTabs();
  }
  WorkTabSet.set(slot);
  return slot;
}

int TTextHeader::ClearTabsAndAdd(int position, TabKind kind) {
  WorkTabSet.reset();
  return AddTab(position, kind);
}

void TTextHeader::SortTabs() {
  const auto rank = [this](int slot) { return TabStops[slot].Pos == 0 ? INT_MAX : TabStops[slot].Pos; };
  std::iota(TabOrder.begin(), TabOrder.end(), std::uint8_t{0});
  std::stable_sort(TabOrder.begin(), TabOrder.end(), [&](int a, int b) { return rank(a) < rank(b); });
}

void TTextHeader::ClearTabs() {
  TabStops = {};
  WorkTabSet.reset();
  std::iota(TabOrder.begin(), TabOrder.end(), std::uint8_t{0});
}

bool TTextHeader::IsWPTabParagraph(const ParProperties& par) const {
  if (par.Tabs.none()) return false;
  int decimal_stops = 0;
  for (int slot = 0; slot < kTabSlots; ++slot)
    if (par.Tabs[slot] && TabStops[slot].Pos != 0 && TabStops[slot].Kind == TabKind::Decimal) ++decimal_stops;
  return decimal_stops == 1;
}

}  // namespace quillbox::wp
