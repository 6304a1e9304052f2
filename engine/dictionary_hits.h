#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/text_words.h"
#include "engine/word_meanings.h"

namespace quillbox {

class Engine;

// Tells where the entries of the dictionary stand in a text: exactly where a count finds them,
// with its base forms, patterns, phrases, exclusions and brackets.
class DictionaryHits {
 public:
  explicit DictionaryHits(const Engine& counted);  // which outlives it
  ~DictionaryHits();

  struct Hit {
    int position, length;
    std::string category;  // the first, when it counts for several
    std::string entry;     // that is found there; the category, if it is by its name
  };
  // A bracket that the earlier texts of the case leave open reaches into this one.
  std::vector<Hit> Find(const Passages& text, std::string_view earlier_texts = {});

 private:
  WordRules rules_;
  WordTable words_;
  std::unique_ptr<TLemmatizer> lemmatizer_;
  WordMeanings meanings_;
  TextReader reader_;
};

}  // namespace quillbox
