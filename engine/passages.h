#pragma once

#include <concepts>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace quillbox {

struct Stretch {  // of a text
  std::size_t begin, end;
};

// A text as it stands, and beside it, in their order, the stretches that the choice of coded segments leaves out.
// Their words count for nothing, and still take their places.
struct Passages {
  template <std::convertible_to<std::string_view> Text>
  Passages(const Text& whole, std::span<const Stretch> stretches = {}) : text(whole), left_out(stretches) {}
  std::span<const Stretch> LeftOutIn(std::size_t from, std::size_t to) const;  // those that touch this part

  std::string_view text;
  std::span<const Stretch> left_out;
};

// A copy, for when the text may be read again meanwhile.
struct OwnPassages {
  OwnPassages() = default;
  explicit OwnPassages(const Passages& read)
      : text(read.text), left_out(read.left_out.begin(), read.left_out.end()) {}
  operator Passages() const { return {text, left_out}; }

  std::string text;
  std::vector<Stretch> left_out;
};

// A part of the text as people may see it: "[...]" stands for what is left out.
std::string ShownPart(const Passages& passages, std::size_t from = 0, std::size_t to = std::string::npos);

}  // namespace quillbox
