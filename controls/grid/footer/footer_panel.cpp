#include "controls/grid/footer/footer_panel.h"

#include <algorithm>

#include "controls/grid/adv_util.h"
#include "controls/grid/markup/html_markup.h"
#include "controls/grid/parts.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"

namespace quillbox {
namespace {
void Fill(TCanvas& canvas, const TRect& rect, TColor color) {
  canvas.Brush().SetColor(color);
  canvas.FillRect(rect);
}
}  // namespace

// ---- The settings and the grid ----

void TFloatingFooter::SetColor(TColor color) {
  color_ = color;
  grid_->RepaintFooterPanel();
}

void TFloatingFooter::SetColumn(int col) {
  column_ = col;
  grid_->RepaintFooterPanel();
}

void TFloatingFooter::SetCustomTemplate(const std::string& pattern) {
  template_ = pattern;
  grid_->RepaintFooterPanel();
}

void TFloatingFooter::SetFooterStyle(TFooterStyle style) {
  style_ = style;
  grid_->FooterChanged();
}

void TFloatingFooter::SetVisible(bool visible) {
  visible_ = visible;
  grid_->FixedFooters = visible ? 1 : 0;
  grid_->FooterChanged();
}

TFooterPanel& TAdvStringGrid::FooterPanel() {
  if (!parts_->footer) parts_->footer = new TFooterPanel(this);
  return *parts_->footer;
}

void TAdvStringGrid::FooterChanged() {
  const bool visible = FloatingFooter.GetVisible();
  last_row_is_footer_ = visible && FloatingFooter.GetFooterStyle() == fsFixedLastRow;
  if (!visible && !parts_->footer) return;
  const int height = visible ? GetDefaultRowHeight() - 1 : 0;
  FooterPanel().SetHeight(height);
  FooterPanel().SetVisible(visible);
  SetBottomRoom(height);
  Invalidate();
}

void TAdvStringGrid::RepaintFooterPanel() {
  if (!PaintingLocked() && FloatingFooter.GetVisible() && parts_->footer) parts_->footer->Invalidate();
}

// ---- The bar ----

TFooterPanel::TFooterPanel(TAdvStringGrid* grid) : TCustomControl(grid), grid_(*grid) {
  SetVisible(false);
  SetAlign(alBottom);
  SetParent(grid);
}

std::string TFooterPanel::ExpandTemplate(const std::string& pattern) const {
  std::string result;
  size_t done = 0;
  for (size_t start; (start = pattern.find("<#", done)) != std::string::npos;) {
    const size_t end = pattern.find('>', start);
    if (end == std::string::npos) break;  // no tag: it stays as it is
    result.append(pattern, done, start - done);
    std::int64_t col = 0;
    if (TryStrToInt(pattern.substr(start + 2, end - start - 2), col) && col >= 0 && col < grid_.RealColCount()) {
      const std::string text = grid_.GetCellText(static_cast<int>(col), grid_.GetRow());
      const bool markup = CellTextKind(text, grid_.EnableHTML) == TextKind::Html;
      result += markup ? text : EncodeBrackets(grid_.PlainCellText(static_cast<int>(col), grid_.GetRow()));
    }
    done = end + 1;
  }
  return result + pattern.substr(done);
}

void TFooterPanel::Paint() {
  const int width = std::min(grid_.CalcCellRect(grid_.RealColumn(grid_.GetColCount() - 1), 0).right, GetWidth());
  Fill(Canvas(), ClientRect(), grid_.GetColor());
  const ScopedValue no_focus(grid_.HideFocusRect, true);
  if (grid_.FloatingFooter.GetFooterStyle() == fsFixedLastRow)
    PaintLastRow();
  else
    PaintPreview({0, 0, width, GetHeight()});
}

void TFooterPanel::PaintLastRow() {
  const int row = grid_.GetRowCount() - 1;
  int left = 0;
  for (int col = 0; col < grid_.GetColCount() && left < GetWidth(); ++col) {
    if (col == grid_.GetFixedCols()) col = std::max(col, grid_.GetLeftCol());
    const TRect box = TRect::Sized(left, 0, grid_.GetColWidth(col), GetHeight());
    Fill(Canvas(), box, grid_.GetFixedColor());
    PaintCell(col, row, {box.left + 1, box.top + 1, box.right - 1, box.bottom}, gdFixed);
    PaintSeparators(box);
    left = box.right;
  }
}

void TFooterPanel::PaintSeparators(const TRect& box) {
  const bool upright = grid_.HasOption(goFixedVertLine), soft = grid_.Look == glSoft && !grid_.Flat;
  if (upright && soft) Fill(Canvas(), {box.left, 0, box.left + 1, box.bottom}, clWhite);
  if (grid_.HasOption(goFixedHorzLine) && soft) Fill(Canvas(), {box.left, 0, box.right - 1, 1}, clWhite);
  if (upright) Fill(Canvas(), {box.right - 1, 0, box.right, box.bottom}, clBtnShadow);
}

void TFooterPanel::PaintCell(int shown_col, int row, const TRect& box, TGridDrawState state) {
  TCanvas& canvas = Canvas();
  const SavedCanvas saved(canvas);
  canvas.IntersectClipRect(box);
  CellAlignment align;
  bool wrap = false;
  const bool heading = state & gdFixed;
  grid_.GetCellColors(shown_col, row, state, false, false, true, canvas.Brush(), canvas.Font(), align.horizontal,
                      align.vertical, wrap);
  if (!heading) canvas.Brush().SetColor(grid_.FloatingFooter.GetColor());
  canvas.FillRect(box);
  PartsOf(grid_).painter.DrawUnselected(canvas, ShownCol(shown_col), row, box, state);
}

void TFooterPanel::PaintPreview(const TRect& box) {
  TCanvas& canvas = Canvas();
  const TFloatingFooter& footer = grid_.FloatingFooter;
  Fill(canvas, box, footer.GetColor());
  TRect inside = box;
  canvas.Frame3D(inside, clWhite, clGray, 1);
  if (footer.GetFooterStyle() == fsColumnPreview) {
    const int col = footer.GetColumn();
    if (col >= 0 && col < grid_.GetColCount()) PaintCell(col, grid_.GetRow(), inside, 0);
    return;
  }
  HtmlRequest request = RequestWithPictures(grid_);
  request.link_color = grid_.URLColor;
  request.word_wrap = !grid_.EnhTextSize;
  canvas.Font().Assign(grid_.Font());
  canvas.Brush().SetColor(footer.GetColor());
  DrawHtml(canvas, ExpandTemplate(footer.GetCustomTemplate()), inside.Inflated(-2, -1), request);
}

}  // namespace quillbox
