#pragma once

#include <cstdint>
#include <cstring>
#include <memory>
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
  Id Find(std::string_view text) const { return slots_[FindSlot(text, Hash(text))].id; }
  Id Add(std::string_view text) {
    const std::uint32_t hash = Hash(text);
    const std::size_t slot = FindSlot(text, hash);
    return slots_[slot].id != kNone ? slots_[slot].id : AddNew(text, hash, slot);
  }
  void Clear();
  std::int64_t MemoryBytes() const;

 private:
  struct Word {
    const char* text;  // in one of the blocks
    std::uint32_t length;
  };
  struct Slot {
    std::uint32_t hash;
    Id id;
  };

  static std::uint32_t Hash(std::string_view text) {
    const char* p = text.data();
    const std::size_t n = text.size();
    std::uint64_t a = 0, b = 0;
    if (n >= 8) {
      for (std::size_t i = 0; i + 8 < n; i += 8) a = Mix(a ^ Load<std::uint64_t>(p + i));
      b = Load<std::uint64_t>(p + n - 8);
    } else if (n >= 4) {
      b = std::uint64_t{Load<std::uint32_t>(p)} << 32 | Load<std::uint32_t>(p + n - 4);
    } else if (n > 0) {
      b = static_cast<unsigned char>(p[0]) << 16 | static_cast<unsigned char>(p[n / 2]) << 8 |
          static_cast<unsigned char>(p[n - 1]);
    }
    return static_cast<std::uint32_t>(Mix(a ^ b ^ n << 56) >> 32);
  }
  template <class T>
  static T Load(const char* p) {
    T value;
    std::memcpy(&value, p, sizeof(T));
    return value;
  }
  static std::uint64_t Mix(std::uint64_t x) {
    x *= 0x9E3779B97F4A7C15u;
    return (x ^ x >> 32) * 0xD6E8FEB86659FD93u;
  }

  // The slot of the text, or the free one where it belongs.
  std::size_t FindSlot(std::string_view text, std::uint32_t hash) const {
    const std::size_t mask = slots_.size() - 1;
    for (std::size_t i = hash & mask;; i = (i + 1) & mask) {
      const Slot& slot = slots_[i];
      if (slot.id == kNone || (slot.hash == hash && Text(slot.id) == text)) return i;
    }
  }
  Id AddNew(std::string_view text, std::uint32_t hash, std::size_t slot);

  std::vector<Word> words_;
  std::vector<Slot> slots_;  // a power of two, at most half of them taken
  std::vector<std::unique_ptr<char[]>> blocks_;
  std::size_t block_free_ = 0;  // bytes left in the last block
  char* next_ = nullptr;        // ... and where they start
  std::int64_t text_bytes_ = 0;
};

}  // namespace quillbox
