#pragma once

#include <string>
#include <vector>

#include "platform/ui/forms.h"

namespace quillbox {

// The controls that are seen in a window now, each holder before what it holds.
std::vector<TControl*> SeenControls(TWinControl& parent);

// What the user would call it: its caption, else its hint, else its name.
std::string Called(const TControl& control);

// What is wrong with the pages that are in front, each in a sentence: a caption that is cut off, a
// letter that two controls claim, a button that does nothing or says nothing.
std::vector<std::string> WindowFaults(TForm& form);

}  // namespace quillbox
