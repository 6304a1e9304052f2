#include "controls/memo/marks/keyword_search.h"

#include <algorithm>
#include <tuple>

namespace quillbox::memo {
namespace {

KeyAutomaton MakeAutomaton(const std::vector<KeywordSearch::Key>& keys, bool match_case, TpmUpperCase upper_case) {
  std::array<char, 256> fold;
  for (size_t c = 0; c < fold.size(); ++c)
    fold[c] = match_case ? static_cast<char>(c) : ToUpper(static_cast<char>(c), upper_case);
  std::vector<KeyAutomaton::Key> chosen;
  for (size_t i = 0; i < keys.size(); ++i) {
    const KeywordSearch::Key& key = keys[i];
    if (key.text.empty() || key.info.context == 0 || ((key.info.options & kMatchCase) != 0) != match_case) continue;
    chosen.push_back({match_case ? std::string(key.text) : ToUpper(key.text, upper_case), static_cast<int>(i)});
  }
  return {chosen, fold};
}

bool EndsAsItBegins(std::string_view key) {
  for (size_t length = 1; length < key.size(); ++length)
    if (key.ends_with(key.substr(0, length))) return true;
  return false;
}

}  // namespace

KeywordSearch::KeywordSearch(const std::vector<Key>& keys, TpmUpperCase upper_case)
    : exact_(MakeAutomaton(keys, true, upper_case)), any_case_(MakeAutomaton(keys, false, upper_case)) {
  std::bitset<256> upper_characters;
  for (const Key& key : keys) {
    const std::string upper = ToUpper(key.text, upper_case);
    const Shape shape{static_cast<int>(upper.size()), (key.info.options & kWholeWord) != 0, EndsAsItBegins(upper)};
    infos_.push_back(key.info);
    shapes_.push_back(shape);
    all_whole_words_ &= shape.whole_word;
    if (!shape.may_hide_itself) continue;
    for (const unsigned char c : upper) upper_characters.set(c);
  }
  for (size_t c = 0; c < upper_characters.size(); ++c)
    inner_characters_[c] = upper_characters[static_cast<unsigned char>(ToUpper(static_cast<char>(c), upper_case))];
}

std::vector<KeywordSearch::Hit> KeywordSearch::Candidates(std::string_view text,
                                                          const SeparatorSet& separators) const {
  // A hit can hide a whole word of its own key only when that key holds a separator.
  const bool hiding = separators.Meets(inner_characters_);
  const bool word_ends_only = all_whole_words_ && !hiding;
  const auto wanted = [&](size_t end) { return !word_ends_only || separators.StandsAt(text, end); };

  std::vector<Hit> hits;
  const auto found = [&](int key, size_t end) {
    const Shape& shape = shapes_[key];
    const size_t from = end - shape.length;
    if (!shape.whole_word || (hiding && shape.may_hide_itself) ||
        (separators.StandsBefore(text, from) && separators.StandsAt(text, end)))
      hits.push_back({static_cast<int>(from), static_cast<int>(end), key});
  };
  exact_.Find(text, wanted, found);
  any_case_.Find(text, wanted, found);
  return hits;
}

std::vector<KeywordSearch::Hit> KeywordSearch::Find(std::string_view text, const SeparatorSet& separators,
                                                    std::vector<bool> covered) const {
  std::vector<Hit> candidates = Candidates(text, separators);
  // The order of the keys matters only among hits that touch.
  const auto touch = [](const Hit& a, const Hit& b) { return b.from <= a.to; };
  const bool contested = std::adjacent_find(candidates.begin(), candidates.end(), touch) != candidates.end();
  if (contested) {
    std::sort(candidates.begin(), candidates.end(),
              [](const Hit& a, const Hit& b) { return std::tie(a.key, a.from) < std::tie(b.key, b.from); });
    covered.resize(text.size());
  }

  const auto is_covered = [&](int at) { return at >= 0 && at < std::ssize(covered) && covered[at]; };
  const auto stands_alone = [&](const Hit& hit) {
    return separators.StandsBefore(text, hit.from) && !is_covered(hit.from - 1) &&
           separators.StandsAt(text, hit.to) && !is_covered(hit.to);
  };
  std::vector<Hit> hits;
  Hit last{0, 0, -1};
  for (const Hit& hit : candidates) {
    if (hit.key == last.key && hit.from < last.to) continue;
    if (!covered.empty() && std::count(covered.begin() + hit.from, covered.begin() + hit.to, true) > 0) continue;
    last = hit;
    if (shapes_[hit.key].whole_word && !stands_alone(hit)) continue;
    hits.push_back(hit);
    if (contested) std::fill(covered.begin() + hit.from, covered.begin() + hit.to, true);
  }
  if (contested) std::sort(hits.begin(), hits.end(), [](const Hit& a, const Hit& b) { return a.from < b.from; });
  return hits;
}

}  // namespace quillbox::memo
