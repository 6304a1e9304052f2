#pragma once

#include <string>

#include "wordproc/document/document.h"

namespace quillbox::wp {

// Makes the readers, the writers and the picture class known to all documents. Call it before the
// first load or save; further calls do nothing.
void RegisterFormats();

// For documents that travel as files: page breaks and spacing are read whole, pictures lie beside a saved page, and
// the comments of a page stay out of sight until it is saved as one again.
void UseFileSettings(TWPRTFText& text);

// Loads a file as Io.LoadFromFile does, whatever program wrote it: plain text and HTML may be in
// UTF-8 or UTF-16, and their lines may end in LF.
IoResult OpenDocumentFile(TWPRTFText& text, const std::string& name);

}  // namespace quillbox::wp
