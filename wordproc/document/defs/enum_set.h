#pragma once

#include <cstdint>
#include <initializer_list>

namespace quillbox::wp {

// A set of enumerators in one word: bit n stands for the value n.
//   WrtStyle style{afsBold, afsItalic};  style.Has(afsBold);  style.Set(afsHidden, on);
template <class E, class Word = std::uint32_t>
class EnumSet {
 public:
  constexpr EnumSet() = default;
  constexpr EnumSet(std::initializer_list<E> values) {
    for (const E value : values) Add(value);
  }
  static constexpr EnumSet FromBits(std::uint64_t bits) {
    EnumSet set;
    set.bits_ = static_cast<Word>(bits);
    return set;
  }
  constexpr Word Bits() const { return bits_; }

  constexpr bool Has(E value) const { return (bits_ & Bit(value)) != 0; }
  constexpr bool HasAny(EnumSet other) const { return (bits_ & other.bits_) != 0; }
  constexpr bool HasAll(EnumSet other) const { return (bits_ & other.bits_) == other.bits_; }
  constexpr bool Empty() const { return bits_ == 0; }

  constexpr void Add(E value) { bits_ = static_cast<Word>(bits_ | Bit(value)); }
  constexpr void Remove(E value) { bits_ = static_cast<Word>(bits_ & ~Bit(value)); }
  constexpr void Set(E value, bool on) { on ? Add(value) : Remove(value); }
  // The members of `which` become what they are in `source`.
  constexpr void Take(EnumSet which, EnumSet source) { *this = (*this - which) | (source & which); }

  friend constexpr EnumSet operator|(EnumSet a, EnumSet b) { return FromBits(a.bits_ | b.bits_); }
  friend constexpr EnumSet operator&(EnumSet a, EnumSet b) { return FromBits(a.bits_ & b.bits_); }
  friend constexpr EnumSet operator-(EnumSet a, EnumSet b) { return FromBits(a.bits_ & ~b.bits_); }
  constexpr EnumSet& operator|=(EnumSet other) { return *this = *this | other; }
  constexpr EnumSet& operator&=(EnumSet other) { return *this = *this & other; }
  constexpr EnumSet& operator-=(EnumSet other) { return *this = *this - other; }
  friend constexpr bool operator==(EnumSet, EnumSet) = default;

 private:
  static constexpr Word Bit(E value) { return static_cast<Word>(std::uint64_t{1} << static_cast<int>(value)); }
  Word bits_ = 0;
};

}  // namespace quillbox::wp
