#include "engine/entry_forms.h"

#include "engine/engine.h"
#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "spell/words/word_list.h"

namespace quillbox {
namespace {

std::unique_ptr<TMainDictionary> DictionaryOf(int language) {
  if (language == 0) return nullptr;
  for (const std::string& name : FindResources("Proof", "*.adm")) {
    auto dictionary = std::make_unique<TMainDictionary>();
    dictionary->LoadFromFile(ResourceFile("Proof/" + name));
    if (spelling::PrimaryLanguage(dictionary->Language()) == spelling::PrimaryLanguage(language)) return dictionary;
  }
  return nullptr;
}

std::string FirstWord(const std::string& entry) { return entry.substr(0, entry.find('_')); }

}  // namespace

EntryForms::EntryForms(const EngineOptions& options) : rules_(options), lemmatizer_(LemmatizerFor(options)) {}

std::string EntryForms::Of(const std::string& written) const {
  const std::string first = FirstWord(written);
  if (!lemmatizer_ || first.find_first_of("*?") != first.npos) return written;
  const std::string base = rules_.Fold(lemmatizer_->GetStem(rules_.Fold(first)));
  return base.empty() ? written : base + written.substr(first.size());
}

bool EntryForms::IsOfLanguage(const std::string& written) const {
  if (!dictionary_) dictionary_.emplace(DictionaryOf(lemmatizer_ ? lemmatizer_->Language() : 0));
  const std::string first = FirstWord(written), lower = AnsiLowerCase(first);
  return !*dictionary_ || (*dictionary_)->WordExists(lower) || (*dictionary_)->WordExists(first);
}

std::string EntryForms::ExceptionFor(const std::string& entry) {
  return AnsiLowerCase(FirstWord(entry)) + "=" + FirstWord(entry);
}

}  // namespace quillbox
