#pragma once

#include <string_view>

namespace quillbox {

// Would the user get what she wrote, when it is put into the code page? Not if a letter loses its
// accent, or anything becomes "?". Typographic signs may take their closest form.
bool KeepsInAnsi(std::u16string_view text);

}  // namespace quillbox
