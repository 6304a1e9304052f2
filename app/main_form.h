#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "app/data_file.h"
#include "app/main_page.h"
#include "app/options_file.h"
#include "engine/engine.h"
#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

class TAdvStringGrid;
class TOvcController;
class TOvcMeter;
class TOvcNotebook;
class DictionaryPage;
class OptionsPage;
class FrequencyPage;
class CrosstabPage;
class KwicPage;
class PhrasePage;

// The main window: the six pages, the status line with the Stop button, and what the
// pages share: data file, engine, options, and the one way to run a long pass.
class TForm1 : public TForm {
 public:
  enum PageNumber { kDictionaries, kOptions, kFrequencies, kCrosstab, kKwic, kPhrases };

  explicit TForm1(DataFile& data);
  ~TForm1() override;

  DataFile& Data;
  Engine TextEngine;
  OptionsFile Options;

  DictionaryPage& Dictionaries() { return *dictionaries_; }
  OptionsPage& OptionControls() { return *options_; }
  FrequencyPage& Frequencies() { return *frequencies_; }
  CrosstabPage& Crosstab() { return *crosstab_; }
  KwicPage& Kwic() { return *kwic_; }
  PhrasePage& Phrases() { return *phrases_; }
  TOvcNotebook& Notebook() { return *notebook_; }
  void TurnTo(PageNumber page);  // also when it is shown already: the page gets its Shown()

  // ---- Counting ----
  bool Loading() const { return loading_; }
  bool RecountNeeded() const { return recount_needed_; }
  void SetRecountNeeded();               // any option change that the counts depend on
  void SimplyReActivate();               // the same, after looking whether the files named exist
  void CrossInfoClick();                 // the crosstab page follows its option
  bool CountWords();                     // false when refused, aborted or stopped
  EngineOptions CurrentOptions() const;  // as the controls stand now
  void PrepareDictionaries();            // brings IncludedList up to date without counting

  // Runs a pass: one at a time, with hourglass, gauge and Stop button, and everything
  // put back whatever happens. False when another one runs, or when it is
  // stopped before it begins.
  bool RunPass(const std::function<void(TProgress&)>& pass);
  void StopButtonClick();  // ends the pass that runs
  bool StopPressed() const { return stop_pressed_; }

  // ---- Status ----
  void ShowStatusText(const std::string& text);
  void ShowRecordCount();
  std::string NoKeywordText() const;  // why the last count has no included words

  // ---- Commands that several pages offer ----
  void ShowKeyword(const std::string& word, KwicSource source);  // turns to its contexts
  void AddToExclusionList(const std::vector<std::string>& words);
  bool AddToDictionary(const std::vector<std::string>& words);  // asks for the category
  void SaveTableToDisk(const std::string& title, TAdvStringGrid& grid);
  void PrintTheGrid(const std::string& title, TAdvStringGrid& grid);
  void UpdateResultButtons();
  // "Save" and "Print" for a page's table; on when the table has data.
  void AddTableButtons(TWinControl* row, const std::string& title, std::function<TAdvStringGrid&()> grid);

  // Every button of the window is made here, so that its look can change in one place.
  TButton* AddButton(TWinControl* parent, const std::string& caption, const std::string& glyph,
                     const std::string& hint, std::function<void()> on_click);

 protected:
  void DoShow() override;      // first time: options, dictionary, lists
  bool CloseQuery() override;  // stops a running pass first; saves options, offers results to the host

 private:
  class Progress;
  void BuildWindow();
  void BuildFrame();
  void LoadOptions();
  bool SaveOptions();
  void ApplyStoredFilter(const std::string& expression);
  void ShowStopButton(bool on);
  void ShowStatistics();
  void RecountClick();
  void FilterButtonClick();
  void PageChange(int page, bool& allow);
  void PageChanged(int page);
  std::vector<MainPage*> Pages() const;

  TOvcController* controller_ = nullptr;
  TOvcNotebook* notebook_ = nullptr;
  DictionaryPage* dictionaries_ = nullptr;
  OptionsPage* options_ = nullptr;
  FrequencyPage* frequencies_ = nullptr;
  CrosstabPage* crosstab_ = nullptr;
  KwicPage* kwic_ = nullptr;
  PhrasePage* phrases_ = nullptr;

  TLabel* info_ = nullptr;
  TPanel* panel5_ = nullptr;
  TButton* stop_button_ = nullptr;
  TButton* recount_ = nullptr;
  TButton* statistics_ = nullptr;
  TOvcMeter* gauge1_ = nullptr;

  struct TableButton {
    TButton* button;
    std::function<TAdvStringGrid&()> grid;
  };
  std::vector<TableButton> table_buttons_;

  Progress* progress_ = nullptr;  // of the pass that runs
  bool loading_ = true;
  bool recount_needed_ = true;  // the counts are not those of the present options
  bool recount_due_ = true;     // the next result page counts; false after a stopped count
  bool stop_pressed_ = false;
  bool close_after_pass_ = false;
  bool first_show_ = true;
};

}  // namespace quillbox
