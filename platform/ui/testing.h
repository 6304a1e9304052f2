#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/base/testing_streams.h"
#include "platform/ui/forms.h"
#include "platform/ui/pictures.h"

// Drives real windows in tests: what is done here goes the way of the user's own
// mouse and keyboard, through the toolkit and back. Places are those of the control.
namespace quillbox::testing {

void Click(TControl& control, int x, int y, TMouseButton button = mbLeft, TShiftState shift = {});
void Click(TControl& control);  // in its middle
void DoubleClick(TControl& control, int x, int y, TShiftState shift = {});
void Drag(TControl& control, TPoint from, TPoint to, TShiftState shift = {});  // with the left button, in steps
void MoveMouse(TControl& control, int x, int y);
void Wheel(TControl& control, int x, int y, int delta, TShiftState shift = {});

void PressKey(TWinControl& control, int key, TShiftState shift = {});  // with the character that it types
void PressKey(int key, TShiftState shift = {});                        // where the focus is
void PressListKey(int key);  // as on a keyboard: an open list has the keys before the box that it belongs to
void TypeText(TWinControl& control, const std::string& text);
// As from the desktop. False: the control does not take files.
bool DropFiles(TWinControl& control, const std::vector<std::string>& names, TPoint at);

void ProcessEvents();         // until nothing waits any more
void Wait(int milliseconds);  // events go on
// Runs `call` as soon as one more modal window is open, with that window. Ask before opening it.
void WhenModal(std::function<void(TForm&)> call);

TBitmap GrabImage(TForm& form);  // as it is seen, with everything on it
TBitmap GrabImage(TWinControl& control);
void SaveScreenshot(TForm& form, const std::string& png_name);

// By name, else by caption without "&", else by hint; null when there is none. Looks into
// pages that are not shown as well.
TControl* FindControl(TWinControl& parent, const std::string& name_or_caption);
template <class T>
T& Find(TWinControl& parent, const std::string& name_or_caption) {
  auto* found = dynamic_cast<T*>(FindControl(parent, name_or_caption));
  if (!found) throw Exception("There is no such control: " + name_or_caption);
  return *found;
}

// For a library of controls: its pictures get something to show, and its references may lead to a menu.
StreamCheck StreamCheckOfControls();

}  // namespace quillbox::testing
