#include "charting/editors/common/translate.h"
#include "charting/editors/gallery/gallery_panel.h"
#include "charting/engine/core/formats.h"

namespace quillbox::chart {
namespace {
constexpr int kVariantsCorner = 12;  // the square at the bottom left that opens them
}  // namespace

TGalleryChart::TGalleryChart(TChartGalleryPanel& panel, const TPlotSeriesType& type)
    : TCustomChart(&panel), Type(type), panel_(panel) {
  SetName(MakeUniqueComponentName(&panel, "PlotGalleryChart"));
  Tag = kNoVariant;
  Title().SetText(Translated(type.description));
  Legend().SetVisible(false);
  LeftAxis().SetLabels(false);
  BottomAxis().SetLabels(false);
  Zoom().SetAnimated(true);
  View3DOptions().SetOrthogonal(false);
  View3DOptions().SetZoom(90);
  View3DOptions().SetPerspective(55);
  View3DOptions().SetElevation(350);
  SetChart3DPercent(100);
  SetClipPoints(false);
  SetBevelWidth(2);
  BackWall().Pen().SetVisible(false);
  for (TChartWall* wall : {&LeftWall(), &BottomWall()}) {
    wall->SetColor(clWhite);
    wall->SetSize(4);
    wall->Pen().SetColor(clGray);
  }
  Gradient().SetDirection(gdFromTopLeft);
  Gradient().SetStartColor(clSilver);
  Gradient().SetEndColor(clWhite);
  FillSamples();
  ShowSelected(false);
}

void TGalleryChart::FillSamples() {
  FreeAllSeries();
  AddGallerySeries(*this, Type, available_);
  ShowIn3D(panel_.GetView3D());
}

void TGalleryChart::MakeUnavailable() {
  available_ = false;
  for (TChartAxis* axis : Axes()) {
    axis->Axis().SetColor(clWhite);
    axis->Axis().SetWidth(1);
  }
  FillSamples();
  ShowSelected(false);
}

void TGalleryChart::ShowIn3D(bool on) {
  const int margin = on ? 4 : 5;
  SetView3D(on);
  SetMarginLeft(margin);
  SetMarginTop(margin);
  SetMarginRight(margin);
  SetMarginBottom(margin);
}

void TGalleryChart::ShowSelected(bool selected) {
  Gradient().SetVisible(selected);
  SetBevelOuter(selected ? bvRaised : bvNone);
  View3DOptions().SetRotation(selected ? 345 : 335);
  Title().Font().SetColor(!available_ ? clGray : selected ? clBlack : clNavy);
  Title().Font().SetStyle(selected ? TFontStyles{fsBold} : 0);
  Title().Font().SetSize(selected ? 9 : 8);
}

void TGalleryChart::ApplyVariant(int variant) {
  Tag = variant;
  FillSamples();  // one variant does not undo another
  if (variant <= 0) return;
  for (TChartSeries* series : SeriesList()) series->GalleryHook(variant);
}

void TGalleryChart::SetHot(bool hot) {
  hot_ = hot && available_;
  InvalidateOverlay();
}

void TGalleryChart::PaintOverlay(TCanvas& canvas) {
  TRect frame = ClientRect();
  if (hot_) canvas.Frame3D(frame, clWhite, clGray, 1);
  if (!panel_.DisplaySub || panel_.SelectedChart() != this) return;
  const int height = GetHeight();
  const TPoint triangle[] = {{4, height - 8}, {11, height - 8}, {7, height - 4}};
  canvas.Pen().SetColor(clBlack);
  canvas.Brush().SetColor(clBlack);
  canvas.Polygon(triangle);
}

void TGalleryChart::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  if (!available_ || button != mbLeft) return;
  panel_.FocusIfPossible();
  panel_.SelectChart(this);
}

void TGalleryChart::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  const TRect corner{0, GetHeight() - kVariantsCorner, kVariantsCorner, GetHeight()};
  if (button != mbLeft || panel_.SelectedChart() != this) return;
  if (panel_.ConfirmsByClick)
    panel_.Confirm();
  else if (corner.Contains({x, y}))
    panel_.ShowSubGallery();
}

void TGalleryChart::DblClick() {
  if (!available_) return;
  panel_.SelectChart(this);
  panel_.Confirm();
}

}  // namespace quillbox::chart
