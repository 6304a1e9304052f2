#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace quillbox {

// Gives every distinct text a number, from 0 in order of first appearance.
class WordTable {
 public:
  using Id = std::uint32_t;
  static constexpr Id kNone = 0xFFFFFFFFu;

  WordTable() { Clear(); }
  int Count() const { return static_cast<int>(words_.size()); }
  std::string_view Text(Id id) const { return {words_[id].text, words_[id].length}; }
  Id Find(std::string_view text) const { return slots_[Slot(text, Hash(text))].id; }
  Id Add(std::string_view text) { return Add(text, Hash(text)); }
  Id Add(std::string_view text, std::uint32_t hash) {
    const std::size_t slot = Slot(text, hash);
    return slots_[slot].id != kNone ? slots_[slot].id : AddNew(text, hash, slot);
  }
  void Clear();
  std::int64_t MemoryBytes() const;

  static std::uint32_t Hash(std::string_view text);

 private:
  struct Word {
    const char* text;  // in one of the blocks
    std::uint32_t length;
    std::uint32_t hash;
  };
  struct SlotEntry {
    std::uint32_t hash;
    Id id;
  };
  std::size_t Slot(std::string_view text, std::uint32_t hash) const;
  Id AddNew(std::string_view text, std::uint32_t hash, std::size_t slot);

  std::vector<Word> words_;
  std::vector<SlotEntry> slots_;  // a power of two, at most half full
  std::vector<std::vector<char>> blocks_;
};

}  // namespace quillbox
