// The controls of the export dialog; what its buttons do is in export_actions.cpp.
#include "charting/editors/export/export_dialog.h"

#include "charting/editors/common/translate.h"
#include "charting/engine/registry/series_types.h"
#include "platform/base/mail.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/layout.h"

namespace quillbox::chart {
namespace {

constexpr int kLargestPicture = 3000;

template <class Box>
Box* MakePageBox(TWinControl* page, TCrossAlign align) {
  auto* box = Make<Box>(page);
  box->Padding = box->Spacing = 10;
  box->CrossAlign = align;
  return box;
}

TCheckBox* MakeCheck(TWinControl* parent, const char* caption, bool checked) {
  auto* box = Make<TCheckBox>(parent, caption);
  box->SetChecked(checked);
  return box;
}

template <class T, class... Args>
T* MakeLabelled(TWinControl* parent, const char* caption, Args... args) {
  auto* label = Make<TLabel>(parent, caption);
  T* control = Make<T>(parent, args...);
  label->FocusControl = control;
  return control;
}

}  // namespace

TPlotExportForm::TPlotExportForm(TComponent* owner) : TForm(owner), picture_dialog_(new TSaveDialog(this)) {
  SetCaption("Export Chart");
  SetBorderStyle(bsDialog);
  SetPosition(poScreenCenter);
  auto* column = Make<TColumn>(this);
  column->Padding = 5;
  PageControl1 = Make<TPageControl>(column);
  PageControl1->SetStretch(1);
  BuildPicturePage();
  BuildNativePage();
  BuildDataPage();
  PageControl1->OnChange = [this](TObject*) { EnableButtons(); };
  auto* bar = Make<TRow>(column);
  BCopy = MakeButton(bar, "&Copy", [this] { BCopyClick(); });
  BSave = MakeButton(bar, "&Save...", [this] { BSaveClick(); });
  BSend = MakeButton(bar, "S&end...", [this] { BSendClick(); });
  bar->AddSpring();
  BClose = MakeButton(bar, "Close", [this] { Close(); });
  BClose->SetDefault(true);
  BClose->Cancel = true;
}

// The formats' forms stand on one of its pages, and are theirs to free.
void TPlotExportForm::BeforeDestruction() {
  formats_.clear();
  TForm::BeforeDestruction();
}

void TPlotExportForm::BuildPicturePage() {
  TabPicture = PageControl1->AddPage("Picture");
  auto* row = MakePageBox<TRow>(TabPicture, TCrossAlign::Fill);
  RGFormat = Make<TRadioGroup>(Make<TColumn>(row), "&Format");
  RGFormat->OnClick = [this](TObject*) { RGFormatClick(); };
  PageOptions = Make<TPageControl>(row);
  PageOptions->SetStretch(1);
  TabOptions = PageOptions->AddPage("Options");
  TabSize = PageOptions->AddPage("Size");
  auto* size = MakePageBox<TColumn>(TabSize, TCrossAlign::Start);
  auto* table = Make<TTable>(size, 2);
  EWidth = MakeLabelled<TSpinEdit>(table, "&Width:", 0, kLargestPicture);
  EHeight = MakeLabelled<TSpinEdit>(table, "&Height:", 0, kLargestPicture);
  CBAspect = MakeCheck(size, "&Keep aspect ratio", true);
  EWidth->OnChange = [this](TObject*) { KeepAspect(*EHeight, aspect_ > 0 ? EWidth->GetValue() / aspect_ : 0); };
  EHeight->OnChange = [this](TObject*) { KeepAspect(*EWidth, EHeight->GetValue() * aspect_); };
}

void TPlotExportForm::BuildNativePage() {
  TabNative = PageControl1->AddPage("Native");
  auto* column = MakePageBox<TColumn>(TabNative, TCrossAlign::Start);
  CBNativeData = MakeCheck(column, "&Include Series data", true);
  auto* row = Make<TRow>(column);
  CBFileSize = MakeCheck(row, "&File size:", false);
  LabelSize = Make<TLabel>(row, "?");
  CBNativeData->OnClick = CBFileSize->OnClick = [this](TObject*) { ShowFileSize(); };
}

void TPlotExportForm::BuildDataPage() {
  TabData = PageControl1->AddPage("Data");
  auto* column = MakePageBox<TColumn>(TabData, TCrossAlign::Start);
  CBSeries = MakeLabelled<TComboBox>(Make<TRow>(column), "Se&ries:");
  CBSeries->SetWidthInChars(30);
  auto* groups = Make<TRow>(column);
  groups->CrossAlign = TCrossAlign::Fill;
  groups->Spacing = 14;
  RGText = Make<TRadioGroup>(groups, "&Format:");
  for (const char* format : {"Text", "XML", "HTML Table", "Excel"}) RGText->Items().Add(format);
  RGText->SetItemIndex(0);
  auto* include = Make<TColumn>(Make<TGroupBox>(groups, "&Include:"));
  CBIndex = MakeCheck(include, "Point &Index", false);
  CBLabels = MakeCheck(include, "Point &Labels", true);
  CBHeader = MakeCheck(include, "&Header", true);
  auto* row = Make<TRow>(column);
  CBDelim = MakeLabelled<TComboBox>(row, "&Delimiter:");
  for (const char* delimiter : {"Space", "Tab", "Comma", "Colon", "Custom"}) CBDelim->Items().Add(delimiter);
  CBDelim->SetItemIndex(static_cast<int>(Delimiter::Tab));
  ECustom = Make<TEdit>(row);
  ECustom->SetMaxLength(1);
  ECustom->SetWidthInChars(3);
  RGText->OnClick = [this](TObject*) { EnableButtons(); };
  CBDelim->OnChange = [this](TObject*) {
    EnableButtons();
    ECustom->FocusIfPossible();
  };
}

void TPlotExportForm::DoShow() {
  panel_ = dynamic_cast<TCustomPlotPanel*>(TagObject);
  if (panel_) {
    const ScopedValue filling(filling_, true);
    EWidth->SetValue(panel_->GetWidth());
    EHeight->SetValue(panel_->GetHeight());
    aspect_ = panel_->GetHeight() > 0 ? 1.0 * panel_->GetWidth() / panel_->GetHeight() : 0;
    TabData->SetTabVisible(Chart() != nullptr);
    CBNativeData->SetVisible(Chart() != nullptr);
    FillSeries();
    RGFormat->Items().Clear();
    picture_dialog_->Filter.clear();
    formats_ = FillExportFormats(*picture_dialog_, panel_.Get());
    for (const auto& format : formats_) RGFormat->Items().Add(format->Description());
    RGFormat->SetItemIndex(0);
    RGFormatClick();
  }
  EnableButtons();
  PlotTranslateControl(*this);
  TForm::DoShow();
}

void TPlotExportForm::FillSeries() {
  if (!Chart()) return;
  const int old = CBSeries->GetItemIndex();
  const TObject* chosen = old < 0 ? nullptr : CBSeries->Items().GetObject(old);
  CBSeries->Items().Clear();
  CBSeries->Items().Add(Translated(PlotConst::kAll));
  FillSeriesTitles(*Chart(), CBSeries->Items());
  CBSeries->SetItemIndex(std::max(0, CBSeries->Items().IndexOfObject(chosen)));
  ShowFileSize();
}

void TPlotExportForm::EnableButtons() {
  const bool picture = IsOn(TabPicture) && !formats_.empty();
  const bool data = IsOn(TabData) && Chart() && Chart()->GetSeriesCount() > 0;
  BCopy->SetEnabled(panel_ && (picture || (data && ChosenDataFormat() != DataFormat::Spreadsheet)));
  BSave->SetEnabled(panel_ && (picture || data || IsOn(TabNative)));
  BSend->SetEnabled(BSave->GetEnabled() && CanSendMail());
  CBDelim->SetEnabled(ChosenDataFormat() == DataFormat::Text);
  ECustom->SetEnabled(CBDelim->GetEnabled() && ChosenDelimiter() == Delimiter::Custom);
  CBHeader->SetEnabled(ChosenDataFormat() != DataFormat::Xml);
}

void TPlotExportForm::RGFormatClick() {
  if (RGFormat->GetItemIndex() < 0) return;
  for (int i = 0; i < TabOptions->ControlCount(); ++i) TabOptions->Controls(i)->Hide();
  TForm* options = formats_.at(RGFormat->GetItemIndex())->Options();
  const bool has_options = options && options->ControlCount() > 0;
  TabOptions->SetTabVisible(has_options);
  PageOptions->SetActivePageIndex(PageOptions->IndexOfPage(has_options ? TabOptions : TabSize));
  if (has_options) AddFormTo(*options, *TabOptions, nullptr);
}

void TPlotExportForm::KeepAspect(TSpinEdit& other, double value) {
  if (filling_ || !CBAspect->GetChecked() || aspect_ == 0) return;
  const ScopedValue filling(filling_, true);
  other.SetValue(static_cast<int>(Round(value)));
}

void TPlotExportForm::ShowFileSize() {
  if (!CBFileSize->GetChecked() || !panel_) return LabelSize->SetCaption("?");
  TMemoryStream file;
  WriteNative(file);
  LabelSize->SetCaption(Format("%d bytes", {file.GetSize()}));
}

}  // namespace quillbox::chart
