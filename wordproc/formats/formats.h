#pragma once

#include <string>

#include "wordproc/document/document.h"

namespace quillbox::wp {

// Makes the readers, the writers and the picture class known to all documents. Call it before the
// first load or save; further calls do nothing.
void RegisterFormats();

// Loads a file as Io.LoadFromFile does, whatever program wrote it: plain text and HTML may be in
// UTF-8 or UTF-16, and their lines may end in LF.
IoResult OpenDocumentFile(TWPRTFText& text, const std::string& name);

}  // namespace quillbox::wp
