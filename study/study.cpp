#include "study/study.h"

#include <algorithm>
#include <map>

#include "engine/dictionary.h"
#include "engine/fate_reader.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/shared_save.h"
#include "study/pass.h"
#include "study/words/shared_lists.h"
#include "study/words/word_file_slips.h"

namespace quillbox::study {

constexpr const char* kListsKey = "Shared lists";

StudyListener::StudyListener(Study& study) : study_(study) { study_.listeners_.push_back(this); }
StudyListener::~StudyListener() { std::erase(study_.listeners_, this); }

Study::Study(const CommandLine& line, Questions questions)
    : data_(line, questions.confirm),
      settings_(data_.FileName()),
      options_(ReadOptions(settings_)),
      filter_(data_.HostFilter()),
      questions_(std::move(questions)),
      words_({data_, settings_, options_, questions_.confirm, [this](const std::string& text) { Notice(text); },
              [this] { Outdate(); }}) {
  TellOfTexts();
  TellOfKeptTexts();
  for (const std::string& notice : data_.Notices()) Notice(notice);
  if (IsLink(settings_.FileName()))
    Notice(Format(
        "\"%s\" is a link to another file, so its options are not used. Those of this study will be saved in "
        "place of the link.",
        {settings_.FileName()}));
  words_.Load();
  lists_at_start_ = SharedLists(words_);
  lists_before_ = StrToIntDef(settings_.ReadString(kListsKey, ""), 0);
}

Study::~Study() = default;

// ---- Listeners and the user ----

void Study::Tell(const std::function<void(StudyListener&)>& event) {
  const std::vector<StudyListener*> listeners = listeners_;  // one may end another
  for (StudyListener* listener : listeners)
    if (std::find(listeners_.begin(), listeners_.end(), listener) != listeners_.end()) event(*listener);
}

void Study::SetQuestions(Questions questions) {
  data_.Outside().SetConfirm(questions.confirm);
  questions_ = std::move(questions);
  if (const std::string unheard = std::exchange(unheard_notices_, {}); !unheard.empty()) Notice(unheard);
}

void Study::Notice(const std::string& text) {
  if (questions_.notice)
    questions_.notice(text);
  else
    unheard_notices_ += (unheard_notices_.empty() ? "" : "\r\n\r\n") + text;
}

void Study::TellOfTexts() {
  for (const std::string& notice : {data_.Table1().GetEncodingNotice(), data_.DoubtOnTexts()})
    if (!notice.empty() && settings_.IsNews(notice.substr(0, notice.find('\r')))) Notice(notice);
}

// Case texts and reports that nobody could save when a session was ended from outside. They may hold what has been
// taken out of the answers since, so they are named until they are gone.
void Study::TellOfKeptTexts() {
  const std::string& data = data_.FileName();
  const std::string study = ChangeFileExt(ExtractFileName(data), "");
  std::string kept;
  for (const std::string& folder : {ExtractFileDir(data), ProgramFolder()}) {
    for (const std::string& name : FindFiles(folder, "* kept*")) {
      if (!name.starts_with(study + " case ") && !name.starts_with(study + " report kept")) continue;
      kept += "\r\n" + JoinPath(folder, name);
    }
  }
  if (!kept.empty())
    Notice(
        "Quillbox was ended before you had saved what you had typed. It is kept here:\r\n" + kept +
        "\r\n\r\nOpen it, copy from there what you need into the study, and delete it: it may hold names that are "
        "no longer in the answers. If the table has been sorted since, the case has another number now.");
}

void Study::Outdate() {
  ++revision_;
  words_.FitLevel();
  Tell(&StudyListener::OptionsChanged);
}

// ---- Options ----

void Study::ChangeOptions(const std::function<void(Options&)>& change) {
  const Options before = options_;
  change(options_);
  if (options_ == before) return;
  if (!CountAlike(before, options_)) return Outdate();
  Tell(&StudyListener::OptionsChanged);
}

void Study::SaveOptions() {
  WriteOptions(options_, settings_);
  words_.WriteKeys();
  WriteFilterKeys();
  if (!CountIsOutdated())
    settings_.WriteString(kListsKey, IntToStr(SumOf(SharedLists(words_), *count_)));
  else if (count_->Exists() || SharedLists(words_) != lists_at_start_)
    settings_.Remove(kListsKey);  // of other texts, options or lists than the next one's
  Tell([this](StudyListener& listener) { listener.SavingOptions(settings_); });
  SharedSave(settings_.FileName(), data_.FileName(), [&] { settings_.Save(); });
}

// ---- Dictionary and exclusion list ----

bool Study::RefreshWordFiles() {
  LookAtData();
  return words_.Refresh();
}

std::vector<EntryFate> Study::FatesOf(const std::vector<std::string>& words) {
  Options reading = words_.InEffect();
  reading.SubstitutionActive = false;  // they alone are the dictionary
  EngineOptions options = words_.InOptions(reading);
  options.SubstitutionActive = true;
  TS_StringList exclusion, entries;
  LoadExclusionList(options, exclusion);
  for (const std::string& word : words) entries.Add(word);
  entries.SetSorted(true);
  FateReader reader(options, exclusion, entries);
  std::vector<EntryFate> fates;
  for (const std::string& word : words) fates.push_back(reader.OfEntry(entries.IndexOf(word)));
  return fates;
}

int Study::AddToExclusionList(const std::vector<std::string>& rows) {
  std::vector<std::string> words;
  for (const std::string& row : rows) words.push_back(count_->Row(row).name);
  const int added = words_.Exclude(words);
  if (ExclusionList().IsOpen()) ChangeOptions([](Options& options) { options.ExclusionActive = true; });
  return added;
}

// ---- Passes ----

std::uint32_t Study::SampleSeed() {
  if (sample_revision_ != revision_) {
    RandomGenerator random;
    random.Randomize();
    sample_seed_ = random.GetSeed();
    sample_revision_ = revision_;
  }
  return sample_seed_;
}

bool Study::Recount(TProgress& progress) {
  RefreshWordFiles();
  if (!RefreshFilter(progress)) return false;
  CountPtr count;
  {
    const Pass pass(*this, options_.Segments);
    Tell(&StudyListener::CountBegins);
    try {
      count = MakeCount(progress);
    } catch (...) {
      Tell(&StudyListener::CountEnded);
      throw;
    }
    if (count) count_ = count;
  }
  if (count && count->Options().Overlap && !options_.Overlap && !CountIsOutdated()) {
    options_.Overlap = true;  // the user's answer, which this count has followed already
    Tell(&StudyListener::OptionsChanged);
  }
  Tell(&StudyListener::CountEnded);
  if (!count) return false;
  ReportDamagedMemos();
  return !count->Stopped();
}

OverlapAnswer Study::AskAboutOverlaps(const OverlapQuestion& question) {
  const std::set<std::string> overlaps(question.Lines.begin(), question.Lines.end());
  if (!questions_.overlaps || std::ranges::includes(overlaps_ignored_, overlaps)) return OverlapAnswer::Ignore;
  const OverlapAnswer answer = questions_.overlaps(question);
  if (answer == OverlapAnswer::Ignore) overlaps_ignored_.insert(overlaps.begin(), overlaps.end());
  return answer;
}

Origin Study::OriginNow() const {
  Origin origin;
  origin.text_variables = data_.TextVariables();
  origin.other_variables = data_.OtherVariables();
  origin.filter = filter_;
  if (words_.TakesPart(words_.Dictionary())) origin.dictionary = ExtractFileName(words_.Dictionary().Name());
  origin.absent_lists = words_.Absent();
  if (options_.SampleOnly) origin.sample = options_.SkipSize;
  origin.segments = options_.Segments;
  origin.cases = data_.RecordCount();
  origin.unknown = without_value_;
  origin.revision = revision_;
  return origin;
}

// Null when the user aborts it before it begins.
CountPtr Study::MakeCount(TProgress& progress) {
  auto engine = std::make_unique<Engine>();
  engine->Options = words_.InOptions(words_.InEffect());
  engine->Options.SortWordList = WordOrder::Word;
  engine->UseSample(SampleSeed());
  bool aborted = false;
  engine->OnOverlaps = [&](const OverlapQuestion& question) {
    const OverlapAnswer answer = AskAboutOverlaps(question);
    aborted = answer == OverlapAnswer::Abort;
    return answer;
  };
  Origin origin = OriginNow();
  engine->CountWords(data_.Cases(), progress);
  engine->OnOverlaps = {};
  origin.Add(*engine, engine->CasesProcessed);
  if (aborted) return nullptr;
  origin.gone_codes = GoneCodes(progress);
  const auto count = std::make_shared<Count>(std::move(engine), std::move(origin));
  if (count->Stopped() || count->GetOrigin().revision != revision_) return count;
  const std::int64_t before = std::exchange(lists_before_, 0);
  const bool lists_changed =
      before == 0 ? count_->GetOrigin().word_lists.changed
                  : count->GetOrigin().absent_lists.empty() && ListsDiffer(before, SumOf(lists_at_start_, *count));
  count->origin_.word_lists = RemarksOn(*count, Dictionary().Tree(), options_.CanSelect, lists_changed);
  return count;
}

Contexts Study::FindContexts(const std::string& word, KwicSource source, TProgress& progress) {
  const bool own_word = source == KwicSource::UserDefined;
  const bool stopped = own_word && !RefreshFilter(progress);
  const Pass pass(*this, own_word ? options_.Segments : count_->Options().Segments);
  Engine engine;
  engine.TakeOverLists(*count_->engine_);
  if (own_word) engine.UseSample(SampleSeed());
  EngineOptions& options = engine.Options;
  options = own_word ? options_ : count_->Options();
  options.KWICWord = word;
  options.KWICList = source;
  options.ContextDelimitor = options_.ContextDelimitor;
  options.ParagraphMarks = options_.ParagraphMarks;
  options.NbWords = options_.NbWords;
  options.WithinSentence = options_.WithinSentence;

  Contexts contexts{{}, options, own_word ? OriginNow() : count_->GetOrigin()};
  Origin& origin = contexts.origin;
  origin.stopped.clear();           // that was the count
  origin.silent.without_words = 0;  // a list of places has no shares of cases
  if (own_word) {                   // it is looked for without any list
    origin.dictionary.clear();
    origin.absent_lists.clear();
  }
  if (!stopped) contexts.rows = engine.BuildKwicList(data_.Cases(), progress);
  if (stopped || engine.StopPressed)
    origin.StopAfter(stopped ? 0 : data_.Cases().Eof() ? origin.cases : data_.Position() - 1);
  origin.gone_codes = GoneCodes(progress);
  ReportDamagedMemos();
  return contexts;
}

Phrases Study::FindPhrases(TProgress& progress) {
  RefreshWordFiles();
  const bool stopped = !RefreshFilter(progress);
  Phrases phrases{{}, OriginNow()};
  phrases.origin.dictionary.clear();
  std::erase(phrases.origin.absent_lists, ExtractFileName(Dictionary().Name()));
  if (stopped) {
    phrases.origin.StopAfter(0);
    return phrases;
  }
  const Pass pass(*this, options_.Segments);
  Engine engine;
  engine.UseSample(SampleSeed());
  engine.Options = words_.InOptions(words_.InEffect());
  phrases.list = engine.FindPhrases(data_.Cases(), progress);
  phrases.origin.Add(engine, phrases.list.CasesRead);
  phrases.origin.gone_codes = GoneCodes(progress);
  ReportDamagedMemos();
  return phrases;
}

std::shared_ptr<const SortedCrosstab> Study::Crosstab(const Count& count, const CrosstabChoices& choices,
                                                      TProgress& progress) const {
  CrosstabOptions options = choices.Options();
  options.value_label = [&](const std::string& value) {
    return data_.GetValueLabel(value, count.OtherVariables().at(static_cast<size_t>(options.variable)));
  };
  const auto crosstab = std::make_shared<SortedCrosstab>();
  BuildSortedCrosstab(count.Records(), count.IncludedWords(), options, choices.Order(), progress, *crosstab);
  return crosstab;
}

}  // namespace quillbox::study
