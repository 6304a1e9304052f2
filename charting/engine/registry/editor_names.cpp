// Which form edits which class of series or tool. A class without an entry has that of its ancestor.
#include <map>

#include "charting/engine/series/series.h"

namespace quillbox::chart {

std::string TCustomChartElement::GetEditorClassName() const {
  static const std::map<std::string_view, std::string_view> editors = {
      {"TCustomSeries", "TCustomSeriesEditor"},
      {"TPointSeries", "TSeriesPointerEditor"},
      {"TAreaSeries", "TAreaSeriesEditor"},
      {"TFastLineSeries", "TFastLineSeriesEditor"},
      {"TVolumeSeries", "TVolumeSeriesEditor"},
      {"TMyPointSeries", "TLinePointEditor"},
      {"THighLowSeries", "THighLowEditor"},
      {"TCustomBarSeries", "TBarSeriesEditor"},
      {"TBarJoinSeries", "TBarJoinEditor"},
      {"TImageBarSeries", "TImageBarSeriesEditor"},
      {"THistogramSeries", "THistogramSeriesEditor"},
      {"TCustomErrorSeries", "TErrorSeriesEditor"},
      {"TPyramidSeries", "TPyramidSeriesEditor"},
      {"TFunnelSeries", "TFunnelSeriesEditor"},
      {"TPieSeries", "TPieSeriesEditor"},
      {"TDonutSeries", "TDonutSeriesEditor"},
      {"TCustomPolarSeries", "TPolarSeriesEditor"},
      {"TClockSeries", "TClockEditor"},
      {"TWindRoseSeries", "TWindRoseEditor"},
      {"TSmithSeries", "TSmithSeriesEdit"},
      {"TCustom3DPaletteSeries", "TGrid3DSeriesEditor"},
      {"TSurfaceSeries", "TSurfaceSeriesEditor"},
      {"TWaterFallSeries", "TWaterFallEditor"},
      {"TContourSeries", "TContourSeriesEditor"},
      {"TCustomTriSurfaceSeries", "TTriSurfaceSeriesEditor"},
      {"TColorGridSeries", "TColorGridEditor"},
      {"TPoint3DSeries", "TPoint3DSeriesEditor"},
      {"TChartShape", "TChartShapeEditor"},
      {"TGanttSeries", "TGanttSeriesEditor"},
      {"TArrowSeries", "TArrowSeriesEditor"},
      {"TCandleSeries", "TCandleEditor"},
      {"TCustomBoxSeries", "TBoxSeriesEditor"},
      {"TCalendarSeries", "TCalendarSeriesEditor"},
      {"TPlotCustomToolSeries", "TSeriesToolEditor"},
      {"TPlotCustomToolAxis", "TAxisToolEditor"},
      {"TCursorTool", "TCursorToolEditor"},
      {"TDragMarksTool", "TDragMarksToolEditor"},
      {"TAxisArrowTool", "TAxisArrowToolEditor"},
      {"TDrawLineTool", "TDrawLineEdit"},
      {"TMarksTipTool", "TMarksTipToolEdit"},
      {"TNearestTool", "TNearestToolEdit"},
      {"TColorBandTool", "TColorBandToolEditor"},
      {"TColorLineTool", "TColorLineToolEditor"},
      {"TChartImageTool", "TChartImageToolEditor"},
      {"TAnnotationTool", "TAnnotationToolEdit"},
  };
  for (const ClassInfo* info = &Class(); info; info = info->Parent())
    if (const auto found = editors.find(info->Name()); found != editors.end()) return std::string(found->second);
  return {};
}

}  // namespace quillbox::chart
