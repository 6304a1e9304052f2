#include "spell/user/word_table.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "platform/base/byte_order.h"
#include "spell/support/banner.h"

namespace quillbox::spelling {
namespace {

static_assert(std::endian::native == std::endian::little);

constexpr std::string_view kBanner =
    "Quillbox user dictionary, format 1\r\n"
    "The Quillbox text analysis project\r\n"
    "www.quillbox.example\r\n"
    "user@quillbox.example\r\n"
    "\r\n";
static_assert(kBanner.size() + 2 == WordTable::kHeadLength);

constexpr std::int32_t kEmpty = 0, kRemoved = -1;
constexpr size_t kLongestEntry = 500;
constexpr size_t kSizes[] = {251,      509,      1021,     2039,      4093,      8191,      16381,      32749,
                             65521,    131071,   262139,   524287,    1048573,   2097143,   4194301,    8388593,
                             16777213, 33554393, 67108859, 134217689, 268435399, 536870909, 1073741789, 2147483647};

// The slots at which a word may stand, one after the other.
class Probe {
 public:
  Probe(std::string_view word, size_t size) : size_(size) {
    const auto wrapped = [](std::int64_t value) { return static_cast<std::int32_t>(value); };
    const auto slots = static_cast<std::int32_t>(size);
    std::int32_t hash = 0, factor = 31415;
    for (const unsigned char c : word) {
      hash = std::abs(wrapped(std::int64_t{factor} * hash + c) % slots);
      factor = wrapped(std::int64_t{factor} * 27183) % (slots - 1);
    }
    slot_ = static_cast<size_t>(hash);
    step_ = slot_ % 97 + 1;
  }
  size_t Slot() const { return slot_; }
  bool Done() const { return visited_ == size_; }
  void Next() {
    slot_ = (slot_ + step_) % size_;
    ++visited_;
  }

