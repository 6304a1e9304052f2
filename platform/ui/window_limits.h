#pragma once

#include "platform/base/geometry.h"

namespace quillbox {

class TForm;

// How small and how large the user may make a window that exists. 0: as small as its content
// allows, and no upper limit. A change of its content sets the lower limit anew.
void SetWindowLimits(TForm& form, TSize least, TSize most);

}  // namespace quillbox
