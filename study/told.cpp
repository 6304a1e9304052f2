#include "study/told.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace quillbox::study {
namespace {

constexpr std::pair<Told::Condition, const char*> kKeys[] = {
    {Told::TextsInDoubt, "Told about texts"},
    {Told::EntryWithoutEffect, "Told about entries"},
    {Told::ElidedWord, "Told about apostrophes"},
    {Told::RowOfNameAlone, "Told about names"},
    {Told::LostLettersInDictionary, "Category List losses"},
    {Told::LostLettersInExclusionList, "Exclusion List losses"},
};

}  // namespace

Told::Told(const OptionsFile& file) {
  for (const auto& [condition, key] : kKeys) {
    if (!file.Has(key)) continue;
    const std::vector<std::string> stored = file.ReadList(key);
    things_[condition] = {stored.begin(), stored.end()};
  }
}

void Told::Write(OptionsFile& file) const {
  for (const auto& [condition, key] : kKeys) {
    const auto found = things_.find(condition);
    if (found == things_.end()) continue;
    const std::vector<std::string> list(found->second.begin(), found->second.end());
    if (!file.Has(key) || list != file.ReadList(key)) file.WriteList(key, list);
  }
}

Told::Things Told::News(Condition condition, const Things& all) {
  Things news;
  const Things known = std::exchange(things_[condition], all);
  std::ranges::set_difference(all, known, std::inserter(news, news.end()));
  return news;
}

void Told::Ended(Condition condition, const std::function<bool(const std::string&)>& for_thing) {
  std::erase_if(things_[condition], for_thing);
}

}  // namespace quillbox::study
