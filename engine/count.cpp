#include <unordered_set>

#include "engine/case_walk.h"
#include "engine/fate_reader.h"
#include "engine/lemmatizer.h"
#include "engine/run.h"
#include "engine/word_meanings.h"
#include "platform/base/ansi.h"
#include "platform/base/dates.h"
#include "platform/base/scope_guards.h"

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

// Takes the words of one text after the other to the tally, as what they mean.
class TextCounter {
 public:
  TextCounter(Engine& engine, const EngineOptions& options, WordMeanings& meanings, Tally& tally,
              TProgress& progress, std::function<void()> report)
      : engine_(engine),
        window_of_words_(options.OccIndicator == OccurrenceUnit::WindowOfWords),
        meanings_(meanings),
        tally_(tally),
        progress_(progress),
        report_(std::move(report)) {}

  void StartCase() { word_no_ = 0; }

  // Gives the number of words in the text.
  int Count(std::span<const TextWord> text) {
    int words = 0;
    for (std::size_t i = 0; i < text.size() && !progress_.Stopped(); ++i) {
      if (i + kAhead < text.size()) {
        meanings_.Fetch(text[i + kAhead].form);
        tally_.Fetch(text[i + kAhead].form);
      }
      word_no_ += text[i].left_out;
      if (text[i].length == 0) continue;
      ++word_no_;
      ++words;
      if ((++engine_.WordsProcessed & 4095) == 0) report_();

      const WordMeanings::Meaning meaning = meanings_.Of(text.subspan(i));
      i += meaning.length - 1;
      Add(meaning, window_of_words_ ? word_no_ : static_cast<int>(text[i].unit));
    }
    return words;
  }

 private:
  void Add(const WordMeanings::Meaning& meaning, int unit) {
    if (meaning.action == WordMeanings::Meaning::kWord) {
      tally_.Count(meaning.id, 1, unit);
    } else if (meaning.action == WordMeanings::Meaning::kExcluded) {
      ++engine_.ExcludedCount;
    } else if (meaning.action == WordMeanings::Meaning::kEntry) {
      ++engine_.DictionaryHits;
      for (const WordMeanings::Target& target : meanings_.Targets(meaning)) {
        if (target.excluded)
          ++engine_.ExcludedCount;
        else
          tally_.Count(target.category, target.weight, unit);
      }
    }
  }

  Engine& engine_;
  const bool window_of_words_;
  WordMeanings& meanings_;
  Tally& tally_;
  TProgress& progress_;
  const std::function<void()> report_;
  int word_no_ = 0;  // in the case
};

// The other variables of the current case, on their way into the store.
class CaseValues {
 public:
  explicit CaseValues(CaseSource& cases)
      : cases_(cases), values_(cases.OtherVariableCount()), moments_(values_.size()) {}

  void AddCase(int record_number, RecordStore& records) {
    for (int v = 0; v < cases_.OtherVariableCount(); ++v) {
      values_[v] = cases_.Value(v);
      moments_[v] = cases_.Moment(v);
    }
    records.AddCase(record_number, values_, moments_);
  }

 private:
  CaseSource& cases_;
  std::vector<std::string> values_;
  std::vector<std::optional<double>> moments_;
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

void Engine::TellFates(const WordMeanings& counted) {
  EntryFates.clear();
  ExclusionFates.clear();
  FateReader reader(Options, ExclusionList, WordCategoryList);
  const auto add = [this](std::vector<EntryFate>& fates, EntryFate fate) {
    const bool missed = fate.fate != Fate::Counts && fate.fate != Fate::InNoText && fate.fate != Fate::NoWord;
    if (missed && !TextsHold(fate.entry, *this)) fate = {fate.entry, Fate::InNoText, {}};
    fates.push_back(std::move(fate));
  };
  for (int i = 0; i < WordCategoryList.GetCount(); ++i) {
    const std::string& entry = WordCategoryList.Text(i);
    const bool met = counted.HasMetEntry(WordCategoryList.IndexOf(entry)) &&
                     counted.ExclusionOf(WordCategoryList.GetCategory(i)) < 0;
    add(EntryFates, met ? EntryFate{entry, Fate::Counts, {}} : reader.OfEntry(i));
  }
  for (int i = 0; i < ExclusionList.GetCount(); ++i)
    add(ExclusionFates,
        counted.HasMetExclusion(i) ? EntryFate{ExclusionList.Text(i), Fate::Counts, {}} : reader.OfExclusion(i));
}

bool Engine::CountWords(CaseSource& cases, TProgress& progress) {
  Run run(*this, progress);
  if (!run.Granted()) return false;

  CasesProcessed = WordsProcessed = ExcludedCount = DictionaryHits = 0;
  SumOfTexts = 0;
  OnlyBlanks = true;
  CountedTotal = IncludedCount = 0;
  CountedWords.Clear();
  MatchedWords.Clear();
  AllCaseLines.Start(cases.TextVariableCount(), cases.OtherVariableCount(), Options.WorkOnDisk);
  bool done = false;
  const ScopeExit clear([&] {  // an error in the middle of a case would leave records without their case
    if (!done) AllCaseLines.Clear();
  });

  const std::unique_ptr<TLemmatizer> lemmatizer = MakeLemmatizer();
  Prepare(&progress);
  StartTime = Now();
  if (!sample_is_given_) {
    RandomGenerator random;
    random.Randomize();
    sample_seed_ = random.GetSeed();
  }

  const EngineOptions options = Options;
  const WordRules rules(options);
  WordTable& words = AllCaseLines.Words();
  RecordStore* const records = options.CrossInfo ? nullptr : &AllCaseLines;
  WordMeanings meanings(options, rules, ExclusionList, WordCategoryList, words, lemmatizer.get());
  Tally tally(options, IncludedList, words, records);
  TextReader reader(rules, words, options.OccIndicator);

  CaseWalk walk(cases, options, sample_seed_, progress);
  walk.Silent.in_text.resize(cases.TextVariableCount());
  const auto report = [&] {
    if (walk.TimeToReport())
      progress.Status("Words processed: " + IntToStr(WordsProcessed) + "  Case #" + IntToStr(cases.Position()) +
                      " ");
  };
  TextCounter counter(*this, options, meanings, tally, progress, report);
  CaseValues values(cases);
  while (walk.Next()) {
    const int record_number = cases.RecordNumber();
    if (records) values.AddCase(record_number, *records);
    ++CasesProcessed;
    report();

    reader.StartCase();
    counter.StartCase();
    bool has_words = false;
    for (int t = 0; t < cases.TextVariableCount(); ++t) {
      const Passages text = cases.Text(t);
      SumOfTexts += WordTable::Hash(text.text);
      tally.StartText(record_number);
      const int words_in_text = counter.Count(reader.Read(text));
      if (records) records->EndText(words_in_text);
      walk.Silent.in_text[t] += words_in_text == 0;
      has_words |= words_in_text > 0;
      OnlyBlanks = OnlyBlanks && std::ranges::all_of(text.text, IsBlankChar);
    }
    walk.Silent.without_words += !has_words;
  }

  StopPressed = progress.Stopped();
  Silent = walk.Silent;
  CountedTotal = tally.CountedTotal();
  IncludedCount = tally.IncludedCount();
  meanings.NoteMatches(MatchedWords);
  TellFates(meanings);
  FillLists(*this, options, tally, progress);
  EndTime = Now();
  return done = true;
}

}  // namespace quillbox
