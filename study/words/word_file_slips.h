#pragma once

#include "outline/outline_tree.h"
#include "study/count.h"

namespace quillbox::study {

// What a count says of the word lists, as far as she can do something about it. `checked_only`: words without a
// mark were not counted. `changed`: see ListRemarks.
ListRemarks RemarksOn(const Count& count, outline::TOutlineTree& dictionary, bool checked_only, bool changed);

}  // namespace quillbox::study
