#pragma once

#include "charting/engine/registry/series_types.h"

// The types of series, functions and tools that galleries and editors offer.
namespace quillbox::chart {

// Makes all of them known to CreateByName; whatever needs that calls it.
void RegisterChartClasses();

struct TPlotSeriesType {
  TSeriesClass series_class = nullptr;      // none for a function
  TFunctionClass function_class = nullptr;  // none for a series
  std::string description;
  std::string gallery_page;
  int gallery_series = 1;  // how many its picture in the gallery shows
};
using TPlotSeriesTypes = std::vector<TPlotSeriesType>;
const TPlotSeriesTypes& PlotSeriesTypes();
std::string GetSeriesTypeDescription(const TChartSeries& series);  // of its function, when it has one

// Fills an empty chart with the samples of a type: a function's are a source and its result.
void AddGallerySeries(TCustomChart& chart, const TPlotSeriesType& type, bool enabled = true);

using TToolClass = const ClassInfo*;
struct TPlotToolType {
  TToolClass tool_class = nullptr;
  std::string description;
  std::string glyph;
};

class TPlotToolTypes {
 public:
  explicit TPlotToolTypes(std::vector<TPlotToolType> types) : types_(std::move(types)) {}
  int GetCount() const { return static_cast<int>(types_.size()); }
  const TPlotToolType& GetToolType(int index) const { return types_.at(index); }
  const TPlotToolType* Find(const ClassInfo& tool_class) const;  // or its nearest ancestor
  auto begin() const { return types_.begin(); }
  auto end() const { return types_.end(); }

 private:
  std::vector<TPlotToolType> types_;
};
const TPlotToolTypes& PlotToolTypes();
TPlotCustomTool* CreateNewTool(TComponent* owner, TCustomChart* chart,
                               TToolClass tool_class);  // named "ChartTool1", ...

// The small picture of a class of series (24 pixels) or tools (16), or of its nearest ancestor with one.
void LoadSeriesClassBitmap(const ClassInfo& series_or_tool_class, TBitmap& bitmap);

}  // namespace quillbox::chart
