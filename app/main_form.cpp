#include "app/main_form.h"

#include "app/crosstab_page.h"
#include "app/dictionary_page.h"
#include "app/export_dialog.h"
#include "app/filter_dialog.h"
#include "app/frequency_page.h"
#include "app/kwic_page.h"
#include "app/options_page.h"
#include "app/phrase_page.h"
#include "app/result_grid.h"
#include "app/results_for_host.h"
#include "app/window_position.h"
#include "controls/entry/controller.h"
#include "controls/entry/meter.h"
#include "controls/entry/notebook.h"
#include "dictionaries/overlap_dialog.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"

namespace quillbox {

// Shows how far a pass is, and passes on that the user pressed Stop.
class TForm1::Progress : public WindowProgress {
 public:
  explicit Progress(TForm1& main) : main_(main) {}

  void Percent(double percent) override {
    main_.gauge1_->SetVisible(percent > 0);
    main_.gauge1_->SetPercent(static_cast<int>(Round(percent)));
  }
  void Status(const std::string& text) override { main_.ShowStatusText(text); }

 private:
  TForm1& main_;
};

TForm1::TForm1(DataFile& data) : Data(data), Options(Data.FileName()) {
  SetCaption(ExtractFileName(Data.FileName()) + " - Quillbox");
  controller_ = new TOvcController(this);
  SetMinSize(832, 560);
  SetClientSize(1000, 700);
  SetPosition(poScreenCenter);
  BuildWindow();
  BuildFrame();
  TextEngine.OnOverlaps = AskAboutOverlaps;
}

TForm1::~TForm1() = default;

void TForm1::BuildWindow() {
  auto* column = Make<TColumn>(this);
  column->Padding = 8;
  column->Spacing = 8;
  column->SetAlign(alClient);
  notebook_ = Make<TOvcNotebook>(column);
  notebook_->SetStretch(1);
  notebook_->SetTabHeight(26);

  dictionaries_ = new DictionaryPage(*this);
  options_ = new OptionsPage(*this);
  frequencies_ = new FrequencyPage(*this);
  crosstab_ = new CrosstabPage(*this);
  kwic_ = new KwicPage(*this);
  phrases_ = new PhrasePage(*this);
  for (MainPage* page : Pages()) {
    page->SetParent(notebook_->AddPage(page->Title()));
    page->SetAlign(alClient);
  }
  notebook_->OnPageChange = [this](TObject*, int page, bool& allow) { PageChange(page, allow); };
  notebook_->OnPageChanged = [this](TObject*, int page) { PageChanged(page); };
}

// Below the pages: what happened last and which cases are visited on the left, the
// commands that belong to no page on the right.
void TForm1::BuildFrame() {
  auto* row = Make<TRow>(static_cast<TWinControl*>(notebook_->GetParent()));
  row->Spacing = 8;
  auto* status = Make<TColumn>(row);
  status->SetStretch(1);
  info_ = Make<TLabel>(status);
  info_->EndEllipsis = true;
  info_->SetStretch(1);  // a long text gives way to the buttons
  info_->SetName("Info");

  auto* state = Make<TRow>(status);
  state->SetMinSize(0, 28);  // with and without the Stop button
  panel5_ = Make<TPanel>(state);
  panel5_->Alignment = taLeftJustify;
  panel5_->SetName("Panel5");
  panel5_->SetStretch(1);
  stop_button_ = AddButton(state, "Sto&p", "stop", "End the running pass (Esc); what it found so far stays",
                           [this] { StopButtonClick(); });
  stop_button_->Cancel = true;
  stop_button_->Hide();
  gauge1_ = Make<TOvcMeter>(state);
  gauge1_->SetMinSize(200, 18);
  gauge1_->SetUsedColor(RGB(0x2F, 0x6F, 0xB7));
  gauge1_->Hide();

  recount_ = AddButton(row, "&Recount", "refresh", "Count the words again with the present options",
                       [this] { RecountClick(); });
  statistics_ = AddButton(row, "Statistics...", "info", "Figures of the last count", [this] { ShowStatistics(); });
  AddButton(row, "Filter", "filter", "Choose the cases to analyse", [this] { FilterButtonClick(); });
  AddButton(row, "Export", "save", "Save results as a data file or a table", [this] { ExportResults(*this); });
  AddButton(row, "Close", "close", "", [this] { Close(); });
}

TButton* TForm1::AddButton(TWinControl* parent, const std::string& caption, const std::string& glyph,
                           const std::string& hint, std::function<void()> on_click) {
  auto* button = Make<TButton>(parent, caption);
  if (!glyph.empty()) button->SetGlyph(NamedGlyph(glyph));
  button->SetHint(hint);
  button->OnClick = [call = std::move(on_click)](TObject*) { call(); };
  return button;
}

std::vector<MainPage*> TForm1::Pages() const {
  return {dictionaries_, options_, frequencies_, crosstab_, kwic_, phrases_};
}

void TForm1::DoShow() {
  if (first_show_) {
    first_show_ = false;
    RestoreWindowPosition(*this);
    LoadOptions();
    ShowRecordCount();
    ShowStatusText(Format("%s, %d text variable(s). Turn to a result page to count the words.",
                          {ExtractFileName(Data.FileName()), static_cast<int>(Data.TextVariables().size())}));
  }
  TForm::DoShow();
}

// ---- Options ----

void TForm1::LoadOptions() {
  loading_ = true;
  for (MainPage* page : Pages()) page->LoadOptions(Options);
  loading_ = false;
  if (!Data.Filter.FilterActive) {
    const std::string filter = Options.ReadString("Record filter", "");
    if (!filter.empty()) ApplyStoredFilter(filter);
  }
  dictionaries_->CheckFiles();
  const bool crosstab = !CurrentOptions().CrossInfo;
  notebook_->GetPage(kCrosstab)->SetEnabled(crosstab);
  SetRecountNeeded();
}

// A filter that the fields of the file no longer allow is dropped with a word.
void TForm1::ApplyStoredFilter(const std::string& expression) {
  CaseFilter filter;
  filter.FilterActive = true;
  filter.FilterExpression = expression;
  try {
    WindowProgress progress;
    TextEngine.BuildCaseFilterIndex(Data.Table1(), Data.OwnIndexFile(), filter, Data.Cases(), progress);
    Data.Filter = filter;
  } catch (const Exception& error) {
    ShowErrorBox("The stored record filter \"" + expression + "\" cannot be used; all cases are shown.\r\n\r\n" +
                 error.Message());
  }
}

bool TForm1::SaveOptions() {
  for (const MainPage* page : Pages()) page->SaveOptions(Options);
  Options.WriteString("Record filter", Data.Filter.FilterActive ? Data.Filter.FilterExpression : "");
  try {
    Options.Save();
    return true;
  } catch (const Exception& error) {
    ShowErrorBox("The options could not be saved.\r\n\r\n" + error.Message());
    return false;
  }
}

EngineOptions TForm1::CurrentOptions() const {
  EngineOptions options;
  for (const MainPage* page : Pages()) page->TakeOptions(options);
  return options;
}

void TForm1::SetRecountNeeded() {
  if (loading_) return;
  recount_needed_ = recount_due_ = true;
  recount_->SetEnabled(true);
  for (MainPage* page : Pages()) page->OptionsChanged();
}

void TForm1::SimplyReActivate() {
  if (loading_) return;
  dictionaries_->CheckFiles();
  SetRecountNeeded();
}

void TForm1::CrossInfoClick() {
  notebook_->GetPage(kCrosstab)->SetEnabled(!CurrentOptions().CrossInfo);
  SetRecountNeeded();
}

// ---- Passes ----

bool TForm1::RunPass(const std::function<void(TProgress&)>& pass) {
  RunningPass token;
  if (!token) return false;
  Progress progress(*this);
  struct Frame {
    explicit Frame(TForm1& form, Progress& progress) : main(form) {
      main.progress_ = &progress;
      main.stop_pressed_ = false;
      main.ShowStopButton(true);
    }
    ~Frame() {
      main.progress_ = nullptr;
      main.gauge1_->Hide();
      main.ShowStopButton(false);
      if (main.close_after_pass_) Application().Post(&main, [form = &main] { form->Close(); });
    }
    TForm1& main;
    WaitCursor cursor;
  } frame(*this, progress);
  if (stop_pressed_) return false;
  pass(progress);
  return true;
}

void TForm1::ShowStopButton(bool on) {
  panel5_->SetVisible(!on);
  stop_button_->SetVisible(on);
  statistics_->SetEnabled(!on);
  Application().ProcessMessages();
}

void TForm1::StopButtonClick() {
  if (!progress_) return;
  stop_pressed_ = true;
  progress_->Stop();
}

bool TForm1::CountWords() {
  if (RunningPass::Active()) return false;
  dictionaries_->SaveTrees();
  dictionaries_->CheckFiles();
  const auto show_counts = [this] {
    for (MainPage* page : Pages()) page->CountsChanged();
    UpdateResultButtons();
  };
  bool counted = false;
  try {
    RunPass([&](TProgress& progress) {
      recount_due_ = false;
      for (MainPage* page : Pages()) page->CountStarts();
      TextEngine.Options = CurrentOptions();
      counted = TextEngine.CountWords(Data.Cases(), progress);
    });
  } catch (...) {  // the pages must not stay as they are during a count
    show_counts();
    throw;
  }
  for (const std::string& warning : TextEngine.Warnings) ShowMessage(warning);
  if (counted && !stop_pressed_) {
    recount_needed_ = false;
    recount_->SetEnabled(false);
  }
  show_counts();
  return counted && !stop_pressed_;
}

void TForm1::RecountClick() {
  CountWords();
  if (!RunningPass::Active()) TurnTo(static_cast<PageNumber>(notebook_->GetPageIndex()));
}

void TForm1::PrepareDictionaries() {
  if (!recount_needed_ || RunningPass::Active()) return;
  dictionaries_->SaveTrees();
  TextEngine.Options = CurrentOptions();
  WaitCursor wait;
  TextEngine.PrepareDictionaries();
  dictionaries_->TakeOverOverlap();
}

// ---- Pages ----

void TForm1::TurnTo(PageNumber page) {
  if (notebook_->GetPageIndex() == page)
    PageChanged(page);
  else
    notebook_->SetPageIndex(page);
}

void TForm1::PageChange(int page, bool& allow) {
  if (!loading_ && RunningPass::Active()) allow = false;
}

void TForm1::PageChanged(int page) {
  if (loading_) return;
  // What a stopped count found is looked at as it is, until an option changes.
  const bool shows_counts = page == kFrequencies || page == kCrosstab || page == kKwic;
  if (shows_counts && recount_needed_ && recount_due_) CountWords();
  Pages()[static_cast<size_t>(page)]->Shown();
  UpdateResultButtons();
}

void TForm1::ShowKeyword(const std::string& word, KwicSource source) {
  if (RunningPass::Active()) return;
  TurnTo(kKwic);
  kwic_->ShowKeyword(word, source);
}

void TForm1::AddToExclusionList(const std::vector<std::string>& words) {
  if (dictionaries_->AddToExclusionList(words) > 0) SetRecountNeeded();
}

bool TForm1::AddToDictionary(const std::vector<std::string>& words) { return dictionaries_->AskForCategory(words); }

void TForm1::AddTableButtons(TWinControl* row, const std::string& title, std::function<TAdvStringGrid&()> grid) {
  TButton* save = AddButton(row, "", "save", "Save this table", [=, this] { SaveTableToDisk(title, grid()); });
  TButton* print = AddButton(row, "", "print", "Print this table", [=, this] { PrintTheGrid(title, grid()); });
  for (TButton* button : {save, print}) {
    button->SetEnabled(false);
    table_buttons_.push_back({button, grid});
  }
}

void TForm1::UpdateResultButtons() {
  for (const TableButton& button : table_buttons_) button.button->SetEnabled(HasData(button.grid()));
}

// ---- Status ----

void TForm1::ShowStatusText(const std::string& text) {
  info_->SetCaption(text);
  info_->Update();
}

void TForm1::ShowRecordCount() {
  std::string text = "Number of cases: " + IntToStr(Data.RecordCount());
  const std::string& expression = Data.Filter.FilterExpression;
  const std::string description = Data.Filter.Description();
  if (Data.Filter.FilterActive) {
    text += "  Filter: " + expression;
    if (!description.empty()) text += (expression.empty() ? "" : " AND ") + description;
  }
  panel5_->SetCaption(text);
}

std::string TForm1::NoKeywordText() const {
  const EngineOptions& options = TextEngine.Options;
  if (options.SubstitutionActive && !options.ForceInclude) return "The texts hold no word of the dictionary.";
  return Format("No keyword reaches the minimum of %d (Options: Add words with).", {options.MinStat});
}

void TForm1::ShowStatistics() { ShowMessage(StatisticsText(TextEngine)); }

void TForm1::FilterButtonClick() {
  if (RunningPass::Active()) return;
  PrepareDictionaries();
  info_->Update();
  CaseFilter filter = Data.Filter;
  if (!AskForCaseFilter(*this, filter)) return;
  bool built = false;
  RunPass([&](TProgress& progress) {
    built = TextEngine.BuildCaseFilterIndex(Data.Table1(), Data.OwnIndexFile(), filter, Data.Cases(), progress);
  });
  if (!built) return;  // stopped: the old filter still holds
  Data.Filter = filter;
  SetRecountNeeded();
  ShowRecordCount();
}

// ---- Closing ----

bool TForm1::CloseQuery() {
  if (progress_) {  // the pass ends first; nothing that it works on may go
    close_after_pass_ = true;
    StopButtonClick();
    return false;
  }
  close_after_pass_ = false;
  if (!dictionaries_->MayClose()) return false;
  SaveOptions();
  try {
    if (!OfferResultsToHost(*this)) return false;
    SaveWindowPosition(*this);
  } catch (const Exception& error) {  // a full disk must not keep the program open
    ShowErrorBox(error.Message());
  }
  return TForm::CloseQuery();
}

}  // namespace quillbox
