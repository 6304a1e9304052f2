#pragma once

#include <algorithm>
#include <cstdint>
#include <string>

#include "platform/ui/input.h"

namespace quillbox {
class TComponent;
class TForm;
class TWinControl;
}  // namespace quillbox

namespace quillbox::el {

// Where the look depends on the desktop's age, it is a recent one.
inline constexpr bool IsWinNT = true, IsWin2000Up = true, IsWinXPUp = true, IsWin98 = false;

constexpr int Sign(int value) { return (value > 0) - (value < 0); }
constexpr bool InRange(int low, int high, int value) { return low <= value && value <= high; }
constexpr int Max(int a, int b) { return std::max(a, b); }
constexpr int Min(int a, int b) { return std::min(a, b); }
constexpr std::uint32_t SwapBytes(std::uint32_t value) { return __builtin_bswap32(value); }
// Centred in an area at the origin and cut to it. Right and bottom are the last pixels, not those behind.
TRect CenterRect(int width, int area_width, int height, int area_height);

class TElMessagePump {
 public:
  static void ProcessMessages();  // a request to quit is not lost in it
};
inline void ProcessPendingMessages() { TElMessagePump::ProcessMessages(); }

bool PlaySoundFile(const std::string& file_name, bool asynchronous = true);
TShiftState GetShiftState();  // the keys alone
constexpr std::uint32_t ShiftStateToKeyData(TShiftState shift) { return shift.alt ? 0x20000000 : 0; }

TForm* GetOwnerForm(TComponent* component);              // itself included; null without one
TWinControl* GetOwnerWinControl(TComponent* component);  // that form, else the last owner; raises if it is none

}  // namespace quillbox::el
