// Where the tabs and the pages are. Worked out when something changes, never in painting.
#include <algorithm>
#include <cstdlib>

#include "controls/entry/notebook.h"
#include "platform/ui/captions.h"

namespace quillbox {
namespace {

constexpr int kTabPadding = 12;  // both ends of a caption together
constexpr int kLeastTab = 20;
constexpr int kEdge = 2;  // around the strip of tabs

int CaptionWidth(const std::string& caption, const TFont& font) {
  return font.Metrics().Width(WithoutAccelerator(caption));
}

}  // namespace

void TOvcNotebook::TabsChanged() {
  if (Loading() || BeingDestroyed()) return;
  if (TOvcTabPage* page = GetPage(0)) page->SizeChangedByContent();  // the notebook needs another size
  Realign();
  Invalidate();
}

void TOvcNotebook::AlignControls(TRect& rect) {
  LayoutTabs();
  const TRect place = PageBounds();
  for (int i = 0; i < PageCount(); ++i)
    GetPage(i)->SetBounds(place.left, place.top, std::max(0, place.Width()), std::max(0, place.Height()));
}

// ---- The tabs ----

void TOvcNotebook::LayoutTabs() {
  if (!GetVisible()) return;
  if (tab_auto_height_) tab_height_ = WantedTabHeight();
  if (tab_height_ == 0 || PageCount() == 0) return PlaceTabs();  // nowhere
  const int room = (Upright() ? GetHeight() : GetWidth()) - 2 * kEdge;
  MeasureTabs();
  FillRows(room);
  if (old_style_) StretchRows(room);
  PlaceTabs();
}

int TOvcNotebook::WantedTabHeight() const {
  int height = Font().Metrics().height;
  if (use_active_tab_font_) height = std::max(height, active_tab_font_.Metrics().height);
  for (int i = 0; i < PageCount(); ++i) height = std::max(height, GetPage(i)->Font().Metrics().height);
  return height + 4;
}

// Wide enough for the caption in either font, so that choosing a tab moves no other.
int TOvcNotebook::WantedTabLength(const TOvcTabPage& page) const {
  const int active = use_active_tab_font_ ? CaptionWidth(page.GetCaption(), active_tab_font_) : 0;
  return std::max(kLeastTab, std::max(active, CaptionWidth(page.GetCaption(), page.Font())) + kTabPadding);
}

void TOvcNotebook::MeasureTabs() {
  int common = kLeastTab;
  for (int i = 0; i < PageCount(); ++i) {
    TOvcTabPage& page = *GetPage(i);
    page.TabLength = page.GetPageVisible() ? WantedTabLength(page) : 0;
    if (!old_style_ || !page.GetPageVisible()) continue;
    if (use_active_tab_font_) common = std::max(common, CaptionWidth(page.GetCaption(), active_tab_font_));
    common = std::max(common, CaptionWidth(page.GetCaption(), page.Font())) + kTabPadding;  // grows with every page
  }
  if (!old_style_) return;
  for (int i = 0; i < PageCount(); ++i)
    if (GetPage(i)->GetPageVisible()) GetPage(i)->TabLength = common;
}

void TOvcNotebook::FillRows(int room) {
  if (tab_row_count_ > 0) {
    // An equal share for each row; what remains is dealt out from the first row on.
    used_rows_ = tab_row_count_;
    const int share = PageCount() / tab_row_count_;
    int placed = 0;
    for (int i = 0; i < PageCount(); ++i) {
      if (!GetPage(i)->GetPageVisible()) continue;
      const int row = share > 0 ? placed / share : 0;
      GetPage(i)->RowNumber = row < used_rows_ ? row : (placed - share * used_rows_) % used_rows_;
      ++placed;
    }
  } else {
    used_rows_ = 1;
    int filled = 0;
    for (int i = 0; i < PageCount(); ++i) {
      TOvcTabPage& page = *GetPage(i);
      if (filled > 0 && room > 0 && filled + page.TabLength > room) {  // not before it has a place
        ++used_rows_;
        filled = 0;
      }
      filled += page.TabLength;
      page.RowNumber = used_rows_ - 1;
    }
  }
}

// Tabs of the old style fill their row exactly.
void TOvcNotebook::StretchRows(int room) {
  const int rows = used_rows_;
  for (int row = 0; row < rows; ++row) {
    std::vector<TOvcTabPage*> tabs;
    int left = room;
    for (int i = 0; i < PageCount(); ++i) {
      TOvcTabPage* page = GetPage(i);
      if (!page->GetPageVisible() || page->RowNumber != row) continue;
      tabs.push_back(page);
      left -= page->TabLength;
    }
    if (tabs.empty()) {
      --used_rows_;
      continue;
    }
    const int count = static_cast<int>(tabs.size());
    const int sign = left > 0 ? 1 : -1;
    for (int i = 0; i < count; ++i)
      tabs[i]->TabLength += sign * (std::abs(left) / count + (i < std::abs(left) % count));
  }
}

// The row of the shown page lies next to the pages; the others follow it in a circle.
void TOvcNotebook::PlaceTabs() {
  const TOvcTabPage* shown = GetPage(page_index_);
  front_row_ = shown ? std::min(shown->RowNumber, std::max(0, used_rows_ - 1)) : 0;
  const int right = GetWidth(), bottom = GetHeight(), height = tab_height_;
  std::vector<int> along(std::max(1, used_rows_), 0);
  for (int i = 0; i < PageCount(); ++i) {
    TOvcTabPage& page = *GetPage(i);
    page.TabBounds = {};
    if (!page.GetPageVisible() || height == 0 || page.RowNumber >= used_rows_) continue;
    const int line = (page.RowNumber + used_rows_ - front_row_ - 1) % used_rows_;  // 0: the outermost
    const int depth = kEdge + line * height;
    int& at = along[page.RowNumber];
    const int from = kEdge + at;
    at += page.TabLength;
    switch (orientation_) {
      case toTop: page.TabBounds = TRect::Sized(from, depth, page.TabLength, height); break;
      case toBottom:
        page.TabBounds = TRect::Sized(from, bottom - 1 - depth - height, page.TabLength, height);
        break;
      case toLeft:
        page.TabBounds = TRect::Sized(depth, bottom - from - page.TabLength, height, page.TabLength);
        break;
      case toRight: page.TabBounds = TRect::Sized(right - depth - height, from, height, page.TabLength); break;
    }
  }
}

int TOvcNotebook::TabAt(TPoint p) const {
  for (int i = 0; i < PageCount(); ++i)
    if (GetPage(i)->TabBounds.Contains(p)) return i;
  return -1;
}

TRect TOvcNotebook::TabCaptionBounds(int index) const {
  const TOvcTabPage* page = GetPage(index);
  if (tab_height_ == 0 || !page) return {};
  const TRect& tab = page->TabBounds;
  switch (orientation_) {
    case toTop: return {tab.left + 5, tab.top + 3, tab.right - 6, tab.bottom};
    case toBottom: return {tab.left + 5, tab.top, tab.right - 6, tab.bottom - 3};
    case toLeft: return {tab.left + 3, tab.top + 5, tab.right, tab.bottom - 6};
    case toRight: return {tab.left, tab.top + 5, tab.right - 3, tab.bottom - 6};
  }
  return {};
}

// ---- The pages ----

TRect TOvcNotebook::PageBounds() const {
  const int width = GetWidth(), height = GetHeight();
  if (tab_height_ == 0) return {0, 0, width, height};
  const int strip = tab_height_ * used_rows_ + 3;
  switch (orientation_) {
    case toTop: return TRect::Sized(1, strip, width - 3, height - strip - 2);
    case toRight: return TRect::Sized(1, 1, width - strip - 1, height - 3);
    case toBottom: return TRect::Sized(1, 1, width - 3, height - strip - 2);
    case toLeft: return TRect::Sized(strip, 1, width - strip - 2, height - 3);
  }
  return {};
}

// As large as the largest page, so that turning pages never changes the window, and
// with all tabs in one row.
TSize TOvcNotebook::Measure(bool least) {
  if (PageCount() == 0) return least ? TSize{20, 20} : TSize{220, 185};
  TSize size;
  int tabs = 2 * kEdge;
  for (int i = 0; i < PageCount(); ++i) {
    TOvcTabPage& page = *GetPage(i);
    const TSize s = least ? page.MinimumSize() : page.PreferredSize();
    size = {std::max({size.cx, s.cx, page.MinSize().cx}), std::max({size.cy, s.cy, page.MinSize().cy})};
    if (page.GetPageVisible()) tabs += WantedTabLength(page);
  }
  const int height = tab_auto_height_ ? WantedTabHeight() : tab_height_;
  if (height == 0) return size;
  const int rows = std::max(1, least ? used_rows_ : tab_row_count_);
  const int depth = height * rows + 5;
  if (least || rows > 1) tabs = kLeastTab;
  if (Upright()) return {size.cx + depth, std::max(size.cy + 3, tabs)};
  return {std::max(size.cx + 3, tabs), size.cy + depth};
}

TSize TOvcNotebook::PreferredSize() { return Measure(false); }
TSize TOvcNotebook::MinimumSize() { return Measure(true); }

}  // namespace quillbox
