#include "engine/entry_forms.h"

#include "engine/engine.h"

namespace quillbox {

EntryForms::EntryForms(const EngineOptions& options) : rules_(options), lemmatizer_(LemmatizerFor(options)) {}

std::string EntryForms::Of(const std::string& written) const {
  const std::string first = written.substr(0, written.find('_'));
  if (!lemmatizer_ || first.find_first_of("*?") != first.npos) return written;
  const std::string base = rules_.Fold(lemmatizer_->GetStem(rules_.Fold(first)));
  return base.empty() ? written : base + written.substr(first.size());
}

}  // namespace quillbox
