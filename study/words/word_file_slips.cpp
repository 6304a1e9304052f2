#include "study/words/word_file_slips.h"

#include <unordered_set>

#include "engine/dictionary.h"
#include "engine/text_functions.h"
#include "engine/tokenizer.h"
#include "platform/base/ansi.h"
#include "platform/base/counted.h"
#include "platform/base/text_tools.h"
#include "study/words/category_tree.h"

namespace quillbox::study {

using namespace outline;

namespace {

constexpr std::pair<Slip, const char*> kAdvice[] = {
    {Slip::CategoryIsExcluded,
     "The exclusion list holds the names of these categories. Take them off it, or rename the categories."},
    {Slip::WordIsExcluded,
     "The exclusion list holds the word, or the first one of the phrase. Take it off the list."},
    {Slip::NoWordOfTexts,
     "No word of a text is written so. Each entry has a line of its own. Join the words of a phrase by \"_\", as "
     "in NEW_YORK, also those with a sign between them: R_D for R&D. Begin a pattern with a letter, and a phrase "
     "with a whole word. Digits count with \"Accept numeric characters\"."},
    {Slip::NoWeight, "Without a weight they are categories. If they are words, write it behind them: HOUSE (1)."},
    {Slip::NoBaseForm, "With stemming, words and the first ones of phrases need their base form: SHOP for SHOPS."},
    {Slip::ExcludesNothing, "With stemming, the exclusion list too needs base forms: SHOP for SHOPS."},
    {Slip::EmptyWord, "A phrase has one \"_\" between two words, and none before or behind them: HEALTH_CARE."},
    {Slip::HiddenPhrase,
     "Of phrases that begin alike, only the first in the alphabet counts: NEW_YORK in place of NEW_YORK_CITY. Take "
     "the shorter one away, or put both into one category."},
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
      : options_(options),
        rules_(options),
        forms_(options),
        entries_(count.WordCategoryList()),
        known_(entries_),
        excluded_(count.ExclusionList()),
        hits_(count.MakeDictionaryHits()) {}

  void CheckDictionary(TOutlineTree& tree) {
    std::unordered_set<const TOutlineNodePlus*> have_words;
    ForEachNode(tree, [&](const TOutlineNodePlus& node) {
      if (!IsWord(node) || !Counts(node)) return;
      have_words.insert(node.Parent());
      CheckWord(node);
    });
    for (int i = 0; i < entries_.GetCount(); ++i)  // a word that stands for itself is excluded as a word
      if (const std::string& category = entries_.GetCategory(i);
          category != entries_.Text(i) && Holds(excluded_, category))
        slips.emplace(Slip::CategoryIsExcluded, category);
    if (!options_.ExcludeCName && options_.IncludeLevel > 1) return;  // all names count
    // A category that stands alone waits for its words. Among words, or with the signs of one, it is one itself.
    ForEachNode(tree, [&](const TOutlineNodePlus& node) {
      const std::string& text = node.GetText();
      const bool like_word =
          have_words.empty() || have_words.contains(node.Parent()) || text.find_first_of("*?(") != text.npos;
      if (like_word && !node.HasChildren() && !IsWord(node) && Counts(node)) slips.emplace(Slip::NoWeight, text);
    });
  }

  void CheckExclusionList(TOutlineTree& tree, bool for_all_studies) {
    ForEachNode(tree, [&](const TOutlineNodePlus& node) {
      const std::string entry = rules_.Entry(node.GetText()), found_by = FoundBy(entry);
      if (HasEmptyWord(entry))
        slips.emplace(Slip::EmptyWord, node.GetText());
      else if (!for_all_studies && entry != found_by && !Holds(excluded_, found_by))
        slips.emplace(Slip::ExcludesNothing, node.GetText());
      else if (!for_all_studies && LooksLikeWords(entry) && !IsCategory(entry))
        slips.emplace(Slip::NoWordOfTexts, node.GetText());
    });
  }

  WordFileSlips slips;

 private:
  static bool Holds(const LookupSet& list, const std::string& word) { return list.LookUp(word).entry >= 0; }
  bool Counts(const TOutlineNodePlus& node) const { return !options_.CanSelect || node.GetChecked(); }
  bool IsCategory(const std::string& entry) const { return entries_.IndexOfCategory(entry) >= 0; }
  // But in a way in which none is written. Signs, numbers and remarks ("# mine") leave out nothing anyway.
  bool LooksLikeWords(const std::string& entry) const {
    const std::string word(Trimmed(entry, " '-"));
    return !word.empty() && (IsCharAlpha(word[0]) || word[0] == '*') && !IsWrittenLikeText(rules_, word);
  }
  // Another one counts where it stands, for something else.
  bool IsHidden(const std::string& phrase) const {
    const int place = entries_.IndexOf(phrase);
    if (place < 0 || phrase.find('_') == phrase.npos || phrase.find_first_of("*?") != phrase.npos) return false;
    const auto hits = hits_->Find(ReplaceText(phrase, "_", " "));
    return !hits.empty() && hits[0].category != entries_.GetCategory(place);
  }
  std::string FoundBy(const std::string& entry) const { return rules_.Entry(forms_.Of(entry)); }

  void CheckWord(const TOutlineNodePlus& word) {
    const std::string name = NameOf(word), entry = rules_.Entry(name), found_by = FoundBy(entry);
    if (HasEmptyWord(entry))
      slips.emplace(Slip::EmptyWord, name);
    else if (Holds(excluded_, found_by.substr(0, found_by.find('_'))))
      slips.emplace(Slip::WordIsExcluded, name);
    else if (!IsWrittenLikeText(rules_, entry) && name != word.Parent()->GetText())  // as saved clusters have it
      slips.emplace(Slip::NoWordOfTexts, name);
    else if (entry != found_by && entries_.IndexOf(found_by) < 0 && !Holds(known_, found_by))
      slips.emplace(Slip::NoBaseForm, name);
    else if (IsHidden(entry))
      slips.emplace(Slip::HiddenPhrase, name);
  }

  const Options& options_;
  const WordRules rules_;
  const EntryForms forms_;
  const TS_StringList& entries_;
  const LookupSet known_, excluded_;
  const std::unique_ptr<DictionaryHits> hits_;
};

}  // namespace

WordFileSlips FindSlips(WordFile& dictionary, WordFile& exclusion_list, const Options& options,
                        const Count& count) {
  if (!options.SubstitutionActive && !options.ExclusionActive) return {};
  SlipFinder finder(options, count);
  if (options.SubstitutionActive) finder.CheckDictionary(dictionary.Tree());
  if (options.ExclusionActive)  // one that serves all studies has words of several languages
    finder.CheckExclusionList(exclusion_list.Tree(), exclusion_list.Name() == DefaultExclusionList());
  return finder.slips;
}

MendedSlips::MendedSlips(TOutlineTree& dictionary, WordFile& exclusion_list, const Options& options)
    : rules_(options), forms_(options) {
  ForEachNode(dictionary, [&](const TOutlineNodePlus& node) {
    if (IsWord(node)) {
      words_.insert(NameOf(node));
    } else {  // as results name it, and as its file does
      std::string path = PathOf(node);
      std::replace(path.begin(), path.end(), '\\', '/');
      for (const std::string& name : {NameOf(node), path}) categories_.insert({name, rules_.Fold(name)});
    }
  });
  ForEachNode(exclusion_list.Tree(),
              [&](const TOutlineNodePlus& node) { exclusion_words_.insert(node.GetText()); });
  EngineOptions reading = options;
  reading.ExclusionActive = true;
  reading.ExclusionWords = exclusion_list.Lines();
  LoadExclusionList(reading, excluded_);
  is_excluded_.Build(excluded_);
}

bool MendedSlips::IsExcluded(const std::string& entry) const { return is_excluded_.LookUp(entry).entry >= 0; }

bool MendedSlips::Contains(Slip slip, const std::string& entry) const {
  switch (slip) {
    case Slip::CategoryIsExcluded: return !categories_.contains(entry) || !IsExcluded(entry);
    case Slip::NoWeight: return !categories_.contains(entry);
    case Slip::ExcludesNothing: return !exclusion_words_.contains(entry);
    case Slip::NoWordOfTexts:
    case Slip::EmptyWord: return !words_.contains(entry) && !exclusion_words_.contains(entry);
    case Slip::WordIsExcluded:
      if (const std::string found_by = rules_.Entry(forms_.Of(rules_.Entry(entry)));
          !IsExcluded(found_by.substr(0, found_by.find('_'))))
        return true;
      [[fallthrough]];
    default: return !words_.contains(entry);
  }
}

std::string TextOf(const WordFileSlips& slips) {
  constexpr size_t kMost = 60;  // they are named once, so she must find them here
  if (slips.empty()) return {};
  std::string text = "Some entries of the word lists have no effect as they are written.";
  for (const auto& [slip, advice] : kAdvice) {
    std::vector<std::string> names;
    for (const auto& [kind, name] : slips)
      if (kind == slip) names.push_back(name);
    if (!names.empty()) text.append("\r\n\r\n").append(SomeOf(names, kMost)).append("\r\n").append(advice);
  }
  return text;
}

}  // namespace quillbox::study
