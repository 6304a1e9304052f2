#pragma once

#include <string>
#include <vector>

namespace quillbox::study {

// Missing values and labels may be written by hand into the data file's .STR and .VLB. What is written there in
// vain, for the user: those values would count as answers, or keep their numbers. Empty when nothing is.
std::string MissingValueSlip(const std::string& data_file, const std::vector<std::string>& fields);
std::string LabelSlip(const std::string& data_file, const std::vector<std::string>& fields);

}  // namespace quillbox::study
