#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/data/dataset/field_types.h"

namespace quillbox {

// What a table says about one of its fields.
struct TFieldDef {
  std::string name;
  TFieldType type = ftUnknown;
  int size = 0;      // characters or bytes; 0 where the type fixes it
  int field_no = 0;  // from 1
};

class TFieldDefs {
 public:
  int Count() const { return static_cast<int>(items_.size()); }
  const TFieldDef& operator[](int index) const { return items_.at(index); }
  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }
  int IndexOf(std::string_view name) const;  // ignores case; -1 when absent
  void Add(TFieldDef def) { items_.push_back(std::move(def)); }
  void Clear() { items_.clear(); }

 private:
  std::vector<TFieldDef> items_;
};

struct TIndexDef {
  std::string name;
  std::string fields;  // "A;B"
  bool unique = false;
  bool descending = false;
};

class TIndexDefs {
 public:
  int Count() const { return static_cast<int>(items_.size()); }
  const TIndexDef& operator[](int index) const { return items_.at(index); }
  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }
  int IndexOf(std::string_view name) const;
  // The index over exactly these fields, else the first that begins with them.
  // Letter case does not count. Null when there is none.
  const TIndexDef* FindForFields(std::string_view fields) const;
  void Add(TIndexDef def) { items_.push_back(std::move(def)); }
  void Clear() { items_.clear(); }

  bool Updated = false;  // false: read them again before use

 private:
  std::vector<TIndexDef> items_;
};

// Calls `visit` for every name of "A;B;C", without blanks around it.
template <class F>
void ForEachFieldName(std::string_view names, F visit) {
  while (!names.empty()) {
    const size_t end = names.find(';');
    std::string_view name = names.substr(0, end);
    while (!name.empty() && name.front() == ' ') name.remove_prefix(1);
    while (!name.empty() && name.back() == ' ') name.remove_suffix(1);
    if (!name.empty()) visit(name);
    if (end == std::string_view::npos) return;
    names.remove_prefix(end + 1);
  }
}

}  // namespace quillbox
