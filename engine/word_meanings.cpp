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
  dictionary_.Build(entries);
  const int count = entries.GetCount();
  targets_.reserve(count);
  target_counts_.assign(count, 1);
  for (int i = 0; i < count; ++i) {
    const std::string& category = entries.GetCategory(i);
    const int excluded_by = ExclusionOf(category);
    if (excluded_by >= 0) met_exclusions_[static_cast<std::size_t>(excluded_by)] = true;
    targets_.push_back({words.Add(category), excluded_by >= 0, entries.GetValue(i, kEntryWeight)});
    categories_.insert(targets_.back().category);
  }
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

void WordMeanings::WorkOut(WordId form) {
  const std::string written(words_.Text(form));
  std::string word = lemmatizer_ ? rules_.Fold(lemmatizer_->GetStem(written)) : written;
  if (word.empty()) word = written;

  Ahead ahead;
  LookupSet::WordMatch excluded = exclusion_.LookUp(word);
  if (excluded.entry >= 0) {
    ahead.alone = {Meaning::kExcluded, 1, static_cast<std::uint32_t>(excluded.entry)};
  } else {
    LookupSet::WordMatch match = dictionary_.LookUp(word);
    if (match.entry >= 0) {
      ahead.alone = {Meaning::kEntry, 1, static_cast<std::uint32_t>(match.entry)};
      if (entries_.Text(match.entry) != word) matched_.Add(word);
      if (word != written) matched_.Add(written);
    } else if (options_.SubstitutionActive && options_.UncodedInfo) {
      ahead.alone.action = Meaning::kUncoded;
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
  ahead.word = std::move(word);
  ahead_.push_back(std::move(ahead));
}

WordMeanings::Meaning WordMeanings::LookAhead(std::span<const TextWord> words, const Ahead& ahead) {
  const std::span<const TextWord> following = words.subspan(1);
  int length = 1;
  if (const int excluded = exclusion_.MatchPhrase(ahead.excluded_phrases, following, words_, length); excluded >= 0)
    return {Meaning::kExcluded, static_cast<std::uint16_t>(length), static_cast<std::uint32_t>(excluded)};
  const int entry = dictionary_.MatchPhrase(ahead.phrases, following, words_, length);
  if (entry < 0) return ahead.alone;

  std::string rest;
  for (int i = 1; i < length; ++i) (rest += '_') += words_.Text(words[i].form);
  matched_.Add(ahead.word + rest);
  matched_.Add(std::string(words_.Text(words[0].form)) + rest);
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

void WordMeanings::NoteMatches(TS_StringList& matched_words) const {
  matched_words.SetSorted(false);
  for (int i = 0; i < matched_.Count(); ++i) matched_words.Add(std::string(matched_.Text(i)));
  matched_words.SetSorted(true);
}

}  // namespace quillbox
