#include "analysis_windows/dendrogram/map_designs.h"

namespace quillbox::dendrogram {

namespace {

using namespace chart;

TChart* MakeMap(TWinControl* parent, const std::string& name, const std::string& title) {
  auto* map = Make<TChart>(parent);
  map->SetName(name);
  map->SetColor(kConceptMapGround);
  map->SetBorderStyle(bsSingle);
  map->SetAxisVisible(false);
  map->Legend().SetVisible(false);
  map->Title().SetText(title);
  map->Title().SetVisible(false);
  map->Title().Font().SetName("Times New Roman");
  map->Title().Font().SetStyle(fsBold);
  map->Title().Font().SetHeight(-21);
  return map;
}

void Dress(TPointSeries* points, TColor marks_color) {
  points->SetSeriesColor(clRed);
  TSeriesMarks& marks = points->Marks();
  marks.SetVisible(true);
  marks.SetClip(true);
  marks.SetSkipCrowded(true);
  marks.SetBackColor(marks_color);
  marks.Frame().SetVisible(false);
  marks.Arrow().SetVisible(false);
}

}  // namespace

void AddMapPoints2D(TChart& map) {
  auto* points = new TPointSeries(&map);
  points->SetName("Series1");
  Dress(points, RGB(255, 255, 170));
  points->Marks().SetArrowLength(10);
  points->Pointer().SetStyle(psDownTriangle);
  points->XValues().SetOrder(TChartListOrder::Ascending);
  map.AddSeries(points);
}

void AddMapPoints3D(TChart& map) {
  auto* points = new TPoint3DSeries(&map);
  points->SetName("Point3DSeries1");
  Dress(points, RGB(255, 255, 196));
  points->SetColorEachPoint(true);
  points->Marks().SetTransparent(true);
  points->LinePen().SetVisible(false);
  points->Pointer().SetStyle(psRectangle);
  points->Pointer().SetHorizSize(5);
  points->Pointer().SetVertSize(5);
  points->Pointer().SetDark3D(false);
  map.AddSeries(points);
}

TChart* MakeMap2D(TWinControl* parent) {
  TChart* map = MakeMap(parent, "Chart1", "2D Multidimensional Scaling");
  map->SetView3D(false);
  map->SetEqualScales(true);
  map->SetView3DWalls(false);
  map->SetBackColor(kConceptMapGround);
  map->BackWall().Pen().SetVisible(false);
  map->SetMarginLeft(1);
  map->SetMarginTop(0);
  map->SetMarginRight(1);
  map->SetMarginBottom(1);
  AddMapPoints2D(*map);
  return map;
}

TChart* MakeMap3D(TWinControl* parent) {
  TChart* map = MakeMap(parent, "Chart2", "3D Multidimensional Scaling");
  map->SetView3D(true);
  map->SetEqualScales(true);
  map->SetChart3DPercent(100);
  map->SetAllowZoom(false);
  map->SetMarginBottom(9);
  map->SetMarginTop(2);
  TView3DOptions& view = map->View3DOptions();
  view.SetOrthogonal(false);
  view.SetRotation(336);
  view.SetElevation(343);
  view.SetPerspective(7);
  view.SetZoom(73);
  view.SetVertOffset(9);
  for (TChartWall* wall : {&map->BackWall(), &map->LeftWall(), &map->BottomWall()}) {
    wall->SetSize(10);
    wall->SetTransparent(false);
    wall->SetColor(wall == &map->BackWall() ? clWhite : cl3DLight);
  }
  AddMapPoints3D(*map);
  return map;
}

}  // namespace quillbox::dendrogram
