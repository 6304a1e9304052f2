#pragma once

#include <string>

#include "platform/data/dataset/params.h"

namespace quillbox {

// The parameters ":name" of a statement, in order of appearance. "::" stands for a
// colon; what stands in quotes is text. `prepared` becomes the statement with a "?"
// in the place of each.
void CreateParamsFromSQL(const std::string& sql, TParams& params, std::string& prepared);

}  // namespace quillbox
