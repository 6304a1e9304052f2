#pragma once

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace quillbox {

// Gives every distinct text a number, from 0 in order of first appearance.
//
// A big table lies outside the processor's caches, so a search mostly waits for
// memory. Who has many texts hashes all of them first, then calls FetchSlot and
// FetchWord some texts ahead of Add: the waits overlap.
class WordTable {
 public:
  using Id = std::uint32_t;
  static constexpr Id kNone = 0xFFFFFFFFu;

  WordTable() { Clear(); }
  int Count() const { return static_cast<int>(words_.size()); }
  std::string_view Text(Id id) const { return {words_[id].text, words_[id].length}; }
  Id Find(std::string_view text) const { return slots_[FindSlot(text, Hash(text))].id; }
  Id Add(std::string_view text) { return Add(text, Hash(text)); }
  Id Add(std::string_view text, std::uint32_t hash) {
    const std::size_t slot = FindSlot(text, hash);
    return slots_[slot].id != kNone ? slots_[slot].id : AddNew(text, hash, slot);
  }
  void Clear();
  std::int64_t MemoryBytes() const;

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
  void FetchSlot(std::uint32_t hash) const { __builtin_prefetch(&slots_[hash & (slots_.size() - 1)]); }
  void FetchWord(std::uint32_t hash) const {
    if (const Id id = slots_[hash & (slots_.size() - 1)].id; id != kNone) __builtin_prefetch(&words_[id]);
  }

 private:
  struct Word {
    const char* text;  // in one of the blocks
    std::uint32_t length;
    char head[12];  // the first characters again, so that few searches follow `text`
  };
  struct Slot {
    std::uint32_t hash;
    Id id;
  };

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

  static bool Same(const Word& word, std::string_view text) {
    if (word.length != text.size()) return false;
    const std::size_t head = std::min(text.size(), sizeof(word.head));
    for (std::size_t i = 0; i < head; ++i)
      if (word.head[i] != text[i]) return false;
    return head == text.size() || std::memcmp(word.text + head, text.data() + head, text.size() - head) == 0;
  }
  // The slot of the text, or the free one where it belongs.
  std::size_t FindSlot(std::string_view text, std::uint32_t hash) const {
    const std::size_t mask = slots_.size() - 1;
    for (std::size_t i = hash & mask;; i = (i + 1) & mask) {
      const Slot& slot = slots_[i];
      if (slot.id == kNone || (slot.hash == hash && Same(words_[slot.id], text))) return i;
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
