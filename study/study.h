#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "analysis/crosstab/page_rules.h"
#include "analysis/crosstab/sorted_crosstab.h"
#include "study/count.h"
#include "study/data/data_file.h"
#include "study/options.h"
#include "study/options_file.h"
#include "study/words/word_files.h"

namespace quillbox::study {

class Study;

// Whoever shows something of a study hears of its changes, for as long as it lives. The
// study outlives its listeners.
class StudyListener {
 public:
  explicit StudyListener(Study& study);
  virtual ~StudyListener();
  StudyListener(const StudyListener&) = delete;
  StudyListener& operator=(const StudyListener&) = delete;

  virtual void OptionsChanged() {}  // or a word file, or the filter; ask RecountNeeded()
  virtual void CountBegins() {}
  // After every CountBegins. LastCount() is a new one, unless the count failed or was aborted.
  virtual void CountEnded() {}
  virtual void SavingOptions(OptionsFile& file) {}  // the time to write keys of one's own

 private:
  Study& study_;
};

// What a study asks and tells its user. Without them overlaps are ignored and a file that
// was changed elsewhere wins.
struct Questions {
  std::function<OverlapAnswer(const OverlapQuestion&)> overlaps;
  Confirm confirm;
  std::function<void(const std::string& text)> notice;
};

// The places of one keyword.
struct Contexts {
  std::vector<KwicRow> rows;
  EngineOptions options;  // that they were found and cut with
  Origin origin;
};

struct Phrases {
  PhraseList list;
  Origin origin;
};

QUILLBOX_ERROR(ETextTooLong, Exception);  // for its column

// One data file with everything that the user has chosen for it, and the last count. It is
// the model of the program and needs no window; windows change it here and listen to it.
//
//   Study study(line);
//   study.ChangeOptions([](Options& options) { options.StemmingActive = true; });
//   study.Recount(progress);
//   const CountPtr count = study.LastCount();
class Study {
 public:
  // Raises when the data file cannot be used. Other troubles are notices.
  explicit Study(const CommandLine& line, Questions questions = {});
  ~Study();
  void SetQuestions(Questions questions);  // notices that nobody has heard yet are told now

  // ---- Data (cases.cpp) ----
  DataFile& Data() { return data_; }
  const DataFile& Data() const { return data_; }
  // Of exactly the record with this number, also when the filter hides it; raises when there is none.
  // They may be asked while a pass reads the table.
  // Without formatting: raises when another program has changed the data file since. What is shown beside a result
  // tells the options that it was made with, as their choice of codes holds there too.
  // A text that the memo file does not hold is empty (TableCaseSource::UnreadableRecords).
  std::string CaseText(int record_number, int text_variable);
  OwnPassages CaseText(int record_number, int text_variable, const EngineOptions& result);
  std::string FieldText(int record_number, const std::string& field, const EngineOptions& result);
  // To edit.
  std::string StoredCaseText(int record_number, int text_variable);
  std::string BytesOfCaseText(int record_number, int text_variable);  // as they lie in the file
  bool HasFormattedTexts(int text_variable);  // going by the first that is there, so an empty one can become alike
  // Raises, ETextTooLong among others, and changes nothing then. An editor knows what became of the characters that
  // could not be shown.
  void SetCaseText(int record_number, int text_variable, const std::string& text,
                   const std::optional<TextOrigins>& origins = {});
  // Among the cases that pass the filter, in their order, from any case; nothing when there is none.
  enum class Step { First, Previous, Next, Last };
  std::optional<int> CaseFrom(int record_number, Step step);
  int PositionOfCase(int record_number);  // among them, from 1; 0 when the filter hides it
  // Raises, with a word for the user, when the name is that of a file that the study stands on.
  void RefuseOwnFile(const std::string& name) const;
  void CasesEdited();  // somebody wrote to the table: the count is out of date
  void LookAtData();   // the same when another program has

  // ---- Options ----
  const Options& GetOptions() const { return options_; }
  void ChangeOptions(const std::function<void(Options&)>& change);
  // For keys that only a window knows. SaveOptions() writes the file, and raises when it cannot.
  OptionsFile& Settings() { return settings_; }
  void SaveOptions();

