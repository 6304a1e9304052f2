#include "study/words/elided_words.h"

#include <set>

#include "engine/lemmatizer.h"
#include "engine/lookup_set.h"
#include "platform/base/counted.h"
#include "study/options.h"

namespace quillbox::study {
namespace {

std::string TextOf(const std::vector<std::string>& words, const std::string& stemming, const Count& count) {
  const TS_StringList& counted = count.CountedWords();
  std::set<std::pair<int, std::string>> by_cases;  // the most frequent first
  for (const std::string& word : words)
    by_cases.emplace(-Round(counted.GetValue(counted.IndexOf(word), kWordCases)), word);
  std::vector<std::string> places;
  for (const auto& [less, word] : by_cases)
    places.push_back(word + (places.empty() ? " stands in " + Counted(-less, "text") : " in " + IntToStr(-less)));
  return SomeOf(places) + ". To count them, add them to the dictionary. If all texts are " + stemming +
         ", switch on its stemming instead.";
}

}  // namespace

std::string RemarkOnElidedWords(const Count& count) {
  if (!count.Options().SubstitutionActive) return {};
  const LookupSet entries(count.WordCategoryList());
  const auto behind_apostrophe = [](const std::string& word) { return word.substr(word.find('\'') + 1); };
  std::vector<std::string> candidates;
  for (int i = 0; i < count.CountedWords().GetCount(); ++i) {
    const std::string& word = count.CountedWords().Text(i);
    if (word.find('\'') != word.npos && entries.LookUp(behind_apostrophe(word)).entry >= 0)
      candidates.push_back(word);
  }
  if (candidates.empty()) return {};
  EngineOptions options = count.Options();
  options.StemmingActive = true;
  for (const std::string& list : StemmingLists()) {
    options.StemmingList = list;
    const std::unique_ptr<TLemmatizer> lemmatizer = LemmatizerFor(options);
    std::vector<std::string> found = candidates;
    std::erase_if(found, [&](const std::string& word) {
      return lemmatizer->GetStem(word) != lemmatizer->GetStem(behind_apostrophe(word));
    });
    if (!found.empty()) return TextOf(found, list, count);
  }
  return {};
}

}  // namespace quillbox::study
