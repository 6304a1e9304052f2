#include <algorithm>

#include "analysis_windows/map_options/map_look.h"

namespace quillbox::maps {

namespace {

// Calls visit(key, field) in the order in which the keys are written.
template <class Look, class Visit>
void ForEachKey(Look& look, Visit visit) {
  visit("Mark transparent", look.marks_transparent);
  visit("Mark background", look.marks_color);
  visit("Mark frame", look.marks_frame);
  visit("Mark gap", look.marks_gap);
  visit("Point visible", look.points_visible);
  visit("Point style", look.point_style);
  visit("Point 3D", look.points_shaded);
  visit("Point size", look.point_size);
  visit("Background", look.background);
  visit("Wall visible", look.walls_visible);
  visit("Wall transparent", look.walls_transparent);
  visit("Wall 3D", look.walls_shaded);
  visit("Show Title", look.title_visible);
  visit("Title font", look.title_font);
  visit("Marks font", look.marks_font);
}

}  // namespace

std::string TitleAsValue(const std::string& text) {
  std::string value;
  for (const char c : text) {
    if (c == '\n' || c == '\\') value += '\\';
    if (c != '\r') value += c == '\n' ? 'n' : c;
  }
  return value;
}

std::string TitleOfValue(const std::string& value) {
  std::string text;
  for (std::size_t i = 0; i < value.size(); ++i) {
    const bool escape = value[i] == '\\' && (value[i + 1] == 'n' || value[i + 1] == '\\');
    if (escape) ++i;
    text += escape && value[i] == 'n' ? "\r\n" : std::string(1, value[i]);
  }
  return text;
}

namespace {

struct Reader {
  const TIniFile& file;
  const std::string& section;
  void operator()(const char* key, bool& field) const { field = file.ReadBool(section, key, field); }
  void operator()(const char* key, int& field) const { field = file.ReadInteger(section, key, field); }
  void operator()(const char* key, TColor& field) const {
    field = static_cast<TColor>(file.ReadInteger(section, key, static_cast<int>(field)));
  }
  void operator()(const char* key, std::string& field) const { field = file.ReadString(section, key, field); }
};

struct Writer {
  TIniFile& file;
  const std::string& section;
  void operator()(const char* key, bool field) const { file.WriteBool(section, key, field); }
  void operator()(const char* key, int field) const { file.WriteInteger(section, key, field); }
  void operator()(const char* key, TColor field) const { file.WriteInteger(section, key, static_cast<int>(field)); }
  void operator()(const char* key, const std::string& field) const { file.WriteString(section, key, field); }
};

}  // namespace

MapLook ReadLook(const TIniFile& file, const std::string& section, MapLook look) {
  ForEachKey(look, Reader{file, section});
  look.title = TitleOfValue(file.ReadString(section, "Title", TitleAsValue(look.title)));  // now the study has it
  look.marks_gap = std::clamp(look.marks_gap, 0, MapLook::kLargestGap);
  look.point_size = std::clamp(look.point_size, 1, MapLook::kLargestPoint);
  if (look.point_style < 0 || look.point_style >= static_cast<int>(kPointStyleNames.size())) look.point_style = -1;
  return look;
}

void WriteLook(const MapLook& look, TIniFile& file, const std::string& section) {
  ForEachKey(look, Writer{file, section});
}

}  // namespace quillbox::maps
