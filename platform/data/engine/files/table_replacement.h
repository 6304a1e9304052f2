#pragma once

#include <string>

#include "platform/base/progress.h"

namespace quillbox {

// Two files cannot be swapped in one step. So the new table and its memo file are first
// written beside the old ones; then the old table goes, then the memos change, and the new
// table takes its name last. At no moment does a table stand beside the wrong memos.
// False when it was stopped, which it can be until the old table goes.
bool ReplaceTable(const std::string& name, const std::string& draft, TProgress& progress);

// Ends a replacement that was killed after the old table had gone. Else does nothing.
void FinishReplacement(const std::string& name);

}  // namespace quillbox
