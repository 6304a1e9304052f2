#include "charting/editors/gallery/gallery_panel.h"

#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/translate.h"

namespace quillbox::chart {
namespace {

constexpr int kStripHeight = 12;

// The window that drops down from a chart.
class VariantsForm : public TForm {
 public:
  VariantsForm() {
    SetBorderStyle(bsNoBorder);
    SetPosition(poDesigned);
    auto* strip = Make<TPaintBox>(this);
    strip->SetAlign(alTop);
    strip->SetHeight(kStripHeight);
    strip->OnClick = [this](TObject*) { SetModalResult(mrOk); };
    strip->OnPaint = [strip](TObject*) {
      const TPoint triangle[] = {{4, 8}, {11, 8}, {7, 4}};
      strip->Canvas().Pen().SetColor(clBlack);
      strip->Canvas().Brush().SetColor(clBlack);
      strip->Canvas().Polygon(triangle);
    };
    Panel = Make<TChartGalleryPanel>(this);
    Panel->SetAlign(alClient);
    Panel->DisplaySub = false;
    Panel->ConfirmsByClick = true;
  }

  bool CMDialogKey(int key, TShiftState shift) override {
    if (key != vkEscape) return TForm::CMDialogKey(key, shift);
    SetModalResult(mrCancel);
    return true;
  }

