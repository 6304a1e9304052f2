#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace quillbox {

inline constexpr int kIndexPage = 512;
inline constexpr std::uint32_t kNoPage = 0xFFFFFFFF;
using IndexPageBytes = std::array<char, kIndexPage>;

struct KeyFormat {
  int length = 0;
  char fill = '\0';  // what short keys end in: blanks for texts, zeros for numbers
};

// One page of an index, unpacked. The entries of a leaf are keys with their record
// numbers; those of a branch repeat the last entry of each page below.
struct IndexPage {
  bool root = false;
  bool leaf = true;
  std::uint32_t left = kNoPage;
  std::uint32_t right = kNoPage;
  std::vector<std::uint32_t> records;
  std::vector<std::uint32_t> children;  // of a branch
  std::string keys;                     // one behind the other, all of full length

  std::size_t Count() const { return records.size(); }
  std::string_view Key(std::size_t i, int length) const {
    return std::string_view(keys).substr(i * static_cast<std::size_t>(length), static_cast<std::size_t>(length));
  }
  void Insert(std::size_t i, std::string_view key, std::uint32_t record, std::uint32_t child = 0);
  void Erase(std::size_t i, int length);
};

// False when the bytes are no page of such keys.
bool UnpackPage(const char* bytes, const KeyFormat& format, IndexPage& page);
// False when the entries need more than one page.
bool PackPage(const IndexPage& page, const KeyFormat& format, char* bytes);

// Appends the record numbers of a leaf without its keys.
bool ReadLeafRecords(const char* bytes, std::vector<std::uint32_t>& records);

struct PageLinks {
  bool leaf;
  std::size_t count;
  std::uint32_t left, right;
};
PageLinks ReadLinks(const char* bytes);

// Packs the entries of one leaf as they come: a key gives only what differs from
// the key before it and stands before its fill.
class LeafPacker {
 public:
  LeafPacker(const KeyFormat& format, std::uint32_t largest_record);
  bool Add(std::string_view key, std::uint32_t record);  // false: the page is full
  std::size_t Count() const { return count_; }
  void Finish(bool root, std::uint32_t left, std::uint32_t right, char* bytes);  // and starts the next page

 private:
  KeyFormat format_;
  int key_bits_, record_bits_, entry_bytes_;
  std::size_t count_ = 0;
  int key_start_ = kIndexPage;
  std::string last_key_;
  IndexPageBytes page_{};
};

}  // namespace quillbox
