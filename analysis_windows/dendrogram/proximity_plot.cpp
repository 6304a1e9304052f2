#include "analysis_windows/dendrogram/proximity_plot.h"

#include "analysis/clustering/proximity.h"
#include "analysis_windows/dendrogram/result_page.h"
#include "controls/el/boxes/panel.h"
#include "platform/base/numbers.h"

namespace quillbox::dendrogram {

namespace {

constexpr int kTicks = 10;
constexpr int kLeftMargin = 10;  // room for half of the first tick's label
constexpr TColor kGuideColor = RGB(0xE6, 0xE9, 0xED);
constexpr TColor kScaleColor = RGB(0xFF, 0xFF, 0xEB);

double TickValue(int tick) { return 1 - static_cast<double>(tick) / kTicks; }

}  // namespace

TProximityPlot::TProximityPlot(TComponent* owner) : TColumn(owner) {
  Spacing = 0;
  auto* head = Make<TRow>(this);
  head->CrossAlign = TCrossAlign::Fill;
  scale_ = Named("CoocScale", Make<el::TElPanel>(head));
  scale_->SetColor(kScaleColor);
  scale_->SetTransparentXPThemes(false);
  scale_->SetBevelOuter(el::bvNone);
  scale_->SetOwnerDraw(true);
  scale_->SetStretch(1);
  scale_->SetMinSize(0, Font().Metrics().height + 10);
  scale_->OnPaint = [this](TObject*) { PaintScale(); };
  scale_mult_ = Named("ScaleMult", Make<TUpDown>(head, 60, 300));
  scale_mult_->Increment = 5;
  scale_mult_->SetPosition(120);
  scale_mult_->SetHint("Stretch or shrink the scale");
  scale_mult_->OnChange = [this](TObject*) { FillList(); };

  list_ = Named("CoocMemo", Make<TListBox>(this));
  list_->SetStretch(1);
  list_->OnDrawItem = [this](TObject*, TCanvas& canvas, int index, const TRect& rect, bool selected) {
    DrawItem(canvas, index, rect, selected);
  };
  list_->OnDblClick = [this](TObject*) {
    if (OnChoose && list_->GetItemIndex() >= 0) OnChoose(this, list_->GetItemIndex());
  };
  list_->OnKeyDown = [this](TObject* list, int& key, TShiftState) {
    if (key == vkReturn) list_->OnDblClick(list);
  };
}

void TProximityPlot::SetEntries(std::vector<Entry> entries) {
  entries_ = std::move(entries);
  FillList();
}

void TProximityPlot::FillList() {
  TStringList& lines = list_->Items();
  lines.BeginUpdate();
  lines.Clear();
  for (const Entry& entry : entries_) {
    const int blanks =
        lines.GetCount() == 0 ? 1 : clustering::ProximityIndent(scale_mult_->GetPosition(), entry.similarity);
    lines.Add(std::string(blanks, ' ') + entry.label);
  }
  lines.EndUpdate();
  list_->SetTopIndex(0);
  scale_->Invalidate();
}

// In the list's own coordinates.
int TProximityPlot::TickX(int tick) {
  const int blanks = clustering::ProximityIndent(scale_mult_->GetPosition(), TickValue(tick));
  return kLeftMargin + list_->Font().Metrics().Width(std::string(blanks, ' '));
}

void TProximityPlot::PaintScale() {
  TCanvas& canvas = scale_->Canvas();
  const int bottom = scale_->GetHeight() - 1;
  const int shift = list_->ClientOrigin().x - scale_->ClientOrigin().x;
  canvas.Font().Assign(Font());
  canvas.Brush().SetStyle(bsClear);
  canvas.Pen().SetColor(clWindowText);
  canvas.MoveTo(0, bottom);
  canvas.LineTo(scale_->GetWidth(), bottom);
  for (int tick = 0; tick <= kTicks; ++tick) {
    const int x = shift + TickX(tick);
    const std::string text = FixedText(TickValue(tick), 1);
    canvas.TextOut(x - canvas.TextWidth(text) / 2, 2, text);
    canvas.MoveTo(x, 2 + canvas.TextHeight());
    canvas.LineTo(x, bottom);
  }
}

void TProximityPlot::DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) {
  canvas.Brush().SetColor(selected ? clHighlight : clWindow);
  canvas.FillRect(rect);
  canvas.Brush().SetColor(kGuideColor);
  for (int tick = 0; tick <= kTicks && !selected; ++tick)
    canvas.FillRect(TRect::Sized(TickX(tick), rect.top, 1, rect.Height()));
  canvas.Brush().SetStyle(bsClear);
  canvas.Font().SetColor(selected ? clHighlightText : clWindowText);
  canvas.Font().SetStyle(index == 0 ? TFontStyles{fsBold} : TFontStyles{});
  canvas.TextOut(kLeftMargin, rect.top + (rect.Height() - canvas.TextHeight()) / 2, list_->Items().Text(index));
}

}  // namespace quillbox::dendrogram
