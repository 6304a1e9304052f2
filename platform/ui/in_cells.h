#pragma once

#include "platform/ui/std_controls.h"

// Standard controls as the editors of a grid's cells. These act on the control's window, which they
// make if need be, and last as long as that.
namespace quillbox {

void FitIntoCell(TMemo& memo, TAlignment alignment);  // no frame and no scroll bars

enum class PickerButton { Calendar, UpDown };
void FitIntoCell(TDateTimePicker& picker, PickerButton button);  // no frame
bool CalendarIsOpen(const TDateTimePicker& picker);

int PlaceInEditPart(TCustomComboBox& combo, TPoint point);  // of the character there; 0 for a mere list

}  // namespace quillbox
