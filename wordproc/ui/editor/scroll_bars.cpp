// The half of EditorDisplay that scrolls.
#include <cmath>

#include "platform/ui/forms.h"
#include "wordproc/ui/editor/rtf_edit.h"

namespace quillbox::wp {
namespace {

constexpr int kRangeBits = 14;  // a bar has about so many positions at most
constexpr int kLinePixels = 16;
constexpr int kWheelNotch = 120;

std::optional<ScrollCommand> CommandOf(TScrollCode code) {
  switch (code) {
    case TScrollCode::LineUp: return ScrollCommand::LineBack;
    case TScrollCode::LineDown: return ScrollCommand::LineForward;
    case TScrollCode::PageUp: return ScrollCommand::PageBack;
    case TScrollCode::PageDown: return ScrollCommand::PageForward;
    case TScrollCode::ThumbPosition: return ScrollCommand::ThumbPosition;
    case TScrollCode::ThumbTrack: return ScrollCommand::ThumbTrack;
    case TScrollCode::Top: return ScrollCommand::Start;
    case TScrollCode::Bottom: return ScrollCommand::End;
    default: return std::nullopt;
  }
}

}  // namespace

void EditorDisplay::SetScrollBars(TScrollStyle bars) {
  if (std::exchange(scroll_bars_, bars) == bars) return;
  editor_.UpdateVertScrollBar();
  editor_.UpdateHorzScrollBar();
}

bool EditorDisplay::Shows(bool vertical) const {
  return scroll_bars_ == ssBoth || scroll_bars_ == (vertical ? ssVertical : ssHorizontal);
}

int EditorDisplay::VertRange() const {
  return std::max(engine_.Layout.GetTextHeight() - engine_.View.WindowHeight(), 0);
}

int EditorDisplay::VertShift() const {
  return std::max(static_cast<int>(std::lround(std::log2(std::max(VertRange(), 1)))) - kRangeBits, 0);
}

TCustomControl::ScrollInfo EditorDisplay::VertScrollInfo() const {
  const TextView& view = engine_.View;
  const int shift = VertShift();
  const int page = std::max(view.WindowHeight() >> shift, 1);
  return {.max = (VertRange() >> shift) + page,
          .page = page,
          .line = std::max(view.ScreenToDoc(kLinePixels) >> shift, 1),
          .position = view.ScrollY() >> shift};
}

TCustomControl::ScrollInfo EditorDisplay::HorzScrollInfo() const {
  const TextView& view = engine_.View;
  const int page = view.WindowSize().cx;
  return {.max = view.GetWordWrap() ? page : std::max(view.ContentWidth(), page),
          .page = page,
          .line = kLinePixels,
          .position = view.DocToScreen(view.ScrollX())};
}

void EditorDisplay::UpdateHorzScrollBar() {
  if (!engine_.View.IsLive()) return;
  const TCustomControl::ScrollInfo info = Shows(false) ? HorzScrollInfo() : TCustomControl::ScrollInfo{};
  if (scroll_tracking_ && info.max <= info.page) return;
  editor_.SetScrollBar(false, info);
  TellSize();
}

bool EditorDisplay::UpdateVertScrollBar() {
  if (!engine_.View.IsLive()) return false;
  const int width = editor_.ClientWidth();
  editor_.SetScrollBar(true, Shows(true) ? VertScrollInfo() : TCustomControl::ScrollInfo{});
  if (editor_.ClientWidth() == width) return false;
  TellSize();
  return true;
}

void EditorDisplay::SetScrollTrackingPending(bool on) {
  if (std::exchange(scroll_tracking_, on) && !on) editor_.UpdateHorzScrollBar();
}

void EditorDisplay::Scroll(bool vertical, TScrollCode code, int position) {
  const std::optional<ScrollCommand> command = CommandOf(code);
  SetScrollTrackingPending(command.has_value());
  if (!command) return;
  if (vertical) {
    // The last position of the bar is the very end, whatever the shift has rounded away.
    const int shift = VertShift();
    engine_.View.VScroll(*command, position >= VertRange() >> shift ? VertRange() : position << shift);
    Fire(engine_.Events.OnYPosChanged);
  } else {
    engine_.View.HScroll(*command, engine_.View.ScreenToDoc(position));
    Fire(engine_.Events.OnXPosChanged);
  }
}

void EditorDisplay::Wheel(TWheelMessage& message) {
  TextView& view = engine_.View;
  const int pixels = std::abs(message.delta) * SystemMetrics::wheel_lines * kLinePixels / kWheelNotch;
  const bool back = message.delta > 0;
  if (message.shift.shift) {
    back ? view.ScrollLeft(pixels) : view.ScrollRight(pixels);
    Fire(engine_.Events.OnXPosChanged);
  } else {
    back ? view.ScrollUp(pixels) : view.ScrollDown(pixels);
    Fire(engine_.Events.OnYPosChanged);
  }
  message.handled = true;
}

}  // namespace quillbox::wp
