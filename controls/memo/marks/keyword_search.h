#pragma once

#include <string_view>
#include <vector>

#include "controls/memo/marks/key_automaton.h"
#include "controls/memo/marks/rules.h"

namespace quillbox::memo {

// Finds what one would find by searching the keys one after another, each from left to right,
// and covering every hit up before going on; but it reads the text only once.
class KeywordSearch {
 public:
  struct Key {
    std::string_view text;
    RuleInfo info;
  };
  struct Hit {
    int from, to, key;
    friend bool operator==(const Hit&, const Hit&) = default;
  };
  KeywordSearch(const std::vector<Key>& keys, TpmUpperCase upper_case);

  // By column. `covered` has a flag for each character that is not to be looked at, or is empty.
  std::vector<Hit> Find(std::string_view text, const SeparatorSet& separators, std::vector<bool> covered) const;
  const RuleInfo& Info(int key) const { return infos_[key]; }

 private:
  struct Shape {
    int length;
    bool whole_word;
    // A hit that is no whole word is still stepped over. That matters when the key can begin again
    // inside itself, as a phrase can; all other such hits are dropped at once.
    bool may_hide_itself;
  };
  std::vector<Hit> Candidates(std::string_view text, const SeparatorSet& separators) const;

  std::vector<RuleInfo> infos_;
  std::vector<Shape> shapes_;
  std::bitset<256> inner_characters_;  // of the keys that may hide themselves, in either case
  bool all_whole_words_ = true;
  KeyAutomaton exact_, any_case_;
};

}  // namespace quillbox::memo
