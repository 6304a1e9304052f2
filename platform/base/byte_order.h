#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

// Numbers in the bytes of files. "Little": the low byte comes first.
namespace quillbox {

static_assert(std::endian::native == std::endian::little, "numbers in files are read as they lie in memory");

template <class T>
T LoadLittle(const void* from) {
  T value;
  std::memcpy(&value, from, sizeof value);
  return value;
}

template <class T>
void StoreLittle(void* to, T value) {
  std::memcpy(to, &value, sizeof value);
}

// The `size` bytes at `at`; 0 unless all of them are there.
constexpr std::uint32_t LittleAt(std::string_view bytes, std::size_t at, std::size_t size) {
  if (at > bytes.size() || size > bytes.size() - at) return 0;
  std::uint32_t value = 0;
  while (size-- > 0) value = value << 8 | static_cast<unsigned char>(bytes[at + size]);
  return value;
}

// The low `size` bytes of a number, signed or not.
inline std::string LittleBytes(std::uint64_t value, int size) {
  std::string bytes;
  for (int i = 0; i < size; ++i) bytes += static_cast<char>(value >> 8 * i);
  return bytes;
}

inline std::uint32_t LoadBig32(const void* from) { return __builtin_bswap32(LoadLittle<std::uint32_t>(from)); }
inline void StoreBig32(void* to, std::uint32_t value) { StoreLittle(to, __builtin_bswap32(value)); }
inline std::uint64_t LoadBig64(const void* from) { return __builtin_bswap64(LoadLittle<std::uint64_t>(from)); }
inline void StoreBig64(void* to, std::uint64_t value) { StoreLittle(to, __builtin_bswap64(value)); }

}  // namespace quillbox