  TChartGalleryPanel* Panel;
};

}  // namespace

const ClassInfo& TChartGalleryPanel::Info() {
  static const ClassInfo info =
      ClassTable<TChartGalleryPanel>("TChartGalleryPanel", TPanel::Info())
          .Field("DisplaySub", &TChartGalleryPanel::DisplaySub, true)
          .Property("NumRows", &TChartGalleryPanel::GetNumRows, &TChartGalleryPanel::SetNumRows, std::int64_t{3})
          .Property("NumCols", &TChartGalleryPanel::GetNumCols, &TChartGalleryPanel::SetNumCols, std::int64_t{4})
          .Property("View3D", &TChartGalleryPanel::GetView3D, &TChartGalleryPanel::SetView3D, true);
  return info;
}

TChartGalleryPanel::TChartGalleryPanel(TComponent* owner) : TPanel(owner) {
  BevelOuter = esLowered;
  SetColor(clWhite);
  SetTabStop(true);
}

void TChartGalleryPanel::SetNumRows(int rows) {
  rows_ = rows;
  Realign();
}

void TChartGalleryPanel::SetNumCols(int columns) {
  columns_ = columns;
  Realign();
}

void TChartGalleryPanel::SetView3D(bool on) {
  view_3d_ = on;
  for (TGalleryChart* chart : charts_) chart->ShowIn3D(on);
}

void TChartGalleryPanel::ShowAxisLabels(bool on) {
  axis_labels_ = on;
  for (TGalleryChart* chart : charts_) {
    chart->LeftAxis().SetLabels(on);
    chart->BottomAxis().SetLabels(on);
  }
}

TSize TChartGalleryPanel::CellSize() const {
  if (rows_ <= 0 || columns_ <= 0) return {0, 0};
  return {(GetWidth() - Edge()) / columns_, (GetHeight() - Edge()) / rows_};
}

void TChartGalleryPanel::AlignControls(TRect& rect) {
  const TSize cell = CellSize();
  const int columns = std::max(1, columns_);
  for (int i = 0; i < static_cast<int>(charts_.size()); ++i)
    charts_[i]->SetBounds(Edge() + i % columns * cell.cx, Edge() + i / columns * cell.cy, std::max(0, cell.cx - 1),
                          std::max(0, cell.cy - 1));
}

TGalleryChart& TChartGalleryPanel::AddChart(const TPlotSeriesType& type) {
  TGalleryChart& chart = *charts_.emplace_back(new TGalleryChart(*this, type));
  chart.SetParent(this);
  return chart;
}

void TChartGalleryPanel::CreatePage(const std::string& page) {
  selected_ = nullptr;
  for (TGalleryChart* chart : std::exchange(charts_, {})) chart->Free();
  for (const TPlotSeriesType& type : PlotSeriesTypes()) {
    if (type.gallery_page != page || (type.function_class != nullptr) != Functions) continue;
    TGalleryChart& chart = AddChart(type);
    if (!SelectedSeries) continue;
    if (CheckSeries && !chart.GetSeries(0)->Accepts(*SelectedSeries)) chart.MakeUnavailable();
    if (!selected_ && type.series_class == &SelectedSeries->Class() && !type.function_class) selected_ = &chart;
  }
  ShowAxisLabels(axis_labels_);
  Realign();
  ShowSelection();
}

void TChartGalleryPanel::ShowSelection() {
  for (TGalleryChart* chart : charts_) {
    if (!selected_ && chart->IsAvailable()) selected_ = chart;
    chart->ShowSelected(chart == selected_);
  }
  if (OnChangeChart) OnChangeChart(this);
}

void TChartGalleryPanel::SelectChart(TGalleryChart* chart) {
  if (std::exchange(selected_, chart) != chart) ShowSelection();
}

void TChartGalleryPanel::Confirm() {
  if (selected_ && OnSelectedChart) OnSelectedChart(this);
}

std::optional<GalleryChoice> TChartGalleryPanel::GetSeriesClass() const {
  if (!selected_) return std::nullopt;
  return GalleryChoice{&selected_->GetSeries(0)->Class(), selected_->Type.function_class,
                       static_cast<int>(selected_->Tag), selected_->GetView3D()};
}

void TChartGalleryPanel::KeyDown(int& key, TShiftState shift) {
  if (!selected_ || columns_ <= 0) return;
  const auto index = static_cast<int>(std::find(charts_.begin(), charts_.end(), selected_) - charts_.begin());
  int column = index % columns_, row = index / columns_;
  const int pressed = std::exchange(key, 0);
  if (pressed == vkReturn) return Confirm();
  if (pressed == vkDown && shift.alt) return ShowSubGallery();
  switch (pressed) {
    case vkLeft: --column; break;
    case vkRight: ++column; break;
    case vkUp: --row; break;
    case vkDown: ++row; break;
    default: key = pressed; return;
  }
  if (column < 0 || column >= columns_ || row < 0) return;
  const size_t next = static_cast<size_t>(row) * columns_ + column;
  if (next < charts_.size() && charts_[next]->IsAvailable()) SelectChart(charts_[next]);
}

void TChartGalleryPanel::ShowSubGallery() {
  if (!DisplaySub || !selected_) return;
  std::vector<std::string> names;
  selected_->GetSeries(0)->AddGallerySubTypes(names);
  if (names.empty()) return;
  selected_->ShowSelected(false);
  const std::optional<int> variant = AskForVariant(names);
  if (variant) selected_->ApplyVariant(*variant);
  ShowSelection();
  if (variant && OnSubSelected) OnSubSelected(this);
}

std::optional<int> TChartGalleryPanel::AskForVariant(const std::vector<std::string>& names) {
  const Scoped<VariantsForm> form(new VariantsForm);
  TChartGalleryPanel& panel = *form->Panel;
  const int count = static_cast<int>(names.size());
  panel.view_3d_ = view_3d_;
  panel.columns_ = std::clamp(columns_, 1, count);
  panel.rows_ = (count + panel.columns_ - 1) / panel.columns_;
  for (int i = 0; i < count; ++i) {
    TGalleryChart& chart = panel.AddChart(selected_->Type);
    chart.Title().SetText(Translated(names[i]));
    chart.ApplyVariant(i);
  }
  panel.ShowSelection();
  std::optional<int> variant;
  panel.OnSelectedChart = [&](TObject*) {
    variant = static_cast<int>(panel.selected_->Tag);
    form->SetModalResult(mrOk);
  };

  const TRect screen = Screen().WorkArea();
  const int width = panel.columns_ * CellSize().cx + 2;
  const int height = std::min(screen.Height(), panel.rows_ * CellSize().cy + kStripHeight + 8);
  const TPoint corner = selected_->ClientToScreen({0, selected_->GetHeight()});
  form->SetClientSize(width, height);
  form->SetNormalBounds(TRect::Sized(std::min(corner.x, screen.right - width),
                                     std::min(corner.y, screen.bottom - height), width, height));
  form->ShowModal();
  return variant;
}

}  // namespace quillbox::chart
