#include "charting/editors/preview/chart_preview.h"

#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/translate.h"
#include "platform/base/files.h"
#include "platform/ui/captions.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/layout.h"
#include "platform/ui/printers.h"

namespace quillbox::chart {

void ShowChartPreview(TComponent* owner, TCustomPlotPanel* panel, const std::string& pdf_name) {
  const TRef<TCustomPlotPanel> shown(panel);
  if (shown) shown->Invalidate();  // painted when the dialog has gone, however it ends
  const Scoped<TChartPreview> dialog(new TChartPreview(owner));
  dialog->PlotPreviewPanel1->SetPanel(panel);
  dialog->PdfName = pdf_name;
  dialog->ShowModal();
  if (shown) shown->Invalidate();
}

TChartPreview::TChartPreview(TComponent* owner) : TForm(owner) {
  SetCaption("ZavAruve Print Preview");
  SetPosition(poScreenCenter);
  auto* page = Make<TColumn>(this);
  page->Padding = page->Spacing = 8;
  BuildTopBar(page);
  auto* body = Make<TRow>(page);
  body->SetStretch(1);
  body->Spacing = 8;
  body->CrossAlign = TCrossAlign::Fill;
  BuildLeftColumn(body);
  PlotPreviewPanel1 = Make<TPlotPreviewPanel>(body);
  PlotPreviewPanel1->SetStretch(1);
  PlotPreviewPanel1->SetMinSize(200, 150);
  TChartGradient& ground = PlotPreviewPanel1->Gradient();
  ground.SetVisible(true);
  ground.SetDirection(gdFromTopLeft);
  ground.SetEndColor(clGray);
  PlotPreviewPanel1->OnChangeMargins = [this](TObject*, bool disable_proportional, const TRect& margins) {
    PlotPreviewPanel1ChangeMargins(disable_proportional, margins);
  };
  SetClientSize(880, 600);
}

void TChartPreview::BuildTopBar(TWinControl* parent) {
  auto* bar = Make<TRow>(parent);
  auto* label = Make<TLabel>(bar, "P&rinter:");
  label->FocusControl = CBPrinters = Make<TComboBox>(bar);
  CBPrinters->SetWidthInChars(32);
  CBPrinters->OnChange = [this](TObject*) { CBPrintersChange(); };
  BSetupPrinter = Make<TButton>(bar, "&Setup...");
  BSetupPrinter->OnClick = [this](TObject*) { BSetupPrinterClick(); };
  BPrint = Make<TButton>(bar, "&Print");
  BPrint->OnClick = [this](TObject*) { BPrintClick(); };
  Outcome = Make<TLabel>(bar);
  Outcome->SetStretch(1);
  Outcome->EndEllipsis = true;
  BClose = Make<TButton>(bar, "Close");
  BClose->SetDefault(true);
  BClose->Cancel = true;
  BClose->OnClick = [this](TObject*) { Close(); };
}

// The four fields stand where their margins are.
void TChartPreview::BuildMargins(TWinControl* parent) {
  GBMargins = Make<TGroupBox>(parent, "Margins (%)");
  auto* rows = Make<TColumn>(GBMargins);
  rows->CrossAlign = TCrossAlign::Centre;
  const auto field = [this](TWinControl* row, const char* hint, int TRect::*side, int TRect::*opposite) {
    auto* edit = Make<TSpinEdit>(row, 0, 100);
    edit->Increment = 5;
    edit->SetHint(hint);
    edit->OnAllow = [=, this](int margin) { return !Panel() || margin + Panel()->PrintMargins.*opposite < 100; };
    edit->OnChange = [=, this](TObject*) { MarginChange(edit->GetValue(), side); };
    return edit;
  };
  SETopMa = field(rows, "Top", &TRect::top, &TRect::bottom);
  auto* middle = Make<TRow>(rows);
  middle->Spacing = 16;
  SELeftMa = field(middle, "Left", &TRect::left, &TRect::right);
  SERightMa = field(middle, "Right", &TRect::right, &TRect::left);
  SEBotMa = field(rows, "Bottom", &TRect::bottom, &TRect::top);
}

void TChartPreview::BuildLeftColumn(TWinControl* parent) {
  auto* column = Make<TColumn>(parent);
  column->Spacing = 8;
  Orientation = Make<TRadioGroup>(column, "Orien&tation:");
  Orientation->Items().Add("P&ortrait");
  Orientation->Items().Add("&Landscape");
  Orientation->OnClick = [this](TObject*) { OrientationClick(); };
  BuildMargins(column);
  BReset = Make<TButton>(column, "Reset &Margins");
  BReset->SetEnabled(false);
  BReset->OnClick = [this](TObject*) { BResetClick(); };
  ShowMargins = Make<TCheckBox>(column, "&View Margins");
  ShowMargins->SetChecked(true);
  ShowMargins->OnClick = [this](TObject*) { PlotPreviewPanel1->Margins().SetVisible(ShowMargins->GetChecked()); };

  auto* detail = Make<TColumn>(Make<TGroupBox>(column, "Detail:"));
  auto* ends = Make<TRow>(detail);
  Make<TLabel>(ends, "More");
  ends->AddSpring();
  Make<TLabel>(ends, "Normal");
  Resolution = Make<TTrackBar>(detail, 0, 100);
  Resolution->Frequency = 10;
  Resolution->OnChange = [this](TObject*) { TrackBar1Change(); };

  CBProp = Make<TCheckBox>(column, "Proport&ional");
  CBProp->SetChecked(true);
  CBProp->OnClick = [this](TObject*) { CBPropClick(); };
  column->AddSpring();
  PageNavigator = Make<TChartPageNavigator>(column);
  PageNavigator->SetTabStop(true);
  PageNavigator->SetWidth(PageNavigator->PreferredSize().cx);
  PageNavigator->OnButtonClicked = [this](TChartNavigateBtn) { PlotPreviewPanel1->Invalidate(); };
}

void TChartPreview::DoShow() {
  FormShow();
  TForm::DoShow();
}

void TChartPreview::FormShow() {
  Screen().SetCursor(crDefault);
  if (auto* given = dynamic_cast<TCustomPlotPanel*>(TagObject)) PlotPreviewPanel1->SetPanel(given);
  FillPrinters();
  Printer().SetOrientation(poLandscape);
  ShowOrientation();
  auto* chart = dynamic_cast<TCustomAxisPanel*>(Panel());
  PageNavigator->SetChart(chart);
  PageNavigator->SetVisible(chart != nullptr);
  EnableControls(Panel() != nullptr, {CBProp, Resolution, GBMargins, BPrint});
  if (Panel()) {
    CBProp->SetChecked(Panel()->PrintProportional);
    Resolution->SetPosition(Panel()->PrintResolution + 100);
    opening_margins_ = Panel()->PrintMargins;
    ApplyMargins();
  }
  PlotTranslateControl(*this);
  updating_ = false;
}

void TChartPreview::FillPrinters() {
  TStringList& names = CBPrinters->Items();
  names.Clear();
  for (const std::string& name : Printer().Printers()) names.Add(name);
  const int file = names.Add("PDF file");
  const int current = Printer().GetPrinterIndex();
  CBPrinters->SetItemIndex(current >= 0 ? current : file);
}

void TChartPreview::ShowOrientation() {
  const ScopedValue filling(updating_, true);
  Orientation->SetItemIndex(Printer().GetOrientation() == poPortrait ? 0 : 1);
}

void TChartPreview::ShowMarginValues(const TRect& margins) {
  const ScopedValue filling(updating_, true);
  SELeftMa->SetValue(margins.left);
  SETopMa->SetValue(margins.top);
  SERightMa->SetValue(margins.right);
  SEBotMa->SetValue(margins.bottom);
  BReset->SetEnabled(margins != opening_margins_);
}

void TChartPreview::ApplyMargins() {
  if (TCustomPlotPanel* panel = Panel()) {
    if (panel->PrintProportional) opening_margins_ = panel->PrintMargins = panel->CalcProportionalMargins();
    ShowMarginValues(panel->PrintMargins);
  }
  PlotPreviewPanel1->Invalidate();
}

void TChartPreview::MarginChange(int margin, int TRect::*side) {
  if (updating_ || !Panel()) return;
  Panel()->PrintMargins.*side = margin;
  BReset->SetEnabled(Panel()->PrintMargins != opening_margins_);
  CBProp->SetChecked(false);
  PlotPreviewPanel1->Invalidate();
}

void TChartPreview::PlotPreviewPanel1ChangeMargins(bool disable_proportional, const TRect& margins) {
  ShowMarginValues(margins);
  if (!disable_proportional) return;
  const ScopedValue filling(updating_, true);
  Panel()->PrintProportional = false;
  CBProp->SetChecked(false);
}

void TChartPreview::OrientationClick() {
  if (updating_) return;
  Printer().SetOrientation(Orientation->GetItemIndex() == 0 ? poPortrait : poLandscape);
  ApplyMargins();
}

void TChartPreview::CBPrintersChange() {
  if (!PrintsToFile()) Printer().SetPrinterIndex(CBPrinters->GetItemIndex());
  ShowOrientation();
  OrientationClick();
}

void TChartPreview::BSetupPrinterClick() {
  if (SetUpPrinter()) FillPrinters();
  ShowOrientation();
  ApplyMargins();
}

void TChartPreview::CBPropClick() {
  if (updating_ || !Panel()) return;
  Panel()->PrintProportional = CBProp->GetChecked();
  ApplyMargins();
}

void TChartPreview::TrackBar1Change() {
  if (updating_ || !Panel()) return;
  Panel()->PrintResolution = Resolution->GetPosition() - 100;
  PlotPreviewPanel1->Invalidate();
}

void TChartPreview::BResetClick() {
  if (!Panel()) return;
  Panel()->PrintMargins = opening_margins_;
  ShowMarginValues(opening_margins_);
  PlotPreviewPanel1->Invalidate();
}

void TChartPreview::PrintToFile() {
  TSaveDialog dialog(nullptr);
  dialog.FileName = PdfName;
  dialog.Filter = "PDF files (*.pdf)|*.pdf";
  dialog.DefaultExt = "pdf";
  if (!dialog.Execute()) return;
  // Whatever is printed next must not go over this file.
  struct Output {
    explicit Output(const std::string& name) { Printer().SetOutputFile(name); }
    ~Output() { Printer().SetOutputFile({}); }
  } const output(dialog.FileName);
  PlotPreviewPanel1->Print();
  PdfName = dialog.FileName;
  Outcome->SetCaption(AsCaption("Printed: " + dialog.FileName));
}

void TChartPreview::BPrintClick() {
  Outcome->SetCaption("");
  auto* chart = dynamic_cast<TCustomAxisPanel*>(Panel());
  if (chart && chart->PageCount() > 1) {
    PrintRange range{.to = chart->PageCount()};
    if (!ChoosePrinter(ExtractFileName(PdfName), range)) return;
    PrintChartPages(*chart, range.from, range.to);
    Outcome->SetCaption("Printed");
  } else if (PrintsToFile()) {
    PrintToFile();
  } else {
    Printer().SetOutputFile({});
    PlotPreviewPanel1->Print();
    Outcome->SetCaption("Printed");
  }
}

}  // namespace quillbox::chart
