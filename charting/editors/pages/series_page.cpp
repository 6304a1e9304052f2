#include "charting/editors/pages/series_page.h"

#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/translate.h"
#include "charting/editors/series/series_editor.h"
#include "charting/editors/sources/function_editor.h"
#include "charting/engine/buttons/plot_button.h"
#include "charting/engine/registry/registry.h"

namespace quillbox::chart {

using namespace fields;

TFormPlotSeries::TFormPlotSeries(TComponent* owner) : TEditorForm(owner) {
  Build({Heading(),
         Pages("PageSeries", {Page("TheTabSheet", "Format", {}), GeneralPage(), MarksPage(), DataSourcePage()})});
  CBSeries = &Control<TComboBox>("CBSeries");
  CBSeries->OnChange = [this](TObject*) { CBSeriesChange(); };
  PageSeries = &Control<TPageControl>("PageSeries");
  PageSeries->OnChanging = [this](TObject*, bool& allow) { allow = CloseQuery(); };
  PageSeries->OnChange = [this](TObject*) { TabChanged(); };
}

Field TFormPlotSeries::Heading() {
  const auto make_list = [](TWinControl* parent) {
    auto* list = Make<TComboBox>(parent);
    list->SetDropDownCount(16);
    list->SetWidthInChars(26);
    return list;
  };
  const auto make_swatch = [this](TWinControl* parent) {
    auto* swatch = Make<TPaintBox>(parent);
    swatch->SetMinSize(24, 18);
    swatch->SetCursor(crHandPoint);
    swatch->OnPaint = [this, swatch](TObject*) {
      if (EditedSeries()) DrawSeriesLegendSymbol(Series(), swatch->Canvas(), swatch->ClientRect());
    };
    swatch->OnClick = [this](TObject*) {
      Series().SetSeriesColor(EditColorDialog(this, Series().GetSeriesColor()));
      RefreshEditorsIn(*this);
    };
    return swatch;
  };
  return Row({Custom("CBSeries", make_list),
              Custom("PaintBox1", make_swatch, [this] { Control("PaintBox1").Invalidate(); }).ShownIf([this] {
                return Series().UsesSeriesColor();
              }),
              Custom("ImageSeries", [](TWinControl* parent) { return Make<TImage>(parent); }),
              Readout("LabelSeriesClass", "", [this] {
                constexpr size_t kLongest = 48;  // the window is not to grow with a title
                std::string text = GetSeriesTypeDescription(Series()) + ": " + SeriesTitleOrName(Series());
                if (text.size() > kLongest) text.replace(kLongest, std::string::npos, "...");
                return text;
              })});
}

void TFormPlotSeries::CBSeriesChange() {
  const int item = CBSeries->GetItemIndex();
  auto* chosen = item < 0 ? nullptr : static_cast<TChartSeries*>(CBSeries->Items().GetObject(item));
  SelectSeries(CloseQuery() ? chosen : EditedSeries());
  if (OnSeriesChosen) OnSeriesChosen(this);
}

void TFormPlotSeries::SelectSeries(TChartSeries* series) {
  CBSeries->SetItemIndex(series ? CBSeries->Items().IndexOfObject(series) : -1);
  if (series && series == EditedSeries()) return TabChanged();
  DropEditors();
  ShowControls(series != nullptr,
               {PageSeries, &Control("ImageSeries"), &Control("PaintBox1"), &Control("LabelSeriesClass")});
  if (!series) return;
  Edit(series);
  TBitmap icon;
  LoadSeriesClassBitmap(series->Class(), icon);
  Control<TImage>("ImageSeries").Picture().Assign(icon);
  Tab("TabGeneral").SetTabVisible(GeneralTabAllowed);
  Tab("TabMarks").SetTabVisible(MarksTabAllowed);
  Tab("TabDataSource")
      .SetTabVisible(DataSourceTabAllowed && !(series->GetSeriesStyle() & (tssIsTemplate | tssHideDataSource)));
  CreateTypeEditor();
  ActivateTab(last_tab_);
}

void TFormPlotSeries::DropEditors() {
  if (const int active = PageSeries->GetActivePageIndex(); EditedSeries() && active >= 0)
    last_tab_ = PageSeries->Pages(active)->GetCaption();
  Edit(nullptr);
  source_ = Source::Manual;
  RebuildSourceEditor();
  PageSeries->SetActivePageIndex(0);
  for (TEditorForm* editor : std::exchange(editors_, {})) {
    TWinControl* tab = editor->GetParent();
    editor->Free();
    if (tab != PageSeries->Pages(0)) tab->Free();
  }
}

void TFormPlotSeries::CreateTypeEditor() {
  TEditorForm* editor = CreateSeriesEditor(Series().GetEditorClassName(), this);
  Tab("TheTabSheet").SetTabVisible(editor != nullptr);
  if (!editor) return;
  editors_.push_back(editor);
  EmbedEditor(*editor, Tab("TheTabSheet"), &Series());
}

TEditorForm* TFormPlotSeries::AddSeriesEditorTab(const std::string& editor_class, int index, TPersistent& subject,
                                                 const std::string& caption) {
  TEditorForm* editor = CreateSeriesEditor(editor_class, this);
  if (!editor) throw EClassNotFound("Class " + editor_class + " not found");
  editors_.push_back(editor);
  EmbedEditor(*editor, *PageSeries->InsertPage(index, Translated(caption)), &subject);
  return editor;
}

// The page of that name, or else the first that can be seen.
void TFormPlotSeries::ActivateTab(const std::string& caption) {
  int chosen = -1;
  for (int i = 0; i < PageSeries->PageCount(); ++i)
    if (PageSeries->Pages(i)->GetTabVisible() && (chosen < 0 || PageSeries->Pages(i)->GetCaption() == caption))
      chosen = i;
  PageSeries->SetActivePageIndex(chosen);
  TabChanged();
}

void TFormPlotSeries::ShowDataSourceTab() { ActivateTab(Tab("TabDataSource").GetCaption()); }

void TFormPlotSeries::TabChanged() {
  const bool pending = source_editor_ && source_editor_->BApply->GetEnabled();
  if (Tab("TabDataSource").GetVisible() && !pending) {
    const bool calculated = Series().GetFunction() || Series().GetDataSource();
    source_ = calculated ? Source::Function : Series().GetCount() > 0 ? Source::Random : Source::Manual;
    RebuildSourceEditor();
  }
  RefreshEditorsIn(*this);
}

bool TFormPlotSeries::CloseQuery() { return !source_editor_ || source_editor_->CloseQuery(); }

Field TFormPlotSeries::DataSourcePage() {
  return Page("TabDataSource", "Data Source",
              {Row({Choice("CBDataSourcestyle", "", "", {"Manual", "Random", "Function"})
                        .Reads([this] { return static_cast<int>(source_); })
                        .Writes([this](int item) { ChooseSource(static_cast<Source>(item)); })}),
               Custom("Panel2", [](TWinControl* parent) { return Make<TPanel>(parent); }).Grows()});
}

// Any series with points is listed as "Random", so choosing that must not cost real results unasked.
void TFormPlotSeries::ChooseSource(Source source) {
  if (source == Source::Random) {
    if (Series().GetCount() > 0 && !PlotYesNo("Replace the points of this series by random values?")) return;
    Series().FillSampleValues(Series().NumSampleValues());
  }
  source_ = source;
  RebuildSourceEditor();
}

void TFormPlotSeries::RebuildSourceEditor() {
  if (source_editor_) std::exchange(source_editor_, nullptr)->Free();
  if (source_ != Source::Function) return;
  source_editor_ = new TPlotFuncEditor(this);
  AddFormTo(*source_editor_, Control<TPanel>("Panel2"), &Series());
  source_editor_->Open();
}

}  // namespace quillbox::chart
