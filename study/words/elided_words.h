#pragma once

#include <string>

#include "study/count.h"

namespace quillbox::study {

// Words of the texts that the dictionary would count, did stemming take off the small word that is joined to them:
// "L'ÉCOLE stands in 6 texts, D'ÉCOLE in 2." and what to do, as the stemming of one language spoils texts in
// others. Empty when there are none.
std::string RemarkOnElidedWords(const Count& count);

}  // namespace quillbox::study
