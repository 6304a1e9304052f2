#pragma once

#include <gtest/gtest.h>

#include "controls/memo/keyword_memo.h"
#include "platform/ui/testing.h"

namespace quillbox::memo {

// The text with each span in angle brackets, the number of its rule first, and "|" for a break.
inline std::string Marked(TKeywordMemo& memo) {
  memo.Layout().All();
  std::string shown;
  const DynFormatEntry* last = nullptr;
  for (int offset = 0; offset < memo.TextLength(); ++offset) {
    const TextPlace place = memo.Store().PlaceOf(offset);
    const DynFormatEntry& entry = memo.Store().Paragraph(place.paragraph).EntryAt(place.column);
    const DynFormatEntry* now = entry.Formats() ? &entry : nullptr;
    const bool same = last && now && last->SameFormat(*now);
    if (last && !same) shown += '>';
    if (now && !same) shown += '<' + std::to_string(now->stack[now->level] & 0x7FFF);
    last = now;
    const char c = memo.GetCharAt(offset);
    if (c != '\n') shown += c == '\r' ? '|' : c;
  }
  return last ? shown + '>' : shown;
}

// A memo in a window, in which every character is 5 pixels wide and a line 11 high.
class MemoWindow : public ::testing::Test {
 protected:
  static constexpr int kWidth = 5, kHeight = 11, kMargin = 8;

  MemoWindow() {
    SetMeasurer(&measurer_);
    Prepare(*memo_);
    form_.Show();
    memo_->SetFocus();
  }
  ~MemoWindow() override { SetMeasurer(nullptr); }

  // Room for 20 characters and 5 lines.
  static void Prepare(TKeywordMemo& memo) {
    memo.Font().SetHeight(-10);
    memo.SetBorderStyle(bsNone);
    memo.SetScrollBars(ssNone);
    memo.SetBounds(0, 0, 20 * kWidth + 2 * kMargin, 5 * kHeight);
  }
  static TPoint At(int line, int column) { return {kMargin + column * kWidth + 1, line * kHeight + 4}; }
  void Click(int line, int column, TShiftState shift = {}) {
    testing::Click(*memo_, At(line, column).x, At(line, column).y, mbLeft, shift);
  }
  void Press(int key, TShiftState shift = {}) { testing::PressKey(*memo_, key, shift); }
  void Type(const std::string& text) { testing::TypeText(*memo_, text); }

  static constexpr TShiftState kShift{.shift = true}, kCtrl{.ctrl = true};
  PlainMeasurer measurer_;
  TForm form_;
  TKeywordMemo* memo_ = Make<TKeywordMemo>(&form_);
};

}  // namespace quillbox::memo
