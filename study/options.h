#pragma once

#include <string>

#include "engine/options.h"
#include "study/options_file.h"

namespace quillbox::study {

// The options of a study. The names and contents of its word files are not among them:
// they come from the files themselves when a pass begins.
struct Options : EngineOptions {
  int PctDecimals = 1;  // of all percentages, 1..3

  friend bool operator==(const Options&, const Options&) = default;
};

// Would a count find the same with both?
bool CountAlike(const Options& a, const Options& b);

// Numbers outside their range are brought into it. `prefix` stands before every key.
Options ReadOptions(const OptionsFile& file, const std::string& prefix = {});
void WriteOptions(const Options& options, OptionsFile& file, const std::string& prefix = {});

// The rule sets that are installed: "English", ...
std::vector<std::string> StemmingLists();

}  // namespace quillbox::study
