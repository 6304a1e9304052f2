// The rows of the context page: their order, their columns, and the case below them.
#include <algorithm>
#include <limits>
#include <optional>

#include "app/pages/kwic_page.h"
#include "app/word_window/kwic_window.h"
#include "engine/kwic_order.h"
#include "engine/tokenizer.h"
#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "platform/ui/printers.h"
#include "workbench/form_parts.h"
#include "workbench/result_grid.h"

namespace quillbox {

using namespace workbench;

namespace {

enum ContextColumn { kRecord, kLeft, kKeyword, kRight, kFirstValue };
constexpr TColor kKeywordColor = RGB(0x1F, 0x5F, 0xB0);
constexpr int kOrdersWithoutValue = 3;

// The columns behind the contexts.
std::vector<std::string> ValueNames(const study::DataFile& data) {
  std::vector<std::string> names = data.OtherVariables();
  if (data.TextVariables().size() > 1) names.emplace_back("VARIABLE");
  return names;
}

std::string NothingFound(const std::string& keyword, KwicSource source) {
  if (source != KwicSource::UserDefined) return keyword + " does not occur.";
  if (keyword.starts_with('*') || keyword.starts_with('?')) return "A pattern cannot begin with * or ?.";
  return keyword + " does not occur as a whole word.";
}

}  // namespace

void KwicPage::BuildOrderRow() {
  auto* row = Make<TRow>(this);
  std::vector<std::string> orders = {"Case number", "Keyword & Before", "Keyword & After"};
  const std::vector<std::string> values = ValueNames(study_.Data());
  for (const std::string& value : values) orders.push_back("Keyword & " + value);
  for (const std::string& value : values) orders.push_back(value + " & Keyword");
  kwic_sort_ = AddChoice(row, "&Sort by:", orders);
  kwic_sort_->SetName("KWICSort");
  kwic_sort_->SetDropDownCount(20);
  kwic_sort_->SetItemIndex(
      std::clamp(study_.Settings().ReadInteger("KWIC Sort", 0), 0, kwic_sort_->Items().GetCount() - 1));
  WhenChosen(kwic_sort_, [this] { OrderChosen(); });
  row->AddSpace(12);
  TComboBox* delimiter =
      AddChoice(row, "Context delimiter:", {"None", "Paragraph", "Sentences", "User defined", "Window of n words"});
  delimiter->SetName("ContextDelimitor");
  options_.Tie(delimiter, &EngineOptions::ContextDelimitor, [this] { ContextDelimitorChange(); });
}

void KwicPage::BuildList() {
  std::vector<std::string> headings = {"RECNO", "", "KEYWORD", ""};
  for (const std::string& name : ValueNames(study_.Data())) headings.push_back(name);
  AddGrid(headings, 0);
  grid_->SortSettings.Show = false;  // the rows have an order of their own
  grid_->SetStretch(3);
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

  auto* heading = Make<TRow>(this);
  case_title_ = Make<TLabel>(heading);
  heading->AddSpring();
  edit_ = AddButton(heading, "&Edit", "edit", "View or edit the text of this case", [this] { EditBtnClick(); });
  edit_->SetName("EditBtn");
  case_text_ = Make<CaseMemo>(this, study_);
  case_text_->SetName("CaseText");
  case_text_->SetReadOnly(true);
  case_text_->SetStretch(1);
}

void KwicPage::ContextDelimitorChange() {
  if (study_.GetOptions().ContextDelimitor == ContextDelimiter::WindowOfWords) TKWICwindow(study_).Ask();
}

// ---- Rows ----

KwicOrder KwicPage::Order() const {
  const int choice = std::max(kwic_sort_->GetItemIndex(), 0);
  if (choice < kOrdersWithoutValue) return {static_cast<KwicOrder::Kind>(choice), 0};
  const int value = choice - kOrdersWithoutValue, values = grid_->GetColCount() - kFirstValue;
  return value < values ? KwicOrder{KwicOrder::KeywordAndValue, value}
                        : KwicOrder{KwicOrder::ValueAndKeyword, value - values};
}

void KwicPage::OrderChosen() {
  if (!contexts_) return;
  bool sorted = false;
  workbench_.RunPass([&](TProgress& progress) { sorted = SortRows(*contexts_, progress); });
  if (sorted) ShowRows();
  ShowState();
}

// The choice above the list always names the order that the rows have.
bool KwicPage::SortRows(study::Contexts& contexts, TProgress& progress) {
  progress.Status("Sorting");
  const bool sorted =
      SortKwicRows(contexts.rows, Order(), study_.Data().Cases(), WordRules(contexts.options), progress);
  if (sorted)
    order_of_rows_ = kwic_sort_->GetItemIndex();
  else
    kwic_sort_->SetItemIndex(order_of_rows_);
  return sorted;
}

void KwicPage::ShowRows() {
  ShowItems(*grid_, static_cast<int>(contexts_->rows.size()), [this](int item, int col) {
    const std::vector<KwicRow>& shown = contexts_->rows;
    return static_cast<size_t>(item) < shown.size() ? CellText(shown[static_cast<size_t>(item)], col)
                                                    : std::string();
  });
  ShowCase();
}

std::string KwicPage::CellText(const KwicRow& row, int col) const {
  switch (col) {
    case kRecord: return IntToStr(row.RecordNumber);
    case kLeft: return row.Left;
    case kKeyword: return row.Keyword;
    case kRight: return row.Right;
  }
  const auto value = static_cast<size_t>(col - kFirstValue);
  return value < row.Values.size() ? row.Values[value]
                                   : study_.Data().TextVariables()[static_cast<size_t>(row.TextVariable)];
}

const KwicRow* KwicPage::CurrentRow() const {
  const auto index = static_cast<size_t>(grid_->GetRow() - 1);
  return contexts_ && index < contexts_->rows.size() ? &contexts_->rows[index] : nullptr;
}

// The keyword may have moved since the list was made, with what she has typed before it.
workbench::CasePlace KwicPage::PlaceOf(const KwicRow& row) {
  workbench::CasePlace place{row.RecordNumber, row.TextVariable, row.Position, row.Length};
  if (!IsOutdated()) return place;
  const std::string text = study_.CaseText(row.RecordNumber, row.TextVariable);
  std::optional<int> now = PositionIn(text, row);
  const auto is_letter = [&](int at) { return at >= 0 && at < std::ssize(text) && IsCharAlpha(text[at]); };
  if (now && (is_letter(*now - 1) || is_letter(*now + row.Length))) now.reset();  // a part of another word
  place.position = now.value_or(row.Position);
  if (!now) place.length = 0;
  return place;
}

void KwicPage::EditBtnClick() {
  if (const KwicRow* row = CurrentRow()) {
    workbench::CasePlace place = PlaceOf(*row);
    if (place.length == 0) place.position = std::numeric_limits<int>::max();  // no other word is meant: the end
    workbench_.EditCase(place);
  }
  ShowCase();
}

void KwicPage::ShowCase() {
  const bool changed = study_.Data().ChangedOutside();  // the case may be another now
  edit_->SetVisible(CurrentRow() && !changed);
  if (!CurrentRow() || changed) {
    case_title_->SetCaption(changed      ? "Another program has changed the data file."
                            : !contexts_ ? "Choose a keyword and press Go to see where it stands."
                            : contexts_->origin.stopped.empty()
                                ? NothingFound(Keyword(), contexts_->options.KWICList)
                                : "");
    case_text_->SetText("");
    return;
  }
  const KwicRow& row = *CurrentRow();
  case_title_->SetCaption("Case " + IntToStr(row.RecordNumber) + ", " +
                          study_.Data().TextVariables()[static_cast<size_t>(row.TextVariable)]);
  case_text_->ShowText(study_.StoredCaseText(row.RecordNumber, row.TextVariable), PlaceOf(row),
                       &study_.GetOptions().Segments);
}

// ---- Columns ----

void KwicPage::FitContexts() {
  constexpr int kWidestValue = 180;
  constexpr int kRoomForBold = 12;
  for (int col = 0; col < grid_->GetColCount(); ++col) {
    if (col == kLeft || col == kRight) continue;
    grid_->SetColWidth(col,
                       std::min(WidthOfColumn(*grid_, col) + (col == kKeyword ? kRoomForBold : 0), kWidestValue));
  }
  ShareContexts();
}

// The contexts get what the keyword and the values leave, and are never too short to be read.
void KwicPage::ShareContexts() {
  int used = SystemMetrics::scroll_bar_width + 4;
  for (int col = 0; col < grid_->GetColCount(); ++col)
    if (col != kLeft && col != kRight) used += grid_->GetColWidth(col) + 1;
  const int context = std::max((grid_->GetWidth() - used) / 2, contexts_ ? 300 : 60);
  grid_->SetColWidth(kLeft, context);
  grid_->SetColWidth(kRight, context);
}

// On paper, in tenths of a millimetre, the contexts share the room in the same way.
void KwicPage::FitPrintedContext(int col, int& width) const {
  if (col != kLeft && col != kRight) return;
  constexpr int kGap = 20;  // between columns, beside the spacing
  const TPrinter& printer = Printer();
  const TPrintSettings& settings = grid_->PrintSettings;
  double room = 254.0 * printer.PageWidth() / printer.PixelsPerInchX() - settings.LeftSize - settings.RightSize -
                grid_->GetColCount() * (settings.ColumnSpacing + kGap);
  for (int other = 0; other < grid_->GetColCount(); ++other)
    if (other != kLeft && other != kRight) room -= grid_->GetColWidth(other) * 254.0 / 96;
  width = std::min(width, static_cast<int>(std::max(room / 2, 500.0)));
}

}  // namespace quillbox
