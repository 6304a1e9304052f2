// Lists the words of a main dictionary that are written like a given one but for accents and capitals.

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/plain_letters.h"
#include "spell/main_dictionary.h"

namespace quillbox {

class TMainDictionary::AccentWalk {
 public:
  AccentWalk(const TMainDictionary& dictionary, std::string_view word, std::vector<std::string>& list)
      : dictionary_(dictionary), word_(word), list_(list) {}

  void Below(const Node& node) {
    const Children children = dictionary_.ChildrenOf(node);
    Node child;
    for (std::uint32_t i = 0, position = children.link, number = position; i < children.count; ++i) {
      if (children.count > 1 && !dictionary_.ReadReference(position, number)) return;
      if (--steps_left_ < 0) return;
      if (dictionary_.GetNode(number, child)) Visit(child);
    }
  }

 private:
  void Visit(const Node& node) {
    const size_t length = candidate_.size();
    if (Follow(node.Letter())) {
      if ((node.entry & adm::kWordEnd) && candidate_.size() == word_.size()) list_.push_back(candidate_);
      if (std::all_of(node.run.begin(), node.run.end(), [this](char letter) { return Follow(letter); }))
        Below(node);
    }
    candidate_.resize(length);
  }

  bool Follow(char letter) {
    if (candidate_.size() == word_.size()) return false;
    if (WithoutAccents(LowerChar(letter)) != WithoutAccents(word_[candidate_.size()])) return false;
    candidate_ += letter;
    return true;
  }

  const TMainDictionary& dictionary_;
  const std::string_view word_;
  std::vector<std::string>& list_;
  std::string candidate_;
  int steps_left_ = 100'000;  // the links of a damaged file may run in circles
};

void TMainDictionary::GetWordsWithOtherAccents(std::string_view word, std::vector<std::string>& list) {
  SetActive(true);
  if (Node root; Active() && GetNode(0, root)) AccentWalk(*this, word, list).Below(root);
}

}  // namespace quillbox
