#pragma once

#include "charting/editors/common/navigator.h"
#include "charting/editors/preview/preview_panel.h"
#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

namespace quillbox::chart {

// The print preview of a chart, modal. Margins and detail are changed in the chart itself. `pdf_name` is offered
// when it is printed to a file.
void ShowChartPreview(TComponent* owner, TCustomPlotPanel* panel, const std::string& pdf_name = "Chart");

// The last entry of its list of printers is a PDF file, so there is always something to print on.
class TChartPreview : public TForm {
 public:
  explicit TChartPreview(TComponent* owner);  // a panel may be given as its TagObject

  TPlotPreviewPanel* PlotPreviewPanel1;
  TComboBox* CBPrinters;
  TButton *BSetupPrinter, *BPrint, *BClose, *BReset;
  TRadioGroup* Orientation;
  TGroupBox* GBMargins;
  TSpinEdit *SETopMa, *SELeftMa, *SEBotMa, *SERightMa;
  TCheckBox *ShowMargins, *CBProp;
  TTrackBar* Resolution;
  TChartPageNavigator* PageNavigator;
  TLabel* Outcome;  // of the last printing
  std::string PdfName;

 protected:
  void DoShow() override;

 private:
  TCustomPlotPanel* Panel() const { return PlotPreviewPanel1->GetPanel(); }
  void BuildTopBar(TWinControl* parent);
  void BuildMargins(TWinControl* parent);
  void BuildLeftColumn(TWinControl* parent);
  void FormShow();
  void FillPrinters();
  void ShowOrientation();
  void ApplyMargins();
  void ShowMarginValues(const TRect& margins);
  void MarginChange(int margin, int TRect::*side);
  void PlotPreviewPanel1ChangeMargins(bool disable_proportional, const TRect& margins);
  void OrientationClick();
  void CBPrintersChange();
  void BSetupPrinterClick();
  void CBPropClick();
  void TrackBar1Change();
  void BResetClick();
  void BPrintClick();
  bool PrintsToFile() const { return CBPrinters->GetItemIndex() == CBPrinters->Items().GetCount() - 1; }
  void PrintToFile();

  TRect opening_margins_;
  bool updating_ = true;  // the controls are being filled: their handlers do nothing
};

}  // namespace quillbox::chart
