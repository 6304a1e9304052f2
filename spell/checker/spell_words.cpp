// What the dictionaries in use say of a word, and what they suggest in its place.

#include "spell/checker/spell_dictionaries.h"
#include "spell/words/edit_distance.h"

namespace quillbox::spelling {
namespace {

struct Suggestion {
  std::string word;
  int score;  // the lower the better
};

// What was chosen for this word before comes first; what was chosen for any word leads its equals.
void PreferLearned(TCustomDictionary& learned, const std::string& word, std::vector<Suggestion>& list) {
  if (std::string chosen; learned.GetAutoCorrectReplacement(word, chosen)) {
    std::erase_if(list, [&](const Suggestion& each) { return each.word == chosen; });
    list.insert(list.begin(), {chosen, 0});
  }
  for (Suggestion& each : list) each.score = 2 * each.score - (learned.IsIgnored(each.word) ? 1 : 0);
}

std::string InCaseOf(const std::string& word, const std::string& lower) {
  if (IsAllUpper(word)) return AnsiUpperCase(lower);
  return IsCharUpper(word[0]) ? UpperChar(lower[0]) + lower.substr(1) : lower;
}

// By exchanges: the order that this leaves among equals is the order that users know.
void SortByScore(std::vector<Suggestion>& list) {
  for (auto first = list.begin(); first != list.end(); ++first) {
    for (auto later = first + 1; later != list.end(); ++later)
      if (later->score < first->score) std::iter_swap(first, later);
  }
}

}  // namespace

bool SpellDictionaries::WordInMainDictionaries(std::string_view word) {
  for (const auto& dictionary : InUse().main_) {
    if (!dictionary->WordExists(word)) continue;
    dictionary->IncrementWordsFound();
    return true;
  }
  return false;
}

bool SpellDictionaries::WordKnown(std::string_view word) {
  const auto knows = [word](const auto& dictionary) { return dictionary && dictionary->IsIgnored(word); };
  return WordInMainDictionaries(word) || knows(active_) || std::any_of(custom_.begin(), custom_.end(), knows) ||
         std::any_of(word_lists_.begin(), word_lists_.end(), knows) || internal_.IsIgnored(word);
}

bool SpellDictionaries::WordExcluded(std::string_view word) {
  const auto excludes = [word](const auto& dictionary) { return dictionary && dictionary->IsExcluded(word); };
  std::string replacement;
  return excludes(InUse().active_) || std::any_of(custom_.begin(), custom_.end(), excludes) ||
         (mapping_ && mapping_->GetAutoCorrectReplacement(word, replacement));
}

bool SpellDictionaries::FindAutoCorrect(std::string_view word, std::string& replacement) {
  const auto replaces = [&](const auto& dictionary) {
    return dictionary && dictionary->GetAutoCorrectReplacement(word, replacement);
  };
  return replaces(InUse().active_) || internal_.GetAutoCorrectReplacement(word, replacement) ||
         std::any_of(custom_.begin(), custom_.end(), replaces) || (MappingAutoReplace && replaces(mapping_)) ||
         (SuggestionsAutoReplace && replaces(learning_));
}

bool SpellDictionaries::IsPossessiveOfKnownWord(std::string_view word) {
  if (!word.ends_with("'s") && !word.ends_with("'S")) return false;
  const std::string_view stem = word.substr(0, word.size() - 2);
  return std::any_of(InUse().main_.begin(), InUse().main_.end(), [stem](const auto& dictionary) {
    return PrimaryLanguage(dictionary->Language()) == kEnglish &&
           (dictionary->WordExists(AnsiLowerCase(stem)) || dictionary->WordExists(stem));
  });
}

bool SpellDictionaries::SuggestionWordExists(std::string_view word) {
  const bool main_only = Configuration().GetSpellOptions().Has(soPrimaryOnly);
  const auto known = [&](std::string_view form) {
    return main_only ? WordInMainDictionaries(form) : WordKnown(form);
  };
  return known(word) || (!IsAllLower(word) && known(AnsiLowerCase(word))) || IsPossessiveOfKnownWord(word);
}

void SpellDictionaries::GetSuggestions(const std::string& word, TStrings& list) {
  const Words suggestions = BuildSuggestions(word, MaxSuggestions);
  list.BeginUpdate();
  list.Clear();
  for (const std::string& each : suggestions) list.Add(each);
  list.EndUpdate();
}

Words SpellDictionaries::BuildSuggestions(const std::string& word, int most) {
  if (std::string mapped; InUse().mapping_ && mapping_->GetAutoCorrectReplacement(word, mapped)) return {mapped};

  Words found;
  generator_->GenerateWithCase(
      word, most, [this](std::string_view candidate) { return SuggestionWordExists(candidate); }, found);
  const size_t near_misses = found.size();
  if (PhoneticSuggestions && !main_.empty()) AddPhoneticSuggestions(word, found);

  std::vector<Suggestion> list;
  for (std::string& accented : WordsWithOtherAccents(word)) list.push_back({std::move(accented), 0});
  const size_t known = list.size();
  for (size_t i = 0; i < found.size(); ++i) {
    if (std::any_of(list.begin(), list.begin() + known, [&](const auto& each) { return each.word == found[i]; }))
      continue;
    const int distance = EditDistance(found[i], word);
    if (i < near_misses || phonetics_->WithinDistance(word, distance)) list.push_back({found[i], distance});
  }
  if (learning_) PreferLearned(*learning_, word, list);
  SortByScore(list);
  if (most >= 0 && std::ssize(list) > most) list.resize(most);

  Words best;
  for (Suggestion& each : list) best.push_back(std::move(each.word));
  return best;
}

// Accents and capitals are left out more often than letters are mistaken, and mostly all those of a word.
Words SpellDictionaries::WordsWithOtherAccents(const std::string& word) {
  Words words;
  if (word.empty()) return words;
  for (const auto& dictionary : main_) dictionary->GetWordsWithOtherAccents(AnsiLowerCase(word), words);
  for (std::string& each : words) each = InCaseOf(word, each);
  std::erase(words, word);
  return words;
}

void SpellDictionaries::AddPhoneticSuggestions(const std::string& word, Words& list) {
  constexpr size_t kEnough = 20;
  constexpr int kAnyLanguage = 0;
  const auto add_for = [&](int language) {
    if (phonetics_->GetLanguage() != language) {
      phonetics_->SetLanguage(language);
      Fire(OnAdjustPhoneticsMap);
    }
    main_.front()->GetPhoneticSuggestions(word, *phonetics_, list);
  };
  add_for(GetMainLanguage());
  if (PrimaryLanguage(phonetics_->GetLanguage()) == kEnglish && list.size() < kEnough) add_for(kAnyLanguage);
}

void SpellDictionaries::LearnChange(const std::string& word, const std::string& replacement) {
  if (!InUse().learning_) return;
  learning_->RemoveAutoCorrect(word);  // the latest choice counts
  if (replacement.empty()) return;
  learning_->AddAutoCorrect(word, replacement);
  learning_->AddIgnore(replacement);
}

std::string SpellDictionaries::LearnedFor(const std::string& word) {
  std::string chosen;
  if (InUse().learning_) learning_->GetAutoCorrectReplacement(word, chosen);
  return chosen;
}

void SpellDictionaries::SetPhoneticsMap(std::unique_ptr<TPhoneticsMap> map) {
  if (map) phonetics_ = std::move(map);
}

void SpellDictionaries::SetSuggestionsGenerator(std::unique_ptr<TSuggestionsGenerator> generator) {
  if (generator) generator_ = std::move(generator);
}

}  // namespace quillbox::spelling
