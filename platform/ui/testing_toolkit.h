#pragma once

namespace quillbox::testing {

// Cancels an open menu, or a dialog that is the toolkit's own and no TForm, such as that of the
// printer. These wait for the user, so call it from a timer. False: there is none.
bool CancelToolkitWindow();

}  // namespace quillbox::testing
