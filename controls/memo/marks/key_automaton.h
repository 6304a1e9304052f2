#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace quillbox::memo {

// Finds every occurrence of many keys in one walk over a text.
class KeyAutomaton {
 public:
  struct Key {
    std::string text;  // not empty
    int number;
  };
  // A character of the text meets the character `fold[c]` of a key.
  KeyAutomaton(const std::vector<Key>& keys, const std::array<char, 256>& fold);

  // Calls found(number, end) for each occurrence, in the order of the ends at which wanted(end) holds.
  template <class Wanted, class Found>
  void Find(std::string_view text, const Wanted& wanted, const Found& found) const {
    if (outputs_.empty()) return;
    std::uint32_t state = 0;
    for (size_t end = 1; end <= text.size(); ++end) {
      state = next_[state * columns_ + column_of_[static_cast<unsigned char>(text[end - 1])]];
      if (!wanted(end)) continue;
      for (int i = first_output_[state]; i != kNone; i = outputs_[i].next) found(outputs_[i].number, end);
    }
  }

 private:
  static constexpr int kNone = -1;
  struct Output {
    int number;
    int next;
  };
  void AddKey(const Key& key, const std::array<std::uint16_t, 256>& key_column);
  void LinkStates();

  // Characters that no key holds share column 0, which keeps the table narrow.
  std::array<std::uint16_t, 256> column_of_{};
  size_t columns_ = 1;
  std::vector<std::uint32_t> next_;
  std::vector<int> first_output_;  // by state: the keys that end there
  std::vector<Output> outputs_;
};

}  // namespace quillbox::memo
