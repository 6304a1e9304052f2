#include "dictionaries/typed_words.h"

#include <algorithm>

#include "engine/entry_forms.h"
#include "engine/text_functions.h"
#include "engine/tokenizer.h"
#include "platform/base/counted.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"
#include "study/words/category_tree.h"

namespace quillbox {
namespace {

void ConfirmSigns(const std::vector<std::string>& changes) {
  if (!changes.empty() &&
      !ConfirmYesNo(
          Format("Words of the texts have letters, digits and the valid characters of the options, so these "
                 "would be stored without their other signs: %s.\r\n\r\nDo you want this?",
                 {SomeOf(changes)})))
    throw EAbort();
}

}  // namespace

TypedWords ReadTypedWords(std::string_view text, const EngineOptions& options, std::string_view counted) {
  std::string typed = LinesAsEntries(text);
  for (const char sign : {',', ';'})
    if (options.ValidChar2.find(sign) == std::string::npos) std::replace(typed.begin(), typed.end(), sign, ' ');
  TStringList words, known;
  SplitOnBlanks(typed, words);
  SplitOnBlanks(counted, known);
  const WordRules rules(options);
  const EntryForms forms(options);
  TypedWords result;
  std::vector<std::string> changes, based, foreign;
  for (int i = 0; i < words.GetCount(); ++i) {
    std::string entry = study::CleanWord(words.Text(i), options);
    if (entry != rules.Fold(words.Text(i)))
      changes.push_back(Format("\"%s\" as %s", {words.Text(i), entry.empty() ? "nothing" : entry}));
    if (const std::string base = forms.Of(entry); base != entry && known.IndexOf(words.Text(i)) < 0) {
      if (forms.IsOfLanguage(entry)) {
        based.push_back(base + " for " + entry);
        entry = base;
      } else {
        foreign.push_back(EntryForms::ExceptionFor(entry));
      }
    }
    if (!entry.empty()) result.entries += (result.entries.empty() ? "" : " ") + entry;
  }
  ConfirmSigns(changes);
  if (!based.empty()) result.note = "With stemming, stored as " + SomeOf(based);
  if (!foreign.empty())
    result.note += (result.note.empty() ? "" : ". ") + Format("To be found with stemming: write %s into %s.lex",
                                                              {SomeOf(foreign), options.StemmingList});
  return result;
}

}  // namespace quillbox
