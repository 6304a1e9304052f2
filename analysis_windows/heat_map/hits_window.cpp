#include "analysis_windows/heat_map/hits_window.h"

#include <climits>

#include "controls/grid/update_lock.h"
#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/counted.h"
#include "workbench/result_grid.h"
#include "workbench/settings.h"

namespace quillbox::heat_map {
namespace {

constexpr const char* kHitsSection = "OPTIONS";
enum Column { kRecno, kKeyword, kValue, kVariable, kAdditional };

// Faster than the grid's own fitting, which asks every cell for its looks.
void FitColumn(TAdvStringGrid& grid, int col) {
  constexpr int kMargins = 20, kSortMark = 14, kMostWidth = 600;
  const FontMetrics& metrics = grid.Font().Metrics();
  int width = grid.FixedFont.Metrics().Width(grid.StoredText(col, 0)) + kSortMark;
  for (int row = 1; row < grid.GetRowCount() && width < kMostWidth; ++row)
    width = std::max(width, metrics.Width(grid.StoredText(col, row)));
  grid.SetColWidth(col, std::min(width, kMostWidth) + kMargins);
}

std::string AllButLettersAndDigits() {
  std::string signs;
  for (int code = 1; code <= UCHAR_MAX; ++code)
    if (const auto c = static_cast<char>(code); !IsCharAlpha(c) && !IsDigit(c)) signs += c;
  return signs;
}

// Where the first of the words stands as a whole word; 0 when none does.
size_t FirstPlaceOf(const std::vector<std::string>& words, const std::string& text) {
  const std::string upper = AnsiUpperCase(text);
  const auto in_word = [&](size_t at) {
    return at < upper.size() && (IsCharAlpha(upper[at]) || IsDigit(upper[at]));
  };
  size_t first = upper.npos;
  for (const std::string& word : words) {
    const std::string sought = AnsiUpperCase(word);
    const std::string_view before = std::string_view(upper).substr(0, first);
    size_t at = before.find(sought);
    while (at != before.npos && ((at > 0 && in_word(at - 1)) || in_word(at + sought.size())))
      at = before.find(sought, at + 1);
    first = std::min(first, at);
  }
  return first == upper.npos ? 0 : first;
}

}  // namespace

THitDlg::THitDlg(workbench::Workbench& workbench, const HitList& list)
    : TAnalysisForm(workbench, "List of hits - (" + Counted(static_cast<int>(list.hits.size()), "hit") + ")",
                    {760, 560}),
      study_(workbench.GetStudy()),
      count_(list.count) {
  SetOrigin(count_->GetOrigin());
  const WaitCursor cursor;
  BuildTools(Make<TRow>(Content()), list.with);
  auto* panel = Make<TPanel>(Content());
  panel->SetStretch(1);
  BuildMemo(panel, list);
  Make<TSplitter>(panel)->SetAlign(alBottom);
  BuildGrid(panel, list);
  SetActiveControl(hit_grid_);

  const TIniFile ini(workbench::ProgramIniPath());
  workbench::RestoreWindowPosition(*this, ini, kHitsSection, "Hit");
  add_var_->SetItemIndex(std::max(0, add_var_->Items().IndexOf(ini.ReadString(kHitsSection, "Hit var", ""))));
}

void THitDlg::BuildTools(TRow* tools, const std::string& with) {
  std::vector<std::string> choices{"<none>"};
  for (const std::string& field : study_.Data().AllFields())
    if (!AnsiSameText(field, with)) choices.push_back(field);
  add_var_ = workbench::AddChoice(tools, "View additional variable:", choices);
  add_var_->SetName("AddVar");
  add_var_->OnChange = [this](TObject*) { AddVarChange(); };
  tools->AddSpring();
  AddTableButtons(tools, [this] { return TitledTable{"Crosstabulation hits", *hit_grid_}; });
  AddCloseButton(tools);
}

void THitDlg::BuildGrid(TWinControl* parent, const HitList& list) {
  hit_grid_ = workbench::MakeResultGrid(parent, {"RECNO", "KEYWORD", list.with, "VARIABLE"}, 0);
  hit_grid_->SetName("HitGrid");
  hit_grid_->SetAlign(alClient);
  const UpdateLock lock(*hit_grid_);
  hit_grid_->SetRowCount(static_cast<int>(list.hits.size()) + 1);
  int row = 0;
  for (const HeatHit& hit : list.hits) {
    hit_grid_->SetCellText(kVariable, ++row, count_->TextVariables()[hit.text_variable]);
    hit_grid_->SetCellText(kValue, row, list.groups[hit.column]);
    hit_grid_->SetCellText(kKeyword, row, list.keywords[hit.keyword]);
    hit_grid_->SetCellInteger(kRecno, row, hit.record_number);
  }
  for (int col = kRecno; col <= kVariable; ++col) FitColumn(*hit_grid_, col);
  workbench::ChooseRow(*hit_grid_, 1);

  hit_grid_->OnGetAlignment = [this](TObject*, int, int col, TAlignment& align, TVAlignment&) {
    if (col < kAdditional || hit_numeric_) align = taCenter;
  };
  hit_grid_->OnSelectCell = [this](TObject*, int, int chosen, bool&) { ShowTextOf(chosen); };
  hit_grid_->OnClickSort = [this](TObject*, int) {
    FitRows();
    ShowTextOf(hit_grid_->GetRow());
  };
  hit_grid_->OnResize = [this](TObject*) {
    if (hit_memo_column_) FitLastColumn();
    FitRows();
  };
  hit_grid_->OnEndColumnSize = [this](TObject*, int) { FitRows(); };
  hit_grid_->OnTopLeftChanged = [this](TObject*) { FitRows(); };
}

void THitDlg::BuildMemo(TWinControl* parent, const HitList& list) {
  constexpr int kHeight = 170, kFontSize = 10, kContext = 1;
  constexpr TColor kLightYellow = RGB(0xFF, 0xFF, 0xC0);
  memo_ = Make<memo::TKeywordMemo>(parent);
  memo_->SetName("FMemo2");
  memo_->SetAlign(alBottom);
  memo_->SetHeight(kHeight);
  memo_->Font().SetName("Arial");
  memo_->Font().SetSize(kFontSize);
  memo_->SetReadOnly(true);
  memo_->SetWordWrap(true);
  memo_->WantTabs = false;
  memo_->OnKeyDown = [this](TObject*, int& key, TShiftState) {  // a memo keeps Escape from its window
    if (key == vkEscape) Close();
  };
  memo_->EndOfTextMark().SetColor(memo::kNoColor);
  memo_->SetSeparators(AllButLettersAndDigits());
  memo_->SetUpperCaseType(memo::pmuAnsi);
  memo_->StartStopKeys().AddStartStopKey("{", "}", 0, memo::kItalic, kContext, 0, memo::kNoColor, clNavy, false);
  memo_->StartStopKeys().AddStartStopKey("[", "]", 0, 0, kContext, 0, kLightYellow, memo::kNoColor, false);

  // Of two that overlap the earlier one wins, so phrases go before their words.
  std::vector<std::string> words = WordsOfKeywords(list.keywords, list.count->MatchedWords());
  std::stable_sort(words.begin(), words.end(),
                   [](const std::string& a, const std::string& b) { return a.size() > b.size(); });
  for (const std::string& word : words)
    memo_->Keywords().AddKeyWord(word, memo::kWholeWord, memo::kBold, kContext, 0, clWindow, clWindowText);
}

// The variable is read once the window is there, with its gauge and its Stop button.
void THitDlg::DoShow() {
  TAnalysisForm::DoShow();
  Application().Post(this, [this] { ShowTextOf(hit_grid_->GetRow()); });  // once the lines have their width
  if (add_var_->GetItemIndex() > 0) Application().Post(this, [this] { AddVarChange(); });
}

void THitDlg::DoHide() {
  TIniFile ini(workbench::ProgramIniPath());
  workbench::SaveWindowPosition(*this, ini, kHitsSection, "Hit");
  ini.WriteString(kHitsSection, "Hit var", add_var_->GetText());
  TAnalysisForm::DoHide();
}

int THitDlg::RecordOf(int row) const { return hit_grid_->GetCellInteger(kRecno, row); }

void THitDlg::ShowTextOf(int row) {
  const std::vector<std::string>& variables = count_->TextVariables();
  const auto variable = std::find(variables.begin(), variables.end(), hit_grid_->StoredText(kVariable, row));
  if (row < 1 || variable == variables.end()) return;
  memo_->SetText("");  // that of another row must not stay when this one cannot be read
  memo_->SetText(
      ShownPart(study_.CaseText(RecordOf(row), static_cast<int>(variable - variables.begin()), count_->Options())));

  // In a long text the keyword may be far down.
  const std::vector<std::string> words =
      WordsOfKeywords({std::string(hit_grid_->StoredText(kKeyword, row))}, count_->MatchedWords());
  memo_->SetSelStart(static_cast<int>(FirstPlaceOf(words, memo_->GetText())));
  memo_->Layout().ThroughOffset(memo_->GetSelStart());
  const int line = memo_->CaretLine(), in_sight = memo_->View().VisibleLines();
  memo_->ScrollToLine(line < in_sight ? 0 : line - in_sight / 3);
}

// ---- The additional variable ----

void THitDlg::AddVarChange() {
  hit_numeric_ = hit_memo_column_ = hit_grid_->Multilinecells = false;
  hit_grid_->WordWrap = false;
  if (hit_grid_->GetColCount() > kAdditional) hit_grid_->RemoveCols(kAdditional, 1);
  hit_grid_->SetDefaultRowHeight(hit_grid_->GetDefaultRowHeight());  // forgets what was fitted
  if (add_var_->GetItemIndex() < 1) return;

  const std::string field = add_var_->GetText();
  std::vector<std::string> texts;
  if (ReadAdditionalVariable(field, texts))
    ShowAdditionalVariable(field, texts);
  else
    add_var_->SetItemIndex(0);
}

bool THitDlg::ReadAdditionalVariable(const std::string& field, std::vector<std::string>& texts) {
  constexpr size_t kMostBytes = 200'000'000;  // a long text stands in the list once for each of its hits
  return RunPass([&](TProgress& progress) {
    const int hits = hit_grid_->GetRowCount() - 1;
    size_t bytes = 0;
    for (int row = 1; row <= hits && !progress.Stopped(); ++row) {
      progress.Percent(100.0 * row / hits);
      texts.push_back(
          study_.Data().GetValueLabel(study_.FieldText(RecordOf(row), field, count_->Options()), field));
      bytes += texts.back().size();
      if (bytes <= kMostBytes) continue;
      add_var_->SetItemIndex(0);
      throw Exception("The texts of " + field + " are too long for a list of so many hits. Select fewer cells.");
    }
  });
}

void THitDlg::ShowAdditionalVariable(const std::string& field, const std::vector<std::string>& texts) {
  const TField& source = study_.Data().Table1().FieldByName(field);
  hit_memo_column_ = source.IsBlob();
  hit_numeric_ = !hit_memo_column_ && source.DataType() != ftString;
  {
    const UpdateLock lock(*hit_grid_);
    hit_grid_->SetColCount(kAdditional + 1);
    hit_grid_->Multilinecells = true;
    hit_grid_->WordWrap = true;
    hit_grid_->SetCellText(kAdditional, 0, field);
    for (int i = 0; i < std::ssize(texts); ++i) hit_grid_->SetCellText(kAdditional, i + 1, texts[i]);
    FitLastColumn();
  }
  FitRows();
}

void THitDlg::FitLastColumn() {
  constexpr int kScrollBarRoom = 20, kLeastWidth = 120;
  if (!hit_memo_column_) return FitColumn(*hit_grid_, kAdditional);
  int rest = hit_grid_->GetWidth() - kScrollBarRoom;
  for (int col = kRecno; col < kAdditional; ++col) rest -= hit_grid_->GetColWidth(col);
  hit_grid_->SetColWidth(kAdditional, std::max(rest, kLeastWidth));
}

// Only the rows around those in sight: a list may have a hundred thousand. None gets higher than the grid.
void THitDlg::FitRows() {
  constexpr int kRowsAround = 60;
  if (hit_grid_->GetColCount() <= kAdditional || std::exchange(fitting_, true)) return;
  hit_grid_->MinRowHeight = hit_grid_->GetDefaultRowHeight();
  hit_grid_->MaxRowHeight =
      std::max(hit_grid_->ClientHeight() - hit_grid_->GetRowHeight(0), hit_grid_->MinRowHeight);
  {
    const UpdateLock lock(*hit_grid_);
    const int top = hit_grid_->GetTopRow();
    const int end = std::min(hit_grid_->GetRowCount(), top + kRowsAround);
    for (int row = std::max(1, top - kRowsAround); row < end; ++row) hit_grid_->AutoSizeRow(row);
  }
  fitting_ = false;
}

}  // namespace quillbox::heat_map
