#include "charting/engine/registry/series_types.h"

#include "charting/engine/core/formats.h"
#include "charting/engine/registry/registry.h"

namespace quillbox::chart {
namespace {

template <class T>
T* Create(const ClassInfo& info, TComponent* owner) {
  RegisterChartClasses();
  return static_cast<T*>(CreateByName(info.Name(), T::Info(), owner));
}

const ClassInfo& CommonAncestor(const ClassInfo& a, const ClassInfo& b) {
  const ClassInfo* common = &a;
  while (!b.InheritsFrom(*common)) common = common->Parent();
  return *common;
}

// Between different types, what makes up the look of a type stays as the new one has it.
bool IsTakenOver(const std::string& name, const TChartSeries& from, const TChartSeries& to) {
  if (&from.Class() == &to.Class()) return true;
  if (name == "Pen" || name == "Brush") return &CommonAncestor(from.Class(), to.Class()) != &TChartSeries::Info();
  if (name == "ColorEachPoint") return from.UsesSeriesColor() && to.UsesSeriesColor() && from.GetColorEachPoint();
  if (name == "Stacked") return false;  // nothing tells a stacked line from others
  return name != "XValues" && name != "YValues";
}

using Settings = std::vector<std::pair<std::string, PropertyValue>>;

void GatherOwnLook(TPersistent& from, TPersistent& plain, TPersistent& to, const PropertyInfo& property,
                   const std::string& path, Settings& own) {
  if (property.kind == PropertyKind::Object) {
    TPersistent &old_part = PartAt(from, property.name), &plain_part = PartAt(plain, property.name);
    for (const PropertyInfo* inner : old_part.Class().AllProperties())
      GatherOwnLook(old_part, plain_part, PartAt(to, property.name), *inner, path + "." + inner->name, own);
  } else if (property.get(from) == property.get(plain)) {
    own.emplace_back(path, property.get(to));
  }
}

// What nobody changed in the old series is no setting but the look of its type. A histogram made from
// bars still has no gaps, and tasks made from points are still rectangles.
Settings OwnLook(TChartSeries& from, TChartSeries& to) {
  const std::unique_ptr<TChartSeries> plain(Create<TChartSeries>(from.Class(), nullptr));
  Settings own;
  for (const PropertyInfo* property : CommonAncestor(from.Class(), to.Class()).AllProperties()) {
    const std::string& name = property->name;
    if (name == "Pen" || name == "ShowInLegend" || !TChartSeries::Info().Find(name))
      GatherOwnLook(from, *plain, to, *property, name, own);
  }
  return own;
}

// Slices that were all given the same colour could not be told apart.
void ForgetUniformColor(TChartSeries& series) {
  for (int i = 0; i < series.GetCount(); ++i)
    if (series.StoredColor(i) != series.StoredColor(0) || series.IsNullPoint(i)) return;
  for (int i = 0; i < series.GetCount(); ++i) series.SetPointColor(i, clDefault);
}

void CopySettings(const TChartSeries& from, TChartSeries& to) {
  const bool same = &from.Class() == &to.Class();
  const PropertyInfo* pointer = to.Class().Find("Pointer");
  const bool had_pointer = pointer && std::get<bool>(GetPropertyAt(to, "Pointer.Visible"));
  for (const PropertyInfo* property : CommonAncestor(from.Class(), to.Class()).AllProperties())
    if (IsTakenOver(property->name, from, to)) property->set(to, property->get(from));
  if (had_pointer && !same) SetPropertyAt(to, "Pointer.Visible", true);
  for (const auto list : {&TChartSeries::MainValueList, &TChartSeries::SecondaryValueList}) {
    (to.*list)().SetDateTime((from.*list)().GetDateTime());
    (to.*list)().SetOrder((from.*list)().GetOrder());
  }
  if (from.GetHorizAxis() == THorizAxis::Custom) to.SetCustomHorizAxis(from.GetCustomHorizAxis());
  if (from.GetVertAxis() == TVertAxis::Custom) to.SetCustomVertAxis(from.GetCustomVertAxis());
}

void CopySeries(const TChartSeries& from, TChartSeries& to) {
  CopySettings(from, to);
  to.AssignValues(from);
  to.Marks().Positions() = from.Marks().Positions();
  if (const TPlotFunction* function = from.GetFunction())
    CopyProperties(*function, *CreateSeriesFunction(to, &function->Class()));
  if (!from.DataSources().empty()) to.SetDataSources(from.DataSources());
}

void JoinStack(TChartSeries& series, const std::vector<TChartSeries*>& others) {
  for (const char* stacking : {"MultiBar", "MultiArea"})
    for (TChartSeries* other : others)
      if (other != &series && &other->Class() == &series.Class() && series.Class().Find(stacking))
        return SetPropertyAt(series, stacking, GetPropertyAt(*other, stacking));
}

}  // namespace

TChartSeries* CreateNewSeries(TComponent* owner, TCustomAxisPanel* chart, TSeriesClass series_class,
                              TFunctionClass function_class) {
  auto* series = Create<TChartSeries>(*series_class, owner);
  series->SetName(MakeUniqueComponentName(owner, PlotConst::kSeries));
  series->SetParentChart(chart);
  if (function_class) CreateSeriesFunction(*series, function_class);
  return series;
}

TPlotFunction* CreateSeriesFunction(TChartSeries& series, TFunctionClass function_class) {
  auto* function = Create<TPlotFunction>(*function_class, series.Owner());
  function->SetName(MakeUniqueComponentName(series.Owner(), "TPlotFunction"));
  series.SetFunction(function);
  return function;
}

TChartSeries* CloneChartSeries(const TChartSeries& series) {
  TChartSeries* clone = CreateNewSeries(series.Owner(), series.GetParentChart(), &series.Class());
  CopySeries(series, *clone);
  return clone;
}

void ReplaceSeriesInstance(TChartSeries* old_series, TChartSeries* new_series) {
  TCustomAxisPanel* chart = old_series->GetParentChart();
  new_series->SetParentChart(chart);
  const bool same = &old_series->Class() == &new_series->Class();
  const Settings own_look = same ? Settings() : OwnLook(*old_series, *new_series);
  CopySeries(*old_series, *new_series);
  for (const auto& setting : own_look) SetPropertyAt(*new_series, setting.first, setting.second);
  if (!same && !new_series->UsesSeriesColor()) ForgetUniformColor(*new_series);
  if (!same && chart) JoinStack(*new_series, chart->SeriesList());
  new_series->OnClearValues = old_series->OnClearValues;
  new_series->TagObject = old_series->TagObject;
  for (TChartSeries* dependent : std::vector(old_series->LinkedSeries())) {
    std::vector<TChartSeries*> sources = dependent->DataSources();
    std::replace(sources.begin(), sources.end(), old_series, new_series);
    dependent->SetDataSources(sources);
  }
  if (auto* full = dynamic_cast<TCustomChart*>(chart))
    for (TPlotCustomTool* tool : full->Tools())
      if (auto* bound = dynamic_cast<TPlotCustomToolSeries*>(tool); bound && bound->GetSeries() == old_series)
        bound->SetSeries(new_series);
  const std::string name = old_series->GetName();
  old_series->SetName({});
  new_series->SetName(name);
  if (chart) chart->ExchangeSeries(chart->IndexOfSeries(old_series), chart->IndexOfSeries(new_series));
  old_series->Free();
}

void ChangeSeriesType(TChartSeries*& series, TSeriesClass new_class) {
  if (&series->Class() == new_class) return;
  auto* replacement = Create<TChartSeries>(*new_class, series->Owner());
  ReplaceSeriesInstance(std::exchange(series, replacement), replacement);
}

void FillSeriesTitles(const TCustomAxisPanel& chart, TStrings& titles) {
  for (TChartSeries* series : chart.SeriesList())
    if (series->GetListed()) titles.AddObject(SeriesTitleOrName(*series), series);
}

}  // namespace quillbox::chart
