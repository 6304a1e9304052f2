#include <gtest/gtest.h>
#include <png.h>

#include "controls/entry/png_writer.h"
#include "platform/base/files.h"

namespace quillbox {
namespace {

// Every pixel as RRGGBBAA, row by row from the top.
std::vector<unsigned> Pixels(const std::string& name) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_file(&image, NameToSystem(name).c_str())) return {};
  image.format = PNG_FORMAT_RGBA;
  std::vector<unsigned char> data(PNG_IMAGE_SIZE(image));
  png_image_finish_read(&image, nullptr, data.data(), 0, nullptr);
  std::vector<unsigned> pixels;
  for (size_t i = 0; i < data.size(); i += 4) {
    pixels.push_back(data[i] << 24 | data[i + 1] << 16 | data[i + 2] << 8 | data[i + 3]);
  }
  return pixels;
}

TEST(PngWriter, WritesColoursFromTheTop) {
  TBitmap bitmap(3, 2);
  const std::uint32_t pixels[2][3] = {{0xFF102030, 0xFFFFFFFF, 0xFF0000FF}, {0xFF00FF00, 0xFFFF0000, 0xFFFFFFFE}};
  for (int y = 0; y < 2; ++y) std::copy_n(pixels[y], 3, bitmap.ScanLine(y));
  const std::string name = TempFileName("picture", ".png");
  SaveGraphicAsPNG(name, bitmap);
  EXPECT_EQ(ReadFile(name)[25], PNG_COLOR_TYPE_RGB);
  EXPECT_EQ(Pixels(name),
            (std::vector<unsigned>{0x102030FF, 0xFFFFFFFF, 0x0000FFFF, 0x00FF00FF, 0xFF0000FF, 0xFFFFFEFF}));
  SaveGraphicAsPNG(name, bitmap, clWhite);
  EXPECT_EQ(ReadFile(name)[25], PNG_COLOR_TYPE_RGBA);
  EXPECT_EQ(Pixels(name),
            (std::vector<unsigned>{0x102030FF, 0xFFFFFF00, 0x0000FFFF, 0x00FF00FF, 0xFF0000FF, 0xFFFFFEFF}));

  const std::string before = ReadFile(name);
  const auto message = [&](const std::string& to, const TBitmap& what) -> std::string {
    try {
      SaveGraphicAsPNG(to, what);
    } catch (const Exception& error) {
      return error.Message();
    }
    return "";
  };
  EXPECT_EQ(message(name, TBitmap()), "Error Writing PNG File!");
  EXPECT_EQ(ReadFile(name), before);
  const std::string nowhere = JoinPath(TempFolder(), "missing/x.png");
  EXPECT_EQ(message(nowhere, bitmap), "Error Opening File " + nowhere + "!");
}

}  // namespace
}  // namespace quillbox
