// How the combo box and its list are drawn.
#include "controls/entry/ovc_combo_box.h"

namespace quillbox {

void TOvcBaseComboBox::CMFontChanged() {
  if (!Loading()) item_height_ = Font().Metrics().height;
  TCustomComboBox::CMFontChanged();
}

void TOvcBaseComboBox::SetItemHeight(int pixels) {
  item_height_ = pixels;
  RecreateWnd();
}

void TOvcBaseComboBox::SetHotTrack(bool on) {
  hot_track_ = on;
  Invalidate();
}

void TOvcBaseComboBox::SetHotTrackBorder(bool on) {
  hot_track_border_ = on;
  if (on && !Loading())
    for (TOvcBorder* border :
         {&borders_.LeftBorder(), &borders_.RightBorder(), &borders_.TopBorder(), &borders_.BottomBorder()})
      border->SetEnabled(false);
  hot_track_border_ = on;
  Invalidate();
}

void TOvcBaseComboBox::BordersChanged() {
  Invalidate();
  if (Loading()) return;
  const bool any = borders_.LeftBorder().GetEnabled() || borders_.RightBorder().GetEnabled() ||
                   borders_.TopBorder().GetEnabled() || borders_.BottomBorder().GetEnabled();
  hot_track_ = any;
  hot_track_border_ = false;
  ctl_3d_ = !any;
}

// A line below the last recent item parts them from the ordinary ones.
bool TOvcBaseComboBox::DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) {
  const int recent_count = RecentCount();
  const bool recent = index < recent_count;
  canvas.Brush().SetColor(selected ? clHighlight : recent ? mru_list_color_ : GetColor());
  canvas.FillRect(rect);
  canvas.Font().SetColor(selected ? clHighlightText : Font().GetColor());
  TRect text{rect.left + 4, rect.top, rect.right, rect.bottom};
  canvas.DrawText(Items().Text(index), text, dtSingleLine | dtVCenter | dtNoPrefix | dtEndEllipsis);
  if (recent && index == recent_count - 1) {
    canvas.Brush().SetColor(clBtnShadow);
    canvas.FillRect({rect.left, rect.bottom - 1, rect.right, rect.bottom});
  }
  return true;
}

void TOvcBaseComboBox::PaintWindow(TCanvas& canvas) {
  if (hot_track_) PaintHot(canvas);
  const int right = GetWidth() - (hot_track_ ? 17 : 19), height = GetHeight();  // the arrow stays free
  const auto line = [&](const TOvcBorder& border, TPoint from, TPoint to) {
    if (!border.GetEnabled()) return;
    canvas.Pen().SetColor(border.GetPenColor());
    canvas.Pen().SetWidth(border.GetPenWidth());
    canvas.Pen().SetStyle(border.GetPenStyle());
    canvas.MoveTo(from.x, from.y);
    canvas.LineTo(to.x, to.y);
  };
  const auto half = [](const TOvcBorder& border) { return border.GetPenWidth() / 2; };
  TOvcBorder &l = borders_.LeftBorder(), &r = borders_.RightBorder(), &t = borders_.TopBorder(),
             &b = borders_.BottomBorder();
  line(l, {half(l), 0}, {half(l), height});
  line(r, {right - half(r), 0}, {right - half(r), height});
  line(t, {0, half(t)}, {right, half(t)});
  line(b, {0, height - half(b)}, {right - 1, height - half(b)});
}

// Flat; with mouse, focus or an open list it has a frame and a button.
void TOvcBaseComboBox::PaintHot(TCanvas& canvas) {
  const bool lit = mouse_inside_ || dropped_ || Focused();
  TRect rect = TRect::Sized(0, 0, GetWidth(), GetHeight());
  canvas.Brush().SetColor(GetColor());
  canvas.FillRect(rect);
  if (lit && hot_track_border_) canvas.Frame3D(rect, hot_track_colors_.Shadow, hot_track_colors_.Highlight, 1);
  const TRect button{GetWidth() - 17, 2, GetWidth() - 2, GetHeight() - 2};
  canvas.DrawFrameControl(button, TFrameControl::ComboArrow,
                          (lit ? unsigned{fcHot} : unsigned{fcFlat}) | (dropped_ ? unsigned{fcPushed} : 0u));
  if (style_ != ocsDropDownList) return;
  TRect text{5, 2, button.left - 2, GetHeight() - 2};
  canvas.Font().SetColor(IsEnabledWithParents() ? Font().GetColor() : clGrayText);
  canvas.DrawText(GetText(), text, dtSingleLine | dtVCenter | dtNoPrefix | dtEndEllipsis);
}

}  // namespace quillbox
