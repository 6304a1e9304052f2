#include "controls/memo/view/memo_view.h"

#include <utility>

#include "controls/memo/keyword_memo.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"

namespace quillbox::memo {

MemoView::MemoView(TKeywordMemo& memo) : memo_(memo), top_(memo.Store()) {}

bool MemoView::Live() const {
  return memo_.HandleAllocated() && !memo_.Updating() && !memo_.Loading() && !memo_.BeingDestroyed() && !device_;
}

bool MemoView::WrapsAtWindow() const {
  return (memo_.GetWordWrap() || memo_.GetAlignment() != taLeftJustify) && memo_.GetColumnWrap() < 1;
}

void MemoView::MeasureFor(std::optional<Device> device) {
  device_ = device;
  if (device_) ApplyMeasures();
  Refresh();
}

void MemoView::ApplyMeasures() {
  const auto spec_of = [&](const TFont& font) {
    FontSpec spec = font.Spec();
    if (device_) spec.height = MulDiv(spec.height, device_->pixels_per_inch, font.GetPixelsPerInch());
    return spec;
  };
  const MemoFonts fonts{spec_of(memo_.Font()), spec_of(memo_.AltFont()), memo_.Font().GetStyle(),
                        memo_.GetTabStops(), memo_.GetStaticFormat()};
  std::int64_t width = kWidestLine;
  if (WrapsAtWindow())
    width = Room().right - Room().left;
  else if (memo_.GetWordWrap() || memo_.GetAlignment() != taLeftJustify)
    width = std::int64_t{memo_.GetColumnWrap()} * TextMeasure(fonts).CharacterWidth();
  memo_.Layout().SetMeasures(fonts, static_cast<int>(std::clamp<std::int64_t>(width, 1, kWidestLine)));
}

void MemoView::Refresh() {
  if (!Live() || refreshing_) return;
  {
    const ScopedValue busy(refreshing_, true);
    // A scroll bar that comes or goes changes the width, and with it the lines.
    constexpr int kMostRounds = 3;
    for (int round = 0; round < kMostRounds; ++round) {
      const TRect client = memo_.ClientRect();
      ApplyMeasures();
      if (memo_.GetUpdateMode() == umImmediate) memo_.Layout().All();
      memo_.Layout().ThroughLine(TopLine() + VisibleLines());
      UpdateScrollBars();
      if (memo_.ClientRect() == client) break;
    }
    const bool all_fits = memo_.LineCount() < VisibleLines() - 1;
    ScrollTo(all_fits ? 0 : VerticalPosition(), LastHorizontalPosition() > 0 ? left_ : 0);
  }
  memo_.Invalidate();
  memo_.ContinueLayout();
  UpdateCaret();
}

// ---- Places ----

int MemoView::LineHeight() const {
  if (device_) return memo_.Layout().Measure().Plain().height + 1;
  if (memo_.FixedLineHeight() > 0) return memo_.FixedLineHeight();
  return (memo_.HandleAllocated() ? memo_.Font().Metrics().height : std::abs(memo_.Font().GetHeight())) + 1;
}

int MemoView::CharacterWidth() const { return memo_.Layout().Measure().CharacterWidth(); }

int MemoView::VisibleLines() const { return memo_.ClientHeight() / LineHeight() + 1; }

LineRoom MemoView::Room() const {
  const int left = device_ ? 0 : left_;
  LineRoom room{memo_.GetLeftMargin() - left,
                (device_ ? device_->width : memo_.ClientWidth()) - memo_.GetRightMargin() - left};
  if (memo_.GetAlignment() == taRightJustify) room.place = LineRoom::Place::Right;
  if (memo_.GetAlignment() == taCenter) room.place = LineRoom::Place::Centre;
  room.justified = memo_.GetJustified();
  return room;
}

PlacedLine MemoView::Placed(int line) const {
  memo_.Layout().ThroughLine(line);
  const MemoText& text = memo_.Store();
  line = std::clamp(line, 0, text.LineCount() - 1);
  const int paragraph = text.ParagraphOfLine(line);
  return {text.Paragraph(paragraph), line - text.FirstLine(paragraph), memo_.Layout().Measure(), Room()};
}

TPoint MemoView::PointOf(int offset) const {
  memo_.Layout().ThroughOffset(offset);
  const MemoText& text = memo_.Store();
  const TextPlace place = text.PlaceOf(offset);
  const int line = text.Paragraph(place.paragraph).LineOf(place.column);
  return {memo_.ColumnToX(place.paragraph, place.column, line), memo_.LineToY(text.LineOf(offset) - TopLine())};
}

int MemoView::CaretX() const {
  return PointOf(memo_.Editor().Caret()).x + memo_.Editor().VirtualSpace * CharacterWidth();
}

int MemoView::LastOffsetShownOn(int line) const {
  const MemoText& text = memo_.Store();
  const int end = text.LineEnd(line);
  return text.LineOf(end) > line ? std::max(end - 1, text.LineStart(line)) : end;
}

MemoView::Position MemoView::PositionAt(int x, int line, bool beyond_end) const {
  memo_.Layout().ThroughLine(line);
  const MemoText& text = memo_.Store();
  line = std::clamp(line, 0, text.LineCount() - 1);
  const int paragraph = text.ParagraphOfLine(line), in_paragraph = line - text.FirstLine(paragraph);
  const int start = text.ParagraphStart(paragraph);
  const int offset =
      std::min(start + memo_.XToColumn(paragraph, beyond_end, x, in_paragraph), LastOffsetShownOn(line));
  const bool in_the_open = beyond_end && (offset == text.ParagraphEnd(paragraph) || text.CharAt(offset) == '\t');
  if (!in_the_open) return {offset};
  return {offset, std::max(0, x - memo_.ColumnToX(paragraph, offset - start, in_paragraph)) / CharacterWidth()};
}

// ---- The caret ----

int MemoView::CaretWidth() const {
  const MemoEditor& editor = memo_.Editor();
  const int caret = editor.Caret();
  if (memo_.GetOverwrite() && editor.Has(pmoWideOverwriteCaret) && !editor.HasSelection()) {
    const PlacedLine line = Placed(memo_.Store().LineOf(caret));
    const int column = memo_.Store().PlaceOf(caret).column;
    if (line.X(column + 1) > line.X(column)) return line.X(column + 1) - line.X(column);
  }
  constexpr int kHeightPerPixelOfWidth = 14;
  return memo_.GetCaretWidth() > 0 ? memo_.GetCaretWidth() : LineHeight() / kHeightPerPixelOfWidth + 1;
}

void MemoView::UpdateCaret() {
  if (!Live()) return;
  const MemoEditor& editor = memo_.Editor();
  TPoint at = PointOf(DropCaret.value_or(editor.Caret()));
  if (!DropCaret) at.x += editor.VirtualSpace * CharacterWidth();
  if (memo_.GetWordWrap() && WrapsAtWindow()) at.x = std::min(at.x, memo_.ClientWidth() - 1);
  if (memo_.GetDisplayOnly())
    memo_.HideCaret();
  else
    memo_.SetCaret(TRect::Sized(at.x, at.y, CaretWidth(), LineHeight()));

  const Position before = std::exchange(told_caret_, {editor.Caret(), editor.VirtualSpace});
  const bool restyled = std::exchange(told_style_, memo_.StyleAtCaret()) != memo_.StyleAtCaret();
  if (before.offset != editor.Caret() || before.virtual_space != editor.VirtualSpace) {
    memo_.Notify({MemoNotice::Kind::CaretMoved});
    memo_.Fire(memo_.OnSelMove);
  }
  if (restyled) memo_.Fire(memo_.OnStyleChange);
}

// ---- Scrolling ----

int MemoView::TopLine() const {
  memo_.Layout().ThroughOffset(top_.GetOffset());
  return top_.LineIndex();
}

int MemoView::LastTopLine() const {
  return std::clamp(memo_.LineCount() - VisibleLines() + 2, 0, memo_.LineCount() - 1);
}

int MemoView::VerticalPosition() const { return TopLine() * LineHeight() + pixels_above_top_; }

int MemoView::LastHorizontalPosition() const {
  if (WrapsAtWindow() || memo_.GetAlignment() != taLeftJustify) return 0;
  const int text = memo_.GetLeftMargin() + memo_.Layout().LongestLine() + memo_.GetRightMargin();
  const int caret = memo_.Editor().VirtualSpace > 0 ? left_ + CaretX() + memo_.GetRightMargin() : 0;
  return std::max(0, std::max(text, caret) - memo_.ClientWidth());
}

void MemoView::ScrollTo(std::int64_t y, int x) {
  const int height = LineHeight();
  const int wanted = static_cast<int>(std::clamp<std::int64_t>(y / height, 0, kWidestLine));
  const int y_before = VerticalPosition();
  memo_.Layout().ThroughLine(wanted + VisibleLines());
  const int line = std::min(wanted, LastTopLine());
  if (line != TopLine()) top_.SetLineIndex(line);
  pixels_above_top_ = line < LastTopLine() && y > 0 ? static_cast<int>(y % height) : 0;
  const bool sideways = std::exchange(left_, std::max(0, x)) != left_;
  const bool vertically = VerticalPosition() != y_before;
  if (!sideways && !vertically) return;

  if (refreshing_)
    UpdateScrollBars();
  else
    Refresh();
  if (sideways) memo_.Fire(memo_.OnHScroll);
  if (vertically) memo_.Fire(memo_.OnVScroll);
  if (vertically) memo_.Notify({MemoNotice::Kind::Scrolled});
}

int MemoView::LeftToShowCaret() const {
  if (WrapsAtWindow() || (memo_.GetAlignment() != taLeftJustify && left_ == 0)) return 0;
  constexpr int kCharactersPerStep = 5;
  const int step = kCharactersPerStep * CharacterWidth();
  const int x = CaretX();
  if (x >= memo_.ClientWidth()) return left_ + ((x - memo_.ClientWidth()) / step + 1) * step;
  return x < 0 ? std::max(0, left_ - (-x / step + 1) * step) : left_;
}

void MemoView::ScrollInView() {
  if (!Live()) return;
  Refresh();
  const int height = LineHeight();
  const int y = PointOf(memo_.Editor().Caret()).y;
  const std::int64_t line = memo_.CaretLine();
  std::int64_t position = VerticalPosition();
  if (y < 0 || memo_.ClientHeight() < height)
    position = line * height;
  else if (y > memo_.ClientHeight() - height && memo_.Editor().Has(pmoNoFineScroll))
    position = (line - VisibleLines() + 2) * height;
  else if (y > memo_.ClientHeight() - height)
    position = (line + 1) * height - memo_.ClientHeight();
  ScrollTo(position, LeftToShowCaret());
}

void MemoView::UpdateScrollBars() {
  if (!Live()) return;
  // A bar shows as long as its range is larger than its page.
  const int least_beyond_page = memo_.Editor().Has(pmoAutoScrollBars) ? 0 : 1;
  const auto set = [&](TScrollStyle own, int page, int last, int step, int position) {
    if (memo_.GetScrollBars() != own && memo_.GetScrollBars() != ssBoth)
      return memo_.HideScrollBar(own == ssVertical);
    memo_.SetScrollBar(own == ssVertical, {0, page + std::max(last, least_beyond_page), page, step, position});
  };
  const int height = LineHeight();
  const int page = std::max(1, memo_.ClientHeight() - height);
  set(ssVertical, page, memo_.LineCount() * height - page, height, VerticalPosition());
  const int width = std::max(1, memo_.ClientWidth() - memo_.GetLeftMargin() - memo_.GetRightMargin());
  set(ssHorizontal, width, LastHorizontalPosition(), CharacterWidth(), left_);
}

void MemoView::ScrollVertically(const TScrollMessage& message) {
  const int top = TopLine();
  switch (message.code) {
    case TScrollCode::LineUp: return ScrollToLine(pixels_above_top_ > 0 ? top : top - 1);
    case TScrollCode::LineDown: return ScrollToLine(top + 1);
    case TScrollCode::PageUp: return ScrollToLine(top - std::max(1, VisibleLines() - 2));
    case TScrollCode::PageDown: return ScrollToLine(top + std::max(1, VisibleLines() - 1));
    case TScrollCode::Top: return ScrollToLine(0);
    case TScrollCode::Bottom: return ScrollToLine(kWidestLine);
    case TScrollCode::ThumbTrack:
      if (!memo_.Editor().Has(pmoNoFineScroll)) return ScrollTo(message.position, left_);
      return ScrollToLine((message.position + LineHeight() / 2) / LineHeight());
    case TScrollCode::ThumbPosition:
    case TScrollCode::EndScroll: return UpdateScrollBars();
  }
}

void MemoView::ScrollHorizontally(const TScrollMessage& message) {
  constexpr int kStepsPerWidth = 20;
  const int width = memo_.ClientWidth(), step = width / kStepsPerWidth;
  int x = left_;
  switch (message.code) {
    case TScrollCode::LineUp: x -= step + 1; break;
    case TScrollCode::LineDown: x += step + 1; break;
    case TScrollCode::PageUp: x -= width - step; break;
    case TScrollCode::PageDown: x += width - step; break;
    case TScrollCode::Top: x = 0; break;
    case TScrollCode::Bottom: x = LastHorizontalPosition(); break;
    case TScrollCode::ThumbTrack: x = message.position; break;
    case TScrollCode::ThumbPosition:
    case TScrollCode::EndScroll: return;
  }
  ScrollTo(VerticalPosition(), std::min(x, std::max(left_, LastHorizontalPosition())));
}

void MemoView::Wheel(int delta) {
  constexpr int kNotch = 120, kUsualLinesPerNotch = 3;
  if (memo_.MouseWheelFactor < 0) memo_.MouseWheelFactor = kUsualLinesPerNotch;
  wheel_rest_ += delta * memo_.MouseWheelFactor;
  const int up = wheel_rest_ / kNotch;
  wheel_rest_ %= kNotch;
  if (up != 0) ScrollToLine(TopLine() - up + (up > 0 && pixels_above_top_ > 0 ? 1 : 0));
}

}  // namespace quillbox::memo
