#pragma once

#include <optional>

#include "controls/memo/layout/placed_line.h"
#include "controls/memo/text/navigator.h"
#include "platform/ui/input.h"

namespace quillbox::memo {

class TKeywordMemo;

// Which part of the text the window shows, where things are in it, its scroll bars and its caret.
class MemoView {
 public:
  explicit MemoView(TKeywordMemo& memo);

  // Brings lines, scroll bars, caret and picture up to date with whatever has changed.
  void Refresh();
  void UpdateCaret();
  void UpdateScrollBars();
  // Measures for another device, in place of the window; nothing: for the window again.
  struct Device {
    int pixels_per_inch, width;
  };
  void MeasureFor(std::optional<Device> device);

  int LineHeight() const;
  int CharacterWidth() const;
  int VisibleLines() const;  // the partly seen one included
  LineRoom Room() const;
  PlacedLine Placed(int line) const;
  TPoint PointOf(int offset) const;  // the top of the gap before it
  int CaretX() const;                // with the virtual space
  struct Position {
    int offset = 0;
    int virtual_space = 0;
  };
  Position PositionAt(int x, int line, bool beyond_end) const;
  int LastOffsetShownOn(int line) const;  // the end of a wrapped line would be shown on the next
  std::optional<int> DropCaret;           // while text is dragged the caret shows where it would go

  int TopLine() const;
  int LastTopLine() const;
  int VerticalPosition() const;
  int PixelsAboveTop() const { return pixels_above_top_; }
  int HorizontalPosition() const { return left_; }
  int LastHorizontalPosition() const;
  void ScrollTo(std::int64_t y, int x);
  void ScrollToLine(int line) { ScrollTo(std::int64_t{line} * LineHeight(), left_); }
  void ScrollInView();
  void ScrollVertically(const TScrollMessage& message);
  void ScrollHorizontally(const TScrollMessage& message);
  void Wheel(int delta);

 private:
  bool Live() const;
  bool WrapsAtWindow() const;
  void ApplyMeasures();
  int CaretWidth() const;
  int LeftToShowCaret() const;

  TKeywordMemo& memo_;
  std::optional<Device> device_;
  TMemoNavigator top_;  // in the first line shown, so that it stays when the lines above change
  int pixels_above_top_ = 0;
  int left_ = 0;
  int wheel_rest_ = 0;
  bool refreshing_ = false;
  Position told_caret_;
  unsigned told_style_ = 0;
};

}  // namespace quillbox::memo
