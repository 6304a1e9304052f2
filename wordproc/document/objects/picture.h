#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/base/geometry.h"

namespace quillbox::wp {

enum class PictureFormat { None, Bmp, Png, Jpeg, Gif, Wmf, Emf };

inline constexpr int kWholePicture = 10000;  // of which a crop names parts

// A picture as the bytes of its file, never decoded here. Copies share the bytes.
class Picture {
 public:
  Picture() = default;
  // Format and size come from the bytes. Anything unknown or damaged gives an empty
  // picture. A bitmap needs its file header, a WMF its placeable header.
  static Picture FromBytes(std::string bytes);

  bool Empty() const { return format_ == PictureFormat::None; }
  PictureFormat Format() const { return format_; }
  bool IsMetafile() const { return format_ == PictureFormat::Wmf || format_ == PictureFormat::Emf; }
  std::string_view Type() const;  // "BMP", "PNG", "JPG", "GIF", "WMF", "EMF"
  std::string_view Bytes() const { return bytes_ ? std::string_view(*bytes_) : std::string_view(); }
  TSize Pixels() const { return pixels_; }
  TSize Twips() const { return twips_; }  // pixels at 96 to the inch; a metafile's own size

  // The same as long as the picture is: the key for a cache of decoded pictures.
  const std::shared_ptr<const std::string>& SharedBytes() const { return bytes_; }

 private:
  std::shared_ptr<const std::string> bytes_;
  PictureFormat format_ = PictureFormat::None;
  TSize pixels_;
  TSize twips_;
};

}  // namespace quillbox::wp
