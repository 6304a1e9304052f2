#include "tools/base_forms.h"

#include <algorithm>
#include <map>
#include <sstream>

#include "engine/lemmatizer_rules.h"
#include "platform/base/ansi.h"

namespace quillbox {

BaseForms::Rules::Rules(const std::vector<std::string>& lines) {
  int place = 0;
  for (const std::string& line : lines) {
    std::string ending, replacement;
    if (!SplitRuleLine(line, ending, replacement) || ending.empty()) continue;
    longest_ = std::max(longest_, ending.size());
    by_ending_[ending].push_back({place++, replacement});
  }
}

std::vector<std::string> BaseForms::Rules::Apply(const std::string& word) const {
  std::map<int, std::string> candidates;  // by the place of their rule
  for (size_t length = 1; length <= std::min(longest_, word.size()); ++length) {
    const size_t stem = word.size() - length;
    const auto rules = by_ending_.find(word.substr(stem));
    if (rules == by_ending_.end()) continue;
    for (const Rule& rule : rules->second) candidates[rule.place] = word.substr(0, stem) + rule.replacement;
  }
  std::vector<std::string> result;
  for (const auto& [place, candidate] : candidates) {
    result.push_back(candidate);
    const size_t length = candidate.size();
    if (length > 1 && candidate[length - 1] == candidate[length - 2]) {
      result.push_back(candidate.substr(0, length - 1));  // runn, run
    }
  }
  return result;
}

BaseForms::BaseForms(const LanguageSource& source, std::string_view dictionary)
    : source_(source), selecting_rules_(source.selecting_rules) {
  AddDictionary(dictionary);
  for (const std::string& word : source.base_forms) {
    if (word[0] != '*') entries_[word].common = true;
  }
  for (const auto& [word, entry] : entries_) IsBaseForm(word);
}

void BaseForms::AddDictionary(std::string_view dictionary) {
  std::istringstream lines{std::string(dictionary)};
  for (std::string line; std::getline(lines, line);) {
    const std::string word = Utf8ToAnsi(line);
    // Single letters would make words of "as" and "us"; what the code page lacks is foreign.
    if (word.size() < 2 || word.find('?') != word.npos) continue;
    if (word.size() == 2 && IsCharUpper(word[0])) continue;  // abbreviations
    const std::string lower = AnsiLowerCase(word);
    if (source_.no_base_forms.contains(lower)) continue;
    if (word.ends_with("'s")) {
      singular_nouns_.insert(word.substr(0, word.size() - 2));
    } else if (lower == word) {
      entries_[word].common = true;
    } else {
      entries_[lower].name = word;
    }
  }
}

bool BaseForms::IsBaseForm(const std::string& word) {
  Entry& entry = entries_.at(word);
  if (entry.answer == Answer::Unknown) {
    entry.answer = Answer::Asked;  // a circle of rules ends here
    entry.base = FindBaseForm(word, entry);
    entry.answer = entry.base.empty() ? Answer::Base : Answer::Inflected;
  }
  return entry.answer != Answer::Inflected;
}

std::string BaseForms::FindBaseForm(const std::string& word, const Entry& entry) {
  if (source_.base_forms.contains(word)) return {};
  const bool inflected = Matches(source_.no_base_forms, word);
  if (!inflected && (singular_nouns_.contains(word) || Matches(source_.base_forms, word))) return {};
  if (!entry.common && singular_nouns_.contains(entry.name)) {
    // Still a plural: a name such as "Woods".
    const std::string singular = word.substr(0, word.size() - 1);
    const auto place = entries_.find(singular);
    const bool plural =
        word.back() == 's' && place != entries_.end() && place->second.common && IsBaseForm(singular);
    return plural ? singular : std::string();
  }
  std::string base;
  for (const std::string& candidate : selecting_rules_.Apply(word)) {
    const auto place = entries_.find(candidate);
    if (place == entries_.end() || !IsBaseForm(candidate)) continue;
    if (!place->second.common && entry.common) {
      place->second.answer = Answer::Inflected;  // "Waite" must not catch "waiting"
    } else if (base.empty() || (source_.both_genders.contains(candidate) && word != base + "s")) {
      base = candidate;
    }
  }
  return base;
}

bool BaseForms::Matches(const std::unordered_set<std::string>& patterns, const std::string& word) {
  if (patterns.contains(word)) return true;
  for (size_t i = 0; i < word.size(); ++i) {
    if (patterns.contains("*" + word.substr(i))) return true;
  }
  return false;
}

std::vector<std::string> BaseForms::Words() const {
  std::vector<std::string> result;
  for (const auto& [word, entry] : entries_) {
    if (entry.answer == Answer::Base) result.push_back(word);
  }
  std::ranges::sort(result);
  return result;
}

std::vector<std::string> BaseForms::Exceptions() const {
  const Rules rules(source_.rules);
  std::vector<std::string> result;
  for (const auto& [word, entry] : entries_) {
    if (entry.answer != Answer::Inflected || entry.base.empty()) continue;
    // A list of singulars lacks the plurals of its feminines.
    for (const std::string& form : {word, word + "s"}) {
      if (form != word && entries_.contains(form)) continue;
      for (const std::string& candidate : rules.Apply(form)) {
        const auto place = entries_.find(candidate);
        if (place == entries_.end() || place->second.answer != Answer::Base) continue;
        if (candidate != entry.base) result.push_back(form + "=" + AnsiUpperCase(entry.base));
        break;
      }
    }
  }
  std::ranges::sort(result);
  return result;
}

}  // namespace quillbox
