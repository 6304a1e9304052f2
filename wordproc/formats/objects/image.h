#pragma once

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

  TColor TransparentColor = clBlack;  // the one that the last painting let the paper show through

  // Set by the layer that knows graphics.
  static inline Picture (*PictureOfGraphic)(const TPersistent& source) = nullptr;

 protected:
  // A descendant may write its own data into the open \pict group.
  virtual bool WriteCustomRTFPicture(TStream& stream) { return false; }

 private:
  bool Take(Picture picture);  // at its own size
  std::string SourceForHtml(const std::string& folder);
};

}  // namespace quillbox::wp
