#pragma once

#include "wordproc/document/text/header.h"

namespace quillbox::wp {

// A document that no editor has seen has no font in slot 0. The next font to be added would take it,
// and with it all text that names none.
inline void EnsureDefaultFont(TTextHeader& header) {
  if (header.Fonts[0].Name.empty()) header.Fonts[0].Name = "Arial";
}

}  // namespace quillbox::wp
