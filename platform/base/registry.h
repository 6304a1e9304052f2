#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/base/ini_files.h"

namespace quillbox {

// The registry is one file in SettingsFolder(). Each of its keys, a path with backslashes from the
// user's root, is a section there.
inline constexpr char kRegistryFile[] = "Registry.ini";

// The part of the registry below one key; a section is a key below that one.
class TRegIniFile {
 public:
  explicit TRegIniFile(const std::string& key) : key_(key) {}
  std::string ReadString(const std::string& section, const std::string& name, const std::string& fallback) const {
    return file_.ReadString(Path(section), name, fallback);
  }
  void WriteString(const std::string& section, const std::string& name, const std::string& value) {
    file_.WriteString(Path(section), name, value);
  }
  std::vector<std::string> SubKeys() const;  // the names of the keys directly below it
  void UpdateFile() { file_.UpdateFile(); }  // raises EFileError

 private:
  std::string Path(const std::string& section) const { return section.empty() ? key_ : key_ + '\\' + section; }

  std::string key_;
  TIniFile file_{kRegistryFile};
};

struct RegistryValue {
  enum class Type { Text, Number, Lines, Bytes };
  Type type = Type::Text;
  std::string data;  // a number in decimal; lines with CR LF behind each
};

// The registry as a tree of keys with typed values. A value with an empty name is its key's default.
class TRegistry {
 public:
  bool KeyExists(const std::string& key) const;
  bool CreateKey(const std::string& key);  // false for a name with a line break
  bool DeleteKey(const std::string& key);  // with all below it
  std::vector<std::string> KeyNames(const std::string& key) const;
  std::vector<std::string> ValueNames(const std::string& key) const;
  std::optional<RegistryValue> Read(const std::string& key, const std::string& name) const;
  bool Write(const std::string& key, const std::string& name, const RegistryValue& value);
  bool DeleteValue(const std::string& key, const std::string& name);
  void UpdateFile() { file_.UpdateFile(); }  // raises EFileError

 private:
  std::vector<std::string> SectionsFrom(const std::string& key) const;

  TIniFile file_{kRegistryFile};
};

}  // namespace quillbox
