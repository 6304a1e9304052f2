#include "engine/word_table.h"

#include <algorithm>

namespace quillbox {

namespace {
constexpr std::size_t kBlockBytes = 64 * 1024;
}

void WordTable::Clear() {
  words_.clear();
  slots_.assign(1024, {0, kNone});
  blocks_.clear();
  block_free_ = 0;
  text_bytes_ = 0;
}

WordTable::Id WordTable::AddNew(std::string_view text, std::uint32_t hash, std::size_t slot) {
  if (text.size() > block_free_) {
    block_free_ = std::max(text.size(), kBlockBytes);
    blocks_.push_back(std::make_unique_for_overwrite<char[]>(block_free_));
    next_ = blocks_.back().get();
    text_bytes_ += static_cast<std::int64_t>(block_free_);
  }
  std::copy(text.begin(), text.end(), next_);
  const Id id = static_cast<Id>(words_.size());
  Word word{next_, static_cast<std::uint32_t>(text.size()), {}};
  std::copy_n(next_, std::min(text.size(), sizeof(word.head)), word.head);
  words_.push_back(word);
  next_ += text.size();
  block_free_ -= text.size();

  slots_[slot] = {hash, id};
  if (words_.size() * 2 > slots_.size()) {
    std::vector<Slot> old(slots_.size() * 2, {0, kNone});
    old.swap(slots_);
    const std::size_t mask = slots_.size() - 1;
    for (const Slot& s : old) {
      if (s.id == kNone) continue;
      std::size_t i = s.hash & mask;
      while (slots_[i].id != kNone) i = (i + 1) & mask;
      slots_[i] = s;
    }
  }
  return id;
}

std::int64_t WordTable::MemoryBytes() const {
  return static_cast<std::int64_t>(words_.capacity() * sizeof(Word) + slots_.capacity() * sizeof(Slot)) +
         text_bytes_;
}

}  // namespace quillbox
