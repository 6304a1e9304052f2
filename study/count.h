#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/dictionary_hits.h"
#include "engine/engine.h"
#include "engine/result_rows.h"
#include "study/origin.h"

namespace quillbox::study {

// What one count found, with the options and the filter that it was made with. It never
// changes: a recount makes a new one, and whoever holds this one (CountPtr) goes on
// seeing the same words, cases and records. To sort a list, sort a copy.
class Count {
 public:
  Count();  // nothing has been counted: every list is empty
  Count(std::unique_ptr<const Engine> counted, Origin origin);
  bool Exists() const { return exists_; }

  const EngineOptions& Options() const { return engine_->Options; }
  const Origin& GetOrigin() const { return origin_; }
  const std::vector<std::string>& TextVariables() const { return origin_.text_variables; }
  const std::vector<std::string>& OtherVariables() const { return origin_.other_variables; }
  bool Stopped() const { return engine_->StopPressed; }

  // ---- Words. Value 1 is the weighted frequency, 2 the number of cases. ----
  const TS_StringList& CountedWords() const { return engine_->CountedWords; }  // all, in the order of their text
  // The keywords of the analyses, in the order of their text; value 5 is their order in the dictionary.
  const TS_StringList& IncludedWords() const { return engine_->IncludedList; }
  bool IsKeyword(const std::string& word) const { return IncludedWords().IndexOf(word) >= 0; }
  // The dictionary's entries; value 1 is the weight, GetCategory what they count for.
  const TS_StringList& WordCategoryList() const { return engine_->WordCategoryList; }
  const TS_StringList& ExclusionList() const { return engine_->ExclusionList; }
  const TS_StringList& MatchedWords() const { return engine_->MatchedWords; }
  ResultRow Row(const std::string& text) const { return rows_(text); }  // by its text in a list
  // What became of their entries, in the same order.
  const std::vector<EntryFate>& EntryFates() const { return engine_->EntryFates; }
  const std::vector<EntryFate>& ExclusionFates() const { return engine_->ExclusionFates; }
  const std::vector<std::string>& Warnings() const { return engine_->Warnings; }  // of stemming
  bool TextsHold(const std::string& written) const;  // a word, or the words of a phrase
  // The dictionary's entries that would count less if these words were excluded too.
  std::vector<std::string> EntriesLostTo(const std::vector<std::string>& words) const;
  std::string NoKeywordText() const;  // why there are no keywords

  // Finds them in one text as the count did; null when it had no dictionary. It must not outlive the count.
  std::unique_ptr<DictionaryHits> MakeDictionaryHits() const;

  // Who said what. Empty with Options().CrossInfo; units follow Options().OccIndicator.
  const RecordStore& Records() const { return engine_->AllCaseLines; }

  // ---- Figures ----
  int CasesProcessed() const { return engine_->CasesProcessed; }
  int WordsProcessed() const { return engine_->WordsProcessed; }
  std::uint32_t SumOfTexts() const { return engine_->SumOfTexts; }
  double Duration() const { return engine_->EndTime - engine_->StartTime; }  // in days, as TDateTime
  // All of them, a line each. Beside its Origin, which tells more of the cases, their number can be left out.
  std::string StatisticsText(bool with_cases = true) const;

 private:
  friend class Study;
  const std::unique_ptr<const Engine> engine_;  // has counted, and is never used again
  const ResultRows rows_{engine_->WordCategoryList};
  Origin origin_;
  const bool exists_;
};

using CountPtr = std::shared_ptr<const Count>;

}  // namespace quillbox::study
