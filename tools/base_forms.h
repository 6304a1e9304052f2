#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "tools/language_source.h"

namespace quillbox {

// Sorts all words of a language into base forms and others: a word is a form of
// another one when a rule leads it there.
class BaseForms {
 public:
  // `dictionary` is a list of words in UTF-8, one a line. In an English one "lens's"
  // tells that "lens" is a noun and no plural.
  BaseForms(const LanguageSource& source, std::string_view dictionary);

  std::vector<std::string> Words() const;  // sorted

  // Words that the first rule which fits would take to a wrong base form: "word=BASE".
  std::vector<std::string> Exceptions() const;

 private:
  class Rules {
   public:
    explicit Rules(const std::vector<std::string>& lines);
    std::vector<std::string> Apply(const std::string& word) const;  // every result, the best first

   private:
    struct Rule {
      int place;
      std::string replacement;
    };
    std::unordered_map<std::string, std::vector<Rule>> by_ending_;
    size_t longest_ = 0;
  };
  enum class Answer { Unknown, Asked, Base, Inflected };
  struct Entry {
    bool common = false;  // stands in lower case
    std::string name;     // with its capital, when it stands so
    Answer answer = Answer::Unknown;
    std::string base;  // of an inflected form
  };

  void AddDictionary(std::string_view dictionary);
  bool IsBaseForm(const std::string& word);
  std::string FindBaseForm(const std::string& word, const Entry& entry);
  static bool Matches(const std::unordered_set<std::string>& patterns, const std::string& word);

  const LanguageSource& source_;
  const Rules selecting_rules_;
  std::unordered_map<std::string, Entry> entries_;
  std::unordered_set<std::string> singular_nouns_;
};

}  // namespace quillbox
