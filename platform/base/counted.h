#pragma once

#include <cstdint>
#include <string>

#include "platform/base/numbers.h"

namespace quillbox {

// "1 case", "2 cases".
inline std::string Counted(std::int64_t count, const std::string& thing) {
  return IntToStr(count) + " " + thing + (count == 1 ? "" : "s");
}

}  // namespace quillbox
