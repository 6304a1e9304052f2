#pragma once

#include <map>
#include <string>

#include "platform/ui/pictures.h"

namespace quillbox {

// Several formats are put down together in one go. Text is ANSI here and Unicode
// outside. Other formats are bytes under their registered names: "Rich Text
// Format", "HTML Format", "UTF-8 Text" (the text with all its characters), and names of the program's own.
class TClipboard {
 public:
  struct Content {
    std::string text;
    std::map<std::string, std::string> formats;
    const TBitmap* bitmap = nullptr;
    const TMetafile* metafile = nullptr;  // word processors prefer a bitmap beside it
    TSize resolution = {};                // of the bitmap, in pixels by metre; none: that of the screen
  };
  void Set(const Content& content);
  void SetText(const std::string& text) { Set({text, {}, nullptr, nullptr}); }
  void SetGraphic(const TGraphic& graphic);  // a bitmap or a metafile
  std::string GetText() const;
  bool HasText() const;
  bool HasFormat(const std::string& name) const;
  std::string GetFormat(const std::string& name) const;
  bool HasBitmap() const;
  TBitmap GetBitmap() const;
  bool HasMetafile() const;
  bool HasPicture() const { return HasMetafile() || HasBitmap(); }
  std::unique_ptr<TGraphic> GetGraphic() const;  // the metafile, else the bitmap, else null
  void Clear();
};
TClipboard& Clipboard();

}  // namespace quillbox
