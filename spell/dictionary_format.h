#pragma once

#include <cstddef>
#include <cstdint>

namespace quillbox::adm {

// A compiled word list: a banner block, the title, counts, a trie whose nodes are
// sorted into nine levels by the length of their runs, the link area with the
// references of nodes that have several children, a table of first letters and a
// table kept for later use. All integers are little-endian.

// Names the tool and its format, its maker, and where the maker is found. A reader
// takes any text of this shape and length.
inline constexpr char kBanner[] =
    "Quillbox word list compiler, format 1\r\n"
    "The Quillbox text analysis project\r\n"
    "www.quillbox.example\r\n"
    "words@quillbox.example\r\n"
    "\r\n";
inline constexpr size_t kBannerLength = 123;
static_assert(sizeof(kBanner) - 1 == kBannerLength);

inline constexpr size_t kBannerBlock = 1024;
inline constexpr int kLevels = 9;                  // a run has 0 to 8 characters
inline constexpr size_t kFirstLetterTable = 2048;  // 256 entries of 8 bytes
inline constexpr size_t kTrailingTable = 1024;

// The first four bytes of a node: character, link, child code, end of word.
inline constexpr std::uint32_t kNoLink = 0xFFFFF;
inline constexpr int kLinkShift = 8;
inline constexpr int kChildShift = 28;
inline constexpr std::uint32_t kWordEnd = 0x80000000u;
inline constexpr std::uint32_t kMostCodedChildren = 7;  // more: child code 0 and a count byte

// Up to this number of nodes a reference is two bytes, little-endian. Above it, it is
// big-endian: two bytes with the top bit set, or three.
inline constexpr std::uint32_t kMostShortNodes = 65534;

}  // namespace quillbox::adm
