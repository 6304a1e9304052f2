#pragma once

#include <string>
#include <vector>

#include "platform/base/geometry.h"

namespace quillbox {

class TBitmap;

// The shape of the mouse pointer. Numbers above 0 are for those of DefineCursor.
using TCursor = int;
inline constexpr TCursor crDefault = 0, crNone = -1, crArrow = -2, crCross = -3, crIBeam = -4, crZoom = -5,
                         crSizeNESW = -6, crSizeNS = -7, crSizeNWSE = -8, crSizeWE = -9, crUpArrow = -10,
                         crHourGlass = -11, crDrag = -12, crNoDrop = -13, crHSplit = -14, crVSplit = -15,
                         crMultiDrag = -16, crRotate = -17, crNo = -18, crAppStart = -19, crHelp = -20,
                         crHandPoint = -21, crSizeAll = -22,
                         crRightArrow = -23,  // in the margin where whole lines are selected
    crDragCopy = -24, crOpenHand = -25, crClosedHand = -26;

// Gives a number of one's own the look of a standard cursor, or that of a picture.
void DefineCursor(TCursor cursor, TCursor like);
void DefineCursor(TCursor cursor, const TBitmap& picture, TPoint hot_spot);

// "crCross" <-> crCross, ignoring case; a cursor without a name is written as its number.
std::string CursorToString(TCursor cursor);
bool IdentToCursor(const std::string& name, TCursor& cursor);
TCursor StringToCursor(const std::string& text);  // raises EConvertError
std::vector<std::string> CursorNames();           // of the standard ones

}  // namespace quillbox
