#include "study/words/dictionary_slips.h"

#include <unordered_set>

#include "engine/entry_forms.h"
#include "engine/lookup_set.h"
#include "engine/tokenizer.h"
#include "platform/base/ansi.h"
#include "platform/base/counted.h"
#include "study/words/category_tree.h"

namespace quillbox::study {

using namespace outline;

namespace {

constexpr std::pair<Slip, const char*> kAdvice[] = {
    {Slip::NoWeightAtAll,
     "No word has a weight, or none is ticked. Write the weight behind each word, as in HOUSE (1)."},
    {Slip::CategoryIsExcluded,
     "The exclusion list holds the names of these categories. Take them off it, or rename the categories: "},
    {Slip::WordIsExcluded,
     "The exclusion list holds these words, or the first word of the phrase. Take it off the list: "},
    {Slip::NoWordOfTexts,
     "No word of a text is written like these. Join the words of a phrase by \"_\", as in NEW_YORK, also those "
     "with a "
     "sign between them: R_D for R&D. Begin a pattern with a letter, and a phrase with a whole word. Digits count "
     "with \"Accept numeric characters\": "},
    {Slip::NoWeight,
     "These have no weight, so they are taken for categories. If they are words, write it behind them, as in "
     "HOUSE (1): "},
    {Slip::NoBaseForm,
     "With stemming, a word and the first one of a phrase are looked for in their base form. Write SHOP for "
     "SHOPS: "},
};

// A letter that the code page lacks is told of when the file is read.
bool IsWrittenLikeText(const WordRules& rules, const std::string& entry) {
  const size_t pattern = entry.find_first_of("*?"), joint = entry.find('_');
  if (pattern == 0 || (joint != entry.npos && pattern < joint)) return false;
  bool begins = true;
  for (const char c : entry) {
    const bool any = c == '*' || c == '?' || c == '_' || c == kStandInOfTexts;
    if (!any && !(begins ? rules.StartsWord(c) : rules.IsWordChar(c))) return false;
    begins = c == '_';
  }
  return true;
}

class SlipFinder {
 public:
  SlipFinder(const Options& options, const Count& count)
      : rules_(options),
        forms_(options),
        entries_(count.WordCategoryList()),
        known_(entries_),
        excluded_(count.ExclusionList()) {}

  void CheckWord(const TOutlineNodePlus& word) {
    const std::string name = NameOf(word), entry = rules_.Entry(name), found_by = rules_.Entry(forms_.Of(entry));
    if (IsExcluded(found_by.substr(0, found_by.find('_'))))
      slips.emplace(Slip::WordIsExcluded, name);
    else if (!IsWrittenLikeText(rules_, entry) && name != word.Parent()->GetText())  // as saved clusters have it
      slips.emplace(Slip::NoWordOfTexts, name);
    else if (entry != found_by && entries_.IndexOf(found_by) < 0 && known_.LookUp(found_by).entry < 0)
      slips.emplace(Slip::NoBaseForm, name);
  }

  void CheckCategories() {
    for (int i = 0; i < entries_.GetCount(); ++i)  // a word that stands for itself is excluded as a word
      if (const std::string& category = entries_.GetCategory(i);
          category != entries_.Text(i) && IsExcluded(category))
        slips.emplace(Slip::CategoryIsExcluded, category);
  }

  DictionarySlips slips;

 private:
  bool IsExcluded(const std::string& word) const { return excluded_.LookUp(word).entry >= 0; }

  const WordRules rules_;
  const EntryForms forms_;
  const TS_StringList& entries_;
  const LookupSet known_, excluded_;
};

}  // namespace

DictionarySlips FindSlips(TOutlineTree& dictionary, const Options& options, const Count& count) {
  SlipFinder finder(options, count);
  std::unordered_set<const TOutlineNodePlus*> have_words;
  const auto counts = [&](const TOutlineNodePlus& node) { return !options.CanSelect || node.GetChecked(); };
  ForEachNode(dictionary, [&](const TOutlineNodePlus& node) {
    if (!IsWord(node) || !counts(node)) return;
    have_words.insert(node.Parent());
    finder.CheckWord(node);
  });
  if (have_words.empty() && dictionary.LastNode()) return {{Slip::NoWeightAtAll, ""}};
  finder.CheckCategories();
  if (!options.ExcludeCName && options.IncludeLevel > 1) return finder.slips;  // all names count
  // A category that stands alone waits for its words. Among words, or with the signs of one, it is one itself.
  ForEachNode(dictionary, [&](const TOutlineNodePlus& node) {
    const std::string& text = node.GetText();
    if (node.GetLevel() > 1 && !node.HasChildren() && !IsWord(node) && counts(node) &&
        (have_words.contains(node.Parent()) || text.find_first_of("*?(") != text.npos))
      finder.slips.emplace(Slip::NoWeight, text);
  });
  return finder.slips;
}

std::string TextOf(const DictionarySlips& slips) {
  std::string text = "The dictionary has entries that count for nothing.";
  for (const auto& [slip, advice] : kAdvice) {
    std::vector<std::string> names;
    for (const auto& [kind, name] : slips)
      if (kind == slip) names.push_back(name);
    if (!names.empty()) text.append("\r\n\r\n").append(advice).append(SomeOf(names));
  }
  return text;
}

}  // namespace quillbox::study
