#include "platform/data/engine/index/order_definition.h"

#include <algorithm>
#include <string_view>

#include "platform/base/byte_order.h"
#include "platform/data/engine/engine_api.h"
#include "platform/data/engine/engine_error.h"

namespace quillbox {

namespace {

// Places in the header. The second half holds key and condition, each with a zero
// behind it.
constexpr int kRootAt = 0, kKeyLengthAt = 12, kOptionsAt = 14, kSignatureAt = 15, kCustomAt = 392;
constexpr int kDescendingAt = 502, kConditionAt = 504, kConditionLengthAt = 506, kKeyAt = 508,
              kKeyTextLengthAt = 510;
constexpr int kPool = 512;

constexpr int kUniqueBit = 0x01, kCustomBit = 0x04, kConditionBit = 0x08, kPackedBit = 0x20, kCompoundBit = 0x40,
              kDirectoryBit = 0x80;

// In extended tables other programs take the bit for custom orders as "no
// duplicates". A custom order says so in words as well.
constexpr std::string_view kCustomWord = "CUSTOM";

std::string PoolText(const OrderHeaderBytes& bytes, int place_at, int length_at) {
  const std::size_t place = LoadLittle<std::uint16_t>(bytes.data() + place_at);
  const std::size_t length = LoadLittle<std::uint16_t>(bytes.data() + length_at);
  const std::string_view pool(bytes.data() + kPool, kPool);
  const std::string_view text = pool.substr(std::min(place, pool.size()), length);
  return std::string(text.substr(0, text.find('\0')));
}

}  // namespace

bool OrderDefinition::Read(const OrderHeaderBytes& bytes, bool extended_table) {
  const int options = static_cast<unsigned char>(bytes[kOptionsAt]);
  key_length = LoadLittle<std::uint16_t>(bytes.data() + kKeyLengthAt);
  if (key_length < 1 || key_length > kLongestKey) return false;
  if (!(options & kPackedBit)) return false;
  root = LoadLittle<std::uint32_t>(bytes.data() + kRootAt);
  unique = options & kUniqueBit;
  descending = bytes[kDescendingAt] != 0;
  const bool in_words = std::string_view(bytes.data() + kCustomAt, kCustomWord.size()) == kCustomWord;
  custom = (options & kCustomBit) && (in_words || !extended_table);
  no_duplicates = (options & kCustomBit) && !custom;
  key = PoolText(bytes, kKeyAt, kKeyTextLengthAt);
  condition = options & kConditionBit ? PoolText(bytes, kConditionAt, kConditionLengthAt) : "";
  return !key.empty();
}

OrderHeaderBytes OrderDefinition::Write(bool compound) const {
  if (key.size() + condition.size() + 2 > kPool)
    throw EngineError(kAdsBadArgument,
                      "The index cannot be created: its condition is longer than the " +
                          std::to_string(kPool - 2 - std::min<std::size_t>(key.size(), kPool - 2)) +
                          " characters that an index file can hold. Shorten the condition.");
  OrderHeaderBytes bytes{};
  char* const at = bytes.data();
  StoreLittle(at + kRootAt, root);
  StoreLittle(at + kKeyLengthAt, static_cast<std::uint16_t>(key_length));
  at[kOptionsAt] =
      static_cast<char>(kPackedBit | (compound ? kCompoundBit : 0) | (unique ? kUniqueBit : 0) |
                        (custom || no_duplicates ? kCustomBit : 0) | (condition.empty() ? 0 : kConditionBit));
  at[kSignatureAt] = 1;
  if (custom) std::copy(kCustomWord.begin(), kCustomWord.end(), at + kCustomAt);
  StoreLittle(at + kDescendingAt, static_cast<std::uint16_t>(descending));
  StoreLittle(at + kConditionAt, static_cast<std::uint16_t>(key.size() + 1));
  StoreLittle(at + kConditionLengthAt, static_cast<std::uint16_t>(condition.size() + 1));
  StoreLittle(at + kKeyTextLengthAt, static_cast<std::uint16_t>(key.size() + 1));
  std::copy(key.begin(), key.end(), at + kPool);
  std::copy(condition.begin(), condition.end(), at + kPool + key.size() + 1);
  return bytes;
}

OrderHeaderBytes DirectoryHeader(std::uint32_t root) {
  OrderHeaderBytes bytes{};
  StoreLittle(bytes.data() + kRootAt, root);
  StoreLittle(bytes.data() + kKeyLengthAt, static_cast<std::uint16_t>(kLongestTag));
  bytes[kOptionsAt] = static_cast<char>(kPackedBit | kCompoundBit | kDirectoryBit);
  bytes[kSignatureAt] = 1;
  for (const int place : {kConditionAt, kConditionLengthAt, kKeyTextLengthAt}) bytes[place] = 1;
  return bytes;
}

std::optional<OrderDefinition> ReadUnpackedHeader(const OrderHeaderBytes& bytes) {
  constexpr std::size_t kOldKeyAt = 16, kOldConditionAt = 236, kOldTextLength = 220;
  const auto text_at = [&](std::size_t place) {
    const std::string_view text(bytes.data() + place, kOldTextLength);
    return std::string(text.substr(0, text.find('\0')));
  };
  const int options = static_cast<unsigned char>(bytes[kOptionsAt]);
  const int key_length = LoadLittle<std::uint16_t>(bytes.data() + kKeyLengthAt);
  if ((options & (kPackedBit | kCompoundBit)) || key_length < 1 || key_length > kLongestKey) return std::nullopt;
  OrderDefinition order;
  order.key = text_at(kOldKeyAt);
  if (options & kConditionBit) order.condition = text_at(kOldConditionAt);
  order.unique = options & kUniqueBit;
  if (order.key.empty()) return std::nullopt;
  return order;
}

bool IsDirectoryHeader(const OrderHeaderBytes& bytes) {
  return (bytes[kOptionsAt] & kCompoundBit) &&
         LoadLittle<std::uint16_t>(bytes.data() + kKeyLengthAt) == kLongestTag;
}

}  // namespace quillbox
