#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/base/errors.h"

namespace quillbox::el {

QUILLBOX_ERROR(EElIniError, Exception);

// The numbers stand in binary files.
enum class ElIniValueType : unsigned char { None, Boolean, Integer, String, StringList, Binary, Int64 };

struct IniValue {
  ElIniValueType kind = ElIniValueType::None;
  std::int64_t number = 0;              // Boolean, Integer, Int64
  std::string bytes = {};               // String, Binary
  std::vector<std::string> lines = {};  // StringList
};

// A key or a value of the store. A key and a value may bear the same name; names ignore
// letter case and the blanks around them.
class TElIniEntry {
 public:
  TElIniEntry() = default;  // a root
  const std::string& Name() const { return name_; }
  void Rename(std::string_view name);  // to one that no sibling of its kind has
  bool IsKey() const { return is_key_; }
  TElIniEntry* Parent() const { return parent_; }
  const std::vector<std::unique_ptr<TElIniEntry>>& Children() const { return children_; }  // as they were made
  bool IsWithin(const TElIniEntry& key) const;                                             // or is it
  std::string Path(char delimiter) const;  // from the root, without a delimiter in front

  TElIniEntry* FindKey(std::string_view name) const { return Find(name, true); }
  TElIniEntry* FindValue(std::string_view name) const { return Find(name, false); }
  TElIniEntry* MakeKey(std::string_view name);  // finds or adds it; null when no file could hold it
  TElIniEntry& MakeValue(std::string_view name);
  void Remove(const TElIniEntry& child);
  void Clear();

  IniValue value;

 private:
  TElIniEntry* Find(std::string_view name, bool key) const;
  TElIniEntry& Add(std::string_view name, bool key);
  std::vector<std::unique_ptr<TElIniEntry>> children_;
  std::unordered_map<std::string, TElIniEntry*> by_name_;  // any large text may stand in a settings file's place
  TElIniEntry* parent_ = nullptr;
  std::string name_;
  int depth_ = 0;
  bool is_key_ = true;
};

bool HasLineBreak(std::string_view text);

}  // namespace quillbox::el
