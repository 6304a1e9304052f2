#pragma once

#include "platform/ui/std_controls.h"

// Looks that grids and the editors in their cells need. These act on the control's window, which they
// make if need be, and last as long as that.
namespace quillbox {

void SetFrameColor(TCustomControl& control, TColor color);  // while it lacks the focus; clNone: the usual one

void FitIntoCell(TMemo& memo, TAlignment alignment);  // no frame and no scroll bars

enum class PickerButton { Calendar, UpDown };
void FitIntoCell(TDateTimePicker& picker, PickerButton button);  // no frame
void LeaveRoomAtLeft(TDateTimePicker& picker, int pixels);
bool CalendarIsOpen(const TDateTimePicker& picker);

int PlaceInEditPart(TCustomComboBox& combo, TPoint point);  // of the character there; 0 for a mere list

}  // namespace quillbox
