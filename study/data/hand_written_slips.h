#pragma once

#include <string>
#include <vector>

namespace quillbox::study {

// Missing values may be written by hand into the data file's .STR. What is written there in vain, for the user:
// those values would count as answers. Empty when nothing is.
std::string MissingValueSlip(const std::string& data_file, const std::vector<std::string>& fields);

}  // namespace quillbox::study
