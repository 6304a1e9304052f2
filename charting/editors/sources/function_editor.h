#pragma once

#include "charting/editors/dialogs/select_list.h"
#include "charting/editors/sources/period_form.h"
#include "charting/engine/registry/series_types.h"
#include "platform/ui/layout.h"

namespace quillbox::chart {

// The frame of an editor of a series' source. Its TagObject is the series; changes wait for Apply.
class TBaseSourceEditor : public TForm {
 public:
  explicit TBaseSourceEditor(TComponent* owner);
  void Open();                 // takes the series, once; showing the form does it too
  bool CloseQuery() override;  // offers to apply what has not been

  TLabel* LLabel;
  TComboBox* CBSources;
  TButton* BApply;

 protected:
  virtual void FormShow() { BApply->SetEnabled(false); }
  virtual void SourceChanged() { BApply->SetEnabled(true); }
  virtual void Apply() = 0;
  void DoShow() override;
  TColumn* body_;
  TRef<TChartSeries> series_;
};

void FillPlotFunctionList(TComboBox& list);

class TPlotFuncEditor : public TBaseSourceEditor {
 public:
  explicit TPlotFuncEditor(TComponent* owner);
  TFunctionClass SelectedFunctionClass() const;  // null for "Copy"

  TPageControl* PageControl1;
  TTabSheet *TabSource, *TabOptions;
  TSelectListForm* Sources;
  TFormPeriod* Period = nullptr;  // from the first visit of its page

 protected:
  void FormShow() override;
  void SourceChanged() override;
  void Apply() override;

 private:
  void FillSources();
  void ShowOptionsTab();
  void OpenOptions();
};

}  // namespace quillbox::chart
