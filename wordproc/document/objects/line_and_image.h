#pragma once

#include "wordproc/document/objects/object.h"

namespace quillbox::wp {

// A black rule across the text.
class TWPOHorzLine : public TWPObject {
 public:
  TWPOHorzLine();
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  int GetNaturalHeight() override { return 10; }
  void Paint() override;
  void WriteHTML(TWPCustomTextWriter& writer) override;
};

// An object that holds a picture, which is also its data in the object stream. How it is
// written to RTF and HTML is its descendants' business.
class TWPOImageObject : public TWPObject {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;  // the picture of another one
  void DefineProperties(TFiler& filer) override;    // the picture, for the clipboard only
  ObjectPtr Clone() override;

  virtual const Picture& GetPicture() const { return picture_; }
  virtual void SetPicture(Picture picture);
  virtual std::string GetPictureExt() const;  // ".PNG"
  const std::string& LinkedFile() const { return FileName.empty() ? StreamName : FileName; }
  // What is cut away at each side, in parts of kWholePicture. A new picture is shown as a whole.
  const TRect& Crop() const { return crop_; }
  void SetCrop(const TRect& crop);
  TSize WholeSize(TSize shown) const;
  TSize ShownSize(TSize whole) const;
  bool FromPage = false;  // which could only link it; any other document takes the picture in
  // What is saved to `folder` does not find the linked `file` from there, and must bring the picture.
  bool LosesLink(const std::string& file, const std::string& folder) const;

  int GetNaturalWidth() override;
  int GetNaturalHeight() override;
  void LoadData(TStream& stream) override;  // keeps the old picture when the bytes are none
  void SaveData(TStream& stream) override;
  std::string GetDataExt() const override;
  void Paint() override;
  Picture CreateBitmap() override;
  Picture GetClipboardData() override { return GetPicture(); }
  void WriteHTMLImage(const std::string& folder) override;  // browsers show no metafiles: they become bitmaps

 private:
  Picture picture_;
  TRect crop_;
};

}  // namespace quillbox::wp
