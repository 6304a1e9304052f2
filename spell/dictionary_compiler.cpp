#include "spell/dictionary_compiler.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <map>
#include <string_view>
#include <tuple>
#include <utility>

#include "platform/base/ansi.h"
#include "platform/base/byte_order.h"
#include "platform/base/errors.h"
#include "spell/dictionary_format.h"

namespace quillbox {
namespace {

[[noreturn]] void TooLarge() {
  throw Exception("The word list is too large for one compiled file. Split it into two lists.");
}

void Put32(std::string& out, std::uint32_t value) { out += LittleBytes(value, 4); }

// The words as a graph in which equal word endings are stored once. It becomes the
// nodes of the file: a step into a state, together with the steps behind it that
// leave no choice.
class Compiler {
 public:
  explicit Compiler(const std::vector<std::string>& words) : words_(words) {
    const int root = AddState(0, words.size(), 0);
    AddNode('\0', root, Runs::No);
    for (size_t i = 0; i < nodes_.size(); ++i) {  // grows while it is walked
      const Steps steps = states_[nodes_[i].end].steps;
      const Runs runs = i == 0 ? Runs::No : Runs::Yes;
      std::vector<int> children;
      for (const auto& [letter, state] : steps) children.push_back(AddNode(letter, state, runs));
      nodes_[i].children = std::move(children);
    }
    NumberNodes();
    PlaceChildren();
  }

  void Write(std::string& out) const {
    std::array<std::string, adm::kLevels> levels;
    for (const int index : order_) {
      const Node& node = nodes_[index];
      std::string& level = levels[node.run.size()];
      Put32(level, static_cast<unsigned char>(node.letter) | node.link << adm::kLinkShift |
                       ChildCode(node) << adm::kChildShift | (node.word_end ? adm::kWordEnd : 0));
      level += node.run;
    }
    Put32(out, static_cast<std::uint32_t>(nodes_.size()));
    for (int i = 0; i < adm::kLevels; ++i) Put32(out, static_cast<std::uint32_t>(levels[i].size() / (4 + i)));
    for (const std::string& level : levels) out += level;
    Put32(out, static_cast<std::uint32_t>(links_.size()));
    out += links_;

    std::array<std::string, 256> first_letters;
    first_letters.fill(std::string(8, '\0'));
    for (const int index : nodes_[0].children) {
      const Node& node = nodes_[index];
      const size_t count = node.children.size();
      std::string& entry = first_letters[static_cast<unsigned char>(node.letter)];
      entry = {static_cast<char>(node.word_end), static_cast<char>(count), '\0', '\0'};
      Put32(entry, count > adm::kMostCodedChildren ? node.link + 1 : node.link);  // no count byte here
    }
    for (const std::string& entry : first_letters) out += entry;
    out.append(adm::kTrailingTable, '\0');
  }

 private:
  using Steps = std::vector<std::pair<char, int>>;  // letter and the state behind it
  enum class Runs { No, Yes };
  struct State {
    bool word_end;
    Steps steps;
  };
  struct Node {
    char letter = '\0';
    bool word_end = false;
    std::string run;
    int end = 0;  // the state behind the run
    std::uint32_t number = 0;
    std::uint32_t link = adm::kNoLink;
    std::vector<int> children;
  };
  static std::uint32_t ChildCode(const Node& node) {
    return node.children.size() <= adm::kMostCodedChildren ? static_cast<std::uint32_t>(node.children.size()) : 0;
  }

  // The state behind the first `depth` letters that words_[from, to) share.
  int AddState(size_t from, size_t to, size_t depth) {
    State state{from < to && words_[from].size() == depth, {}};
    if (state.word_end) ++from;
    while (from < to) {
      const char letter = words_[from][depth];
      size_t end = from + 1;
      while (end < to && words_[end][depth] == letter) ++end;
      state.steps.emplace_back(letter, AddState(from, end, depth + 1));
      from = end;
    }
    const auto [place, is_new] = known_states_.emplace(std::pair(state.word_end, state.steps), states_.size());
    if (is_new) states_.push_back(std::move(state));
    return place->second;
  }

  // First letters stand in a table of their own, whose children follow at once: no runs there.
  int AddNode(char letter, int state, Runs runs) {
    const auto [place, is_new] = known_nodes_.emplace(std::tuple(letter, state, runs), nodes_.size());
    if (!is_new) return place->second;
    Node node;
    node.letter = letter;
    node.word_end = states_[state].word_end;
    node.end = state;
    while (runs == Runs::Yes && node.run.size() < adm::kLevels - 1) {
      const Steps& steps = states_[node.end].steps;
      if (steps.size() != 1 || states_[steps[0].second].word_end) break;
      node.run += steps[0].first;
      node.end = steps[0].second;
    }
    nodes_.push_back(std::move(node));
    return place->second;
  }

  void NumberNodes() {
    for (size_t i = 0; i < nodes_.size(); ++i) order_.push_back(static_cast<int>(i));
    std::ranges::stable_sort(order_, {}, [this](int i) { return nodes_[i].run.size(); });
    std::uint32_t number = 0;
    for (const int index : order_) nodes_[index].number = number++;
  }

  void PlaceChildren() {
    std::map<std::vector<int>, std::uint32_t> placed;  // equal lists share their place
    for (Node& node : nodes_) {
      if (node.children.empty()) continue;
      if (node.children.size() == 1) {
        node.link = nodes_[node.children[0]].number;
      } else {
        const auto [place, is_new] = placed.emplace(node.children, static_cast<std::uint32_t>(links_.size()));
        if (is_new) AppendLinks(node.children);
        node.link = place->second;
      }
      if (node.link >= adm::kNoLink) TooLarge();
    }
  }

  void AppendLinks(const std::vector<int>& children) {
    if (children.size() > adm::kMostCodedChildren) links_ += static_cast<char>(children.size());
    for (const int child : children) {
      const std::uint32_t number = nodes_[child].number;
      if (nodes_.size() <= adm::kMostShortNodes) {
        links_ += {static_cast<char>(number), static_cast<char>(number >> 8)};
      } else if (number < 0x8000) {
        links_ += {static_cast<char>(number >> 8 | 0x80), static_cast<char>(number)};
      } else {
        links_ += {static_cast<char>(number >> 16), static_cast<char>(number >> 8), static_cast<char>(number)};
      }
    }
  }

  const std::vector<std::string>& words_;
  std::vector<State> states_;
  std::map<std::pair<bool, Steps>, int> known_states_;
  std::vector<Node> nodes_;
  std::map<std::tuple<char, int, Runs>, int> known_nodes_;
  std::vector<int> order_;  // node indexes in the order of the file
  std::string links_;
};

}  // namespace

std::string CompileDictionary(std::vector<std::string> words, const WordListInfo& info) {
  std::erase(words, "");
  std::ranges::sort(words);
  words.erase(std::unique(words.begin(), words.end()), words.end());
  for (const std::string& word : words) {
    if (word.find('\0') != std::string::npos) throw Exception("A word of the list holds a NUL character.");
  }

  std::string out(adm::kBanner, adm::kBannerLength);
  out.resize(adm::kBannerBlock);
  const std::u16string title = AnsiToUtf16(std::string_view(info.title).substr(0, 255));
  out += static_cast<char>(title.size());
  for (const char16_t c : title + u'\0') out += {static_cast<char>(c), static_cast<char>(c >> 8)};
  Put32(out, static_cast<std::uint32_t>(info.language));
  Put32(out, static_cast<std::uint32_t>(words.size()));
  Compiler(words).Write(out);
  return out;
}

}  // namespace quillbox
