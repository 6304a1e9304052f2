#include "study/count.h"

#include "engine/tokenizer.h"
#include "platform/base/numbers.h"

namespace quillbox::study {

Count::Count() : engine_(std::make_unique<Engine>()), exists_(false) {}

Count::Count(std::unique_ptr<const Engine> counted, Origin origin)
    : engine_(std::move(counted)), origin_(std::move(origin)), exists_(true) {}

std::unique_ptr<DictionaryHits> Count::MakeDictionaryHits() const {
  return exists_ && Options().SubstitutionActive ? std::make_unique<DictionaryHits>(*engine_) : nullptr;
}

bool Count::TextsHold(const std::string& written) const {
  return quillbox::TextsHold(WordRules(Options()).Entry(written), *engine_);
}

std::vector<std::string> Count::EntriesLostTo(const std::vector<std::string>& words) const {
  return quillbox::EntriesLostTo(words, *engine_);
}

std::string Count::NoKeywordText() const {
  if (!Exists()) return "The words have not been counted. Press Recount.";
  if (Stopped()) return origin_.stopped + ", before a keyword was found.";
  if (origin_.cases == 0) return origin_.filter.FilterActive ? "No case passes the filter." : "There are no cases.";
  if (CasesProcessed() == 0 && Options().SampleOnly) return "The random sample holds no case.";
  if (CasesProcessed() == 0)
    return "No case was counted: " + origin_.LeftOutText() +
           ". Only closed questions that all were asked belong behind \"/\".";
  if (engine_->OnlyBlanks)
    return origin_.filter.FilterActive ? "The filter leaves only empty texts." : "All texts are empty.";
  if (WordsProcessed() == 0 && Options().Segments.Mode == CodesMode::OnlyCodes)
    return "No ticked code has words in these texts (Options: Coded segments).";
  if (WordsProcessed() == 0)
    return Options().ProcessNumeric ? "The texts hold no words."
                                    : "The texts hold no words. Numbers count with \"Accept numeric characters\" "
                                      "(Options).";
  if (engine_->ExcludedCount >= WordsProcessed()) return "All words of the texts are on the exclusion list.";
  if (Options().SubstitutionActive && !Options().ForceInclude) return "The texts hold no word of the dictionary.";
  return Format("No keyword reaches the minimum of %d (Options: Add words with).", {Options().MinStat});
}

std::string Count::StatisticsText(bool with_cases) const {
  const double cases = std::max(CasesProcessed(), 1);
  return "Total words processed: " + IntToStr(WordsProcessed()) +
         (with_cases ? "\r\nNumber of cases: " + IntToStr(CasesProcessed()) : "") +
         "\r\nTotal words excluded: " + IntToStr(engine_->ExcludedCount) +
         "\r\nTotal words changed: " + IntToStr(engine_->DictionaryHits) +
         "\r\nTotal words included: " + IntToStr(Round(engine_->IncludedCount)) +
         "\r\nIncluded words per record: " + FixedText(engine_->IncludedCount / cases, 1) + "\r\n";
}

}  // namespace quillbox::study
