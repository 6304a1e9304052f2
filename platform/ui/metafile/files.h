#pragma once

#include <string>
#include <string_view>

#include "platform/ui/metafile/drawing.h"

// Between drawings and the two kinds of file. Sizes are in hundredths of a millimetre.
namespace quillbox::metafile {

inline constexpr double kUnitsPerInch = 2540;
inline constexpr double kPixelsPerInch = 96;
inline constexpr double kPixelsPerUnit = kPixelsPerInch / kUnitsPerInch;

bool IsEmf(std::string_view file);
bool IsWmf(std::string_view file);
// A bare WMF gets the header that tells its size; one that has it stays as it is.
std::string MakePlaceable(std::string wmf);
std::string PlaceableHeader(const TRect& bounds, int units_per_inch);

// The drawing is measured in pixels of the screen. Both raise EInvalidGraphic.
Drawing ReadEmf(std::string_view file);
Drawing ReadWmf(std::string_view placeable_file);

std::string WriteEmf(const Drawing& drawing, TSize size);
std::string WriteWmf(const Drawing& drawing, TSize size);

}  // namespace quillbox::metafile
