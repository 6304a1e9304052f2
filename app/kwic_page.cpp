#include "app/kwic_page.h"

#include <algorithm>

#include "app/dictionary_page.h"
#include "app/form_parts.h"
#include "app/kwic_report.h"
#include "app/main_form.h"
#include "app/result_grid.h"
#include "controls/entry/ovc_combo_box.h"
#include "engine/tokenizer.h"
#include "platform/base/numbers.h"
#include "platform/ui/printers.h"

namespace quillbox {
namespace {

enum Column { kRecord, kLeft, kKeyword, kRight, kFirstValue };
constexpr TColor kKeywordColor = RGB(0x1F, 0x5F, 0xB0);

std::vector<std::string> Headings(const DataFile& data) {
  std::vector<std::string> headings = {"RECNO", "", "KEYWORD", ""};
  headings.insert(headings.end(), data.OtherVariables().begin(), data.OtherVariables().end());
  if (data.TextVariables().size() > 1) headings.push_back("VARIABLE");
  return headings;
}

}  // namespace

KwicPage::KwicPage(TForm1& main) : MainPage(main), window_(&main) {
  auto* keyword = Make<TRow>(this);
  kwic_list_ = AddChoice(keyword, "&List:", {"Included", "Leftover", "User defined"});
  kwic_list_->OnChange = [this](TObject*) { KWICListChange(); };
  label12_ = Make<TLabel>(keyword, "Key&word:");
  kwic_word_ = Make<TOvcComboBox>(keyword, ocsDropDownList);
  kwic_word_->SetMRUListCount(0);
  kwic_word_->AutoSearch = false;
  kwic_word_->SetDropDownCount(34);
  kwic_word_->SetWidthInChars(24);
  kwic_word_->OnChange = [this](TObject*) {
    if (!filling_) BuildKwicList();
  };
  kwic_user_word_ = Make<TEdit>(keyword);
  kwic_user_word_->SetWidthInChars(24);
  kwic_user_word_->Hide();
  kwic_user_word_->OnChange = [this](TObject*) { UpdateButtons(); };
  kwic_user_word_->OnKeyPress = [this](TObject*, char& key) {
    if (key != '\r') return;
    key = '\0';
    if (!ChosenWord().empty()) BuildKwicList();
  };
  get_kwic_ = main.AddButton(keyword, "  &Go", "find", "Seach text for keywords", [this] { BuildKwicList(); });
  keyword->AddSpring();
  report_ = main.AddButton(keyword, "", "note", "Create keyword out of context report", [this] { ShowReport(); });
  report_->SetEnabled(false);
  main.AddTableButtons(keyword, "Key-Word-In-Context", [this]() -> TAdvStringGrid& { return *grid_; });

  auto* order = Make<TRow>(this);
  std::vector<std::string> sorts = {"Case number", "Keyword & Before", "Keyword & After"};
  std::vector<std::string> values = main.Data.OtherVariables();
  if (main.Data.TextVariables().size() > 1) values.push_back("VARIABLE");
  for (const std::string& value : values) sorts.push_back("Keyword & " + value);
  for (const std::string& value : values) sorts.push_back(value + " & Keyword");
  kwic_sort_ = AddChoice(order, "&Sort by:", sorts);
  kwic_sort_->SetDropDownCount(20);
  kwic_sort_->OnChange = [this](TObject*) { SortRows(); };
  order->AddSpace(12);
  context_delimitor_ = AddChoice(
      order, "Context delimiter:", {"None", "Paragraph", "Sentences", "Use defined", "Window of n words"});
  context_delimitor_->OnChange = [this](TObject*) { ContextDelimitorChange(); };

  grid_ = MakeResultGrid(this, Headings(main.Data), 0);
  grid_->SortSettings.Show = false;  // the rows have an order of their own
  grid_->SetStretch(3);
  grid_->SetColWidth(kRecord, 46);
  for (int col = kFirstValue; col < grid_->GetColCount(); ++col) grid_->SetColWidth(col, 57);
  grid_->OnGetAlignment = [](TObject*, int row, int col, TAlignment& align, TVAlignment&) {
    if (col == kLeft) align = taRightJustify;
    if (col == kKeyword && row > 0) align = taCenter;
  };
  grid_->OnGetCellColor = [](TObject*, int row, int col, TGridDrawState, TBrush&, TFont& font) {
    if (col != kKeyword || row == 0) return;
    font.SetStyle(font.GetStyle() | fsBold);
    font.SetColor(kKeywordColor);
  };
  grid_->OnPrintSetColumnWidth = [this](TObject*, int col, int& width) { FitPrintedContext(col, width); };
  grid_->OnResize = [this](TObject*) { ShareContexts(); };
  grid_->OnRowChanging = [this](TObject*, int, int, bool&) { Application().Post(this, [this] { ShowCase(); }); };

  case_title_ = Make<TLabel>(this);
  case_text_ = Make<TMemo>(this);
  case_text_->SetReadOnly(true);
  case_text_->SetStretch(1);

  const std::pair<TControl*, const char*> names[] = {{kwic_list_, "KWICList"},
                                                     {kwic_word_, "KWICWord"},
                                                     {kwic_user_word_, "KwicUserWord"},
                                                     {kwic_sort_, "KWICSort"}};
  for (const auto& [control, name] : names) control->SetName(name);
}

// ---- Options ----

void KwicPage::LoadOptions(const OptionsFile& file) {
  window_.Set(file.ReadInteger("KWIC Window", 5), file.ReadBool("KWIC Sentence", false));
  kwic_list_->SetItemIndex(file.ReadInteger("KWIC List", 0));
  kwic_sort_->SetItemIndex(std::min(file.ReadInteger("KWIC Sort", 0), kwic_sort_->Items().GetCount() - 1));
  context_delimitor_->SetItemIndex(file.ReadInteger("KWIC Delimiter", 0));
  KWICListChange();
}

void KwicPage::SaveOptions(OptionsFile& file) const {
  file.WriteInteger("KWIC Window", window_.NbWords());
  file.WriteBool("KWIC Sentence", window_.WithinSentence());
  file.WriteInteger("KWIC List", kwic_list_->GetItemIndex());
  file.WriteInteger("KWIC Sort", kwic_sort_->GetItemIndex());
  file.WriteInteger("KWIC Delimiter", context_delimitor_->GetItemIndex());
}

void KwicPage::TakeOptions(EngineOptions& options) const {
  options.KWICList = static_cast<KwicSource>(std::max(kwic_list_->GetItemIndex(), 0));
  options.KWICWord = ChosenWord();
  options.ContextDelimitor = static_cast<ContextDelimiter>(std::max(context_delimitor_->GetItemIndex(), 0));
  options.NbWords = window_.NbWords();
  options.WithinSentence = window_.WithinSentence();
}

// ---- The keyword ----

std::string KwicPage::ChosenWord() const {
  if (kwic_list_->GetItemIndex() == static_cast<int>(KwicSource::UserDefined)) return kwic_user_word_->GetText();
  return kwic_word_->GetItemIndex() < 0 ? std::string() : kwic_word_->GetText();
}

void KwicPage::CountsChanged() { words_stale_ = true; }

void KwicPage::OptionsChanged() {
  if (HasData(*grid_)) SetResultLook(*grid_, ResultLook::Outdated);
}

void KwicPage::Shown() {
  if (words_stale_) FillWords();
  UpdateButtons();
  if (!list_built_) FitColumns();
  ShowCase();
  ShowState();
}

void KwicPage::ShowState() {
  const bool included = kwic_list_->GetItemIndex() == static_cast<int>(KwicSource::Included);
  if (included && kwic_word_->Items().Empty())
    main_.ShowStatusText(main_.NoKeywordText());
  else
    main_.ShowStatusText(list_built_ ? "Number of items: " + IntToStr(static_cast<int>(rows_.size())) : "");
}

void KwicPage::FillWords() {
  words_stale_ = false;
  const auto source = static_cast<KwicSource>(kwic_list_->GetItemIndex());
  if (source == KwicSource::UserDefined) return;
  const WaitCursor wait;
  const TS_StringList& counted = main_.TextEngine.CountedWords;
  const TS_StringList& included = main_.TextEngine.IncludedList;
  const std::string chosen = ChosenWord();
  std::vector<std::string> words;
  for (int i = 0; i < counted.GetCount(); ++i) {
    const std::string& word = counted.Text(i);
    if ((included.IndexOf(word) >= 0) == (source == KwicSource::Included)) words.push_back(word);
  }
  filling_ = true;
  kwic_word_->Items().BeginUpdate();
  kwic_word_->SetSorted(false);
  kwic_word_->Items().Clear();
  for (const std::string& word : words) kwic_word_->Items().Add(word);
  kwic_word_->SetSorted(true);
  kwic_word_->Items().EndUpdate();
  const int index = chosen.empty() ? -1 : kwic_word_->Items().IndexOf(chosen);
  kwic_word_->SetItemIndex(index >= 0 || words.empty() ? index : 0);
  filling_ = false;
}

void KwicPage::KWICListChange() {
  const auto source = static_cast<KwicSource>(kwic_list_->GetItemIndex());
  const bool own = source == KwicSource::UserDefined;
  label12_->SetCaption(source == KwicSource::Included ? "Key&word:" : "&Word:");
  kwic_word_->SetVisible(!own);
  kwic_user_word_->SetVisible(own);
  kwic_user_word_->SetCharCase(main_.CurrentOptions().CaseSensitive ? ecNormal : ecUpperCase);
  label12_->FocusControl = own ? static_cast<TWinControl*>(kwic_user_word_) : kwic_word_;
  FillWords();
  UpdateButtons();
}

void KwicPage::ShowKeyword(const std::string& word, KwicSource source) {
  kwic_list_->SetItemIndex(static_cast<int>(source));
  KWICListChange();
  if (source == KwicSource::UserDefined)
    kwic_user_word_->SetText(word);
  else
    kwic_word_->SetItemIndex(kwic_word_->Items().IndexOf(word));
  UpdateButtons();
  if (!ChosenWord().empty()) BuildKwicList();
}

// ---- The list ----

bool KwicPage::BuildKwicList() {
  if (ChosenWord().empty()) return false;
  main_.Dictionaries().SaveTrees();
  std::vector<KwicRow> rows;
  const bool ran = main_.RunPass([&](TProgress& progress) {
    main_.TextEngine.Options = main_.CurrentOptions();
    rows = main_.TextEngine.BuildKwicList(main_.Data.Cases(), progress);
  });
  if (!ran) return false;
  rows_ = std::move(rows);
  keyword_ = ChosenWord();
  list_built_ = report_ready_ = true;
  SetResultLook(*grid_, ResultLook::Current);
  SortRows();
  FitColumns();
  main_.UpdateResultButtons();
  UpdateButtons();
  grid_->FocusIfPossible();
  return true;
}

KwicOrder KwicPage::Order() const {
  const int choice = std::max(kwic_sort_->GetItemIndex(), 0);
  if (choice < 3) return {static_cast<KwicOrder::Kind>(choice), 0};
  const int values = (kwic_sort_->Items().GetCount() - 3) / 2;
  return choice - 3 < values ? KwicOrder{KwicOrder::KeywordAndValue, choice - 3}
                             : KwicOrder{KwicOrder::ValueAndKeyword, choice - 3 - values};
}

void KwicPage::SortRows() {
  if (!list_built_) return;
  const WaitCursor wait;
  SortKwicRows(rows_, Order(), main_.Data.Cases(), WordRules(main_.CurrentOptions()));
  FillGrid();
}

void KwicPage::FillGrid() {
  const bool several_texts = main_.Data.TextVariables().size() > 1;
  grid_->BeginUpdate();
  ClearResultGrid(*grid_);
  grid_->SetRowCount(std::max(static_cast<int>(rows_.size()), 1) + 1);
  int r = 0;
  for (const KwicRow& row : rows_) {
    grid_->SetCellText(kRecord, ++r, IntToStr(row.RecordNumber));
    grid_->SetCellText(kLeft, r, row.Left);
    grid_->SetCellText(kKeyword, r, row.Keyword);
    grid_->SetCellText(kRight, r, row.Right);
    int col = kFirstValue;
    for (const std::string& value : row.Values) grid_->SetCellText(col++, r, value);
    if (several_texts)
      grid_->SetCellText(col, r, main_.Data.TextVariables()[static_cast<size_t>(row.TextVariable)]);
  }
  if (!rows_.empty()) ChooseRow(*grid_, 1);
  grid_->EndUpdate();
  ShowState();
  ShowCase();
}

void KwicPage::FitColumns() {
  constexpr int kWidestValue = 180;
  for (int col = 0; col < grid_->GetColCount(); ++col) {
    if (col == kLeft || col == kRight) continue;
    grid_->AutoSizeColumn(col);
    grid_->SetColWidth(col, std::min(grid_->GetColWidth(col), kWidestValue));
  }
  ShareContexts();
}

// The contexts get what the keyword and the values leave, and are never too short to be read.
void KwicPage::ShareContexts() {
  int used = SystemMetrics::scroll_bar_width + 4;
  for (int col = 0; col < grid_->GetColCount(); ++col)
    if (col != kLeft && col != kRight) used += grid_->GetColWidth(col) + 1;
  const int context = std::max((grid_->GetWidth() - used) / 2, list_built_ ? 300 : 60);
  grid_->SetColWidth(kLeft, context);
  grid_->SetColWidth(kRight, context);
}

// On paper, in tenths of a millimetre, the contexts share the room in the same way.
void KwicPage::FitPrintedContext(int col, int& width) const {
  if (col != kLeft && col != kRight) return;
  const TPrinter& printer = Printer();
  double room = 254.0 * printer.PageWidth() / printer.PixelsPerInchX();
  for (int other = 0; other < grid_->GetColCount(); ++other)
    if (other != kLeft && other != kRight) room -= grid_->GetColWidth(other) * 254.0 / 96;
  width = std::min(width, static_cast<int>(std::max(room / 2, 500.0)));
}

void KwicPage::ContextDelimitorChange() {
  report_ready_ = false;
  UpdateButtons();
  if (context_delimitor_->GetItemIndex() == static_cast<int>(ContextDelimiter::WindowOfWords)) window_.Ask();
}

void KwicPage::ShowCase() {
  const size_t index = static_cast<size_t>(grid_->GetRow() - 1);
  if (index >= rows_.size()) {
    case_title_->SetCaption(list_built_ ? "The keyword does not occur."
                                        : "Choose a keyword and press Go to see where it stands.");
    case_text_->SetText("");
    return;
  }
  if (RunningPass::Active()) return;
  const KwicRow& row = rows_[index];
  main_.Data.Cases().GotoRecord(row.RecordNumber);
  case_title_->SetCaption("Case " + IntToStr(row.RecordNumber) + ", " +
                          main_.Data.TextVariables()[static_cast<size_t>(row.TextVariable)]);
  case_text_->SetText(std::string(main_.Data.Cases().Text(row.TextVariable)));
  case_text_->Highlight(row.Position, row.Length, kKeywordColor, true);
  case_text_->Select(row.Position, 0);
}

void KwicPage::UpdateButtons() {
  get_kwic_->SetEnabled(!ChosenWord().empty());
  report_->SetEnabled(report_ready_ && !rows_.empty());
}

void KwicPage::ShowReport() { ShowKwicReport(main_, rows_); }

}  // namespace quillbox
