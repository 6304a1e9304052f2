#include "engine/word_meanings.h"

#include <algorithm>

#include "engine/lemmatizer.h"
#include "engine/result_rows.h"

namespace quillbox {

WordMeanings::WordMeanings(const EngineOptions& options, const WordRules& rules, const TS_StringList& exclusion,
                           const TS_StringList& entries, WordTable& words, TLemmatizer* lemmatizer)
    : options_(options), rules_(rules), entries_(entries), words_(words), lemmatizer_(lemmatizer) {
  if (options.ExclusionActive) exclusion_.Build(exclusion);
  met_exclusions_.resize(static_cast<std::size_t>(exclusion.GetCount()));
  met_entries_.resize(static_cast<std::size_t>(entries.GetCount()));
  if (!options.SubstitutionActive) return;
  LookupSet::BaseOf base_of;
  if (lemmatizer)
    base_of = [this](const std::string& word) {
      std::string base = BaseOf(word);
      // There are THOUGHTS, so THOUGHT is a word of its own.
      return base == word || (lemmatizer_->Knows(word) && BaseOf(word + "S") != word) ? base : word;
    };
  dictionary_.Build(entries, base_of);
  const int count = entries.GetCount();
  targets_.reserve(count);
  target_counts_.assign(count, 1);
  for (int i = 0; i < count; ++i) {
    const std::string& category = entries.GetCategory(i);
    const int excluded_by = ExclusionOf(category);
    if (excluded_by >= 0) met_exclusions_[static_cast<std::size_t>(excluded_by)] = true;
    targets_.push_back({words.Add(category), excluded_by >= 0, entries.GetValue(i, kEntryWeight)});
    const bool is_new = categories_.insert(targets_.back().category).second;
    if (is_new && excluded_by < 0 && lemmatizer && !options.ExcludeCName && options.IncludeLevel == 1 &&
        category.find_first_of("*?_") == category.npos)
      name_list_.Add(category);
  }
  name_list_.SetSorted(true);
  names_.Build(name_list_, base_of);
  if (!options.Overlap) return;
  // Equal entries stand side by side, and the first answers for all. It counts once for a category.
  for (int first = 0, next = 1; first < count; first = next++) {
    const auto begin = targets_.begin() + first;
    auto end = begin + 1;
    for (; next < count && entries.Text(next) == entries.Text(first); ++next) {
      const Target& target = targets_[next];
      if (std::none_of(begin, end, [&](const Target& t) { return t.category == target.category; })) *end++ = target;
    }
    target_counts_[first] = static_cast<int>(end - begin);
  }
}

std::string WordMeanings::BaseOf(const std::string& word) const {
  const std::string base = lemmatizer_ ? rules_.Fold(lemmatizer_->GetStem(word)) : "";
  return base.empty() ? word : base;
}

void WordMeanings::WorkOut(WordId form) {
  const std::string written(words_.Text(form)), word = BaseOf(written);
  Ahead ahead;
  LookupSet::WordMatch excluded = exclusion_.LookUp(written, word);
  if (excluded.entry >= 0) {
    ahead.alone = {Meaning::kExcluded, 1, static_cast<std::uint32_t>(excluded.entry)};
  } else {
    LookupSet::WordMatch match = dictionary_.LookUp(written, word);
    if (match.entry >= 0) {
      ahead.alone = {Meaning::kEntry, 1, static_cast<std::uint32_t>(match.entry)};
      NoteMatch(written, match.entry);
    } else if (options_.SubstitutionActive && options_.UncodedInfo) {
      ahead.alone.action = Meaning::kUncoded;
    } else if (const int name = names_.LookUp(written, word).entry; name >= 0) {
      ahead.alone = {Meaning::kWord, 1, words_.Add(name_list_.Text(name))};
    } else {
      // A plain word that equals a category's name must not add to the category.
      const bool shadowed = options_.ExcludeCName && IsCategory(words_.Find(word));
      ahead.alone = {Meaning::kWord, 1, words_.Add(shadowed ? ResultRows::TextOfApart(word) : word)};
    }
    ahead.phrases = std::move(match.phrases);
  }
  ahead.excluded_phrases = std::move(excluded.phrases);

  meanings_.resize(words_.Count());
  if (ahead.phrases.empty() && ahead.excluded_phrases.empty()) {
    NoteMet(meanings_[form] = ahead.alone);
    return;
  }
  meanings_[form] = {Meaning::kLookAhead, 1, static_cast<std::uint32_t>(ahead_.size())};
  ahead_.push_back(std::move(ahead));
}

WordMeanings::Meaning WordMeanings::LookAhead(std::span<const TextWord> words, const Ahead& ahead) {
  const std::span<const TextWord> following = words.subspan(1);
  int length = 1;
  if (const int excluded = exclusion_.MatchPhrase(ahead.excluded_phrases, following, words_, length); excluded >= 0)
    return {Meaning::kExcluded, static_cast<std::uint16_t>(length), static_cast<std::uint32_t>(excluded)};
  const int entry = dictionary_.MatchPhrase(ahead.phrases, following, words_, length);
  if (entry < 0) return ahead.alone;

  std::string phrase(words_.Text(words[0].form));
  for (int i = 1; i < length; ++i) (phrase += '_') += words_.Text(words[i].form);
  NoteMatch(phrase, entry);
  return {Meaning::kEntry, static_cast<std::uint16_t>(length), static_cast<std::uint32_t>(entry)};
}

bool WordMeanings::CountsFor(const Meaning& meaning, WordId keyword) const {
  if (meaning.action == Meaning::kWord)
    return meaning.id == keyword && !(options_.ExcludeCName && IsCategory(keyword));
  if (meaning.action != Meaning::kEntry) return false;
  const auto targets = Targets(meaning);
  return std::any_of(targets.begin(), targets.end(),
                     [&](const Target& target) { return target.category == keyword && !target.excluded; });
}

std::optional<WordMeanings::WordId> WordMeanings::CategoryOf(const Meaning& meaning) const {
  if (meaning.action == Meaning::kWord && IsCategory(meaning.id)) return meaning.id;  // by its name
  if (meaning.action != Meaning::kEntry) return {};
  for (const Target& target : Targets(meaning))
    if (!target.excluded) return target.category;
  return {};
}

void WordMeanings::NoteMatch(std::string_view text, int entry) {
  if (matched_.Add(text) == matched_entries_.size()) matched_entries_.push_back(entry);
}

void WordMeanings::NoteMatches(TS_StringList& matched_words) const {
  matched_words.Duplicates = TDuplicates::Accept;
  for (int i = 0; i < matched_.Count(); ++i)
    for (const Target& target : Targets({Meaning::kEntry, 1, static_cast<std::uint32_t>(matched_entries_[i])}))
      matched_words.SetCategory(matched_words.Add(std::string(matched_.Text(i))),
                                std::string(words_.Text(target.category)));
}

}  // namespace quillbox
