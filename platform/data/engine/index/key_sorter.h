#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/engine/index/index_page.h"

namespace quillbox {

// Gathers the keys of a whole table and gives them back in order, equal ones by
// record number. Keys may leave out their fill.
class KeySorter {
 public:
  explicit KeySorter(const KeyFormat& format) : format_(format) {}
  void Add(std::string_view key, std::uint32_t record);
  std::size_t Count() const { return items_.size(); }
  std::size_t LongestKey() const { return longest_; }
  void Sort();
  // Keys at the full length given here.
  void Visit(int key_length, const std::function<void(std::string_view key, std::uint32_t record)>& visit) const;

 private:
  // The first 8 bytes decide most comparisons; the rest lies in one piece with all others.
  struct Item {
    std::uint64_t start;
    std::uint64_t rest;  // place in rests_
    std::uint32_t length;
    std::uint32_t record;
  };
  std::string_view Rest(const Item& item) const {
    return {rests_.data() + item.rest, item.length > 8 ? item.length - 8 : 0};
  }
  int Compare(const Item& a, const Item& b) const;

  KeyFormat format_;
  std::vector<Item> items_;
  std::string rests_;
  std::size_t longest_ = 0;
  bool sorted_ = true;
};

}  // namespace quillbox
