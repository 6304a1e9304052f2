// The pages for the chart as a whole: margins and mouse, paging, and the 3-D view.
#include "charting/editors/common/navigator.h"
#include "charting/editors/common/translate.h"
#include "charting/editors/pages/chart_pages.h"
#include "charting/editors/preview/chart_preview.h"
#include "charting/engine/registry/registry.h"
#include "charting/engine/series/pie_series.h"
#include "charting/engine/tools/axis_tools.h"

namespace quillbox::chart {

using namespace fields;

TFormPlotGeneral::TFormPlotGeneral(TComponent* owner) : TEditorForm(owner) {
  const Condition zooms = On("Zoom.Allow");
  Build({Beside({
      Column({Action("BPrint", "Print &Preview...", [this] { ShowChartPreview(this, &Subject<TCustomChart>()); }),
              Check("CBClipPoints", "&Clip Points", "ClipPoints"),
              Group("Margins (%)", {Margin("SETopMa", "Top:", "MarginTop", "MarginBottom"),
                                    Margin("SELeftMa", "Left:", "MarginLeft", "MarginRight"),
                                    Margin("SERightMa", "Right:", "MarginRight", "MarginLeft"),
                                    Margin("SEBotMa", "Bottom:", "MarginBottom", "MarginTop")})}),
      Pages("PageControl1",
            {
                Page("TabZoom", "Zoom",
                     {Check("CBAllowZoom", "&Allow", "Zoom.Allow"),
                      Check("CBAnimatedZoom", "An&imated", "Zoom.Animated").EnabledIf(zooms),
                      Spin("SEAniZoomSteps", "&Steps:", "Zoom.AnimatedSteps", 0, 100).EnabledIf(zooms),
                      Spin("EMinPix", "&Minimum pixels:", "Zoom.MinimumPixels", 0, 100).EnabledIf(zooms),
                      Choice("CBDir", "&Direction:", "Zoom.Direction", {"Horizontal", "Vertical", "Both"})
                          .EnabledIf(zooms),
                      Choice("CBZoomMouse", "&Mouse Button:", "Zoom.MouseButton", {"Left", "Right", "Middle"})
                          .EnabledIf(zooms),
                      Row({PenButton("BZoomPen", "P&en...", "Zoom.Pen").EnabledIf(zooms),
                           BrushButton("BZoomColor", "P&attern...", "Zoom.Brush").EnabledIf(zooms)})}),
                Page("TabScroll", "Scroll",
                     {Radios("RGPanning", "Allow Scroll:", "AllowPanning",
                             {"&None", "&Horizontal", "&Vertical", "&Both"}),
                      Choice("CBScrollMouse", "&Mouse Button:", "ScrollMouseButton", {"Left", "Right", "Middle"})
                          .EnabledIf(On("AllowPanning"))}),
            }),
  })});
}

Field TFormPlotGeneral::Margin(const char* name, const char* caption, const char* side, const char* opposite) {
  return Spin(name, caption, side, 0, 100).Step(5).AllowIf([this, opposite](int percent) {
    return percent + Number(opposite) < 100;
  });
}

TFormPlotPage::TFormPlotPage(TComponent* owner) : TEditorForm(owner) {
  const auto make_navigator = [this](TWinControl* parent) {
    auto* navigator = Make<TChartPageNavigator>(parent);
    navigator->SetTabStop(true);
    navigator->OnButtonClicked = [this](TChartNavigateBtn) { Refresh(); };
    return navigator;
  };
  const auto link_navigator = [this] { Control<TChartPageNavigator>("ChartPageNavigator1").SetChart(&Chart()); };
  Build({
      Spin("SEPointsPerPage", "P&oints per Page:", "MaxPointsPerPage", 0, 32000),
      Check("CBScaleLast", "&Scale Last Page", "ScaleLastPage"),
      Check("CBPageLegend", "&Current page Legend", "Legend.CurrentPage"),
      Check("CBPageNum", "Show &Page Number")
          .Reads([this] { return PageNumberTool() && PageNumberTool()->GetActive(); })
          .Writes([this](int shown) { ShowPageNumber(shown); }),
      Readout("LabelPages", "",
              [this] {
                return Format(Translated(PlotConst::kPageOfPages), {Chart().GetPage(), Chart().PageCount()});
              }),
      Custom("ChartPageNavigator1", make_navigator, link_navigator),
  });
  Control<TSpinEdit>("SEPointsPerPage").EmptyIsLeast = true;
}

TPlotCustomTool* TFormPlotPage::PageNumberTool() const {
  for (TPlotCustomTool* tool : Chart().Tools())
    if (dynamic_cast<TPageNumTool*>(tool)) return tool;
  return nullptr;
}

void TFormPlotPage::ShowPageNumber(bool shown) {
  TPlotCustomTool* tool = PageNumberTool();
  if (!tool) tool = CreateNewTool(Chart().Owner() ? Chart().Owner() : &Chart(), &Chart(), &TPageNumTool::Info());
  tool->SetActive(shown);
}

TFormPlot3D::TFormPlot3D(TComponent* owner) : TEditorForm(owner) {
  constexpr int kLeastAngle = 270;
  const Condition deep = On("View3D");
  const Condition may_turn = Both(
      deep, [this] { return !dynamic_cast<const TPieSeries*>(Subject<TCustomChart>().GetFirstActiveSeries()); });
  const Condition turns = Both(may_turn, Off("View3DOptions.Orthogonal"));
  Build({
      Table(3, {Check("CBView3d", "&3 Dimensions", "View3D"),
                Spin("SE3d", "3&D %:", "Chart3DPercent", 1, 100).Step(5).EnabledIf(deep),
                Check("CBOrthogonal", "&Orthogonal", "View3DOptions.Orthogonal").EnabledIf(may_turn),
                Spin("EOrthoAngle", "&Angle:", "View3DOptions.OrthoAngle", 0, 90)
                    .Step(5)
                    .EnabledIf(Both(may_turn, On("View3DOptions.Orthogonal")))}),
      Check("CBZoomText", "Zoom &Text", "View3DOptions.ZoomText").EnabledIf(deep),
      Track("SBZoom", "&Zoom:", "View3DOptions.Zoom", 1, 500).Step(5).Ticks(20).Unit("%").EnabledIf(deep),
      Track("SBRotation", "&Rotation:", "View3DOptions.Rotation", kLeastAngle, 360).Ticks(10).EnabledIf(turns),
      Track("SBElevation", "E&levation:", "View3DOptions.Elevation", kLeastAngle, 360).Ticks(10).EnabledIf(turns),
      Track("SBHOffset", "&Horiz. Offset:", "View3DOptions.HorizOffset", -1500, 1500)
          .Step(10)
          .Ticks(250)
          .EnabledIf(deep),
      Track("SBVOffset", "&Vert. Offset:", "View3DOptions.VertOffset", -1500, 1500)
          .Step(10)
          .Ticks(250)
          .EnabledIf(deep),
      Track("SBPerspec", "&Perspective:", "View3DOptions.Perspective", 0, 100)
          .Ticks(5)
          .EnabledIf(Both(deep, Off("View3DOptions.Orthogonal"))),
  });
}

}  // namespace quillbox::chart
