#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "wordproc/document/io/protocol.h"

// Which class reads or writes. `format` is "AUTO", "RTF", "HTML", "ANSI" or the name of a
// class; `extension` (".RTF", or empty) counts only with "AUTO".
namespace quillbox::wp {

enum class TextFormat { Plain, Rtf, Html };

// By how the content begins. The stream is left where it was.
TextFormat SniffFormat(TStream& stream);
TextFormat SniffFormat(std::string_view content);

std::string ChooseReader(std::string_view format, std::string_view extension, TStream& stream);
std::string ChooseWriter(std::string_view format, std::string_view extension, TextFormat otherwise);

// Both raise EWPIOClassError, "Class %s not found".
std::unique_ptr<TWPCustomTextReader> CreateReader(const std::string& class_name);
std::unique_ptr<TWPCustomTextWriter> CreateWriter(const std::string& class_name);

}  // namespace quillbox::wp
