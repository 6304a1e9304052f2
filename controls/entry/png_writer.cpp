#include "controls/entry/png_writer.h"

#include <png.h>

#include <csetjmp>
#include <vector>

#include "platform/base/files.h"

namespace quillbox {
namespace {

// The library leaves its functions by a jump, so no exception may pass through them
// and nothing that needs a destructor may stand in Encode.
void WriteBytes(png_structp png, png_bytep data, size_t count) {
  auto* stream = static_cast<TStream*>(png_get_io_ptr(png));
  bool written = false;
  try {
    written = stream->Write(data, static_cast<std::int64_t>(count)) == static_cast<std::int64_t>(count);
  } catch (...) {
  }
  if (!written) png_error(png, "write error");
}
void FlushBytes(png_structp) {}
void Fail(png_structp png, png_const_charp) { png_longjmp(png, 1); }
void Ignore(png_structp, png_const_charp) {}

bool Encode(png_structp png, png_infop info, TStream* stream, const TBitmap& graphic, TColor key, png_bytep row) {
  if (setjmp(png_jmpbuf(png))) return false;
  png_set_write_fn(png, stream, WriteBytes, FlushBytes);
  const bool has_key = key != clNone;
  png_set_IHDR(png, info, graphic.GetWidth(), graphic.GetHeight(), 8,
               has_key ? PNG_COLOR_TYPE_RGBA : PNG_COLOR_TYPE_RGB, PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_BASE,
               PNG_FILTER_TYPE_BASE);
  png_write_info(png, info);
  for (int y = 0; y < graphic.GetHeight(); ++y) {
    const std::uint32_t* pixel = graphic.ScanLine(y);
    png_bytep out = row;
    for (int x = 0; x < graphic.GetWidth(); ++x, ++pixel) {
      const TColor color = RGB(*pixel >> 16, *pixel >> 8, *pixel);
      *out++ = static_cast<png_byte>(RedOf(color));
      *out++ = static_cast<png_byte>(GreenOf(color));
      *out++ = static_cast<png_byte>(BlueOf(color));
      if (has_key) *out++ = color == (key & 0xFFFFFF) ? 0 : 255;
    }
    png_write_row(png, row);
  }
  png_write_end(png, info);
  return true;
}

bool Write(TStream& stream, const TBitmap& graphic, TColor key) {
  std::vector<png_byte> row(4 * static_cast<size_t>(graphic.GetWidth()));
  png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, Fail, Ignore);
  png_infop info = png ? png_create_info_struct(png) : nullptr;
  const bool done = info && Encode(png, info, &stream, graphic, key, row.data());
  png_destroy_write_struct(&png, &info);
  return done;
}

}  // namespace

void SaveGraphicAsPNG(const std::string& name, const TBitmap& graphic, TColor key_color) {
  bool opened = false;
  try {
    SaveFile(name, [&](TStream& stream) {
      opened = true;
      if (!Write(stream, graphic, key_color)) throw EWriteError("");
    });
  } catch (const std::exception&) {
    throw Exception(opened ? "Error Writing PNG File!" : "Error Opening File " + name + "!");
  }
}

}  // namespace quillbox
