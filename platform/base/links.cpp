#include "platform/base/links.h"

#include "platform/base/files.h"

namespace quillbox {

bool IsWithin(std::string_view real_path, std::string_view folder) {
  const std::string start = RealPath(folder.empty() ? "." : folder);
  return real_path.size() > start.size() && real_path.starts_with(start) &&
         (start.ends_with('/') || real_path[start.size()] == '/') &&
         real_path.find("/.", start.size()) == std::string_view::npos;
}

bool LeadsOut(std::string_view name) { return IsLink(name) && !IsWithin(RealPath(name), ExtractFileDir(name)); }

std::string NameBehindLinks(std::string_view name) { return NameFromSystem(RealPath(name)); }

}  // namespace quillbox
