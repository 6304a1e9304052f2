#pragma once

#include "charting/editors/forms/editor_form.h"
#include "charting/engine/panel/chart.h"
#include "platform/ui/std_controls.h"

namespace quillbox::chart {

class TBaseSourceEditor;

Names MarkStyleNames();  // in the order of TSeriesMarksStyle

// One series at a time, its subject: what all series have, and the editors of its own type.
class TFormPlotSeries : public TEditorForm {
 public:
  explicit TFormPlotSeries(TComponent* owner);
  bool DataSourceTabAllowed = true, GeneralTabAllowed = true, MarksTabAllowed = true;
  TComboBox* CBSeries;  // whoever embeds the page fills it; the objects are the series
  TPageControl* PageSeries;
  TNotifyEvent OnSeriesChosen;  // by the user, in CBSeries

  TChartSeries* EditedSeries() const { return dynamic_cast<TChartSeries*>(TagObject); }
  void SelectSeries(TChartSeries* series);
  void DropEditors();  // with the series: to be called before that or any of its sources dies
  // A page behind "Format" with the editor of that class.
  TEditorForm* AddSeriesEditorTab(const std::string& editor_class, int index, TPersistent& subject,
                                  const std::string& caption);
  void ShowDataSourceTab();
  bool CloseQuery() override;

  const std::vector<TEditorForm*>& SeriesEditors() const { return editors_; }
  TBaseSourceEditor* SourceEditor() const { return source_editor_; }

 private:
  enum class Source { Manual, Random, Function };
  TChartSeries& Series() const { return Subject<TChartSeries>(); }
  TTabSheet& Tab(const char* name) const { return Control<TTabSheet>(name); }
  Field Heading();
  Field GeneralPage();
  Field AxisGroup(Direction direction);
  Field MarksPage();
  Field DataSourcePage();
  void CBSeriesChange();
  void CreateTypeEditor();
  void ActivateTab(const std::string& caption);
  void TabChanged();

  std::vector<TChartAxis*> CustomAxesAlong(Direction direction) const;
  Names AxisItems(Direction direction) const;
  int AxisItem(Direction direction) const;
  void ChooseAxis(Direction direction, int item);
  void SetOrder(TChartListOrder order);
  std::vector<TChartSeries*> AllSeries() const;
  void ChooseSource(Source source);
  void RebuildSourceEditor();

  std::vector<TEditorForm*> editors_;
  TBaseSourceEditor* source_editor_ = nullptr;
  Source source_ = Source::Manual;
  std::string last_tab_;
};

}  // namespace quillbox::chart
