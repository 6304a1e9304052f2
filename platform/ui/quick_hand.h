#pragma once

#include "platform/ui/controls.h"

// A hand that is faster than the eye. What it does goes the whole way from the window system, to
// whatever window is there or has the keyboard by then.
namespace quillbox::testing {

void ClickFast(TControl& control, int times);  // in its middle; the control may be gone after the first click
void HoldKey(int key, int repeats, TShiftState shift = {});
void TypeOn(const std::string& text);  // wherever it goes

}  // namespace quillbox::testing
