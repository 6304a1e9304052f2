#include "charting/editors/sources/function_editor.h"

#include <map>

#include "charting/editors/common/editor_utilities.h"
#include "charting/engine/registry/registry.h"
#include "platform/ui/dialogs.h"

namespace quillbox::chart {
namespace {

// Carries a class in the object slot of a list.
struct FunctionItem : TObject {
  TFunctionClass function_class = nullptr;
};

FunctionItem* ItemFor(TFunctionClass function_class) {
  static std::map<TFunctionClass, FunctionItem> items;
  if (!function_class) return nullptr;
  FunctionItem& item = items[function_class];
  item.function_class = function_class;
  return &item;
}

}  // namespace

TBaseSourceEditor::TBaseSourceEditor(TComponent* owner) : TForm(owner) {
  body_ = Make<TColumn>(this);
  auto* bar = Make<TRow>(body_);
  LLabel = Make<TLabel>(bar, "&Source:");
  LLabel->FocusControl = CBSources = Make<TComboBox>(bar);
  CBSources->SetWidthInChars(22);
  CBSources->OnChange = [this](TObject*) { SourceChanged(); };
  BApply = MakeButton(bar, "&Apply", [this] { Apply(); });
  BApply->SetEnabled(false);
}

void TBaseSourceEditor::Open() {
  if (series_) return;
  series_ = dynamic_cast<TChartSeries*>(TagObject);
  FormShow();
}

void TBaseSourceEditor::DoShow() {
  Open();
  TForm::DoShow();
}

bool TBaseSourceEditor::CloseQuery() {
  if (!BApply->GetEnabled()) return true;
  const int answer = MessageDlg("Apply Changes?", mtConfirmation, mbYesNoCancel);
  if (answer == mrNo) BApply->SetEnabled(false);
  try {
    if (answer == mrYes) Apply();
  } catch (const Exception& error) {
    Application().HandleException(error);
  }
  return !BApply->GetEnabled();
}

void FillPlotFunctionList(TComboBox& list) {
  TStrings& items = list.Items();
  items.BeginUpdate();
  items.Clear();
  items.Add("Copy");
  for (const TPlotSeriesType& type : PlotSeriesTypes())
    if (type.function_class && !type.series_class && items.IndexOfObject(ItemFor(type.function_class)) < 0)
      items.AddObject(type.description, ItemFor(type.function_class));
  items.EndUpdate();
}

TPlotFuncEditor::TPlotFuncEditor(TComponent* owner) : TBaseSourceEditor(owner) {
  LLabel->SetCaption("&Functions:");
  CBSources->SetSorted(true);
  FillPlotFunctionList(*CBSources);
  PageControl1 = Make<TPageControl>(body_);
  PageControl1->SetStretch(1);
  TabSource = PageControl1->AddPage("Source Series");
  TabOptions = PageControl1->AddPage("Options");
  PageControl1->OnChange = [this](TObject*) {
    if (TabOptions->GetVisible()) OpenOptions();
  };
  Sources = new TSelectListForm(this);
  Sources->OnChange = [this](TObject*) { SourceChanged(); };
  AddFormTo(*Sources, *TabSource, nullptr);
}

TFunctionClass TPlotFuncEditor::SelectedFunctionClass() const {
  const int index = CBSources->GetItemIndex();
  const auto* item = index < 0 ? nullptr : static_cast<FunctionItem*>(CBSources->Items().GetObject(index));
  return item ? item->function_class : nullptr;
}

void TPlotFuncEditor::FormShow() {
  TBaseSourceEditor::FormShow();
  if (series_) {
    FillSources();
    const TPlotFunction* function = series_->GetFunction();
    CBSources->SetItemIndex(CBSources->Items().IndexOfObject(ItemFor(function ? &function->Class() : nullptr)));
    ShowOptionsTab();
  }
  Sources->EnableButtons();
}

// The series of one chart need not have one owner, so its own come first and then those of the owner.
void TPlotFuncEditor::FillSources() {
  TStrings &available = Sources->FromList->Items(), &selected = Sources->ToList->Items();
  for (TChartSeries* source : series_->DataSources()) selected.AddObject(SeriesTitleOrName(*source), source);
  const TCustomAxisPanel* chart = series_->GetParentChart();
  if (!chart) return;
  const auto offer = [&](TComponent* candidate) {
    if (chart->IsValidDataSource(series_.Get(), candidate) && selected.IndexOfObject(candidate) < 0 &&
        available.IndexOfObject(candidate) < 0)
      available.AddObject(SeriesTitleOrName(static_cast<TChartSeries&>(*candidate)), candidate);
  };
  for (TChartSeries* other : chart->SeriesList()) offer(other);
  if (const TComponent* owner = series_->Owner())
    for (int i = 0; i < owner->ComponentCount(); ++i) offer(owner->Components(i));
}

void TPlotFuncEditor::ShowOptionsTab() {
  if (!SelectedFunctionClass()) PageControl1->SetActivePageIndex(0);
  TabOptions->SetTabVisible(SelectedFunctionClass() != nullptr);
}

void TPlotFuncEditor::SourceChanged() {
  TBaseSourceEditor::SourceChanged();
  ShowOptionsTab();
  if (Period) Period->SetFunctionName(CBSources->GetText());
}

void TPlotFuncEditor::OpenOptions() {
  try {
    if (BApply->GetEnabled()) Apply();
  } catch (const Exception&) {
    PageControl1->SetActivePageIndex(0);
    throw;
  }
  if (Period || !series_) return;
  Period = new TFormPeriod(this);
  Period->SetCaption(CBSources->GetText());
  Period->BApply = BApply;
  Period->SetFunction(series_->GetFunction());
  AddFormTo(*Period, *TabOptions, series_->GetFunction());
}

void TPlotFuncEditor::Apply() {
  if (!series_) return;
  if (Period) Period->Apply();
  std::vector<TChartSeries*> sources;
  const TStrings& selected = Sources->ToList->Items();
  for (int i = 0; i < selected.GetCount(); ++i)
    sources.push_back(static_cast<TChartSeries*>(selected.GetObject(i)));
  series_->SetDataSources(sources);  // recalculates

  const TFunctionClass wanted = SelectedFunctionClass();
  if (!wanted)
    series_->SetFunction(nullptr);
  else if (!series_->GetFunction() || &series_->GetFunction()->Class() != wanted)
    CreateSeriesFunction(*series_, wanted);
  if (Period) Period->SetFunction(series_->GetFunction());  // it may be a new one
  BApply->SetEnabled(false);
}

}  // namespace quillbox::chart
