#include "analysis_windows/map_options/map_look.h"

#include <gtest/gtest.h>

#include "analysis_windows/map_options/font_strings.h"
#include "platform/base/files.h"

namespace quillbox::maps {
namespace {

TEST(FontStrings, AreReadAsFarAsTheyMakeSense) {
  TFont bold("Arial", 8, fsBold);
  bold.SetColor(clBlack);
  const std::string plain = "0\t-11\tArial\t0\t96\t8\t";
  EXPECT_EQ(FontToString(bold), plain + "ynnn");
  const std::pair<std::string, std::string> cases[] = {
      {"", plain + "ynnn"},
      {"0\t-11\tArial\t0\t96\t8", plain + "nnnn"},
      {"-2147483640\t-11\tTimes\t2\t96\t12\tny", "-2147483640\t-16\tTimes\t2\t96\t12\tnynn"},
      {"255\ttall\tTimes", "255\t-11\tArial\t0\t96\t8\tynnn"},
      {"0\t-11\tArial\t0\t0\t8\tnnnn", plain + "ynnn"}};
  for (const auto& [text, expected] : cases) {
    TFont font;
    font.Assign(bold);
    StringToFont(text, font);
    EXPECT_EQ(FontToString(font), expected) << text;
  }
}

TEST(MapLook, StudiesShareAllButTheTitle) {
  const std::string name = TempFileName("look", ".ini");
  MapLook look;
  look.title = "Themes\r\n[of C:\\new]";
  look.point_size = 9000;
  look.background = clBtnFace;
  {
    TIniFile file(name);
    WriteLook(look, file, "Chart1");
  }
  const MapLook read = ReadLook(TIniFile(name), "Chart1", {});
  EXPECT_EQ(read.title, "");
  EXPECT_EQ(TitleOfValue(TitleAsValue(look.title)), look.title);
  EXPECT_EQ(read.point_size, MapLook::kLargestPoint);
  EXPECT_EQ(read.background, clBtnFace);
  EXPECT_EQ(ReadLook(TIniFile(name), "Chart2", look).title, look.title);
}

}  // namespace
}  // namespace quillbox::maps
