#pragma once

#include <string>
#include <string_view>

#include "wordproc/document/defs/options.h"
#include "wordproc/document/lists/references.h"
#include "wordproc/document/objects/picture.h"

// Pictures as RTF holds them: without the headers that their files begin with.
namespace quillbox::wp::rtf {

// What the words of a \pict group say.
struct PictureState {
  enum class Kind { Metafile, EnhancedMetafile, IndependentBitmap, DeviceBitmap, BitmapFile, Png, Jpeg };

  std::string_view DataType() const;  // "WMF", "EMF", "BMP", "PNG" or "JPG"
  TSize ScaledGoal() const;           // twips; 0 where no goal is given
  TRect Crop() const;                 // as TWPOImageObject::Crop

  Kind kind = Kind::Metafile;
  int goal_width = 0;
  int goal_height = 0;
  TRect crop;     // twips of the goal
  int width = 0;  // in the picture's own units
  int height = 0;
  int scale_x = 0;  // percent; 0 when not given
  int scale_y = 0;
  int bits_per_pixel = 1;
  int bytes_per_row = 0;
  int mapping_mode = 0;
  RefType anchor = RefType::InLine;
  TPoint position;
  std::uint8_t wrap = 0;
};
inline constexpr int kTwipsMappingMode = 6;

Picture PictureFromRtf(const PictureState& state, std::string_view data);  // empty when damaged

struct RtfPicture {
  std::string words;  // empty for a format that RTF lacks
  std::string data;
};
std::string CropWords(const TRect& crop, TSize goal);
// How other programs place a picture beside the text; four braces close it.
std::string ShapeAround(const TTextObj& picture);
RtfPicture RtfOfPicture(const Picture& picture, TSize twips, TWPWriteBitmapMode mode = wbmDIBBitmap);

}  // namespace quillbox::wp::rtf
