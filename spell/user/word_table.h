#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace quillbox::spelling {

enum class EntryKind : char { Ignore = 'I', Exclude = 'E', AutoCorrect = 'A' };

struct Entry {
  EntryKind kind;
  std::string_view word, replacement;  // good until the table changes
};

// The entries of a user dictionary: a hash table over a pool of bytes. The file is an image of both.
class WordTable {
 public:
  static constexpr size_t kHeadLength = 121;
  static bool IsHead(std::string_view bytes);                         // of such a file
  static std::optional<WordTable> FromBytes(std::string_view bytes);  // nothing when it is damaged
  std::string ToBytes() const;

  std::optional<Entry> FindEntry(std::string_view word) const;
  // False for an empty or overlong word, and for one that is there in any kind.
  bool AddEntry(EntryKind kind, std::string_view word, std::string_view replacement);
  bool RemoveEntry(EntryKind kind, std::string_view word);
  void Clear();

  // In the order of the table, not of the alphabet.
  int Count(EntryKind kind) const { return static_cast<int>(IndexList(kind).size()); }
  std::optional<Entry> At(EntryKind kind, int index) const;

 private:
  Entry EntryAt(std::int32_t value) const;
  std::optional<size_t> SlotOf(std::string_view word) const;
  bool InsertSlot(std::int32_t value);
  void Rebuild(size_t size);
  bool IsSound() const;
  const std::vector<std::int32_t>& IndexList(EntryKind kind) const;

  std::string banner_;               // as it was read; empty: our own
  std::vector<std::int32_t> slots_;  // 0: empty, -1: removed, else where the word begins in the pool
  std::string pool_;                 // kind, word, NUL; a replacement and NUL follow an auto-correct word
  std::int32_t entry_count_ = 0;
  mutable std::optional<EntryKind> listed_kind_;
  mutable std::vector<std::int32_t> listed_;
};

}  // namespace quillbox::spelling
