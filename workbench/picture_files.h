#pragma once

#include <functional>
#include <string>

#include "platform/ui/pictures.h"
#include "workbench/workbench.h"

namespace quillbox {

// A picture that is drawn when it is needed, piece by piece: as one bitmap a tree of
// 5,000 leaves would take 300 MB.
struct DrawnPicture {
  std::string title;  // of the print job, and proposed as the file's name
  TSize size;         // in pixels of the screen
  // Draws at least `part`, in the picture's own coordinates, on a white ground. It must
  // not set the origin of the canvas.
  std::function<void(TCanvas& canvas, const TRect& part)> draw;
  // Sheets are cut only at first_cut + a multiple of cut_step: between rows and columns.
  TPoint first_cut;
  TSize cut_step{1, 1};
  bool repeat_headings = false;  // what lies left of first_cut and above it stands on every sheet
  // Of a picture that can be laid out anew: so its several sheets need not lie side by side.
  std::function<DrawnPicture(int width)> in_width;
};

// With `fineness` pixels in place of one, each way.
TBitmap PictureBitmap(const DrawnPicture& picture, const TRect& part, int fineness = 1);

}  // namespace quillbox

// Pictures on their way to files and paper. Saving and printing run as a pass
// that can be stopped, and the display says how it ended.
namespace quillbox::workbench {

// Both say below the picture what narrows the cases that it stands on.

// Asks for a name and saves as PNG, with pixels enough for print, or as BMP or JPEG. False: nothing
// was saved. BMP and JPEG need the whole bitmap: one that is too large for that raises an error that
// points to PNG.
bool SavePicture(Workbench& workbench, const DrawnPicture& picture, const study::Origin& origin,
                 PassDisplay* display = nullptr);

// Runs the print dialog and prints the picture scaled to the page, upright or across as its
// shape is. One that would become too small to read goes over several sheets.
bool PrintGraphic(Workbench& workbench, const DrawnPicture& picture, const study::Origin& origin,
                  PassDisplay* display = nullptr);

}  // namespace quillbox::workbench
