#pragma once

#include <string>
#include <string_view>

namespace quillbox {

// Puts "?" in the place of every named parameter (":name", ":\"long name\""), so that
// they are numbered as they appear. "::" stands for one colon; quoted text stays.
std::string NumberParameters(std::string_view sql);

}  // namespace quillbox
