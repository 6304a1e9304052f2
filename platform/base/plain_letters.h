#pragma once

namespace quillbox {

// The letter without its accents, in its case; what is no Latin letter is given back.
char WithoutAccents(char letter);

}  // namespace quillbox
