// The look of a map as anybody may have written it into the program's ini file.
#include "analysis_windows/map_options/map_look.h"

#include <cstdlib>

#include "analysis_windows/map_options/font_strings.h"
#include "platform/base/files.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace quillbox;
  static const std::string name = TempFileName("look", ".ini");
  TFileStream(name, FileMode::Create).WriteBuffer(data, static_cast<std::int64_t>(size));
  const maps::MapLook look = maps::ReadLook(TIniFile(name), "Chart1", {});
  if (look.point_style >= static_cast<int>(maps::kPointStyleNames.size())) std::abort();
  TFont font;
  maps::StringToFont(look.marks_font, font);
  maps::StringToFont(maps::FontToString(font), font);
  return 0;
}
