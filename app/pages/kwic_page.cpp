#include "app/pages/kwic_page.h"

#include <algorithm>

#include "app/export/grid_rows.h"
#include "app/report/kwic_report.h"
#include "controls/entry/ovc_combo_box.h"
#include "platform/base/numbers.h"
#include "workbench/form_parts.h"
#include "workbench/result_grid.h"
#include "workbench/table_files.h"

namespace quillbox {

using namespace workbench;

namespace {

constexpr int kKeywordChars = 24;  // room in the closed list and in the field

// Full paths of categories differ at their ends, so the open list cuts nothing off.
void FitDropDownWidth(TOvcComboBox& box) {
  constexpr int kMargins = 12, kWidest = 700;
  const TStringList& items = box.Items();
  size_t longest = 0;
  for (int i = 0; i < items.GetCount(); ++i) longest = std::max(longest, items.Text(i).size());
  int widest = 0;
  for (int i = 0; i < items.GetCount(); ++i)  // to measure 200,000 short words too would be slow
    if (2 * items.Text(i).size() >= longest && items.Text(i).size() > kKeywordChars / 2)
      widest = std::max(widest, box.Font().Metrics().Width(items.Text(i)));
  box.SetDroppedWidth(
      std::max(box.GetWidth(), std::min(widest + kMargins + SystemMetrics::scroll_bar_width, kWidest)));
}

}  // namespace

KwicPage::KwicPage(TComponent* owner, Workbench& workbench)
    : ResultPage(owner, workbench, "Key-Word-In-Context"), options_(study_) {
  BuildKeywordRow();
  BuildOrderRow();
  BuildList();
  KWICListChange();
}

void KwicPage::BuildKeywordRow() {
  auto* row = Make<TRow>(this);
  TComboBox* source = AddChoice(row, "&List:", {"Included", "Leftover", "User defined"});
  source->SetName("KWICList");
  options_.Tie(source, &EngineOptions::KWICList, [this] { KWICListChange(); });
  word_label_ = Make<TLabel>(row);
  kwic_word_ = Make<TOvcComboBox>(row, ocsDropDownList);
  kwic_word_->SetName("KWICWord");
  kwic_word_->SetMRUListCount(0);
  kwic_word_->AutoSearch = false;
  kwic_word_->SetDropDownCount(34);
  kwic_word_->SetWidthInChars(kKeywordChars);
  // Escape means its first item to such a box, and would put another word's contexts in the place of these.
  kwic_word_->AddHook(this, [](TControlEvent& event) {
    if (event.kind == TControlEvent::Kind::KeyDown && event.key->key == vkEscape) event.handled = true;
  });
  kwic_word_->OnDropDown = [this](TObject*) { FitDropDownWidth(*kwic_word_); };
  kwic_word_->OnChange = [this](TObject*) {
    if (!filling_) Go();
  };
  kwic_user_word_ = Make<TEdit>(row);
  kwic_user_word_->SetName("KwicUserWord");
  kwic_user_word_->SetWidthInChars(kKeywordChars);
  kwic_user_word_->OnChange = [this](TObject*) { get_kwic_->SetEnabled(!ChosenWord().empty()); };
  kwic_user_word_->OnKeyPress = [this](TObject*, char& key) {
    if (key != '\r') return;
    key = '\0';
    Go();
  };
  get_kwic_ = AddButton(row, "  &Go", "find", "Search text for keywords", [this] {
    Go();
    grid_->FocusIfPossible();
  });
  row->AddSpring();
  report_ = AddButton(row, "", "note", "Create keyword out of context report", [this] {
    if (BringUpToDate()) ShowKwicReport(workbench_, *contexts_);
  });
  report_->SetName("ReportBTN");
  AddTableButtons(row);
}

// ---- What the study tells ----

void KwicPage::OptionsChanged() {
  kwic_user_word_->SetCharCase(study_.GetOptions().CaseSensitive ? ecNormal : ecUpperCase);
  ShowState();
}

void KwicPage::CountEnded() {
  if (Showing()) FillWords();
  ShowState();
}

void KwicPage::SavingOptions(study::OptionsFile& file) {
  file.WriteInteger("KWIC Sort", kwic_sort_->GetItemIndex());
}

void KwicPage::Shown() {
  if (words_of_ != study_.LastCount()) FillWords();
  if (!contexts_) FitContexts();
  ShowCase();
  ShowState();
}

// ---- The keyword ----

std::string KwicPage::ChosenWord() const {
  if (Source() == KwicSource::UserDefined) return kwic_user_word_->GetText();
  return kwic_word_->GetItemIndex() < 0 ? std::string() : kwic_word_->Items().Text(kwic_word_->GetItemIndex());
}

// The list's own search would take "LORD" for "lord".
bool KwicPage::Choose(const std::string& word) {
  const TStringList& words = kwic_word_->Items();
  for (int i = 0; i < words.GetCount(); ++i) {
    if (words.Text(i) != word) continue;
    kwic_word_->SetItemIndex(i);
    return true;
  }
  return false;
}

void KwicPage::FillWords() {
  words_of_ = study_.LastCount();
  if (Source() == KwicSource::UserDefined) return;
  const WaitCursor wait;
  const std::string chosen = ChosenWord();
  const TS_StringList& counted = words_of_->CountedWords();
  TStringList& words = kwic_word_->Items();
  filling_ = true;
  words.BeginUpdate();
  words.Clear();
  for (int i = 0; i < counted.GetCount(); ++i)
    if (words_of_->IsKeyword(counted.Text(i)) == (Source() == KwicSource::Included)) words.Add(counted.Text(i));
  words.EndUpdate();
  // It names the word of the list below, if there is one.
  const bool named = !contexts_ ? Choose(chosen) : Source() == contexts_->options.KWICList && Choose(Keyword());
  if (!named) kwic_word_->SetItemIndex(contexts_ || words.Empty() ? -1 : 0);
  filling_ = false;
}

void KwicPage::KWICListChange() {
  const bool own = Source() == KwicSource::UserDefined;
  word_label_->SetCaption(Source() == KwicSource::Included ? "Key&word:" : "&Word:");
  word_label_->FocusControl = own ? static_cast<TWinControl*>(kwic_user_word_) : kwic_word_;
  kwic_word_->SetVisible(!own);
  kwic_user_word_->SetVisible(own);
  FillWords();
  OptionsChanged();
}

void KwicPage::ShowKeyword(const std::string& word, KwicSource source) {
  // It may come from the table of an older count, and have changed sides since.
  if (source != KwicSource::UserDefined)
    source = study_.LastCount()->IsKeyword(word) ? KwicSource::Included : KwicSource::Leftover;
  study_.ChangeOptions([source](study::Options& options) { options.KWICList = source; });
  KWICListChange();
  if (source == KwicSource::UserDefined)
    kwic_user_word_->SetText(word);
  else if (!Choose(word))
    kwic_word_->SetItemIndex(-1);
  BuildKwicList(word, source);
  grid_->FocusIfPossible();
}

// ---- The list ----

void KwicPage::BuildKwicList(const std::string& word, KwicSource source) {
  if (word.empty() || workbench_.PassRuns()) return;
  study_.RefreshWordFiles();
  // The words of the lists are those of a count, and are found as it found them.
  if (source != KwicSource::UserDefined && study_.CountIsOutdated() && !workbench_.Recount()) return;
  study::Contexts found;
  workbench_.RunPass([&](TProgress& progress) {
    found = study_.FindContexts(word, source, progress);
    order_of_rows_ = KwicOrder::CaseNumber;  // as they were found
    SortRows(found, progress);
  });
  const bool same = contexts_ && Keyword() == word && contexts_->options.KWICList == source;
  const auto show = [&] {
    contexts_ = std::move(found);
    ShowRows();
  };
  const workbench::CasePlace before = same && CurrentRow() ? PlaceOf(*CurrentRow()) : workbench::CasePlace{};
  same ? FillKeepingRow(show) : show();
  // A text may have many, and one of them may be gone.
  for (size_t i = 0; same && i < contexts_->rows.size(); ++i) {
    const KwicRow& row = contexts_->rows[i];
    if (row.RecordNumber == before.record_number && row.TextVariable == before.text_variable &&
        row.Position == before.position)
      ChooseRow(*grid_, static_cast<int>(i) + 1);
  }
  // Whatever was chosen meanwhile; no other word stands above the list of one that is no longer counted.
  if (source == Source() && source != KwicSource::UserDefined && !Choose(word)) kwic_word_->SetItemIndex(-1);
  FitContexts();
  TableMade(contexts_->origin);
}

void KwicPage::Remake() {
  if (contexts_) BuildKwicList(Keyword(), contexts_->options.KWICList);
}

const study::Contexts* KwicPage::WholeList() {
  if (!contexts_) return nullptr;
  if (IsOutdated() || !contexts_->origin.stopped.empty()) Remake();
  return IsOutdated() || !contexts_->origin.stopped.empty() ? nullptr : List();
}

bool KwicPage::IsOutdated() const {
  if (!contexts_) return false;
  const EngineOptions &then = contexts_->options, &now = study_.GetOptions();
  const bool other_window = now.ContextDelimitor == ContextDelimiter::WindowOfWords &&
                            (now.NbWords != then.NbWords || now.WithinSentence != then.WithinSentence);
  return ResultPage::IsOutdated() || now.ContextDelimitor != then.ContextDelimitor || other_window ||
         now.ParagraphMarks != then.ParagraphMarks;
}

std::string KwicPage::Choices() const {
  return contexts_ ? "\r\nKeyword: " + Keyword() + "\r\nOrder: " + kwic_sort_->Items().Text(order_of_rows_) : "";
}

// In a file the contexts have names, and dates are dates.
void KwicPage::SaveTable() {
  const auto rows = study::KwicListRows(contexts_->rows, study_.Data());
  const auto table = GridOfRows(*rows);
  table->OnGetCellColor = grid_->OnGetCellColor;
  SaveTableToDisk(workbench_, TableTitle(), GetOrigin(), *table);
}

std::string KwicPage::StateText() const {
  if (contexts_) return "Number of items: " + IntToStr(static_cast<int>(contexts_->rows.size()));
  const bool no_keyword = Source() == KwicSource::Included && kwic_word_->Items().Empty();
  return no_keyword ? study_.LastCount()->NoKeywordText() : "";
}

std::string KwicPage::OutdatedText() const {
  return ChosenWord().empty() ? ResultPage::OutdatedText() : "  (out of date: press Go)";
}

void KwicPage::ShowState() {
  get_kwic_->SetEnabled(!ChosenWord().empty());
  report_->SetEnabled(HasTable() && contexts_->options.ContextDelimitor == study_.GetOptions().ContextDelimitor);
  ResultPage::ShowState();
}

}  // namespace quillbox
