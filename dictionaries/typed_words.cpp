#include "dictionaries/typed_words.h"

#include <algorithm>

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

std::string ReadTypedWords(std::string_view text, const EngineOptions& options) {
  std::string typed = LinesAsEntries(text);
  for (const char sign : {',', ';'})
    if (options.ValidChar2.find(sign) == std::string::npos) std::replace(typed.begin(), typed.end(), sign, ' ');
  TStringList words;
  SplitOnBlanks(typed, words);
  const WordRules rules(options);
  std::string entries;
  std::vector<std::string> changes;
  for (int i = 0; i < words.GetCount(); ++i) {
    const std::string entry = study::CleanWord(words.Text(i), options);
    if (entry != rules.Fold(words.Text(i)))
      changes.push_back(Format("\"%s\" as %s", {words.Text(i), entry.empty() ? "nothing" : entry}));
    if (!entry.empty()) entries += (entries.empty() ? "" : " ") + entry;
  }
  ConfirmSigns(changes);
  return entries;
}

}  // namespace quillbox
