#include "dictionaries/suggestions.h"

#include <algorithm>
#include <set>

#include "spell/words/edit_distance.h"
#include "study/words/category_tree.h"

namespace quillbox {
namespace {

// One slip in a short word makes another word; a long one can bear two.
bool IsSimilar(std::string_view word, std::string_view other) {
  constexpr size_t kLongWord = 7;
  const int most = word.size() >= kLongWord ? 2 : 1;
  return std::abs(std::ssize(word) - std::ssize(other)) <= most && spelling::EditDistance(word, other) <= most;
}

spelling::Words WordsOfLanguage(const std::string& word, SuggestionKind kind, spelling::SpellDictionaries& spell) {
  constexpr size_t kLongestBeginning = 100;
  if (kind == SuggestionKind::SimilarSpelling) return spell.BuildSuggestions(word, spell.MaxSuggestions);
  spelling::Words words;
  spelling::TPrefixMap beginning;
  beginning.SetDepth(static_cast<int>(std::min(word.size(), kLongestBeginning)));
  for (const auto& dictionary : spell.MainDictionaries())
    dictionary->GetPhoneticSuggestions(word, beginning, words);
  std::sort(words.begin(), words.end());
  return words;
}

}  // namespace

std::vector<SuggestedWord> FindSuggestions(const std::string& entry, SuggestionKind kind, const study::Count& count,
                                           spelling::SpellDictionaries& spell) {
  const std::string word = AnsiLowerCase(entry.substr(0, entry.find_first_of("*?")));
  if (word.empty()) return {};
  const std::unique_ptr<DictionaryHits> dictionary = count.MakeDictionaryHits();
  std::vector<SuggestedWord> found;
  std::set<std::string> seen{entry};
  const auto offer = [&](const std::string& candidate, double frequency) {
    std::string clean = study::CleanWord(candidate, count.Options());
    if (candidate.find_first_of(" '") != candidate.npos && frequency == 0) return;
    if (!seen.insert(clean).second || (dictionary && !dictionary->Find(clean).empty())) return;
    found.push_back({std::move(clean), frequency});
  };

  const TS_StringList& counted = count.CountedWords();
  for (int i = 0; i < counted.GetCount(); ++i) {
    const std::string other = AnsiLowerCase(counted.Text(i));
    const bool alike = kind == SuggestionKind::SameBeginning ? other.starts_with(word) : IsSimilar(word, other);
    if (alike && !count.Row(counted.Text(i)).is_category)
      offer(counted.Text(i), counted.GetValue(i, kWordFrequency));
  }
  std::stable_sort(found.begin(), found.end(),
                   [](const auto& a, const auto& b) { return a.frequency > b.frequency; });
  for (const std::string& other : WordsOfLanguage(word, kind, spell)) offer(other, 0);
  return found;
}

}  // namespace quillbox
