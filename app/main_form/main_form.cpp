#include "app/main_form/main_form.h"

#include <cstdio>
#include <exception>
#include <functional>

#include "analysis_windows/dendrogram/dendrogram_window.h"
#include "app/case_editor/case_editor.h"
#include "app/export/export_dialog.h"
#include "app/filter/filter_dialog.h"
#include "app/host_results/results_for_host.h"
#include "app/pages/crosstab_page.h"
#include "app/pages/dictionary_page.h"
#include "app/pages/frequency_page.h"
#include "app/pages/kwic_page.h"
#include "app/pages/options_page.h"
#include "app/pages/phrase_page.h"
#include "app/report/report_window.h"
#include "controls/entry/controller.h"
#include "dictionaries/drag_editor.h"
#include "dictionaries/overlap_dialog.h"
#include "platform/base/ansi.h"
#include "platform/base/counted.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/dialogs.h"
#include "workbench/form_parts.h"
#include "workbench/settings.h"
#include "workbench/text_dialog.h"

namespace quillbox {

using namespace workbench;

namespace {
constexpr const char* kMainPositionKey = "Main window";
}

TForm1::TForm1(study::Study& study) : Workbench(study), StudyListener(study), words_(*this) {
  SetCaption(ExtractFileName(study.Data().FileName()) + " - Quillbox");
  new TOvcController(this);  // gives the tabs their keys
  SetClientSize(1000, 700);
  SetPosition(poScreenCenter);
  auto* column = Make<TColumn>(this);
  column->Padding = column->Spacing = 4;
  column->SetAlign(alClient);
  // The pages say things from the start, so the status line is there before them.
  notebook_ = Make<TOvcNotebook>(column);
  BuildFrame(column);
  BuildPages();
  ShowStudy();
}

TForm1::~TForm1() = default;

void TForm1::BuildPages() {
  notebook_->SetStretch(1);
  notebook_->SetTabHeight(26);
  pages_.push_back(new DictionaryPage(this, *this, words_));
  pages_.push_back(new OptionsPage(this, *this));
  pages_.push_back(frequencies_ = new FrequencyPage(this, *this));
  pages_.push_back(crosstab_ = new CrosstabPage(this, *this));
  pages_.push_back(kwic_ = new KwicPage(this, *this));
  pages_.push_back(new PhrasePage(this, *this));
  for (MainPage* page : pages_) {
    page->SetParent(notebook_->AddPage(page->Title()));
    page->SetAlign(alClient);
  }
  notebook_->OnPageChange = [this](TObject*, int, bool& allow) { allow = allow && !PassRuns(); };
  notebook_->OnPageChanged = [this](TObject*, int) { PageChanged(); };
}

// Below the pages: what happened last, then which cases are visited and the commands that
// belong to no page.
void TForm1::BuildFrame(TWinControl* parent) {
  bar_ = Make<PassBar>(parent, *this);
  bar_->SetName("Info");
  cases_ = Make<TLabel>(Make<TColumn>(parent));
  cases_->SetName("Panel5");
  cases_->WordWrap = true;
  cases_->SetStretch(1);  // a long filter widens no window
  auto* row = Make<TRow>(parent);
  row->AddSpring();
  recount_ = AddCommand(row, "&Recount", "refresh", "Count the words again with the present options", [this] {
    if (Recount()) PageInFront().Recounted();
  });
  statistics_ = AddCommand(row, "Statistics...", "info", "Figures of the last count", [this] {
    const study::CountPtr count = GetStudy().LastCount();
    const study::Origin& origin = count->GetOrigin();
    ShowText("Statistics", "Figures of the last count:",
             count->StatisticsText(false) + origin.For(study::Reader::Table, GetStudy().Revision()) +
                 origin.word_lists.text);
  });
  tree_button_ = AddCommand(row, "Dendrogra&m", "dendrogram", "", [this] { TreeButtonClick(); });
  tree_button_->SetName("TreeButton");
  AddCommand(row, "Filter", "filter", "Choose the cases to analyse", [this] { FilterButtonClick(); });
  AddCommand(row, "Export", "save", "Save results as a data file or a table", [this] { ExportClick(); });
  AddButton(row, "Close", "close", "", [this] { Close(); });
}

TButton* TForm1::AddCommand(TWinControl* row, const std::string& caption, const std::string& glyph,
                            const std::string& hint, std::function<void()> command) {
  return AddButton(row, caption, glyph, hint, [this, command = std::move(command)] {
    if (PassRuns())
      Beep();
    else
      command();
  });
}

// ---- Beginning ----

void TForm1::DoShow() {
  if (!std::exchange(started_, true)) {
    RestoreWindowPosition(*this, kMainPositionKey);
    Application().Post(this, [this] { Start(); });  // what it says and does needs a window that is seen
  }
  TForm::DoShow();
}

void TForm1::Start() {
  study::Study& study = GetStudy();
  study.SetQuestions({AskAboutOverlaps, ConfirmLoss, {}});  // all that there is to say comes at once
  RunPass([&](TProgress& progress) { study.RestoreFilter(progress); });
  study.SetQuestions({AskAboutOverlaps, ConfirmLoss, [this](const std::string& text) { TellNotice(text); }});
}

// Behind a window that comes up during a pass the pages would still show what was before.
void TForm1::TellNotice(const std::string& text) {
  if (!PassRuns()) return ShowMessage(text);
  notices_ += (notices_.empty() ? "" : "\r\n\r\n") + text;
}

// The user may come back from an editor. The files are read when she asks for something.
void TForm1::Activate() {
  if (!PassRuns()) GetStudy().LookAtData();
  if (GetStudy().Words().ChangedOutside()) recount_->SetEnabled(true);
  TForm::Activate();
}

// ---- Following the study ----

void TForm1::ShowStudy() {
  study::Study& study = GetStudy();
  const study::CountPtr count = study.LastCount();
  const study::Options& options = study.GetOptions();
  const bool counted = count->Exists() && !study.CountIsOutdated();
  cases_->SetCaption(AsCaption((counted ? count->GetOrigin() : study.OriginNow()).For(study::Reader::CasesLine)));
  recount_->SetEnabled(study.RecountNeeded());
  statistics_->SetEnabled(study.LastCount()->Exists());
  notebook_->GetPage(kCrosstab)->SetEnabled(!options.CrossInfo);
  // Keywords or cases: one of them must be few enough, as far as the count still tells.
  const bool too_many =
      !study.CountIsOutdated() &&
      std::min(count->CasesProcessed(), count->IncludedWords().GetCount()) > clustering::kMostItems;
  tree_button_->SetEnabled(!options.CrossInfo && !too_many);
  tree_button_->SetHint(too_many
                            ? Format("A dendrogram takes at most %d keywords or cases", {clustering::kMostItems})
                            : "Display dendrogram of keywords");
  ShowState(StateText());  // a page with results says more, after this
}

std::string TForm1::StateText() const {
  const study::CountPtr count = GetStudy().LastCount();
  const study::DataFile& data = GetStudy().Data();
  if (!count->Exists())
    return ExtractFileName(data.FileName()) + ", " + Counted(std::ssize(data.TextVariables()), "text variable") +
           ". Turn to a result page to count the words.";
  return GetStudy().RecountNeeded()
             ? count->GetOrigin().stopped
             : Counted(count->WordsProcessed(), "word") + " counted in " + Counted(count->CasesProcessed(), "case");
}

void TForm1::CountEnded() {
  ShowStudy();
  count_is_new_ = true;
}

// Whoever has counted, the page in front follows as soon as it may run a pass of its own.
void TForm1::PassEnded() {
  if (std::uncaught_exceptions() > 0) close_after_pass_ = false;  // she reads first why nothing was saved
  Application().Post(this, [this] {
    if (PassRuns()) return;  // this one will end too
    if (close_after_pass_) return Close();
    if (std::exchange(count_is_new_, false)) PageInFront().CountArrived();
    if (const std::string notices = std::exchange(notices_, {}); !notices.empty()) ShowMessage(notices);
  });
}

// ---- Pages ----

void TForm1::TurnTo(PageNumber page) {
  if (notebook_->GetPageIndex() == page)
    PageChanged();
  else
    notebook_->SetPageIndex(page);
}

void TForm1::PageChanged() {
  if (PageInFront().ShowsCounts()) {
    GetStudy().RefreshWordFiles();
    // What a stopped count found is looked at as it is, until an option changes.
    if (GetStudy().CountIsOutdated()) Recount();
  }
  count_is_new_ = false;
  ShowState(StateText());
  PageInFront().Shown();
}

// ---- Commands ----

void TForm1::ShowKeyword(const std::string& word, KwicSource source) {
  if (PassRuns()) return Beep();
  if (!IsActive()) Show();  // another window has asked
  TurnTo(kKwic);
  kwic_->ShowKeyword(word, source);
}

bool TForm1::EditCase(const CasePlace& place) {
  if (PassRuns()) return false;
  GetStudy().Data().RefuseToReadChanges();
  CaseEditor editor(*this, place, edits_texts_);
  const ScopedValue open(case_editor_, &editor);
  return editor.Edit();
}

void TForm1::OpenDragEditor(std::shared_ptr<const PhraseList> phrases) {
  if (PassRuns() || !words_.HaveDictionary()) return;
  if (!drag_editor_) drag_editor_ = std::make_unique<TDragDictDlg>(*this, words_);
  drag_editor_->Open(std::move(phrases));
}

void TForm1::FilterButtonClick() {
  study::Study& study = GetStudy();
  CaseFilter filter = study.Filter();
  if (!TOpFilter(study.Data(), study.FilterCategories(), study.GetOptions().Segments.Mode).Ask(filter)) return;
  const PassEnd end = RunPass([&](TProgress& progress) { study.SetFilter(filter, progress); });
  if (end == PassEnd::Stopped && study.Filter() != filter)
    return ShowStatusText("Stopped: the filter has not been changed");
  PageInFront().FilterChanged();
}

dendrogram::TDendrogram& TForm1::Dendrogram() {
  if (!dendrogram_) dendrogram_ = std::make_unique<dendrogram::TDendrogram>(*this);
  return *dendrogram_;
}

// Also after a stopped count: the window counts again before it shows anything.
void TForm1::TreeButtonClick() { Dendrogram().Open(); }

void TForm1::ExportClick() {
  if (!RecountIfNeeded()) return ShowStatusText("Nothing was saved");
  ExportSources sources{frequencies_->Grid(), frequencies_->TableTitle(), {}};
  if (kwic_->List()) sources.contexts = [this] { return kwic_->WholeList(); };
  ExportResults(*this, sources);
}

// ---- Closing ----

bool TForm1::OfferResults() {
  const study::CountPtr count = GetStudy().LastCount();
  const auto table = [](const char* caption, const ResultPage& page, bool is_current, const std::string& choices) {
    HostResult result{caption, {}, choices + page.GetOrigin().For(study::Reader::Program)};
    if (page.HasTable() && is_current) result.text = TextOfTable(page.Grid());
    return result;
  };
  // The frequencies are those of the last count, like the word statistics, whatever has changed since.
  std::vector<HostResult> results = {{"Word &statistics", [count](TProgress&) { return count->StatisticsText(); },
                                      count->GetOrigin().For(study::Reader::Program)},
                                     table("&Frequency table", *frequencies_, true, {}),
                                     table("&Crosstab", *crosstab_, !crosstab_->IsOutdated(), {}),
                                     table("&Key-Word-In-Context", *kwic_, !kwic_->IsOutdated(), kwic_->Choices()),
                                     {"&Dendrogram", {}}};
  const int keywords = count->IncludedWords().GetCount();
  if (keywords > 1 && keywords <= clustering::kMostItems && !count->Options().CrossInfo)
    results.back().text = [this](TProgress& progress) { return Dendrogram().ListingForHost(progress); };
  return OfferResultsToHost(*this, results);
}

bool TForm1::CloseQuery() {
  close_after_pass_ = PassRuns();
  if (close_after_pass_) {  // the pass ends first; nothing that it works on may go
    if (!PassSaves()) StopPass();
    return false;
  }
  if (!words_.MayClose()) return false;
  try {
    GetStudy().SaveOptions();
  } catch (const Exception& error) {
    ShowErrorBox("The options could not be saved.\r\n\r\n" + error.Message());
  }
  try {
    if (!OfferResults()) return false;
    if (dendrogram_ && dendrogram_->GetVisible()) dendrogram_->Close();
    if (drag_editor_ && drag_editor_->GetVisible()) drag_editor_->Close();
    SaveWindowPosition(*this, kMainPositionKey);
  } catch (const Exception& error) {  // a full disk must not keep the program open
    ShowErrorBox(error.Message());
  }
  return TForm::CloseQuery();
}

void TForm1::EndAtOnce() {
  StopPass();
  const auto save = [](const std::function<void()>& what) {
    try {
      what();
    } catch (const std::exception& error) {  // nobody is there to answer a box
      std::fprintf(stderr, "%s\n", AnsiToUtf8(error.what()).c_str());
    }
  };
  save([this] {
    if (case_editor_) case_editor_->KeepUnsaved();
  });
  save([this] {
    for (TForm* form : Screen().Forms())
      if (auto* report = dynamic_cast<TReportDlg*>(form)) report->KeepUnsaved(GetStudy().Data().FileName());
  });
  save([this] { GetStudy().Words().KeepUnsaved(); });
  save([this] {
    GetStudy().SaveOptions();
    SaveWindowPosition(*this, kMainPositionKey);
  });
  Application().Terminate();
}

}  // namespace quillbox
