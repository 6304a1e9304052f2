#pragma once

#include <functional>
#include <string>

#include "platform/base/geometry.h"

namespace quillbox {

// Asks for a folder; empty when the user cancels. In tests TFileDialog::Answer names it.
std::string ChooseFolder(const std::string& title);

// The room for windows on the screen that holds this point, or on the first one.
TRect WorkAreaAt(TPoint point);

// The windows live on, without using the processor, until `done` holds or the program ends.
void ProcessMessagesUntil(const std::function<bool()>& done);

}  // namespace quillbox
