#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace quillbox {

inline constexpr int kOrderHeader = 1024;  // bytes before the pages of an order
inline constexpr int kLongestKey = 240;
inline constexpr int kLongestTag = 10;
using OrderHeaderBytes = std::array<char, kOrderHeader>;

// What an index file says of one order.
struct OrderDefinition {
  std::string tag;  // in capitals; not in the header itself
  std::string key;
  std::string condition;
  bool unique = false;  // only the first record of each key
  bool custom = false;  // keys are put in by the program, one by one
  bool descending = false;
  bool no_duplicates = false;  // the maker's rule: a second record of the same key is an error
  int key_length = 0;
  std::uint32_t header = 0;  // place of this description in the file
  std::uint32_t root = 0;    // place of the first page

  std::vector<std::uint32_t> first_records;  // that a new custom order starts with; not in the header

  // False when the bytes hold no order. One bit has two meanings, by the version of the table.
  bool Read(const OrderHeaderBytes& bytes, bool extended_table);
  // Raises kAdsBadArgument when key and condition are too long for the file.
  OrderHeaderBytes Write(bool compound) const;
};

OrderHeaderBytes DirectoryHeader(std::uint32_t root);  // of a compound file; its keys are the tags
bool IsDirectoryHeader(const OrderHeaderBytes& bytes);

// The order that an .IDX of the old kind, with unpacked keys, describes; none for other files.
std::optional<OrderDefinition> ReadUnpackedHeader(const OrderHeaderBytes& bytes);

}  // namespace quillbox
