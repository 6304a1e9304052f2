#pragma once

#include <optional>

#include "platform/ui/forms.h"

// Where a dialog stands beside the text that it is about. `screen` is the room on that text's screen.
namespace quillbox::spelling {

TPoint ClampedToScreen(TPoint corner, TSize dialog, const TRect& screen);
// Below the rectangle, or above it where there is no room; in one direction or in both.
TPoint NearRect(const TRect& dialog, const TRect& rect, bool horizontal, bool vertical, const TRect& screen);
// Below, right of, above or left of a control, whichever has room first.
std::optional<TPoint> BesideControl(TSize dialog, const TRect& control, const TRect& screen);

TRect DialogRect(TForm& dialog);  // with its frame; before it is shown, the size that it will have
void ClampDialogToScreen(TForm& dialog, int left, int top);
void PlaceDialogNearRect(TForm& dialog, const TRect& rect, bool horizontal, bool vertical);

}  // namespace quillbox::spelling
