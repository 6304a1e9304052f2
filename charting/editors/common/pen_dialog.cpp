#include "charting/editors/common/pen_dialog.h"

#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/translate.h"

namespace quillbox::chart {
namespace {

constexpr int kSmallDotsItem = 5;

// Every style with a sample of it.
class PenStyleBox : public TComboBox {
 public:
  PenStyleBox(TComponent* owner, TPenDialog* dialog) : TComboBox(owner), dialog_(dialog) { SetDroppedWidth(140); }

 protected:
  int ItemHeight() const override { return std::max(16, Font().Metrics().height + 3); }

  bool DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) override {
    const TColor ground = ColorToRGB(selected ? clHighlight : clWindow);
    TColor color = ColorToRGB(dialog_->Pen ? ColorOr(dialog_->Pen->GetColor(), kAxisColor) : clBlack);
    if (color == ground) color = color == clWhite ? clBlack : clWhite;
    canvas.Brush().SetColor(ground);
    canvas.FillRect(rect);
    const TPenStyle style = index == kSmallDotsItem ? psSmallDots : static_cast<TPenStyle>(index);
    Painter(canvas).Line({rect.left + 2, rect.top + 8}, {rect.left + 30, rect.top + 8}, {color, 1, style});
    canvas.Brush().SetStyle(bsClear);
    canvas.Font().SetColor(selected ? clHighlightText : clWindowText);
    canvas.TextOut(rect.left + 34, rect.top + 2, Items()[index]);
    return true;
  }

 private:
  TPenDialog* dialog_;
};

}  // namespace

TPenDialog::TPenDialog(TComponent* owner) : TForm(owner) {
  SetCaption("Border Editor");
  SetBorderStyle(bsDialog);
  SetPosition(poScreenCenter);
  auto* page = Make<TColumn>(this);
  page->Padding = page->Spacing = 10;
  Body = Make<TColumn>(page);
  Body->CrossAlign = TCrossAlign::Start;
  CBVisible = Make<TCheckBox>(Body, "&Visible");
  auto* fields = Make<TTable>(Body, 2);
  fields->StretchColumn = 1;
  auto* style_label = Make<TLabel>(fields, "&Style:");
  style_label->FocusControl = CBStyle = Make<PenStyleBox>(fields, this);
  for (const char* style : {"Solid", "Dash", "Dot", "Dash Dot", "Dash Dot Dot"}) CBStyle->Items().Add(style);
  auto* width_label = Make<TLabel>(fields, "&Width:");
  width_label->FocusControl = SEWidth = Make<TSpinEdit>(fields, 1, 100, 1);
  end_style_label_ = Make<TLabel>(fields, "&Ends:");
  end_style_label_->FocusControl = CBEndStyle = Make<TComboBox>(fields);
  for (const char* end : {"Round", "Square", "Flat"}) CBEndStyle->Items().Add(end);
  BColor = Make<TButtonColor>(Body, "&Color...");
  page->AddSpring();
  auto* buttons = Make<TButtonRow>(page);
  BOk = buttons->AddButton("OK", mrOk);
  BCancel = buttons->AddButton("Cancel", mrCancel);

  CBVisible->OnClick = [this](TObject*) { CBVisibleClick(); };
  CBStyle->OnChange = [this](TObject*) { CBStyleChange(); };
  SEWidth->OnChange = [this](TObject*) { SEWidthChange(); };
  CBEndStyle->OnChange = [this](TObject*) {
    if (Pen) Pen->SetEndStyle(static_cast<TPenEndStyle>(CBEndStyle->GetItemIndex()));
  };
  BColor->OnClick = [this](TObject*) { BColorClick(); };
  BCancel->OnClick = [this](TObject*) { BCancelClick(); };
}

void TPenDialog::DoShow() {
  FormShow();
  TForm::DoShow();
}

// Closing the window is Cancel as well.
void TPenDialog::DoHide() {
  if (!GetParent() && GetModalResult() == mrCancel) BCancelClick();
  TForm::DoHide();
}

void TPenDialog::FormShow() {
  if (!Pen) return;
  backup_.reset();  // the handlers wait for it
  const TChartPen* chart_pen = ChartPen();
  ShowControls(chart_pen != nullptr, {CBVisible, CBEndStyle, end_style_label_});
  if (chart_pen) {
    CBVisible->SetChecked(chart_pen->GetVisible());
    if (CBStyle->Items().GetCount() == kSmallDotsItem) CBStyle->Items().Add("Small Dots");
    CBEndStyle->SetItemIndex(chart_pen->GetEndStyle());
  }
  const bool small_dots = chart_pen && chart_pen->GetSmallDots();
  CBStyle->SetItemIndex(small_dots ? kSmallDotsItem : Pen->GetStyle() <= psDashDotDot ? Pen->GetStyle() : -1);
  SEWidth->SetEnabled(!small_dots);
  SEWidth->SetValue(Pen->GetWidth());
  BColor->LinkProperty(Pen, "Color");
  PlotTranslateControl(*this);
  backup_.emplace().Assign(*Pen);
}

void TPenDialog::SEWidthChange() {
  if (backup_) Pen->SetWidth(SEWidth->GetValue());
}

void TPenDialog::CBVisibleClick() {
  if (backup_ && ChartPen()) ChartPen()->SetVisible(CBVisible->GetChecked());
}

void TPenDialog::CBStyleChange() {
  const int item = CBStyle->GetItemIndex();
  if (!Pen || item < 0) return;
  if (item != kSmallDotsItem) Pen->SetStyle(static_cast<TPenStyle>(item));
  if (ChartPen()) ChartPen()->SetSmallDots(item == kSmallDotsItem);
  SEWidth->SetEnabled(item != kSmallDotsItem);
}

void TPenDialog::BColorClick() { CBStyle->Invalidate(); }

void TPenDialog::BCancelClick() {
  if (backup_) Pen->Assign(*backup_);
  backup_.reset();
}

bool EditChartPen(TComponent* owner, TPen& pen) {
  const Scoped<TPenDialog> dialog(new TPenDialog(owner));
  dialog->Pen = &pen;
  return dialog->ShowModal() == mrOk;
}

void TButtonPen::Click() {
  if (auto* pen = dynamic_cast<TPen*>(linked_)) EditChartPen(nullptr, *pen);
  Invalidate();
  TPlotButton::Click();
}

void TButtonPen::DrawSymbol(TCanvas& canvas) {
  constexpr int kWidestSample = 7;
  if (!linked_) return;
  TChartPen pen;
  pen.Assign(*linked_);
  Stroke stroke = pen.ToStroke();
  stroke.width = std::min(stroke.width, kWidestSample);
  Painter(canvas).Line({GetWidth() - 17, GetHeight() / 2}, {GetWidth() - 6, GetHeight() / 2}, stroke);
}

}  // namespace quillbox::chart
