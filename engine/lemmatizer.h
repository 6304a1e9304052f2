#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "platform/base/object.h"

namespace quillbox {

class TMainDictionary;

// The file of the user's own exceptions from these rules ("English"), whether it is there or not.
std::string ExceptionsOfStemming(const std::string& language);

// Reduces a word to its base form: first by a list of exceptions, then by two
// passes of ending rules whose results a word list must know. A small word that is
// joined to it by an apostrophe is left out: l'école is école.
class TLemmatizer : public TObject {
 public:
  // `name` is the full name of a rule file (Proof\English.lem). Raises EFOpenError
  // when it cannot be read. A word list that it names and that is missing is no
  // error: see Loaded() and Messages().
  explicit TLemmatizer(const std::string& name);
  ~TLemmatizer() override;

  // The base form. What a rule made comes back in upper case, an exception as it is
  // written in its file, an unknown word as it was passed. With KeepCase the base
  // form takes the case of its word: studies, study; Studies, Study; STUDIES, STUDY.
  std::string GetStem(const std::string& word);
  // The same with the word's letter case kept, for showing it.
  std::string GetStemCase(const std::string& word);

  // Whether the spelling dictionary of the language has the word. SEE has no base form in French, though the rules
  // make SE of it. True without a dictionary.
  bool Knows(const std::string& word);

  // Set it when the count tells upper from lower case.
  bool KeepCase = false;

  // How the last GetStem ended: 0 (a base word, or no rules), 100 (an exception),
  // n (rule n of the last pass), -1 (no rule fitted).
  int Status() const { return status_; }
  bool Loaded() const { return loaded_; }
  int Language() const;  // of its word lists, as dictionaries number them; 0 without any
  const std::vector<std::string>& Messages() const { return messages_; }  // "File x not found"

 private:
  struct SuffixRule {
    std::string ending;
    std::string replacement;
  };
  struct SuffixRules {
    std::vector<SuffixRule> rules;
    std::array<std::vector<int>, 256> by_letter;  // those whose ending a word's last letter allows
  };
  void AddRule(std::string_view line, SuffixRules& rules);
  void AddException(std::string_view line);
  void LoadWords(const std::string& name, std::unique_ptr<TMainDictionary>& words);
  static bool Contains(TMainDictionary& words, const std::string& word);
  std::string ApplySuffixRules(const std::string& word, const SuffixRules& rules);
  std::size_t ElisionBefore(const std::string& word) const;  // its length, or 0

  std::unordered_map<std::string, std::string> exceptions_;  // by the word in lower case
  std::unordered_set<std::string> elisions_;                 // "l'", in lower case
  SuffixRules suffix_rules_[2];
  std::unique_ptr<TMainDictionary> base_words_;               // words that are base forms already
  std::unique_ptr<TMainDictionary> valid_words_;              // what a rule's result must be
  std::optional<std::unique_ptr<TMainDictionary>> spelling_;  // looked for when it is first asked
  int status_ = 0;
  bool loaded_ = true;
  std::vector<std::string> messages_;
};

}  // namespace quillbox
