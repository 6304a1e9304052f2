#pragma once

#include <memory>
#include <optional>
#include <string>

#include "controls/el/store/ini_entry.h"
#include "platform/base/lists.h"

namespace quillbox::el {

enum TRegRootType {
  rrtUnknown,
  rrtHKEY_CLASSES_ROOT,
  rrtHKEY_CURRENT_USER,
  rrtHKEY_LOCAL_MACHINE,
  rrtHKEY_USERS,
  rrtHKEY_CURRENT_CONFIG
};

bool IsValidKeyName(std::string_view name);  // no control character, "*" or "?"

class RegistryBranch;

// Typed settings in a tree of keys, kept in a text file, a binary file or the registry.
// A key's path begins with the delimiter, or at the current key; an empty one is the current key.
// Only OpenKey changes that.
class TElIniFile : public TComponent {
 public:
  explicit TElIniFile(TComponent* owner = nullptr);
  ~TElIniFile() override;  // saves what is modified
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Loaded() override;

  // ---- The file ----
  // Raises when the file is missing or damaged. A file that could not be read is not written over
  // until somebody calls Save.
  bool Load();
  bool LoadIfPossible();  // false in place of the exception
  bool Save();
  void SaveIfModified();  // as at its end: raises nothing, and spares a damaged file
  bool Modified() const { return modified_; }
  void LoadFromBytes(std::string_view contents);  // replaces the tree; raises EReadError
  void SaveToStream(TStream& stream) const;

  // ---- Keys ----
  bool OpenKey(const std::string& key, bool can_create);
  std::string CurrentKey() const;
  bool KeyExists(const std::string& key);
  std::string FullKey(const std::string& key) const;
  bool Delete(const std::string& key, const std::string& value_name);  // no name: the key itself
  virtual bool ClearKey(const std::string& key);
  bool EnumSubKeys(const std::string& key, TStrings& names) { return Enumerate(key, true, names); }
  bool EnumValues(const std::string& key, TStrings& names) { return Enumerate(key, false, names); }
  virtual bool RenameKey(const std::string& key, const std::string& new_name);
  virtual bool RenameValue(const std::string& key, const std::string& old_name, const std::string& new_name);

  // ---- Values. Writing is refused for a name that the file could not give back. ----
  TElIniEntry* CreateValue(const std::string& key, const std::string& name);
  virtual TElIniEntry* GetValueEntry(const std::string& key, const std::string& name);
  virtual bool SetValueType(const std::string& key, const std::string& name, ElIniValueType kind);

  bool ReadBool(const std::string& key, const std::string& name, bool& value, bool fallback);
  // A text that is a number gives that number, and false.
  bool ReadInteger(const std::string& key, const std::string& name, int& value, int fallback);
  bool ReadString(const std::string& key, const std::string& name, std::string& value, const std::string& fallback);
  bool ReadMultiString(const std::string& key, const std::string& name, TStrings& lines);
  // `size`: first that of the buffer, afterwards that of the data. False when it does not fit.
  bool ReadBinary(const std::string& key, const std::string& name, void* buffer, int& size);
  bool WriteBool(const std::string& key, const std::string& name, bool value);
  bool WriteInteger(const std::string& key, const std::string& name, int value);
  bool WriteString(const std::string& key, const std::string& name, const std::string& value);
  bool WriteMultiString(const std::string& key, const std::string& name, const TStrings& lines);
  bool WriteBinary(const std::string& key, const std::string& name, const void* buffer, int size);

  // ---- Properties ----
  bool BinaryMode = false;
  std::string Comment = ";";
  char DivChar = '=';
  bool LazyWrite = true;       // false: every change is saved at once
  std::string WarningMessage;  // stands in the first line of a text file; empty: there is none
  char GetDelimiter() const { return delimiter_; }
  void SetDelimiter(char delimiter);
  const std::string& GetPath() const { return path_; }
  void SetPath(const std::string& path);  // the file, which is not loaded by this, or the registry's key
  bool GetSimple() const { return simple_; }
  void SetSimple(bool on);  // one level of keys, with whole paths for names
  TRegRootType GetRegRoot() const { return reg_root_; }
  void SetRegRoot(TRegRootType root);
  bool GetUseRegistry() const { return registry_ != nullptr; }
  void SetUseRegistry(bool on);
  TNotifyEvent OnBeforeLoad, OnAfterLoad, OnBeforeSave, OnAfterSave;

 protected:
  struct ParsedLine {
    std::string name, value;
    bool has_divider = false;
  };
  virtual ParsedLine ParseLine(std::string_view line) const;
  virtual void DoBeforeLoad();
  virtual void DoAfterLoad();
  virtual void DoBeforeSave();
  virtual void DoAfterSave();
  void BeforeDestruction() override { SaveIfModified(); }

 private:
  TElIniEntry* Walk(std::string_view key, bool can_create, TElIniEntry** reached = nullptr);
  bool Enumerate(const std::string& key, bool keys, TStrings& names);
  IniValue Fetch(const std::string& key, const std::string& name);
  bool Put(const std::string& key, const std::string& name, IniValue value);
  bool Changed();  // true, for its callers' result
  void RefuseInRegistry(const std::string& message) const;
  std::string RegistryKey(const std::string& key) const;
  void ClearTree();

  // text_format.cpp, binary_format.cpp
  bool CanBeReadBack(const std::string& name) const;
  void ReadText(std::string_view contents);
  void ReadValueLine(TElIniEntry& key, std::string_view line, int line_number);
  void WriteText(TStream& stream, const TElIniEntry& key) const;
  void WriteValueLines(TStream& stream, const TElIniEntry& entry) const;
  void ReadRecords(std::string_view contents);
  void WriteRecords(TStream& stream, const TElIniEntry& key) const;

  TElIniEntry root_;
  TElIniEntry* current_ = &root_;
  std::unique_ptr<RegistryBranch> registry_;
  std::string registry_key_ = "\\";  // the current one, below the path
  std::string path_;
  TRegRootType reg_root_ = rrtHKEY_CURRENT_USER;
  char delimiter_ = '\\';
  bool simple_ = false;
  bool modified_ = false;
  bool load_failed_ = false;
};

// Opens a key for a scope.
class OpenedKey {
 public:
  OpenedKey(TElIniFile& store, const std::string& key, bool can_create)
      : store_(store), before_(store.CurrentKey()), open_(store.OpenKey(key, can_create)) {}
  ~OpenedKey() { store_.OpenKey(before_, false); }
  OpenedKey(const OpenedKey&) = delete;
  OpenedKey& operator=(const OpenedKey&) = delete;
  explicit operator bool() const { return open_; }

 private:
  TElIniFile& store_;
  std::string before_;
  bool open_;
};

}  // namespace quillbox::el
