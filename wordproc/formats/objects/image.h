#pragma once

#include <optional>

#include "wordproc/document/objects/line_and_image.h"

namespace quillbox::wp {

// A picture in the text, embedded or linked, with its standard forms in RTF and HTML.
class TWPOImage : public TWPOImageObject {
 public:
  TWPOImage();
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  void Assign(const TPersistent& source) override;  // another image, or a graphic of the windows
  std::string GetFileFilter() const override;
  void ReadRTFPicture(TStream& stream) override;
  bool ReadOLEObject(TStream& stream) override;
  bool ReadHTMLTag(std::string_view tag, TWPCustomTextReader& reader) override;
  void WriteRTF(TStream& stream) override;
  void WriteHTML(TWPCustomTextWriter& writer) override;
  // Of a metafile without its file header, behind 22 bytes that are kept free for it. The size is that of
  // the mapping mode. False leaves the picture as it was.
  bool LoadMetafileData(TStream& stream, int width, int height, int mapping_mode);

  TColor TransparentColor = clBlack;  // the one that the last painting let the paper show through

  // Set by the layer that knows graphics; none for what is no graphic.
  static inline std::optional<Picture> (*PictureOfGraphic)(const TPersistent& source) = nullptr;

 protected:
  // A descendant may write its own data into the open \pict group.
  virtual bool WriteCustomRTFPicture(TStream& stream) { return false; }

 private:
  bool Take(Picture picture);  // at its own size
  std::string SourceForHtml(const std::string& folder);
};

}  // namespace quillbox::wp
