#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "platform/base/numbers.h"

namespace quillbox {

// "1 case", "2 cases".
inline std::string Counted(std::int64_t count, const std::string& thing) {
  return IntToStr(count) + " " + thing + (count == 1 ? "" : "s");
}

// "DOG, CAT, OWL"; of a long list the first dozen "and 5 more".
inline std::string SomeOf(const std::vector<std::string>& names, std::size_t most = 12) {
  std::string text;
  for (std::size_t i = 0; i < std::min(names.size(), most); ++i) text += (i == 0 ? "" : ", ") + names[i];
  return names.size() > most ? text + Format(" and %d more", {names.size() - most}) : text;
}

inline std::string Listed(const std::vector<std::string>& names) { return SomeOf(names, names.size()); }

}  // namespace quillbox
