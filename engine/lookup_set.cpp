#include "engine/lookup_set.h"

#include <algorithm>

#include "engine/text_functions.h"
#include "platform/base/collation.h"

namespace quillbox {

MatchCode WildcardMatchCode(std::string_view pattern, std::string_view text) {
  std::size_t p = 0, t = 0;
  while (p < pattern.size()) {
    if (t >= text.size())
      return pattern[p] == '*' && p + 1 == pattern.size() ? MatchCode::Match : MatchCode::TextShorter;
    if (pattern[p] == '*') {
      // A "?" after it takes one character, but as the last one it is a plain character.
      for (; p < pattern.size(); ++p) {
        if (pattern[p] == '*') continue;
        if (pattern[p] != '?' || p + 1 == pattern.size() || t >= text.size()) break;
        ++t;
      }
      if (t >= text.size()) return MatchCode::TextShorter;
      if (p == pattern.size()) return MatchCode::Match;
      t = text.find(pattern[p], t);
      if (t == text.npos) return MatchCode::TextShorter;
    } else if (pattern[p] != '?' && pattern[p] != text[t]) {
      return MatchCode::Different;
    }
    ++p;
    ++t;
  }
  return t < text.size() ? MatchCode::TextLonger : MatchCode::Match;
}

void LookupSet::Build(const TS_StringList& sorted_entries, const BaseOf& base_of) {
  entries_ = &sorted_entries;
  for (auto& patterns : patterns_) patterns.clear();
  for (auto& places : phrases_from_) places.clear();
  phrases_.clear();
  heads_.clear();
  other_forms_.clear();

  for (int i = 0; i < sorted_entries.GetCount(); ++i) {
    const std::string& entry = sorted_entries.Text(i);
    if (entry.empty() || (i > 0 && entry == sorted_entries.Text(i - 1)))
      continue;  // the first of equal ones answers
    if (entry.find_first_of("*?") != entry.npos) patterns_[static_cast<unsigned char>(entry[0])].push_back(i);
    const std::size_t joint = entry.find('_');
    const std::string head = entry.substr(0, joint);
    WordMatch* form = nullptr;
    if (base_of && head.find_first_of("*?") == head.npos)
      if (const std::string base = base_of(head); base != head) form = &other_forms_[base];
    if (joint == entry.npos && form && form->entry < 0) form->entry = i;
    if (joint == entry.npos || HasEmptyWord(entry)) continue;
    if (form) form->phrases.push_back(static_cast<int>(phrases_.size()));
    PhraseEntry phrase{i, head, {}};
    constexpr std::size_t kMostParts = 255;
    for (std::size_t at = joint + 1; at < entry.size() && phrase.rest.size() < kMostParts;) {
      const std::size_t end = std::min(entry.find('_', at), entry.size());
      phrase.rest.push_back(entry.substr(at, end - at));
      at = end + 1;
    }
    phrases_from_[static_cast<unsigned char>(entry[0])].push_back(static_cast<int>(phrases_.size()));
    phrases_.push_back(std::move(phrase));
  }
  for (auto& patterns : patterns_) std::reverse(patterns.begin(), patterns.end());
  for (const PhraseEntry& phrase : phrases_) heads_.insert(phrase.head);
  for (const PhraseEntry& phrase : phrases_)
    if (phrase.head.find('*') != phrase.head.npos) heads_.clear();
}

LookupSet::WordMatch LookupSet::LookUp(const std::string& word, const std::string& base) const {
  WordMatch match;
  if (!entries_ || word.empty()) return match;
  const bool stemmed = base != word;
  const auto forms = other_forms_.find(base);
  match.entry = entries_->IndexOfText(word);
  if (match.entry < 0 && stemmed) match.entry = entries_->IndexOfText(base);
  if (match.entry < 0 && forms != other_forms_.end()) match.entry = forms->second.entry;
  if (match.entry < 0) match.entry = FindPattern(base);
  if (match.entry < 0 && stemmed) match.entry = FindPattern(word);

  if (phrases_.empty()) return match;
  if (stemmed) FindPhrases(word, Heads::Plain, match.phrases);
  FindPhrases(base, Heads::All, match.phrases);
  if (forms != other_forms_.end())
    match.phrases.insert(match.phrases.end(), forms->second.phrases.begin(), forms->second.phrases.end());
  if (stemmed) FindPhrases(word, Heads::All, match.phrases);
  return match;
}

int LookupSet::FindPattern(std::string_view word) const {
  for (const int pattern : patterns_[static_cast<unsigned char>(word[0])])
    if (WildcardMatch(entries_->Text(pattern), word)) return pattern;
  return -1;
}

// Phrases are tried from the place where the word would stand among them, so a
// pattern in a head finds little: COLO?R_SCHEME stands before every COLOUR.
void LookupSet::FindPhrases(const std::string& word, Heads heads, std::vector<int>& phrases) const {
  if (!heads_.empty() && !heads_.contains(word)) return;
  const std::vector<int>& places = phrases_from_[static_cast<unsigned char>(word[0])];
  auto place = places.begin();
  if (const std::string& first = entries_->Text(phrases_[0].entry); first[0] != '*' && first[0] != '?') {
    place = std::partition_point(places.begin(), places.end(), [&](int p) {
      return AnsiCompareStr(entries_->Text(phrases_[p].entry), word) < 0;
    });
  }
  for (; place != places.end(); ++place)
    if (const std::string& head = phrases_[*place].head;
        heads == Heads::Plain ? head == word : WildcardMatch(head, word))
      phrases.push_back(*place);
}

int LookupSet::MatchPhrase(const std::vector<int>& phrases, std::span<const TextWord> following,
                           const WordTable& words, int& phrase_length) const {
  for (const int place : phrases) {
    const PhraseEntry& phrase = phrases_[place];
    const std::size_t count = phrase.rest.size();
    if (count > following.size()) continue;
    std::size_t i = 0;
    while (i < count && following[i].length > 0 && WildcardMatch(phrase.rest[i], words.Text(following[i].form)))
      ++i;
    if (i < count) continue;
    phrase_length = static_cast<int>(count) + 1;
    return phrase.entry;
  }
  return -1;
}

}  // namespace quillbox
