#pragma once

#include <cstdint>

namespace quillbox {

// For every record of a pass over all of them: see AdsSetProgress.
void TellOfRecord(std::uint32_t number, std::uint32_t count);

}  // namespace quillbox
