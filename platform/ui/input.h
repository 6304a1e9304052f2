#pragma once

#include "platform/base/geometry.h"

namespace quillbox {

enum TMouseButton { mbLeft, mbRight, mbMiddle };

struct TShiftState {
  bool shift = false;
  bool ctrl = false;
  bool alt = false;
  bool left = false;  // mouse buttons held
  bool right = false;
  bool middle = false;
  bool double_click = false;  // this press is the second of two
  bool NoKeys() const { return !shift && !ctrl && !alt; }
  friend bool operator==(const TShiftState&, const TShiftState&) = default;
};

// Keys by code; letters and digits are their upper-case character.
enum : int {
  vkBack = 8,
  vkTab = 9,
  vkReturn = 13,
  vkShift = 16,
  vkControl = 17,
  vkAlt = 18,
  vkPause = 19,
  vkCapsLock = 20,
  vkEscape = 27,
  vkSpace = 32,
  vkPageUp = 33,
  vkPageDown = 34,
  vkEnd = 35,
  vkHome = 36,
  vkLeft = 37,
  vkUp = 38,
  vkRight = 39,
  vkDown = 40,
  vkInsert = 45,
  vkDelete = 46,
  vkMenu = 93,
  vkNumpad0 = 96,
  vkMultiply = 106,
  vkAdd = 107,
  vkSubtract = 109,
  vkDecimal = 110,
  vkDivide = 111,
  vkF1 = 112,
  vkF2 = 113,
  vkF3 = 114,
  vkF4 = 115,
  vkF5 = 116,
  vkF10 = 121,
  vkF12 = 123,
  vkMinus = 189,
};

// One thing that happened. A handler runs its own steps before and after the
// inherited function and may set `handled` to keep the rest from running.
struct TKeyMessage {
  int key = 0;          // vk...; for a character message its byte
  bool keypad = false;  // from the numeric keypad
  bool repeated = false;
  TShiftState shift;
  bool handled = false;
  char16_t wide = 0;  // of a character message: as it was typed, also where the code page lacks it
};

struct TMouseMessage {
  TMouseButton button = mbLeft;
  TShiftState shift;
  int x = 0;  // in the control
  int y = 0;
  bool handled = false;
  TPoint Pos() const { return {x, y}; }
};

struct TWheelMessage {
  TShiftState shift;
  int delta = 0;  // 120 a notch, positive away from the user
  TPoint screen;
  bool handled = false;
};

enum class TScrollCode { LineUp, LineDown, PageUp, PageDown, ThumbPosition, ThumbTrack, Top, Bottom, EndScroll };
struct TScrollMessage {
  TScrollCode code = TScrollCode::ThumbPosition;
  int position = 0;
};

// What a hook on a control sees. Of the pointers, the one that fits the kind is set.
class TCanvas;
struct TControlEvent {
  enum class Kind {
    MouseDown,  // also the second of a double click
    MouseUp,
    MouseMove,
    MouseWheel,
    MouseEnter,
    MouseLeave,
    KeyDown,
    KeyUp,
    Char,
    Enter,  // the focus; from here on they cannot be held back
    Exit,
    Move,
    Resize,
    VisibleChanged,
    PaintBackground,  // these two can
    Paint,
  };
  Kind kind = Kind::Paint;
  TMouseMessage* mouse = nullptr;
  TKeyMessage* key = nullptr;
  TWheelMessage* wheel = nullptr;
  TCanvas* canvas = nullptr;
  bool handled = false;
};

// Keys that a focused control wants for itself instead of the dialog.
enum : unsigned {
  kWantArrows = 1,
  kWantTab = 2,
  kWantAllKeys = 4,  // Enter and Escape as well; Tab and arrows still need their own bits
  kWantChars = 128,
};

// As they are now, also outside an event.
TShiftState CurrentShift();
TPoint GetCursorPos();
bool KeyIsDown(int key);  // Shift, Ctrl, Alt, Escape and the mouse buttons

}  // namespace quillbox
