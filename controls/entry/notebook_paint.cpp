
#include "controls/entry/notebook.h"
#include "platform/ui/captions.h"

namespace quillbox {
namespace {

constexpr size_t kLongestCaption = 255;

TColor Mix(TColor color, TColor ground, int weight) {
  return BlendColors(ColorToRGB(color), ColorToRGB(ground), weight);
}

}  // namespace

// The strip has the ground of what the notebook stands on.
void TOvcNotebook::Paint() {
  TCanvas& canvas = Canvas();
  TRect frame{0, 0, GetWidth(), GetHeight()};
  if (PageCount() == 0 || tab_height_ == 0) {
    canvas.Brush().SetColor(GetColor());
    canvas.FillRect(frame);
    return;
  }
  const int depth = tab_height_ * used_rows_ + 2;
  switch (orientation_) {
    case toTop: frame.top = depth; break;
    case toRight: frame.right -= depth; break;
    case toBottom: frame.bottom -= depth + 1; break;
    case toLeft: frame.left = depth; break;
  }
  // The rows from the outermost to that of the shown page, which lies over all.
  for (int row = 1; row <= used_rows_; ++row)
    for (int i = 0; i < PageCount(); ++i)
      if (GetPage(i)->RowNumber == (front_row_ + row) % used_rows_ && i != page_index_) PaintTab(i);
  canvas.Brush().SetColor(GetColor());
  canvas.Pen().SetColor(shadow_color_);
  canvas.Rectangle(frame);
  PaintTab(page_index_);
}

void TOvcNotebook::PaintTab(int index) {
  const TOvcTabPage& page = *GetPage(index);
  TRect tab = page.TabBounds;
  if (tab.Empty()) return;
  // The shown tab stands out by two pixels and opens the frame of its page. The others
  // share the line between them.
  const bool active = index == page_index_;
  const int grown = active ? 2 : 0, open = active ? 1 : 0, next = active ? 2 : 1;
  TRect outline, edge;  // the outline has its fourth side under the page
  switch (orientation_) {
    case toTop:
      tab = {tab.left - grown, tab.top - grown, tab.right + next, tab.bottom + open};
      outline = {tab.left, tab.top, tab.right, tab.bottom + 1};
      edge = {tab.left, tab.top, tab.right, tab.top + 2};
      break;
    case toBottom:
      tab = {tab.left - grown, tab.top - open, tab.right + next, tab.bottom + grown};
      outline = {tab.left, tab.top - 1, tab.right, tab.bottom};
      edge = {tab.left, tab.bottom - 2, tab.right, tab.bottom};
      break;
    case toLeft:
      tab = {tab.left - grown, tab.top - next, tab.right + open, tab.bottom + grown};
      outline = {tab.left, tab.top, tab.right + 1, tab.bottom};
      edge = {tab.left, tab.top, tab.left + 2, tab.bottom};
      break;
    case toRight:
      tab = {tab.left - open, tab.top - grown, tab.right + grown, tab.bottom + next};
      outline = {tab.left - 1, tab.top, tab.right, tab.bottom};
      edge = {tab.right - 2, tab.top, tab.right, tab.bottom};
      break;
  }
  TCanvas& canvas = Canvas();
  const SavedCanvas saved(canvas);
  canvas.IntersectClipRect(tab);
  const bool hot = index == hot_tab_ && IsPageSelectable(index) && IsEnabledWithParents();
  const TColor ground = active ? page.GetTabColor()
                        : hot  ? Mix(clHighlight, page.GetTabColor(), 26)
                               : Mix(shadow_color_, page.GetTabColor(), 48);
  canvas.Brush().SetColor(ground);
  canvas.Pen().SetColor(shadow_color_);
  canvas.Rectangle(outline);
  canvas.Brush().SetColor(active ? clHighlight : highlight_color_);
  canvas.FillRect(active ? edge : edge.Intersected(outline.Inflated(-1, -1)));
  PaintCaption(index, tab, active);
  if (active && Focused()) {
    const TRect focus = TabCaptionBounds(index);
    canvas.DrawFocusRect(Upright() ? focus.Inflated(-1, 3) : focus.Inflated(3, -1));
  }
}

void TOvcNotebook::PaintCaption(int index, const TRect& tab, bool active) {
  const TOvcTabPage& page = *GetPage(index);
  const bool enabled = IsEnabledWithParents() && page.GetEnabled();
  if (OnDrawTab) {
    OnDrawTab(this, index, page.GetCaption(), TabCaptionBounds(index), enabled, active);
    return;
  }
  TCanvas& canvas = Canvas();
  canvas.Font().Assign(active && use_active_tab_font_ ? active_tab_font_ : page.Font());
  if (!active || !use_active_tab_font_) canvas.Font().SetColor(page.GetTextColor());
  if (!enabled) canvas.Font().SetColor(clGrayText);
  if (canvas.TextHeight() > tab_height_ - 4) return;

  const auto draw = [&](int dx, int dy) {
    if (!Upright()) {
      TRect text{tab.left + 6 + dx, tab.top + dy, tab.right - 6 + dx, tab.bottom + dy};
      canvas.DrawText(page.GetCaption().substr(0, 255), text, dtSingleLine | dtCenter | dtVCenter | dtEndEllipsis);
      return;
    }
    const std::string caption = WithoutAccelerator(page.GetCaption()).substr(0, kLongestCaption);
    const int half_width = canvas.TextWidth(caption) / 2, half_height = canvas.TextHeight() / 2;
    const int x = (tab.left + tab.right) / 2 + dx, y = (tab.top + tab.bottom) / 2 + dy;
    canvas.Brush().SetStyle(bsClear);
    if (orientation_ == toRight) {
      canvas.Font().SetOrientation(900);
      canvas.TextOut(x - half_height, y + half_width, caption);
    } else {
      canvas.Font().SetOrientation(2700);
      canvas.TextOut(x + half_height, y - half_width, caption);
    }
  };
  if (!shadowed_text_ || !enabled) return draw(0, 0);
  const TColor color = canvas.Font().GetColor();
  canvas.Font().SetColor(text_shadow_color_);
  draw(0, 0);
  canvas.Font().SetColor(color);
  draw(-2, -1);
}

}  // namespace quillbox
