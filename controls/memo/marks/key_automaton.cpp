#include "controls/memo/marks/key_automaton.h"

namespace quillbox::memo {

KeyAutomaton::KeyAutomaton(const std::vector<Key>& keys, const std::array<char, 256>& fold) {
  std::array<std::uint16_t, 256> key_column{};
  for (const Key& key : keys) {
    for (const unsigned char c : key.text)
      if (key_column[c] == 0) key_column[c] = static_cast<std::uint16_t>(columns_++);
  }
  for (size_t c = 0; c < fold.size(); ++c) column_of_[c] = key_column[static_cast<unsigned char>(fold[c])];

  next_.resize(columns_);
  first_output_.push_back(kNone);
  for (const Key& key : keys) AddKey(key, key_column);
  LinkStates();
}

void KeyAutomaton::AddKey(const Key& key, const std::array<std::uint16_t, 256>& key_column) {
  std::uint32_t state = 0;
  for (const unsigned char c : key.text) {
    const size_t cell = state * columns_ + key_column[c];
    if (next_[cell] == 0) {
      next_[cell] = static_cast<std::uint32_t>(first_output_.size());
      first_output_.push_back(kNone);
      next_.resize(next_.size() + columns_);
    }
    state = next_[cell];
  }
  outputs_.push_back({key.number, first_output_[state]});
  first_output_[state] = static_cast<int>(outputs_.size()) - 1;
}

// Level by level, each state learns from the state of its longest proper ending where to go when
// no key goes on, and which shorter keys end with it.
void KeyAutomaton::LinkStates() {
  struct Waiting {
    std::uint32_t state, ending;
  };
  std::vector<Waiting> queue;
  for (size_t column = 0; column < columns_; ++column)
    if (next_[column] != 0) queue.push_back({next_[column], 0});

  for (size_t i = 0; i < queue.size(); ++i) {
    const Waiting at = queue[i];
    int* last = &first_output_[at.state];
    while (*last != kNone) last = &outputs_[*last].next;
    *last = first_output_[at.ending];

    for (size_t column = 0; column < columns_; ++column) {
      std::uint32_t& next = next_[at.state * columns_ + column];
      const std::uint32_t otherwise = next_[at.ending * columns_ + column];
      if (next == 0)
        next = otherwise;
      else
        queue.push_back({next, otherwise});
    }
  }
}

}  // namespace quillbox::memo
