#include "wordproc/engine/paint/view.h"

#include "platform/base/numbers.h"
#include "wordproc/engine/paint/text_paint.h"

namespace quillbox::wp {
namespace {

constexpr int kCaretRoom = 2;       // pixels right of a text that wraps at the window
constexpr int kNarrowestText = 16;  // pixels
constexpr int kLeastCaretHeight = 4;
constexpr int kCaretOverhang = 4;
constexpr int kInkOverhang = 6;  // pixels at 100 % by which characters and borders reach out of their lines

}  // namespace

// ---- Settings ----

void TextView::ApplySettings() {
  const bool printing = Has(PaintMode::Printing);
  Measures& measures = engine_.Text.Measures;
  LayoutSettings& settings = engine_.Layout.Settings;
  measures.UseRefResolution = res_mode_ == rm1440 || printing;
  measures.RefResolution = std::max(MulDiv(kReferenceResolution, 100, measures.Zooming), 1);
  settings.Resolution = measures.UseRefResolution ? kReferenceResolution : kScreenPixelsPerInch;
  settings.ForPaper = printing;
  settings.NoMargins = Has(PaintMode::NoMargins);
  settings.PageView = PageViewOf(printing ? wplayFullLayout : layout_mode_);
  const int room = std::max(window_.cx - LeftOffset() - RightOffset() - kCaretRoom, kNarrowestText);
  settings.WrapWidth = word_wrap_ && !printing && window_.cx > 0 ? std::max(ScreenToDoc(room), 1) : 0;
}

void TextView::Reshow() {
  ApplySettings();
  InvalidateAll();
  engine_.FormatAndShow();
  engine_.Painter.PositionEmbeddedControls();
  if (IsLive()) engine_.Link().TextAreaChanged();
}

void TextView::UpdateTextArea() {
  engine_.Background.RemovePageBuffer(-1);
  Reshow();
}

void TextView::SetWindowSize(TSize pixels) {
  if (window_ == pixels) return;
  if (word_wrap_ && window_.cx != pixels.cx) {
    const Steady steady(*this);
    window_ = pixels;
    return Reshow();
  }
  window_ = pixels;
  UpdateScrollBars();
  engine_.Painter.PositionEmbeddedControls();
}

int TextView::GetZooming() const { return engine_.Text.Measures.Zooming; }

void TextView::SetZooming(int percent) {
  if (percent <= 0 || std::exchange(engine_.Text.Measures.Zooming, percent) == percent) return;
  Reshow();
  KeepCursorVisible();
}

int TextView::GetResizing() const { return engine_.Layout.Settings.Resizing; }

void TextView::SetResizing(int percent) {
  if (percent > 0 && std::exchange(engine_.Layout.Settings.Resizing, percent) != percent) Reshow();
}

void TextView::SetWordWrap(bool at_window) {
  if (std::exchange(word_wrap_, at_window) == at_window) return;
  scroll_x_ = 0;
  Reshow();
}

void TextView::SetScreenResMode(TWPScreenResMode mode) {
  if (std::exchange(res_mode_, mode) == mode) return;
  const TPoint pixels{DocToScreen(scroll_x_), DocToScreen(scroll_y_)};
  ApplySettings();
  scroll_x_ = ScreenToDoc(pixels.x);
  scroll_y_ = ScreenToDoc(pixels.y);
  Reshow();
}

void TextView::SetWYSIWYG(bool on) {
  if (std::exchange(engine_.Layout.Settings.WYSIWYG, on) != on) Reshow();
}

void TextView::SetLayoutMode(TWPLayoutMode mode) {
  if (mode > wplayShowManualPageBreaks) mode = wplayNormal;
  if (std::exchange(layout_mode_, mode) != mode) Reshow();
}

void TextView::SetXOffset(int pixels) {
  if (std::exchange(x_offset_, pixels) != pixels) Reshow();
}

void TextView::SetPaintMode(PaintModes mode) {
  if (std::exchange(paint_mode_, mode) != mode) Reshow();
}

bool TextView::IsLive() const {
  return !NoScreenUpdate && !paint_mode_.HasAny({PaintMode::Printing, PaintMode::NoCanvas}) &&
         !engine_.Text.LayoutIsOff() && !engine_.Layout.IsUpdating();
}

// ---- Pixels and layout units ----

int TextView::ScreenToDoc(int pixels) const { return engine_.Text.Measures.ScreenToDoc(pixels); }
int TextView::DocToScreen(int units) const { return engine_.Text.Measures.DocToScreen(units); }

double TextView::Scale() const {
  const Measures& measures = engine_.Text.Measures;
  if (measures.UseRefResolution) return 1.0 * measures.ScreenResolution / measures.RefResolution;
  return measures.ZoomOff ? 1 : measures.Zooming / 100.0;
}

TPoint TextView::ToWindow(TPoint layout) const {
  const int scrolled_x = Has(PaintMode::IgnoreHorzOffset) ? 0 : DocToScreen(scroll_x_);
  return {LeftOffset() + DocToScreen(layout.x) - scrolled_x, DocToScreen(layout.y) - DocToScreen(scroll_y_)};
}

TRect TextView::ToWindow(const TRect& layout) const {
  const TPoint from = ToWindow(layout.TopLeft()), to = ToWindow(layout.BottomRight());
  return {from.x, from.y, to.x, to.y};
}

TPoint TextView::FromWindow(TPoint pixel) const {
  const TPoint in_text = pixel - ToWindow(TPoint{});
  return {ScreenToDoc(in_text.x), ScreenToDoc(in_text.y)};
}

int TextView::OffsetBeside(PageViewFlag margin, int twips) const {
  if (Has(PaintMode::Printing)) return 0;
  if (!PageViewOf(layout_mode_).Has(margin)) return x_offset_;
  return x_offset_ +
         (word_wrap_ ? x_offset_ : MulDiv(twips, kScreenPixelsPerInch * GetZooming(), kTwipsPerInch * 100));
}

int TextView::LeftOffset() const {
  return OffsetBeside(PageViewFlag::LeftMargin, engine_.Text.Header.Page.LeftMargin);
}

int TextView::RightOffset() const {
  return OffsetBeside(PageViewFlag::RightMargin, engine_.Text.Header.Page.RightMargin);
}

int TextView::ContentWidth() const {
  return LeftOffset() + DocToScreen(engine_.Layout.TextWidth()) + RightOffset();
}

Edges TextView::GetColumnExtent(const TWPParRecord* par) const {
  const Edges edges = engine_.Layout.DrawingEdges(par);
  return {LeftOffset() + DocToScreen(edges.left), LeftOffset() + DocToScreen(edges.right)};
}

// ---- The caret ----

TRect TextView::CaretRect() const {
  const TRect units = engine_.Positions.CaretRect(engine_.Text.Cursor);
  TRect caret = ToWindow(units);
  const bool is_bar = units.Width() == engine_.Layout.Pixels(kCaretRoom);
  caret.right = is_bar ? caret.left + kCaretRoom : std::max(caret.right, caret.left + 1);
  caret.bottom = std::max(caret.bottom, caret.top + kLeastCaretHeight);
  // Behind blanks that hang over the margin it stays in sight.
  const int overhang = word_wrap_ && !Has(PaintMode::NoMargins) ? caret.left + kCaretRoom - window_.cx : 0;
  return window_.cx > 0 && overhang > 0 ? caret.Offset(-overhang, 0) : caret;
}

bool TextView::CaretIsInWindow() const {
  const TRect caret = CaretRect();
  return caret.bottom > 0 && caret.top < window_.cy && caret.right > 0 && caret.left <= window_.cx + kCaretOverhang;
}

// ---- Marking ----

void TextView::InvalidateAll() {
  if (!paint_mode_.HasAny({PaintMode::Printing, PaintMode::NoCanvas}))
    engine_.Link().InvalidateArea({0, 0, window_.cx, window_.cy});
}

void TextView::InvalidateBand(int top, int bottom) {
  InvalidateRect({scroll_x_ - ScreenToDoc(LeftOffset()), top, scroll_x_ + WindowWidth() + 1, bottom});
}

void TextView::InvalidateRect(const TRect& layout) {
  if (layout.Empty() || paint_mode_.HasAny({PaintMode::Printing, PaintMode::NoCanvas})) return;
  const int reach = engine_.Layout.Pixels(kInkOverhang);
  TRect near = layout;
  near.bottom = std::min(near.bottom, scroll_y_ + WindowHeight() + 1);
  const TRect area = ToWindow(near.Inflated(reach, reach)).Intersected({0, 0, window_.cx, window_.cy});
  if (!area.Empty()) engine_.Link().InvalidateArea(area);
}

void TextView::InvalidatePar(TWPParRecord& par) {
  const ParLayout& layout = engine_.Layout.Of(par);
  InvalidateBand(layout.Top(), layout.Bottom());
}

void TextView::RequestRepaint(UpdateFlags flags) {
  if (paint_mode_.HasAny({PaintMode::Printing, PaintMode::NoCanvas})) return;
  TWPRTFText& text = engine_.Text;
  if (std::exchange(text.SelectionChanged, false) && text.Events.OnChangeSelection)
    text.Events.OnChangeSelection(text.Sender());
  updates_ |= flags;
  if (!update_posted_) update_posted_ = engine_.Link().PostUpdate();
}

UpdateFlags TextView::TakeUpdates() {
  update_posted_ = false;
  return std::exchange(updates_, {});
}

void TextView::UpdateScrollBars() {
  if (!IsLive() || Has(PaintMode::NoScrollBars) || telling_scroll_bars_) return;
  const ScopedValue telling(telling_scroll_bars_, true);
  ScrollTo(scroll_x_, scroll_y_);  // the text may have become shorter
  // A bar that comes or goes changes the width, and with it perhaps the height, once.
  if (engine_.Link().UpdateVertScrollBar() && word_wrap_) engine_.Link().UpdateVertScrollBar();
  engine_.Link().UpdateHorzScrollBar();
}

}  // namespace quillbox::wp
