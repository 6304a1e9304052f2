#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "study/count.h"
#include "study/words/word_files.h"

namespace quillbox::study {

// The excluded words and the exceptions of stemming that take part. They lie outside of the study: others may
// change them, and they stay behind when it is passed on.
std::vector<std::string> SharedLists(WordFiles& files);

// One number for those of them that the texts of a count hold, and for these texts. So a study can tell that the
// lists have changed without storing a word of them.
std::int64_t SumOf(const std::vector<std::string>& lists, const Count& count);
// Other words of the same texts.
bool ListsDiffer(std::int64_t sum, std::int64_t other);

}  // namespace quillbox::study
