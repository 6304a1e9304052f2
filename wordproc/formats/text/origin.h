#pragma once

#include <string_view>

#include "wordproc/document/io/format_choice.h"

namespace quillbox::wp {

// Whether another program wrote this RTF document or page. Some words have another meaning there, and it may hold
// what ours does not write again.
bool IsFromElsewhere(std::string_view document, TextFormat format);

}  // namespace quillbox::wp