  // ---- Dictionary and exclusion list ----
  WordFiles& Words() { return words_; }
  WordFile& Dictionary() { return words_.Dictionary(); }
  WordFile& ExclusionList() { return words_.ExclusionList(); }
  // Looks at the data and the word files again. Every pass begins with it, and whatever gives a result away. True
  // when a tree has new nodes afterwards.
  bool RefreshWordFiles();
  // What would become of these words in the dictionary, as things are.
  std::vector<EntryFate> FatesOf(const std::vector<std::string>& words);
  // The list must be open, and is switched on. Returns how many are new.
  int AddToExclusionList(const std::vector<std::string>& rows);

  // ---- Filter (filter.cpp) ----
  const CaseFilter& Filter() const { return filter_; }
  int RecordCount() { return data_.RecordCount(); }  // that pass it
  std::vector<std::string> FilterCategories();       // what a filter by content may ask for
  // When it is stopped (false) or raises, the filter of before is still in force.
  bool SetFilter(const CaseFilter& filter, TProgress& progress);
  // The user's filter of the last session, unless the host has set one. It may read all texts.
  void RestoreFilter(TProgress& progress);

  // ---- Passes. One at a time: a second one, asked for from the first one's progress, raises. ----
  CountPtr LastCount() const { return count_; }  // never null
  int Revision() const { return revision_; }     // goes up with every change that a count depends on
  bool CountIsOutdated() const { return count_->GetOrigin().revision != revision_; }
  Origin OriginNow() const;  // of a result that is about to be made
  bool RecountNeeded() const { return CountIsOutdated() || count_->Stopped(); }
  bool Recount(TProgress& progress);  // false when it was stopped or aborted
  // A keyword or leftover word is found where the last count found it.
  Contexts FindContexts(const std::string& word, KwicSource source, TProgress& progress);
  Phrases FindPhrases(TProgress& progress);
  // The names of the coded segments in the cases, sorted. They are read once (formatted_memos.cpp).
  std::vector<std::string> FindCodes(TProgress& progress);

  // Of any count of this study; its columns carry the labels of the values. It reads no cases.
  std::shared_ptr<const SortedCrosstab> Crosstab(const Count& count, const CrosstabChoices& choices,
                                                 TProgress& progress) const;

 private:
  friend class StudyListener;
  class Pass;

  void Tell(const std::function<void(StudyListener&)>& event);
  void Notice(const std::string& text);
  void TellOfTexts();  // how the data file's texts are read, when that may be wrong
  void TellOfKeptTexts();
  void Outdate();
  CountPtr MakeCount(TProgress& progress);
  OverlapAnswer AskAboutOverlaps(const OverlapQuestion& question);  // only about those that are new
  std::uint32_t SampleSeed();                                       // one random sample for each revision
  TField& TextField(int text_variable);
  void KeepingPlace(const std::function<void()>& look);
  void AtRecord(int record_number, const std::function<void()>& act);
  void ReportDamagedMemos();                                // those that passes have met
  std::vector<std::string> GoneCodes(TProgress& progress);  // that are chosen, and that no text has any more

  Options OptionsOfFilter(const Options& chosen_with) const;
  bool UseFilter(CaseFilter filter, Options chosen_with, TProgress& progress);
  bool RefreshFilter(TProgress& progress);  // false when it was stopped
  void GiveUpFilter(const CaseFilter& filter, const std::string& trouble, TProgress& progress);
  void WriteFilterKeys();

  DataFile data_;
  OptionsFile settings_;
  Options options_;
  CaseFilter filter_;
  std::map<std::string, int> without_value_;  // of a variable in the filter: how many pass
  Options filter_options_;                    // that its categories were chosen with
  int filter_revision_ = 0;                   // that its cases were found at
  bool filter_is_users_ = false;              // not the host's; the stored one has been restored or replaced
  std::set<std::string> overlaps_ignored_;    // by the user, as the question lists them
  CountPtr count_ = std::make_shared<Count>();
  int revision_ = 1;
  bool data_is_changed_ = false;  // by another program
  std::uint32_t sample_seed_ = 0;
  int sample_revision_ = 0;
  bool in_pass_ = false;
  MemoReader memos_;                               // for single cases; passes have their own
  std::optional<std::vector<std::string>> codes_;  // of the cases that pass the filter
  std::map<std::string, bool> codes_in_file_;      // whether a code that was chosen is there
  std::set<int> damaged_records_;                  // that the user knows of

  Questions questions_;
  std::string unheard_notices_;
  WordFiles words_;
  std::vector<std::string> lists_at_start_;  // SharedLists
  std::int64_t lists_before_ = 0;            // their sum in the last session, until the first count
  std::vector<StudyListener*> listeners_;
};

}  // namespace quillbox::study
