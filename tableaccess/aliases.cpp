#include "tableaccess/aliases.h"

#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/ini_files.h"

namespace quillbox {

std::optional<AdsAlias> LookupAdsAlias(const std::string& name) {
  const std::string own = JoinPath(ProgramFolder(), "ads.ini");
  const TIniFile ini(FileExists(own) ? own : "ads.ini");
  AdsAlias alias;
  alias.folder = ini.ReadString("Databases", name, "");
  const size_t end = alias.folder.find(';');
  if (end != std::string::npos) {
    if (end + 1 < alias.folder.size()) alias.type = UpperChar(alias.folder[end + 1]);
    alias.folder.resize(end);
  }
  if (alias.folder.empty()) return std::nullopt;
  return alias;
}

}  // namespace quillbox
