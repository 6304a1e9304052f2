#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace quillbox {

// An entry "NAME=folder;N" of section [Databases] in ads.ini, which lies in the
// program's folder or among the user's settings.
struct AdsAlias {
  std::string folder;
  char type = 0;  // the capital letter behind the ";", 0 without one
};

std::optional<AdsAlias> LookupAdsAlias(const std::string& name);

inline bool HasPathSeparator(std::string_view name) { return name.find_first_of("/\\") != std::string_view::npos; }
inline void DropTrailingSeparator(std::string& folder) {
  if (folder.size() > 1 && (folder.back() == '/' || folder.back() == '\\')) folder.pop_back();
}

}  // namespace quillbox
