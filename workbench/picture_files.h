#pragma once

#include <functional>
#include <string>

#include "platform/ui/pictures.h"

namespace quillbox {

// A picture that is drawn when it is needed, piece by piece: as one bitmap a tree of
// 5,000 leaves would take 300 MB.
struct DrawnPicture {
  std::string title;  // of the print job
  TSize size;         // in pixels of the screen
  // Draws at least `part`, in the picture's own coordinates, on a white ground. It must
  // not set the origin of the canvas.
  std::function<void(TCanvas& canvas, const TRect& part)> draw;
  // Sheets are cut only at first_cut + a multiple of cut_step: between rows and columns.
  TPoint first_cut;
  TSize cut_step{1, 1};
};

enum class PictureFormat { Png, Bmp, Jpeg };

// Asks for a name and saves as PNG, BMP or JPEG.
void SavePicture(const DrawnPicture& picture);
// Only PNG takes any size; the others raise an error that says so.
void SavePictureAs(const DrawnPicture& picture, const std::string& name, PictureFormat format);

// Runs the print dialog and prints the picture scaled to the page, upright or across as its
// shape is. One that would become too small to read goes over several sheets.
void PrintGraphic(const DrawnPicture& picture);

void CopyPicture(const DrawnPicture& picture);  // to the clipboard
TBitmap PictureBitmap(const DrawnPicture& picture, const TRect& part);

}  // namespace quillbox
