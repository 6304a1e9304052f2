// The variants of each type of series that a gallery offers.
#include <map>

#include "charting/engine/registry/series_types.h"
#include "charting/engine/series/series.h"

namespace quillbox::chart {
namespace {

// Values are written as in a file: an enumeration by its name, anything else as a whole number.
struct Setting {
  const char* path;
  std::variant<int, const char*> value = 1;
};

struct SubType {
  const char* name;
  std::vector<Setting> settings;
};

std::vector<SubType> OwnSubTypes(const TChartSeries& series) {
  static const std::vector<SubType> signs = {{"Squares", {{"Pointer.Style", "psRectangle"}}},
                                             {"Triangles", {{"Pointer.Style", "psTriangle"}}},
                                             {"Diamonds", {{"Pointer.Style", "psDiamond"}}},
                                             {"Hollow", {{"Pointer.Brush.Style", "bsClear"}}}};
  static const std::vector<SubType> stacks = {{"Stack", {{"MultiBar", "mbStacked"}}},
                                              {"Stack 100%", {{"MultiBar", "mbStacked100"}}}};
  static const std::vector<SubType> palettes = {
      {"Pale Palette", {{"UseColorRange", 0}, {"UsePalette"}}},
      {"Strong Palette", {{"UseColorRange", 0}, {"UsePalette"}, {"PaletteStyle", "psStrong"}}},
      {"Single Color", {{"UseColorRange", 0}}}};
  static const std::map<std::string_view, std::vector<SubType>> by_class = {
      {"TCustomSeries", {{"Points", {{"Pointer.Visible"}}}, {"Dashes", {{"LinePen.Style", "psDash"}}}}},
      {"TLineSeries",
       {{"Points", {{"Pointer.Visible"}}},
        {"Stairs", {{"Stairs"}}},
        {"Height", {{"LineHeight", 5}}},
        {"Stack", {{"Stacked", "cssStack"}}}}},
      {"TFastLineSeries", {{"Dots", {{"LinePen.Style", "psDot"}}}}},
      {"TAreaSeries",
       {{"Stairs", {{"Stairs"}}},
        {"Points", {{"Pointer.Visible"}}},
        {"Lines", {{"AreaLinesPen.Visible"}}},
        {"Stack", {{"MultiArea", "maStacked"}}},
        {"Stack 100%", {{"MultiArea", "maStacked100"}}}}},
      {"TPointSeries", signs},
      {"TArrowSeries", {{"Hollow", {{"Pointer.Brush.Style", "bsClear"}}}}},
      {"TCustomBarSeries",
       {{"Pyramid", {{"BarStyle", "bsPyramid"}}},
        {"Cylinder", {{"BarStyle", "bsCylinder"}}},
        {"Ellipse", {{"BarStyle", "bsEllipse"}}},
        {"Arrow", {{"BarStyle", "bsArrow"}}},
        {"Gradient", {{"BarStyle", "bsRectGradient"}}},
        {"Cone", {{"BarStyle", "bsCone"}}},
        stacks[0],
        stacks[1],
        {"Side All", {{"MultiBar", "mbSideAll"}}}}},
      {"THistogramSeries", {{"No Lines", {{"LinesPen.Visible", 0}}}, {"Transparent", {{"Transparency", 50}}}}},
      {"TVolumeSeries", {{"Origin", {{"UseYOrigin"}}}}},
      {"TErrorSeries", {{"Top", {{"ErrorStyle", "essTop"}}}, {"Left and Right", {{"ErrorStyle", "essLeftRight"}}}}},
      {"TPieSeries",
       {{"Patterns", {{"UsePatterns"}}},
        {"Exploded", {{"ExplodeBiggest", 25}}},
        {"Shadow", {{"Shadow.HorizSize", 5}, {"Shadow.VertSize", 5}}},
        {"Half", {{"AngleSize", 180}, {"RotationAngle", 90}}}}},
      {"TCustomPolarSeries", {{"Hollow", {{"Brush.Style", "bsClear"}}}, {"No Labels", {{"CircleLabels", 0}}}}},
      {"TClockSeries", {{"Decimal", {{"Style", "cssDecimal"}}}}},
      {"TCandleSeries",
       {{"Bar", {{"CandleStyle", "csCandleBar"}}}, {"Open Close", {{"CandleStyle", "csOpenClose"}}}}},
      {"TCustom3DPaletteSeries", palettes},
      {"TSurfaceSeries",
       {palettes[0],
        palettes[1],
        palettes[2],
        {"Wire Frame", {{"WireFrame"}}},
        {"Dots", {{"DotFrame"}}},
        {"Smooth", {{"SmoothPalette"}, {"Pen.Visible", 0}}},
        {"Sides", {{"SideBrush.Style", "bsSolid"}}}}},
      {"TChartShape",
       {{"Rectangle", {{"Style", "chasRectangle"}}},
        {"Triangle", {{"Style", "chasTriangle"}}},
        {"Diamond", {{"Style", "chasDiamond"}}},
        {"Cube", {{"Style", "chasCube"}}},
        {"Pyramid", {{"Style", "chasPyramid"}}},
        {"Star", {{"Style", "chasStar"}}}}},
  };
  for (const ClassInfo* info = &series.Class(); info; info = info->Parent())
    if (const auto found = by_class.find(info->Name()); found != by_class.end()) return found->second;
  return {};
}

std::vector<SubType> SubTypesOf(const TChartSeries& series) {
  std::vector<SubType> types = OwnSubTypes(series);
  const std::unique_ptr<TChartSeries> plain(CreateNewSeries(nullptr, nullptr, &series.Class()));
  // Takes back what other variants have put on, as far as it would be read in another way.
  SubType normal{"Normal", {{"Marks.Visible", plain->Marks().GetVisible()}}};
  for (const Setting& plain :
       {Setting{"MultiBar", "mbSide"}, Setting{"Stacked", "cssNone"}, Setting{"MultiArea", "maNone"}})
    if (series.Class().Find(plain.path)) normal.settings.push_back(plain);
  if (series.UsesAxes() && !series.HasZValues()) {
    normal.settings.push_back({"ColorEachPoint", 0});
    types.push_back({"Colors", {{"ColorEachPoint"}}});
  }
  types.insert(types.begin(), {normal, {"Marks", {{"Marks.Visible"}}}});
  return types;
}

std::int64_t NumberOf(TPersistent& object, const Setting& setting) {
  if (const int* number = std::get_if<int>(&setting.value)) return *number;
  const std::string path = setting.path;
  const size_t point = path.rfind('.');
  const TPersistent& holder = point == std::string::npos ? object : PartAt(object, path.substr(0, point));
  const std::vector<std::string>& names = holder.Class().Find(path.substr(point + 1))->names;
  return std::find(names.begin(), names.end(), std::get<const char*>(setting.value)) - names.begin();
}

}  // namespace

void TChartSeries::AddGallerySubTypes(std::vector<std::string>& names) const {
  for (const SubType& type : SubTypesOf(*this)) names.emplace_back(type.name);
}

void TChartSeries::GalleryHook(int variant) {
  const std::vector<SubType> types = SubTypesOf(*this);
  if (variant < 0 || variant >= std::ssize(types)) return;
  for (const Setting& setting : types[variant].settings)
    SetPropertyAt(*this, setting.path, NumberOf(*this, setting));
}

}  // namespace quillbox::chart
