#pragma once

#include <array>
#include <string>

#include "platform/base/colors.h"
#include "platform/base/ini_files.h"

namespace quillbox::chart {
class TChart;
class TPointSeries;
}  // namespace quillbox::chart

namespace quillbox::maps {

inline constexpr std::array<const char*, 8> kPointStyleNames = {
    "Square", "Circle", "Triangle", "Down Triangle", "Cross", "Diagonal cross", "Diamond", "Small dot"};

// What the quick options can change of a chart whose first series is one of points, flat or in space.
struct MapLook {
  static constexpr int kLargestPoint = 20, kLargestGap = 100;

  bool marks_transparent = false;
  TColor marks_color = clWhite;
  bool marks_frame = false;
  int marks_gap = 0;
  bool points_visible = true;
  int point_style = 0;  // in kPointStyleNames; -1: another one, which stays
  bool points_shaded = false;
  int point_size = 3;
  TColor background = clWhite;
  bool walls_visible = true;
  bool walls_transparent = false;
  bool walls_shaded = false;
  bool title_visible = false;
  std::string title;                   // lines parted by CR LF
  std::string title_font, marks_font;  // see font_strings.h
};

chart::TPointSeries& PointsOf(chart::TChart& chart);  // raises when the user has taken them away
std::string TitleOf(chart::TChart& chart);
MapLook LookOf(chart::TChart& chart);
void ApplyLook(const MapLook& look, chart::TChart& chart);

// A section of the program's ini file. What it lacks stays as it is in `look`.
MapLook ReadLook(const TIniFile& file, const std::string& section, MapLook look);
void WriteLook(const MapLook& look, TIniFile& file, const std::string& section);

// All studies share the look, but each has its own title. A value has one line: a line break is
// written \n, a backslash twice.
std::string TitleAsValue(const std::string& text);
std::string TitleOfValue(const std::string& value);

// The chart's name is that of its section.
void ApplyStoredChartSettings(chart::TChart& chart);

}  // namespace quillbox::maps
