#include "study/counted_lists.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace quillbox::study {
namespace {

constexpr std::pair<CountedLists::List, const char*> kListKeys[] = {
    {CountedLists::ExclusionList, "Exclusion List counted"},
    {CountedLists::StemmingExceptions, "Stemming exceptions counted"},
    {CountedLists::Sum, "Word lists counted"},
};

}  // namespace

CountedLists::CountedLists(const OptionsFile& file) {
  for (const auto& [list, key] : kListKeys) {
    if (!file.Has(key)) continue;
    const std::vector<std::string> lines = file.ReadList(key);
    lists_[list] = {lines.begin(), lines.end()};
  }
}

void CountedLists::Write(OptionsFile& file) const {
  for (const auto& [list, key] : kListKeys)
    if (const auto found = lists_.find(list); found != lists_.end())
      file.WriteList(key, {found->second.begin(), found->second.end()});
}

CountedLists::Difference CountedLists::Between(const Lines& before, const Lines& after) {
  Difference difference;
  std::ranges::set_difference(before, after, std::back_inserter(difference.gone));
  std::ranges::set_difference(after, before, std::back_inserter(difference.come));
  return difference;
}

CountedLists::Difference CountedLists::Replace(List list, Lines now) {
  const auto [place, first] = lists_.try_emplace(list, now);
  return first ? Difference() : Between(std::exchange(place->second, now), now);
}

void CountedLists::Follow(List list, const Lines& before, const Lines& after) {
  const auto found = lists_.find(list);
  if (found == lists_.end()) return;
  const Difference difference = Between(before, after);
  for (const std::string& line : difference.gone) found->second.erase(line);
  found->second.insert(difference.come.begin(), difference.come.end());
}

}  // namespace quillbox::study
