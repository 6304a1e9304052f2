#pragma once

#include "platform/ui/forms.h"

namespace quillbox {

// The main window comes back where it was closed.
void SaveWindowPosition(const TForm& form);
void RestoreWindowPosition(TForm& form);

}  // namespace quillbox
