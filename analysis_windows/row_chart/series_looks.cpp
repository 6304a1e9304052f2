#include "analysis_windows/row_chart/series_looks.h"

#include "charting/engine/registry/series_types.h"

namespace quillbox::row_chart {
namespace {

using chart::TChartSeries;

template <class Wanted>
void CopyLook(const TChartSeries& from, TChartSeries& to, Wanted wanted) {
  for (const PropertyInfo* property : from.Class().AllProperties()) {
    const std::string& name = property->name;
    if (name != "Title" && name != "XValues" && name != "YValues" && wanted(name))
      property->set(to, property->get(from));
  }
}

bool IsOwnOfKind(const std::string& property) {
  return property == "Pen" || property == "Brush" || !TChartSeries::Info().Find(property);
}

bool IsAny(const std::string&) { return true; }

}  // namespace

void SeriesLooks::Keep(const chart::TChart& chart) {
  for (const TChartSeries* series : chart.SeriesList()) {
    std::unique_ptr<TChartSeries> look(chart::CreateNewSeries(nullptr, nullptr, &series->Class()));
    CopyLook(*series, *look, IsAny);
    looks_[{&series->Class(), series->GetTitle()}] = std::move(look);
  }
}

void SeriesLooks::GiveBackOwnOfKind(chart::TChart& chart) const {
  for (TChartSeries* series : chart.SeriesList())
    if (const auto look = looks_.find({&series->Class(), series->GetTitle()}); look != looks_.end())
      CopyLook(*look->second, *series, IsOwnOfKind);
}

void SeriesLooks::GiveBackAll(chart::TChart& chart) const {
  for (TChartSeries* series : chart.SeriesList())
    if (const auto look = looks_.find({&series->Class(), series->GetTitle()}); look != looks_.end())
      CopyLook(*look->second, *series, IsAny);
}

}  // namespace quillbox::row_chart
