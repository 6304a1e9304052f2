#pragma once

#include <string>
#include <string_view>

#include "platform/base/unicode.h"

// The encodings that documents come in. Documents hold UTF-16; bytes are decoded as they are read.
namespace quillbox::wp {

// What a reader makes of a stream: UTF-8 behind a byte order mark, else the process code page.
std::u16string DecodeDocumentBytes(std::string_view bytes);

// Files and clipboard texts of other programs go through these before a reader sees them. UTF-8,
// UTF-16 and a page's declared character set become marked UTF-8; lone LFs become CR LF.
std::string PrepareForeignText(std::string_view bytes);
std::string PrepareForeignHtml(std::string_view bytes);

}  // namespace quillbox::wp
