#include "wordproc/ui/dialogs/page_window.h"

#include <algorithm>

#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/layout.h"
#include "wordproc/document/defs/messages.h"
#include "wordproc/ui/base/context.h"
#include "wordproc/ui/dialogs/page_preview.h"
#include "wordproc/ui/printing/printer_wrapper.h"

namespace quillbox::wp {
namespace {

constexpr int kPreviewHeight = 172;
constexpr int kSmallestText = 144;  // twips each way

// It is remembered from one page set-up to the next.
TWPEditUnit SharedUnit() {
  return WPContext().DialogUnit.value_or(WPDefaultUnit() == DefaultUnit::Inch ? euInch : euCm);
}

TTable* AddTable(TWinControl* parent) {
  auto* table = Make<TTable>(parent, 4);
  table->Spacing = 8;
  return table;
}

void Limit(TWPValueEdit& edit, int most) {
  if (edit.GetValue() > most) edit.SetValue(most);
}

void Raise(TWPValueEdit& edit, int least) {
  if (edit.GetValue() < least) edit.SetValue(least);
}

}  // namespace

TWPPageProp::TWPPageProp(TComponent* owner, const TTextHeader& header, TWPPrinterEngine& printing,
                         TWPPagePropOptions options)
    : TWPShadedForm(owner), printing_(printing), options_(options), page_(header.Page) {
  SetName("WPPageProp");
  SetCaption("Page Layout");
  SetBorderStyle(bsDialog);
  SetPosition(poScreenCenter);
  const ScopedValue building(updating_, true);

  auto* column = Make<TColumn>(this);
  column->Padding = 12;
  column->Spacing = 10;
  auto* band = Make<TWPShadedPanel>(column);
  band->SetName("PreviewPanel");
  band->SetHeight(kPreviewHeight);
  band->LoadGlobalShading();
  band->SetVisible(!options.Has(ppoNoPagePreview));
  preview_ = Make<TPaintBox>(band);
  preview_->SetAlign(alClient);
  preview_->OnPaint = [this](TObject*) {
    DrawPagePreview(preview_->Canvas(), preview_->ClientRect(), Page(), header_ != nullptr);
  };
  AddPaperBox(column);
  AddMarginBox(column);
  orientation_ = Make<TRadioGroup>(column, "Orientation");
  orientation_->SetName("Orientation");
  orientation_->SetColumns(2);
  orientation_->Items().SetTextStr("P&ortrait\nL&andscape");
  orientation_->OnClick = [this](TObject*) { preview_->Invalidate(); };
  AddButtons(column);

  if (options.Has(ppoGetPrinterPaperList)) printing_.PaperDefs.LoadPaperList(true);
  ShowPage(header);
  FormCreated();
}

TWPValueEdit* TWPPageProp::AddEdit(TWinControl* table, const char* name, const char* label) {
  auto* caption = Make<TLabel>(table, label);
  caption->SetMinSize(Font().Metrics().Width("Bottom") + 8, 0);  // the boxes line up
  auto* edit = Make<TWPValueEdit>(table);
  caption->FocusControl = edit;
  edit->SetName(name);
  edit->SetHint("The right mouse button chooses the unit");
  edit->SetUnitType(SharedUnit());
  edit->OnUnitChange = [this, edit](TObject*) { ShareUnit(edit->GetUnitType()); };
  edit->OnChange = [this](TObject*) { preview_->Invalidate(); };
  edits_.push_back(edit);
  return edit;
}

void TWPPageProp::AddPaperBox(TWinControl* parent) {
  auto* box = Make<TGroupBox>(parent, "Paper size");
  box->SetName("PaperSize");
  auto* column = Make<TColumn>(box);
  column->Spacing = 8;
  papers_ = Make<TComboBox>(column);
  papers_->SetName("cbxPaperSize");
  papers_->OnChange = [this](TObject*) { PaperChosen(); };
  TTable* table = AddTable(column);
  width_ = AddEdit(table, "PW", "Width");
  height_ = AddEdit(table, "PH", "Height");
  width_->OnChange = height_->OnChange = [this](TObject*) {
    preview_->Invalidate();
    if (!updating_) SelectPaperBySize();
  };
}

void TWPPageProp::AddMarginBox(TWinControl* parent) {
  auto* box = Make<TGroupBox>(parent, "Margins");
  box->SetName("Margins");
  TTable* table = AddTable(box);
  const auto add = [&](const char* name, const char* label) {
    TWPValueEdit* edit = AddEdit(table, name, label);
    edit->OnExit = [this](TObject*) { CheckMargins(); };
    return edit;
  };
  left_ = add("ML", "Left");
  right_ = add("MR", "Right");
  top_ = add("MT", "Top");
  bottom_ = add("MB", "Bottom");
  if (!options_.Has(ppoHeaderFooterMargins) || printing_.GetPrintHeaderFooter() == wprNever) return;
  header_ = add("MH", "Header");
  footer_ = add("MF", "Footer");
  header_->Precision = footer_->Precision = 3;
}

void TWPPageProp::AddButtons(TWinControl* parent) {
  auto* row = Make<TButtonRow>(parent);
  const auto add = [row](const char* name, const char* caption, int result) {
    TButton* button = row->AddButton(caption, result);
    button->SetName(name);
    return button;
  };
  add("btnPrinter", "&Printer...", mrNone)->OnClick = [this](TObject*) { SetUpPrinter(); };
  add("btnOK", "OK", mrOk);
  add("btnCancel", "Cancel", mrCancel);
}

void TWPPageProp::ShowPage(const TTextHeader& header) {
  width_->SetValue(header.GetPageWidth());
  height_->SetValue(header.GetPageHeight());
  left_->SetValue(page_.LeftMargin);
  right_->SetValue(page_.RightMargin);
  top_->SetValue(page_.TopMargin);
  bottom_->SetValue(page_.BottomMargin);
  if (header_) header_->SetValue(page_.MarginHeader);
  if (footer_) footer_->SetValue(page_.MarginFooter);
  orientation_->SetItemIndex(page_.Landscape ? 1 : 0);
  KeepClearOfDeadEdges();
  FillPaperSizes();
}

PageBlock TWPPageProp::Page() {
  PageBlock page = page_;
  page.Landscape = Landscape();
  page.Width = (page.Landscape ? height_ : width_)->GetValue();
  page.Height = (page.Landscape ? width_ : height_)->GetValue();
  page.LeftMargin = left_->GetValue();
  page.RightMargin = right_->GetValue();
  page.TopMargin = top_->GetValue();
  page.BottomMargin = bottom_->GetValue();
  if (header_) page.MarginHeader = header_->GetValue();
  if (footer_) page.MarginFooter = footer_->GetValue();
  return page;
}

void TWPPageProp::ShareUnit(TWPEditUnit unit) {
  WPContext().DialogUnit = unit;
  for (TWPValueEdit* edit : edits_) edit->SetUnitType(unit);
}

void TWPPageProp::FillPaperSizes() {
  papers_->Items().Clear();
  papers_->Items().Add(WPLoadMessage(mePaperCustom));
  for (int i = 0; i < printing_.PaperDefs.Count(); ++i)
    papers_->Items().Add(printing_.PaperDefs.Items(i).DisplayName);
  SelectPaperBySize();
}

void TWPPageProp::SelectPaperBySize() {
  papers_->SetItemIndex(printing_.PaperDefs.IndexOfSize(width_->GetValue(), height_->GetValue()) + 1);
  EnableSizeEdits();
}

void TWPPageProp::PaperChosen() {
  if (const int entry = papers_->GetItemIndex(); entry > 0) {
    const ScopedValue quiet(updating_, true);
    width_->SetValue(printing_.PaperDefs.Items(entry - 1).Width);
    height_->SetValue(printing_.PaperDefs.Items(entry - 1).Height);
  }
  EnableSizeEdits();
}

void TWPPageProp::EnableSizeEdits() {
  const bool custom = papers_->GetItemIndex() == 0;
  for (TWPValueEdit* edit : {width_, height_}) {
    edit->SetEnabled(custom);
    edit->SetColor(custom ? clWindow : clBtnFace);
  }
}

void TWPPageProp::ReadPrinterPage() {
  const std::optional<DeviceMode> mode = GlobalPrinterWrapper().GetPrinter();
  if (!mode) return;
  const ScopedValue quiet(updating_, true);
  const int known = mode->paper_code == kCustomPaper ? -1 : printing_.PaperDefs.IndexOfCode(mode->paper_code);
  width_->SetValue(known >= 0 ? printing_.PaperDefs.Items(known).Width : CmToTwips(mode->paper_size.cx / 100.0));
  height_->SetValue(known >= 0 ? printing_.PaperDefs.Items(known).Height : CmToTwips(mode->paper_size.cy / 100.0));
  orientation_->SetItemIndex(mode->orientation == poLandscape ? 1 : 0);
  KeepClearOfDeadEdges();
}

void TWPPageProp::KeepClearOfDeadEdges() {
  TWPPrinterWrapper& printer = GlobalPrinterWrapper();
  if (options_.Has(ppoNoMimimumMargins) || !printer.GetPrinter()) return;
  const TPoint edge = printer.GetPhysicalOffset();
  int across = MulDiv(edge.x, kTwipsPerInch, printer.GetResolution().cx);
  int down = MulDiv(edge.y, kTwipsPerInch, printer.GetResolution().cy);
  if (Landscape()) std::swap(across, down);
  for (TWPValueEdit* edit : {left_, right_}) Raise(*edit, across);
  for (TWPValueEdit* edit : {top_, bottom_}) Raise(*edit, down);
}

void TWPPageProp::ApplyToPrinter() {
  const int entry = papers_->GetItemIndex();
  const int code = entry > 0 ? printing_.PaperDefs.Items(entry - 1).DEFCode : 0;
  printing_.ApplyPageToPrinter(width_->GetValue(), height_->GetValue(), Landscape(), -1, code);
}

void TWPPageProp::SetUpPrinter() {
  ApplyToPrinter();
  TWPPrinterWrapper& printer = GlobalPrinterWrapper();
  const std::string before = printer.GetPrinterName();
  if (!printer.SetUp()) return;
  if (printer.GetPrinterName() != before && options_.Has(ppoGetPrinterPaperList))
    printing_.PaperDefs.LoadPaperList(true);
  ReadPrinterPage();
  FillPaperSizes();
}

void TWPPageProp::CheckMargins() {
  const PageBlock page = Page();
  Limit(*left_, page.Width - right_->GetValue());
  Limit(*top_, page.Height - bottom_->GetValue());
  Limit(*right_, page.Width - left_->GetValue());
  Limit(*bottom_, page.Height - top_->GetValue());
}

// Enter leaves no edit, and a smaller paper is no change of a margin.
bool TWPPageProp::CloseQuery() {
  const PageBlock page = Page();
  if (GetModalResult() == mrOk && std::min(page.TextWidth(), page.TextHeight()) < kSmallestText) {
    MessageDlg("The margins leave no room for text. Choose smaller margins or a larger paper.", mtWarning, mbOK);
    return false;
  }
  return TWPShadedForm::CloseQuery();
}

}  // namespace quillbox::wp
