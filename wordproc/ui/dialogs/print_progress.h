#pragma once

#include <functional>

namespace quillbox::wp {

class TWPPrinterEngine;

// Runs `job`, which prints about so many sheets with that engine. A long one counts them in a modal
// window that has a Stop button. False when it was stopped: the job is aborted then, not ended.
bool PrintWithProgress(TWPPrinterEngine& printing, int sheets, const std::function<void()>& job);

}  // namespace quillbox::wp
