#include "tools/language_source.h"

#include <algorithm>
#include <sstream>
#include <unordered_map>

#include "engine/lemmatizer_rules.h"
#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

bool AddForms(const std::string& line, std::vector<std::string>& rules) {
  const size_t colon = line.find(": ");
  if (colon == line.npos) {
    rules.push_back(line);
    return line.find('=') != line.npos;
  }
  std::istringstream forms(line.substr(colon + 2));
  for (std::string form; forms >> form;) rules.push_back(form + "=" + line.substr(0, colon));
  return true;
}

class Selector {
 public:
  Selector(const LanguageSource& source, std::string_view dictionary) : source_(source) {
    std::istringstream lines{std::string(dictionary)};
    for (std::string line; std::getline(lines, line);) {
      const std::string word = Utf8ToAnsi(line);
      // Single letters would make words of "as" and "us"; what the code page lacks is foreign.
      if (word.size() < 2 || word.find('?') != word.npos) continue;
      if (word.size() == 2 && IsCharUpper(word[0])) continue;  // abbreviations
      if (word.ends_with("'s")) {
        singular_nouns_.insert(word.substr(0, word.size() - 2));
      } else if (const std::string lower = AnsiLowerCase(word); lower == word) {
        entries_[word].common = true;
      } else {
        entries_[lower].name = word;
      }
    }
    for (const std::string& word : source.base_forms) {
      if (word[0] != '*') entries_[word].common = true;
    }
  }

  std::vector<std::string> Select() {
    std::vector<std::string> result;
    for (const auto& [word, entry] : entries_) IsBaseForm(word);
    for (const auto& [word, entry] : entries_) {
      if (entry.answer == Answer::Base) result.push_back(word);
    }
    std::ranges::sort(result);
    return result;
  }

 private:
  enum class Answer { Unknown, Asked, Base, Inflected };
  struct Entry {
    bool common = false;  // stands in lower case
    std::string name;     // with its capital, when it stands so
    Answer answer = Answer::Unknown;
  };

  bool IsBaseForm(const std::string& word) {
    Entry& entry = entries_.at(word);
    if (entry.answer == Answer::Unknown) {
      entry.answer = Answer::Asked;  // a circle of rules ends here
      entry.answer = FindBaseForm(word, entry) ? Answer::Inflected : Answer::Base;
    }
    return entry.answer != Answer::Inflected;
  }

  bool FindBaseForm(const std::string& word, const Entry& entry) {
    if (source_.base_forms.contains(word)) return false;
    const bool inflected = Matches(source_.inflected_forms, word);
    if (!inflected && (singular_nouns_.contains(word) || Matches(source_.base_forms, word))) return false;
    if (!entry.common && singular_nouns_.contains(entry.name)) {
      // Still a plural: a name such as "Woods".
      return word.ends_with('s') && IsCommonBaseForm(word.substr(0, word.size() - 1));
    }
    bool found = false;
    for (const std::string& candidate : Candidates(word)) {
      const auto place = entries_.find(candidate);
      if (place == entries_.end() || !IsBaseForm(candidate)) continue;
      if (place->second.common || !entry.common) found = true;
      // "Waite" must not catch "waiting".
      else place->second.answer = Answer::Inflected;
    }
    return found;
  }

  std::vector<std::string> Candidates(const std::string& word) const {
    std::vector<std::string> result;
    for (const std::string& rule : source_.selecting_rules) {
      std::string ending, replacement;
      if (!SplitRuleLine(rule, ending, replacement) || !word.ends_with(ending)) continue;
      const std::string candidate = word.substr(0, word.size() - ending.size()) + replacement;
      result.push_back(candidate);
      const size_t length = candidate.size();
      if (length > 1 && candidate[length - 1] == candidate[length - 2]) {
        result.push_back(candidate.substr(0, length - 1));
      }
    }
    return result;
  }

  bool IsCommonBaseForm(const std::string& word) {
    const auto entry = entries_.find(word);
    return entry != entries_.end() && entry->second.common && IsBaseForm(word);
  }

  static bool Matches(const std::unordered_set<std::string>& patterns, const std::string& word) {
    if (patterns.contains(word)) return true;
    for (size_t i = 0; i < word.size(); ++i) {
      if (patterns.contains("*" + word.substr(i))) return true;
    }
    return false;
  }

  const LanguageSource& source_;
  std::unordered_map<std::string, Entry> entries_;
  std::unordered_set<std::string> singular_nouns_;
};

}  // namespace

LanguageSource ParseLanguageSource(std::string_view text) {
  LanguageSource source;
  std::istringstream lines{std::string(text)};
  std::string section;
  int number = 0;
  const auto fail = [&](const std::string& line) {
    throw Exception("Line " + IntToStr(number) + " is not understood: " + line);
  };
  for (std::string line; std::getline(lines, line);) {
    ++number;
    line = Utf8ToAnsi(line);
    while (!line.empty() && (line.back() == ' ' || line.back() == '\r')) line.pop_back();
    if (line.empty() || line[0] == '#') continue;
    if (line[0] == '[') {
      section = line;
    } else if (section == "[Exceptions]") {
      if (!AddForms(line, source.exceptions)) fail(line);
    } else if (section == "[Rules]" || section == "[Verb rules]") {
      if (!AddForms(line, source.rules)) fail(line);
      if (section == "[Rules]") AddForms(line, source.selecting_rules);
    } else if (section == "[Base forms]" || section == "[Inflected forms]") {
      std::istringstream words(line);
      for (std::string word; words >> word;) {
        (section == "[Base forms]" ? source.base_forms : source.inflected_forms).insert(word);
      }
    } else {
      fail(line);
    }
  }
  return source;
}

std::string MakeRuleFile(const LanguageSource& source, const std::string& word_list) {
  std::string file;
  int index = 0;
  const auto add = [&](const std::string& heading, const std::vector<std::string>& lines) {
    file += ScrambleRuleLine(heading, index++) + "\r\n";
    for (const std::string& line : lines) file += ScrambleRuleLine(line, index++) + "\r\n";
  };
  add("[Exceptions]", source.exceptions);
  add("[Rules]", source.rules);
  add("[Second rules]", {});
  add("[Base words]", {word_list});
  add("[Valid words]", {word_list});
  return file;
}

std::vector<std::string> SelectBaseForms(const LanguageSource& source, std::string_view dictionary) {
  return Selector(source, dictionary).Select();
}

}  // namespace quillbox
