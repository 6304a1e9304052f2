#include "study/words/word_file_slips.h"

#include <compare>
#include <map>
#include <set>
#include <unordered_set>
#include <vector>

#include "engine/tokenizer.h"
#include "platform/base/ansi.h"
#include "platform/base/counted.h"
#include "platform/base/text_tools.h"
#include "study/words/category_tree.h"
#include "study/words/counted_entries.h"
#include "study/words/elided_words.h"

namespace quillbox::study {

using namespace outline;

namespace {

// Entries of the dictionary that count for nothing as they are written, and words of the exclusion list that leave
// nothing out.
enum class Slip { CategoryIsExcluded, WordIsExcluded, HiddenEntry, NoWeight, NoWordOfTexts };
constexpr const char* kAdvice[] = {
    "The exclusion list holds the names of these categories. Take them off it, or rename the categories.",
    "They are on the exclusion list and do not count, nor do phrases that begin with one.",
    "The entry in brackets is found there, and counts in their place. Only one of the two can: take the other "
    "away.",
    "Without a weight they are categories. If they are words, write it behind them: HOUSE (1).",
    "No word of a text is written so. Each entry has a line of its own. Join the words of a phrase by one \"_\", "
    "as in NEW_YORK, also those with a sign between them: R_D for R&D. Begin a pattern with a letter, and a phrase "
    "with a whole word. Digits count with \"Accept numeric characters\".",
};

struct WordFileSlip {
  Slip slip;
  bool in_no_text;  // those that the texts hold come first
  std::string entry;
  std::string by;  // the entry that excludes or hides it
  // NOLINTNEXTLINE(modernize-use-nullptr): it sees a 0 in the comparison that the compiler makes
  auto operator<=>(const WordFileSlip&) const = default;
};

// Signs, numbers and remarks ("# mine") leave out nothing anyway.
bool LooksLikeWords(const std::string& entry) {
  const std::string_view word = Trimmed(entry, " '-");
  return !word.empty() && (IsCharAlpha(word[0]) || word[0] == '*');
}

class SlipFinder {
 public:
  SlipFinder(const Count& count, bool checked_only)
      : count_(count), options_(count.Options()), rules_(options_), checked_only_(checked_only) {}

  void CheckDictionary(TOutlineTree& tree) {
    const TS_StringList& entries = count_.WordCategoryList();
    std::unordered_set<const TOutlineNodePlus*> have_words;
    ForEachNode(tree, [&](const TOutlineNodePlus& node) {
      const int place = IsWord(node) ? entries.IndexOf(rules_.Entry(NameOf(node))) : -1;
      if (place < 0 || !Counts(node)) return;
      have_words.insert(node.Parent());
      const EntryFate& fate = count_.EntryFates()[static_cast<size_t>(place)];
      if (fate.fate == Fate::Excluded) Add(Slip::WordIsExcluded, fate);
      if (fate.fate == Fate::Replaced) Add(Slip::HiddenEntry, fate);
      if (fate.fate == Fate::NoWord && NameOf(node) != node.Parent()->GetText())  // as saved clusters have it
        Add(Slip::NoWordOfTexts, fate);
    });
    for (int i = 0; i < entries.GetCount(); ++i)
      if (const EntryFate& fate = count_.EntryFates()[static_cast<size_t>(i)]; fate.fate == Fate::CategoryExcluded)
        Add(Slip::CategoryIsExcluded, {entries.GetCategory(i), fate.fate, fate.by});
    if (!options_.ExcludeCName && options_.IncludeLevel > 1) return;  // all names count
    // A category that stands alone waits for its words. Among words, or with the signs of one, it is one itself.
    ForEachNode(tree, [&](const TOutlineNodePlus& node) {
      const std::string& text = node.GetText();
      const bool like_word =
          have_words.empty() || have_words.contains(node.Parent()) || text.find_first_of("*?(") != text.npos;
      if (like_word && !node.HasChildren() && !IsWord(node) && Counts(node))
        Add(Slip::NoWeight, {text, Fate::NoWord, {}});
    });
  }

  void CheckExclusionList() {
    for (const EntryFate& fate : count_.ExclusionFates())
      if (fate.fate == Fate::NoWord && LooksLikeWords(fate.entry)) Add(Slip::NoWordOfTexts, fate);
  }

  std::set<WordFileSlip> slips;

 private:
  bool Counts(const TOutlineNodePlus& node) const { return !checked_only_ || node.GetChecked(); }
  void Add(Slip slip, const EntryFate& fate) {
    slips.insert({slip, !count_.TextsHold(fate.entry), fate.entry, fate.by});
  }

  const Count& count_;
  const EngineOptions& options_;
  const WordRules rules_;
  const bool checked_only_;
};

}  // namespace

ListRemarks RemarksOn(const Count& count, TOutlineTree& dictionary, bool checked_only, bool changed) {
  SlipFinder finder(count, checked_only);
  finder.CheckExclusionList();
  if (count.Options().SubstitutionActive) finder.CheckDictionary(dictionary);
  std::map<Slip, std::vector<std::string>> names;
  for (const auto& [slip, in_no_text, entry, by] : finder.slips) {
    const bool by_another = slip == Slip::HiddenEntry || (slip == Slip::WordIsExcluded && by != entry);
    names[slip].push_back(entry + (by_another ? " (" + by + ")" : ""));
  }
  ListRemarks remarks{static_cast<int>(finder.slips.size()), changed, {}};
  if (changed)
    remarks.text =
        "\r\n\r\nThe exclusion list or the exceptions of stemming have changed since the last session, for words "
        "that these texts hold. So figures may differ from those of before.";
  if (!names.empty()) remarks.text += "\r\n\r\nSome entries of the word lists have no effect as they are written.";
  for (const auto& [slip, of_slip] : names)
    remarks.text += "\r\n\r\n" + Listed(of_slip) + "\r\n" + kAdvice[static_cast<size_t>(slip)];
  remarks.excluded_categories = names[Slip::CategoryIsExcluded];
  for (const std::string& warning : count.Warnings()) remarks.text += "\r\n\r\n" + warning;
  if (const std::string elided = RemarkOnElidedWords(count); !elided.empty()) remarks.text += "\r\n\r\n" + elided;
  for (const std::string& row : RowsOfNamesAlone(dictionary, count))
    remarks.text += Format("\r\n\r\n%s counts only the word \"%s\".", {row, AnsiLowerCase(row)});
  for (const auto& [row, paths] : RowsOfNamesakes(dictionary, count))
    remarks.text += Format("\r\n\r\n%s adds up %s. \"Use full path as category name\" counts each on its own.",
                           {row, SomeOf({paths.begin(), paths.end()})});
  return remarks;
}

}  // namespace quillbox::study
