#pragma once

#include <functional>

namespace quillbox {

// A logout, a shutdown, `kill` or Ctrl+C asks the program to end by a signal. From this call
// on, the first such signal is only noted; a second one ends the program as ever. A message that
// nobody reads any more ends nothing.
void CatchEndSignals();

// With an application object: `call` runs, as any event does, when one has come, be it earlier.
// It also runs when the display has gone away, and the program ends behind it.
void WhenAskedToEnd(std::function<void()> call);

}  // namespace quillbox
