#pragma once

#include <memory>
#include <optional>

#include "platform/ui/controls.h"
#include "platform/ui/menus.h"

namespace quillbox::memo {

class TKeywordMemo;
struct DynFormatEntry;

// What the mouse does in a memo: selecting, dragging text, clicks on spans and the menu.
class MemoMouse {
 public:
  explicit MemoMouse(TKeywordMemo& memo);
  ~MemoMouse();

  void Press(TShiftState shift, TPoint at);  // the left button
  void DoubleClick();
  void Move(TShiftState shift, TPoint at);
  void Release(TShiftState shift, TPoint at);
  bool ClickSpan(TMouseButton button, TPoint at);  // false when there is none with a context
  void ScrollOn();                                 // the timer's tick while it is held outside
  void ShiftChanged(TShiftState shift);
  TCursor CursorAt(TPoint at) const;
  std::optional<int> CharacterUnder(TPoint at) const;  // its offset
  bool DragsText() const { return mode_ == Mode::DraggingText; }

  TPopupMenu& Menu();

 private:
  enum class Mode { Idle, Characters, Words, Lines, DraggingText };
  int LineAt(int y) const;
  int OffsetAt(TPoint at) const;
  const DynFormatEntry* SpanUnder(TPoint at) const;
  bool InMargin(TPoint at) const;
  bool OverMovableText(TPoint at) const;
  bool DropsOutside(TPoint at) const;
  TPoint Beyond(TPoint at) const;
  void Follow();
  void SelectTo(int anchor, TPoint at, std::optional<int> block_column);
  void SelectLines(int line);
  void SelectWords(int offset);
  void Drop(TShiftState shift, TPoint at);

  TKeywordMemo& memo_;
  Mode mode_ = Mode::Idle;
  TPoint at_;
  TShiftState shift_;
  int pressed_offset_ = 0;
  int pressed_line_ = 0;
  int scroll_pause_ = 0;  // milliseconds; 0 while it does not scroll
  std::unique_ptr<TPopupMenu> menu_;
};

}  // namespace quillbox::memo
