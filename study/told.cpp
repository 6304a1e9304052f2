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
    {Told::RowOfNamesakes, "Told about namesakes"},
    {Told::LostLettersInDictionary, "Category List losses"},
    {Told::LostLettersInExclusionList, "Exclusion List losses"},
    {Told::ExclusionListCounted, "Exclusion List counted"},
    {Told::StemmingExceptionsCounted, "Stemming exceptions counted"},
    {Told::WordListsCounted, "Word lists counted"},
};

Told::Things SetOf(const Told::Lines& lines) { return {lines.begin(), lines.end()}; }

Told::Lines Without(const Told::Things& all, const Told::Things& some) {
  Told::Lines rest;
  std::ranges::set_difference(all, some, std::back_inserter(rest));
  return rest;
}

}  // namespace

Told::Told(const OptionsFile& file) {
  for (const auto& [condition, key] : kKeys)
    if (file.Has(key)) things_[condition] = SetOf(file.ReadList(key));
}

void Told::Write(OptionsFile& file) const {
  for (const auto& [condition, key] : kKeys)
    if (const auto found = things_.find(condition); found != things_.end())
      file.WriteList(key, {found->second.begin(), found->second.end()});
}

std::vector<std::string> Told::News(Condition condition, const Things& all) {
  return Without(all, std::exchange(things_[condition], all));
}

void Told::Ended(Condition condition, const std::function<bool(const std::string&)>& for_thing) {
  std::erase_if(things_[condition], for_thing);
}

Told::Difference Told::Replace(Condition list, const Lines& lines) {
  const Things now = SetOf(lines), before = std::exchange(things_.try_emplace(list, now).first->second, now);
  return {Without(before, now), Without(now, before)};
}

void Told::Follow(Condition list, const Lines& before, const Lines& after) {
  const auto found = things_.find(list);
  if (found == things_.end()) return;
  for (const std::string& line : Without(SetOf(before), SetOf(after))) found->second.erase(line);
  for (const std::string& line : Without(SetOf(after), SetOf(before))) found->second.insert(line);
}

}  // namespace quillbox::study
