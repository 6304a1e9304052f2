// What the grid and its navigator change in the series.
#include "charting/editors/data/chart_grid.h"
#include "charting/engine/buttons/plot_button.h"
#include "charting/engine/core/formats.h"
#include "platform/base/reference_property.h"
#include "platform/base/scope_guards.h"
#include "platform/base/text_tools.h"

namespace quillbox::chart {
namespace {

// At the end, also where the series keeps an order: its points must stay in their rows.
void PadUpTo(TChartSeries& series, int index) {
  if (index < series.GetCount()) return;
  const TChartListOrder x_order = series.XValues().GetOrder(), y_order = series.YValues().GetOrder();
  const ScopeExit restore([&] {
    series.XValues().SetOrder(x_order);
    series.YValues().SetOrder(y_order);
  });
  series.XValues().SetOrder(TChartListOrder::None);
  series.YValues().SetOrder(TChartListOrder::None);
  const TChartSeries::Update update(series);
  while (series.GetCount() <= index) series.AddNull();
}

// Without what the format writes around each number, such as "%".
std::string BareNumber(std::string_view text, const std::string& format) {
  const std::string shown = ValueText(format, 1);
  const size_t begin = std::min(shown.find('1'), shown.size());
  const size_t end =
      std::min(shown.find_first_not_of(std::string{'1', '0', Formats().decimal_separator}, begin), shown.size());
  const std::string_view before = Trimmed(std::string_view(shown).substr(0, begin)),
                         behind = Trimmed(std::string_view(shown).substr(end));
  text = Trimmed(text);
  if (text.starts_with(before)) text.remove_prefix(before.size());
  if (text.ends_with(behind)) text.remove_suffix(behind.size());
  return std::string(Trimmed(text));
}

// A cell shows "1,234.5%"; whoever changes one digit of that means a number.
bool ReadNumber(const std::string& typed, const std::string& format, double& value) {
  if (TryStrToFloat(typed, value)) return true;
  std::string text = BareNumber(typed, format);
  const size_t point = std::min(text.find(Formats().decimal_separator), text.size());
  constexpr size_t kGroup = 3;
  for (size_t end = point; end > kGroup + 1 && text[end - kGroup - 1] == Formats().thousand_separator;
       end -= kGroup + 1)
    text.erase(end - kGroup - 1, 1);
  return TryStrToFloat(text, value);
}

}  // namespace

class TCustomChartGrid::CellEditor : public TInplaceEdit {
 public:
  explicit CellEditor(TCustomChartGrid& grid) : TInplaceEdit(&grid), grid_(grid) {}

  void UpdateContents() override {
    grid_.saved_.clear();
    TInplaceEdit::UpdateContents();
  }

  void CMVisibleChanged() override {
    TInplaceEdit::CMVisibleChanged();
    grid_.UpdateNavigator(grid_.GetRow());
  }

 protected:
  void KeyDown(int& key, TShiftState shift) override {
    if (key != vkEscape) return TInplaceEdit::KeyDown(key, shift);
    key = 0;
    grid_.StopEditing(true);
  }

