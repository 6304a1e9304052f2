#include <unordered_set>

#include "engine/case_walk.h"
#include "engine/lemmatizer.h"
#include "engine/run.h"
#include "engine/word_meanings.h"
#include "platform/base/dates.h"

namespace quillbox {

namespace {

constexpr std::size_t kAhead = 8;  // words

// The categories whose sum may be 0 although they occur.
std::unordered_set<std::string> WithNegativeWeights(const TS_StringList& entries) {
  std::unordered_set<std::string> categories;
  for (int i = 0; i < entries.GetCount(); ++i)
    if (entries.GetValue(i, kEntryWeight) < 0) categories.insert(entries.GetCategory(i));
  return categories;
}

// Adds up words and categories, and writes the records of the cases.
class Tally {
 public:
  Tally(const EngineOptions& options, const TS_StringList& categories, WordTable& words, RecordStore* records)
      : all_included_(categories.GetCount() == 0 || options.ForceInclude),
        categories_(categories),
        words_(words),
        records_(records) {}

  bool AllIncluded() const { return all_included_; }
  double CountedTotal() const { return counted_total_; }
  double IncludedCount() const { return included_count_; }

  void StartText(int case_id) {
    case_id_ = case_id;
    text_start_ = records_ ? records_->NextPlace() : 0;
  }

  void Fetch(WordTable::Id word) const {  // some words ahead, see WordTable
    if (word < counters_.size()) __builtin_prefetch(&counters_[word]);
  }

  void Count(WordTable::Id word, double weight, int unit) {
    if (word >= counters_.size()) counters_.resize(words_.Count());
    Counter& counter = counters_[word];
    if (counter.last_case != case_id_) {
      if (counter.cases++ == 0) Appeared(word);
      counter.last_case = case_id_;
    }
    counter.frequency += weight;
    ++counted_total_;
    if (!counter.included) return;
    ++included_count_;
    if (!records_) return;
    if (counter.record_end > text_start_ && records_->UnitAt(counter.record_end - 1) == static_cast<unsigned>(unit))
      records_->AddTo(counter.record_end - 1, weight);
    else
      counter.record_end = records_->Add(word, unit, weight) + 1;
  }

  void FillCountedWords(TS_StringList& list) const {
    list.Clear();
    list.SetSorted(false);
    for (const WordTable::Id word : order_) AddTo(list, word);
  }

  // `list` holds the categories: gives them their counts, adds the included words
  // and leaves out what the options on frequency leave out, unless the run was stopped.
  void FillIncludedList(TS_StringList& list, const TS_StringList& entries, const EngineOptions& options,
                        bool stopped) const {
    const int categories = list.GetCount();
    for (int i = 0; i < categories; ++i) {
      const WordTable::Id word = words_.Find(list.Text(i));
      if (word >= counters_.size()) continue;
      const double order = list.GetValue(i, kCategoryOrder);
      list.Record(i) = counters_[word].Record();
      list.SetValue(i, kCategoryOrder, order);
    }
    list.SetSorted(false);
    const bool adjust = !stopped && (!options.SubstitutionActive || options.ForceInclude);
    for (const WordTable::Id word : order_) {
      const Counter& counter = counters_[word];
      if (!counter.included || counter.category) continue;
      if (adjust && (options.MinStatR ? counter.cases : counter.frequency) < options.MinStat) continue;
      AddTo(list, word);
      list.SetValue(list.GetCount() - 1, kCategoryOrder, categories);  // after all categories in dictionary order
    }
    if (stopped) return;
    const std::unordered_set<std::string> may_cancel = WithNegativeWeights(entries);
    list.RemoveIf([&](int i) {
      if (options.ForceExclude)
        return list.GetValue(i, options.MinStatR2 ? kWordCases : kWordFrequency) < options.MinStat2;
      return list.GetValue(i, may_cancel.contains(list.Text(i)) ? kWordCases : kWordFrequency) == 0;
    });
  }

 private:
  struct Counter {
    double frequency = 0;
    int cases = 0;
    int last_case = 0;
    std::uint32_t record_end = 0;  // the place after its last record; 0 without one
    bool included = false;
    bool category = false;

    WordCountRec Record() const {
      return {frequency, static_cast<double>(cases), static_cast<double>(last_case), 0, 0, 0};
    }
  };

  void Appeared(WordTable::Id word) {
    order_.push_back(word);
    counters_[word].category = categories_.IndexOfText(words_.Text(word)) >= 0;
    counters_[word].included = all_included_ || counters_[word].category;
  }

  void AddTo(TS_StringList& list, WordTable::Id word) const {
    const Counter& counter = counters_[word];
    const double order = list.GetCount();
    WordCountRec& record = list.Record(list.Add(std::string(words_.Text(word))));
    record = counter.Record();
    record.FirstOrder = order;
  }

  const bool all_included_;
  const TS_StringList& categories_;
  WordTable& words_;
  RecordStore* const records_;        // null when none are kept
  std::vector<Counter> counters_;     // of each word id
  std::vector<WordTable::Id> order_;  // of first appearance
  int case_id_ = 0;
  std::uint32_t text_start_ = 0;
  double counted_total_ = 0;
  double included_count_ = 0;
};

// An error in the middle of a case would leave records without their case.
class ClearOnError {
 public:
  explicit ClearOnError(RecordStore& records) : records_(records) {}
  ~ClearOnError() {
    if (!done_) records_.Clear();
  }
  void Done() { done_ = true; }

