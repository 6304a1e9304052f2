#include "engine/entry_fates.h"

#include <set>

#include "engine/dictionary_hits.h"
#include "engine/engine.h"
#include "engine/fate_reader.h"
#include "engine/text_functions.h"

namespace quillbox {

bool TextsHold(const std::string& entry, const Engine& counted) {
  const WordTable& words = counted.AllCaseLines.Words();
  const auto holds = [&](const std::string& word) {
    if (word.find_first_of("*?") == word.npos) return words.Find(word) != WordTable::kNone;
    for (int id = 0; id < words.Count(); ++id)
      if (WildcardMatch(word, words.Text(static_cast<WordTable::Id>(id)))) return true;
    return false;
  };
  if (holds(entry)) return true;  // also a code that is written with "_"
  TStringList parts;
  SplitOnBlanks(ReplaceText(entry, "_", " "), parts);
  for (int i = 0; i < parts.GetCount(); ++i)
    if (!holds(parts.Text(i))) return false;
  return parts.GetCount() > 1;
}

std::vector<std::string> EntriesLostTo(const std::vector<std::string>& words, const Engine& counted) {
  EngineOptions options = counted.Options;
  if (!options.SubstitutionActive) return {};
  options.ExclusionActive = true;
  const WordRules rules(options);
  std::set<std::string> excluded, lost;
  for (int i = 0; i < counted.ExclusionList.GetCount(); ++i) excluded.insert(counted.ExclusionList.Text(i));
  DictionaryHits hits(counted);
  for (const std::string& word : words) {
    excluded.insert(rules.Entry(word));
    if (word.find_first_of("_ ") == word.npos) continue;
    for (const DictionaryHits::Hit& hit : hits.Find(ReplaceText(word, "_", " "))) lost.insert(hit.entry);
  }
  TS_StringList exclusion;
  for (const std::string& word : excluded) exclusion.Add(word);
  exclusion.SetSorted(true);
  FateReader reader(options, exclusion, counted.WordCategoryList);
  for (std::size_t i = 0; i < counted.EntryFates.size(); ++i) {
    if (counted.EntryFates[i].fate != Fate::Counts) continue;
    // A code such as NOT_CONSIDER counts although NOT is on the list: one that is there already takes nothing.
    const EntryFate then = reader.OfEntry(static_cast<int>(i));
    const bool excluded = then.fate == Fate::Excluded || then.fate == Fate::CategoryExcluded;
    if (excluded && counted.ExclusionList.IndexOf(then.by) < 0) lost.insert(then.entry);
  }
  return {lost.begin(), lost.end()};
}

}  // namespace quillbox
