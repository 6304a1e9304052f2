#include "controls/el/store/ini_entry.h"

#include "controls/el/tools/strings.h"
#include "platform/base/ansi.h"

namespace quillbox::el {
namespace {

constexpr int kDeepest = 256;

std::string IndexName(std::string_view name, bool key) {
  return (key ? 'K' : 'V') + AnsiUpperCase(TrimBlanks(name));
}

}  // namespace

bool HasLineBreak(std::string_view text) {
  return text.find_first_of(std::string_view("\r\n\0", 3)) != std::string_view::npos;
}

void TElIniEntry::Rename(std::string_view name) {
  if (parent_) {
    parent_->by_name_.erase(IndexName(name_, is_key_));
    parent_->by_name_[IndexName(name, is_key_)] = this;
  }
  name_ = name;
}

bool TElIniEntry::IsWithin(const TElIniEntry& key) const {
  return this == &key || (parent_ && parent_->IsWithin(key));
}

std::string TElIniEntry::Path(char delimiter) const {
  return parent_ && parent_->parent_ ? parent_->Path(delimiter) + delimiter + name_ : name_;
}

TElIniEntry* TElIniEntry::Find(std::string_view name, bool key) const {
  const auto found = by_name_.find(IndexName(name, key));
  return found == by_name_.end() ? nullptr : found->second;
}

TElIniEntry& TElIniEntry::Add(std::string_view name, bool key) {
  TElIniEntry& child = *children_.emplace_back(std::make_unique<TElIniEntry>());
  by_name_[IndexName(name, key)] = &child;
  child.name_ = name;
  child.parent_ = this;
  child.depth_ = depth_ + 1;
  child.is_key_ = key;
  return child;
}

TElIniEntry* TElIniEntry::MakeKey(std::string_view name) {
  if (TElIniEntry* known = FindKey(name)) return known;
  return name.empty() || HasLineBreak(name) || depth_ >= kDeepest ? nullptr : &Add(name, true);
}

TElIniEntry& TElIniEntry::MakeValue(std::string_view name) {
  TElIniEntry* known = FindValue(name);
  return known ? *known : Add(name, false);
}

void TElIniEntry::Remove(const TElIniEntry& child) {
  by_name_.erase(IndexName(child.name_, child.is_key_));
  std::erase_if(children_, [&child](const auto& own) { return own.get() == &child; });
}

void TElIniEntry::Clear() {
  by_name_.clear();
  children_.clear();
}

}  // namespace quillbox::el
