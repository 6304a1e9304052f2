#include "engine/lemmatizer.h"

#include <algorithm>

#include "engine/lemmatizer_rules.h"
#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/text_tools.h"
#include "spell/main_dictionary.h"
#include "spell/words/word_list.h"

namespace quillbox {
namespace {

// The case of `word` for its base form. The letters that both begin with stay as they are
// written (McDonald's, DVDs). A single capital letter tells nothing about those that follow.
std::string WithCaseOf(const std::string& word, const std::string& stem) {
  if (word.size() > 1 && AnsiUpperCase(word) == word) return AnsiUpperCase(stem);
  std::string result = AnsiLowerCase(stem);
  if (!word.empty() && !result.empty() && IsCharUpper(word[0])) result[0] = UpperChar(result[0]);
  for (size_t i = 0; i < std::min(word.size(), result.size()) && LowerChar(word[i]) == LowerChar(result[i]); ++i)
    result[i] = word[i];
  return result;
}

// A user's own exceptions lie in the program folder even when the rules beside
// them are installed ones.
std::string ExceptionFile(const std::string& rule_file) {
  const std::string beside = ChangeFileExt(rule_file, ".lex");
  return FileExists(beside) ? beside : ResourceFile("Proof\\" + ExtractFileName(beside));
}

std::unique_ptr<TMainDictionary> SpellingOf(int language) {
  if (language == 0) return nullptr;
  for (const std::string& name : FindResources("Proof", "*.adm")) {
    auto dictionary = std::make_unique<TMainDictionary>();
    dictionary->LoadFromFile(ResourceFile("Proof/" + name));
    if (spelling::PrimaryLanguage(dictionary->Language()) == spelling::PrimaryLanguage(language)) return dictionary;
  }
  return nullptr;
}

}  // namespace

std::string ExceptionsOfStemming(const std::string& language) {
  return ExceptionFile(ResourceFile("Proof\\" + language + ".lem"));
}

TLemmatizer::TLemmatizer(const std::string& name) {
  const std::string file = FileExists(name) ? name : ResourceFile(name);
  const LemmatizerRules rules = ParseLemmatizerRules(ReadFile(file));

  // The separate file comes first: an exception that is there already stays.
  const std::string exception_file = ExceptionFile(file);
  if (FileExists(exception_file)) {
    const std::string text = TextOfFile(ReadFile(exception_file));
    for (size_t begin = 0; begin < text.size();) {
      const size_t end = std::min(text.find_first_of("\r\n", begin), text.size());
      AddException(std::string_view(text).substr(begin, end - begin));
      begin = end + 1;
    }
  }
  for (const std::string& line : rules.sections[0]) AddException(line);
  for (int pass = 0; pass < 2; ++pass) {
    for (const std::string& line : rules.sections[1 + pass]) AddRule(line, suffix_rules_[pass]);
  }
  for (const std::string& line : rules.sections[3]) LoadWords(line, base_words_);
  for (const std::string& line : rules.sections[4]) LoadWords(line, valid_words_);
  for (const std::string& line : rules.sections[5]) elisions_.insert(AnsiLowerCase(line));
}

TLemmatizer::~TLemmatizer() = default;

int TLemmatizer::Language() const {
  for (const auto* words : {&valid_words_, &base_words_})
    if (*words && (*words)->Language() != 0) return (*words)->Language();
  return 0;
}

void TLemmatizer::AddException(std::string_view line) {
  std::string word, lemma;
  if (SplitRuleLine(line, word, lemma)) exceptions_.emplace(AnsiLowerCase(word), lemma);
}

void TLemmatizer::AddRule(std::string_view line, SuffixRules& rules) {
  SuffixRule rule;
  if (!SplitRuleLine(line, rule.ending, rule.replacement)) return;
  const int index = static_cast<int>(rules.rules.size());
  for (int letter = 0; letter < 256; ++letter) {
    if (rule.ending.empty() || static_cast<unsigned char>(rule.ending.back()) == letter) {
      rules.by_letter[letter].push_back(index);
    }
  }
  rules.rules.push_back(std::move(rule));
}

void TLemmatizer::LoadWords(const std::string& name, std::unique_ptr<TMainDictionary>& words) {
  std::string file = name;
  for (const std::string& place : {name, ResourceFile(name), ResourceFile("Proof\\" + name)}) {
    if (!FileExists(place)) continue;
    file = place;
    break;
  }
  if (!words) words = std::make_unique<TMainDictionary>();
  words->LoadFromFile(file);
  if (FileExists(file)) return;
  messages_.push_back("File " + name + " not found");
  loaded_ = false;
}

bool TLemmatizer::Contains(TMainDictionary& words, const std::string& word) {
  if (words.WordExists(word)) return true;
  const std::string lower = AnsiLowerCase(word);
  return lower != word && words.WordExists(lower);
}

std::string TLemmatizer::GetStem(const std::string& word) {
  status_ = 0;
  if (const auto exception = exceptions_.find(AnsiLowerCase(word)); exception != exceptions_.end()) {
    status_ = 100;
    return KeepCase ? WithCaseOf(word, exception->second) : exception->second;
  }
  if (base_words_ && Contains(*base_words_, word)) return word;
  if (const size_t elision = ElisionBefore(word)) return GetStem(word.substr(elision));
  std::string result = word;
  for (const auto& rules : suffix_rules_) {
    if (!rules.rules.empty()) result = ApplySuffixRules(result, rules);
  }
  return KeepCase && result != word ? WithCaseOf(word, result) : result;
}

bool TLemmatizer::Knows(const std::string& word) {
  if (!spelling_) spelling_ = SpellingOf(Language());
  return !*spelling_ || Contains(**spelling_, word.substr(ElisionBefore(word)));
}

size_t TLemmatizer::ElisionBefore(const std::string& word) const {
  const size_t length = elisions_.empty() ? 0 : word.find('\'') + 1;
  return length > 0 && length < word.size() && elisions_.contains(AnsiLowerCase(word.substr(0, length))) ? length
                                                                                                         : 0;
}

std::string TLemmatizer::ApplySuffixRules(const std::string& word, const SuffixRules& rules) {
  const std::string lower = AnsiLowerCase(word);
  status_ = -1;
  if (lower.empty()) return word;
  for (const int index : rules.by_letter[static_cast<unsigned char>(lower.back())]) {
    const SuffixRule& rule = rules.rules[index];
    if (!lower.ends_with(rule.ending)) continue;
    std::string candidate = lower.substr(0, lower.size() - rule.ending.size()) + rule.replacement;
    bool accepted = !valid_words_ || Contains(*valid_words_, candidate);
    const size_t length = candidate.size();
    if (!accepted && length > 1 && candidate[length - 1] == candidate[length - 2]) {
      candidate.pop_back();  // runn, run
      accepted = Contains(*valid_words_, candidate);
    }
    if (!accepted) continue;
    status_ = index + 1;
    return AnsiUpperCase(candidate);
  }
  return word;
}

std::string TLemmatizer::GetStemCase(const std::string& word) {
  if (AnsiUpperCase(word) == word) return GetStem(word);
  std::string result = AnsiLowerCase(GetStem(word));
  const bool lower_first = !word.empty() && word[0] >= 'a' && word[0] <= 'z';
  if (!lower_first && !result.empty()) result[0] = UpperCase(result.substr(0, 1))[0];
  return result;
}

}  // namespace quillbox