 private:
  RecordStore& records_;
  bool done_ = false;
};

// Makes the word lists and leaves out everywhere what the options leave out.
void FillLists(Engine& engine, const EngineOptions& options, const Tally& tally, TProgress& progress) {
  tally.FillCountedWords(engine.CountedWords);
  progress.Status("Adjusting word list");
  tally.FillIncludedList(engine.IncludedList, engine.WordCategoryList, options, engine.StopPressed);
  if (tally.AllIncluded() && !options.CrossInfo && !engine.StopPressed) {
    progress.Status("Cleaning word list");
    RecordStore& records = engine.AllCaseLines;
    std::vector<bool> keep(records.WordCount());
    for (int i = 0; i < engine.IncludedList.GetCount(); ++i)
      keep[records.WordOf(engine.IncludedList.Text(i))] = true;
    records.KeepWords(keep);
  }
  progress.Status("Sorting word list");
  engine.IncludedList.SetSorted(true);
  engine.SortCountedWords(engine.StopPressed ? WordOrder::Word : options.SortWordList);
}

}  // namespace

bool Engine::CountWords(CaseSource& cases, TProgress& progress) {
  Run run(*this, progress);
  if (!run.Granted()) return false;

  CasesProcessed = WordsProcessed = ExcludedCount = DictionaryHits = 0;
  CountedTotal = IncludedCount = 0;
  CountedWords.Clear();
  MatchedWords.Clear();
  AllCaseLines.Start(cases.TextVariableCount(), cases.OtherVariableCount(), Options.WorkOnDisk);
  ClearOnError on_error(AllCaseLines);

  const std::unique_ptr<TLemmatizer> lemmatizer = MakeLemmatizer();
  Prepare(&progress);
  StartTime = Now();
  RandomGenerator random;
  random.Randomize();
  sample_seed_ = random.GetSeed();

  const EngineOptions options = Options;
  const WordRules rules(options);
  WordTable& words = AllCaseLines.Words();
  RecordStore* const records = options.CrossInfo ? nullptr : &AllCaseLines;
  WordMeanings meanings(options, rules, ExclusionList, WordCategoryList, words, lemmatizer.get());
  Tally tally(options, IncludedList, words, records);

  TextReader reader(rules, words, options.OccIndicator);
  const bool window_of_words = options.OccIndicator == OccurrenceUnit::WindowOfWords;

  CaseWalk walk(cases, options, sample_seed_, progress);
  const auto report = [&] {
    if (walk.TimeToReport())
      progress.Status("Words processed: " + IntToStr(WordsProcessed) + "  Case #" + IntToStr(cases.Position()) +
                      " ");
  };
  std::vector<std::string> values(cases.OtherVariableCount());
  std::vector<std::optional<double>> moments(values.size());
  while (walk.Next()) {
    const int record_number = cases.RecordNumber();
    if (records) {
      for (int v = 0; v < cases.OtherVariableCount(); ++v) {
        values[v] = cases.Value(v);
        moments[v] = cases.Moment(v);
      }
      records->AddCase(record_number, values, moments);
    }
    ++CasesProcessed;
    report();

    reader.StartCase();
    int word_no = 0;
    for (int t = 0; t < cases.TextVariableCount(); ++t) {
      const std::span<const TextWord> text = reader.Read(cases.Text(t));
      tally.StartText(record_number);
      int words_in_text = 0;
      for (std::size_t i = 0; i < text.size() && !progress.Stopped(); ++i) {
        if (i + kAhead < text.size()) {
          meanings.Fetch(text[i + kAhead].form);
          tally.Fetch(text[i + kAhead].form);
        }
        if (text[i].length == 0) continue;
        ++word_no;
        ++words_in_text;
        if ((++WordsProcessed & 4095) == 0) report();

        const WordMeanings::Meaning meaning = meanings.Of(text.subspan(i));
        i += meaning.length - 1;
        const int unit = window_of_words ? word_no : static_cast<int>(text[i].unit);
        if (meaning.action == WordMeanings::Meaning::kWord) {
          tally.Count(meaning.id, 1, unit);
        } else if (meaning.action == WordMeanings::Meaning::kExcluded) {
          ++ExcludedCount;
        } else if (meaning.action == WordMeanings::Meaning::kEntry) {
          ++DictionaryHits;
          for (const WordMeanings::Target& target : meanings.Targets(meaning)) {
            if (target.excluded)
              ++ExcludedCount;
            else
              tally.Count(target.category, target.weight, unit);
          }
        }
      }
      if (records) records->EndText(words_in_text);
    }
  }

  StopPressed = progress.Stopped();
  CountedTotal = tally.CountedTotal();
  IncludedCount = tally.IncludedCount();
  meanings.NoteMatches(MatchedWords);
  FillLists(*this, options, tally, progress);
  EndTime = Now();
  on_error.Done();
  return true;
}

}  // namespace quillbox
