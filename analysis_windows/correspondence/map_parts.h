#pragma once

#include <string>
#include <vector>

#include "analysis/correspondence/correspondence.h"
#include "analysis_windows/frame/chart_edits.h"

namespace quillbox::correspondence {

// The result with the names of its points.
struct LabelledCorrespondence {
  Correspondence result;
  std::vector<std::string> keywords, groups;
};

struct MapPoint {
  Correspondence::Coordinates place;
  std::string label;
};

// What the maps show. Of so many points that their labels cannot all be read, each is a dot, and only
// those have a label that find room for it: so the keywords then come in the order of their contribution.
struct MapPoints {
  explicit MapPoints(const LabelledCorrespondence& data);
  static bool Crowded(const std::vector<MapPoint>& points);

  std::vector<std::string> axes;  // "Axis 1 (61.3%)", with its share of the inertia
  std::vector<MapPoint> keywords, groups;
};

// A chart without axes and legend that takes the room left on the page; its title is hidden.
chart::TChart* AddMapChart(TColumn* page, const std::string& name, const std::string& title);

// A map knows its series by their names: the chart editor may replace one by another type, or delete it.
inline constexpr char kKeywords[] = "KeywordSeries", kGroups[] = "GroupSeries", kOrigin[] = "OriginSeries";
inline chart::TChartSeries* FindSeries(const chart::TChart& chart, const char* name) {
  return dynamic_cast<chart::TChartSeries*>(chart.FindComponent(name));
}

// Points that are seen as their labels: keywords as bare text, groups in a frame.
void DressAsKeywords(chart::TPointSeries& series, const MapPoints& points);
void DressAsGroups(chart::TPointSeries& series, const MapPoints& points);

// A ticked check box for the tool bar.
TCheckBox* AddSeriesSwitch(TRow* tools, const std::string& caption, const std::string& name,
                           std::function<void()> changed);

// Copy, edit, save, print and close, which end the tool bar of each map.
void AddChartCommands(TRow* tools, workbench::Workbench& workbench, chart::TChart& chart, ChartEdits& edits);
inline constexpr char kFileName[] = "Correspondence plot";  // that is offered

}  // namespace quillbox::correspondence
