#include "controls/grid/parts.h"
#include "platform/base/numbers.h"

// Scrolling: hints at the thumb, what ends with it, the look of the bars.
namespace quillbox {

namespace {
// What the dragged thumb of a scroll bar will bring into view.
void ShowScrollHint(TAdvStringGrid& grid, const std::string& name, int number) {
  std::string text = name + IntToStr(number);
  if (grid.OnScrollHint) grid.OnScrollHint(&grid, number, text);
  PartsOf(grid).scroll_hint = text;
  grid.InvalidateOverlay();
}

void HideScrollHint(TAdvStringGrid& grid) {
  PartsOf(grid).scroll_hint.clear();
  grid.InvalidateOverlay();
}
}  // namespace

void TAdvStringGrid::WMVScroll(TScrollMessage& m) {
  const bool hints = ScrollHints == shVertical || ScrollHints == shBoth;
  if (hints && m.code == TScrollCode::ThumbTrack) ShowScrollHint(*this, "Row : ", GetFixedRows() + m.position);
  if (m.code == TScrollCode::EndScroll || m.code == TScrollCode::ThumbPosition) HideScrollHint(*this);
  TBaseGrid::WMVScroll(m);
  if (ScrollSynch && m.code == TScrollCode::ThumbTrack) SetTopRow(GetFixedRows() + m.position);
}

void TAdvStringGrid::WMHScroll(TScrollMessage& m) {
  const bool hints = ScrollHints == shHorizontal || ScrollHints == shBoth;
  if (hints && m.code == TScrollCode::ThumbTrack) ShowScrollHint(*this, "Col : ", GetFixedCols() + m.position);
  if (m.code == TScrollCode::EndScroll || m.code == TScrollCode::ThumbPosition) HideScrollHint(*this);
  TBaseGrid::WMHScroll(m);
  if (ScrollSynch && m.code == TScrollCode::ThumbTrack) SetLeftCol(GetFixedCols() + m.position);
}

void TAdvStringGrid::TopLeftChanged() {
  TBaseGrid::TopLeftChanged();
  if (parts_->editing.ControlIsOpen()) CloseCellEditor();
  ControlEditDone();
  RepaintFooterPanel();
  const bool fixed_picture = !BackGround.Bitmap.Empty() && BackGround.Display == bdFixed;
  if (fixed_picture) Invalidate();  // it stays while the cells move
}

// ---- The look of the bars ----

void TAdvStringGrid::SetScrollType(TScrollType type) {
  scroll_.type = type;
  ApplyScrollLook();
}

void TAdvStringGrid::SetScrollColor(TColor color) {
  scroll_.color = color;
  ApplyScrollLook();
}

int TAdvStringGrid::GetScrollWidth() const {
  return scroll_.width > 0 ? scroll_.width : SystemMetrics::scroll_bar_width;
}

void TAdvStringGrid::SetScrollWidth(int width) {
  scroll_.width = width;
  ApplyScrollLook();
}

void TAdvStringGrid::SetScrollProportional(bool on) {
  scroll_.proportional = on;
  ApplyScrollLook();
}

// Colour and width are those of the grid's own bars, which either of the other two switches on.
void TAdvStringGrid::ApplyScrollLook() {
  using Style = TScrollBarLook::Style;
  if (scroll_.type == ssNormal && !scroll_.proportional) return SetScrollBarLook({});
  const Style style = scroll_.type == ssFlat      ? Style::Flat
                      : scroll_.type == ssEncarta ? Style::Outlined
                                                  : Style::Usual;
  SetScrollBarLook({style, scroll_.color, scroll_.width, scroll_.proportional});
}

}  // namespace quillbox
