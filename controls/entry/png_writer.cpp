#include "controls/entry/png_writer.h"

#include <png.h>

#include <csetjmp>
#include <exception>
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

constexpr png_uint_32 kPixelsPerMetre = 11811;  // 300 per inch, as printers of journals ask for

bool Encode(png_structp png, png_infop info, TStream* stream, TSize size, const PictureRows& rows, TColor key,
            png_bytep row) {
  if (setjmp(png_jmpbuf(png))) return false;
  png_set_write_fn(png, stream, WriteBytes, FlushBytes);
  const bool has_key = key != clNone;
  png_set_IHDR(png, info, size.cx, size.cy, 8, has_key ? PNG_COLOR_TYPE_RGBA : PNG_COLOR_TYPE_RGB,
               PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_BASE, PNG_FILTER_TYPE_BASE);
  png_set_pHYs(png, info, kPixelsPerMetre, kPixelsPerMetre, PNG_RESOLUTION_METER);
  png_write_info(png, info);
  for (int y = 0; y < size.cy; ++y) {
    const std::uint32_t* pixel = rows(y);
    if (!pixel) return false;
    png_bytep out = row;
    for (int x = 0; x < size.cx; ++x, ++pixel) {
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

bool Write(TStream& stream, TSize size, const PictureRows& rows, TColor key) {
  std::vector<png_byte> row(4 * static_cast<size_t>(size.cx));
  png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, Fail, Ignore);
  png_infop info = png ? png_create_info_struct(png) : nullptr;
  const bool done = info && Encode(png, info, &stream, size, rows, key, row.data());
  png_destroy_write_struct(&png, &info);
  return done;
}

}  // namespace

void SaveGraphicAsPNG(const std::string& name, const TBitmap& graphic, TColor key_color) {
  SaveRowsAsPNG(
      name, {graphic.GetWidth(), graphic.GetHeight()}, [&](int y) { return graphic.ScanLine(y); }, key_color);
}

void SaveRowsAsPNG(const std::string& name, TSize size, const PictureRows& rows, TColor key_color) {
  std::exception_ptr raised_by_rows;
  const PictureRows guarded_rows = [&](int y) -> const std::uint32_t* {
    try {
      return rows(y);
    } catch (...) {
      raised_by_rows = std::current_exception();
      return nullptr;
    }
  };
  bool opened = false;
  try {
    SaveFile(name, [&](TStream& stream) {
      opened = true;
      if (!Write(stream, size, guarded_rows, key_color)) throw EWriteError("");
    });
  } catch (const std::exception&) {
    if (raised_by_rows) std::rethrow_exception(raised_by_rows);
    throw Exception(opened ? "Error Writing PNG File!" : "Error Opening File " + name + "!");
  }
}

}  // namespace quillbox
