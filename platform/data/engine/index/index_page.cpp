#include "platform/data/engine/index/index_page.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "platform/base/byte_order.h"

namespace quillbox {

namespace {

// A page: kind, number of entries, left and right page (12 bytes). A leaf goes on
// with the free space, the masks and widths of its packed entries (12 bytes), the
// entries, and from the end of the page downwards the keys.
constexpr int kBranchEntries = 12;
constexpr int kLeafEntries = 24;
constexpr std::uint16_t kRoot = 1, kLeaf = 2;

// How a leaf packs record number, repeated bytes and filled bytes of each entry.
struct LeafWidths {
  std::uint32_t record_mask;
  int record_bits, key_bits, trail_bits, entry_bytes;

  bool Read(const char* bytes) {
    record_mask = LoadLittle<std::uint32_t>(bytes + 14);
    record_bits = static_cast<unsigned char>(bytes[20]);
    key_bits = static_cast<unsigned char>(bytes[21]);
    trail_bits = static_cast<unsigned char>(bytes[22]);
    entry_bytes = static_cast<unsigned char>(bytes[23]);
    return entry_bytes >= 1 && entry_bytes <= 8 && record_bits <= 32 && key_bits <= 8 && trail_bits <= 8;
  }
  std::uint64_t Entry(const char* bytes, std::size_t i) const {
    std::uint64_t entry = 0;
    std::memcpy(&entry, bytes + kLeafEntries + i * static_cast<std::size_t>(entry_bytes),
                static_cast<std::size_t>(entry_bytes));
    return entry;
  }
  bool Holds(std::size_t count) const {
    return kLeafEntries + count * static_cast<std::size_t>(entry_bytes) <= kIndexPage;
  }
};

void WriteLinks(char* bytes, bool root, bool leaf, std::size_t count, std::uint32_t left, std::uint32_t right) {
  StoreLittle(bytes, static_cast<std::uint16_t>((root ? kRoot : 0) | (leaf ? kLeaf : 0)));
  StoreLittle(bytes + 2, static_cast<std::uint16_t>(count));
  StoreLittle(bytes + 4, left);
  StoreLittle(bytes + 8, right);
}

bool UnpackLeaf(const char* bytes, std::size_t count, const KeyFormat& format, IndexPage& page) {
  LeafWidths widths;
  if (!widths.Read(bytes) || !widths.Holds(count)) return false;
  const int length = format.length;
  page.keys.resize(count * static_cast<std::size_t>(length));
  int key_start = kIndexPage;
  for (std::size_t i = 0; i < count; ++i) {
    const std::uint64_t entry = widths.Entry(bytes, i);
    const int repeated = static_cast<int>(entry >> widths.record_bits & ((1u << widths.key_bits) - 1));
    const int filled =
        static_cast<int>(entry >> (widths.record_bits + widths.key_bits) & ((1u << widths.trail_bits) - 1));
    const int own = length - repeated - filled;
    key_start -= own;
    if (own < 0 || (i == 0 && repeated > 0) || key_start < kLeafEntries) return false;
    page.records.push_back(static_cast<std::uint32_t>(entry) & widths.record_mask);
    char* const key = page.keys.data() + i * static_cast<std::size_t>(length);
    if (repeated > 0) std::memcpy(key, key - length, static_cast<std::size_t>(repeated));
    std::memcpy(key + repeated, bytes + key_start, static_cast<std::size_t>(own));
    std::memset(key + repeated + own, format.fill, static_cast<std::size_t>(filled));
  }
  return true;
}

bool UnpackBranch(const char* bytes, std::size_t count, const KeyFormat& format, IndexPage& page) {
  const std::size_t length = static_cast<std::size_t>(format.length);
  if (count == 0 || kBranchEntries + count * (length + 8) > kIndexPage) return false;
  const char* at = bytes + kBranchEntries;
  for (std::size_t i = 0; i < count; ++i, at += length + 8) {
    page.keys.append(at, length);
    page.records.push_back(LoadBig32(at + length));
    page.children.push_back(LoadBig32(at + length + 4));
  }
  return true;
}

}  // namespace

void IndexPage::Insert(std::size_t i, std::string_view key, std::uint32_t record, std::uint32_t child) {
  keys.insert(i * key.size(), key);
  records.insert(records.begin() + static_cast<std::ptrdiff_t>(i), record);
  if (!leaf) children.insert(children.begin() + static_cast<std::ptrdiff_t>(i), child);
}

void IndexPage::Erase(std::size_t i, int length) {
  keys.erase(i * static_cast<std::size_t>(length), static_cast<std::size_t>(length));
  records.erase(records.begin() + static_cast<std::ptrdiff_t>(i));
  if (!leaf) children.erase(children.begin() + static_cast<std::ptrdiff_t>(i));
}

PageLinks ReadLinks(const char* bytes) {
  return {(LoadLittle<std::uint16_t>(bytes) & kLeaf) != 0, LoadLittle<std::uint16_t>(bytes + 2),
          LoadLittle<std::uint32_t>(bytes + 4), LoadLittle<std::uint32_t>(bytes + 8)};
}

bool UnpackPage(const char* bytes, const KeyFormat& format, IndexPage& page) {
  const PageLinks links = ReadLinks(bytes);
  page = IndexPage();
  page.root = (LoadLittle<std::uint16_t>(bytes) & kRoot) != 0;
  page.leaf = links.leaf;
  page.left = links.left;
  page.right = links.right;
  return links.leaf ? UnpackLeaf(bytes, links.count, format, page) : UnpackBranch(bytes, links.count, format, page);
}

bool ReadLeafRecords(const char* bytes, std::vector<std::uint32_t>& records) {
  const std::size_t count = ReadLinks(bytes).count;
  LeafWidths widths;
  if (!widths.Read(bytes) || !widths.Holds(count)) return false;
  for (std::size_t i = 0; i < count; ++i)
    records.push_back(static_cast<std::uint32_t>(widths.Entry(bytes, i)) & widths.record_mask);
  return true;
}

bool PackPage(const IndexPage& page, const KeyFormat& format, char* bytes) {
  if (page.leaf) {
    const auto largest = std::max_element(page.records.begin(), page.records.end());
    LeafPacker packer(format, page.records.empty() ? 0 : *largest);
    for (std::size_t i = 0; i < page.Count(); ++i)
      if (!packer.Add(page.Key(i, format.length), page.records[i])) return false;
    packer.Finish(page.root, page.left, page.right, bytes);
    return true;
  }
  const std::size_t length = static_cast<std::size_t>(format.length);
  if (kBranchEntries + page.Count() * (length + 8) > kIndexPage) return false;
  std::memset(bytes, 0, kIndexPage);
  WriteLinks(bytes, page.root, false, page.Count(), page.left, page.right);
  char* at = bytes + kBranchEntries;
  for (std::size_t i = 0; i < page.Count(); ++i, at += length + 8) {
    std::memcpy(at, page.Key(i, format.length).data(), length);
    StoreBig32(at + length, page.records[i]);
    StoreBig32(at + length + 4, page.children[i]);
  }
  return true;
}

LeafPacker::LeafPacker(const KeyFormat& format, std::uint32_t largest_record)
    : format_(format), key_bits_(std::bit_width(static_cast<unsigned>(format.length))) {
  const int needed = std::max<int>(std::bit_width(largest_record), 1);
  entry_bytes_ = (needed + 2 * key_bits_ + 7) / 8;
  record_bits_ = std::min(32, entry_bytes_ * 8 - 2 * key_bits_);
}

bool LeafPacker::Add(std::string_view key, std::uint32_t record) {
  const int length = format_.length;
  int used = length;
  while (used > 0 && key[static_cast<std::size_t>(used - 1)] == format_.fill) --used;
  int repeated = 0;
  if (count_ > 0)
    while (repeated < used &&
           key[static_cast<std::size_t>(repeated)] == last_key_[static_cast<std::size_t>(repeated)])
      ++repeated;
  const int own = used - repeated;
  if (kLeafEntries + static_cast<int>(count_ + 1) * entry_bytes_ > key_start_ - own) return false;
  const std::uint64_t entry = std::uint64_t{record} | static_cast<std::uint64_t>(repeated) << record_bits_ |
                              static_cast<std::uint64_t>(length - used) << (record_bits_ + key_bits_);
  std::memcpy(page_.data() + kLeafEntries + count_ * static_cast<std::size_t>(entry_bytes_), &entry,
              static_cast<std::size_t>(entry_bytes_));
  key_start_ -= own;
  std::memcpy(page_.data() + key_start_, key.data() + repeated, static_cast<std::size_t>(own));
  last_key_.assign(key);
  ++count_;
  return true;
}

void LeafPacker::Finish(bool root, std::uint32_t left, std::uint32_t right, char* bytes) {
  char* const page = page_.data();
  WriteLinks(page, root, true, count_, left, right);
  const int free = key_start_ - kLeafEntries - static_cast<int>(count_) * entry_bytes_;
  StoreLittle(page + 12, static_cast<std::uint16_t>(free));
  StoreLittle(page + 14, static_cast<std::uint32_t>((std::uint64_t{1} << record_bits_) - 1));
  page[18] = page[19] = static_cast<char>((1 << key_bits_) - 1);
  page[20] = static_cast<char>(record_bits_);
  page[21] = page[22] = static_cast<char>(key_bits_);
  page[23] = static_cast<char>(entry_bytes_);
  std::memcpy(bytes, page, kIndexPage);
  page_.fill(0);
  count_ = 0;
  key_start_ = kIndexPage;
}

}  // namespace quillbox
