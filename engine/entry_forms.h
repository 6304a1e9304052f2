#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/lemmatizer.h"
#include "engine/options.h"
#include "engine/tokenizer.h"
#include "spell/main_dictionary.h"

namespace quillbox {

// With stemming, a count looks for the base form of a word, and for a phrase by that of its first
// one. This turns what is written in a text into the entry that finds it.
class EntryForms {
 public:
  explicit EntryForms(const EngineOptions& options);
  // SHOPS_CLOSE_EARLY: SHOP_CLOSE_EARLY. Patterns and all without stemming stay as they are.
  std::string Of(const std::string& written) const;
  // False for a word of another language, whose base form is another word: SEE becomes SE by the rules of French.
  // The spelling dictionary of the language tells, if there is one.
  bool IsOfLanguage(const std::string& written) const;
  // The exception of stemming that lets such a word count as it is written: "see=SEE".
  static std::string ExceptionFor(const std::string& entry);

 private:
  const WordRules rules_;
  const std::unique_ptr<TLemmatizer> lemmatizer_;
  mutable std::optional<std::unique_ptr<TMainDictionary>> dictionary_;  // read when it is first asked for
};

}  // namespace quillbox
