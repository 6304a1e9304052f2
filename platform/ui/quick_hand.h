#pragma once

#include <deque>
#include <functional>

#include "platform/ui/controls.h"

// A hand that is faster than the eye. What it does goes the whole way from the window system, to
// whatever window is there or has the keyboard by then.
namespace quillbox::testing {

// Its time is that which the events bear: nobody waits.
class QuickHand {
 public:
  explicit QuickHand(int pace) : pace_(pace) {}  // milliseconds from one press to the next

  // Remembered until Play.
  void Rest(int milliseconds);
  void Click(TControl& control, int times = 1);  // in its middle; it may be gone after the first click
  void Hold(int key, int repeats, TShiftState shift = {});
  void Press(int key, TShiftState shift = {}) { Hold(key, 0, shift); }
  void Type(const std::string& text);

  void Play();  // also in the windows that open meanwhile; returns when all is done

 private:
  void Then(int pause, std::function<void()> step);
  void GoOn();
  int pace_;
  TPoint at_;  // of the pointer
  std::deque<std::function<void()>> steps_;
};

void ClickFast(TControl& control, int times);
void HoldKey(int key, int repeats, TShiftState shift = {});
void TypeOn(const std::string& text);

}  // namespace quillbox::testing