 private:
  TCustomChartGrid& grid_;
};

TInplaceEdit* TCustomChartGrid::CreateEditor() { return new CellEditor(*this); }

bool TCustomChartGrid::CanEditShow() const {
  return GetCol() != ColorColumn() && GetCol() > 0 && TCustomGrid::CanEditShow();
}

void TCustomChartGrid::StartEditing() {
  const TChartSeries* series = SeriesAtOrAfter(GetCol());
  if (!HasOption(goEditing) || GetEditorMode() || GetCol() == ColorColumn() || !series || series->GetDataSource())
    return;
  saved_.clear();
  SetEditorMode(true);
  UpdateNavigator(GetRow());
}

void TCustomChartGrid::StopEditing(bool cancel) {
  if (!GetEditorMode()) return;
  HideEditor();
  const bool taken_back = cancel && !saved_.empty();
  if (taken_back) RestorePoints();
  saved_.clear();
  if (taken_back && OnSetEditText) OnSetEditText(this, GetCol(), GetRow(), GetEditText(GetCol(), GetRow()));
  UpdateNavigator(GetRow());
}

void TCustomChartGrid::SavePoint(TChartSeries& series, TChartValueList* list, int index) {
  for (const SavedPoint& saved : saved_)
    if (saved.series == &series) return;
  SavedPoint& saved = saved_.emplace_back();
  saved.series = &series;
  saved.list = list;
  saved.index = index;
  saved.count = series.GetCount();
  if (index >= saved.count) return;
  saved.value = list ? (*list)[index] : 0;
  saved.color = series.StoredColor(index);
  saved.label = series.GetPointLabel(index);
}

void TCustomChartGrid::RestorePoints() {
  const ScopedValue writing(writing_, true);
  for (const SavedPoint& saved : saved_) {
    if (!saved.series) continue;
    TChartSeries& series = *saved.series;
    const TChartSeries::Update update(series);
    while (series.GetCount() > saved.count) series.Delete(series.GetCount() - 1);
    if (saved.index >= series.GetCount()) continue;
    if (saved.list) saved.list->SetValue(saved.index, saved.value);
    series.SetPointColor(saved.index, saved.color);
    series.SetPointLabel(saved.index, saved.label);
  }
  Invalidate();
}

// Those that the first key has named, for by then their label may be empty.
std::vector<TChartSeries*> TCustomChartGrid::SeriesToName(int index) const {
  std::vector<TChartSeries*> named;
  for (const SavedPoint& saved : saved_)
    if (saved.series && !saved.list && saved.index == index) named.push_back(saved.series.Get());
  return named.empty() ? SeriesWithLabel(index) : named;
}

void TCustomChartGrid::SetEditText(int col, int row, const std::string& text) {
  const int index = row - kHeaderRows;
  if (columns_.empty() || index < 0) return;
  const ScopedValue writing(writing_, true);
  if (col == LabelColumn()) {
    for (TChartSeries* series : SeriesToName(index)) {
      SavePoint(*series, nullptr, index);
      PadUpTo(*series, index);
      series->SetPointLabel(index, text);
    }
  } else if (const ValueColumn column = SeriesOfColumn(col); col != ColorColumn() && column.series) {
    if (!SetValueText(column, index, text)) return;
  }
  Invalidate();
  if (OnSetEditText) OnSetEditText(this, col, row, text);
}

// False: it is no number. What was typed on the way to it, such as the empty text, is then taken back.
bool TCustomChartGrid::SetValueText(const ValueColumn& column, int index, const std::string& text) {
  TChartSeries& series = *column.series;
  if (GetEditorMode()) {
    RestorePoints();
    SavePoint(series, column.list, index);
  }
  PadUpTo(series, index);
  if (text.find_first_not_of(" \t") == std::string::npos) {
    series.SetPointColor(index, clNone);
    return true;
  }
  double value = 0;
  const bool read = column.list->GetDateTime() ? TryStrToDateTime(text, value) || TryStrToTime(text, value)
                                               : ReadNumber(text, series.GetValueFormat(), value);
  if (!read) return false;
  column.list->SetValue(index, value);
  if (series.IsNullPoint(index)) series.SetPointColor(index, clDefault);
  return true;
}

void TCustomChartGrid::KeyDown(int& key, TShiftState shift) {
  if (shift.ctrl) return TCustomGrid::KeyDown(key, shift);
  const bool on_last_row = GetRow() == GetRowCount() - 1;
  const bool editable = HasOption(goEditing);
  if (key == vkEscape)
    StopEditing(true);
  else if (key == vkF2)
    StartEditing();
  else if (key == vkInsert && editable)
    InsertRow();
  else if (key == vkDown && on_last_row && editable)
    AppendRow();
  else if (key == vkDelete && editable && !GetEditorMode() && GetCol() != ColorColumn())
    ShowEditor();
  else if (key != vkUp || !on_last_row || !editable || !RemoveUnusedLastRow())
    return TCustomGrid::KeyDown(key, shift);
  key = 0;
}

bool TCustomChartGrid::RemoveUnusedLastRow() {
  TChartSeries* series = SeriesAtOrAfter(GetCol());
  const int index = GetRow() - kHeaderRows;
  if (!series || index >= series->GetCount() || !series->IsNullPoint(index) ||
      !series->GetPointLabel(index).empty())
    return false;
  HideEditor();
  series->Delete(index);
  RecalcDimensions();  // the row stays where another series has a point in it
  SetRow(std::max(kHeaderRows, index + kHeaderRows - 1));
  return true;
}

void TCustomChartGrid::AppendRow() {
  TChartSeries* series = SeriesAtOrAfter(GetCol());
  if (!series) return;
  HideEditor();
  const ScopedValue writing(writing_, true);
  PadUpTo(*series, series->GetCount());
  SetRowCount(GetRowCount() + 1);
  SetRow(GetRowCount() - 1);
}

void TCustomChartGrid::InsertRow() {
  HideEditor();
  for (TChartSeries* series : ShownSeries()) PadUpTo(*series, series->GetCount());
  RecalcDimensions();
  SetRow(GetRowCount() - 1);
}

// The row of a map holds a keyword and a group that have nothing else in common.
std::vector<TChartSeries*> TCustomChartGrid::SeriesToDelete(int index) const {
  const TChartSeries* chosen = SeriesOfColumn(GetCol()).series;
  return chosen && index < chosen->GetCount() ? SeriesBeside(*chosen) : SeriesWithLabel(index);
}

void TCustomChartGrid::DeleteRow() {
  HideEditor();
  const int index = GetRow() - kHeaderRows;
  {
    const ScopedValue writing(writing_, true);
    for (TChartSeries* series : SeriesToDelete(index)) {
      if (index >= series->GetCount()) continue;
      const bool counts_places = !SeriesHasCustomXValues(*series, kAllPoints);  // values of its own must stay
      series->Delete(index);
      if (counts_places) series->SecondaryValueList().FillSequence();
    }
  }
  RecalcDimensions();
}

void TCustomChartGrid::DblClick() {
  if (GetCol() == ColorColumn() && HasOption(goEditing))
    ChangePointColor();
  else
    TCustomGrid::DblClick();
}

void TCustomChartGrid::ChangePointColor() {
  TChartSeries* series = SeriesAtOrAfter(0);
  const int index = GetRow() - kHeaderRows;
  if (!series || index < 0 || index >= series->GetCount()) return;
  const TColor old = series->GetValueColor(index);
  if (const TColor chosen = EditColorDialog(this, old); chosen != old) series->SetPointColor(index, chosen);
  InvalidateRow(GetRow());
}

// ---- The navigator ----

const ClassInfo& TChartGridNavigator::Info() {
  static const ClassInfo info = ClassTable<TChartGridNavigator>("TChartGridNavigator", TPanel::Info())
                                    .Add(Reference<TChartGridNavigator, TCustomChartGrid>(
                                        "Grid", &TChartGridNavigator::GetGrid, &TChartGridNavigator::SetGrid));
  return info;
}

void TChartGridNavigator::SetGrid(TCustomChartGrid* grid) {
  if (grid_) grid_->navigator_ = nullptr;
  grid_ = grid;
  if (grid) grid->navigator_ = this;
  EnableButtons();
}

void TChartGridNavigator::EnableButtonsForRow(int row) {
  const bool editing = grid_ && grid_->GetEditorMode();
  const bool may_edit = grid_ && grid_->HasOption(goEditing) && !editing && grid_->GetChart() &&
                        grid_->GetChart()->GetSeriesCount() > 0;
  const auto enable = [this](bool on, std::initializer_list<TChartNavigateBtn> buttons) {
    for (const TChartNavigateBtn button : buttons) Button(button).SetEnabled(on);
  };
  enable(grid_ && row > TCustomChartGrid::kHeaderRows, {nbFirst, nbPrior});
  enable(grid_ && row < grid_->GetRowCount() - 1, {nbNext, nbLast});
  enable(may_edit, {nbInsert, nbEdit});
  enable(may_edit && grid_->HasPoints(), {nbDelete});
  enable(editing, {nbPost, nbCancel});
  // Taking the focus would close the editor before Cancel could reach it.
  if (editing ? GetTabStop() : tab_stop_lent_) {
    tab_stop_lent_ = editing;
    SetTabStop(!editing);
  }
}

void TChartGridNavigator::BtnClick(TChartNavigateBtn index) {
  if (grid_) Act(index);
  TCustomChartNavigator::BtnClick(index);
}

void TChartGridNavigator::Act(TChartNavigateBtn index) {
  const int first = TCustomChartGrid::kHeaderRows, last = grid_->GetRowCount() - 1;
  switch (index) {
    case nbFirst: return grid_->SetRow(first);
    case nbPrior: return grid_->SetRow(std::max(first, grid_->GetRow() - 1));
    case nbNext: return grid_->SetRow(std::min(last, grid_->GetRow() + 1));
    case nbLast: return grid_->SetRow(last);
    case nbInsert: return grid_->InsertRow();
    case nbDelete: return grid_->DeleteRow();
    case nbEdit: grid_->FocusIfPossible(); return grid_->StartEditing();
    case nbPost: return grid_->StopEditing(false);
    case nbCancel: return grid_->StopEditing(true);
  }
}

}  // namespace quillbox::chart
