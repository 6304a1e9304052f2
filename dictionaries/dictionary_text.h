#pragma once

#include <string>
#include <string_view>

namespace quillbox {

// Word files written elsewhere may be in UTF-8, end their lines in other ways and hold
// blank ones. Ours are ANSI text, every line with an entry and CR LF.
std::string ToDictionaryText(std::string_view bytes);

// Brings a word file into this form where it differs; the original stays beside it.
// Its name is returned when the code page lacks some of its characters. Raises when the
// file is no text.
std::string ConvertDictionaryFile(const std::string& name);

}  // namespace quillbox