 private:
  size_t size_, slot_ = 0, step_ = 1, visited_ = 0;
};

bool TakeNumber(std::string_view& bytes, std::int32_t& number) {
  if (bytes.size() < sizeof number) return false;
  std::memcpy(&number, bytes.data(), sizeof number);
  bytes.remove_prefix(sizeof number);
  return true;
}

}  // namespace

bool WordTable::IsHead(std::string_view bytes) {
  return bytes.size() >= kHeadLength && IsBanner(bytes.substr(0, kBanner.size())) && bytes[kBanner.size()] == '\0';
}

std::optional<WordTable> WordTable::FromBytes(std::string_view bytes) {
  if (!IsHead(bytes)) return std::nullopt;
  WordTable table;
  table.banner_ = bytes.substr(0, kBanner.size());
  bytes.remove_prefix(kHeadLength);
  std::int32_t number = 0;
  // Four counts that the table itself tells better, then its size.
  for (int i = 0; i < 5; ++i)
    if (!TakeNumber(bytes, number)) return std::nullopt;
  const auto size = static_cast<size_t>(number);
  if (size > bytes.size() / sizeof number) return std::nullopt;
  if (size != 0 && std::find(std::begin(kSizes), std::end(kSizes), size) == std::end(kSizes)) return std::nullopt;
  table.slots_.resize(size);
  for (std::int32_t& slot : table.slots_) TakeNumber(bytes, slot);
  if (!TakeNumber(bytes, number) || static_cast<size_t>(number) > bytes.size()) return std::nullopt;
  table.pool_ = bytes.substr(0, number);
  if (!table.IsSound()) return std::nullopt;
  for (const std::int32_t slot : table.slots_) table.entry_count_ += slot > 0 ? 1 : 0;
  return table;
}

bool WordTable::IsSound() const {
  return std::all_of(slots_.begin(), slots_.end(), [this](std::int32_t value) {
    if (value <= 0) return value >= kRemoved;
    const size_t end = pool_.find('\0', value);
    if (end == pool_.npos) return false;
    return static_cast<EntryKind>(pool_[value - 1]) != EntryKind::AutoCorrect ||
           pool_.find('\0', end + 1) != pool_.npos;
  });
}

std::string WordTable::ToBytes() const {
  std::string bytes(banner_.empty() ? kBanner : banner_);
  bytes += std::string_view("\0\x1A", 2);
  for (const EntryKind kind : {EntryKind::Ignore, EntryKind::Exclude, EntryKind::AutoCorrect})
    bytes += LittleBytes(Count(kind), 4);
  bytes += LittleBytes(entry_count_, 4);
  bytes += LittleBytes(std::ssize(slots_), 4);
  for (const std::int32_t slot : slots_) bytes += LittleBytes(slot, 4);
  bytes += LittleBytes(std::ssize(pool_), 4);
  return bytes + pool_;
}

Entry WordTable::EntryAt(std::int32_t value) const {
  Entry entry{static_cast<EntryKind>(pool_[value - 1]), pool_.c_str() + value, {}};
  if (entry.kind == EntryKind::AutoCorrect) entry.replacement = pool_.c_str() + value + entry.word.size() + 1;
  return entry;
}

std::optional<size_t> WordTable::SlotOf(std::string_view word) const {
  if (entry_count_ == 0) return std::nullopt;
  for (Probe probe(word, slots_.size()); !probe.Done() && slots_[probe.Slot()] != kEmpty; probe.Next()) {
    const std::int32_t value = slots_[probe.Slot()];
    if (value > 0 && word == pool_.c_str() + value) return probe.Slot();
  }
  return std::nullopt;
}

std::optional<Entry> WordTable::FindEntry(std::string_view word) const {
  const std::optional<size_t> slot = SlotOf(word);
  return slot ? std::optional(EntryAt(slots_[*slot])) : std::nullopt;
}

bool WordTable::AddEntry(EntryKind kind, std::string_view word, std::string_view replacement) {
  const bool holds_nul = word.find('\0') != word.npos || replacement.find('\0') != replacement.npos;
  if (word.empty() || holds_nul || word.size() + replacement.size() > kLongestEntry || SlotOf(word)) return false;
  std::string record = static_cast<char>(kind) + std::string(word) + '\0';
  if (kind == EntryKind::AutoCorrect) record.append(replacement) += '\0';
  const auto value = static_cast<std::int32_t>(pool_.size() + 1);
  pool_ += record;
  listed_kind_.reset();

  if (4 * static_cast<size_t>(++entry_count_) >= slots_.size())
    Rebuild(*std::upper_bound(std::begin(kSizes), std::end(kSizes) - 1, slots_.size()));
  if (InsertSlot(value)) return true;
  Rebuild(slots_.size());  // removed entries have used up the empty slots
  return InsertSlot(value);
}

bool WordTable::InsertSlot(std::int32_t value) {
  Probe probe(pool_.c_str() + value, slots_.size());
  if (slots_[probe.Slot()] > 0) {
    while (!probe.Done() && slots_[probe.Slot()] != kEmpty) probe.Next();
    if (probe.Done()) return false;
  }
  slots_[probe.Slot()] = value;
  return true;
}

void WordTable::Rebuild(size_t size) {
  for (const std::int32_t value : std::exchange(slots_, std::vector<std::int32_t>(size)))
    if (value > 0) InsertSlot(value);
}

bool WordTable::RemoveEntry(EntryKind kind, std::string_view word) {
  const std::optional<size_t> slot = SlotOf(word);
  if (!slot || EntryAt(slots_[*slot]).kind != kind) return false;
  slots_[*slot] = kRemoved;
  --entry_count_;
  listed_kind_.reset();
  return true;
}

void WordTable::Clear() {
  slots_.clear();
  pool_.clear();
  entry_count_ = 0;
  listed_kind_.reset();
}

const std::vector<std::int32_t>& WordTable::IndexList(EntryKind kind) const {
  if (std::exchange(listed_kind_, kind) == kind) return listed_;
  listed_.clear();
  for (const std::int32_t value : slots_)
    if (value > 0 && static_cast<EntryKind>(pool_[value - 1]) == kind) listed_.push_back(value);
  return listed_;
}

std::optional<Entry> WordTable::At(EntryKind kind, int index) const {
  return index >= 0 && index < Count(kind) ? std::optional(EntryAt(IndexList(kind)[index])) : std::nullopt;
}

}  // namespace quillbox::spelling
