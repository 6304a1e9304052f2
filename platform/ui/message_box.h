#pragma once

#include <string>

#include "platform/ui/dialogs.h"

namespace quillbox {

// MessageDlg with a title of its own in place of the program's.
int MessageBox(const std::string& text, const std::string& title, TMsgDlgType type, unsigned buttons);

}  // namespace quillbox
