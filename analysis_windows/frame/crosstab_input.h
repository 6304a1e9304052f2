#pragma once

#include <string>

#include "analysis/crosstab/table.h"
#include "study/count.h"

namespace quillbox {

// The crosstab that an analysis starts from. A window copies what it needs of it when it is made.
struct CrosstabInput {
  study::CountPtr count;          // that the table was built from
  const TS_StringList& keywords;  // its rows
  const CrosstabTable& table;
  CrosstabOptions options;
  std::string with;  // what its columns are: the name of a variable, or "<variables>"
};

}  // namespace quillbox
