// The store's keys: finding, listing, renaming and deleting them.
#include <algorithm>

#include "controls/el/store/ini_file.h"
#include "controls/el/store/registry_branch.h"

namespace quillbox::el {

bool IsValidKeyName(std::string_view name) {
  return std::none_of(name.begin(), name.end(),
                      [](char c) { return static_cast<unsigned char>(c) < ' ' || c == '*' || c == '?'; });
}

std::string TElIniFile::CurrentKey() const {
  return registry_ ? registry_key_ : delimiter_ + current_->Path(delimiter_);
}

std::string TElIniFile::FullKey(const std::string& key) const {
  const char delimiter = registry_ ? '\\' : delimiter_;
  std::string full = key;
  if (!key.starts_with(delimiter)) {
    const std::string current = CurrentKey();
    full = current.size() == 1 ? current + key : current + delimiter + key;
  }
  if (full.size() > 1 && full.ends_with(delimiter)) full.pop_back();
  return full;
}

std::string TElIniFile::RegistryKey(const std::string& key) const {
  // The user's own root is that of the registry's file.
  static constexpr const char* kRoots[] = {"",           "HKEY_CLASSES_ROOT",  "", "HKEY_LOCAL_MACHINE",
                                           "HKEY_USERS", "HKEY_CURRENT_CONFIG"};
  std::string whole;
  for (const char c : kRoots[reg_root_] + ('\\' + path_) + FullKey(key))
    if (c != '\\' || !(whole.empty() || whole.ends_with('\\'))) whole += c;
  if (whole.ends_with('\\')) whole.pop_back();
  return whole;
}

// Null when the key is not to be had; `reached` is then the deepest one on the way.
TElIniEntry* TElIniFile::Walk(std::string_view key, bool can_create, TElIniEntry** reached) {
  TElIniEntry* entry = current_;
  if (key.starts_with(delimiter_) || (simple_ && !key.empty())) entry = &root_;
  if (key.starts_with(delimiter_)) key.remove_prefix(1);
  while (entry) {
    if (reached) *reached = entry;
    if (key.empty()) break;
    const std::string_view name = simple_ ? key : key.substr(0, key.find(delimiter_));
    key.remove_prefix(std::min(key.size(), name.size() + 1));
    TElIniEntry* next = name.empty() ? nullptr : entry->FindKey(name);
    if (!next && can_create) {
      next = entry->MakeKey(name);
      if (next) modified_ = true;
    }
    entry = next;
  }
  return entry;
}

bool TElIniFile::OpenKey(const std::string& key, bool can_create) {
  if (!registry_) return Walk(key, can_create, &current_) != nullptr;
  if (!(can_create ? registry_->CreateKey(RegistryKey(key)) : KeyExists(key))) return false;
  registry_key_ = FullKey(key);
  return true;
}

bool TElIniFile::KeyExists(const std::string& key) {
  return registry_ ? registry_->KeyExists(RegistryKey(key)) : Walk(key, false) != nullptr;
}

bool TElIniFile::Delete(const std::string& key, const std::string& value_name) {
  if (registry_) {
    const std::string whole = RegistryKey(key);
    if (!value_name.empty()) return registry_->DeleteValue(whole, value_name) && Changed();
    if (!registry_->DeleteKey(whole)) return false;
    if (const size_t last = whole.rfind('\\'); last != std::string::npos)
      registry_->DeleteValue(whole.substr(0, last), whole.substr(last + 1));
    return Changed();
  }
  TElIniEntry* entry = Walk(key, false);
  if (entry && !value_name.empty()) entry = entry->FindValue(value_name);
  if (!entry || entry == &root_) return false;
  if (current_->IsWithin(*entry)) current_ = entry->Parent();
  entry->Parent()->Remove(*entry);
  return Changed();
}

bool TElIniFile::ClearKey(const std::string& key) {
  if (registry_) return registry_->ClearKey(RegistryKey(key)) && Changed();
  TElIniEntry* entry = Walk(key, false);
  if (!entry || entry == &root_) return false;
  if (current_->IsWithin(*entry)) current_ = entry;
  entry->Clear();
  return Changed();
}

bool TElIniFile::Enumerate(const std::string& key, bool keys, TStrings& names) {
  if (!KeyExists(key)) return false;
  if (!registry_) {
    for (const auto& child : Walk(key, false)->Children())
      if (child->IsKey() == keys) names.Add(child->Name());
    return true;
  }
  const std::string whole = RegistryKey(key);
  for (const std::string& name : keys ? registry_->KeyNames(whole) : registry_->ValueNames(whole))
    if (keys || !registry_->KeyExists(whole + '\\' + name)) names.Add(name);
  return true;
}

bool TElIniFile::RenameKey(const std::string& key, const std::string& new_name) {
  RefuseInRegistry("Key can not be renamed when using registry.");
  TElIniEntry* entry = Walk(key, false);
  const bool valid = !new_name.empty() && new_name.find(delimiter_) == std::string::npos && !HasLineBreak(new_name);
  if (!valid || !entry || entry == &root_ || entry->Parent()->FindKey(new_name)) return false;
  entry->Rename(new_name);
  return Changed();
}

bool TElIniFile::RenameValue(const std::string& key, const std::string& old_name, const std::string& new_name) {
  if (registry_) return registry_->RenameValue(RegistryKey(key), old_name, new_name) && Changed();
  const TElIniEntry* holder = Walk(key, false);
  TElIniEntry* entry = holder ? holder->FindValue(old_name) : nullptr;
  const bool valid = new_name.find(delimiter_) == std::string::npos && CanBeReadBack(new_name);
  if (!valid || !entry || holder->FindValue(new_name)) return false;
  entry->Rename(new_name);
  return Changed();
}

}  // namespace quillbox::el
