// Lists the words of a main dictionary that begin and sound like a given one.

#include "platform/base/errors.h"
#include "spell/main_dictionary.h"
#include "spell/words/phonetics_map.h"
#include "spell/words/word_list.h"

namespace quillbox {

class TMainDictionary::SoundWalk {
 public:
  static constexpr size_t kLongestWord = 512;

  SoundWalk(const TMainDictionary& dictionary, const spelling::TPhoneticsMap& map, std::string code,
            spelling::Words& list)
      : dictionary_(dictionary), map_(map), code_(std::move(code)), list_(list) {}

  void From(std::string_view beginning) {
    Node node;
    if (!dictionary_.GetNode(0, node)) return;
    for (std::string_view rest = beginning; !rest.empty();) {
      if (!dictionary_.FindChild(dictionary_.ChildrenOf(node), rest[0], node)) return;
      candidate_ = beginning.substr(0, beginning.size() - rest.size());
      // A beginning may end inside a run: what lies below begins like it all the same.
      const std::string_view shared = rest.substr(1, node.run.size());
      if (!node.run.starts_with(shared)) return;
      rest.remove_prefix(1 + shared.size());
    }
    if (dictionary_.ChildrenOf(node).count > 0) Visit(node);
  }

 private:
  void Visit(const Node& node) {
    const size_t length = candidate_.size();
    if (length + 1 + node.run.size() > kLongestWord) steps_left_ = 0;  // no language has such words
    if (--steps_left_ < 0) return;
    candidate_ += node.Letter();
    if (!(node.entry & adm::kWordEnd) || TestCandidate()) {
      candidate_ += node.run;
      Children children = dictionary_.ChildrenOf(node);
      Node child;
      for (std::uint32_t i = 0, number = children.link; i < children.count; ++i) {
        if (children.count > 1 && !dictionary_.ReadReference(children.link, number)) break;
        if (dictionary_.GetNode(number, child)) Visit(child);
      }
    }
    candidate_.resize(length);
  }

  // False when no longer word can sound alike, or none is wanted any more.
  bool TestCandidate() {
    constexpr size_t kMostWords = 501;
    steps_left_ -= static_cast<int>(candidate_.size());
    const std::string code = map_.GetPhoneticCode(candidate_);
    if (code != code_) return code.size() <= code_.size();
    if (list_.size() >= kMostWords) return false;
    if (!spelling::HoldsInAnyCase(list_, candidate_)) list_.push_back(candidate_);
    return true;
  }

  const TMainDictionary& dictionary_;
  const spelling::TPhoneticsMap& map_;
  const std::string code_;
  spelling::Words& list_;
  std::string candidate_;
  int steps_left_ = 2'000'000;  // the links of a damaged file may run in circles
};

void TMainDictionary::GetPhoneticSuggestions(std::string_view word, const spelling::TPhoneticsMap& map,
                                             std::vector<std::string>& list) {
  std::string code = map.GetPhoneticCode(word);
  if (code.size() < 2) return;
  if (static_cast<size_t>(map.GetDepth()) > SoundWalk::kLongestWord) throw EListError("Range check error");
  SetActive(true);
  if (Active()) SoundWalk(*this, map, std::move(code), list).From(word.substr(0, map.GetDepth()));
}

}  // namespace quillbox
