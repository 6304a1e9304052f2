#pragma once

#include <bit>
#include <cstdint>
#include <cstring>

namespace quillbox {

static_assert(std::endian::native == std::endian::little, "the engine's files are read as they lie in memory");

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

inline std::uint32_t LoadBig32(const void* from) { return __builtin_bswap32(LoadLittle<std::uint32_t>(from)); }
inline void StoreBig32(void* to, std::uint32_t value) { StoreLittle(to, __builtin_bswap32(value)); }
inline std::uint64_t LoadBig64(const void* from) { return __builtin_bswap64(LoadLittle<std::uint64_t>(from)); }
inline void StoreBig64(void* to, std::uint64_t value) { StoreLittle(to, __builtin_bswap64(value)); }

}  // namespace quillbox
