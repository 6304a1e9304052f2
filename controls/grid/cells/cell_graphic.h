#pragma once

#include <memory>
#include <string>

#include "controls/grid/grid_types.h"
#include "platform/ui/pictures.h"

namespace quillbox {

// A picture that stays on the disk and is loaded only while it is drawn.
class TFilePicture : public TPersistent {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;
  const std::string& GetFilename() const { return filename_; }
  void SetFilename(const std::string& name);  // loads it once for its size
  int Width() const { return width_; }
  int Height() const { return height_; }
  void Draw(TCanvas& canvas, const TRect& rect) const;

 private:
  std::string filename_;
  int width_ = 0, height_ = 0;
};

// What a cell shows besides or in place of its text.
class TCellGraphic : public TPersistent {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;  // all but the object

  TCellType CellType = ctNone;
  TCellVAlign CellVAlign = vaTop;
  TCellHAlign CellHAlign = haLeft;
  // Image index; chosen radio option (-1: by the cell's text); rows of a node (0: up to
  // the next one); size of a button (width in the low 16 bits, height above); for
  // pictures the margin.
  int CellIndex = 0;
  bool CellTransparent = false;
  bool CellBoolean = false;  // checked; node collapsed; options or images side by side
  int CellAngle = 0;         // degrees of rotated text; fit mode of pictures
  double CellValue = 0;      // place of a button in its cell (x in the low 16 bits, y above)
  int CellErrFrom = 0;       // part of the text that is marked as wrong
  int CellErrLen = 0;
  TColor ProgressColor = clNone, ProgressRestColor = clNone;  // clNone: those of the selection and the window
  std::string CellText;                                       // comment, caption of a button

  // Bitmap or picture, options of a radio group (TStringList), images of ctImages
  // (TIntList), file picture. An icon is a bitmap with transparent pixels.
  TPersistent* Object() const { return object_; }
  void SetObject(std::unique_ptr<TPersistent> object);  // takes it over
  void BorrowObject(TPersistent* object);
  bool CellCreated() const { return owned_ != nullptr; }
  template <class T>
  T* ObjectAs() const {
    return dynamic_cast<T*>(object_);
  }

  void SetRotated(int angle);
  TSize PictureSize(int available_width, int available_height) const;  // after the fit mode

 private:
  TPersistent* object_ = nullptr;
  std::unique_ptr<TPersistent> owned_;
};

}  // namespace quillbox
