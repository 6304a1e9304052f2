#include "wordproc/engine/paint/text_paint.h"

namespace quillbox::wp {
namespace {

constexpr int kLineStep = 16;  // pixels
constexpr int kCaretMargin = 4;

}  // namespace

bool TextView::MayScroll(bool vertical) const {
  if (paint_mode_.HasAny({PaintMode::NoScrollBars, PaintMode::Printing})) return false;
  const TWPEditOptions options = engine_.Text.EditOptions;
  if (!vertical) return !options.Has(wpNoHorzScrolling) && !engine_.Box.Modes.Has(wpemLimitTextWidth);
  return !options.Has(wpNoVertScrolling) && !engine_.Box.Modes.HasAny({wpemLimitTextHeight, wpemCheckTextFlow});
}

int TextView::LastScrollY() const { return std::max(engine_.Layout.GetTextHeight() - WindowHeight(), 0); }

// Leaves two thirds of a window above the last line.
int TextView::LastLineJumpY() const {
  const int last_line = engine_.Positions.LastLine(*engine_.Text.Edited().Last())->top;
  return std::max(last_line - WindowHeight() * 2 / 3, 0);
}

int TextView::LastPageJumpY() const {
  const int last = LastScrollY();
  return last == 0 ? 0 : std::max(last, LastLineJumpY());
}

// The caret may stand beyond the margin: in a table, behind a tab, in a line that does not wrap.
int TextView::LastScrollX() const {
  if (word_wrap_ && !Has(PaintMode::NoMargins)) return 0;
  const int for_page = ScreenToDoc(ContentWidth() - window_.cx);
  const int caret = engine_.Positions.GetCharX(engine_.Text.Cursor) + ScreenToDoc(LeftOffset());
  const bool caret_is_beyond =
      caret > std::max(ScreenToDoc(ContentWidth()), WindowWidth() - ScreenToDoc(kCaretMargin));
  return std::max({for_page, caret_is_beyond ? caret - WindowWidth() * 2 / 3 : 0, 0});
}

void TextView::ScrollTo(int x, int y) {
  if (Has(PaintMode::Printing) || engine_.Layout.IsUpdating()) return;
  x = x <= 0 ? 0 : std::min(x, LastScrollX());
  y = y <= 0 ? 0 : std::min(y, LastPageJumpY());
  if (x == scroll_x_ && y == scroll_y_) return;
  const TPoint move{DocToScreen(scroll_x_) - DocToScreen(x), DocToScreen(scroll_y_) - DocToScreen(y)};
  engine_.OnScroll(move.x, move.y);
  scroll_x_ = x;
  scroll_y_ = y;
  const bool pixels_serve = IsLive() && std::abs(move.x) < window_.cx && std::abs(move.y) < window_.cy &&
                            !Has(PaintMode::Transparent) && engine_.Background.MovesWithText();
  if (pixels_serve)
    engine_.Link().ScrollWindow({0, 0, window_.cx, window_.cy}, move.x, move.y);
  else
    InvalidateAll();
  engine_.Painter.PositionEmbeddedControls();
  UpdateScrollBars();
  if (move.x != 0) RequestRepaint({UpdateFlag::Ruler});
  MakeCursorVisible();
}

TextView::Steady::Steady(TextView& view) : view_(view) {
  TWPRTFTextPaint& engine = view.engine_;
  if (!view.IsLive() || view.window_.cx <= 0 || engine.Layout.HasOnlyHead()) return;
  if (view.CaretIsInWindow())
    place_ = engine.Text.Cursor;
  else if (view.scroll_y_ > 0)
    place_ = engine.Positions.PosAtPoint({0, view.scroll_y_});
  if (place_) height_ = view.ToWindow(engine.Positions.CaretRect(place_)).top;
}

TextView::Steady::~Steady() {
  if (!place_ || !view_.IsLive()) return;
  const int top = view_.engine_.Positions.CaretRect(place_).top;
  view_.ScrollTo(view_.scroll_x_, top - view_.ScreenToDoc(height_));
}

void TextView::ScrollDown(int pixels) {
  if (pixels < 0) return ScrollUp(-pixels);
  if (!MayScroll(true)) return;
  const int y = scroll_y_ + std::min(ScreenToDoc(pixels), engine_.Layout.GetTextHeight());
  if (pixels <= window_.cy) return ScrollTo(scroll_x_, std::min(y, std::max(LastScrollY(), scroll_y_)));
  const LineHit hit = engine_.Positions.FindLineAtPoint({0, y});
  ScrollTo(scroll_x_, hit.inside ? hit.line->top : y);
}

void TextView::ScrollUp(int pixels) {
  if (pixels < 0) return ScrollDown(-pixels);
  if (MayScroll(true)) ScrollTo(scroll_x_, pixels >= DocToScreen(scroll_y_) ? 0 : scroll_y_ - ScreenToDoc(pixels));
}

void TextView::ScrollRight(int pixels) {
  if (MayScroll(false) && pixels > 0) ScrollTo(scroll_x_ + ScreenToDoc(pixels), scroll_y_);
}

void TextView::ScrollLeft(int pixels) {
  if (MayScroll(false) && pixels > 0) ScrollTo(scroll_x_ - ScreenToDoc(pixels), scroll_y_);
}

void TextView::VScroll(ScrollCommand command, int position) {
  if (!MayScroll(true)) return;
  switch (command) {
    case ScrollCommand::LineBack: return ScrollUp(kLineStep);
    case ScrollCommand::LineForward: return ScrollDown(kLineStep);
    case ScrollCommand::PageBack: return ScrollUp(window_.cy);
    case ScrollCommand::PageForward: return ScrollDown(window_.cy);
    case ScrollCommand::ThumbPosition:
    case ScrollCommand::ThumbTrack: return ScrollTo(scroll_x_, position);
    case ScrollCommand::Start: return ScrollTo(scroll_x_, 0);
    case ScrollCommand::End: return ScrollTo(scroll_x_, LastPageJumpY());
  }
}

void TextView::HScroll(ScrollCommand command, int position) {
  if (!MayScroll(false)) return;
  const int page = window_.cx - window_.cx / 4;
  switch (command) {
    case ScrollCommand::LineBack: return ScrollLeft(kLineStep);
    case ScrollCommand::LineForward: return ScrollRight(kLineStep);
    case ScrollCommand::PageBack: return ScrollLeft(page);
    case ScrollCommand::PageForward: return ScrollRight(page);
    case ScrollCommand::ThumbPosition:
    case ScrollCommand::ThumbTrack: return ScrollTo(position, scroll_y_);
    case ScrollCommand::Start: return ScrollTo(0, scroll_y_);
    case ScrollCommand::End: return ScrollTo(LastScrollX(), scroll_y_);
  }
}

void TextView::ScrollToCursorLine() {
  const TextLine line = engine_.Positions.CursorLine();
  const PageRecord& page = engine_.Layout.EditedPages()[line->page];
  const int height = WindowHeight();
  const bool shows_page_top = line->top == page.text_top && line->Bottom() - page.top < height;
  const int top = shows_page_top ? page.top : line->top;
  if (std::exchange(JumpToCursorLine, false) || line->Height() >= height) return ScrollTo(scroll_x_, top);
  int y = scroll_y_;
  if (line->top < scroll_y_)
    y = std::min(top, LastLineJumpY());          // the rest of a sheet may be empty
  else if (line->Bottom() > scroll_y_ + height)  // with one more line below it
    y = std::min({line->Bottom() + line->Height() + ScreenToDoc(kCaretMargin) - height, line->top, LastScrollY()});
  if (MayScroll(true) || std::abs(y - scroll_y_) >= height) ScrollTo(scroll_x_, y);
}

void TextView::ScrollToCaretX() {
  const int x = CaretRect().left;
  if (x < 0)
    ScrollLeft(window_.cx / 3 - x);
  else if (x > window_.cx - kCaretMargin)
    ScrollRight(x - window_.cx * 2 / 3);
}

void TextView::KeepCursorVisible() {
  if (!IsLive()) return;
  engine_.Layout.Update();
  engine_.Selection.InvalidateChanges();
  if (window_.cx > 0 && window_.cy > 0) {
    ScrollToCursorLine();
    ScrollToCaretX();
  }
  engine_.Link().UpdateCaret();
  UpdateScrollBars();
  RequestRepaint(kAttributeUpdates);
  const TPoint caret = engine_.CaretPoint();
  const TPoint before = std::exchange(reported_caret_, caret);
  if (before.y != caret.y && engine_.Events.OnYPosChanged) engine_.Events.OnYPosChanged(engine_.Editor());
  if (before.x != caret.x && engine_.Events.OnXPosChanged) engine_.Events.OnXPosChanged(engine_.Editor());
}

void TextView::MakeCursorVisible() {
  if (IsLive()) engine_.Link().UpdateCaret();
}

}  // namespace quillbox::wp
