#pragma once

#include "controls/el/store/ini_entry.h"
#include "platform/base/registry.h"

namespace quillbox::el {

// The registry with the store's kinds of values.
class RegistryBranch : public TRegistry {
 public:
  IniValue Fetch(const std::string& key, const std::string& name) const;
  bool Put(const std::string& key, const std::string& name, const IniValue& value);
  bool ClearKey(const std::string& key);
  bool RenameValue(const std::string& key, const std::string& old_name, const std::string& new_name);
};

}  // namespace quillbox::el
