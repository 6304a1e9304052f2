#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/case_filter.h"
#include "engine/case_source.h"
#include "engine/entry_fates.h"
#include "engine/kwic.h"
#include "engine/options.h"
#include "engine/phrase_finder.h"
#include "engine/record_store.h"
#include "engine/silent_cases.h"
#include "engine/word_list.h"
#include "platform/base/progress.h"

namespace quillbox {

class TAdsExtendedDataSet;
class TLemmatizer;
class WordMeanings;

std::unique_ptr<TLemmatizer> LemmatizerFor(const EngineOptions& options);  // null without stemming

// Words that stand in more than one category, before a count.
struct OverlapQuestion {
  int Count = 0;
  std::string Text;                // "1 overlap(s) in dictionary. ..."
  std::vector<std::string> Lines;  // "BANK -> FINANCE  RIVERS", to show after Abort
};
enum class OverlapAnswer { Yes, Abort, Ignore };

// Counts words, phrases and categories in the text of many cases, lists keywords
// in their context and finds recurring phrases. No window, no global state: set
// Options, hand over the cases, read the results.
//
//   Engine engine;
//   engine.Options.ChangeL = "animals.cat";
//   engine.Options.SubstitutionActive = true;
//   MemoryCaseSource cases({"The cat sat.", "A dog and a cat."});
//   TProgress progress;
//   engine.CountWords(cases, progress);
//   for (int i = 0; i < engine.CountedWords.GetCount(); ++i)
//     Print(engine.CountedWords[i], engine.CountedWords.GetValue(i, kWordFrequency));
class Engine {
 public:
  Engine();
  ~Engine();

  EngineOptions Options;
  // Asked when words stand in several categories and overlaps are not allowed. Yes
  // sets Options.Overlap, Abort stops the run. Without it the run goes on.
  std::function<OverlapAnswer(const OverlapQuestion&)> OnOverlaps;

  // ---- Passes. One runs at a time: a call from within another pass's progress
  // changes nothing and returns false or an empty list. progress.Stop() ends a
  // pass; what it found so far stays. Errors in the user's files raise Exception. ----
  bool Running() const { return running_; }
  bool CountWords(CaseSource& cases, TProgress& progress);
  std::vector<KwicRow> BuildKwicList(CaseSource& cases, TProgress& progress);
  PhraseList FindPhrases(CaseSource& cases, TProgress& progress);

  // Reads the dictionary and the exclusion list again without counting: fills
  // ExclusionList, WordCategoryList and the categories of IncludedList.
  void PrepareDictionaries();

  // Makes the filter the table's active order, in a tag of `index_file`; `cases` reads
  // that table. Its categories are those of the last count or preparation. False when
  // it was stopped; the old order stays then.
  bool BuildCaseFilterIndex(TAdsExtendedDataSet& table, const std::string& index_file, const CaseFilter& filter,
                            CaseSource& cases, TProgress& progress);
  // Tells whether the texts of the current case hold what the filter asks for.
  std::function<bool(CaseSource&)> MakeCaseMatcher(const CaseFilter& filter);

  // For passes beside a count that another engine made and keeps: with its lists they read
  // words as it did, and they visit the cases of its random sample.
  void TakeOverLists(const Engine& counted);
  // Every pass takes the sample of this seed. Without it each count draws a new one.
  void UseSample(std::uint32_t seed) {
    sample_seed_ = seed;
    sample_is_given_ = true;
  }

  // ---- Results of the last count ----
  TS_StringList CountedWords;  // every word or category counted
  // The categories and words that the analyses use; value 5 is their order in the dictionary.
  TS_StringList IncludedList;
  TS_StringList WordCategoryList;  // the dictionary's entries with weight and category
  TS_StringList ExclusionList;
  // Texts that matched the dictionary, each with its categories; unsorted.
  TS_StringList MatchedWords;
  // What became of each entry of the dictionary and the exclusion list, in the order of the lists.
  std::vector<EntryFate> EntryFates, ExclusionFates;
  RecordStore AllCaseLines;  // who said what; empty with CrossInfo

  int CasesProcessed = 0;
  SilentCases Silent;                 // also of a search for phrases
  int WordsProcessed = 0;             // "Total words processed:"
  std::uint32_t SumOfTexts = 0;       // that the last count has read, to tell them from others
  bool OnlyBlanks = true;             // stand in these
  int ExcludedCount = 0;              // "Total words excluded:"
  int DictionaryHits = 0;             // "Total words changed:"
  double CountedTotal = 0;            // words and categories, also those that the analyses leave out
  double IncludedCount = 0;           // "Total words included:"
  double StartTime = 0, EndTime = 0;  // TDateTime
  bool StopPressed = false;           // the last pass was stopped
  // Of the last pass, to show: word lists that stemming misses.
  std::vector<std::string> Warnings;

  // ---- Orders of CountedWords ----
  void SortCountedWords(WordOrder order);

  // The way words are compared: in upper case unless "Case sensitive".
  std::string NormalizeCase(std::string_view text) const;

 private:
  class Run;  // marks the engine as busy and gives everything back at the end
  void Prepare(TProgress* progress);
  std::unique_ptr<TLemmatizer> MakeLemmatizer();
  void TellFates(const WordMeanings& counted);

  bool running_ = false;
  std::uint32_t sample_seed_ = 0;  // the last count's, so that other passes visit the same cases
  bool sample_is_given_ = false;
};

// Puts counted words in order; `dictionary` is the WordCategoryList of their count.
void SortWords(TS_StringList& words, WordOrder order, const TS_StringList& dictionary);

}  // namespace quillbox
